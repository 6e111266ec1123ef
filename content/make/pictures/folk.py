"""Painted by hand, in the manners of villages and courts."""
from math import cos, pi, sin

import numpy as np

import motifs as m
from hanging import hangs
from ink import ring
from motifs import BLACK

PAPER, EARTH = "f3e4c4", "8d4a2e"


def petals(k, colours, heart="f3e6cf", r=1.35):
    """A border of flowers between leaves."""
    def draw(i):
        m.flower(k, r, 8 if i < 0 else 6, colours[i % len(colours)], heart, thick=.07)
    return draw


def waves(k, width, colours):
    def draw(i):
        for j, c in enumerate(colours): k.shape([(-1.5, width / 2), (-1.1, -width * .1 + .3 * j), (0, -width * .42 + .42 * j), (1.1, -width * .1 + .3 * j), (1.5, width / 2)], c, BLACK, .06)
    return draw


def water(k, x, y, w, h, ground, line, gap=1.5):
    k.box(x, y, w, h, ground)
    for j in range(int(h / gap) + 1):
        u = np.arange(x, x + w + .6, .6)
        k.line(np.c_[u, y + gap * (j + .5) + .32 * np.sin(u * 1.3 + 2.1 * j)], line, .09)


def foliage(k, colours, gap=3.2, size=2.2, within=None, keep=None):
    """Small sprigs wherever nothing else stands, as the painters can't bear an empty place."""
    for j in range(int((within[3] - within[1]) / gap) + 1):
        for i in range(int((within[2] - within[0]) / gap) + 1):
            u, v = within[0] + (i + .5 * (j % 2)) * gap, within[1] + j * gap
            if keep and keep(u, v): continue
            with k.at(u, v, k.dice.uniform(-40, 40), size / 3):
                for t in (-42, 0, 42):
                    with k.at(turn=t): m.leaf(k, 1.5, .62, colours[(i + j) % len(colours)], BLACK, .07, False)
                k.dot(0, .1, .26, colours[(i + j + 1) % len(colours)])


@hangs("above", 60, 78, mount=3)
def peacock(k):
    """Before a wheel of feathers, in the rain month."""
    k.box(0, 0, 60, 78, PAPER)
    foliage(k, ("5f9f49", "d9652b", "2f6fa8"), 3.6, 2.4, (5, 5, 55, 74), lambda x, y: (x - 30) ** 2 + (y - 45) ** 2 < 25.5 ** 2 and y < 58 or abs(x - 30) < 9 and y > 55)
    with k.at(30, 52, 0, 1.72): m.peacock(k)
    water(k, 4, 66, 52, 9, "7db7c4", "2f6fa8")
    for i, x in enumerate((12, 24, 37, 49)):
        with k.at(x, 70.5, 0, .42): m.fish(k, ("d9652b", "e7a52c")[i % 2], ("f3e6cf", "b5432f"), "3f8f62")
    k.border(4.4, petals(k, ("c0392b", "e7a52c", "3f8f62"), r=1.7), 4.1, "f7edd6", BLACK)


@hangs("above", 78, 58, mount=3)
def fishes(k):
    water(k, 0, 0, 78, 58, "e9dfc2", "4f8fa8", 1.25)
    sets = (("d9652b", ("f1b13b", "c0392b"), "3f8f62"), ("2f6fa8", ("8cc4cf", "f3e6cf"), "d9652b"), ("e7a52c", ("f3e6cf", "3f8f62"), "c0392b"), ("b5432f", ("e9a92f", "f3e6cf"), "2f6fa8"))
    for i in range(9):                                       # they swim round the flower in the middle
        a = 2 * pi * i / 9
        with k.at(39 + 25 * cos(a), 29 + 16.5 * sin(a), np.degrees(np.arctan2(16.5 * cos(a), -25 * sin(a))), 1.28): m.fish(k, *sets[i % 4])
    for r, c in ((9.2, "3f8f62"), (8.3, "f3e6cf")): k.circle(39, 29, r, c, BLACK, .14)
    with k.at(39, 29): m.flower(k, 7.9, 12, "e2748a", "e7a52c", second="f7d9d0")
    for x, y in ((12, 11), (66, 11), (12, 47), (66, 47)):
        with k.at(x, y, 0, .9): m.lotus(k, 4.6, leaves="5f9f49")
    k.border(4.4, waves(k, 4.4, ("2f6fa8", "f3e6cf", "d9652b")), 3.0, "f3e6cf", BLACK)


@hangs("above", 100, 70, fine=.88)
def tree(k):
    """Everybody who lives in it."""
    k.box(0, 0, 100, 70, "f5ead2")
    k.shape([(0, 62), (20, 58), (50, 56), (80, 58), (100, 62), (100, 72), (0, 72)], "7b8f4a", BLACK, .14)
    k.seeds([(0, 62), (50, 57), (100, 62), (100, 70), (0, 70)], "f1c95a", 1.5, .16)
    k.shape([(46.5, 60), (47.6, 48), (48.6, 40), (51.6, 40), (52.6, 48), (54, 60), (50, 58.6)], "6d3f2a", BLACK, .12)
    k.hatch([(46.5, 60), (48.6, 40), (51.6, 40), (54, 60)], "c98a58", .42, .09, 84)
    for turn, size in ((-64, 13.5), (-36, 15), (-9, 15.5), (20, 15), (46, 14.4), (70, 13)):
        with k.at(50, 43, turn): m.branch(k, size * .92, 6, ("5f9f49", "8cb35a", "3c6e47", "e7a52c"), "5a3523", 1 if turn < 0 else -1)
    for i, (x, y, f) in enumerate(((22, 27, 0), (34, 13, 0), (50, 9, 0), (65, 15, 1), (79, 29, 1), (40, 33, 0), (61, 33, 1), (28, 41, 0), (73, 42, 1))):
        with k.at(x, y, 0, 1.35, flip=f): m.bird(k, ("c0392b", "2f6fa8", "e08a2c", "3f8f62")[i % 4], ("e7a52c", "8cc4cf", "b5432f", "f1d27a")[i % 4])
    for x, f in ((16, 0), (84, 1)):
        with k.at(x, 55.5, 0, 1.15, flip=f): m.deer(k, ("c98a4a", "f3dfae"))
    for x, f in ((34, 0), (67, 1)):
        with k.at(x, 56.6, 0, .86, flip=f): m.peacock(k, False)
    k.border(3.4, petals(k, ("b5432f", "e7a52c"), r=1.3), 3.2, "2f4a57", "e7c26a", thick=.2)


@hangs("above", 121, 94, fine=.72)
def village(k):
    """White on earth: the whole village dances round the drummer."""
    white = "f6ecd9"
    k.box(0, 0, 121, 94, EARTH), k.seeds([(0, 0), (121, 0), (121, 94), (0, 94)], "7d3f27", 1.1, .16, False)
    for i in range(62):                                       # a line that winds itself up
        a, r = .34 * i, 9 + .42 * i
        with k.at(60 + r * 1.12 * cos(a), 52 + r * .92 * sin(a), 90 + np.degrees(a), .95 + .012 * i): m.dancer(k, white, .12, False, i % 2)
    for s in (-1, 1):
        with k.at(60 + 2.6 * s, 54, 0, 1.5, flip=s < 0): m.dancer(k, white, 0, True)
    for x, y, s in ((14, 24, 1.0), (105, 25, 1.05), (17, 80, .95), (105, 80, .9)):
        with k.at(x, y, 0, s):
            k.shape([(-6, -3), (6, -3), (0, -10)], white, smooth=False), k.hatch([(-6, -3), (6, -3), (0, -10)], EARTH, .6, .14, 62, False)
            k.box(-4.6, -2.6, 9.2, 7, None, white, .3), k.hatch([(-4.6, -2.6), (4.6, -2.6), (4.6, 4.4), (-4.6, 4.4)], white, .8, .1, 45, False), k.box(-1.3, .6, 2.6, 3.8, EARTH, white, .22)
    for x, y, s in ((32, 22, 1), (88, 17, -1), (34, 88, -1), (89, 89, 1)):
        with k.at(x, y, 0, .8):
            k.line([(0, 0), (.2 * s, -8)], white, .35)
            for i in range(8):
                for t in (-1, 1):
                    k.line([(0, -2.2 - .9 * i), (t * (3.9 - .28 * i), -4.4 - .95 * i)], white, .16)
                    for j in range(5): k.line([(t * (.8 + .62 * j), -2.7 - .9 * i - .45 * j), (t * (.9 + .62 * j), -3.6 - .9 * i - .45 * j)], white, .1)
    k.circle(60, 11, 4.2, None, white, .3), k.circle(60, 11, 3.0, white)
    for i in range(24): k.line([(60 + 5 * cos(pi * i / 12), 11 + 5 * sin(pi * i / 12)), (60 + 6.6 * cos(pi * i / 12), 11 + 6.6 * sin(pi * i / 12))], white, .2)

    def zigzag(i): k.shape([(-1.5, 1.5), (0, -1.5), (1.5, 1.5)], white, smooth=False), k.dot(0, -2.1 if i < 0 else .5, .3, white if i < 0 else EARTH)
    k.border(3.8, zigzag, 3.1, None, white, thick=.22)


@hangs("above", 74, 94)
def deer(k):
    """The forest grows out of it."""
    k.box(0, 0, 74, 94, "f1b64a"), k.seeds([(0, 0), (74, 0), (74, 94), (0, 94)], "e59a2c", 1.3, .3, False)
    k.circle(52, 20, 10.5, "d9482b"), k.seeds(ring(52, 20, 10), "f6d27a", 1.0, .12)
    k.shape([(0, 82), (20, 78), (46, 80), (74, 77), (74, 95), (0, 95)], "2f5f58")
    for j in range(12): k.line([(x, 82.5 + 1.1 * j + sin(x * .2 + j)) for x in range(0, 76, 3)], ("8cc4a0", "f1b64a")[j % 2], .14)
    with k.at(30, 66, 0, 2.7): m.deer(k, ("23404e", "e8dcc0"), "172a33", ("2f7f6a", "c0392b", "5f9f49", "f7edd6"), "8cc4cf")
    for i, (x, y, f) in enumerate(((16, 16, 0), (62, 45, 1), (10, 38, 0), (66, 62, 1))):
        with k.at(x, y, 0, 1.5, flip=f): m.bird(k, ("c0392b", "2f6fa8")[i % 2], ("f7edd6", "e7a52c")[i % 2])


@hangs("above", 58, 74, mount=4)
def elephant(k):
    """The raja's own, in the manner of the court."""
    court(k, 58, 74, ("f3c27a", "f7dfae", "dfe6cf"), "8fae6a")
    with k.at(27, 51, 0, 2.5): m.elephant(k, "7f8c9c")
    with k.at(24, 37.5, 0, 1.0):                             # the seat on its back
        k.box(-6, -4, 12, 4.2, "c0392b", BLACK, .14), k.seeds([(-6, -4), (6, -4), (6, 0), (-6, 0)], "e7b23c", 1.0, .2, False)
        for x in (-5.4, 5.4): k.line([(x, -4), (x, -13)], "e7b23c", .6, False)
        k.shape([(-7.6, -12.5), (-5, -15.5), (0, -18.5), (5, -15.5), (7.6, -12.5)], "2f7f6a", BLACK, .16), k.seeds([(-7, -12.6), (0, -18), (7, -12.6)], "f1d27a", .9, .16)
        k.line([(-7.6, -12.4), (7.6, -12.4)], "e7b23c", .7, False), k.line([(0, -18.4), (0, -20.6)], "e7b23c", .4, False), k.dot(0, -20.8, .55, "c0392b")
    k.border(4.0, petals(k, ("c0392b", "2f6fa8"), "f1d27a", 1.4), 3.6, "24384f", "e7c26a", thick=.28)


def court(k, w, h, sky, meadow):
    """Sky, far hills with toy trees, and a flowering meadow."""
    k.fade(0, 0, w, h * .66, *sky)
    for j, (c, y, a) in enumerate((("b9c7b0", .46, 3.2), ("9db38f", .52, 2.4), ("86a36f", .58, 1.6))):
        u = np.linspace(0, w, 30)
        top = h * y - a * np.abs(np.sin(u / (7.5 + 2 * j) + 1.3 * j))
        k.shape([*zip(u, top), (w, h), (0, h)], c, BLACK, .05, False)
        for i in range(2, 29, 3):
            with k.at(u[i], top[i] + .5, 0, .5 + .18 * j):
                k.line([(0, .4), (0, -1.2)], "5a3523", .2), k.shape(ring(0, -2.3, 1.35, 12, 1.75), ("3c6e47", "5f8f49", "2f5f48")[i % 3], BLACK, .06), k.seeds(ring(0, -2.3, 1.2, 12, 1.6), "cfe08f", .5, .08)
    k.shape([(0, h * .68), (w * .4, h * .655), (w, h * .69), (w, h), (0, h)], meadow, BLACK, .06)
    for _ in range(int(w * 3.2)):
        x, y = k.dice.uniform(1, w - 1), k.dice.uniform(h * .7, h - 1)
        with k.at(x, y, 0, .35 + .5 * (y / h - .66)):
            for t in (-25, 0, 25):
                with k.at(turn=t): k.line([(0, 0), (0, -1.5)], "4a7440", .14)
            k.dot(0, -1.8, .42, ("d9482b", "f7edd6", "e7b23c", "e2748a")[k.dice.integers(4)])


def pavilion(k, wall="f7efdf", dome="f7efdf", trim="c98a3a"):
    """Of white marble, twenty wide; its foot is the origin."""
    k.box(-11, -2, 22, 2.2, wall, BLACK, .08), k.seeds([(-11, -2), (11, -2), (11, 0), (-11, 0)], trim, .8, .13, False)
    for i in range(5):
        x = -9.6 + 3.84 * i
        k.box(x, -11, 3.84, 9, wall, BLACK, .07)
        k.shape([(x + .6, -2), (x + .6, -7.4), (x + 1.1, -8.8), (x + 1.92, -9.8), (x + 2.74, -8.8), (x + 3.24, -7.4), (x + 3.24, -2)], ("5b2f3a", "314d63")[i % 2], trim, .16, False)
        k.line([(x + 1.92, -2), (x + 1.92, -4.2)], "f1d27a", .3), k.dot(x + 1.92, -4.6, .34, "f7c948")
    k.box(-10.6, -12.4, 21.2, 1.5, wall, BLACK, .08), k.hatch([(-10.6, -12.4), (10.6, -12.4), (10.6, -10.9), (-10.6, -10.9)], trim, .6, .12, 90, False)
    for x, s in ((-8, .62), (0, 1.25), (8, .62)):
        with k.at(x, -12.4, 0, s):
            for u in (-2.4, 2.4): k.line([(u, 0), (u, -2.6)], wall, .6, False)
            k.box(-3.2, -3.3, 6.4, .8, wall, BLACK, .07)
            k.shape([(-2.7, -3.3), (-3.1, -4.8), (-2.0, -6.4), (0, -7.9), (2.0, -6.4), (3.1, -4.8), (2.7, -3.3)], dome, BLACK, .1)
            for u in (-1.6, -.8, 0, .8, 1.6): k.line([(u, -3.4), (u * 1.15, -5.2), (0, -7.8)], trim, .08)
            k.line([(0, -7.8), (0, -9.4)], trim, .2, False), k.dot(0, -9.5, .3, trim)


@hangs("above", 60, 78, mount=4)
def moon(k):
    """A summer palace, and one lamp for each guest."""
    k.fade(0, 0, 60, 50, "141f3f", "27406b", "6f7fa3")
    for _ in range(170): k.dot(k.dice.uniform(4, 56), k.dice.uniform(4, 38), k.dice.uniform(.05, .16), "f7efdf")
    for r, a in ((9, .10), (7.6, .14), (6.4, .2)): k.dot(43, 16, r, "f7e7b0", a)
    k.dot(43, 16, 5, "f9efc9")
    k.shape([(0, 47), (10, 42), (20, 45), (33, 41), (47, 45), (60, 41), (60, 52), (0, 52)], "25405a"), k.shape([(0, 50), (14, 46), (30, 48), (46, 46), (60, 49), (60, 54), (0, 54)], "1d3346")
    with k.at(27, 53.5, 0, 1.45): pavilion(k)
    water(k, 0, 53, 60, 25, "1f3f63", "5d83a5", 1.1)
    for i in range(11): k.line([(27 + 10 * sin(i * 1.9) - 5, 55 + 1.2 * i), (27 + 10 * sin(i * 1.9) + 5, 55 + 1.2 * i)], "f1cf7a", .22, alpha=.75)
    for i in range(9): k.line([(43 - 3 + .25 * i, 57 + 1.9 * i), (43 + 3 - .25 * i, 57 + 1.9 * i)], "f7efdf", .25, alpha=.8)
    for x, y, s in ((11, 67, .8), (22, 73, 1.05), (38, 69, .75), (49, 73.5, 1.0), (9, 75, .7)):
        with k.at(x, y, 0, s): m.lotus(k, 3.2, "f2a9b8", "d9587a", leaves="3f7f62")
    k.border(3.4, petals(k, ("e2748a", "f1d27a"), "f7efdf", 1.15), 3.2, "3b1f33", "e7c26a", thick=.25)


@hangs("above", 100, 70, fine=.88)
def lotus(k):
    """The pond at the temple, after the first rain: painted on cloth."""
    k.fade(0, 0, 100, 70, "123c45", "1b5560", "123c45")
    rng = np.random.default_rng(4)
    spots = [(10 + 13.4 * i + 6.7 * (j % 2) + rng.uniform(-1.2, 1.2), 11 + 9.6 * j + rng.uniform(-1, 1)) for j in range(7) for i in range(7)]
    for n, (x, y) in enumerate(spots):
        if n % 3:
            k.shape(ring(x, y + 2, 5.3, 20, 3.2), ("2f7f6a", "3f9a72", "276a5c")[n % 3], "0d2b33", .12)
            for i in range(14): k.line([(x, y + 2), (x + 4.9 * cos(pi * i / 7), y + 2 + 2.9 * sin(pi * i / 7))], "8fd0a0", .06)
    for n, (x, y) in enumerate(spots):
        if n % 3 == 0 or n % 7 == 2:
            k.line([(x, y + 1), (x + 1, y + 6), (x - .5, y + 12)], "3f8f62", .28)
            with k.at(x, y + 1.5, rng.uniform(-8, 8), rng.uniform(.95, 1.2)): m.lotus(k, 5.4, ("f0a3b4", "f7d3d6", "e9809a")[n % 3], "c74a72", "3a1626", .1)
    for x, y, f in ((27, 60, 0), (39, 61.5, 0), (74, 58, 1)):
        with k.at(x, y, 0, 1.7, flip=f): m.bird(k, "f7efdf", "e9a25a", long=.7)
    k.border(3.6, petals(k, ("e7b23c", "f7d3d6"), "b5432f", 1.3), 3.4, "5b1f33", "e7c26a", thick=.28)


@hangs("above", 60, 60)
def mandala(k):
    """Drawn in one long afternoon."""
    k.box(0, 0, 60, 60, "742a32"), k.seeds([(0, 0), (60, 0), (60, 60), (0, 60)], "8f3d3f", 1.2, .2, False)
    wheel(k, 30, 30, 26.5)
    for x in (5.5, 54.5):
        for y in (5.5, 54.5):
            with k.at(x, y): m.flower(k, 3.6, 8, "e7b23c", "742a32", second="f7e3c4")


def wheel(k, x, y, r, tones=("e7b23c", "f7e3c4", "2e8f8b", "e2938a", "c0392b", "24384f")):
    with k.at(x, y, 0, r / 26):
        for radius, n, long, wide, c, d in ((26, 32, 4.4, 4.6, 0, 4), (22.4, 32, 3.6, 4.0, 2, 1), (19.4, 16, 6.6, 6.8, 1, 5), (14.2, 16, 5.2, 4.9, 3, 4), (10, 12, 4.6, 4.7, 0, 2), (6.2, 8, 4.2, 4.4, 1, 4)):
            k.circle(0, 0, radius - long * .6, tones[d], BLACK, .1)
            for i in range(n):
                with k.at(turn=360 * (i + .5 * (n < 20)) / n), k.at(0, -radius + long):
                    k.shape(m.drop(long, wide), tones[c], BLACK, .11), k.shape(m.drop(long * .66, wide * .55), tones[d], BLACK, .07)
                    k.line([(0, 0), (0, -long * .4)], tones[c], .1), k.dot(0, -long * .5, .2, tones[c])
            for i in range(n * 2): k.dot((radius - long * 1.08) * cos(pi * i / n), (radius - long * 1.08) * sin(pi * i / n), .17, "f7efdf")
        m.flower(k, 2.6, 8, "e2938a", "f1d27a")


# --- for the lower floors ---
@hangs("below", 62, 80, mount=3)
def cows(k):
    """Evening, they come home by themselves."""
    k.box(0, 0, 62, 80, "1d3550"), k.seeds([(0, 0), (62, 0), (62, 80), (0, 80)], "31557a", 1.5, .14, False)
    for n in range(40):
        x, y = 7 + 9.6 * (n % 6) + 4.8 * (n // 6 % 2), 8 + 6.2 * (n // 6)
        if y < 28 or n % 4 == 0 and y < 44:
            with k.at(x, y, 0, .7): m.lotus(k, 3.8, "f0a3b4", "c74a72", leaves="3f8f62")
    for i, (x, y, f) in enumerate(((17, 37, 0), (45, 39, 1), (16, 53, 0), (46, 55, 1), (31, 68, 0))):
        with k.at(x, y, 0, 1.75, flip=f): m.cow(k, "f7efe0", ("c0392b", "d9652b", "2f7f6a")[i % 3])
    foliage(k, ("5f9f49", "e7a52c"), 3.0, 1.7, (6, 60, 57, 75), lambda x, y: abs(x - 31) < 13)
    k.border(3.8, petals(k, ("e7b23c", "e2748a"), "f7efdf", 1.45), 3.6, "7a2433", "e7c26a", thick=.28)


@hangs("below", 62, 80, mount=3)
def dancers(k):
    """Two peacocks, one cloud."""
    k.fade(0, 0, 62, 80, "f3d9a0", "f7ecd0", "e9dcb8")
    for j, (y, n, r) in enumerate(((15, 7, 4.6), (11.5, 5, 4.8), (16.5, 6, 3.4))):      # the cloud, one roll upon the other
        for i in range(n):
            x = 31 + (i - (n - 1) / 2) * r * 1.36
            for q, c in enumerate(("24384f", "3f6a8c", "7fa8bd", "e9dcb8")): k.circle(x, y, r * (1 - .24 * q), c, BLACK, .08)
    for i in range(46): k.line([(8 + i, 20.5 + sin(i)), (7 + i, 25 + 4 * sin(i * 2.1))], "5d83a5", .1)
    for x, f in ((20, 0), (42, 1)):
        with k.at(x, 52, 0, 1.36, flip=f): m.peacock(k, False)
    for s in (-1, 1):
        with k.at(31 + 3 * s, 70, s * 15): m.branch(k, 9, 4, ("5f9f49", "e7a52c", "d9652b"), "5a3523", s)
    k.shape([(0, 70), (31, 66), (62, 70), (62, 80), (0, 80)], "7b8f4a", BLACK, .1), k.seeds([(0, 70), (31, 66), (62, 70), (62, 80), (0, 80)], "f7e3a0", 1.3, .17)
    k.border(3.8, waves(k, 3.8, ("2f7f6a", "f3e6cf", "c0392b")), 3.0, "f3e6cf", BLACK)


@hangs("below", 62, 80, mount=3)
def garden(k):
    """Where the emperor would have liked to drink his tea."""
    court(k, 62, 80, ("f6d9b8", "f9ecd4", "e3e9d2"), "93b06c")
    with k.at(31, 50, 0, 1.5): pavilion(k, "f7e3d0", "e2938a", "b5432f")
    k.box(26, 51, 10, 29, "8cc4cf", BLACK, .1), k.hatch([(26, 51), (36, 51), (36, 80), (26, 80)], "f7efdf", .9, .1, 0, False)
    for y in (57, 65, 73):
        for x, f in ((14, 0), (48, 1)):
            with k.at(x, y, 0, 1.0): m.flower(k, 3.0, 8, ("e2748a", "e7a52c", "c0392b")[y % 3], "f7efdf", second="f7d9d0")
        with k.at(31, y, 0, .7): m.lotus(k, 3.4, "f0a3b4", "c74a72", leaves="3f8f62")
    for x, f in ((9, 0), (53, 1)):
        with k.at(x, 47, 0, .8, flip=f): m.peacock(k, False)
    k.border(3.8, petals(k, ("2f7f6a", "e2748a"), "f1d27a", 1.4), 3.6, "f7e9c8", "b5432f", thick=.25)


@hangs("below", 121, 94, fine=.72)
def procession(k):
    """Three elephants bring the summer."""
    k.fade(0, 0, 121, 94, "d9652b", "f1a94a", "f7d78a")
    for i in range(36):
        a = pi + pi * i / 35
        k.shape([(60, 60), (60 + 90 * cos(a - .025), 60 + 90 * sin(a - .025)), (60 + 90 * cos(a + .025), 60 + 90 * sin(a + .025))], "f7c564", smooth=False, alpha=.6)
    k.circle(60, 56, 21, "f9e3a0", BLACK, .12), k.circle(60, 56, 18, "c0392b", BLACK, .1), k.scales(ring(60, 56, 17.8), "f1b13b", 2.4, .13, 90)
    k.shape([(0, 76), (30, 73), (61, 74), (92, 72), (121, 75), (121, 94), (0, 94)], "2f5f48", BLACK, .14)
    for x, s, tone, cloth in ((22, 2.2, "8b98a6", "2f6fa8"), (94, 2.2, "8b98a6", "2f7f6a"), (57, 2.75, "74808f", "b23a2e")):
        with k.at(x, 71 - 2.2 * (s > 2.3) * 1.6, 0, s): m.elephant(k, tone, cloth)
    for x, h in ((8, 30), (40, 26), (81, 27), (113, 31)):
        k.line([(x, 78), (x + 1, 78 - h * .5), (x, 78 - h)], "5a3523", .7)
        for i in range(9):
            with k.at(x, 78 - h, -110 + 27.5 * i): m.leaf(k, 9, 2.4, ("3c6e47", "5f9f49")[i % 2], BLACK, .1)
    for i in range(13):
        with k.at(6 + 9.1 * i, 85 + 1.5 * (i % 2)): m.flower(k, 3.1, 8, ("e2748a", "f7efdf", "e7a52c")[i % 3], "c0392b", second=("f7d9d0", "e7a52c", "f7efdf")[i % 3])
    k.border(4.2, petals(k, ("f1c95a", "e2748a"), "f7efdf", 1.55), 4.0, "5b1f33", "f1cf7a", thick=.3)


@hangs("below", 60, 75)
def harvest(k):
    """Rice, oxen, and somebody who only watches."""
    white = "f6ecd9"
    k.box(0, 0, 60, 75, "6d3a25"), k.seeds([(0, 0), (60, 0), (60, 75), (0, 75)], "5e301e", 1.1, .16, False)
    for j in range(6):
        for i in range(15):
            x, y = 6 + 3.4 * i + 1.2 * sin(j), 38 + 5.4 * j
            if j % 2 and 4 < i < 9: continue
            k.line([(x, y), (x, y - 3.2)], white, .13)
            for t in (-1, 1):
                for u in range(4): k.line([(x, y - 1.3 - .55 * u), (x + t * .75, y - 2.0 - .55 * u)], white, .12)
        if j % 2 == 0: continue
        for i in range(3):
            with k.at(22.5 + 4.4 * i, 36.5 + 5.4 * j, 18, .95): m.dancer(k, white, -.25, False, True)
    for x, f in ((17, 0), (30, 0)):
        with k.at(x, 26, 0, 1.0, flip=f):
            k.shape([(-4, -2.4), (0, -.9), (4, -2.4), (4, 1.2), (0, -.2), (-4, 1.2)], white, smooth=False)
            for u in (-3.6, -2.8, 2.8, 3.6): k.line([(u, .8), (u, 3.8)], white, .2, False)
            k.shape([(4, -2.6), (5.8, -3.6), (5.2, -1.5)], white, smooth=False), k.line([(5, -3.2), (4.4, -5.4), (6, -6.4)], white, .22), k.line([(5.4, -3.3), (6.4, -5), (7.4, -5.4)], white, .22)
    with k.at(42, 27, 0, 1.5): m.dancer(k, white, .2)
    k.line([(40, 24), (33, 26)], white, .2)
    k.circle(47, 12, 4, white)
    for i in range(20): k.line([(47 + 5 * cos(pi * i / 10), 12 + 5 * sin(pi * i / 10)), (47 + 6.4 * cos(pi * i / 10), 12 + 6.4 * sin(pi * i / 10))], white, .2)
    with k.at(13, 17, 0, .8): m.branch(k, 6, 4, (white,), white)

    def teeth(i): k.shape([(-1.3, 1.4), (0, -1.2), (1.3, 1.4)], white, smooth=False)
    k.border(3.0, teeth, 2.7, None, white, thick=.2)


@hangs("below", 60, 75, mount=4)
def birds(k):
    """A bough before the window."""
    k.fade(0, 0, 60, 75, "dce8dc", "f3ecd4")
    k.line([(0, 62), (16, 52), (30, 40), (44, 30), (60, 12)], "5a3523", 1.5), k.line([(16, 52), (28, 56), (44, 55)], "5a3523", .9), k.line([(30, 40), (32, 26), (28, 12)], "5a3523", .8)
    for j, line in enumerate(([(0, 62), (16, 52), (30, 40), (44, 30), (60, 12)], [(16, 52), (28, 56), (44, 55)], [(30, 40), (32, 26), (28, 12)])):
        for i, (x, y, t) in enumerate(k.steps(line, 3.2)):
            for s in (-1, 1):
                with k.at(x, y, t + 90 + s * 52): m.leaf(k, 4.4, 1.7, ("4f8f49", "7fae5a", "3c6e47")[(i + j) % 3], BLACK, .08)
            if i % 3 == 1:
                with k.at(x, y - 2.2): m.flower(k, 2.7, 5, "f3b8b0", "e7a52c", second=None, width=.9)
    for i, (x, y, f, s) in enumerate(((38, 31, 0, 3.0), (21, 45, 1, 2.6), (38, 52, 1, 2.4), (31, 20, 0, 2.2))):
        with k.at(x, y, -14 if f else 14, s, flip=f): m.bird(k, ("d9652b", "2f7fa8", "c0392b", "e7a52c")[i], ("24384f", "f1d27a", "5a3523", "3c6e47")[i])


@hangs("below", 55, 70)
def lamp(k):
    """For the prayer room: gold on red."""
    k.fade(0, 0, 55, 70, "8a2a2c", "6b1d26")
    wheel(k, 27.5, 29, 21, ("e7b23c", "f7e3c4", "b5432f", "f1cf7a", "8a2a2c", "5b1620"))
    k.shape([(14, 54), (20, 60), (27.5, 61.5), (35, 60), (41, 54), (27.5, 56)], "d9a23c", BLACK, .16), k.seeds([(15, 55), (27.5, 61), (40, 55)], "8a2a2c", 1.2, .2)
    for r, c in ((1.0, "f08a2c"), (.66, "f7c948"), (.34, "fff3cf")): k.shape([(27.5 - 2.3 * r, 53), (27.5 - 1.5 * r, 50), (27.5, 53 - 9 * r), (27.5 + 1.5 * r, 50), (27.5 + 2.3 * r, 53), (27.5, 55)], c)
    k.border(3.4, petals(k, ("e7b23c", "e2748a"), "f7efdf", 1.2), 3.3, "4a121c", "f1cf7a", thick=.25)


@hangs("below", 55, 70)
def offering(k):
    """A lotus with a thousand petals, or nearly."""
    k.fade(0, 0, 55, 70, "124049", "0f2f3a")
    for i in range(48):
        a = 2 * pi * i / 48
        k.line([(27.5 + 12 * cos(a), 31 + 12 * sin(a)), (27.5 + (24, 20)[i % 2] * cos(a), 31 + (24, 20)[i % 2] * sin(a))], "e7c26a", .22), k.dot(27.5 + (24.6, 20.6)[i % 2] * cos(a), 31 + (24.6, 20.6)[i % 2] * sin(a), .35, "f7e3c4")
    k.circle(27.5, 31, 15.5, "1d5a60", "e7c26a", .25)
    with k.at(27.5, 38, 0, 1.0): m.lotus(k, 13, "f3a9b6", "d0527a", "3a1626", .16, "3f9a72")
    water(k, 3, 48, 49, 19, "174a55", "6fb0b4", 1.2)
    for x, y in ((13, 54), (27.5, 58), (42, 54), (19, 63), (36, 63)):
        with k.at(x, y, 0, .62): m.lotus(k, 4.6, "f7d3d6", "d0527a", leaves="3f9a72")
    k.border(3.4, petals(k, ("e7b23c", "f3a9b6"), "f7efdf", 1.2), 3.3, "0b2630", "e7c26a", thick=.25)


@hangs("below", 60, 80)
def ikat(k):
    """Silk whose threads were dyed before anybody wove them, so that no edge is sharp."""
    k.box(0, 0, 60, 80, "7a1f33")
    tones = ("f1c04a", "24506a", "f3e3c4", "c0392b", "2e8f8b")
    for j in range(5):
        for i in range(4):
            x, y = 6 + 16 * i + 8 * (j % 2), 8 + 16 * j
            for q, c in enumerate(tones):
                r = 8.6 - 1.75 * q
                for u in np.arange(-r, r, .42):                  # thread by thread
                    v = (r - abs(u)) * 1.06 + k.dice.normal(0, .42)
                    if v > 0: k.line([(x + u, y - v), (x + u, y + v)], c, .46, False)
    for x in np.arange(0, 60, .3): k.line([(x, 0), (x, 80)], "2a0d14", .05, False, .28)
    for y in (0, 74): k.box(0, y, 60, 6, "24384f"), [k.shape([(2 + 4 * i, y + 5), (4 + 4 * i, y + 1), (6 + 4 * i, y + 5)], ("f1c04a", "f3e3c4")[i % 2], smooth=False) for i in range(14)]


@hangs("below", 100, 70, fine=.88)
def paisley(k):
    """Printed by hand with eleven blocks of wood."""
    k.box(0, 0, 100, 70, "f4e7cd")
    drop = [(0, 5.6), (-3.9, 4.0), (-4.6, .2), (-2.9, -3.2), (.4, -5.4), (3.3, -6.2), (4.8, -4.7), (4.2, -3.1), (3.1, -3.5), (3.4, -2.0), (4.1, .6), (3.3, 3.9)]
    for j in range(6):
        for i in range(9):
            x, y, c = 3 + 12 * i + 6 * (j % 2), 6 + 11.8 * j, ("b5432f", "24506a", "2e7f6a")[(i + j) % 3]
            with k.at(x, y, 0, .95, flip=j % 2):
                for size, tone, line in ((1, c, None), (.8, "f7efdc", None), (.66, ("e7b23c", "e2938a")[i % 2], None), (.42, c, None)):
                    with k.at(0, .6 * (1 - size), 0, size): k.shape(drop, tone, line)
                for q in range(16):
                    a = 2 * pi * q / 16
                    k.dot(-.2 + 5.9 * cos(a), .1 + 6.9 * sin(a), .24, c)
                with k.at(-.2, 1.2): m.flower(k, 1.7, 6, "f7efdc", "e7b23c", c, .05)
            with k.at(x + 6, y + .4, 0, .9): m.flower(k, 1.5, 8, c, "e7b23c", "f4e7cd", .05)
    k.border(4.6, petals(k, ("e7b23c", "f4e7cd"), "b5432f", 1.6), 4.2, "24506a", "b5432f", thick=.3)


@hangs("below", 75, 58, mount=4)
def fruit(k):
    """The kitchen table at four o'clock."""
    k.fade(0, 0, 75, 36, "e9c48a", "f3dcae"), k.hatch([(0, 0), (75, 0), (75, 36), (0, 36)], "dfb473", 3, .7, 90, False)
    k.box(0, 34, 75, 24, "2e7f80", BLACK, .14)
    for i in range(16):
        for j in range(5): k.shape([(5 * i + 2.5 * (j % 2), 35.4 + 4.8 * j), (5 * i + 2 + 2.5 * (j % 2), 37.6 + 4.8 * j), (5 * i + 2.5 * (j % 2), 39.8 + 4.8 * j), (5 * i - 2 + 2.5 * (j % 2), 37.6 + 4.8 * j)], "3f9a92", smooth=False)
    k.shape([(10, 31), (12.5, 43.4), (20, 46.6), (34, 46.6), (41.5, 43.4), (44, 31)], "d99a3c", BLACK, .2), k.hatch([(10, 31), (13, 43), (21, 46.4), (33, 46.4), (41, 43), (44, 31)], "8a4a1a", 1.1, .1, 0)
    for x, y, r, c, d in ((18, 26, 6, "e8622a", "c0392b"), (30, 24, 6.6, "f1a93a", "d9722f"), (38.5, 28, 5, "8fb34a", "5f8f49"), (24, 30.5, 5.4, "f3c23c", "d99a2c"), (14, 31, 4.2, "c0392b", "7a1f33")):
        p = ring(x, y, r, 18, r * .96)
        k.shape(p, c, BLACK, .16)
        with k.inside(p): k.dot(x + r * .75, y + r * .55, r * 1.0, d, .5), k.dot(x - r * .35, y - r * .4, r * .24, "fff3d2", .8)
        k.seeds(p, d, .9, .06), k.line([(x, y - r * .9), (x + .6, y - r * 1.25)], "4a2a1a", .4)
        with k.at(x + .5, y - r * 1.15, 62): m.leaf(k, 3.6, 1.5, "5f8f49")
    k.shape([(9, 31), (45, 31), (44.4, 33.4), (9.6, 33.4)], "e9b45a", BLACK, .16, False)
    with k.at(58, 44):                                        # a vase, and a glass of tea
        for t in (-34, -12, 12, 33):
            with k.at(0, -15, t):
                k.line([(0, 3), (0, -9)], "4a7a3a", .4)
                with k.at(0, -10): m.flower(k, 3.6, 10, ("f08a2c", "f7c22c")[t % 5 > 2], "c0392b", second="f7d77a")
                with k.at(0, -2, 50): m.leaf(k, 4.6, 1.6, "5f8f49")
        k.shape([(-2.2, -16), (-1.8, -13), (-5, -8), (-5.4, -3), (-3.4, .6), (3.4, .6), (5.4, -3), (5, -8), (1.8, -13), (2.2, -16)], "f4ead6", BLACK, .18), k.line([(-5.2, -6.8), (5.2, -6.8)], "2f6fa8", .5), k.line([(-5.3, -3.6), (5.3, -3.6)], "2f6fa8", .5)
        for i in range(5):
            with k.at(-4 + 2 * i, -5.2): m.flower(k, .85, 6, "2f6fa8", "f4ead6", thick=.04)
    k.shape([(63.4, 41), (64.2, 49.5), (69, 49.5), (69.8, 41)], "c98a4a", BLACK, .16, False), k.shape(ring(66.6, 41, 3.2, 16, .8), "e3b27a", BLACK, .12)
    for i in range(5):
        with k.at(22 + 4.1 * i, 51.5 + 1.2 * sin(i * 2), 30 * i): k.shape(ring(0, 0, 1.7, 12, .95), ("c98a4a", "b5753a")[i % 2], BLACK, .1), k.line([(-1.2, 0), (1.2, 0)], "7a4a1a", .12)


@hangs("below", 60, 75)
def kites(k):
    """The fourteenth of January, as seen from every roof."""
    k.fade(0, 0, 60, 60, "3f8fb8", "9fd0d8", "f7e3b4")
    for x, y, r in ((12, 13, 3.4), (47, 27, 4), (30, 7, 2.6)):
        for u in range(5): k.circle(x + r * (u - 2) * .8, y - r * .35 * (u % 2), r * (.75 - .1 * abs(u - 2)), "fbf6ea")
    rng = np.random.default_rng(8)
    for i, (x, y, s, t) in enumerate(((14, 24, 1.5, -18), (33, 17, 1.9, 12), (49, 12, 1.2, 26), (24, 38, 1.1, -30), (45, 38, 1.45, 8), (8, 8, .9, 14), (36, 31, .75, -12), (54, 47, .8, 20), (19, 10, .8, 34))):
        a, b = (("c0392b", "f1c04a"), ("f08a2c", "24506a"), ("e2457f", "f7efdc"), ("2e8f6a", "f1c04a"), ("7a3a8f", "f3a23c"))[i % 5]
        k.line([(x, y), (x + 6 * sin(i), y + 16), (4 + 6.6 * i, 66)], "fffaf0", .09, alpha=.8)
        with k.at(x, y, t, s):
            for q, p in enumerate(([(0, -4.4), (3.6, 0), (0, 0)], [(0, -4.4), (-3.6, 0), (0, 0)], [(0, 4.4), (3.6, 0), (0, 0)], [(0, 4.4), (-3.6, 0), (0, 0)])): k.shape(p, a if q in (0, 3) else b, BLACK, .08, False)
            k.circle(0, -.6, 1.1, b, BLACK, .07), k.dot(0, -.6, .5, a), k.shape([(-1.2, 5.6), (0, 4.2), (1.2, 5.6)], a, BLACK, .08, False), k.line([(0, -4.4), (0, 4.4)], BLACK, .1, False), k.line([(-3.6, 0), (0, -1.7), (3.6, 0)], BLACK, .1)
    for row, (y, tone) in enumerate(((58, ("d9a07a", "c9b48a", "b9c4b4")), (65, ("c9714c", "e0b26a", "8fb0a4", "e2938a")), (72, ("a94a3a", "d9923f", "4f8f8b", "c9657a")))):
        x = -3.0
        while x < 60:
            w, h = rng.uniform(6, 10), rng.uniform(4, 9)
            k.box(x, y - h, w, 20, tone[rng.integers(len(tone))], BLACK, .1), k.box(x - .3, y - h - .9, w + .6, 1.1, "f4e7cd", BLACK, .08)
            for u in np.arange(x + 1.2, x + w - 1.4, 2.3): k.shape([(u, y - h + 5), (u, y - h + 2.6), (u + .6, y - h + 1.9), (u + 1.2, y - h + 2.6), (u + 1.2, y - h + 5)], ("24384f", "f7d77a")[rng.integers(2)], BLACK, .06, False)
            if rng.random() < .62 and row:
                with k.at(x + w / 2, y - h - 1, 0, .42 + .12 * row): m.dancer(k, "24202a", .35, False, rng.integers(2))
            if rng.random() < .3: k.box(x + w - 2.4, y - h - 3.6, 1.8, 2.8, "2a2d38")
            x += w
