"""From raw voice to a clip: breath, evenness, a little room, equal loudness."""
import numpy as np
from scipy.ndimage import uniform_filter1d
from scipy.signal import fftconvolve

from sound import audio

LOUDNESS = -18.0              # LUFS, the same for every line of every speaker

# Brings the recorded voice to the average balance of human speech.
BALANCE = {0: -30, 60: -18, 90: -2, 120: 1, 300: 1, 500: 0, 1500: 0, 3500: -2, 4500: -3.5, 6000: 0, 8000: 2, 11000: 0}


def _room():
    """A furnished living room: a few early reflections and a short soft tail. Always the same."""
    random = np.random.default_rng(7)
    t = np.arange(int(0.16 * audio.RATE)) / audio.RATE
    tail = audio.band(random.standard_normal(len(t)), 250, 3500, 1) * np.exp(-t / 0.032)
    tail[:int(0.009 * audio.RATE)] = 0
    answer = 0.016 * tail
    for delay, gain in ((0.0041, 0.10), (0.0073, -0.08), (0.0117, 0.07), (0.0172, 0.05)):
        answer[int(delay * audio.RATE)] += gain
    answer[0] = 1
    return answer


ROOM = _room()


def _inhale(length, random):
    t = np.linspace(0, 1, int(length * audio.RATE))
    air = audio.band(random.standard_normal(len(t)), 700, 5200, 1)
    return air * np.minimum(t / 0.7, 1) ** 1.5 * np.minimum((1 - t) / 0.15, 1)


def compress(x, ratio=2.0, rate=audio.RATE):
    """Holds back loud words, not loud sounds: the difference between a and n is part of speech."""
    power = uniform_filter1d(uniform_filter1d(x * x, int(0.12 * rate)), int(0.16 * rate)) + 1e-12
    over = 10 * np.log10(power / np.mean(x * x))
    return x * audio.db(-np.maximum(over, 0) * (1 - 1 / ratio))


def finish(voice, speaker, pauses, random):
    curve = dict(BALANCE)
    for f in (3500, 4500, 6000, 8000, 11000):
        curve[f] -= speaker.soft
    x = audio.equalise(voice, curve)
    usual = np.sqrt(np.mean(x[np.abs(x) > 0.1 * np.abs(x).max()] ** 2))
    x = x / usual * 0.1
    for start, gap in pauses:                             # people breathe in before they go on
        if gap > 0.30 and random.random() < 0.7:
            length = min(gap - 0.10, 0.26)
            breath = _inhale(length, random) * 0.1 * audio.db(-27)
            at = int((start + gap - length - 0.02) * audio.RATE)
            x[at:at + len(breath)] += breath[:len(x) - at]
    x = compress(x)
    x = fftconvolve(x, ROOM)[:len(x)]
    x = audio.level_to(x, LOUDNESS)
    x += audio.db(-68) * audio.band(random.standard_normal(len(x)), 60, 1500, 1)
    return audio.fade(x, 0.01, 0.05)
