"""The recorded voice: pairs of neighbouring sounds, each from the middle of one to the middle of the next.

They are stored as vocal-tract resonances (line frequencies) and the buzz or noise
that excites them, one frame a period of the voice. That form can be stretched, given
another melody and moved to another size of head without losing what makes it human.
"""
import os

import numpy as np
from scipy.signal import lfilter

from sound.cache import code_of

SOURCE = "/usr/share/festival/voices/hindi/hindi_NSK_diphone/group/NSKlpc.group"
RATE = 16000
ORDER = 20
UNUSED = {"x", "R", "zh", "sri", "ksh", "@", "L", "eh", "oh", "td"}

# Hindi has two vowels that the recorded speaker lacks; they are made from close ones by
# moving resonances (Hz -> Hz).
BORROWED = {
    "E": ("ee", [0, 450, 2030, 2570, 8000], [0, 590, 1880, 2500, 8000]),
    "O": ("oo", [0, 445, 1010, 2370, 8000], [0, 585, 980, 2400, 8000]),
}


def _mu_law(data):
    u = ~np.frombuffer(data, np.uint8)
    u = u.astype(np.int32)
    size = (((u & 15) << 3) + 0x84 << ((u >> 4) & 7)) - 0x84
    return np.where(u & 0x80, -size, size) / 32768.0


def _read(path):
    """Yields name, frame times, filter coefficients, excitation and the frame where the second sound begins."""
    data = open(path, "rb").read()
    end = b"EST_Header_End\n"
    at = data.index(end) + len(end)
    count = int(data[:at].split(b"NumEntries ")[1].split()[0])
    index = []
    for _ in range(count):
        stop = data.index(b"\n", at)
        name, *numbers = data[at:stop].split()
        index.append((name.decode(), *map(int, numbers)))
        at = stop + 1
    for name, track, signal, middle in index:
        track, signal = track + at, signal + at
        start = data.index(end, track) + len(end)
        header = data[track:start]
        frames = int(header.split(b"NumFrames ")[1].split()[0])
        columns = int(header.split(b"NumChannels ")[1].split()[0]) + 2
        table = np.frombuffer(data, "<f4", frames * columns, start).reshape(frames, columns)
        offset, size = (int.from_bytes(data[signal + i:signal + i + 4], "big") for i in (4, 8))
        excitation = _mu_law(data[signal + offset:signal + offset + size])
        yield name, table[:, 0].astype(float), table[:, 3:].astype(float), excitation, middle


def to_lines(filters):
    """Filter coefficients -> line frequencies in Hz, which can be mixed without breaking the filter."""
    n = len(filters)
    a = np.concatenate([np.ones((n, 1)), -filters], axis=1)
    longer = np.concatenate([a, np.zeros((n, 1))], axis=1)
    lines = []
    for sign in (1, -1):
        p = longer + sign * longer[:, ::-1]
        for k in range(1, p.shape[1]):             # divide by (1 + z) or (1 - z)
            p[:, k] -= sign * p[:, k - 1]
        p = p[:, :-1]
        companion = np.zeros((n, ORDER, ORDER))
        companion[:, np.arange(1, ORDER), np.arange(ORDER - 1)] = 1
        companion[:, 0, :] = -p[:, 1:] / p[:, :1]
        angles = np.sort(np.abs(np.angle(np.linalg.eigvals(companion))), axis=1)
        lines.append(angles[:, ::2])
    return np.sort(np.concatenate(lines, axis=1), axis=1) * RATE / (2 * np.pi)


def to_filters(lines):
    """Line frequencies in Hz -> filter coefficients [1, a1, ...] for the synthesis."""
    angles = 2 * np.pi * np.sort(lines, axis=1) / RATE
    halves = []
    for start, sign in ((0, 1), (1, -1)):
        p = np.ones((len(lines), 1))
        for k in range(start, ORDER, 2):
            middle = -2 * np.cos(angles[:, k:k + 1])
            q = np.zeros((len(lines), p.shape[1] + 2))
            q[:, :-2] += p
            q[:, 1:-1] += p * middle
            q[:, 2:] += p
            p = q
        q = np.zeros((len(lines), p.shape[1] + 1))
        q[:, :-1] += p
        q[:, 1:] += sign * p
        halves.append(q)
    return (halves[0] + halves[1])[:, :ORDER + 1] / 2


def _play(times, filters, excitation):
    """The unit as it was recorded."""
    marks = (times * RATE).astype(int)
    edges = np.concatenate([[0], (marks[1:] + marks[:-1]) // 2, [len(excitation)]])
    sound, state = np.zeros(len(excitation)), np.zeros(ORDER)
    for k in range(len(times)):
        a, b = edges[k], edges[k + 1]
        if b > a:
            sound[a:b], state = lfilter([1], np.concatenate([[1], -filters[k]]), excitation[a:b], zi=state)
    return sound


def _periods(sound, step=80):
    """Period in samples and how surely the sound repeats, every 5 ms."""
    half, lags = 260, np.arange(78, 134)                  # the speaker stays between 120 and 205 Hz
    smooth = lfilter([1], [1, -0.9], np.concatenate([np.zeros(half + 140), sound, np.zeros(half + 140)]))
    periods, surety = [], []
    for centre in range(half + 140, len(smooth) - half - 140, step):
        part = smooth[centre - half:centre + half]
        part = part - part.mean()
        size = part @ part + 1e-7
        pairs = ((part[lag:], part[:-lag]) for lag in lags)
        match = np.array([2 * a @ b / (a @ a + b @ b + 1e-7) for a, b in pairs])
        best = int(np.argmax(match))
        periods.append(lags[best])
        surety.append(match[best] if size > 1e-3 else 0.0)
    return np.array(periods), np.array(surety)


def _closures(excitation, periods, surety, step=80):
    """Where the vocal cords close, period after period: the steep falls of the excitation.

    The marks that come with the recordings sit on wave crests, which wander with the vowel;
    a voice laid out by them sounds rough. The best chain of falls is found by dynamic programming.
    """
    fall = -np.diff(np.convolve(excitation, np.hanning(9) / 4, "same"), prepend=0)
    peaks = np.nonzero((fall[1:-1] > fall[:-2]) & (fall[1:-1] >= fall[2:]) & (fall[1:-1] > 0))[0] + 1
    local = np.sqrt(np.convolve(fall ** 2, np.ones(240) / 240, "same")) + 1e-5
    slot = np.minimum(peaks // step, len(periods) - 1)
    peaks, slot = peaks[surety[slot] > 0.55], slot[surety[slot] > 0.55]
    if not len(peaks):
        return peaks
    worth = np.minimum(fall[peaks] / local[peaks], 4.0)
    score, back = worth.copy(), np.full(len(peaks), -1)
    for j, (p, w) in enumerate(zip(peaks, worth)):
        period = periods[slot[j]]
        low, high = np.searchsorted(peaks, (p - 1.35 * period, p - 0.7 * period))
        if high > low:
            chain = score[low:high] - 60 * np.log((p - peaks[low:high]) / period) ** 2
            best = int(np.argmax(chain))
            if chain[best] > 0:
                score[j], back[j] = w + chain[best], low + best
    marks, taken = [], np.zeros(len(peaks), bool)
    order = np.argsort(-score)
    for j in order:                                       # the longest chain first, then others beside it
        chain, k = [], j
        while k >= 0 and not taken[k]:
            chain.append(k)
            k = back[k]
        spots = peaks[chain]
        if len(chain) >= 3 and all(abs(spots[:, None] - np.array(marks or [-9999])).min(axis=1) > 60):
            marks += list(spots)
        taken[chain] = True
    return np.sort(np.array(marks, int))


def _mark(sound, excitation):
    """New frames for a unit: one at each closure, and every 5 ms where there is no voice."""
    periods, surety = _periods(sound)
    closures = _closures(excitation, periods, surety)
    marks, voiced = [], []
    at = 40
    for c in list(closures) + [len(excitation) - 20]:
        while c - at > 150:
            marks.append(at)
            voiced.append(False)
            at += 80
        if c in closures:
            if marks and not voiced[-1] and c - marks[-1] < 40:
                marks.pop(), voiced.pop()
            marks.append(c)
            voiced.append(True)
            at = c + 80
    # A unit begins and ends within a sound; a frame or two cut off from its voice would crackle there.
    sung = np.nonzero(voiced)[0]
    first = sung[0] if len(sung) and sung[0] <= 3 else 0
    last = sung[-1] if len(sung) and len(voiced) - 1 - sung[-1] <= 3 else len(voiced) - 1
    marks, voiced = np.array(marks[first:last + 1]), np.array(voiced[first:last + 1])
    reach = np.convolve(sound ** 2, np.hanning(201) / 100, "same")
    return marks, voiced, np.sqrt(reach[marks] + 1e-10)


class Units:
    """All units, ready for synthesis. The first use takes some seconds and leaves a cache."""

    def __init__(self, cache_folder):
        cache = os.path.join(cache_folder, f"units-{code_of(__file__)}.npz")
        if not os.path.exists(cache):
            self._prepare(cache)
        with np.load(cache, allow_pickle=False) as f:
            data = {k: f[k] for k in f.files}
        self.all = {}
        frames, samples = data["frames"], data["samples"]
        for i, name in enumerate(data["names"]):
            f, s = slice(frames[i], frames[i + 1]), slice(samples[i], samples[i + 1])
            self.all[str(name)] = (data["times"][f], data["lines"][f], data["excitation"][s], float(data["middles"][i]),
                                   data["levels"][f], data["voiced"][f])

    @staticmethod
    def _prepare(cache):
        names, middles, times, lines, excitations, levels, voiced = [], [], [], [], [], [], []
        for name, t, a, e, middle in _read(SOURCE):
            if UNUSED & set(name.split("-")) or len(t) < 3:
                continue
            marks, voice, level = _mark(_play(t, a, e), e)
            own = to_lines(a)
            names.append(name)
            middles.append(t[min(middle, len(t) - 1)])
            times.append(marks / RATE)
            lines.append(np.stack([np.interp(marks / RATE, t, own[:, k]) for k in range(ORDER)], axis=1))
            excitations.append(e.astype(np.float32))
            levels.append(level)
            voiced.append(voice)
        os.makedirs(os.path.dirname(cache), exist_ok=True)
        np.savez(cache + ".part.npz", names=np.array(names), middles=np.array(middles),
                 frames=np.cumsum([0] + [len(t) for t in times]), samples=np.cumsum([0] + [len(e) for e in excitations]),
                 times=np.concatenate(times), lines=np.concatenate(lines), excitation=np.concatenate(excitations),
                 levels=np.concatenate(levels), voiced=np.concatenate(voiced))
        os.replace(cache + ".part.npz", cache)

    def find(self, first, second):
        """The unit between two sounds; a rare pair is cut together from the nearest ones."""
        a, b = BORROWED.get(first, (first,))[0], BORROWED.get(second, (second,))[0]
        for name in (f"{a}-{b}", f"{a}-pau", f"pau-{b}"):
            if name in self.all:
                return self.all[name]
        return self.all["pau-pau"]
