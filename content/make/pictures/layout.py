"""Where each picture lies on its sheet: rows of falling height, as large as the sheet allows."""
import os
import sys

sys.path[:0] = [os.path.dirname(os.path.abspath(__file__))]
import childhood, folk, photographs, posters, reflections, woven  # noqa: E401, E402, F401  each hangs its own
from hanging import HANGING, SHEETS           # noqa: E402

EDGE = 4                                          # pixels that repeat a picture's rim, for when it is seen small


def drawn(p): return p["w"] * p["share"][0], p["h"] * p["share"][1]


def rows(names, size, scale):
    """name -> x, y, width, height in pixels; None where they don't fit."""
    out, x, y, tall = {}, 0, 0, 0
    for name in names:
        p = HANGING[name]
        w, h = (max(round(length * p["fine"] * scale), 1) for length in drawn(p))
        if x + w + 2 * EDGE > size: x, y, tall = 0, y + tall, 0
        if y + h + 2 * EDGE > size: return None
        out[name] = (x + EDGE, y + EDGE, w, h)
        x, tall = x + w + 2 * EDGE, max(tall, h + 2 * EDGE)
    return out


def lay(sheet):
    names = sorted((n for n, p in HANGING.items() if p["sheet"] == sheet), key=lambda n: (-drawn(HANGING[n])[1] * HANGING[n]["fine"], -HANGING[n]["w"], n))
    return next(found for scale in range(400, 0, -1) if (found := rows(names, SHEETS[sheet], scale / 20)))


PLACES = {sheet: lay(sheet) for sheet in SHEETS}


def part(name):
    """The sheet, and the picture's left, upper, right and lower edge on it, from 0 to 1."""
    sheet = HANGING[name]["sheet"]
    x, y, w, h = PLACES[sheet][name]
    size = SHEETS[sheet]
    return sheet, (x / size, y / size, (x + w) / size, (y + h) / size)
