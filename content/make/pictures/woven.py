"""Carpets, bedspreads, and the panels of doors. What is alike to all sides is drawn up to its middle."""
from math import cos, pi, sin

import numpy as np

import motifs as m
from folk import wheel
from hanging import hangs

QUARTER, HALF = (.5, .5), (.5, 1)


def steps(k, x, y, rx, ry, colour, n=6):
    """A diamond as a loom makes it."""
    p = []
    for i in range(n): p += [(i / n, 1 - i / n), ((i + 1) / n, 1 - i / n)]
    p = [(a, b) for a, b in p] + [(a, -b) for a, b in p[::-1]]
    p += [(-a, b) for a, b in p[::-1]]
    k.shape([(x + a * rx, y + b * ry) for a, b in p], colour, smooth=False)


def threads(k, dark=.10, gap=.8):
    """Laid over everything: one sees that it is woven."""
    for y in np.arange(gap / 2, k.h, gap): k.line([(0, y), (k.w, y)], "1a0d0a", gap * .34, False, dark)


def edge(k, widths, colours):
    """Frames, the outermost first, each as wide as told; the last colour is the field, whose edge is the answer."""
    e = 0.0
    for w, c in zip((0, *widths), colours):
        e += w
        k.box(e, e, k.w - 2 * e, k.h - 2 * e, c)
    return e


@hangs("woven", 290, 200, share=QUARTER)
def dhurrie(k):
    """The lounge's: everybody has spilt tea on it, nobody can say where."""
    edge(k, (4, 13, 3, 6), ("f7ead0", "1f6f70", "f7ead0", "e78a2c", "f5e4c2"))
    for i in range(23): steps(k, 10.5 + 12.6 * i, 10.5, 5, 5, "f1b13b", 4), steps(k, 10.5 + 12.6 * i, 10.5, 2.4, 2.4, "b5432f", 3)
    for i in range(1, 15): steps(k, 10.5, 10.5 + 12.8 * i, 5, 5, "f1b13b", 4), steps(k, 10.5, 10.5 + 12.8 * i, 2.4, 2.4, "b5432f", 3)
    for x, s in ((145, 1.0), (72, .82)):
        for r, c in ((60, "1f6f70"), (53, "f7ead0"), (47, "c9542f"), (36, "f1b13b"), (27, "24506a"), (17, "f7ead0"), (9, "c9542f")): steps(k, x, 100, r * s * .86, r * s * 1.02, c, 9 if r > 20 else 5)
    for x, y in ((46, 46), (108, 40)):
        for r, c in ((15, "c9542f"), (11, "f7ead0"), (7, "1f6f70"), (3, "f1b13b")): steps(k, x, y, r, r, c, 5)
    threads(k)


@hangs("woven", 230, 230, share=QUARTER)
def rosette(k):
    """Under the carrom board."""
    k.box(0, 0, 230, 230, "24506a"), k.circle(115, 115, 115, "f1b13b"), k.circle(115, 115, 110, "b5432f")
    for i in range(60): k.dot(115 + 105.5 * cos(pi * i / 30), 115 + 105.5 * sin(pi * i / 30), 2.4, "f7ead0")
    k.circle(115, 115, 100.5, "f5e4c2"), wheel(k, 115, 115, 97, ("1f7f7f", "f7e3c4", "e78a2c", "b5432f", "24506a", "f1b13b"))
    threads(k)


@hangs("woven", 118, 160, share=QUARTER)
def runner(k):
    """One field of the long carpets upstairs, which have five or so."""
    e = edge(k, (3, 12, 2.4), ("3a1a1f", "9c3a2f", "f1cf8a", "24485a"))
    for i in range(14):
        with k.at(9, 9 + 11 * i): m.flower(k, 4.4, 8, "f1b13b", "f7ead0", "3a1a1f", .3, second="e2938a")
        with k.at(9 + 11.1 * i, 9): m.flower(k, 4.4, 8, "f1b13b", "f7ead0", "3a1a1f", .3, second="e2938a")
    for r, c in ((41, "f1cf8a"), (38.5, "b5432f"), (30, "f1cf8a"), (28, "2f7f7a")):
        k.shape([(59 + .92 * r * (1 + .09 * cos(8 * a)) * cos(a), 80 + 1.3 * r * (1 + .09 * cos(8 * a)) * sin(a)) for a in np.linspace(0, 2 * pi, 65)[:-1]], c)
    with k.at(59, 80, 0, (1, 1.3)): m.flower(k, 25, 12, "f5e4c2", "b5432f", "3a1a1f", .4, second="f1b13b")
    for x, y, t in ((26, 27, 135), (40, 22, 100), (22, 42, 170), (31, 36, 135)):
        with k.at(x, y, t + 180): m.leaf(k, 12, 5, "8cb37a", "14303a", .3)
    with k.at(e + 6, e + 6): m.flower(k, 6, 8, "e2938a", "f1cf8a", "14303a", .3, second="f7ead0")
    threads(k)


@hangs("woven", 200, 290, share=QUARTER)
def ranges(k):
    """Tavren's: mountains behind mountains."""
    k.box(0, 0, 200, 290, "f5ead6")
    tones = ("f5ead6", "b9d7df", "7fb0cc", "3f7fb0", "24507f", "1b345a")
    for j in range(17):
        y = 290 / 2 - 4 - 9.4 * j
        c = ("f08a2c" if j == 5 else "f5ead6" if j in (6, 12) else tones[(j * 2 + j // 5) % 6])
        top = [(x, y - 13 * abs(((x + 12 * (j % 2)) / 25) % 2 - 1)) for x in np.arange(0, 201, 2.5)]
        k.shape([*top, (200, -20), (0, -20)], c, smooth=False)
    k.box(0, 0, 200, 7, "1b345a"), k.box(0, 7, 200, 2.4, "f08a2c"), k.box(0, 0, 3.5, 290, "1b345a")
    threads(k)


@hangs("woven", 200, 200, share=QUARTER)
def circus(k):
    """Oskira's: the elephants never catch each other."""
    k.box(0, 0, 200, 200, "f7c9c6"), k.circle(100, 100, 100, "e2738a"), k.circle(100, 100, 95, "fdf3e0")
    for i in range(48): k.shape([(100 + 95 * cos(pi * (i + t) / 24), 100 + 95 * sin(pi * (i + t) / 24)) for t in (0, 1)] + [(100 + 86 * cos(pi * (i + .5) / 24), 100 + 86 * sin(pi * (i + .5) / 24))], ("6fc0b8", "f1b13b", "e2738a")[i % 3], smooth=False)
    for i in range(12):
        a = pi * (i + .5) / 6
        with k.at(100 + 68 * cos(a), 100 + 68 * sin(a), np.degrees(a) + 90, 2.0): m.elephant(k, ("9fb7c4", "c4b3dc", "f2b49a")[i % 3], ("e2738a", "2f9f98", "f1a93a")[i % 3], "fdf3e0", "dfe6ea", "4a3a44")
    k.circle(100, 100, 51, "6fc0b8"), k.circle(100, 100, 48, "fdf3e0")
    with k.at(100, 100): m.flower(k, 45, 16, "f7b9c0", "f1b13b", "c4566a", .5, second="fdf3e0", width=.45)
    with k.at(100, 100): m.flower(k, 20, 8, "6fc0b8", "f1b13b", "24707a", .4, second="fdf3e0")
    threads(k, .06)


INVADERS = (("00100100", "10011001", "10111101", "11100111", "11111111", "01111110", "00100100", "01000010"),
            ("00011000", "00111100", "01111110", "11011011", "11111111", "00100100", "01011010", "10100101"), ("00111100", "01111110", "11111111", "10011001", "11111111", "01100110", "11011011", "00000000"))


@hangs("woven", 220, 160, share=QUARTER)
def invaders(k):
    """Mirvan's. They have come this far."""
    edge(k, (3, 5, 2), ("6fd8d0", "1c2140", "c9b3ee", "232a52"))
    for i in range(90): k.box(12 + k.dice.integers(48) * 2, 12 + k.dice.integers(34) * 2, 1.2, 1.2, ("5a66a8", "f7efe0")[i % 5 == 0])
    for j in range(3):
        for i in range(4):
            x, y, c = 17 + 26 * i, 15 + 24 * j, ("6fd8d0", "c9b3ee", "f2857a", "f1c95a")[(i + 2 * j) % 4]
            for v, row in enumerate(INVADERS[(i + j) % 3]):
                for u, bit in enumerate(row):
                    if bit == "1": k.box(x + 2 * u, y + 2 * v, 2.05, 2.05, c)
    threads(k, .08)


def garden(k, ground, border, gold, petal, leaf, pale):
    """A medallion in a field of flowers, as in Kelbo's better parlours."""
    e = edge(k, (2.5, 4, 1.2, 17, 1.2, 4, 1.2), (pale, border, gold, ground, gold, border, pale, border))
    for n, (long, place) in enumerate(((k.w, lambda t: (16.2, t)), (k.h, lambda t: (t, 16.2)))):
        other = k.h if n == 0 else k.w
        for i in range(int(other / 22) + 1):
            t = 16.2 + (other - 32.4) * i / max(round((other - 32.4) / 21), 1)
            with k.at(*place(t)): m.flower(k, 6.6, 8, petal, gold, "2a0d14", .3, second=pale)
            u = t + (other - 32.4) / max(round((other - 32.4) / 21), 1) / 2
            for s in (-1, 1):
                with k.at(*place(u), (0 if n == 0 else 90) + s * 90): m.leaf(k, 7, 3.2, leaf, "2a0d14", .22)
    cx, cy, r = k.w / 2, k.h / 2, (k.w - 2 * e) / 2
    for i in range(9):                                       # vines across the field
        for j in range(12):
            x, y = e + 7 + 13 * i + 6.5 * (j % 2), e + 7 + 11 * j
            if ((x - cx) / (r * .80)) ** 2 + ((y - cy) / (r * 1.08)) ** 2 < 1: continue
            k.line([(x - 6, y + 5), (x, y), (x + 6.5, y + 5.5)], leaf, .6)
            with k.at(x, y): m.flower(k, 3.5, 6, (petal, pale, gold)[(i + j) % 3], ground, "2a0d14", .2)
    for q, c in ((1, gold), (.95, ground), (.74, gold), (.70, pale), (.5, border)):
        k.shape([(cx + r * .74 * q * (1 + .07 * cos(12 * a)) * cos(a), cy + r * 1.0 * q * (1 + .07 * cos(12 * a)) * sin(a)) for a in np.linspace(0, 2 * pi, 97)[:-1]], c)
    for i in range(16):
        a = 2 * pi * (i + .5) / 16
        with k.at(cx + r * .74 * .835 * cos(a), cy + r * .835 * sin(a)): m.flower(k, r * .085, 6, petal, gold, "2a0d14", .2)
        with k.at(cx + r * .74 * .5 * cos(a), cy + r * .5 * sin(a), np.degrees(a) + 90): m.leaf(k, r * .15, r * .07, leaf, "2a0d14", .2)
    with k.at(cx, cy, 0, (.74, 1)): m.flower(k, r * .46, 16, petal, gold, "2a0d14", .3, second=pale, width=.42)
    threads(k)


@hangs("woven", 170, 220, share=QUARTER)
def roses(k): garden(k, "7a2234", "24384f", "d9a04a", "e79aa0", "7fa58a", "f5e3cf")


@hangs("woven", 170, 240, share=QUARTER)
def marigolds(k): garden(k, "b5522f", "5b2a24", "e7b54a", "f3c25a", "7f9a5a", "f7ead0")


@hangs("woven", 240, 300, share=QUARTER)
def reels(k):
    """The studio's: film runs round its edge."""
    edge(k, (20, 2), ("1f2a44", "f1b13b", "f3ead8"))
    for i in range(20): k.box(5 + 12 * i, 3, 6, 4.4, "f3ead8"), k.box(5 + 12 * i, 13, 6, 4.4, "f3ead8")
    for i in range(26): k.box(3, 5 + 12 * i, 4.4, 6, "f3ead8"), k.box(13, 5 + 12 * i, 4.4, 6, "f3ead8")
    for r, c in ((88, "2e8f8b"), (72, "f3ead8"), (64, "e2733c"), (48, "f3ead8"), (40, "f1b13b"), (24, "1f2a44"), (10, "f3ead8")): k.circle(120, 150, r, c)
    for r, c in ((46, "1f2a44"), (38, "f1b13b"), (30, "f3ead8"), (22, "e2733c"), (12, "f3ead8")): k.circle(22, 22, r, c)
    edge_ = [(0, 0), (240, 0), (240, 20), (20, 20), (20, 300), (0, 300)]
    with k.inside(edge_, False):
        k.box(0, 0, 240, 300, "1f2a44")
        for i in range(20): k.box(5 + 12 * i, 2.4, 6, 4, "f3ead8"), k.box(5 + 12 * i, 14, 6, 4, "f3ead8")
        for i in range(26): k.box(2.4, 5 + 12 * i, 4, 6, "f3ead8"), k.box(14, 5 + 12 * i, 4, 6, "f3ead8")
    threads(k)


@hangs("woven", 140, 200, share=QUARTER)
def stripes(k):
    """For roofs: it dries in an hour."""
    tones = ("c0392b", "f1b13b", "1f7f7f", "f7ead0", "e2738a", "24506a", "f08a2c")
    y, i = 0, 0
    while y < 110:
        h = (9, 3, 6, 2, 12, 3)[i % 6]
        k.box(0, y, 140, h, tones[i % 7])
        if h > 8: [steps(k, 7 + 11.6 * j, y + h / 2, 3.6, h * .36, tones[(i + 3) % 7], 4) for j in range(13)]
        y, i = y + h, i + 1
    threads(k, .13)


# --- on beds: as wide as it hangs, from the turned-down edge to the foot ---
@hangs("woven", 230, 170, share=HALF)
def indigo(k):
    """Tavren's: dipped eleven times."""
    k.box(0, 0, 230, 170, "23487a")
    for j in range(13):
        for i in range(12):
            with k.at(6 + 13.4 * i + 6.7 * (j % 2), 6 + 12.4 * j):
                if (i + j) % 2: m.flower(k, 4.4, 8, "eef1ea", "f1a93a", "23487a", .2, second="8fb6d3")
                else: [k.dot(4.2 * cos(pi * q / 4), 4.2 * sin(pi * q / 4), .75, "eef1ea") for q in range(8)], k.dot(0, 0, 1.2, "f1a93a")
    for y, h, c in ((138, 32, "1a3358"), (140, 2, "f1a93a"), (164, 2, "f1a93a")): k.box(0, y, 230, h, c)
    for i in range(18):
        with k.at(7 + 12.6 * i, 160): m.lotus(k, 8.5, "eef1ea", "f1a93a", "1a3358", .25, "8fb6d3")
    k.box(0, 0, 16, 170, "1a3358"), k.box(13, 0, 2, 170, "f1a93a")
    threads(k, .05)


@hangs("woven", 150, 170, share=HALF)
def stars(k):
    """Oskira's: for those who must be in bed before they come out."""
    k.fade(0, 0, 150, 170, "7fd0c8", "5fb4c0")
    for i in range(40):
        x, y, r = 8 + 12.2 * (i % 6) + 6 * (i // 6 % 2), 9 + 21 * (i // 6), 4.2 + 1.6 * (i % 3)
        a = np.arange(10) * pi / 5 - pi / 2 + i
        k.shape(np.c_[x + np.where(np.arange(10) % 2, .46, 1) * r * np.cos(a), y + np.where(np.arange(10) % 2, .46, 1) * r * np.sin(a)], ("fdf3e0", "f7d24a", "f7b0b8")[i % 3], "3f8f98", .25, False)
    k.circle(75, 62, 30, "f7d24a"), k.circle(75, 62, 26, "fbe48a")
    for s in (-1, 1): k.dot(75 + 10 * s, 58, 2.4, "5a3a24"), k.dot(75 + 16 * s, 67, 4, "f7a08a", .7)
    k.line([(66, 70), (75, 75), (84, 70)], "5a3a24", 1.3)
    k.box(0, 150, 150, 20, "e2738a"), [k.dot(6 + 11.5 * i, 160, 3.6, "fdf3e0") for i in range(13)]
    threads(k, .05)


@hangs("woven", 150, 170, share=HALF)
def arcade(k):
    k.box(0, 0, 150, 170, "1d4a55")
    for j in range(12):
        for i in range(11):
            x, y = 15 * i, 15 * j
            if (i + j) % 2: k.box(x, y, 15, 15, "173a46")
            for v, row in enumerate(INVADERS[(i + j) % 3]) if (i * 3 + j * 5) % 7 == 0 else ():
                for u, bit in enumerate(row):
                    if bit == "1": k.box(x + 2.3 + 1.3 * u, y + 2.3 + 1.3 * v, 1.35, 1.35, ("6fd8d0", "f2857a", "f1c95a")[(i + j) % 3])
    k.box(0, 150, 150, 20, "f08a2c"), k.box(0, 147, 150, 3, "f7ead0")
    threads(k, .06)


@hangs("woven", 230, 170, share=HALF)
def lattice(k):
    """Dorwenna's, from her mother."""
    k.box(0, 0, 230, 170, "c9636f")
    for j in range(9):
        for i in range(8):
            x, y = 16 + 28 * i + 14 * (j % 2), 18 * j
            k.shape([(x, y - 17), (x + 8, y - 9), (x + 13.4, y), (x + 8, y + 9), (x, y + 17), (x - 8, y + 9), (x - 13.4, y), (x - 8, y - 9)], ("d67a82", "b8505f")[j % 2], "f3d2a0", .7)
            with k.at(x, y + 5): m.lotus(k, 8.6, "fbe9dc", "e2938a", "7a2234", .22, "7fa58a")
    k.box(0, 140, 230, 30, "7a2234"), k.box(0, 141, 230, 1.8, "f1c46a"), k.box(0, 166, 230, 1.8, "f1c46a")
    for i in range(17):
        with k.at(7 + 13.5 * i, 154): m.flower(k, 5.4, 8, "f1c46a", "fbe9dc", "3a0d18", .2, second="e2938a")
    k.box(0, 0, 14, 170, "7a2234"), k.box(11, 0, 1.6, 170, "f1c46a")
    threads(k, .05)


@hangs("woven", 230, 170, share=HALF)
def kantha(k):
    """Mummy sewed it in one winter of power cuts."""
    k.box(0, 0, 230, 170, "c2582f")
    for x, y, r in ((115, 66, 40), (48, 34, 20), (48, 104, 20)):
        for q, c in ((1, "f3dcae"), (.9, "8a2f2a"), (.72, "f1b13b"), (.56, "2f6f6a"), (.38, "f3dcae")): k.circle(x, y, r * q, c)
        with k.at(x, y): m.flower(k, r * .36, 8, "c2582f", "f1b13b", "5b1a18", .3, second="8a2f2a")
        for i in range(28): k.dot(x + r * .81 * cos(pi * i / 14), y + r * .81 * sin(pi * i / 14), r * .04, "f3dcae")
    for x, y in ((82, 20), (82, 122), (24, 69)):
        with k.at(x, y): m.fish(k, "f1b13b", ("f3dcae", "8a2f2a"), "2f6f6a")
    k.c.set_dash((1.1, .9))
    for y in np.arange(1, 140, 2.6): k.line([(0, y), (230, y + .4)], "f7e6c8", .26, False, .8)
    k.c.set_dash(())
    k.box(0, 140, 230, 30, "5b2a24")
    for i in range(19): k.shape([(12.4 * i, 166), (12.4 * i + 6.2, 145), (12.4 * i + 12.4, 166)], ("f1b13b", "f3dcae", "2f6f6a")[i % 3], smooth=False), k.dot(12.4 * i + 6.2, 160, 1.5, "8a2f2a")
    threads(k, .05)


# --- in the doors of wardrobes ---
@hangs("woven", 42, 60, share=QUARTER, fine=2.2)
def cane(k):
    """Six-sided weave on a dark ground."""
    k.box(0, 0, 42, 60, "7a5230")
    for turn in (0, 60, 120):
        with k.at(21, 30, turn):
            for i in range(-14, 15):
                for d in (-.42, .42): k.line([(-60, i * 2.9 + d), (60, i * 2.9 + d)], "4a2f1a", .68, False), k.line([(-60, i * 2.9 + d), (60, i * 2.9 + d)], ("e9c98f", "dcb676")[turn == 60], .5, False)


@hangs("woven", 46, 150, fine=1.35)
def blossom(k):
    """Dorwenna painted it for Oskira."""
    k.box(0, 0, 46, 150, "fdf3ea")
    k.line([(23, 150), (20, 120), (27, 92), (19, 62), (25, 36), (22, 16)], "8a6a4a", 1.3)
    for i, (x, y, t) in enumerate(k.steps([(23, 150), (20, 120), (27, 92), (19, 62), (25, 36), (22, 16)], 8.6)):
        s = 1 if i % 2 else -1
        k.line([(x, y), (x + s * 6, y - 5), (x + s * 10, y - 11)], "8a6a4a", .6)
        with k.at(x + s * 4, y - 3, s * 84): m.leaf(k, 6.5, 2.6, ("8cc4a0", "5fa58a")[i % 3 == 0], "3f6f5a", .14)
        with k.at(x + s * 10, y - 12): m.flower(k, 5.4, 8, ("f2a0ae", "f7c2a0", "f1b9dc")[i % 3], "f7d24a", "b5566a", .16, second="fdf3ea")
    for x, y, f in ((34, 68, 1), (10, 38, 0), (12, 112, 0)):
        with k.at(x, y, 0, 2.2, flip=f): m.bird(k, "5fb4c0", "f1b13b", "4a3a44")
    k.border(3, lambda i: k.dot(0, 0, .8, "e2738a"), 3.4, None, "f2a0ae", thick=.4)


@hangs("woven", 46, 64, share=QUARTER, fine=1.8)
def carved(k):
    """Teak, cut through."""
    k.box(0, 0, 46, 64, "5a3420")
    for j in range(8):
        for i in range(6):
            x, y = 23 + 9.2 * (i - 2.5), 32 + 9.14 * (j - 3.5)
            k.shape([(x - 4.6, y), (x, y - 4.6), (x + 4.6, y), (x, y + 4.6)], "4a2a18", "b5773f", 1.3, False), k.circle(x, y, 2.6, "3a2012", "c98a4e", .8)
            for q in range(4):
                with k.at(x, y, 90 * q): k.line([(0, -1), (0, -4)], "c98a4e", .7, False)
    k.border(3.4, lambda i: m.leaf(k, 2.8, 1.7, "c98a4e", "5a3420", .14), 2.8, "8a5630", "c98a4e", thick=.5)


@hangs("woven", 80, 80, share=QUARTER, fine=1.3)
def majolica(k):
    """Four tiles of the bathrooms' floor."""
    for x in (0, 40):
        for y in (0, 40):
            k.box(x, y, 40, 40, "f4eedd", "b9b09a", .5)
            with k.at(x + 20, y + 20):
                for t in range(4):
                    with k.at(turn=90 * t):
                        k.shape([(-20, -20), (-5, -20), (-9, -9), (-20, -5)], "2f7f8a"), k.shape([(-20, -20), (-10, -20), (-13, -13), (-20, -10)], "f1b13b")
                        with k.at(turn=45): m.leaf(k, 15, 6, "e2938a", "24485a", .4)
                m.flower(k, 9, 8, "24485a", "f1b13b", "24485a", .3, second="f4eedd")


@hangs("woven", 90, 250, fine=.55)
def hopscotch(k):
    """Chalk and yesterday's paint."""
    k.box(0, 0, 90, 250, "cf8a68")
    n = 1
    for j, cells in enumerate((1, 1, 2, 1, 2, 1, 2)):
        y = 250 - 33 * (j + 1)
        for i in range(cells):
            x, w = (28, 34) if cells == 1 else (11 + 34 * i, 34)
            k.box(x + 1.5, y + 1.5, w - 3, 30, ("e2738a", "f1c95a", "6fc0b8", "f7ead0")[n % 4]), k.box(x, y, w, 33, None, "fffaf0", 2.2)
            k.words(str(n), x + w / 2, y + 16, 19, "fffaf0" if n % 4 != 3 else "c0392b")
            n += 1
    k.c.new_path(), k.c.arc(45, 19, 17, pi, 2 * pi), k.colour("fffaf0"), k.c.set_line_width(2.2), k.c.stroke()


# --- printed along the walls, one length after the other ---
def frieze(ground, line):
    def take(draw):
        def whole(k):
            k.box(0, 0, k.w, k.h, ground)
            for y in (.5, k.h - 1.1): k.box(0, y, k.w, .6, line)
            draw(k)
        whole.__name__ = draw.__name__
        return hangs("woven", 60, 12, fine=1.9)(whole)
    return take


@frieze("b5522f", "f1cf8a")
def lotuses(k):
    for i in range(5):
        with k.at(6 + 12 * i, 9.0): m.lotus(k, 5.6, "f7dcc4", "e2938a", "5b1f1a", .18, "7f9a5a")
        k.dot(12 * i, 4.0, .8, "f1cf8a"), k.dot(12 * i, 4.0, .35, "5b1f1a")
    k.dot(60, 4.0, .8, "f1cf8a")


@frieze("1f6f70", "f1b13b")
def carps(k):
    for i in range(4):
        with k.at(7.5 + 15 * i, 6, 0, 1.02): m.fish(k, ("f1a93a", "f5e4c2")[i % 2], ("d9572f", "f5e4c2") if i % 2 == 0 else ("f1a93a", "8cc4cf"), "d9572f")
        k.line([(15 * i - 1.6, 3.4), (15 * i, 2.6), (15 * i + 1.6, 3.4)], "8cc4cf", .3), k.line([(15 * i - 1.6, 9), (15 * i, 8.2), (15 * i + 1.6, 9)], "8cc4cf", .3)


@frieze("1d3f6e", "f08a2c")
def peaked(k):
    for j, c in enumerate(("7fb0cc", "f5ead6", "f08a2c")):
        for i in range(13): k.shape([(5 * i - 2.5 + 2.5 * (j % 2), 10.2), (5 * i + 2.5 * (j % 2), 3.0 + 2.2 * j), (5 * i + 2.5 + 2.5 * (j % 2), 10.2)], c, "1d3f6e", .25, False)


@frieze("f7c9c6", "fdf3e0")
def parade(k):
    for i in range(4):
        with k.at(6.8 + 15 * i, 6.3, 0, .74): m.elephant(k, ("9fb7c4", "c4b3dc")[i % 2], ("e2738a", "2f9f98")[i % 2], "fdf3e0", "dfe6ea", "5a4048")


@frieze("7a2234", "e7b54a")
def buds(k):
    for i in range(6):
        with k.at(5 + 10 * i, 6): m.flower(k, 3.5, 8, "e79aa0", "f1c46a", "3a0d18", .15, second="fbe9dc")
        for s in (-1, 1):
            with k.at(10 * i, 6, s * 90 + 90 * (s < 0) * 0): m.leaf(k, 3.0, 1.5, "8fb08a", "3a0d18", .12)
    for s in (-1, 1):
        with k.at(60, 6, s * 90): m.leaf(k, 3.0, 1.5, "8fb08a", "3a0d18", .12)


@frieze("8a3a24", "f1c46a")
def suns(k):
    for i in range(6):
        with k.at(5 + 10 * i, 6): m.flower(k, 3.9, 12, "f1a93a", "c2582f", "4a1a12", .14, width=.4), k.dot(0, 0, 1.2, "f7e6c8")
        k.shape([(10 * i - 1, 6), (10 * i, 3.4), (10 * i + 1, 6), (10 * i, 8.6)], "2f7f7a", "f7e6c8", .2, False)
    k.shape([(59, 6), (60, 3.4), (61, 6), (60, 8.6)], "2f7f7a", "f7e6c8", .2, False)


@frieze("f4eedd", "2f7f8a")
def glazed(k):
    """Tiles above those of the bathrooms."""
    for i in range(5):
        with k.at(6 + 12 * i, 6):
            for t in range(4):
                with k.at(turn=90 * t + 45): m.leaf(k, 5.4, 2.4, "2f7f8a", "24485a", .16)
            m.flower(k, 2.5, 8, "e2733c", "f1b13b", "24485a", .12)
        k.line([(12 * i, 0), (12 * i, 12)], "b9b09a", .22, False)
