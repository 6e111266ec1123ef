"""The pen with which fireworks.py draws crackers that burn."""
from scene import To, read

UP = -90    # degrees of pitch: what emits along its axis then emits upwards
GOLD, EMBER, PALE, WHITE = (1, 0.72, 0.3), (1, 0.5, 0.16), (1, 0.93, 0.78), (1, 1, 1)
FADES = ((0, 1), (0.55, 0.9), (1, 0))


def amount(value): return value if isinstance(value, dict) else dict(zip(("low", "high"), value if isinstance(value, tuple) else (value, value)))
def swell(most, *keys): return dict(lower=dict(keys=[dict(time=t, value=most * v) for t, v in keys]))
def ramp(keys): return dict(keys=[dict(time=t, value=v) for t, v in keys])
def colour(rgb, a=1.0): return dict(zip("rgba", (*rgb, a)))
def tints(*keys): return dict(keys=[dict(time=t, colour=colour(c)) for t, c in keys])


class Cracker:
    """A template on its way. Its root starts all particles below it."""
    def __init__(self, scenes, name, drawing, **looks):
        self.name, self.drawn = name, read(f"../models/props/{drawing}.json")
        self.scene = scenes["Fireworks/" + name]
        self.scene.add(name)
        self.body = self.scene.model(f"{name}/Body", "props/" + drawing, **looks)

    def on(self, part, type, /, **fields): self.scene.on(f"{self.name}/{part}" if part else self.name, type, **fields)
    def to(self, part, type=None): return To(f"{self.name}/{part}" if part else self.name, type)

    def spray(self, name, film="spark", at=(0, 0, 0), pitch=0, yaw=0, faint=1.0, **fields):
        """An emitter. Pairs are numbers between which each particle draws its own."""
        self.scene.add(f"{self.name}/{name}", at, yaw, pitch)
        for key in fields.keys() & {"rate", "life", "speed", "gravity", "size"}: fields[key] = amount(fields[key])
        for key in fields.keys() & {"fade", "growth"}: fields[key] = ramp(fields[key])
        for key in fields.keys() & {"turn", "turnSpeed"}: fields[key] = dict(z=amount(fields[key]))
        self.on(name, "Emitter", film="particles/" + film, colour=colour(fields.pop("colour", WHITE), faint), **fields)
        return name

    def stars(self, name, **fields):
        """What flies apart in the sky: hot heads that draw a trail behind them."""
        return self.spray(name, "star", **dict(dict(form="Sphere", look="Trailing", trail=0.32, life=(1.7, 2.3), speed=(40, 45), drag=1.7, gravity=0.4, size=(3.0, 4.0), greatest=0.08,
                          fade=((0, 1), (0.7, 0.9), (1, 0)), growth=((0, 0.4), (0.06, 1), (1, 0.55)), most=384) | fields))

    def smoke(self, name, **fields):
        """It drifts with the evening wind."""
        return self.spray(name, "smoke", **dict(dict(gravity=-0.012, turn=(0, 360), turnSpeed=(-14, 14), drag=0.9, noise=0.1, acceleration=(0.34, 0.05, 0.12),
                          growth=((0, 0.35), (0.3, 1), (1, 2.3)), fade=((0, 0), (0.07, 1), (0.45, 0.5), (1, 0))) | fields))

    def flash(self, name, size, **fields):
        return self.spray(name, **dict(dict(life=(0.1, 0.18), size=(size * 0.8, size), colour=PALE, fade=((0, 1), (0.4, 0.7), (1, 0)), growth=((0, 0.6), (0.3, 1), (1, 0.7)), most=12, greatest=0.7) | fields))

    def halo(self, high, size, hue, **fields):
        """The flickering glow round a fire, as eyes have it in the dark."""
        return self.spray("Halo", "halo", **dict(dict(at=(0, high, 0), loops=False, rate=22, life=(0.1, 0.18), size=(size * 0.85, size), colour=hue, faint=0.3, fade=((0, 0), (0.35, 1), (1, 0)), most=5) | fields))

    def glow(self, name, size, **fields):
        """The sky round a shell that opens."""
        return self.spray(name, "halo", **dict(dict(life=(0.35, 0.5), size=(size * 0.85, size), colour=PALE, faint=0.4, growth=((0, 0.5), (0.2, 1), (1, 1.1)), fade=((0, 1), (0.3, 0.6), (1, 0)), most=6, greatest=2.0) | fields))

    def sound(self, name, clip, **fields):
        self.scene.add(f"{self.name}/{name}")
        self.on(name, "Sound", clip="sounds/fireworks/" + clip, **fields)
        return name

    def fuse(self):
        at = tuple(self.drawn.get("fuse", (0, 0, 0)))
        self.spray("Fuse_Sparks", at=at, pitch=UP, rate=70, life=(0.12, 0.3), speed=(0.5, 1.2), gravity=0.7, size=(0.012, 0.025), form="Cone", angle=60.0, radius=0.002,
                   look="Stretched", lengthBySize=1.6, lengthBySpeed=0.02, colour=GOLD, fade=FADES, most=40)
        self.on("Fuse_Sparks", "Sound", clip="sounds/fireworks/fuse", loop=True)
        self.on("Fuse_Sparks", "SoundPlayerWithParticlePlay", particleSystemToWatch=self.to("Fuse_Sparks", "Emitter"), audioEntries=[dict(source=self.to("Fuse_Sparks", "Sound"))])
        self.spray("Fuse_Flame", at=at, rate=22, life=(0.05, 0.1), size=0.05, colour=EMBER, faint=0.9, most=6)
        self.smoke("Fuse_Smoke", at=at, pitch=UP, rate=9, life=(0.5, 0.7), speed=(0.15, 0.4), size=(0.06, 0.1), form="Cone", angle=14.0, faint=0.4, most=10)

    def simple(self, plays, gone, shrinks=None, loop=None):
        """Its root plays for so many seconds, and so does a sound that would go on for ever; when it is gone, all is over."""
        self.on("", "Emitter", duration=plays, loops=False)
        self.on("", "After_Ignited", destroyDelay=gone, disableDelay=plays, objectToDisable=self.to(loop) if loop else None, enableScaleOut=shrinks is not None, scaleOutStartDelay=shrinks,
                objectToScale=To(self.body) if shrinks is not None else None, objectToDestroy=self.to(""))
        self.on("", "Auto_Play_Firework")
        self.fuse()

    def crackles(self, stars):
        """Once when they begin to end."""
        self.on(stars, "ParticleDeathSound", particle_System=self.to(stars, "Emitter"), audioSource=self.to("Burst", "Sound"), deathSound="sounds/fireworks/crackle", minTimeBetweenSounds=1.2)

    def plays(self, *sounds):
        """Sounds, each with the seconds after which it begins."""
        self.on("", "SoundPlayerWithParticlePlay", particleSystemToWatch=self.to("", "Emitter"), audioEntries=[dict(source=self.to(name, "Sound"), delaySeconds=after) for name, after in sounds])

    def bursts(self, of, sound=None, flash=None, colours=(), **parts):
        """What comes where particles of `of` end: name and count. `Tinted` ones take their colour, or the next one of the list."""
        self.on(of, "ParticleBurst", of=self.to(of, "Emitter"), sound=self.to(sound, "Sound") if sound else None, loudUpTo=36.0 if sound == "Burst" else None, colours=[colour(c) for c in colours] or None,
                parts=[dict(emitter=self.to(name, "Emitter"), count=count, tinted=name.startswith("Tinted")) for name, count in parts.items()],
                flash=dict(zip(("intensity", "reach", "seconds"), flash)) if flash else None)
