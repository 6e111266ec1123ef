"""Engines, built from their combustions: each one is a push of gas through an exhaust pipe."""
from dataclasses import dataclass, replace

import numpy as np

from sound.audio import RATE
from . import synth as s


@dataclass(frozen=True)
class Engine:
    fires: tuple              # crank angle of each combustion within 720 degrees
    speeds: tuple             # revolutions a minute of the low, middle and high recording
    push: float = 0.0016      # seconds a push lasts at its peak; large cylinders are slower
    pipe: float = 95.0        # lowest tone of the exhaust pipe
    dull: float = 900.0       # Hz above which the silencer swallows
    rough: float = 0.10       # difference from one combustion to the next
    knock: float = 0.0        # hard combustion of a diesel
    tick: float = 0.10        # valves and chain
    air: float = 0.25         # rushing of intake and exhaust
    whine: float = 0.0        # gears or turbo
    teeth: int = 21

    @property
    def loop(self):
        """The speed at which the single loop is taken; the game plays it from 0.85 to 2.1 times."""
        return self.speeds[0] * 1.6


FOUR, SIX, THREE, ONE = (0, 180, 360, 540), (0, 120, 240, 360, 480, 600), (0, 240, 480), (0,)
EIGHT = (0, 90, 180, 270, 360, 450, 540, 630)

ENGINES = {
    "tavren-velano": Engine(FOUR, (850, 2400, 5000), 0.0014, 118, 1000, 0.09, tick=0.14),
    "tavren-fortavan": Engine(FOUR, (760, 1800, 3400), 0.0024, 74, 750, 0.12, knock=0.45, tick=0.10, whine=0.05, teeth=27),
    "tavren-k580": Engine(EIGHT, (680, 1900, 4300), 0.0026, 62, 800, 0.16, tick=0.05, air=0.30),
    "tavren-porvanta": Engine(SIX, (880, 3000, 6400), 0.0013, 134, 1700, 0.07, tick=0.12, air=0.30, whine=0.03, teeth=19),
    "family-trekker": Engine(FOUR, (800, 1900, 3600), 0.0022, 84, 950, 0.18, knock=0.65, tick=0.20),
    "family-ridgeback": Engine(SIX, (720, 2000, 4200), 0.0020, 70, 850, 0.10, knock=0.15, tick=0.08),
    "tavren-atv": Engine(ONE, (1350, 3200, 6200), 0.0021, 150, 1500, 0.14, tick=0.22, air=0.35),
    "baraati": Engine(ONE, (950, 2100, 4000), 0.0034, 88, 1150, 0.15, tick=0.16, air=0.28),
    "varnok-2000": Engine((0, 315), (780, 1600, 3000), 0.0046, 54, 780, 0.17, tick=0.10, air=0.34),
    "raijin-hx": Engine((0, 270), (1250, 3600, 7600), 0.0016, 142, 1700, 0.10, tick=0.18, air=0.36, whine=0.03, teeth=23),
    "raijin-kr10": Engine(FOUR, (1350, 5000, 10500), 0.0010, 176, 2300, 0.06, tick=0.14, air=0.34, whine=0.05, teeth=19),
    "traffic-small": Engine(THREE, (900, 2300, 4600), 0.0015, 126, 850, 0.12, tick=0.12),
    "traffic-saloon": Engine(FOUR, (800, 2200, 4700), 0.0016, 104, 800, 0.08, tick=0.08),
    "traffic-van": Engine(FOUR, (780, 1800, 3300), 0.0023, 80, 700, 0.15, knock=0.55, tick=0.12),
    "traffic-scooter": Engine(ONE, (1700, 4200, 6800), 0.0012, 210, 1800, 0.12, tick=0.25, air=0.3),
}
ELECTRIC = {"velora-volt": (900, 4500, 10000)}
DRIVEN = (*(name for name in ENGINES if not name.startswith("traffic-")), *ELECTRIC)
TRUCK = Engine(SIX, (640, 1300, 2100), 0.0034, 56, 620, 0.12, knock=0.50, tick=0.06, whine=0.05, teeth=31)


def _combustions(engine, length, times, speeds, turns, random, closed):
    """The raw engine for pushes at given times, with the speed at each of them."""
    count = len(times)
    cylinder = np.arange(count) % len(engine.fires)
    own = random.normal(1, 0.08, len(engine.fires))[cylinder]
    rough = engine.rough * np.clip(900 / speeds, 0.25, 1.2)
    power = own * random.normal(1, rough, count)
    t = np.arange(int(0.03 * RATE)) / RATE
    width = 0.55 * engine.push * np.clip((1500 / speeds.mean()) ** 0.25, 0.6, 1.2)
    push = t / width * np.exp(1 - t / width) - 0.32 * (t / (3.2 * width)) * np.exp(1 - t / (3.2 * width))
    gas = s.pipe(s.lay(length, times, push, power, closed), engine.pipe, 0.62, 700, closed)
    gas = gas / (gas.std() + 1e-9)

    rush = np.abs(s.lay(length, times, np.exp(-t / (4 * width)), power, closed))
    air = s.noise(random, length, {0: -40, 150: -12, 500: 0, 1800: -4, 5000: -14, 11000: -30}, closed) * rush / (rush.mean() + 1e-9)
    sound = gas + 0.5 * engine.air * air

    if engine.knock:
        hit = s.ring(0.012, [(780, 0.010, 0.8), (1350, 0.009, 1.0), (2100, 0.007, 0.8), (3300, 0.005, 0.5)])
        clatter = s.lay(length, times, hit, power * random.uniform(0.5, 1.5, count), closed)
        sound += engine.knock * clatter / (clatter.std() + 1e-9) * 0.8
    if engine.tick:
        tap = s.ring(0.006, [(2600, 0.005, 1.0), (4300, 0.004, 0.8), (6100, 0.003, 0.4)])
        between = times + 0.45 * np.median(np.diff(times))
        taps = s.lay(length, between, tap, random.uniform(0.4, 1.2, count), closed)
        sound += engine.tick * taps / (taps.std() + 1e-9)
    if engine.whine:
        sound += engine.whine * 1.4 * (np.sin(engine.teeth * turns) + 0.4 * np.sin(2 * engine.teeth * turns))
    return sound


def _voice(engine, sound, closed):
    """Silencer and bodywork; then what small loudspeakers need of the lowest tones."""
    d = engine.dull
    sound = s.shaped(sound, {0: -60, 28: -20, 55: -3, 110: 0, d: 0, 2 * d: -7, 4 * d: -15, 11000: -32}, closed)
    sound = sound / sound.std()
    sound = np.tanh(0.95 * sound + 0.22 * sound ** 2 - 0.22)
    sound = sound - sound.mean()
    return s.shaped(sound, {0: -60, 40: -9, 90: -4, 200: 1, 400: 4, 1200: 4, 2500: 1, 11000: -3}, closed)


def steady(engine, speed, random, seconds=2.4):
    """A closed loop at one speed, a whole number of engine cycles long."""
    cycle = 120.0 / speed
    cycles = max(4, round(seconds / cycle))
    length = round(cycles * cycle * RATE)
    cycle = length / RATE / cycles
    times = (np.arange(cycles)[:, None] + np.array(engine.fires) / 720.0).ravel() * cycle
    times = times + random.normal(0, 0.004 * cycle * engine.rough / 0.1, len(times))
    turns = 2 * np.pi * 2 * cycles * np.arange(length) / length
    sound = _combustions(engine, length, np.sort(times), np.full(len(times), float(speed)), turns, random, True)
    return _voice(engine, sound, True)


def moving(engine, speeds, random):
    """An engine whose speed changes: one value (revolutions a minute) a sample."""
    turned = np.cumsum(speeds) / 60.0 / RATE              # revolutions so far
    times, order = [], []
    for k in range(int(turned[-1] / 2) + 1):
        for angle in engine.fires:
            at = np.searchsorted(turned, 2 * k + angle / 360.0)
            if at < len(speeds):
                times.append(at / RATE)
                order.append(speeds[at])
    sound = _combustions(engine, len(speeds), np.array(times), np.array(order), 2 * np.pi * turned, random, False)
    return _voice(engine, sound, False)


def ignition(engine, random, kick=False):
    """Starter motor, first combustions, settling at idle; fades into the loop."""
    idle = engine.speeds[0]
    crank = 0.16 if kick else 0.62
    t = s.clock(crank)
    beat = 5.2 + 1.2 * len(engine.fires) / 4
    load = 0.6 + 0.4 * np.sin(2 * np.pi * beat * t) ** 2
    motor = s.tone(np.full(len(t), 128.0) * (0.9 + 0.15 * load), {1: .5, 2: .5, 3: .35, 5: .25, 7: .2, 11: .12}) * load
    motor = motor + 0.5 * s.noise(random, len(t), {0: -40, 700: 0, 2500: 0, 6000: -20}) * load
    motor *= np.minimum(1, t / 0.02) * np.minimum(1, (crank - t) / 0.04)
    rise = s.path([(0, 900 if kick else 260), (0.12, 0.9 * idle), (0.32, 1.75 * idle), (0.8, 1.25 * idle), (1.3, idle)], 1.3)
    running = moving(engine, rise, random)
    running = running / running.std() * np.minimum(1, s.clock(1.3) / 0.10)[:len(running)]
    running *= np.clip((1.3 - s.clock(1.3)) / 0.45, 0, 1) ** 0.7
    clunk = s.ring(0.08, [(310, 0.05, 1), (840, 0.04, .7), (1900, 0.03, .4)])
    return s.mix(crank + 1.25, (0, 0.8 * clunk), (0.01, 0.55 * motor / motor.std()), (crank - 0.06, running))


def electric(speed, random, seconds=2.4):
    """Whine of the motor, singing of its inverter and some rolling gears."""
    turns = round(seconds * speed / 60)
    length = round(turns * 60 / speed * RATE)
    circle = 2 * np.pi * np.arange(length) / length
    breath = 1 + 0.12 * s.wander(random, length, 3)
    sound = np.zeros(length)
    for order, gain in ((4, .25), (8, 1.0), (16, .45), (24, .30), (48, .12)):
        hertz = order * speed / 60
        if 60 < hertz < 9000:
            sound += gain * min(1, (1200 / hertz) ** 0.4) * np.sin(order * turns * circle + random.uniform(0, 6)) * breath
    side = round(seconds * 4000)
    for k in (-2, 2):
        sound += 0.05 * np.sin((side + k * turns * 2) * circle)
    gears = s.noise(random, length, {0: -40, 200: -6, 700: 0, 2000: -8, 6000: -24}, True)
    return sound + (0.10 + 0.12 * speed / 10000) * gears


def ready_tone():
    """Two soft notes: the electric car is awake."""
    low = s.ring(0.9, [(523, 0.8, 1), (1046, 0.5, .25), (1570, 0.3, .08)])
    high = s.ring(1.0, [(784, 0.9, 1), (1568, 0.5, .25), (2350, 0.3, .08)])
    return s.mix(1.15, (0, low), (0.14, high))


def pulling(engine):
    """The same engine under full load: harder, less muffled."""
    return replace(engine, dull=engine.dull * 1.5, air=engine.air * 1.5, push=engine.push * 0.85)
