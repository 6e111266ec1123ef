"""What is always there: weather, street and garden. Loops are closed."""
import numpy as np

from sound.audio import RATE
from . import animals, synth as s


def _scatter(length, parts):
    """Lays sounds on a closed loop: (seconds, sound)."""
    out = np.zeros(length)
    for start, x in parts:
        np.add.at(out, (int(start * RATE) + np.arange(len(x))) % length, x)
    return out


def _far(x, loss=10):
    """What the air swallows on a long way."""
    return s.shaped(x, {0: 0, 700: 0, 2500: -0.4 * loss, 6000: -loss, 11000: -2 * loss})


def rain(random, seconds=6.0):
    length = int(seconds * RATE)
    sheet = s.noise(random, length, {0: -34, 200: -16, 900: -6, 3000: 0, 7000: -2, 11000: -8},
                    True) * (1 + 0.08 * s.wander(random, length, 2))
    near = np.zeros(length)
    for hertz in np.geomspace(900, 5200,
                              14):                                                          # drops on stone, leaves and water
        drops = random.uniform(0, seconds, int(seconds * 26))
        drop = s.ring(0.014, [(hertz, .010, 1), (hertz * 1.7, .005, .4)])
        near += s.lay(length, drops, drop, random.uniform(.1, 1, len(drops))**2)
    gutter = s.noise(random, length, {0: -40, 250: -4, 600: 0, 1300: -8, 4000: -26},
                     True) * (0.6 + 0.4 * np.abs(s.wander(random, length, 7)))
    return sheet + 0.55 * near / near.std() + 0.30 * gutter


def thunder(random):
    seconds = 6.5
    t = s.clock(seconds)
    crack = s.noise(random, int(0.5 * RATE), {0: -20, 150: 0, 900: 0, 4000: -10}) * s.burst(0.5, 0.002, 0.4)
    tears = sum(
        s.mix(seconds, (at, g * crack[:int(0.3 * RATE)] * s.burst(0.3, 0.004, 0.22)))
        for at, g in ((0.09, .7), (0.17, .8), (0.31, .5), (0.52, .45)))
    roll = np.zeros(len(t))
    for low, high, fade, gain in ((40, 160, 3.4, 1.0), (110, 420, 2.2, 0.9), (300, 1100, 1.1, 0.45)):
        part = s.noise(random, len(t), {0: -40, low: 0, high: 0, 2 * high: -14, 11000: -60})
        swell = np.clip(0.55 + 0.75 * s.wander(random, len(t), 1.6, False), 0.08, 2)
        roll += gain * part * swell * np.minimum(1, t / 0.15) * np.exp(-t / (0.55 * fade)) * np.clip((seconds - t) / 1.5, 0, 1)
    return s.mix(seconds, (0, 1.6 * crack), (0, tears), (0.05, 1.7 * roll))


def _passing(random, engine_hertz, seconds):
    """A vehicle some streets away."""
    t = s.clock(seconds)
    near = np.sin(np.pi * t / seconds)**3
    tyres = s.noise(random, len(t), {0: -30, 90: -4, 300: 0, 900: -6, 3000: -20})
    motor = s.tone(engine_hertz * (1 - 0.05 * np.tanh((t - seconds / 2) * 1.2)), {1: 1, 2: .7, 3: .5, 4: .3, 6: .15})
    return _far((tyres + 0.35 * motor) * near)


def _toot(random, low):
    """A far horn; the answer of the walls blurs it."""
    length = random.uniform(0.12, 0.35)
    t = s.clock(length)
    discs = ((low, 1), (low * 1.24, .8))
    x = sum(s.tone(np.full(len(t), hertz), {n: g / n**.6 for n in range(1, 9)}) for hertz, g in discs)
    x *= np.minimum(1, t / 0.02) * np.clip((length - t) / 0.04, 0, 1)
    return _far(s.echo(x, [(0.09, .5), (0.15, .4), (0.24, .28), (0.36, .18)]), 16)


def _cycle_bell(random):
    """The double stroke of a bicycle bell."""
    cup = s.ring(0.5, [(2140, .40, 1), (3390, .30, .6), (5230, .16, .3), (7480, .08, .15)])
    strokes = ((0, .6), (.045, .8), (.09, 1), (.26, .6), (.305, .8), (.35, 1))
    return _far(s.echo(s.mix(0.8, *[(at, g * cup) for at, g in strokes]), [(0.07, .2), (0.12, .14)]), 6)


def street(random, seconds=16.0):
    """A small town from the pavement: traffic behind the houses, a horn now and then, sparrows in a tree."""
    length = int(seconds * RATE)
    bed = s.noise(random, length, {0: -30, 50: -4, 130: 0, 400: -6, 1200: -13, 4000: -26, 11000: -44},
                  True) * (1 + 0.15 * s.wander(random, length, 0.5))
    parts = [(at, 0.17 * _passing(random, h, d))
             for at, h, d in ((1.0, 78, 5.5), (6.2, 54, 6.5), (11.5, 96, 4.0), (13.8, 62, 5.0))]
    parts += [(at, g * _toot(random, low))
              for at, low, g in ((3.7, 410, .14), (4.05, 410, .14), (9.4, 345, .09), (14.6, 505, .07))]
    parts += [(at, 0.24 * _far(animals.sparrow(random), 6)) for at in random.uniform(0, seconds, 9)]
    parts += [(7.1, 0.12 * _cycle_bell(random)), (12.3, 0.07 * _cycle_bell(random))]
    return 0.13 * bed + _scatter(length, parts)


def garden(random, seconds=20.0):
    """Leaves, sparrows, a bulbul, the koel further off, and the town only as a breath."""
    length = int(seconds * RATE)
    leaves = s.noise(random, length, {0: -40, 400: -12, 1500: -3, 4000: 0, 9000: -8}, True) * np.clip(
        0.5 + 0.5 * s.wander(random, length, 0.35), 0.05, 2)
    town = s.noise(random, length, {0: -30, 60: -3, 150: 0, 400: -8, 1500: -22, 11000: -50}, True)
    parts = [(at, random.uniform(.25, .7) * animals.sparrow(random)) for at in random.uniform(0, seconds, 17)]
    parts += [(at, 0.5 * s.echo(animals.bulbul(random), [(0.05, .12), (0.09, .08)])) for at in (2.2, 3.4, 9.8, 16.9)]
    parts += [(11.2, 0.55 * _far(s.echo(animals.koel(random), [(0.11, .3), (0.19, .2), (0.31, .12)]), 8))]
    return 0.09 * leaves + 0.10 * town + _scatter(length, parts)


def night(random, seconds=20.0):
    """Crickets in all gardens, a dog streets away, and hardly any town. Closed."""
    length = int(seconds * RATE)
    out = np.zeros(length)
    for _ in range(14):
        hertz, pulses, far = random.uniform(3100, 4300), random.integers(3, 6), random.uniform(0.15, 1)**2
        t = s.clock(0.016)
        pulse = np.sin(2 * np.pi * hertz * t) * np.sin(np.pi * t / 0.016)**2
        chirps = s.beats(seconds, random.uniform(1.6, 2.6)) + random.uniform(0, 0.5)
        chirps = chirps + random.normal(0, 0.015, len(chirps))
        for k in range(pulses): out += s.lay(length, chirps + 0.026 * k, pulse, far * (0.7 + 0.3 * k / pulses))
    town = s.noise(random, length, {0: -30, 50: -3, 110: 0, 300: -8, 1200: -24, 11000: -50}, True) * (1 + 0.2 * s.wander(random, length, 0.4))
    leaves = s.noise(random, length, {0: -40, 300: -10, 900: 0, 2500: -4, 9000: -20}, True) * np.clip(0.4 + 0.5 * s.wander(random, length, 0.3), 0.05, 2)
    dog = [(at, 0.22 * _far(s.echo(animals.bark_once(random), [(0.13, .4), (0.21, .3), (0.34, .2)]), 22)) for at in (6.1, 6.7, 7.6, 15.2)]
    return 0.5 * out / out.std() * 0.16 + 0.10 * town + 0.04 * leaves + _scatter(length, dog)


def _syllable(random, pitch, length):
    """Something that somebody says, too far away to be understood."""
    t = s.clock(length)
    melody = pitch * (1 + random.uniform(-.12, .12) * t / length + 0.02 * np.sin(2 * np.pi * 5 * t))
    cords = s.tone(melody, {n: 1 / n for n in range(1, 16)})
    first, second = random.uniform(320, 820), random.uniform(900, 2200)
    mouth = s.shaped(cords, {0: -30, 0.6 * first: -8, first: 3, 1.4 * first: -8, 0.85 * second: -6, second: 6, 1.2 * second: -6, 3000: -8, 4500: -22, 11000: -50})
    return mouth * np.sin(np.pi * t / length)**0.7


def market(random, seconds=18.0):
    """Many people talk and bargain, somebody praises his mangoes, a bell rings, scales clink. Closed."""
    length = int(seconds * RATE)
    out = np.zeros(length)
    for _ in range(26):
        pitch, near, at = random.uniform(*random.choice([(95, 150), (165, 260)])), random.uniform(0.25, 1)**1.5, random.uniform(0, 2)
        said = [_syllable(random, pitch * random.uniform(.92, 1.12), random.uniform(0.11, 0.24)) for _ in range(7)]
        while at < seconds:
            for _ in range(random.integers(3, 12)):
                x = said[random.integers(7)]
                np.add.at(out, (int(at * RATE) + np.arange(len(x))) % length, near * random.uniform(.6, 1) * x)
                at += len(x) / RATE * random.uniform(0.85, 1.15)
            at += random.uniform(0.4, 2.2)
    crowd = s.shaped(out, {0: -30, 250: -3, 900: 0, 2500: -1, 4500: -12, 11000: -34}, True)
    call = lambda pitch: s.echo(s.mix(1.5, (0, _syllable(random, pitch, 0.35)), (0.36, _syllable(random, 1.19 * pitch, 0.75)), (1.12, _syllable(random, pitch, 0.3))), [(0.06, .2), (0.11, .15)])
    bed = s.noise(random, length, {0: -30, 80: -4, 200: 0, 700: -8, 3000: -24, 11000: -44}, True)
    clink = s.ring(0.2, [(2350, .14, 1), (3620, .1, .5), (5200, .05, .2)])
    parts = [(at, 1.1 * _far(call(pitch), 5)) for at, pitch in ((2.5, 205), (5.9, 160), (11.0, 205), (14.6, 172))]
    parts += [(at, 0.10 * clink) for at in random.uniform(0, seconds, 6)] + [(8.6, 0.16 * _cycle_bell(random))]
    return crowd / crowd.std() + 0.3 * bed + _scatter(length, parts) / 0.35
