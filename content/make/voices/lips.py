"""What the mouth does during a line: loudness 30 times a second and shapes named A to H."""
import numpy as np

from sound.audio import RATE

STEPS = 30
PAUSE = 0

# A closed, B teeth nearly together, C open, D wide open, E rounded, F pursed, G lip under the teeth, H tongue up
SHAPES = {
    "a": "C", "aa": "D", "ih": "B", "iy": "B", "ee": "H", "E": "C", "ay": "C", "uh": "F", "uw": "F", "oo": "E", "O": "E", "aw": "E",
    "p": "A", "b": "A", "bh": "A", "m": "A", "f": "G", "v": "G",
    "th": "H", "tth": "H", "dh": "H", "ddh": "H", "n": "H", "N": "H", "l": "H", "T": "H", "D": "H", "D_": "H",
}
LEAD = 0.03                   # lips are in place before the sound is heard
SHORTEST = 0.05


def envelope(x):
    """One byte a step; 255 from 60 % of the loudest step on."""
    hop = RATE // STEPS
    count = int(np.ceil(len(x) / RATE * STEPS))
    padded = np.concatenate([x, np.zeros(max(0, count * hop - len(x)))])[:count * hop].reshape(count, hop)
    level = np.sqrt(np.mean(padded ** 2, axis=1))
    peak = max(level.max(), 1e-4)
    return (np.clip(level / (0.6 * peak), 0, 1) ** 0.7 * 255).astype(int).tolist()


def cues(sounds, duration):
    """Shapes in time order, without gaps; lips that close or purse are never skipped."""
    spans = []
    for s in sounds:
        unit = s.unit.rstrip("~+")
        spans.append([s.start - LEAD, s.end - LEAD, SHAPES.get(unit, "B"), unit in SHAPES and SHAPES[unit] in "AGFED"])
    joined = []
    for span in spans:
        if joined and span[0] - joined[-1][1] > 0.08:
            joined.append([joined[-1][1], span[0], None, True])
        if joined and joined[-1][2] == span[2]:
            joined[-1][1] = span[1]
        else:
            joined.append(span)
    kept = []
    for i, span in enumerate(joined):
        short = span[1] - span[0] < SHORTEST
        if short and not span[3] and kept:
            kept[-1][1] = span[1]                         # a quick consonant is lost between its vowels
            continue
        if short and span[2] in ("A", "G") and kept and kept[-1][1] - kept[-1][0] > 2 * SHORTEST:
            span[0] = span[1] - SHORTEST
            kept[-1][1] = span[0]
        if kept and kept[-1][2] == span[2]:
            kept[-1][1] = span[1]
        else:
            kept.append(span)
    result = []
    for start, end, shape, _ in kept:
        start, end = max(start, 0.0), min(end, duration)
        if end > start:
            result.append({"start": round(start, 3), "end": round(end, 3), "shape": ord(shape) if shape else PAUSE})
    return result


def track(sounds, x):
    duration = len(x) / RATE
    return {"duration": round(duration, 4), "envelopeRate": STEPS, "envelope": envelope(x), "cues": cues(sounds, duration)}
