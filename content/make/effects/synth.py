"""Building blocks of the effects.

Loops are made on a closed circle of samples: whatever runs over the end comes in again
at the start. So they have no seam that would have to be hidden.
"""
import numpy as np

from sound.audio import RATE, db


def clock(seconds):
    return np.arange(int(seconds * RATE)) / RATE


def shaped(x, curve, closed=False):
    """Gains in dB at frequencies in Hz; a closed sound stays closed."""
    size = len(x) if closed else 1 << int(np.ceil(np.log2(len(x) + 2048)))
    f = np.log(np.fft.rfftfreq(size, 1 / RATE) + 15)
    points = sorted(curve.items())
    gains = db(np.interp(f, [np.log(p + 15) for p, _ in points], [g for _, g in points]))
    return np.fft.irfft(np.fft.rfft(x, size) * gains, size)[:len(x)]


def noise(random, length, curve=None, closed=False):
    """Noise with an average level of 1."""
    x = random.standard_normal(length)
    if curve:
        x = shaped(x, curve, closed)
    return x / (x.std() + 1e-12)


def pipe(x, hertz, strength=0.6, dull=1500.0, closed=True):
    """Sound that runs to and fro in a pipe, losing its brightness with every turn."""
    size = len(x) if closed else 1 << int(np.ceil(np.log2(len(x) + RATE // 4)))
    f = np.fft.rfftfreq(size, 1 / RATE)
    back = strength * np.exp(-1j * np.pi * f / hertz) / (1 + (f / dull) ** 2)
    return np.fft.irfft(np.fft.rfft(x, size) / (1 + back), size)[:len(x)]


def lay(length, starts, shape, gains, closed=True):
    """Lays copies of a short shape at many moments (seconds), between samples where need be."""
    out = np.zeros(length)
    starts, gains = np.asarray(starts) * RATE, np.broadcast_to(gains, len(starts))
    whole = np.floor(starts).astype(int)
    part = starts - whole
    steps = np.arange(len(shape) + 1)
    late, soon = np.append(0, shape), np.append(shape, 0)
    for w, p, g in zip(whole, part, gains):
        at = w + steps
        piece = g * ((1 - p) * soon + p * late)
        if closed:
            np.add.at(out, at % length, piece)
        else:
            inside = (at >= 0) & (at < length)
            out[at[inside]] += piece[inside]
    return out


def beats(seconds, rate):
    """Evenly spaced moments that fill a closed loop: `rate` a second, as nearly as fits."""
    count = round(seconds * rate)
    return np.arange(count) * seconds / count


def ring(seconds, modes, random=None):
    """A struck body: (Hz, seconds to fade by 60 dB, loudness) for each of its tones."""
    t = clock(seconds)
    out = np.zeros(len(t))
    for hertz, fade, gain in modes:
        if hertz < RATE / 2.1:
            start = random.uniform(0, 6.28) if random is not None else 0.0
            out += gain * np.sin(2 * np.pi * hertz * t + start) * np.exp(-6.9 * t / fade)
    return out * np.minimum(1, t / 0.0006)


def body(random, count, low, high, fade, slope=0.5):
    """Tones of an irregular body: lower ones ring longer."""
    hertz = np.sort(np.exp(random.uniform(np.log(low), np.log(high), count)))
    return [(h, fade * (low / h) ** slope * random.uniform(0.6, 1.4), (low / h) ** 0.3 * random.uniform(0.3, 1.0)) for h in hertz]


def burst(seconds, attack, fade):
    """Quick rise, then fading by 60 dB in `fade` seconds."""
    t = clock(seconds)
    return np.minimum(1, t / max(attack, 1e-4)) * np.exp(-6.9 * np.maximum(t - attack, 0) / fade)


def path(points, seconds):
    """A smooth line through (seconds, value)."""
    from scipy.interpolate import PchipInterpolator
    times, values = zip(*points)
    return PchipInterpolator(times, values)(np.clip(clock(seconds), times[0], times[-1]))


def tone(hertz, harmonics):
    """A tone whose pitch may move; harmonics as {number: loudness}."""
    turn = 2 * np.pi * np.cumsum(hertz) / RATE
    return sum(g * np.sin(n * turn) * (hertz * n < RATE / 2.2) for n, g in harmonics.items())


def wander(random, length, hertz, closed=True):
    """A slow random line between about -1 and 1."""
    f = np.fft.rfftfreq(length, 1 / RATE)
    spectrum = (random.standard_normal(len(f)) + 1j * random.standard_normal(len(f))) * np.exp(-(f / hertz) ** 2) * (f > 0)
    x = np.fft.irfft(spectrum, length)
    return x / (2 * x.std() + 1e-12)


def even(x, seconds=0.03):
    """A sound whose loudest moment has the level 1, so that parts can be weighed against each other."""
    width = max(int(seconds * RATE), 8)
    power = np.convolve(shaped(x, {0: -40, 60: -16, 200: -4, 600: 0, 11000: 0}) ** 2, np.ones(width) / width)
    return x / np.sqrt(power.max() + 1e-12)


def mix(length, *parts):
    """Adds (start in seconds, sound) up."""
    out = np.zeros(int(length * RATE))
    for start, x in parts:
        a = int(start * RATE)
        n = min(len(x), len(out) - a)
        if n > 0:
            out[a:a + n] += x[:n]
    return out


def echo(x, taps, dull=2500.0):
    """A few dull reflections from walls around: (seconds, gain)."""
    longest = max(t for t, _ in taps)
    out = np.concatenate([x, np.zeros(int(longest * RATE) + 1)])
    soft = shaped(x, {0: 0, dull: -3, 2 * dull: -12, 11000: -30})
    for t, g in taps:
        a = int(t * RATE)
        out[a:a + len(x)] += g * soft
    return out
