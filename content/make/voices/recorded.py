"""A real recording in place of the made voice: levelled alike, with the mouth fitted to it."""
import os

import numpy as np

from sound import audio
from .finish import LOUDNESS
from .melody import Spoken

ENDINGS = (".wav", ".flac", ".ogg", ".aiff")


def find(folder, *name):
    for ending in ENDINGS:
        path = os.path.join(folder, *name) + ending
        if os.path.exists(path):
            return path
    return None


def _look(x, step=220):
    """How the sound looks in 18 bands every 10 ms; what two speakers of a line have in common."""
    frames = np.lib.stride_tricks.sliding_window_view(np.concatenate([x, np.zeros(512)]), 512)[::step]
    power = np.abs(np.fft.rfft(frames * np.hanning(512))) ** 2
    edges = (np.geomspace(120, 7500, 20) / audio.RATE * 512).astype(int)
    bands = np.stack([power[:, a:max(b, a + 1)].mean(axis=1) for a, b in zip(edges, edges[2:])], axis=1)
    bands = np.log(bands + 1e-7 * power.max())
    return (bands - bands.mean(axis=0)) / (bands.std(axis=0) + 1e-6)


def _path(a, b):
    """The cheapest way through both sounds at once: for each step of `a` the step of `b`."""
    cost = np.sqrt(((a[:, None] - b[None]) ** 2).sum(axis=2))
    total = np.full((len(a) + 1, len(b) + 1), np.inf)
    total[0, 0] = 0
    for i in range(len(a)):
        for j in range(len(b)):
            total[i + 1, j + 1] = cost[i, j] + min(total[i, j], total[i, j + 1] + 0.5, total[i + 1, j] + 0.5)
    i, j, match = len(a), len(b), np.zeros(len(a), int)
    while i > 0 and j > 0:
        match[i - 1] = j - 1
        step = np.argmin([total[i - 1, j - 1], total[i - 1, j], total[i, j - 1]])
        i, j = i - (step != 2), j - (step != 1)
    return match


def take(path, sounds, made):
    """The finished recording, and the sounds of the made line moved to where they are in it."""
    x = audio.load(path)
    loud = np.nonzero(np.convolve(np.abs(x), np.ones(220) / 220, "same") > 0.02 * np.abs(x).max())[0]
    x = x[max(0, loud[0] - 1300):loud[-1] + 3300]
    x = audio.fade(audio.level_to(audio.band(x, 70), LOUDNESS), 0.01, 0.05)
    match = _path(_look(made), _look(x)) * 0.01
    steps = np.arange(len(match)) * 0.01
    moved = []
    for s in sounds:
        start, end = np.interp([s.start, s.end], steps, match)
        moved.append(Spoken(s.unit, start, max(end - start, 0.01), s.loud))
    return x, moved
