"""Blows, steps, doors and machines."""
import numpy as np

from sound.audio import RATE
from . import synth as s


def _thud(seconds, high, low, fade):
    """A mass that gives way: a tone that falls within moments."""
    t = s.clock(seconds)
    hertz = low + (high - low) * np.exp(-t / 0.018)
    return s.tone(hertz, {1: 1, 2: .35, 3: .12}) * s.burst(seconds, 0.001, fade)


def metal_impact(random):
    sheet = s.ring(0.8, s.body(random, 40, 210, 5600, 0.62, 0.40), random)
    crunch = s.noise(random, int(0.22 * RATE), {0: -30, 300: -4, 1500: 0, 5000: -6}) * s.burst(0.22, 0.001, 0.18)
    grit = s.lay(int(0.5 * RATE), 0.24 * random.uniform(0, 1, 30)**1.6, s.ring(0.03, s.body(random, 8, 900, 7000, 0.03)),
                 random.uniform(0.1, 0.7, 30), False)
    return s.mix(0.8, (0, s.even(sheet)), (0, 0.9 * s.even(crunch)), (0.004, 0.5 * s.even(grit)),
                 (0, 0.7 * s.even(_thud(0.3, 240, 95, 0.2))))


def panel_hammer(random):
    """A small face on the sheet metal of a wing."""
    wing = s.ring(0.35, s.body(random, 22, 520, 6800, 0.16, 0.3), random)
    face = s.ring(0.06, s.body(random, 6, 2600, 9000, 0.03))
    return s.mix(0.36, (0, s.even(wing)), (0, 0.5 * s.even(face)), (0, 0.5 * s.even(_thud(0.12, 420, 190, 0.08))))


def lighter(random):
    """A long one for fireworks: its trigger clicks, the spark cracks, the gas hisses until it is let go."""
    click = s.ring(0.03, s.body(random, 7, 1900, 6800, 0.012))
    spark = s.noise(random, int(0.008 * RATE), {0: -40, 2500: -3, 7000: 0}) * s.burst(0.008, 0.0003, 0.006)
    seconds = 0.36
    gas = s.noise(random, int(seconds * RATE), {0: -40, 900: -14, 3200: 0, 8000: -7})
    gas = gas * np.clip(s.clock(seconds) / 0.03, 0, 1) * np.clip((seconds - s.clock(seconds)) / 0.05, 0, 1)
    return s.mix(0.46, (0, 0.25 * s.even(click)), (0.03, 0.3 * s.even(spark)), (0.035, 0.7 * s.even(gas)), (0.4, 0.15 * s.even(click)))


def fuel_flow(random, seconds=3.0):
    """The pump's motor hums, and the tank answers with a deep gurgle. Closed."""
    length = int(seconds * RATE)
    turn = 2 * np.pi * np.arange(length) / length
    hum = sum(level * np.sin(round(seconds * hertz) * turn) for hertz, level in ((50, .5), (100, 1), (150, .35), (300, .2), (450, .08)))
    rush = s.noise(random, length, {0: -40, 350: -6, 900: 0, 2600: -9, 7000: -24}, True) * (1 + 0.25 * s.wander(random, length, 6))
    gurgle = np.zeros(length)
    for hertz in (130, 170, 215, 270, 340):
        drops = random.uniform(0, seconds, int(seconds * 4))
        gurgle += s.lay(length, drops, s.ring(0.09, [(hertz, .05, 1), (hertz * 1.6, .03, .4)]), random.uniform(.2, 1, len(drops)))
    return 0.35 * hum / hum.std() + 0.6 * rush / rush.std() + 0.5 * gurgle / gurgle.std()


def car_wash(random):
    """High pressure goes once over the whole car, then drops fall."""
    length = int(2.6 * RATE)
    t = np.arange(length) / RATE
    jet = s.noise(random, length, {0: -40, 500: -12, 2200: -3, 5000: 0, 11000: -5}) * np.clip(t / 0.12, 0, 1) * np.clip((2.0 - t) / 0.5, 0, 1)
    jet = jet * (0.75 + 0.25 * np.sin(2 * np.pi * 1.1 * t))
    drops = random.uniform(1.2, 2.5, 70)
    fall = s.lay(length, drops, s.ring(0.04, [(1500, .012, 1), (2900, .008, .5)]), random.uniform(.1, .8, len(drops)), False)
    return s.mix(2.6, (0, s.even(jet)), (0, 0.5 * s.even(fall)))


def heavy_impact(random):
    crush = s.noise(random, int(0.7 * RATE), {0: -30, 60: -4, 180: 0, 900: -2, 3000: -12}) * s.burst(0.7, 0.002, 0.6)
    hull = s.ring(1.0, s.body(random, 26, 95, 1700, 0.75, 0.45), random)
    bits = s.lay(int(0.9 * RATE), random.uniform(0.06, 0.6, 26), s.ring(0.06, s.body(random, 10, 700, 6000, 0.06)),
                 random.uniform(0.05, 0.45, 26), False)
    return s.mix(1.1, (0, 0.9 * s.even(_thud(0.6, 170, 55, 0.5))), (0, s.even(crush)), (0, 0.8 * s.even(hull)),
                 (0.02, 0.22 * s.even(bits)))


def glass_impact(random):
    crack = s.noise(random, int(0.05 * RATE), {0: -40, 1500: -4, 4000: 0, 9000: -2}) * s.burst(0.05, 0.0005, 0.045)
    pane = s.ring(0.3, s.body(random, 16, 1300, 8500, 0.16, 0.3), random)
    parts = [(0, s.even(crack)), (0, 0.7 * s.even(pane))]
    for _ in range(
            52
    ):                                                          # splinters jump on the ground, each smaller and higher
        at = 0.02 + random.exponential(0.17)
        size = random.uniform(0.3, 1)
        piece = s.ring(0.12, [(h / size**0.5, f, g) for h, f, g in s.body(random, 4, 2300, 6500, 0.09, 0.2)], random)
        parts.append((min(at, 0.9), 0.5 * size * np.exp(-at / 0.4) * s.even(piece)))
    return s.mix(1.05, *parts)


def ball_strike(random):
    slap = s.noise(random, int(0.03 * RATE), {0: -30, 500: -3, 1600: 0, 5000: -8}) * s.burst(0.03, 0.0004, 0.024)
    skin = s.ring(0.18, [(168, .14, .8), (322, .11, .9), (540, .08, .7), (880, .05, .4), (1420, .03, .2)])
    return s.mix(0.24, (0, 0.7 * s.even(_thud(0.16, 260, 105, 0.12))), (0, 0.7 * s.even(slap)), (0.001, s.even(skin)))


def ball_bounce(random):
    skin = s.ring(0.26, [(236, .17, .8), (471, .14, .8), (802, .09, .5), (1260, .06, .3)])
    touch = s.noise(random, int(0.02 * RATE), {0: -30, 700: 0, 3000: -6}) * s.burst(0.02, 0.0006, 0.016)
    return s.mix(0.28, (0, 0.4 * s.even(_thud(0.14, 210, 120, 0.10))), (0, s.even(skin)), (0, 0.35 * s.even(touch)))


def racket(random):
    """Strings meet cork: short, bright, and the frame rings a little."""
    strings = s.ring(0.16, [(560, .030, 1), (1130, .024, .9), (1720, .016, .6), (2980, .010, .5), (4700, .006, .3)])
    frame = s.ring(0.16, [(318, .045, .35), (905, .040, .25)])
    snap = s.noise(random, int(0.012 * RATE), {0: -30, 1200: -4, 3500: 0, 9000: -10}) * s.burst(0.012, 0.0004, 0.008)
    return s.mix(0.18, (0, s.even(strings)), (0, 0.5 * s.even(frame)), (0, 0.7 * s.even(snap)))


def step(random, ground):
    """Heel and toe on a ground."""
    parts = []
    for at, weight in ((0.0, 1.0), (random.uniform(0.075, 0.10), 0.5)):
        if ground == "mud":    # it gives way, then lets go of the sole with a smack
            t = s.clock(0.17)
            suck = s.tone(150 + 420 * (t / 0.17)**2, {1: 1, 2: .5, 3: .25}) * np.sin(np.pi * t / 0.17)**2
            wet = s.noise(random, len(t), {0: -30, 180: -3, 500: 0, 1600: -8, 5000: -20}) * (0.4 + np.abs(s.wander(random, len(t), 45, False))) * s.burst(0.17, 0.02, 0.16)
            parts += [(at, 0.9 * weight * wet), (at + 0.03, 0.7 * weight * suck), (at, 0.5 * weight * _thud(0.08, 100, 62, 0.07))]
            continue
        if ground == "grass":
            rustle = s.noise(random, int(0.12 * RATE), {0: -30, 350: -6, 1500: 0, 4500: -4, 9000: -16})
            blades = np.abs(s.wander(random, len(rustle), 90)) * s.burst(0.12, 0.018, 0.11)
            parts += [(at, 1.1 * weight * rustle * blades), (at, 0.45 * weight * _thud(0.08, 110, 70, 0.06))]
            continue
        hard = {"floor": 1.0, "paving": 0.75}[ground]
        tones = ((190, .045, 1), (430, .03, .7), (980, .018, .5 * hard), (2050, .010, .4 * hard))
        click = s.ring(0.07, [(h * random.uniform(.94, 1.06), f, g) for h, f, g in tones], random)
        scrape = s.noise(random, int(0.07 * RATE), {0: -30, 900: -4, 2600: 0, 6000: -5}) * s.burst(0.07, 0.004, 0.06)
        parts += [(at, weight * click), (at, (0.10 if ground == "floor" else 0.34) * weight * scrape),
                  (at, 0.8 * weight * _thud(0.07, 160, 85, 0.05))]
    return s.mix(0.32 if ground == "mud" else 0.24, *parts)


def door_open(random):
    latch = s.ring(0.07, [(640, .03, 1), (1480, .02, .9), (2900, .012, .6)], random)
    t = s.clock(0.42)
    grip = np.clip(s.wander(random, len(t), 9, False) * 0.6 + 0.5, 0, 1.2)
    creak = s.tone(210 + 55 * t / 0.42 + 12 * s.wander(random, len(t), 14, False),
                   {1: .3, 2: .8, 3: 1, 4: .7, 5: .5, 7: .3}) * grip**2 * np.sin(np.pi * t / 0.42)
    swing = s.noise(random, len(t), {0: -30, 200: 0, 900: -8, 3000: -24}) * np.sin(np.pi * t / 0.42)**2
    return s.mix(0.62, (0, latch), (0.055, 0.6 * latch), (0.11, 0.10 * creak), (0.10, 0.14 * swing))


def door_close(random):
    panel = s.ring(0.35, [(92, .20, .7), (164, .18, .8), (287, .13, .8), (520, .09, .6), (930, .05, .35), (1500, .03, .2)],
                   random)
    latch = s.ring(0.06, [(720, .03, 1), (1630, .02, .9), (3100, .012, .5)], random)
    return s.mix(0.42, (0, 0.5 * s.even(_thud(0.2, 150, 70, 0.15))), (0, s.even(panel)), (0.012, 0.5 * s.even(latch)),
                 (0.055, 0.22 * s.even(latch)))


def car_door(random):
    seal = s.noise(random, int(0.12 * RATE), {0: -30, 120: 0, 700: -4, 2500: -16}) * s.burst(0.12, 0.004, 0.11)
    sheet = s.ring(0.30, s.body(random, 18, 130, 1900, 0.18, 0.6), random)
    lock = s.ring(0.05, [(1150, .025, 1), (2350, .015, .7)], random)
    return s.mix(0.38, (0, 0.8 * s.even(_thud(0.22, 150, 68, 0.16))), (0, 0.7 * s.even(seal)), (0.002, 0.55 * s.even(sheet)),
                 (0.016, 0.35 * s.even(lock)))


def winch(random, seconds=2.4):
    """Loaded electric motor, a ratchet and the cable on its drum. Closed."""
    length = int(seconds * RATE)
    turn = 2 * np.pi * np.arange(length) / length
    strain = 1 + 0.18 * np.sin(6 * turn) + 0.10 * s.wander(random, length, 4)
    motor = sum(g * np.sin(round(seconds * h) * turn + 0.5 * np.sin(6 * turn))
                for h, g in ((118, .6), (236, 1), (354, .6), (590, .5), (944, .35), (1416, .2)))
    tooth = s.ring(0.03, [(870, .02, 1), (1900, .014, .8), (3400, .008, .4)])
    bites = s.beats(seconds, 17)
    teeth = s.lay(length, bites, tooth, random.uniform(.6, 1.1, len(bites)))
    cable = s.noise(random, length, {0: -40, 900: -6, 2600: 0, 6000: -12},
                    True) * (0.6 + 0.5 * np.abs(s.wander(random, length, 11)))
    return motor * strain / motor.std() + 0.5 * teeth / teeth.std() + 0.22 * cable


def fan(random, seconds=4.0):
    """A ceiling fan: three blades, four turns a second, hum of the mains. Closed."""
    length, turns = int(seconds * RATE), round(seconds * 4)
    turn = 2 * np.pi * np.arange(length) / length
    sweep = 0.55 + 0.30 * np.cos(3 * turns * turn) + 0.12 * np.cos(turns * turn + 1)
    air = s.noise(random, length, {0: -30, 70: -4, 220: 0, 800: -7, 2500: -18, 8000: -34}, True) * sweep
    hum = sum(g * np.sin(round(seconds * h) * turn) for h, g in ((100, 1), (200, .6), (300, .25), (400, .12)))
    tick = s.lay(length, s.beats(seconds, 4), s.ring(0.02, [(1400, .012, 1), (2700, .008, .5)]), 1.0)
    return air + 0.16 * hum + 0.05 * tick / tick.std()


def lift(random, seconds=4.0):
    """Motor far above, gears and the cabin on its rails. Closed."""
    length = int(seconds * RATE)
    turn = 2 * np.pi * np.arange(length) / length
    hum = sum(g * np.sin(round(seconds * h) * turn + random.uniform(0, 6))
              for h, g in ((50, .4), (100, 1), (150, .3), (200, .55), (287, .30), (574, .16), (861, .06)))
    rails = s.noise(random, length, {0: -30, 80: 0, 300: -5, 900: -14, 4000: -34},
                    True) * (1 + 0.3 * s.wander(random, length, 2))
    joints = s.lay(length, s.beats(seconds, 0.75) + 0.2, s.ring(0.12, [(140, .09, 1), (330, .05, .5)]), 1.0)
    return hum / hum.std() * (1 + 0.06 * s.wander(random, length, 3)) + 0.55 * rails + 0.12 * joints / joints.std()


def slide(random, seconds=2.0):
    """A small motor draws something along its rail: curtains, a roof, doors of a lift. Closed."""
    length = int(seconds * RATE)
    turn = 2 * np.pi * np.arange(length) / length
    motor = sum(g * np.sin(round(seconds * h) * turn + 0.4 * np.sin(5 * turn)) for h, g in ((96, .5), (192, 1), (288, .5), (576, .25), (768, .18), (1152, .06)))
    rail = s.noise(random, length, {0: -40, 150: -6, 500: 0, 1400: -6, 4000: -20}, True) * (1 + 0.3 * s.wander(random, length, 7))
    return motor / motor.std() * (1 + 0.08 * s.wander(random, length, 5)) + 0.8 * rail


def cooking(random, seconds=12.0):
    """Onions fry, a pot simmers beside them, and now and then the spoon goes round. Closed."""
    length = int(seconds * RATE)
    fry = s.noise(random, length, {0: -50, 700: -16, 2200: -3, 4500: 0, 8000: -7, 11000: -16}, True) * np.clip(0.7 + 0.3 * s.wander(random, length, 3), 0.2, 2)
    spits = s.lay(length, random.uniform(0, seconds, 260), s.ring(0.012, [(2600, .008, 1), (4300, .005, .6)]), random.uniform(.1, 1, 260)**3)
    simmer = np.zeros(length)
    for hertz in (190, 240, 310, 390, 480):
        t = s.clock(0.07)
        bubble = s.tone(hertz * (1 + 1.5 * t / 0.07), {1: 1, 2: .2}) * s.burst(0.07, 0.012, 0.06)
        rise = random.uniform(0, seconds, int(seconds * 3))
        simmer += s.lay(length, rise, bubble, random.uniform(.2, 1, len(rise)))
    pan = s.ring(0.3, [(870, .16, 1), (1730, .12, .6), (2890, .07, .3)])
    round_ = s.lay(length, np.array([2.1, 2.5, 2.95, 3.35, 7.9, 8.3, 8.75]), pan, random.uniform(.4, 1, 7))
    return 0.5 * fry + 0.35 * spits / spits.std() * 0.5 + 0.8 * simmer / simmer.std() + 0.35 * round_ / round_.std()


def television(random, seconds=24.0):
    """An old film's song from small loudspeakers: drone, drum, and a plucked tune. Closed."""
    length, sa, beat = int(seconds * RATE), 220.0, seconds / 48
    pluck = lambda hertz, hold: s.ring(hold, [(hertz * n * (1 + 0.0004 * n * n), hold / n**0.5, 1 / n**1.1) for n in range(1, 9)])
    out = np.zeros(length)
    for k, step in enumerate((7, 12, 12, 0) * 6):
        out += s.lay(length, [2 * k * beat], pluck(sa / 2 * 2**(step / 12), 2.2), 0.35)
    tune = "4 . 6 7 . 9 7 . 6 4 2 . 4 . . . 11 . 12 . 11 9 7 . 9 . 7 6 4 . . . 4 6 7 9 11 . 9 . 7 . 6 4 2 4 0 .".split()
    for k, note in enumerate(tune):
        if note != ".": out += s.lay(length, [k * beat], pluck(sa * 2**(int(note) / 12), 0.9), random.uniform(.7, 1))
    low, high = _thud(0.25, 130, 82, 0.22), s.ring(0.12, [(340, .09, 1), (680, .06, .5), (1060, .03, .3)])
    out += s.lay(length, np.arange(0, 48, 4) * beat, low, 1.1) + s.lay(length, (np.arange(24) * 2 + 1) * beat, high, 0.5)
    return s.shaped(out, {0: -40, 160: -12, 350: 0, 3200: 0, 5200: -14, 11000: -40}, True)


def indicator(random):
    """The relay of a car's indicators."""
    tick = s.ring(0.03, [(1250, .014, 1), (2300, .010, .6), (3700, .006, .3)], random)
    return s.mix(0.05, (0, tick), (0.004, 0.5 * _thud(0.03, 320, 240, 0.02)))


def coffee_machine(random, seconds=4.0):
    """Pump, hot water and the thin stream into the cup. Closed."""
    length = int(seconds * RATE)
    turn = 2 * np.pi * np.arange(length) / length
    stroke = s.ring(0.018, [(210, .015, 1), (640, .010, .7), (1500, .006, .5)])
    strokes = s.beats(seconds, 50)
    pump = s.lay(length, strokes, stroke, random.uniform(.85, 1.1, len(strokes)))
    steam = s.noise(random, length, {0: -40, 1000: -8, 3500: 0, 8000: -5}, True) * (1 + 0.2 * s.wander(random, length, 5))
    stream = np.zeros(length)
    for hertz in (620, 780, 940, 1130, 1380, 1700):
        drops = random.uniform(0, seconds, int(seconds * 7))
        stream += s.lay(length, drops, s.ring(0.03, [(hertz, .022, 1), (hertz * 1.9, .01, .3)]),
                        random.uniform(.2, 1, len(drops)))
    return pump / pump.std() + 0.30 * steam + 0.45 * stream / stream.std() + 0.1 * np.sin(round(seconds * 100) * turn)
