"""What the folk pictures are made of. Each stands at the origin, about ten centimetres large, and looks to the right."""
from math import cos, radians, sin

import numpy as np

from ink import ring

BLACK = "2a1d1a"


def drop(length, width, tail=.0):
    """A petal from the origin upwards."""
    return [(0, tail), (-width * .42, -length * .38), (-width * .5, -length * .66), (-width * .28, -length * .92), (0, -length), (width * .28, -length * .92),
            (width * .5, -length * .66), (width * .42, -length * .38)]


def leaf(k, length, width, fill, line=BLACK, thick=.1, vein=True):
    k.shape([(0, 0), (-width / 2, -length * .45), (-width * .25, -length * .8), (0, -length), (width * .25, -length * .8), (width / 2, -length * .45)], fill, line, thick)
    if vein: k.line([(0, 0), (0, -length * .8)], line, thick * .7, False)


def flower(k, r, petals, fill, heart, line=BLACK, thick=.1, width=.7, second=None):
    for turn, size, colour in ((0, 1.0, fill), (180 / petals, .72, second)):
        for i in range(petals) if colour else ():
            with k.at(turn=turn + 360 * i / petals): k.shape(drop(r * size, r * width * size), colour, line, thick)
    k.circle(0, 0, r * .26, heart, line, thick)
    k.seeds(ring(0, 0, r * .2), line, r * .12, r * .025)


def lotus(k, r, fill="e2748a", tip="b83a5e", line=BLACK, thick=.1, leaves=None):
    """Seen from the side, open."""
    if leaves:
        for s in (-1, 1):
            with k.at(s * r * .55, r * .16, s * 78): leaf(k, r * 1.0, r * .42, leaves, line, thick)
    for ring_, (n, wide, high) in enumerate(((4, 72, .80), (3, 46, .95), (2, 20, 1.05), (1, 0, 1.1))):
        for i in range(n * 2 if n > 1 else 1):
            turn = 0 if n == 1 else -wide + 2 * wide * i / (2 * n - 1)
            if n > 1 and abs(turn) < wide * .35: continue
            with k.at(turn=turn):
                k.shape(drop(r * high, r * .42), fill, line, thick)
                for u in (-.08, 0, .08): k.line([(u * r * .6, -r * .12), (u * r * 1.2, -r * high * .62)], tip, thick * .6)
                k.shape([(0, -r * high), (-r * .09, -r * high * .86), (0, -r * high * .8), (r * .09, -r * high * .86)], tip)
    k.shape([(-r * .3, 0), (0, -r * .16), (r * .3, 0), (0, r * .1)], "5f9f49" if leaves is None else leaves, line, thick)


def fish(k, body, scales, fin, line=BLACK):
    out = [(5, 0), (3.9, -1.25), (1.5, -2.1), (-1.5, -1.55), (-3.2, -.42), (-3.2, .42), (-1.5, 1.55), (1.5, 2.1), (3.9, 1.25)]
    for s in (-1, 1):
        tail = [(-3.0, 0), (-4.1, s * .8), (-5.4, s * 2.1), (-5.0, s * .9), (-4.7, 0)]
        k.shape(tail, fin, line, .13), k.hatch(tail, line, .24, .05, 20 * s)
        wing = [(1.4, s * 1.95), (.2, s * 3.1), (-1.9, s * 2.7), (-1.4, s * 1.5)]
        k.shape(wing, fin, line, .13), k.hatch(wing, line, .24, .05, -55 * s)
    k.shape(out, body, line, .16)
    with k.inside(out):
        k.scales([(-3.4, -2.3), (2.2, -2.3), (2.2, 2.3), (-3.4, 2.3)], line, .78, .07, 0, scales, False)
        k.shape([(5.2, -2.4), (2.2, -2.4), (1.75, 0), (2.2, 2.4), (5.2, 2.4)], body, line, .13)
        for i in range(3): k.line([(2.5 + .24 * i, -1.9), (2.15 + .24 * i, 0), (2.5 + .24 * i, 1.9)], scales[i % len(scales)], .1)
    k.shape(out, None, line, .16)
    k.circle(3.7, -.35, .52, "white", line, .1), k.dot(3.8, -.35, .24, line)
    k.line([(4.95, .1), (4.3, .5)], line, .1)


def feather(k, length, eye, colours, line=BLACK):
    """One of the peacock's."""
    k.line([(0, 0), (0, -length * .8)], line, .12)
    for i in range(7):
        for s in (-1, 1): k.line([(0, -length * (.18 + .08 * i)), (s * eye * .75, -length * (.26 + .08 * i))], colours[0], .07)
    with k.at(0, -length + eye * .9):
        for r, c in zip((1.25, .95, .62, .3), colours): k.shape([(x, y - r * eye * .12) for x, y in ring(0, 0, r * eye * .8, 12, r * eye)], c, line, .07)


def peacock(k, fan=True, blue="2f6fa8", light="6fb6c9", gold="e7a52c", green="3f8f62", red="b5432f", line=BLACK):
    """Ten high without its tail, which is a wheel or hangs behind it."""
    tones = (green, gold, blue, red)
    if fan:
        for length, eye, n, wide in ((13.2, 1.0, 17, 104), (10.6, .9, 14, 98), (8.0, .8, 11, 90)):
            for i in range(n):
                with k.at(-.4, -1.2, -wide + 2 * wide * i / (n - 1)): feather(k, length, eye, tones, line)
        k.circle(-.4, -1.2, 4.9, green, line, .14), k.scales(ring(-.4, -1.2, 4.8), line, .85, .07, 90, (green, "6aa884", gold))
    else:
        for j in range(4):
            for i in range(5):
                with k.at(-2.0 - .3 * j, .1 + .45 * j, -(104 + 7.5 * i + 2 * j)): feather(k, 15 - 2.6 * j - .3 * i, .85, tones, line)
    for x in (-.6, .9): k.line([(x, 2.4), (x + .2, 5.0)], red, .28, False), k.line([(x - .6, 5.2), (x + .2, 5.0), (x + 1.0, 5.3)], red, .2, False)
    body = [(2.1, -7.3), (1.35, -6.3), (1.2, -4.6), (.3, -2.6), (-1.9, -1.2), (-2.9, .4), (-1.8, 2.1), (.6, 2.7), (2.6, 1.6), (3.3, -.4), (2.9, -2.6), (2.7, -4.6), (2.95, -6.4), (2.8, -7.2)]
    k.shape(body, blue, line, .16)
    k.scales([(x * .9 + .1, y * .92) for x, y in body if y > -5], light, .7, .08, 90)
    wing = [(-2.6, .5), (-.8, -1.3), (1.5, -1.2), (1.9, .2), (.4, 1.5), (-1.6, 1.5)]
    k.shape(wing, gold, line, .14), k.hatch(wing, red, .3, .1, 12)
    k.shape(ring(2.25, -7.8, 1.0, 14, .9), blue, line, .15)
    k.shape([(3.1, -8.1), (4.5, -7.7), (3.15, -7.4)], gold, line, .1, False)
    k.shape(ring(2.45, -7.95, .42, 10, .3), "white", line, .08), k.dot(2.52, -7.95, .17, line)
    for i in range(5):
        a = radians(-118 + 17 * i)
        k.line([(2.1 + .8 * cos(a), -7.8 + .8 * sin(a)), (2.1 + 2.2 * cos(a), -7.8 + 2.2 * sin(a))], line, .08), k.dot(2.1 + 2.3 * cos(a), -7.8 + 2.3 * sin(a), .22, gold)


ELEPHANT = [(-5.0, -2.2), (-4.6, -4.4), (-2.6, -5.6), (.2, -5.7), (1.9, -5.5), (3.3, -6.3), (4.8, -5.9), (5.8, -4.6), (6.2, -2.8), (6.5, -.6), (6.9, 1.0), (7.9, 1.5), (8.4, .9),
            (8.9, 1.3), (8.3, 2.5), (6.9, 2.6), (5.8, 1.7), (5.2, .2), (4.7, -1.4), (3.9, -1.7), (3.5, -.6), (3.5, 2.0), (3.6, 4.7), (1.6, 4.7), (1.5, 2.4), (1.1, 1.0), (-1.5, 1.1), (-2.0, 2.4), (-2.0, 4.7),
            (-4.1, 4.7), (-4.3, 2.0), (-4.9, .2)]


def elephant(k, hide="8f9aa6", cloth="b23a2e", trim="e9a92f", ear="a9b3bd", line=BLACK, fill=None):
    k.line([(-5.0, -2.4), (-6.0, -.8), (-5.7, 1.2)], line, .2), k.line([(-5.9, 1.0), (-5.5, 1.9)], line, .4)
    k.shape(ELEPHANT, hide, line, .18)
    (fill or (lambda: k.seeds(ELEPHANT, line, .62, .05)))()
    for x in (-4.05, -3.05, 1.65, 2.65):
        for i in range(2): k.shape([(x + .05, 4.7), (x + .1, 4.2), (x + .45, 4.05), (x + .8, 4.2), (x + .85, 4.7)], "f3e6cf", line, .08)
    for y in (2.6, 3.3): k.line([(-4.2, y), (-2.0, y)], trim, .26, False), k.line([(1.55, y), (3.5, y)], trim, .26, False)
    rug = [(-3.4, -5.35), (-3.7, -2.2), (-3.4, .2), (1.0, .2), (1.3, -2.4), (.9, -5.7)]
    k.shape(rug, cloth, line, .15, False)
    with k.inside(rug, False):
        k.shape(ring(-1.2, -2.7, 1.7), trim, line, .1)
        with k.at(-1.2, -2.7): flower(k, 1.5, 8, "f3e6cf", cloth, line, .07, second=trim)
        k.line([(-3.9, -.35), (1.4, -.35)], trim, .35, False), k.line([(-3.9, .02), (1.4, .02)], "f3e6cf", .14, False)
    for i in range(9): k.line([(-3.3 + .52 * i, .2), (-3.3 + .52 * i, .85)], trim, .16, False), k.dot(-3.3 + .52 * i, .95, .17, cloth)
    e = [(3.6, -5.2), (2.2, -5.4), (1.4, -4.0), (1.7, -2.2), (2.7, -1.3), (3.6, -2.4), (4.0, -3.9)]
    k.shape(e, ear, line, .15), k.hatch(e, line, .3, .05, 70)
    k.shape([(3.5, -6.25), (4.9, -5.85), (5.5, -4.4), (4.6, -4.7), (3.9, -5.4)], cloth, line, .12), k.seeds([(3.7, -6.1), (4.9, -5.6), (5.2, -4.7), (4.4, -5.0)], trim, .45, .11)
    k.shape([(4.55, -3.75), (5.0, -4.0), (5.35, -3.7), (5.0, -3.5)], "white", line, .08), k.dot(5.02, -3.74, .15, line)
    k.shape([(5.1, -1.0), (6.0, .5), (7.5, .3), (7.4, -.1), (6.2, -.3), (5.8, -1.2)], "f7efdd", line, .1)
    for y, w in ((-2.2, .62), (-1.4, .5), (-.6, .42)): k.line([(5.7 - w * .6 + .1, y), (6.25, y + .1)], trim, .14, False)


DEER = [(-4.4, -1.6), (-3.2, -2.5), (-.6, -2.3), (1.7, -2.7), (3.0, -3.9), (3.5, -5.9), (3.9, -7.1), (4.9, -7.5), (6.1, -6.9), (7.0, -6.0), (6.6, -5.5), (5.3, -5.6), (4.8, -4.3), (4.4, -2.2), (3.6, -.4),
        (3.3, 1.6), (3.5, 4.9), (2.9, 4.9), (2.5, 1.9), (2.0, .2), (-.8, .2), (-2.6, .0), (-2.9, 1.7), (-3.6, 2.9), (-3.4, 4.9), (-4.0, 4.9), (-4.4, 2.8), (-4.2, 1.0), (-4.8, -.3)]


def deer(k, colours=("d9652b", "f1b13b"), line=BLACK, antlers=None, ground="e9d8b4"):
    """Its antlers are a tree."""
    for far in (-.9, .9):
        k.shape([(x + far, y) for x, y in [(2.3, .2), (3.0, 2.0), (2.6, 4.8), (2.1, 4.8), (2.2, 2.1), (1.4, .4)]], colours[1], line, .1)
        k.shape([(x + far, y) for x, y in [(-3.4, .2), (-2.9, 2.1), (-2.9, 4.8), (-3.4, 4.8), (-3.7, 2.4)]], colours[1], line, .1)
    k.shape(DEER, colours[0], line, .15)
    with k.inside(DEER):                                  # rows of fine strokes follow the body
        for i in range(26):
            y = -8 + .52 * i
            path = [(x, y + .45 * sin(x * .8 + i * .4)) for x in np.linspace(-5.5, 7.5, 40)]
            for x, v, t in k.steps(path, .34):
                with k.at(x, v, t + 60): k.line([(-.13, 0), (.13, 0)], (colours[1], ground, line)[i % 3], .085, False)
    k.shape(DEER, None, line, .15)
    k.shape([(4.0, -6.9), (2.5, -7.9), (2.6, -7.0), (3.7, -6.3)], colours[1], line, .1)
    k.circle(5.2, -6.6, .36, "white", line, .09), k.dot(5.26, -6.6, .17, line)
    k.line([(-4.6, -1.5), (-5.4, -2.2), (-5.6, -1.4)], line, .35)
    if antlers:
        for s, x in ((-1, 4.1), (1, 4.8)):
            with k.at(x, -7.2, s * 16): branch(k, 4.6, 5, antlers, line, s)


def branch(k, length, deep, leaves, line=BLACK, lean=1):
    """A bough with boughs; at the ends sit leaves."""
    k.line([(0, 0), (lean * length * .08, -length * .5), (0, -length)], line, .07 + .075 * deep)
    if not deep:
        with k.at(0, -length): leaf(k, 1.0, .55, leaves[k.dice.integers(len(leaves))], line, .06, False)
        return
    for i, turn in enumerate((-33, 8, 40)):
        with k.at(0, -length * (1, .98, .72)[i], turn * lean * (.8 + .4 * k.dice.random())): branch(k, length * (.70, .74, .62)[i], deep - (1, 1, 2)[i] if deep > 1 else 0, leaves, line, -lean)


def bird(k, body, wing, line=BLACK, long=1.0):
    k.shape([(-1.3, .1), (-3.0 * long, .4), (-3.4 * long, 1.0), (-1.4, .8)], wing, line, .08), k.hatch([(-1.3, .1), (-3.0 * long, .4), (-3.4 * long, 1.0), (-1.4, .8)], line, .18, .04, 10)
    out = [(1.9, -1.0), (1.35, -1.65), (.6, -1.35), (.1, -.5), (-1.5, .1), (-1.3, .85), (.1, 1.05), (1.3, .4), (1.75, -.5)]
    k.shape(out, body, line, .1)
    k.shape([(1.85, -1.2), (2.6, -.95), (1.85, -.8)], "e7a52c", line, .07, False)
    k.shape([(-1.5, .3), (-.3, -.45), (.8, .0), (.2, .7), (-.9, .75)], wing, line, .09), k.scales([(-1.5, .3), (-.3, -.45), (.8, .0), (.2, .7), (-.9, .75)], line, .38, .04, 180)
    k.dot(1.4, -1.15, .2, "white"), k.dot(1.43, -1.15, .1, line)


def cow(k, hide="f6efe0", cloth="c0392b", gold="e0a030", line=BLACK):
    """Turns its head to us."""
    body = [(-4.6, -2.4), (-2.0, -3.0), (.8, -2.7), (2.3, -3.6), (3.2, -3.4), (3.5, -1.6), (3.2, .4), (3.0, 4.0), (2.2, 4.0), (2.0, 1.2), (-2.6, 1.1), (-3.0, 2.2), (-3.0, 4.0), (-3.9, 4.0), (-4.2, 1.4), (-5.0, -.6)]
    for x in (-2.5, 1.3): k.shape([(x, .6), (x + .8, .6), (x + .7, 3.9), (x + .1, 3.9)], "e3d7c0", line, .1, False)
    k.shape(body, hide, line, .14)
    rug = [(-3.2, -2.9), (-3.5, .2), (-.1, .3), (.2, -2.9)]
    k.shape(rug, cloth, line, .11, False), k.seeds(rug, gold, .6, .12, False), k.line([(-3.5, -.1), (0, 0)], gold, .22, False)
    k.line([(-4.8, -2.0), (-5.7, .4), (-5.3, 2.3)], line, .14), k.dot(-5.3, 2.6, .35, line)
    with k.at(3.6, -3.6):
        for s in (-1, 1):
            k.line([(s * .6, -1.0), (s * 1.5, -1.9), (s * 1.0, -3.1)], gold, .32)
            k.shape([(s * .9, -.5), (s * 2.4, -.9), (s * 2.0, .1)], hide, line, .1)
        k.shape([(-1.0, -1.1), (1.0, -1.1), (1.05, .3), (.62, 1.9), (-.62, 1.9), (-1.05, .3)], hide, line, .12)
        for s in (-1, 1): k.shape([(s * .25, -.1), (s * .6, -.36), (s * .95, -.1), (s * .6, .12)], "white", line, .07), k.dot(s * .6, -.12, .14, line)
        k.shape(ring(0, 1.45, .5, 12, .3), "e7b9a6", line, .07)
        k.dot(0, -.7, .2, cloth), k.line([(-1.0, 2.0), (0, 2.5), (1.0, 2.0)], gold, .25)


def dancer(k, colour, lift=0.0, drum=False, skirt=False):
    """Two triangles and a few strokes; lift: how high the hands are."""
    k.shape([(-.62, -2.4), (.62, -2.4), (0, -1.2)], colour, smooth=False)
    k.shape([(-.45, -.1), (.45, -.1), (0, -1.25)] if not skirt else [(-.75, .3), (.75, .3), (0, -1.25)], colour, smooth=False)
    k.dot(.08, -2.95, .36, colour), k.dot(-.28, -3.2, .17, colour)
    for s in (-1, 1):
        k.line([(s * .3, -.1), (s * .62, .8), (s * .4, 1.7), (s * .75, 1.75)], colour, .13, False)
        k.line([(s * .58, -2.35), (s * 1.1, -1.75 - lift), (s * 1.55, -2.0 - 2 * lift)], colour, .13, False)
    if drum: k.shape([(-.9, -1.5), (.9, -1.2), (.9, -.7), (-.9, -1.0)], colour, smooth=False)
