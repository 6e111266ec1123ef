"""By Oskira, with everything that the box of crayons has."""
from math import cos, pi, sin

import numpy as np

from hanging import hangs
from ink import HINDI, SANS, ring


def crayon(k, points, colour, width=.34, closed=False):
    """No line is straight, and wax leaves gaps."""
    p = np.asarray(list(points) + ([points[0]] if closed else []), float)
    fine = [(x, y) for x, y, _ in k.steps(p, .35)] + [tuple(p[-1])]
    for j in range(3):
        k.line([(x + k.dice.normal(0, .045), y + k.dice.normal(0, .045)) for x, y in fine], colour, width * (.75 - .15 * j), alpha=.62)


def scribble(k, points, colour, gap=.42, turn=35):
    p = np.asarray(points, float)
    m, r = (p.min(0) + p.max(0)) / 2, np.hypot(*np.ptp(p, axis=0)) / 2 + .5
    with k.inside(points), k.at(*m, turn + k.dice.uniform(-8, 8)):
        for i in range(int(2 * r / gap)):
            y = -r + i * gap
            k.line([(-r, y + k.dice.normal(0, .1)), (0, y + k.dice.normal(0, .12)), (r, y + gap + k.dice.normal(0, .1))], colour, gap * .95, alpha=.8)


def form(k, points, fill, line=None, **more):
    scribble(k, points, fill, **more), crayon(k, points, line or fill, .3, True)


def somebody(k, x, y, tall, coat, hair="2a1d1a", skirt=False, extra=None, skin="e0a878"):
    s = tall / 10
    with k.at(x, y, k.dice.uniform(-4, 4), s):
        for u in (-.8, .8): crayon(k, [(u * .6, -3), (u, 0), (u + .7, .1)], "3f4f90", .45)
        form(k, [(-2, -3), (2, -3), (1.1, -6.4), (-1.1, -6.4)] if skirt else [(-1.3, -3), (1.3, -3), (1.3, -6.4), (-1.3, -6.4)], coat)
        for u in (-1, 1): crayon(k, [(u * 1.1, -6), (u * 2.7, -4.7 - k.dice.uniform(0, 2))], coat, .42)
        form(k, ring(0, -8.1, 1.65, 14), skin, "b5744a")
        crayon(k, [(-1.6, -8.4), (-1.1, -9.7), (0, -10), (1.1, -9.7), (1.6, -8.4)], hair, .85)
        for u in (-.6, .6): k.dot(u, -8.2, .2, "2a1d1a")
        k.line([(-.75, -7.5), (0, -7.1), (.75, -7.5)], "c0392b", .2)
        if extra == "plaits": crayon(k, [(-1.6, -8.6), (-2.6, -7)], hair, .6), crayon(k, [(1.6, -8.6), (2.6, -7)], hair, .6)
        if extra == "glasses": k.circle(-.6, -8.2, .5, None, "2a1d1a", .12), k.circle(.6, -8.2, .5, None, "2a1d1a", .12)
        if extra == "phones": k.line([(-1.7, -8.2), (0, -10.4), (1.7, -8.2)], "f08a2c", .35), k.dot(-1.8, -8, .5, "f08a2c"), k.dot(1.8, -8, .5, "f08a2c")


def dog(k, x, y, s=1.0):
    with k.at(x, y, 0, s):
        form(k, [(-3, -2), (2, -2.4), (2.4, -4.4), (-3, -4.2)], "f7efe0", "8a5a3a"), form(k, ring(3.2, -5, 1.7, 12), "f7efe0", "8a5a3a"), form(k, [(2.2, -6.2), (1.6, -4), (2.4, -4.6)], "a9652f")
        for u in (-2.6, -1.6, 1.0, 1.9): crayon(k, [(u, -2.2), (u, 0)], "8a5a3a", .4)
        crayon(k, [(-3, -4), (-4.4, -6)], "8a5a3a", .4), k.dot(3.4, -5.3, .25, "2a1d1a"), k.dot(4.8, -4.8, .35, "2a1d1a"), crayon(k, [(1.9, -3.9), (2.7, -3.4)], "c0392b", .45), form(k, ring(-1, -3.3, .8, 10), "a9652f")


def sun(k, x, y, r):
    form(k, ring(x, y, r, 14), "f7c22c")
    for i in range(11): crayon(k, [(x + r * 1.25 * cos(pi * i / 5.5), y + r * 1.25 * sin(pi * i / 5.5)), (x + r * 1.8 * cos(pi * i / 5.5), y + r * 1.8 * sin(pi * i / 5.5))], "f39a2c", .34)


@hangs("above", 42, 30, fine=1.15)
def family(k):
    """All of us, by size. Pibo is bigger really."""
    k.box(0, 0, 42, 30, "fdfaf0"), sun(k, 37, 4.6, 2.4), form(k, [(-1, 25), (43, 25), (43, 31), (-1, 31)], "7fc25a")
    for i, (t, c, h, skirt, e) in enumerate(((10.4, "2f8f8b", "5a3523", 0, None), (9.4, "f1c12f", "2a1d1a", 1, "plaits"), (10.2, "f2a11e", "2a1d1a", 0, None), (9.6, "2360b5", "2a1d1a", 0, "phones"), (7.2, "e2457f", "2a1d1a", 0, "plaits"),
                                             (8.2, "dfe6ea", "b9b3ab", 1, "glasses"), (9, "8a5a3a", "d9d3cb", 0, None), (9.8, "6fb0dd", "2a1d1a", 0, None), (9, "1f8a55", "2a1d1a", 1, None))):
        somebody(k, 4 + 4.05 * i, 26.4 + .8 * (i % 2), t, c, h, skirt, e)
    dog(k, 33.4, 29.4, .62), k.words("मेरा घर", 13, 4.4, 4.6, "e2457f", HINDI)
    for i in range(5): k.words("♥", 22 + 2.1 * i, 3.4 + 1.1 * sin(i * 2), 2.4, ("c0392b", "f08a2c", "2f8f8b", "e2457f", "5b3f96")[i], "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf")


@hangs("above", 30, 42, fine=1.15)
def rocket(k):
    """Dadi goes to the moon. She takes her knitting."""
    k.box(0, 0, 30, 42, "fdfaf0"), form(k, [(-1, -1), (31, -1), (31, 43), (-1, 43)], "2f4f90", gap=.6)
    for i in range(19): k.words("★", k.dice.uniform(2, 28), k.dice.uniform(2, 38), k.dice.uniform(1.4, 2.8), "f7d62c", "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", k.dice.uniform(-30, 30))
    form(k, ring(24, 7, 4.2, 16), "f7efd0"), [form(k, ring(x, y, r, 9), "d9cfae") for x, y, r in ((23, 6, .8), (25.4, 8.6, 1), (26, 5, .6))]
    with k.at(13, 22, 18):
        form(k, [(-3.6, 7), (-4, -3), (-2.4, -8), (0, -11), (2.4, -8), (4, -3), (3.6, 7)], "f7f3ea", "8a8f98"), form(k, [(-2.5, -7.8), (0, -11.2), (2.5, -7.8)], "e23a2f")
        for s in (-1, 1): form(k, [(s * 3.6, 2), (s * 6.8, 8.6), (s * 3.4, 7)], "e23a2f")
        k.circle(0, -2, 2.6, "bfe3ee", "8a8f98", .5), form(k, ring(0, -1.6, 1.5, 12), "e0a878"), crayon(k, [(-1.5, -2), (0, -3.3), (1.5, -2)], "b9b3ab", .8)
        for s in (-1, 1): k.circle(s * .6, -1.6, .45, None, "2a1d1a", .12)
        k.line([(-.6, -.8), (0, -.5), (.6, -.8)], "c0392b", .18)
        for i, c in enumerate(("f39a2c", "f7d62c", "e23a2f", "f39a2c")): form(k, [(-2.6 + 1.5 * i, 7.4), (-1.9 + 1.5 * i, 12 + 2 * (i % 2)), (-1.2 + 1.5 * i, 7.4)], c)


@hangs("above", 42, 30, fine=1.15)
def pibo(k):
    """With all his bones."""
    k.box(0, 0, 42, 30, "fdfaf0"), form(k, [(-1, 22), (43, 22), (43, 31), (-1, 31)], "8ccf6a"), form(k, [(-1, -1), (43, -1), (43, 6), (-1, 8)], "9fd6ee")
    dog(k, 19, 26, 2.5)
    for i in range(6):
        with k.at(5 + 6.4 * i, 27.4 + .8 * (i % 2), 25 * (-1) ** i): crayon(k, [(-1, 0), (1, 0)], "c9b48a", .5), [k.dot(s * 1.1, v, .36, "c9b48a") for s in (-1, 1) for v in (-.3, .3)]
    for i, c in enumerate(("e23a2f", "f39a2c", "f7d62c", "5fb04a", "2f7fd0", "7a4fb0")): crayon(k, [(6 + 15 * (1 - cos(a)) * 1.0 + i * cos(a) * .7, 21.5 - (15 - .75 * i) * sin(a)) for a in np.linspace(.1, pi - .1, 16)], c, .62)
    k.words("PIBO", 36, 12, 4.6, "e2457f", SANS, 8), sun(k, 4.6, 4.8, 2)
