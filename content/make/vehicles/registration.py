"""Letters and digits on number plates: flat strokes, so that they bend along with the plate."""
from zlib import crc32
import numpy as np
from .mesh import Detail, Mesh, join

HIGH, WIDE, GAP, SPACE, STROKE = 0.062, 0.0265, 0.0145, 0.012, 0.0078    # metres
LETTERS = 'AEFHKLNTVXYZ'
# Ways of the pen, in corners of a grid three wide and five high, its lower left one first.
PEN = {
    '0': ['00 04 24 20 00'],
    '1': ['03 14 10'],
    '2': ['04 24 22 02 00 20'],
    '3': ['04 24 20 00', '02 22'],
    '4': ['04 02 22', '24 20'],
    '5': ['24 04 02 22 20 00'],
    '6': ['24 04 00 20 22 02'],
    '7': ['04 24 10'],
    '8': ['00 04 24 20 00', '02 22'],
    '9': ['22 02 04 24 20 00'],
    'A': ['00 14 20'],
    'E': ['24 04 00 20', '02 22'],
    'F': ['24 04 00', '02 22'],
    'H': ['00 04', '24 20', '02 22'],
    'J': ['24 20 00 01'],
    'K': ['00 04', '24 02 20'],
    'L': ['04 00 20'],
    'N': ['00 04 20 24'],
    'T': ['04 24', '14 10'],
    'V': ['04 10 24'],
    'X': ['04 20', '00 24'],
    'Y': ['04 12 24', '12 10'],
    'Z': ['04 24 00 20'],
}


def number_of(vehicle):
    """The same one for each build."""
    n = crc32(vehicle.encode())
    series = LETTERS[n % 12] + LETTERS[n // 12 % 12]
    return f'KJ {n // 144 % 90 + 10} {series} {n // 13000 % 9000 + 1000}'


def readable(vehicle):
    """From farther off nobody reads it. Of the traffic even the nearest model is a coarse one."""
    return Detail.level > (0.5 if vehicle.startswith('traffic') else 0.99)


def stroke(a, b, width):
    """A bar from one place to another, a little longer, so that corners are closed."""
    way = (b - a) / np.linalg.norm(b - a)
    along, aside = way * width / 2, np.array([-way[1], way[0]]) * width / 2
    corners = [a - along - aside, b + along - aside, b + along + aside, a - along + aside]
    return Mesh([(*c, 0) for c in corners], [(0, 1, 2), (0, 2, 3)], 'gloss', 'ink')


def lettering(text, scale=1.0):
    """Read from ahead of its z axis, its middle in the origin."""
    whole = sum(SPACE if c == ' ' else WIDE + GAP for c in text) - GAP
    at, out = whole / 2, []    # from there the text runs against the x axis
    for c in text:
        if c == ' ':
            at -= SPACE
            continue
        for line in PEN[c]:
            dots = [np.array([at - int(x) / 2 * WIDE, (int(y) / 4 - 0.5) * HIGH]) for x, y in line.split()]
            out += [stroke(a, b, STROKE) for a, b in zip(dots, dots[1:])]
        at -= WIDE + GAP
    return join(out).moved(scale=scale)


def small_lettering(text):
    """Two lines, as motorcycles have them."""
    first, second = text[:5], text[6:].replace(' ', '')
    return join([lettering(line, 0.62).moved((0, y, 0)) for line, y in ((first, 0.026), (second, -0.026))])
