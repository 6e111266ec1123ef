"""Turns planned sounds into a voice, period by period."""
from fractions import Fraction
from functools import lru_cache

import numpy as np
from scipy.ndimage import uniform_filter1d
from scipy.signal import lfilter, resample_poly

from sound.audio import RATE, band, db
from . import units as u
from .melody import Spoken

OPEN = {"a", "aa", "ih", "iy", "uh", "uw", "ee", "oo", "E", "O", "ay", "aw"}
SONORANT = OPEN | {"n", "m", "N", "l", "r", "y", "v"}
VOICED = SONORANT | {"b", "g", "dh", "D", "j"}
ASPIRATED = {"kh", "gh", "tth", "ddh", "bh"}
BLEND = 0.25                  # share of each neighbour in a period of the excitation
USUAL_LEVEL = np.log(0.115)   # loudness of the recorded vowels, to which single ones are drawn

# The recordings end at 5 kHz; hissing sounds get their upper part back: lowest Hz, share.
HISS = {"s": (4300, 0.85), "sh": (2900, 0.55), "ch": (3200, 0.8), "j": (3200, 0.3), "z": (4300, 0.5), "T": (3200, 0.25),
        "th": (3800, 0.25), "tth": (3400, 0.3), "k": (2800, 0.15), "kh": (2800, 0.25), "f": (3800, 0.12)}


def _expand(sounds, end):
    """Sounds that were not recorded as such become two; silence stands between the clauses."""
    result = [Spoken("pau", 0, sounds[0].start)]
    for i, s in enumerate(sounds):
        if s.start - result[-1].end > 0.01:
            result.append(Spoken("pau", result[-1].end, s.start - result[-1].end))
        unit, after = s.unit, sounds[i + 1].unit if i + 1 < len(sounds) else "pau"
        if unit.endswith("~"):                            # through the nose: the vowel closes into a short n
            part = 0.0 if after in ("n", "m", "N") else min(0.036, 0.3 * s.length)
            result.append(Spoken(unit[:-1], s.start, s.length - part, s.loud))
            if part:
                result.append(Spoken("n", s.end - part, part, s.loud - 3))
        elif unit.endswith("+"):                          # a puff of air after the consonant
            part = min(0.045, 0.45 * s.length)
            result.append(Spoken(unit[:-1], s.start, s.length - part, s.loud))
            result.append(Spoken("h", s.end - part, part, s.loud - 2))
        else:
            result.append(Spoken({"D_": "D", "z": "s"}.get(unit, unit), s.start, s.length, s.loud))
    result.append(Spoken("pau", result[-1].end, max(end - result[-1].end, 0.05)))
    return result


def _joint(s):
    """Where inside a sound two units meet; a puff of air belongs wholly to the second."""
    return s.start + s.length * (0.32 if s.unit in ASPIRATED else 0.5)


def _span(unit, target, whole):
    """How much of a recorded half is used: what lies next to the change, at nearly its own pace."""
    if unit in OPEN:
        return np.clip(1.25 * target, 0.45 * whole, whole)
    if unit in SONORANT:
        return np.clip(1.15 * target, 0.5 * whole, whole)
    return min(whole, max(target, 0.02))


class _Piece:
    """The periods of the new voice between the middles of two neighbouring sounds."""

    def __init__(self, first, second, now, store, melody, speaker, random):
        times, lines, self.excitation, middle, levels, voice = store.find(first.unit, second.unit)
        begin, change, finish = _joint(first), first.end, _joint(second)
        left = _span(first.unit, change - begin, middle - times[0])
        right = _span(second.unit, finish - change, times[-1] - middle)
        at, index = [], []
        while now < finish:
            if now < change:
                there = middle - left * (change - now) / max(change - begin, 1e-4)
            else:
                there = middle + right * (now - change) / max(finish - change, 1e-4)
            k = int(np.clip(np.searchsorted(times, there), 1, len(times) - 1))
            k -= abs(times[k - 1] - there) < abs(times[k] - there)
            at.append(now)
            index.append(k)
            if voice[k] or (first if now < change else second).unit in VOICED:
                now += (1 + speaker.jitter * random.standard_normal()) / np.interp(now, *melody)
            else:                                         # noise keeps the pace at which it was recorded
                now += float(np.clip(times[k] - times[k - 1] if k else 0.006, 0.003, 0.008)) / speaker.tract
        self.next = now
        self.at, self.index, self.times = np.array(at), np.array(index, int), times
        self.steady = np.convolve(voice, [1, 1, 1], "same") == 3
        self.voiced, self.level = voice[self.index], np.log(levels[self.index])
        self.wanted = self.level.copy()
        self.lines = lines[self.index]
        for unit, here in ((first.unit, self.at < change), (second.unit, self.at >= change)):
            if unit in u.BORROWED:
                self.lines[here] = np.interp(self.lines[here], *u.BORROWED[unit][1:])


def _join(pieces, sounds):
    """Bends neighbours toward each other where they meet, so that resonances and loudness run through."""
    for a, b, s in zip(pieces, pieces[1:], sounds[1:]):
        if s.unit == "pau" or not len(a.at) or not len(b.at):
            continue
        joint = _joint(s)
        up = np.clip((a.at - s.start) / max(joint - s.start, 1e-3), 0, 1)
        down = np.clip((s.end - b.at) / max(s.end - joint, 1e-3), 0, 1)
        if s.unit in SONORANT or s.unit in ("s", "sh", "h"):
            gap = b.lines[0] - a.lines[-1]
            a.lines += 0.5 * gap * up[:, None]
            b.lines -= 0.5 * gap * down[:, None]
        if s.unit in SONORANT:
            left, right = a.wanted[-1], b.wanted[0]
            goal = (left + right) / 2
            if s.unit in OPEN:
                goal = (goal + USUAL_LEVEL) / 2
            a.wanted += (goal - left) * up
            b.wanted += (goal - right) * down


def _cut(signal, middle, before, after):
    """A piece around a mark, with silence where the recording ends."""
    a, b = middle - before, middle + after
    if a >= 0 and b <= len(signal):
        return signal[a:b]
    piece = np.zeros(before + after)
    piece[max(0, -a):len(signal) - a] = signal[max(a, 0):b]
    return piece


def _excite(pieces, gains, size, rate):
    """Lays the recorded excitations at their new places, each faded into the next."""
    out = np.zeros(size + 600)
    i = 0
    for p in pieces:
        marks = (p.times * u.RATE + 0.5).astype(int)
        last = len(marks) - 1
        for at, k, voiced in zip(p.at, p.index, p.voiced):
            before = int(np.clip(marks[k] - marks[k - 1] if k else 90, 24, 150))
            after = int(np.clip(marks[k + 1] - marks[k] if k < last else 90, 24, 150))
            piece = _cut(p.excitation, marks[k], before, after)
            if voiced and 0 < k < last and p.steady[k]:   # neighbours share their form but not their noise
                beside = _cut(p.excitation, marks[k - 1], before, after) + _cut(p.excitation, marks[k + 1], before, after)
                piece = (1 - 2 * BLEND) * piece + BLEND * beside
            start = int(at * rate + 0.5) - before + 300
            if start + before + after <= len(out):
                out[start:start + before + after] += piece * _window(before, after) * gains[i]
            i += 1
    return out[300:300 + size]


@lru_cache(maxsize=20000)
def _window(before, after):
    return np.concatenate([np.hanning(2 * before + 1)[:before], np.hanning(2 * after + 1)[after:-1]])


def _add_air(excitation, marks, voiced, speaker, rate, random):
    """Breath between the strokes of the voice, coloured by the mouth like everything else."""
    if speaker.breath <= 0:
        return excitation
    power = np.convolve(excitation ** 2, np.hanning(161) / 80, "same")
    noise = band(random.standard_normal(len(excitation)), 1300, None, 1, rate)
    sounding = np.interp(np.arange(len(excitation)), marks, voiced.astype(float))
    return excitation + speaker.breath * 3.0 * noise * np.sqrt(np.maximum(power, 0)) * sounding


def _steady_level(voice, marks, wanted):
    """Moved resonances and another melody change the loudness; this brings it back to what was planned."""
    level = 0.5 * np.log(np.convolve(voice ** 2, np.hanning(201) / 100, "same")[marks.clip(0, len(voice) - 1)] + 1e-10)
    change = uniform_filter1d(np.clip(wanted - level, -1.5, 0.9), 3)
    return voice * np.exp(np.interp(np.arange(len(voice)), marks, change))


def _hush(voice, whole):
    """The recordings carry the noise of their room into the pauses; it is taken out there."""
    times, gains = [0.0], [0.0]
    for s in whole:
        if s.unit == "pau":
            fall, rise = s.start + (0.06 if s.start else 0.0), s.end - 0.012
            if rise > fall:
                times += [fall, min(fall + 0.05, (fall + rise) / 2), max(rise - 0.02, (fall + rise) / 2), rise]
                gains += [0.0, -30.0, -30.0, 0.0] if s.start else [-30.0, -30.0, -30.0, 0.0]
    if whole[-1].unit == "pau":
        gains[-1] = -30.0
    return voice * db(np.interp(np.arange(len(voice)) / RATE, times, gains))


def _shape(pieces, speaker):
    """Filters and loudness of all periods, run through smoothly and fitted to the speaker."""
    voiced = np.concatenate([p.voiced for p in pieces])
    lines = np.concatenate([p.lines for p in pieces])
    wanted = np.concatenate([p.wanted for p in pieces])
    even = uniform_filter1d(voiced.astype(float), 5) > 0.99     # within a voice single periods differ only by chance
    lines[even] = uniform_filter1d(lines, 3, axis=0)[even]
    wanted[even] = uniform_filter1d(wanted, 5)[even]
    lines = np.interp(lines, [0, 700, 2200, 8000], [0, 700 * speaker.open, 2200, 8000]).clip(60, 7500)
    for k in range(1, u.ORDER):                           # lines that touch would whistle
        lines[:, k] = np.maximum(lines[:, k], lines[:, k - 1] + 20)
    return u.to_filters(lines), wanted, voiced


def _resonate(excitation, marks, filters):
    """The mouth: each period goes through its own filter."""
    voice, state = np.zeros(len(excitation)), np.zeros(u.ORDER)
    edges = np.concatenate([[0], marks[1:], [len(excitation)]]).clip(0, len(excitation))
    for a, b, f in zip(edges, edges[1:], filters):
        if b > a:
            voice[a:b], state = lfilter([1.0], f, excitation[a:b], zi=state)
    return voice


def _to_game_rate(voice, rate, length):
    ratio = Fraction(RATE / rate).limit_denominator(160)
    voice = resample_poly(voice, ratio.numerator, ratio.denominator)
    return np.concatenate([voice, np.zeros(max(0, length - len(voice)))])[:length]


def speak(sounds, melody, end, store, speaker, random):
    """The raw voice at the game's rate."""
    whole = _expand(sounds, end)
    pieces, now = [], 0.0
    for first, second in zip(whole, whole[1:]):
        pieces.append(_Piece(first, second, max(now, _joint(first)), store, melody, speaker, random))
        now = pieces[-1].next
    _join(pieces, whole)
    pieces = [p for p in pieces if len(p.at)]
    filters, wanted, voiced = _shape(pieces, speaker)
    at = np.concatenate([p.at for p in pieces])
    wanted += np.log(db(np.interp(at, [s.start + s.length / 2 for s in whole], [s.loud for s in whole])))
    gains = np.exp(np.clip(wanted - np.concatenate([p.level for p in pieces]), -1.6, 1.6))

    # Played at another rate, the same mouth becomes a smaller or larger one.
    rate = u.RATE * speaker.tract
    marks = (at * rate).astype(int)
    excitation = _excite(pieces, gains, int(end * rate), rate)
    excitation = _add_air(excitation, marks, voiced, speaker, rate, random)
    voice = _steady_level(_resonate(excitation, marks, filters), marks, wanted)
    return _add_hiss(_hush(_to_game_rate(voice, rate, int(end * RATE)), whole), sounds, speaker, random)


def _add_hiss(voice, sounds, speaker, random):
    for s in sounds:
        low, share = HISS.get(s.unit.rstrip("+"), (0, 0))
        if not low:
            continue
        a, b = int(s.start * RATE), min(int(s.end * RATE), len(voice))
        if b - a < 64:
            continue
        noise = band(random.standard_normal(b - a + 400), low * speaker.tract, 9800, 2)[400:]
        if s.unit.rstrip("+") in ("s", "sh", "z", "f"):
            shape = np.hanning(b - a) ** 0.5
        else:                                             # a short burst as the mouth opens
            t = np.arange(b - a) / RATE - (s.length - (0.05 if s.unit.endswith("+") else 0.022))
            shape = np.where(t < 0, 0, np.exp(-t / 0.010)) * np.minimum(1, np.maximum(t, 0) / 0.002)
        voice[a:b] += 0.035 * share * noise * shape * db(s.loud)
        if s.unit == "z":                                 # z is an s with the voice running on
            t = np.arange(b - a) / RATE
            hum = sum(np.sin(2 * np.pi * speaker.hertz * 0.95 * k * t) / k ** 2 for k in (1, 2, 3))
            voice[a:b] += 0.05 * hum * np.hanning(b - a) ** 0.3
    return voice
