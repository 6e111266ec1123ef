"""Firecrackers: a template of each in Fireworks/<name>, as it stands on the lawn and burns, and what the festival has to know
of them. Sizes, fuses and tubes are those of the drawings."""
import json

from crackers import EMBER, FADES, GOLD, PALE, UP, WHITE, Cracker, swell, tints
from scene import read

RED, GREEN, BLUE, VIOLET, AQUA, PINK, LEMON = (1, 0.25, 0.12), (0.3, 1, 0.42), (0.3, 0.48, 1), (0.72, 0.36, 1), (0.16, 0.88, 1), (1, 0.42, 0.7), (1, 0.92, 0.4)
SHELL, BANG, SNAP = (1500, 170, 0.7), (26, 22, 0.22), (9, 13, 0.12)    # of the lamp: intensity, metres, seconds
CHAINS = (24, 50, 100, 150)
PICTURES, COLUMNS = "Festival/Crackers", 8
SEEN = read("views/stock.json")    # whom these pictures show, row by row


def fountain(scenes, number, heat, glow, crackles=False):
    """One pours gold, the second snaps, the third changes its colours."""
    c = Cracker(scenes, f"Fountain_{number}", f"fountain-{number}")
    top, seconds = (0, c.drawn["fuse"][1] - 0.035, 0), 11.0 + 2 * number
    runs = dict(at=top, pitch=UP, form="Cone", radius=0.008, duration=seconds, loops=False)
    course = ((0, 0.25), (0.12, 1), (0.8, 1), (1, 0.1))
    c.spray("Sparks", **runs, rate=swell(360, *course), colour=WHITE, tints=heat, most=384)
    c.spray("SmallSparks", **runs, rate=swell(300, *course), colour=GOLD, tints=heat, most=384)
    c.spray("Plume", "haze", **(runs | dict(angle=8.0)), rate=swell(70, *course), life=(0.5, 0.85), speed=(3, 5.4), gravity=0.8, size=(0.28, 0.4), turn=(0, 360), colour=glow, faint=0.24,
            growth=((0, 0.25), (1, 1.8)), fade=((0, 1), (0.3, 1), (1, 0)), most=60)
    c.halo(0.8, 5.0, glow, duration=seconds)
    c.spray("SmallSparks/Spray", at=top, form="Cone", angle=55.0, duration=seconds, loops=False, rate=90, colour=GOLD, most=40)
    c.spray("Fash", **runs, rate=45, colour=GOLD, most=8)
    c.smoke("Smoke", at=(0, 1.1, 0), pitch=UP, form="Cone", angle=20.0, radius=0.12, duration=seconds, loops=False, rate=6, life=(3.5, 5.5), speed=(0.3, 0.6), size=(0.5, 0.8), faint=0.2, most=34)
    if crackles:
        c.spray("SmallSparks/Snaps", form="Sphere", colour=WHITE, most=90)
        c.bursts("SmallSparks", **{"SmallSparks/Snaps": 2})
    c.on("", "SparkLight", of=c.to("Sparks", "Emitter"), intensity=8.0, height=1.1)
    c.plays((c.sound("Pouring", "fountain", loop=True), 0.0))
    c.simple(seconds, seconds + 6, seconds + 2.5, "Pouring")


def spinner(scenes, number, heat, degrees):
    c = Cracker(scenes, f"Spinner_{number}", f"spinner-{number}")
    seconds, rim = 9.0 + 2 * number, c.drawn["high"][0] * 0.85
    c.on("Body", "SpinnerCrackerRotation", speed=float(degrees), ps=c.to("", "Emitter"))
    for side in (1, -1):    # it turns clockwise from above, and its fire flies the other way
        c.spray(f"Body/Jet {side}", at=(side * rim, 0.018, 0), yaw=0 if side < 0 else 180, pitch=-7, form="Cone", angle=13.0, duration=seconds, loops=False, rate=swell(380, (0, 0.3), (0.1, 1), (0.85, 1), (1, 0.1)),
                life=(0.4, 0.95), speed=(3, 6.5), gravity=0.45, drag=1.4, size=(0.028, 0.05), look="Stretched", lengthBySize=2.0, lengthBySpeed=0.03, tints=heat, fade=FADES, most=330)
    c.spray("Glow", "haze", at=(0, 0.05, 0), duration=seconds, loops=False, rate=26, form="Sphere", radius=0.45, life=(0.2, 0.4), speed=0.6, size=(0.7, 1.1), turn=(0, 360), colour=EMBER, faint=0.3,
            fade=((0, 0), (0.3, 1), (1, 0)), most=12)
    c.spray("Rays", "bloom", at=(0, 0.12, 0), duration=seconds, loops=False, rate=22, life=(0.08, 0.14), size=(1.9, 2.6), turn=(0, 360), colour=EMBER, faint=0.22, fade=((0, 0), (0.35, 1), (1, 0)), most=5)
    c.halo(0.15, 4.0, EMBER, duration=seconds)
    c.smoke("Smoke", at=(0, 0.15, 0), pitch=UP, form="Cone", angle=40.0, radius=0.3, duration=seconds, loops=False, rate=7, life=(2.5, 4), speed=(0.15, 0.35), size=(0.4, 0.7), faint=0.13, most=30)
    c.on("", "SparkLight", of=c.to("Body/Jet 1", "Emitter"), intensity=7.5, height=0.4)
    c.plays((c.sound("Whirr", "spinner", loop=True), 0.0))
    c.simple(seconds, seconds + 5, seconds + 2, "Whirr")


def rocket(scenes, number, hues, tail, crackles=False):
    c = Cracker(scenes, f"Rocket_{number}", f"rocket-{number}", part="Bottle")
    end = tuple(c.drawn["tail"])
    c.spray("Rocket_Launch", rate=10, duration=0.12, loops=False, life=1.9, look="Trailing", trail=0.4, size=2.4, colour=tail, most=1, greatest=0.05)
    c.scene.model(f"{c.name}/Flight", f"props/rocket-{number}", part="Rocket")
    c.on("Flight", "ParticleRider", on=c.to("Rocket_Launch", "Emitter"))
    c.spray("Flight/Tail", "star", at=end, pitch=90, form="Cone", angle=14.0, duration=1.9, loops=False, rate=420, life=(0.4, 1.1), speed=(1, 5), gravity=0.4, size=(0.1, 0.22), growth=((0, 0.8), (1, 0.3)), look="Stretched", lengthBySpeed=0.08,
            tints=tints((0, PALE), (0.3, GOLD), (1, EMBER)), fade=FADES, most=384)
    c.smoke("Flight/Smoke", at=end, duration=0.7, loops=False, rate=42, life=(2.5, 4), size=(0.5, 0.9), faint=0.3, most=34)
    count = 110 + 12 * number
    for name, wide in (("Tinted Flash", 28), ("Inner Flash", 15)):    # they open at once; what one sees then are stars
        c.spray(name, "bloom", life=(0.6, 0.75), size=2.2, turn=(0, 360), growth=((0, 0.5), (0.1, wide * 0.5), (0.3, wide * 0.85), (1, wide)), fade=((0, 1), (0.45, 0.9), (1, 0)), most=4, greatest=0.8,
                colour=hues[1])
    c.stars("Tinted Fire", radius=28.0, speed=(4.6, 5), drag=0.0, gravity=0.3, life=(1.7, 2.2), size=0.6, growth=((0, 0), (0.1, 0), (0.25, 10), (1, 6)), trail=0.7)
    c.stars("Inner Fire", radius=14.0, speed=(2.2, 2.8), drag=0.0, gravity=0.3, life=(1.3, 1.8), size=0.5, growth=((0, 0), (0.1, 0), (0.25, 9), (1, 6)), colour=hues[1])
    c.flash("Flash", 2.2, growth=((0, 5), (0.3, 12), (1, 8)))
    c.smoke("Burst Smoke", form="Sphere", radius=6.0, life=(1.8, 2.2), size=1.4, growth=((0, 3), (1, 8)), faint=0.2, most=16)
    if crackles:
        c.flash("Snaps", 0.2, form="Sphere", radius=1.5, colour=WHITE, life=(0.05, 0.3), growth=((0, 8), (1, 10)), most=120)
        c.bursts("Tinted Fire", Snaps=2)
    c.bursts("Rocket_Launch", c.sound("Burst", "burst", late=True), SHELL, hues[:1], **{"Tinted Flash": 1, "Inner Flash": 1, "Tinted Fire": count, "Inner Fire": count // 3, "Flash": 2, "Burst Smoke": 7})
    c.simple(2.0, 9.0)
    c.plays((c.sound("Launch", "rocket"), 0.0))
    if crackles: c.crackles("Tinted Fire")


def skyshot(scenes, number, hues, shells=1, pause=0.5, flight=1.6, height=44, **looks):
    """Shells leave their tubes one after the other."""
    c = Cracker(scenes, f"Skyshot_{number}", f"skyshot-{number}")
    mouth = tuple(c.drawn["tubes"][0])
    firing = dict(at=mouth, pitch=UP, rate=1 / pause, duration=pause * (shells + 0.3), loops=False)
    up = height / flight + flight * 9.81 / 2
    c.spray("Shells", **firing, form="Cone", angle=2.0 if shells == 1 else 7.0, life=(flight - 0.05, flight + 0.05), speed=(up - 1, up), gravity=1, look="Trailing", trail=0.45, size=2.2, colour=GOLD, most=8, greatest=0.05)
    c.flash("Muzzle", 0.9, **firing)
    c.smoke("Muzzle Smoke", at=mouth, pitch=UP, form="Cone", angle=16.0, radius=0.05, rate=5 / pause, duration=pause * (shells + 0.3), loops=False, life=(2.5, 4.5), speed=(0.8, 2.4), size=(0.5, 0.9), faint=0.4, most=50)
    c.stars("Tinted Stars", **looks)
    c.stars("Pistil", speed=(14, 18), life=(1.2, 1.7), size=(1.6, 2.2), colour=PALE)
    c.flash("Flash", 24)
    c.glow("Tinted Glow", 80)
    c.smoke("Burst Smoke", form="Sphere", radius=8.0, speed=(0.5, 2), life=(4, 6), size=(7, 11), growth=((0, 0.35), (0.3, 1), (1, 1.6)), faint=0.34, most=36)
    c.flash("Snaps", 2.0, form="Sphere", radius=2.5, colour=WHITE, life=(0.05, 0.35), most=150)
    if looks.get("trail", 0) < 1: c.bursts("Tinted Stars", Snaps=1)
    c.bursts("Shells", c.sound("Burst", "burst", late=True), SHELL, hues, **{"Tinted Stars": 96 if shells == 1 else 56, "Pistil": 24 if shells == 1 else 12, "Flash": 1, "Tinted Glow": 1, "Burst Smoke": 6})
    if looks.get("trail", 0) < 1: c.crackles("Tinted Stars")
    c.simple(pause * shells + 0.2, pause * shells + flight + 8)
    c.plays(*((c.sound(f"Launch {i + 1}", "launch"), pause * (i + 1)) for i in range(shells)))


def bomb(scenes, number, strength, bangs=1, pause=0.08):
    """Strength 1 is that of a hand-sized one."""
    c = Cracker(scenes, f"Bomb_{number}", f"bomb-{number}")
    middle = (0, max(c.drawn["high"][1] * 0.4, 0.2 * strength), 0)    # or the ground would cut its fire in half
    c.spray("Bangs", at=middle, rate=1 / pause, duration=pause * (bangs + 0.3), loops=False, life=0.02, size=0.01, colour=GOLD, most=4)
    c.flash("Flash", 2.2 * strength, life=(0.07, 0.12))
    c.spray("Fire", "haze", form="Sphere", radius=0.1 * strength, life=(0.18, 0.34), speed=(1 * strength, 3 * strength), drag=3, size=(0.5 * strength, 0.9 * strength), turn=(0, 360), colour=EMBER, faint=0.45,
            growth=((0, 0.4), (1, 1.5)), fade=((0, 1), (1, 0)), most=24)
    c.spray("Sparks", form="Sphere", radius=0.03, life=(0.2, 0.6), speed=(3 * strength, 9 * strength), drag=2.5, gravity=0.9, size=(0.02, 0.045), look="Stretched", lengthBySize=2.0, lengthBySpeed=0.03,
            tints=tints((0, WHITE), (0.3, GOLD), (1, EMBER)), fade=FADES, most=120)
    c.spray("Scraps", "chip", pitch=UP, form="Cone", angle=60.0, life=(2.5, 5), speed=(1.5 * strength, 4.5 * strength), drag=2.2, gravity=0.35, size=(0.02, 0.05), turn=(0, 360), turnSpeed=(-500, 500),
            colour=(0.78, 0.14, 0.1), fade=((0, 1), (0.9, 1), (1, 0)), most=60)
    c.smoke("Smoke", pitch=UP, form="Cone", angle=62.0, radius=0.2 * strength, life=(2.8, 5), speed=(0.5 * strength, 1.6 * strength), drag=1.8, size=(0.5 * strength, 0.95 * strength), faint=0.55, most=48)
    c.bursts("Bangs", c.sound("Bang", "bang", pitch=round(1.25 - 0.22 * strength, 2), late=True), (BANG[0] * strength, *BANG[1:]), Flash=2, Fire=8, Sparks=int(30 + 20 * strength), Scraps=14, Smoke=int(5 + 4 * strength))
    c.on("Bangs", "DisableWithDelay", disableDelay=pause * bangs - 0.03, destroyDelay=0.0, objectToDisable=c.to("Body"))
    c.simple(pause * bangs + 0.1, pause * bangs + 5.5)


def bee(scenes):
    """It rises in a spin, hums about and cracks."""
    c = Cracker(scenes, "Bee_Cracker", "bee-cracker", hidden=True)
    c.spray("Way", at=(0, 0.03, 0), pitch=UP, rate=10, duration=0.12, loops=False, form="Cone", angle=8.0, life=3.4, speed=2.1, drag=0.5, gravity=0.03, noise=1.1, size=0.02, colour=LEMON, most=1)
    c.on("Way", "Emitter", hidden=True)
    c.scene.add(f"{c.name}/Flight")
    c.on("Flight", "ParticleRider", on=c.to("Way", "Emitter"))
    c.scene.model(f"{c.name}/Flight/Bee", "props/bee-cracker")
    c.on("Flight/Bee", "SpinnerCrackerRotation", speed=1300.0, ps=c.to("", "Emitter"))
    c.spray("Flight/Bee/Jet", at=(0.02, 0.02, -0.03), yaw=90, form="Cone", angle=20.0, duration=3.3, loops=False, rate=420, life=(0.3, 0.9), speed=(1.4, 3.6), gravity=0.5, drag=1, size=(0.03, 0.05),
            look="Stretched", lengthBySize=2.0, lengthBySpeed=0.03, tints=tints((0, WHITE), (0.3, LEMON), (1, GREEN)), fade=FADES, most=340)
    c.spray("Flight/Glow", "haze", duration=3.3, loops=False, rate=30, life=(0.1, 0.2), size=(0.5, 0.7), turn=(0, 360), colour=LEMON, faint=0.1, fade=((0, 0), (0.3, 1), (1, 0)), most=8)
    c.smoke("Flight/Smoke", duration=3.3, loops=False, rate=12, life=(1.5, 2.5), size=(0.15, 0.3), faint=0.25, most=32)
    c.flash("Flash", 0.8)
    c.spray("Sparks", form="Sphere", life=(0.3, 0.7), speed=(2, 5), drag=2, gravity=0.8, size=(0.02, 0.04), look="Stretched", colour=LEMON, fade=FADES, most=60)
    c.bursts("Way", c.sound("Crack", "pop", late=True), SNAP, Flash=1, Sparks=40)
    c.on("Flight", "SparkLight", of=c.to("Flight/Bee/Jet", "Emitter"), intensity=3.0, height=0.1)
    c.simple(3.4, 6.5)
    c.plays((c.sound("Hum", "bee"), 0.0))


def chain(scenes, shots, rapid):
    """Each cracker of the string is a particle that lies there and ends in its turn."""
    kind = "Rapid" if rapid else "Shots"
    c = Cracker(scenes, f"{shots}_{kind}_Chain", f"{shots}-{kind.lower()}-chain")
    long, rate = c.drawn["high"][2], 26.0 if rapid else 11.0
    burns = shots / rate
    lying = dict(at=(0, 0.06, 0), form="Row", radius=long, rate=rate, duration=burns + 0.03, loops=False, life=burns + 0.25, most=shots)
    c.spray("ModelParticle1", **lying, size=0.01, colour=GOLD, hidden=True)
    last = 1 - 0.1 / (burns + 0.25)    # they flash in their last moment
    c.spray("ModelParticle2", **lying, size=(0.6, 1.0), colour=PALE, fade=((0, 0), (last - 0.001, 0), (last, 1), (1, 1)))
    c.spray("Sparks", form="Sphere", life=(0.15, 0.45), speed=(2, 7), drag=2, gravity=0.9, size=(0.022, 0.042), look="Stretched", lengthBySize=2.0, lengthBySpeed=0.03, colour=GOLD, fade=FADES, most=150)
    c.spray("Scraps", "chip", pitch=UP, form="Cone", angle=55.0, life=(2, 4.5), speed=(1, 3), drag=2.2, gravity=0.35, size=(0.014, 0.032), turn=(0, 360), turnSpeed=(-600, 600),
            colour=(0.8, 0.15, 0.1), fade=((0, 1), (0.9, 1), (1, 0)), most=150)
    c.smoke("Smoke", form="Sphere", radius=0.2, life=(2.5, 4.5), speed=0.4, size=(0.4, 0.9), faint=0.15, most=90)
    c.spray("Fire", "haze", form="Sphere", radius=0.05, life=(0.1, 0.2), speed=0.6, size=(0.5, 0.8), turn=(0, 360), colour=EMBER, faint=0.5, growth=((0, 0.5), (1, 1.6)), fade=((0, 1), (1, 0)), most=24)
    c.bursts("ModelParticle1", flash=SNAP, Fire=2, Sparks=7, Scraps=3, Smoke=1)
    pop = c.sound("Snap", "pop", late=True)
    c.on("ModelParticle1", "ParticleDeathSound", particle_System=c.to("ModelParticle1", "Emitter"), audioSource=c.to(pop, "Sound"), deathSound="sounds/fireworks/pop", minTimeBetweenSounds=0.07)
    if rapid and shots >= 100: c.on("ModelParticle1", "ChainCrackerAudio", audioSource=c.to(c.sound("Roll", "chain", volume=0.8), "Sound"))    # denser than single snaps
    c.on("", "ParticleSpeedController", particleSystem1=c.to("ModelParticle1", "Emitter"), particleSystem2=c.to("ModelParticle2", "Emitter"), maxparticles=shots, destroyDelay=burns + 5)
    c.on("Body", "ChainBody", chain=c.to("", "ParticleSpeedController"))


def muzzles(c, size):
    c.flash("Muzzle Flash", size)
    c.smoke("Muzzle Smoke", pitch=UP, form="Cone", angle=16.0, radius=0.04, life=(2, 4), speed=(0.6, 2.2), size=(0.4, 0.8), faint=0.34, most=120)
    c.spray("Muzzle Sparks", pitch=UP, form="Cone", angle=22.0, life=(0.2, 0.6), speed=(2, 7), gravity=0.9, size=(0.02, 0.045), look="Stretched", lengthBySize=2.0, lengthBySpeed=0.03, colour=GOLD, fade=FADES, most=80)
    return dict(muzzleFlash=c.to("Muzzle Flash", "Emitter"), muzzleSmoke=c.to("Muzzle Smoke", "Emitter"), muzzleSparks=c.to("Muzzle Sparks", "Emitter"))


def tubes(c):
    return [c.to(c.scene.add(f"{c.name}/Tube {i + 1}", tuple(at)).removeprefix(c.name + "/")) for i, at in enumerate(c.drawn["tubes"])]


def cake(scenes, shots, pause, height, sparkles):
    c = Cracker(scenes, f"SkyCake_{shots}", f"skycake-{shots}")
    c.spray("Shells", "star", look="Trailing", trail=0.6, gravity=1, growth=((0, 40), (1, 30)), most=12, greatest=0.05)    # drawn much larger than they are, or nobody would see them
    c.stars("Peony")
    c.stars("Ring", form="Cone", angle=88.0, pitch=-62, speed=(41, 43), life=(1.7, 2.1), trail=0.3)
    c.stars("Willow", speed=(22, 29), drag=1, gravity=0.6, trail=1.1, life=(2.8, 3.6), size=(2.2, 3.0))
    c.stars("Ring Core", speed=(12, 17), life=(1.4, 1.9))
    c.stars("Sparkle", speed=(10, 42), trail=0.08, life=(1.4, 2.6), size=(2.0, 3.2), fade=TWINKLE)
    c.glow("Burst Flash", 80)
    c.smoke("Burst Smoke", form="Sphere", radius=8.0, speed=(0.5, 2), life=(4, 6.5), size=(7, 11), growth=((0, 0.35), (0.3, 1), (1, 1.6)), faint=0.3, most=60)
    c.flash("Snaps", 2.0, form="Sphere", radius=2.5, life=(0.05, 0.35), most=150)
    c.bursts("Peony", Snaps=1)
    c.crackles("Peony")
    c.fuse()
    c.on("", "MultiShotCake", shotCount=shots, shotInterval=pause, burstHeight=float(height), sparkleEvery=sparkles, tailSeconds=7.0, tubes=tubes(c), shells=c.to("Shells", "Emitter"), **muzzles(c, 0.9),
         burstPatterns=[c.to(name, "Emitter") for name in ("Peony", "Ring", "Willow")], ringCore=c.to("Ring Core", "Emitter"), burstFlash=c.to("Burst Flash", "Emitter"),
         burstSmoke=c.to("Burst Smoke", "Emitter"), sparkleBurst=c.to("Sparkle", "Emitter"), launchAudio=c.to(c.sound("Launch", "launch"), "Sound"),
         burstAudio=c.to(c.sound("Burst", "burst", late=True), "Sound"))


TWINKLE = ((0, 1), *((i / 12, 1.0 if i % 2 else 0.12) for i in range(3, 12)), (1, 0))


def peacock(scenes, display):
    c = Cracker(scenes, "Peacock_" + display, "peacock-" + display.lower())
    for name in ("Comets", "Crossing Left", "Crossing Right"):
        c.spray(name, "star", look="Trailing", trail=1.0, gravity=0.8, growth=((0, 3), (0.3, 6), (1, 6)), fade=((0, 1), (0.9, 1), (1, 0.6)), most=48, greatest=0.05)
    c.stars("Glitter", speed=(18, 27), trail=0.35, life=(1.5, 2.6), size=(3.0, 4.2), fade=TWINKLE)
    c.stars("Stars", speed=(28, 32), trail=0.65, life=(1.6, 2.3), size=(2.8, 3.7))
    c.stars("Willow", speed=(13, 18), drag=1, gravity=0.6, trail=1.2, life=(2, 2.7), size=(2.0, 2.8))
    c.spray("Flight Glitter", gravity=0.2, growth=((0, 5), (1, 3)), fade=FADES, most=160)
    c.glow("Aerial Flash", 44, most=12)    # its glow stays round the heads for a moment
    c.smoke("Aerial Smoke", life=(2.2, 2.8), size=(4, 7), faint=0.26, most=40)
    c.fuse()
    c.on("", "PeacockCake", display=display, mouths=tubes(c), launchAudio=c.to(c.sound("Launch", "comet"), "Sound"), crackleAudio=c.to(c.sound("Crackle", "crackle", late=True), "Sound"),
         burstAudio=c.to(c.sound("Burst", "burst", late=True, volume=0.6), "Sound"), **muzzles(c, 0.6),
         **{name: c.to(part, "Emitter") for name, part in dict(comets="Comets", crossingLeft="Crossing Left", crossingRight="Crossing Right", flightGlitter="Flight Glitter", glitter="Glitter",
                                                                 stars="Stars", willow="Willow", aerialFlash="Aerial Flash", aerialSmoke="Aerial Smoke").items()})


FIRST = dict(anar="Fountain_1", chakri="Spinner_1", rockets="Rocket_1", skyshots="Skyshot_1", crackers="Bomb_1")    # products named before there were more of their kind


def products():
    """Id -> template."""
    several = dict(fountain=3, spinner=2, rocket=5, skyshot=5, bomb=14)
    yield from FIRST.items()
    for kind, last in several.items():
        for i in range(2, last + 1): yield f"{kind}_{i}", f"{kind.title()}_{i}"
    for shots in (10, 25, 50): yield f"sky_cake_{shots}", f"SkyCake_{shots}"
    for display in ("sweep", "parallel", "mix"): yield "peacock_" + display, "Peacock_" + display.title()
    yield "bee_cracker", "Bee_Cracker"
    for shots in CHAINS:
        for kind in ("shots", "rapid"): yield f"{shots}_{kind}_chain", f"{shots}_{kind.title()}_Chain"


def item(id, template):
    """What is long lies ahead of its ground point's middle, and its fuse at the near end."""
    drawn = read(f"../models/props/{template.lower().replace('_', '-')}.json")
    (x0, _, z0), (x1, high, z1) = drawn["low"], drawn["high"]
    fuse, middle = drawn["fuse"], (z0 + z1) / 2 if id.endswith("chain") else 0
    place = lambda x, y, z: dict(x=round(x, 4), y=round(y, 4), z=round(z, 4))
    return dict(productId=id, effectResource="Fireworks/" + template, thumbnail=SEEN.index(id) if id in SEEN else -1, footprint=place(2 * max(-x0, x1), high, z1 - z0 if middle else 2 * max(-z0, z1)),
                fuseHeight=fuse[1], fuseOffset=place(fuse[0], 0, fuse[2] - middle), effectOffset=place(0, 0, -middle))


def build(scenes):
    hot = tints((0, PALE), (0.12, (1, 0.78, 0.4)), (0.6, (1, 0.6, 0.22)), (1, (1, 0.34, 0.1)))
    silver = tints((0, WHITE), (0.4, (0.92, 0.94, 1)), (1, (0.7, 0.72, 1)))
    fountain(scenes, 1, hot, EMBER)
    fountain(scenes, 2, silver, GOLD, crackles=True)
    fountain(scenes, 3, tints((0, WHITE), (0.25, LEMON), (0.5, GREEN), (0.75, PINK), (1, VIOLET)), PINK, crackles=True)
    spinner(scenes, 1, hot, 1150)
    spinner(scenes, 2, tints((0, WHITE), (0.3, LEMON), (0.7, GREEN), (1, AQUA)), 1000)
    for number, hues in enumerate([(RED, GOLD), (GREEN, WHITE), (AQUA, PINK), (VIOLET, LEMON), (GOLD, RED)], 1): rocket(scenes, number, hues, GOLD if number % 2 else PALE, number > 2)
    skyshot(scenes, 1, [RED])
    skyshot(scenes, 2, [GREEN], trail=0.7, life=(2, 2.6))
    skyshot(scenes, 3, [PINK, AQUA, LEMON], shells=3, speed=(28, 32), size=(1.8, 2.4))
    skyshot(scenes, 4, [GOLD], height=50, speed=(22, 29), drag=1, gravity=0.55, trail=1.15, life=(2.8, 3.8), size=(1.6, 2.2))
    skyshot(scenes, 5, [VIOLET, GOLD, BLUE, RED, GREEN], shells=5, pause=0.4, speed=(26, 30), size=(1.8, 2.4), trail=0.5)
    for number in range(1, 15): bomb(scenes, number, *{5: (0.8, 3, 0.3), 12: (1.0, 2, 0.4)}.get(number, (0.6 + number * 0.075,)))
    bee(scenes)
    for shots in CHAINS:
        for rapid in (False, True): chain(scenes, shots, rapid)
    for shots in ((10, 1.0, 44, 0), (25, 0.8, 48, 5), (50, 0.6, 52, 4)): cake(scenes, *shots)
    for display in ("Sweep", "Parallel", "Mix"): peacock(scenes, display)
    items = [item(*product) for product in products()]
    scenes.files["Festival/FireworkLibrary"] = json.dumps(dict(items=items, pictures=PICTURES, columns=COLUMNS, rows=-(-len(SEEN) // COLUMNS)), indent=1) + "\n"
