"""Festival sounds. All of them carry the answer of the houses around."""
import numpy as np

from sound.audio import RATE
from . import synth as s

STREET = [(0.083, .16), (0.137, .11), (0.211, .08), (0.318, .05)]


def _bang(random, size, seconds):
    """An explosion: a hard front, then air that rolls back. `size` 1 is a large shell."""
    t = s.clock(seconds)
    front = s.noise(random, int(0.03 * RATE), {0: -12, 300: 0, 3000: 0, 9000: -8}) * s.burst(0.03, 0.0003, 0.02)
    boom = s.tone(55 / size + 95 / size * np.exp(-t / 0.03), {1: 1, 2: .6, 3: .3}) * s.burst(
        seconds, 0.002, 0.55 * size * seconds)
    air = s.noise(random, len(t), {0: -20, 70: 0, 350: -1, 1200: -9, 5000: -24}) * s.burst(seconds, 0.003, 0.95 * seconds)
    return s.mix(seconds, (0, 2.2 * front), (0, 2.2 * boom), (0, 1.6 * air))


def launch(random):
    """The push out of the tube, then the whistle of the rise."""
    t = s.clock(1.1)
    thump = s.tone(70 + 130 * np.exp(-t / 0.02), {1: 1, 2: .5}) * s.burst(1.1, 0.002, 0.20)
    hiss = s.noise(random, len(t), {0: -40, 500: -6, 1800: 0, 6000: -5}) * np.minimum(1, t / 0.05) * np.exp(-t / 0.32)
    rise = s.path([(0, 900), (0.25, 1750), (1.1, 2500)], 1.1) * (1 + .012 * s.wander(random, len(t), 30, False))
    whistle = s.tone(rise, {1: 1, 2: .25}) * np.minimum(1, t / 0.12) * np.clip((1.1 - t) / 0.8, 0, 1)**2
    return s.mix(1.1, (0, 2.6 * thump), (0, 0.8 * hiss), (0.02, 0.30 * whistle))


def burst(random):
    return s.echo(_bang(random, 1.0, 2.0), STREET + [(0.47, .05), (0.66, .035)])


def bang(random):
    return s.echo(_bang(random, 0.6, 0.6), STREET)


def _pops(random, seconds, moments):
    """Short dry snaps."""
    parts = []
    for at in moments:
        length = random.uniform(0.008, 0.020)
        shape = s.burst(length, 0.0003, 0.7 * length)
        parts.append((at, random.uniform(.25, 1) * shape * s.noise(random, len(shape), {0: -30, 1200: 0, 6500: 0, 10500: -10})))
    return s.mix(seconds, *parts)


def crackle(random):
    """Hundreds of stars that end in a snap each."""
    moments = np.clip(random.gamma(2.4, 0.24, 240), 0.01, 1.75)
    return s.echo(_pops(random, 1.8, moments), [(0.083, .12), (0.137, .08)])


def chain(random):
    """A string of small crackers, uneven and quick."""
    at, parts = 0.0, []
    while at < 3.4:
        parts.append((at, random.uniform(.45, 1) * _bang(random, random.uniform(.26, .36), 0.16)))
        at += random.choice([0.025, 0.05, 0.075, 0.11], p=[.3, .35, .22, .13]) * random.uniform(.8, 1.2)
    return s.echo(s.mix(3.6, *parts), STREET)


def pop(random):
    """One small cracker."""
    return s.echo(_bang(random, 0.3, 0.16), STREET[:2])


def comet(random):
    """The light push of a narrow tube."""
    t = s.clock(0.5)
    thump = s.tone(120 + 190 * np.exp(-t / 0.012), {1: 1, 2: .4}) * s.burst(0.5, 0.001, 0.09)
    hiss = s.noise(random, len(t), {0: -40, 700: -8, 2600: 0, 8000: -6}) * np.minimum(1, t / 0.02) * np.exp(-t / 0.14)
    return s.echo(s.mix(0.5, (0, 2.2 * thump), (0, 0.7 * hiss)), STREET[:2])


def rocket(random):
    """It tears itself away, screams and is gone."""
    t = s.clock(1.9)
    away = np.minimum(1, t / 0.03) * (0.25 + 0.75 * np.exp(-t / 0.5)) * np.clip((1.9 - t) / 0.5, 0, 1)
    roar = s.noise(random, len(t), {0: -30, 180: -4, 900: 0, 4000: -4, 9000: -12}) * (1 + 0.3 * s.wander(random, len(t), 30, False))
    scream = s.tone(s.path([(0, 1300), (0.3, 2300), (1.9, 1700)], 1.9) * (1 + .02 * s.wander(random, len(t), 40, False)), {1: 1, 2: .4, 3: .2}) * np.clip((t - 0.05) / 0.2, 0, 1)
    return s.echo(s.mix(1.9, (0, (roar + 0.28 * scream) * away)), STREET[:3])


def bee(random):
    """It hums higher and higher, with a flutter."""
    t = s.clock(3.4)
    pitch = s.path([(0, 190), (0.5, 330), (2.6, 420), (3.4, 560)], 3.4) * (1 + .05 * s.wander(random, len(t), 9, False))
    flutter = 0.6 + 0.4 * np.sin(2 * np.pi * np.cumsum(11 + 5 * s.wander(random, len(t), 2, False)) / RATE)
    hum = s.tone(pitch, {1: 1, 2: .7, 3: .5, 4: .3, 6: .15}) * flutter
    fire = s.noise(random, len(t), {0: -40, 900: -8, 3000: 0, 9000: -4}) * (0.7 + 0.3 * flutter)
    return s.mix(3.4, (0, (0.8 * hum + 0.35 * fire) * np.minimum(1, t / 0.08) * np.clip((3.4 - t) / 0.1, 0, 1)))


def fountain(random, seconds=3.0):
    """Sparks pouring up. Closed."""
    length = int(seconds * RATE)
    pour = s.noise(random, length, {0: -40, 300: -10, 1200: -2, 4000: 0, 9000: -6},
                   True) * (1 + 0.22 * s.wander(random, length, 14))
    spark = s.noise(random, 90, {0: -30, 2500: 0}) * s.burst(90.5 / RATE, 0.0002, 0.003)[:90]
    snaps = s.lay(length, random.uniform(0, seconds, 150), spark, random.uniform(.2, 1, 150)**2)
    return pour + 0.45 * snaps / snaps.std()


def spinner(random, seconds=2.4):
    """A wheel of fire on the ground, nine turns a second. Closed."""
    length, turns = int(seconds * RATE), round(seconds * 9)
    turn = 2 * np.pi * turns * np.arange(length) / length
    near = 0.55 + 0.45 * np.sin(turn)
    fire = s.noise(random, length, {0: -40, 500: -8, 1800: 0, 5000: -2, 10000: -10}, True) * near
    whirr = np.sin(round(seconds * 640) / turns * turn + 1.6 * np.sin(turn)) * near
    return fire + 0.25 * whirr


def fuse(random, seconds=1.6):
    """It hisses and spits. Closed."""
    length = int(seconds * RATE)
    hiss = s.noise(random, length, {0: -40, 1500: -8, 5000: 0, 10000: -3}, True) * (1 + 0.4 * s.wander(random, length, 25))
    spit = s.noise(random, 140, {0: -30, 1800: 0, 8000: -6}) * s.burst(140.5 / RATE, 0.0002, 0.003)[:140]
    spits = s.lay(length, random.uniform(0, seconds, 46), spit, random.uniform(.2, 1, 46)**2)
    return hiss + 0.6 * spits / spits.std()


def exhaust_pop(random):
    """Unburnt petrol going off in a hot pipe."""
    first = _bang(random, 0.42, 0.24)
    x = s.mix(0.42, (0, first), (0.055, 0.45 * _bang(random, 0.34, 0.14)), (0.098, 0.28 * _bang(random, 0.3, 0.12)))
    return s.echo(s.pipe(x, 130, 0.45, 1400, False), [(0.042, .10), (0.081, .06)])
