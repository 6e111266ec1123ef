"""Horns, tyres and the small sounds that tell something."""
import numpy as np

from sound.audio import RATE
from . import synth as s


def horn(random):
    """Two discs of a car horn, a minor third apart."""
    t = s.clock(0.55)
    press = 1 - 0.05 * np.exp(-t / 0.012)
    discs = sum(np.tanh(1.6 * s.tone(h * press, {1: 1, 2: .7, 3: .6, 4: .4})) for h in (415, 494))
    x = s.shaped(discs, {0: -30, 350: -4, 900: 0, 2400: 5, 4200: 0, 8000: -14})
    return s.echo(x * np.minimum(1, t / 0.012) * np.clip((0.55 - t) / 0.035, 0, 1), [(0.031, .10), (0.064, .07), (0.11, .05)])


def skid(random, seconds=3.0):
    """Rubber that sticks and slips: several wavering squeals over scraping. Closed."""
    length = int(seconds * RATE)
    turn = 2 * np.pi * np.arange(length) / length
    out = np.zeros(length)
    for hertz, gain in ((742, 1.0), (811, .7), (968, .5), (1290, .25)):
        sway = 0.9 * np.cumsum(s.wander(random, length, 18)) * 2 * np.pi * 0.022 * hertz / RATE
        sway -= np.linspace(0, sway[-1], length)                                                          # ends where it began
        phase = round(hertz * seconds) * turn + sway
        grip = np.clip(0.7 + 0.5 * s.wander(random, length, 9), 0.1, 1.6)
        out += gain * grip * (np.sin(phase) + .45 * np.sin(2 * phase) + .25 * np.sin(3 * phase) + .12 * np.sin(4 * phase))
    scrape = s.noise(random, length, {0: -40, 350: -6, 1100: 0, 3500: -5, 9000: -18}, True)
    return out / out.std() + 0.55 * scrape


def jets(random, seconds=2.4):
    """Gas that tears out of four nozzles, over the rumble of the air that it pushes. Closed."""
    length = int(seconds * RATE)
    tear = s.noise(random, length, {0: -40, 250: -12, 900: -3, 2600: 0, 6000: -5, 11000: -14}, True) * (1 + 0.18 * s.wander(random, length, 30))
    rumble = s.noise(random, length, {0: -30, 45: -2, 90: 0, 220: -7, 700: -26}, True) * (1 + 0.35 * s.wander(random, length, 11))
    turn = 2 * np.pi * np.arange(length) / length
    whistle = sum(g * np.sin(round(h * seconds) * turn + 2 * s.wander(random, length, 6)) for h, g in ((1180, 1), (1213, .8), (2390, .4)))
    return s.pipe(tear, 190, 0.35) + 1.1 * rumble + 0.09 * whistle


def _bell(hertz, seconds=0.9):
    return s.ring(seconds, [(hertz, .8, 1), (2 * hertz, .45, .35), (3.01 * hertz, .28, .18), (5.4 * hertz, .10, .10)])


def score(random):
    """Three rising notes and a sparkle."""
    notes = [(0, _bell(784)), (0.085, _bell(988)), (0.17, 1.1 * _bell(1319, 1.0))]
    sparkle = [(0.2 + 0.035 * i, 0.10 * _bell(h, 0.4)) for i, h in enumerate((2637, 3136, 3951, 3136, 3951))]
    return s.mix(1.2, *notes, *sparkle)


def _beep(hertz, seconds):
    """A loudspeaker beside a race track."""
    t = s.clock(seconds)
    x = s.tone(np.full(len(t), float(hertz)), {1: 1, 2: .35, 3: .3, 5: .12}) * np.minimum(1, t / 0.006) * np.clip((seconds - t) / 0.05, 0, 1)
    return s.shaped(x, {0: -30, 300: -8, 900: 0, 3500: 0, 7000: -16})


def grid_light(random):
    """One of the lights before a race goes on."""
    return s.echo(_beep(587, 0.24), [(0.045, .16), (0.11, .09), (0.19, .05)])


def race_start(random):
    """All are green."""
    return s.echo(_beep(1175, 0.7) + 0.5 * _beep(880, 0.7), [(0.045, .16), (0.11, .09), (0.19, .05)])


def notification(random):
    """Two soft wooden notes."""
    wood = lambda h: s.ring(0.4, [(h, .30, 1), (3.9 * h, .06, .22), (9.2 * h, .02, .06)])
    return s.mix(0.52, (0, 0.8 * wood(659)), (0.105, wood(880)))
