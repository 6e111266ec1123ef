"""What comes out of a press: posters, maps, charts, a calendar."""
from math import cos, pi, sin

import json
import numpy as np

import motifs as m
import places
from hanging import hangs
from ink import HINDI, SANS, SERIF, ring
from motifs import BLACK


def ridge(k, w, h, y, rough, seed, colour, n=40):
    rng = np.random.default_rng(seed)
    x = np.linspace(0, w, n)
    top = y - rough * np.abs(np.interp(x, np.linspace(0, w, 9), rng.uniform(-.2, 1, 9))) - rng.uniform(0, rough * .08, n)
    k.shape([*zip(x, top), (w, h), (0, h)], colour, smooth=False)
    return x, top


@hangs("above", 80, 60, mount=4)
def town(k):
    """Kelbo, as the council sells it."""
    with open(places.PLAN) as f: WORLD = json.load(f)
    plan = WORLD["town"]
    k.box(0, 0, 80, 60, "f4ead0")
    s, ox, oy = .059, 43.5, 29.0                              # metres to centimetres; the middle of the town

    def at(x, z): return ox + (x - 60) * s * 1.0, oy - (z + 20) * s
    for i in range(-14, 15):
        k.line([at(i * 100, -900), at(i * 100, 900)], "d9cba6", .05, False), k.line([at(-1400, i * 100), at(1400, i * 100)], "d9cba6", .05, False)
    river = [at(x, -330 - 40 * sin(x / 130)) for x in range(-900, 900, 40)]
    k.line(river, "9cc7cf", 1.9), k.line(river, "c8e0df", 1.2)
    for x, z, r in ((-30, 80, 62), (-400, 160, 70), (300, -380, 60), (-84, -135, 60), (300, 380, 52)):
        k.shape([at(x + r * 1.2 * cos(a) * (1 + .12 * sin(5 * a)), z + r * sin(a)) for a in np.linspace(0, 6.1, 16)], "b7cc94"), k.seeds([at(x + r * cos(a), z + r * .85 * sin(a)) for a in np.linspace(0, 6.1, 16)], "7fa563", .7, .16)
    for r in plan["roads"]:
        ends = [at(r[e], r["at"]) if r["runs"] == "east-west" else at(r["at"], r[e]) for e in "ab"]
        k.line(ends, "7a4a30", 1.35, False), k.line(ends, "fff6dc", 1.0, False)
    for x0, z0, x1, z1, _ in plan["buildings"]:
        (a, c), (d, e) = at(x0, z1), at(x1, z0)
        k.box(a, c, d - a, e - c, ("c9714c", "d99a6a", "b98a63")[int(x0) % 3], "6d3f2a", .05)
    for name, x, z in (("East Market", 260, 190), ("West Gardens", -340, 215), ("North District", -10, 350), ("South Approach", 200, -300), ("Circuit", -84, -135)):
        k.words(name, *at(x, z), 2.6, "4a2a22", SERIF)
    x, y = at(7, 5)
    k.circle(x, y, 1.2, "c0392b", BLACK, .12), k.shape([(x - .5, y + .1), (x, y - .55), (x + .5, y + .1), (x + .32, y + .1), (x + .32, y + .55), (x - .32, y + .55), (x - .32, y + .1)], "fffaf0", smooth=False)
    k.words("we live here", x + 1.6, y + 2.0, 2.1, "c0392b", SERIF, align=0)
    k.shape([(3, 4), (31, 4), (29.6, 7.5), (31, 11), (3, 11), (4.4, 7.5)], "7a2f33", BLACK, .14, False), k.words("KELBO", 17, 7.2, 6.2, "f7e3b4", SERIF)
    with k.at(71, 50):
        for i in range(16):
            with k.at(turn=22.5 * i):
                r = (6.4, 2.9, 4.3, 2.9)[i % 4]
                k.shape([(0, -r), (.75, 0), (0, 0)], "7a2f33", smooth=False), k.shape([(0, -r), (-.75, 0), (0, 0)], "f7e3b4", "7a2f33", .07, False)
        k.circle(0, 0, .9, "f7e3b4", "7a2f33", .1), k.words("N", 0, -7.6, 2.4, "7a2f33", SERIF)
    for e, t in ((1.2, .35), (1.9, .1)): k.box(e, e, 80 - 2 * e, 60 - 2 * e, None, "7a2f33", t)


@hangs("above", 55, 75)
def peaks(k):
    """Tavren has been there. Nearly."""
    k.fade(0, 0, 55, 46, "f6b15a", "f7d9a0", "f7ecd4"), k.circle(36, 21, 7.2, "fff3d2")
    for y, rough, seed, c in ((38, 19, 3, "b7a7b9"), (46, 17, 8, "8b86a8"), (54, 13, 5, "5f6f95"), (61, 9, 11, "3f5478"), (67, 6, 2, "263a57")):
        x, top = ridge(k, 55, 76, y, rough, seed, c)
        if seed in (3, 8):
            for i in range(1, 39):
                if top[i] < top[i - 1] and top[i] < top[i + 1] and top[i] < y - rough * .35: k.shape([(x[i], top[i]), (x[i] + 2.1, top[i] + 3), (x[i] + .8, top[i] + 2.5), (x[i], top[i] + 3.8), (x[i] - .9, top[i] + 2.4), (x[i] - 2, top[i] + 3)], "fffaf0", smooth=False)
    for i in range(26):
        x = 2.1 * i + .6 * sin(i * 3)
        with k.at(x, 70 - 2.2 * sin(i * 1.7) - 1, 0, .8 + .3 * sin(i * 2.3)):
            for j in range(4): k.shape([(-1.5 + .3 * j, -1.3 * j), (1.5 - .3 * j, -1.3 * j), (0, -2.6 - 1.3 * j)], "14243a", smooth=False)
    k.line([(7, 75), (15, 69), (11, 64), (20, 58), (17, 53), (26, 46)], "f7d48a", .3)
    k.box(0, 69.5, 55, 6, "14243a"), k.words("ABOVE THE CLOUDS", 27.5, 72.1, 4.2, "f7d9a0", width=45), k.words("four days on foot", 27.5, 4.4, 3.0, "7a3f33", SERIF)


@hangs("above", 60, 84)
def race(k):
    """Mirvan holds the record in the second lane."""
    k.fade(0, 0, 60, 48, "180a3a", "5b1a6a", "e0457f", "f7a35a")
    for i in range(60): k.dot(k.dice.uniform(0, 60), k.dice.uniform(0, 26), k.dice.uniform(.06, .17), "fff3e0")
    with k.inside(ring(30, 36, 15, 40)):
        k.fade(15, 21, 30, 30, "fff0a0", "f7a93a", "e8457a")
        for i in range(7): k.box(14, 32 + 2.4 * i, 32, .35 + .22 * i, "6a1a6c")
    for s in (-1, 1):
        for i in range(8):
            x, h = 30 + s * (17 + 3.1 * i), (9, 14, 8, 17, 11, 19, 13, 9)[i]
            k.box(x - 1.5, 48 - h, 3, h, "150a30")
            for j in range(int(h / 1.4)):
                for u in (-.8, 0, .8):
                    if (i * 7 + j * 3 + int(u * 5)) % 3: k.box(x + u - .22, 48.4 - h + 1.4 * j, .44, .6, ("f7c948", "5ee0e0")[(i + j) % 2])
    k.box(0, 48, 60, 36, "150a30")
    for i in range(-16, 17): k.line([(30 + i * 1.2, 48), (30 + i * 9, 84)], "e0457f", .12, False)
    for i in range(13): k.line([(0, 48 + .24 * i * i), (60, 48 + .24 * i * i)], "e0457f", .1 + .012 * i, False)
    k.shape([(28.8, 48), (31.2, 48), (52, 84), (8, 84)], "231446", "5ee0e0", .3, False)
    for i in range(5): k.shape([(30 - .1 - .13 * i, 50 + i * i * 1.5), (30.1 + .13 * i, 50 + i * i * 1.5), (30.3 + .22 * i, 51 + i * i * 1.75 + i), (29.7 - .22 * i, 51 + i * i * 1.75 + i)], "fff0a0", smooth=False)
    with k.at(31.5, 67.5, 0, 1.25):
        k.shape([(-9, 4.5), (9, 4.5), (9.4, .2), (7.4, -1.3), (-7.4, -1.3), (-9.4, .2)], "e7352f", "1a0a20", .25), k.shape([(-6.6, -1.2), (-4.8, -5), (4.8, -5), (6.6, -1.2)], "2a1a4a", "1a0a20", .25, False)
        k.shape([(-5.6, -1.6), (-4.2, -4.4), (-.6, -4.4), (-1.4, -1.6)], "7fd0e0", smooth=False, alpha=.7), k.box(-10, -3.4, 20, .8, "b3202c", "1a0a20", .2)
        for s in (-1, 1):
            k.box(s * 6.3 - 1.9, 4.2, 3.8, 2.6, "0c0616"), k.box(s * 6.2 - 2.1, .6, 4.2, 1.2, "ffd24a", "1a0a20", .15)
            for r, a in ((2.6, .12), (1.7, .2)): k.dot(s * 6.2, 1.2, r, "ff7a4a", a)
        k.box(-2.6, 1.6, 5.2, 1.5, "f7f0e0"), k.words("TVR 07", 0, 2.35, 1.7, "1a0a20")
    for dx, c in ((.35, "e0457f"), (0, "fff0a0")): k.words("TURBO GALI", 30 + dx, 9.5 + dx, 9, c, width=52)
    k.words("NO BRAKES · NO BRIBES", 30, 15.8, 2.7, "5ee0e0"), k.box(0, 79.6, 60, 4.4, "150a30"), k.words("TWO PLAYERS OR ONE GRANDMOTHER", 30, 81.7, 2.1, "5ee0e0")


@hangs("above", 60, 84)
def planet(k):
    """The film that Mirvan has seen eleven times."""
    k.fade(0, 0, 60, 84, "0c1b33", "1c4a5e", "e8a25a")
    for i in range(150): k.dot(k.dice.uniform(0, 60), k.dice.uniform(0, 50) ** 1.0, k.dice.uniform(.05, .2), "fff3e0")
    with k.inside(ring(34, 31, 17, 40)):
        k.box(16, 13, 38, 38, "d9653a")
        for i in range(15): k.shape([(14, 15 + 2.4 * i), (26, 14 + 2.4 * i + sin(i) * 1.5), (40, 16 + 2.4 * i), (56, 14.6 + 2.4 * i), (56, 15.8 + 2.4 * i), (14, 16 + 2.4 * i)], ("f1b13b", "b5432f", "f7d9a0")[i % 3], alpha=.75)
        k.shape(ring(22, 38, 20), "0c1b33", alpha=.35)
    for i, c in enumerate(("f7e3c4", "e8a25a", "8cc4cf")):
        with k.at(34, 31, -17): k.c.save(), k.c.scale(1, .2), k.c.arc(0, 0, 25 + 1.8 * i, -.35, 3.5), k.c.restore(), k.colour(c), k.c.set_line_width(.55), k.c.stroke()
    for y, c, seed in ((66, "7a3a3f", 4), (73, "4a2436", 9), (80, "241428", 6)): ridge(k, 60, 85, y, 7, seed, c)
    with k.at(22, 66):                                        # a small figure with a dog, and a big shadow
        k.shape([(-1.3, 0), (-1.4, -4), (-.9, -6.2), (.9, -6.2), (1.4, -4), (1.3, 0), (.3, 0), (0, -2.6), (-.3, 0)], "fffaf0"), k.circle(0, -7.5, 1.5, "fffaf0"), k.shape(ring(.4, -7.5, .95, 12, .75), "14243a")
        k.box(-1.9, -6, .9, 3.4, "e8a25a")
        k.shape([(3.4, 0), (3.4, -1.8), (5.8, -1.9), (6.5, -3), (7.6, -2.5), (6.7, -1.6), (6.5, 0), (6.1, 0), (5.9, -.9), (3.9, -.9), (3.8, 0)], "fffaf0")
    k.words("LAST CHAI", 30, 6.6, 6.6, "fff3e0", width=50), k.words("ON SATURN", 30, 13.0, 5.2, "f1b13b", width=36), k.words("a film by nobody you know", 30, 81.4, 2.2, "f7d9a0", SERIF)


@hangs("above", 45, 58, mount=3)
def camera(k):
    """How it works inside."""
    k.box(0, 0, 45, 58, "1f4b73")
    for i in range(46): k.line([(i, 0), (i, 58)], "2f6190", .05 + .07 * (i % 5 == 0), False)
    for i in range(59): k.line([(0, i), (45, i)], "2f6190", .05 + .07 * (i % 5 == 0), False)
    w = "eaf4fa"
    k.box(7, 9, 31, 19, None, w, .22), k.box(9, 11, 27, 15, None, w, .1), k.box(17, 5.5, 11, 3.5, None, w, .2), k.box(30.5, 6.6, 4.5, 2.4, None, w, .18)
    for r in (7.6, 6.9, 5.4, 4.0, 2.2): k.circle(22.5, 18.5, r, None, w, .17)
    for i in range(8):
        a = pi * i / 4
        k.line([(22.5 + 5.4 * cos(a), 18.5 + 5.4 * sin(a)), (22.5 + 2.2 * cos(a + 1.2), 18.5 + 2.2 * sin(a + 1.2))], w, .13, False)
    for i, x in enumerate((5, 11.5, 15.5, 20.5, 24.5, 30.5, 36)):                       # the lenses, taken apart
        r = (4.4, 5.2, 4.6, 3.4, 3.4, 4.4, 5.0)[i]
        k.shape([(x, 41 - r), (x + (1.2, 1.6, -.7, .6, -.6, 1.2, .2)[i], 41), (x, 41 + r), (x + 1.5, 41 + r), (x + (2.6, .8, 2.4, .9, 2.1, 2.8, 1.6)[i], 41), (x + 1.5, 41 - r)], None, w, .16), k.hatch([(x, 41 - r), (x, 41 + r), (x + 1.5, 41 + r), (x + 1.5, 41 - r)], w, .5, .04)
        k.line([(x + .7, 41 + r), (x + .7, 48.3)], w, .06, False), k.words("ABCDEFG"[i], x + .7, 49.4, 2, w)
    k.line([(2, 41), (43, 41)], "f7c948", .12, False)
    for s in (-1, 1): k.line([(2, 41 + 3 * s), (12, 41 + 3 * s), (21, 41 + 1.6 * s), (31, 41 + 2.6 * s), (43, 41)], "f7c948", .09, False)
    k.words("THE CAMERA", 22.5, 54, 3.6, w, width=26)
    for x, y, a, b, t in ((7, 31, 38, 31, "132"), (41, 9, 41, 28, "81")):
        k.line([(x, y), (a, b)], w, .08, False), k.words(t, (x + a) / 2 + (1.4 if x == a else 0), (y + b) / 2 - (0 if x == a else .9), 1.7, w)


@hangs("above", 46, 58)
def film(k):
    """Their first one. Forty people came."""
    k.box(0, 0, 46, 58, "f1b13b")
    for i in range(24):
        a = pi * i / 12
        k.shape([(23, 27), (23 + 60 * cos(a), 27 + 60 * sin(a)), (23 + 60 * cos(a + .13), 27 + 60 * sin(a + .13))], "e78f2c", smooth=False)
    k.circle(23, 27, 14.5, "c0392b")
    with k.at(23, 32.5, 0, 1.45):                             # a scooter, seen from its best side
        for x in (-6, 6): k.circle(x, 3.2, 2.7, "1d2a3a"), k.circle(x, 3.2, 1.3, "f7efdf", BLACK, .15)
        k.shape([(-8.6, 2.4), (-8.4, -1), (-5.8, -2.6), (-2.2, -2.2), (-.8, .8), (2.2, 1.4), (3.4, -1.2), (3.9, -6.2), (5.1, -6.4), (5.4, -2), (7.4, .3), (8.6, 1.6), (6.2, 1.2), (4.8, 2.2), (3.6, 3.4), (-2.6, 3.4), (-4, 1.4), (-6.6, .8)], "2f8f8b", BLACK, .2)
        k.shape([(-7.4, -2.6), (-6.8, -3.8), (-1.6, -3.5), (-1.8, -2.4)], "4a2a22", BLACK, .16), k.line([(4.4, -6.2), (2.6, -7.1)], BLACK, .5), k.circle(5.6, -5.2, .9, "fff3d2", BLACK, .15), k.line([(-7.6, -.4), (-4, -.9)], "f7efdf", .3)
    k.words("गली नंबर सात", 23, 7.4, 8.6, "7a1f2a", HINDI, width=39), k.words("LANE NUMBER SEVEN", 23, 49.4, 4.4, "7a1f2a", width=38), k.words("a scooter, a street, a secret", 23, 53.8, 2.4, "4a2a22", SERIF)


@hangs("above", 46, 58)
def abstract(k):
    k.box(0, 0, 46, 58, "f4e8d2")
    for x, y, r, c in ((15, 17, 10.5, "e2733c"), (33, 40, 12, "2e8f8b"), (31, 14, 5.5, "24384f"), (12, 45, 6.5, "e7b23c")): k.circle(x, y, r, c)
    with k.inside(ring(33, 40, 12)): k.hatch(ring(33, 40, 12), "f4e8d2", 1.0, .16, 90)
    for i in range(9): k.c.new_path(), k.c.arc(15, 30, 3 + 1.25 * i, 0, pi), k.colour(("24384f", "c0392b")[i % 2]), k.c.set_line_width(.42), k.c.stroke()
    k.shape([(23, 3), (27, 22), (24, 54), (21, 33)], "24384f"), k.line([(4, 54), (20, 28), (42, 24)], "24384f", .22), k.seeds([(30, 20), (43, 20), (43, 27), (30, 27)], "c0392b", 1.25, .26, False)


@hangs("above", 110, 74, fine=.72)
def yoga(k):
    """Twelve times each, before breakfast."""
    k.box(0, 0, 110, 74, "f7ead0"), k.circle(55, 40, 27, "f6c25a"), k.circle(55, 40, 22, "f3a93a")
    for i in range(40): k.line([(55 + 28.5 * cos(pi * i / 20), 40 + 28.5 * sin(pi * i / 20)), (55 + (33, 31)[i % 2] * cos(pi * i / 20), 40 + (33, 31)[i % 2] * sin(pi * i / 20))], "e78f2c", .4)
    poses = dict(                                             # feet, knee, hip, shoulder, head, elbow, hand, other knee and foot
        PRAY=((0, 0), (0, -4), (0, -8), (0, -13), (0, -15.6), (1.6, -10.4), (.6, -12.2)), REACH=((0, 0), (0, -4), (-.4, -8), (-1.6, -12.8), (-3.4, -14.7), (-3.4, -16), (-5.6, -18.4)),
        FOLD=((0, 0), (0, -4), (-.6, -8), (2.2, -4.4), (2.3, -1.9), (2.5, -2.6), (2.2, -.2)), LUNGE=((-6.6, 0), (-3.4, -.6), (0, -3.4), (2.6, -7.4), (3.6, -9.8), (3.3, -3.8), (3.0, -.2), (3.9, -4.2), (4.2, 0)),
        PLANK=((-7, 0), (-3.6, -1.4), (-.2, -2.9), (4.4, -5.0), (6.7, -5.8), (4.6, -2.6), (4.8, 0)), COBRA=((-7, 0), (-3.8, -.1), (-.8, -.6), (2.4, -4.6), (3.2, -7.2), (3.8, -2.4), (3.4, 0)),
        DOG=((-4.6, 0), (-2.6, -3.7), (-.6, -7.4), (2.6, -3.9), (2.5, -1.6), (4.1, -2.0), (5.6, 0)), TREE=((0, 0), (0, -4), (0, -8), (0, -13), (0, -15.6), (1.7, -15.8), (0, -18.8), (3.4, -5.8), (.4, -4.4)))
    for i, (name, p) in enumerate(poses.items()):
        x, y = 16 + 26 * (i % 4), 33 + 31 * (i // 4)
        with k.at(x, y):
            k.shape([(-8, .5), (8, .5), (8, 1.3), (-8, 1.3)], ("2e8f8b", "c0392b")[i % 2], smooth=False)
            if len(p) > 7: k.line([p[2], p[7], p[8]], "7a3a2c", 1.5, False)
            k.line(p[0:3], "8f4a36", 1.7, False), k.line(p[2:4], "2e8f8b", 2.5, False), k.line([p[3], p[5], p[6]], "8f4a36", 1.15, False), k.line([p[3], p[4]], "8f4a36", 1.0, False)
            k.circle(*p[4], 1.35, "8f4a36"), k.dot(p[4][0] - .9, p[4][1] - .9, .75, "2a1d1a"), k.words(name, 0, 3.1, 2.3, "7a3a2c")
    k.words("GOOD MORNING, SUN", 55, 6.4, 5.0, "7a3a2c", width=58)


@hangs("above", 90, 62, mount=3)
def chai(k):
    """How it is done in this house."""
    k.box(0, 0, 90, 62, "f7ecd4"), k.words("चाय", 17, 11, 14, "b5432f", HINDI), k.words("for four, or for Chacha", 17, 21.5, 2.7, "4a2a22", SERIF)
    with k.at(66, 27, 0, 1.55):                               # the pot, boiling over a little
        k.shape([(-8, -6), (-7.4, 3), (-5, 5.4), (5, 5.4), (7.4, 3), (8, -6)], "8f9aa6", BLACK, .2), k.hatch([(-7.4, -5), (-7, 3), (-5, 5.2), (-3.4, 5.2), (-4.4, -5)], "f7efdf", .4, .1, 90, False)
        k.shape(ring(0, -6, 8, 20, 1.6), "c98a4a", BLACK, .18), k.line([(8, -4.6), (15, -6)], "4a2a22", 1.1), k.seeds(ring(0, -6, 7, 20, 1.2), "f1d7b0", .9, .22)
        for i in range(5): k.line([(-5 + 2.5 * i, -8), (-4 + 2.5 * i, -10), (-5.4 + 2.5 * i, -12.5), (-4.2 + 2.5 * i, -15)], "b9a892", .28)
        for i in range(7): k.shape([(-5.2 + 1.6 * i, 8.4), (-5.8 + 1.6 * i, 7), (-4.8 + 1.6 * i, 5.6), (-3.9 + 1.6 * i, 7), (-4.4 + 1.6 * i, 8.4)], ("2f7fb0", "f1a23a")[i % 2])
    things = ("ginger", "cardamom", "pepper", "tea", "milk", "sugar")
    for i, t in enumerate(things):
        x, y = 10 + 15.2 * i, 50
        with k.at(x, y - 4):
            if t == "ginger": k.shape([(-4, 1), (-3, -1.4), (-.6, -1), (0, -3), (1.6, -2.8), (1.5, -.8), (4, -.8), (4, 1), (1.2, 1.5), (.4, 3), (-1, 2.6), (-1, 1.4)], "d9a86a", BLACK, .12), k.hatch([(-4, 1), (0, -3), (4, 1), (0, 3)], "9a6a3a", .8, .08, 80)
            elif t == "cardamom":
                for u, v, a in ((-2, 0, 20), (1.6, -1, -30), (.4, 2, 70)):
                    with k.at(u, v, a): k.shape(ring(0, 0, 1.3, 12, 2.2), "8fb36a", BLACK, .1), k.line([(0, -2), (0, 2)], "4f7a3a", .08), k.line([(-.6, -1.6), (-.6, 1.6)], "4f7a3a", .06)
            elif t == "pepper":
                for u in range(11): k.circle(2.8 * cos(u * 2.4) * (u / 11) ** .5, 2.4 * sin(u * 2.4) * (u / 11) ** .5, .62, "4a3a33", BLACK, .08)
            elif t == "tea":
                for a in (-45, 0, 45):
                    with k.at(0, 2.8, a): m.leaf(k, 5.4, 2.1, "5f8f49")
            elif t == "milk": k.shape([(-2, 3), (-2.2, -.8), (-1.2, -2.4), (-1.2, -3.8), (1.2, -3.8), (1.2, -2.4), (2.2, -.8), (2, 3)], "ffffff", BLACK, .13), k.box(-1.4, -4.5, 2.8, .9, "2f7fb0", BLACK, .1)
            else:
                for u, v in ((-1.4, 1.2), (1.2, 1.4), (0, -.9)): k.box(u - 1.1, v - 1.1, 2.2, 2.2, "fffdf6", BLACK, .12)
        k.words(t, x, y + 2.2, 2.7, "4a2a22", SERIF)
    k.line([(4, 41.4), (86, 41.4)], "b5432f", .18, False)
    for i, t in enumerate(("Pound. Boil. Wait.", "Boil again.", "Never ask for a bag.")): k.words(t, 6, 27 + 4.4 * i, 3.2, "7a3a2c", SERIF, align=0)


def plant(k, name, second):
    k.words(name, 22.5, 52.2, 3.4, "3a3a2c", SERIF), k.words(second, 22.5, 55.4, 2.0, "7a7a5c", SERIF)


@hangs("above", 45, 58, mount=4)
def mango(k):
    k.box(0, 0, 45, 58, "f6f0de"), k.line([(22, 2), (24, 12), (21, 22)], "7a5a3a", .7)
    for x, y, t, n in ((22, 4, -105, 15), (23.6, 9, 100, 16), (23.6, 12, -118, 17), (22.4, 17, 118, 15), (22, 5, 64, 13), (21.6, 20, -150, 12)):
        with k.at(x, y, t):
            m.leaf(k, n, 4.6, "5f8f49", "2f4a2a", .12)
            for i in range(1, 9):
                for s in (-1, 1): k.line([(0, -n * i / 10), (s * 1.6 * sin(pi * i / 9), -n * i / 10 - 1.3)], "3c6e37", .06)
    for x, y, r, c in ((16.5, 34, 6.2, "f1a93a"), (29, 36.5, 6.8, "e8893a")):
        k.line([(21.5, 21), (x + 1, y - r * 1.1)], "7a5a3a", .35)
        p = [(x - .2, y - r * 1.25), (x + r * .9, y - r * .55), (x + r * .85, y + r * .6), (x - r * .1, y + r * 1.25), (x - r * .95, y + r * .5), (x - r * .8, y - r * .6)]
        k.shape(p, c, "7a4a1a", .12)
        with k.inside(p):
            for i in range(6): k.dot(x + r * .5, y - r * .5, r * (.95 - .13 * i), "d9482b", .09)
            k.seeds(p, "b5652a", .62, .045)
            k.shape(ring(x - r * .4, y - r * .45, r * .16, 12, r * .4), "fbe3a8", alpha=.7)
    plant(k, "The mango", "forty-one on our tree this year")


@hangs("above", 100, 70, fine=.88)
def quilt(k):
    """Dorwenna's grandmother sewed it from the saris of four sisters."""
    cloths = ("b5432f", "2e8f8b", "e7b23c", "7a2f4a", "e2938a", "24506a", "f3e3c4", "d9722f")
    k.box(0, 0, 100, 70, "7a2f33")
    for j in range(6):
        for i in range(9):
            a, b, c = (cloths[(i * 3 + j * 5 + q * 2 + i * j % 3) % 8] for q in range(3))
            with k.at(10 + 10 * i, 10 + 10 * j):
                k.box(-5, -5, 10, 10, a, "f3e3c4", .08)
                kind = (i + 2 * j) % 4
                if kind == 0:
                    for t in range(4):
                        with k.at(turn=90 * t): k.shape([(0, 0), (-5, -5), (0, -5)], b, smooth=False), k.shape([(0, 0), (0, -5), (5, -5)], c, smooth=False)
                elif kind == 1: m.flower(k, 4.2, 8, b, c, "f3e3c4", .07, second=cloths[(i + j) % 8])
                elif kind == 2: k.shape([(0, -5), (5, 0), (0, 5), (-5, 0)], b, smooth=False), k.shape([(0, -2.6), (2.6, 0), (0, 2.6), (-2.6, 0)], c, smooth=False), k.seeds([(0, -5), (5, 0), (0, 5), (-5, 0)], "f7efdf", .9, .12, False)
                else:
                    for t in range(5): k.box(-5, -5 + 2 * t, 10, 1, b if t % 2 else c)
                    k.seeds([(-5, -5), (5, -5), (5, 5), (-5, 5)], cloths[(i + 2) % 8], 1.6, .26, False)
    k.c.set_dash((.34, .3))
    for y in np.arange(5.6, 65, .95): k.line([(5 + .2 * (y % 2), y), (95, y)], "fff7e6", .09, False)
    k.c.set_dash(())
    k.border(5, lambda i: (k.shape([(-2, 2), (0, -2), (2, 2)], "e7b23c", smooth=False), k.dot(0, .7, .5, "7a2f33")), 4, None, "e7b23c", thick=.3)


@hangs("above", 24, 32, fine=1.5)
def plaque(k):
    """What the first hundred thousand bring."""
    k.fade(0, 0, 24, 32, "23262d", "14161b"), k.box(1, 1, 22, 30, None, "aeb6bd", .12)
    k.shape([(4.4, 5.5), (4.9, 4.4), (6, 4), (18, 4), (19.1, 4.4), (19.6, 5.5), (19.6, 14.5), (19.1, 15.6), (18, 16), (6, 16), (4.9, 15.6), (4.4, 14.5)], "c9d0d5", "eef2f4", .22, False)
    with k.inside([(4.4, 4), (19.6, 4), (19.6, 16), (4.4, 16)], False):
        for i in range(46): k.line([(i * .6, 3), (i * .6 - 7, 17)], ("f7fafb", "8f989f")[i % 2], .16, False, .35 + .3 * sin(i * .5) ** 2)
    k.shape([(9.7, 6.6), (15.4, 10), (9.7, 13.4)], "23262d", "f7fafb", .14, False)
    for y, t, s, c in ((19.4, "VIZEV", 3.4, "e7edf0"), (22.6, "presented to", 1.35, "9aa3aa"), (24.9, "TAVREN", 2.7, "f1d27a"), (27.7, "for passing 100,000 friends", 1.3, "9aa3aa")): k.words(t, 12, y, s, c, SERIF if s < 2 else SANS)


# --- for the lower floors ---
@hangs("below", 75, 58, mount=4)
def hills(k):
    """Cut in wood, printed in six colours."""
    k.fade(0, 0, 75, 40, "f7b25a", "f9dba6"), k.circle(51, 17, 7, "d9482b")
    for i in range(15): k.line([(3 + 5 * i, 8 + 3 * sin(i)), (9 + 5 * i, 8 + 3 * sin(i))], "fdf0d4", .35)
    for j in range(11):
        u = np.linspace(0, 75, 50)
        top = 24 + 3.4 * j - (8 - .5 * j) * np.sin(u / (17 - j * .5) + 1.1 * j) * (.55 + .45 * np.sin(u / 31 + j))
        k.shape([*zip(u, top), (75, 58), (0, 58)], ("4a7a5a", "7fa85a", "b9c46a", "3f6a5f", "94b55e")[j % 5], "24403a", .1)
        for i in range(2, 49, 2): k.line([(u[i], top[i] + .7), (u[i] - .5, top[i] + 2.3)], "24403a" if j % 2 else "f3e6b4", .1)
    with k.at(23, 40, 0, .8): k.box(-4, -4, 8, 5, "f7ecd4", BLACK, .14), k.shape([(-5, -4), (0, -8.4), (5, -4)], "c0392b", BLACK, .14, False), k.box(-1, -2, 2, 3, "24506a"), k.line([(3, -6), (3, -9)], BLACK, .6, False)
    for x, y in ((31, 41), (16, 42), (58, 47), (63, 45)):
        with k.at(x, y): k.line([(0, 0), (0, -2)], "4a2a22", .35), k.shape(ring(0, -3.6, 1.7, 14, 2.4), "24503f", BLACK, .1), k.seeds(ring(0, -3.6, 1.5, 14, 2.2), "94b55e", .6, .1)


@hangs("below", 100, 70, fine=.88)
def sea(k):
    """The ferries before sunrise."""
    k.fade(0, 0, 100, 34, "e2738a", "f3a86a", "f9d79a"), k.fade(0, 34, 100, 36, "5f9aa8", "2f6f86", "1d4a63")
    k.circle(63, 31, 8, "fff0c4")
    for i, (x, h) in enumerate(zip(range(0, 104, 6), (9, 13, 8, 15, 11, 7, 16, 10, 12, 8, 14, 9, 7, 5, 6, 4, 5, 3))):
        k.box(x, 34 - h * .8, 6.2, h * .8, ("8a5a7a", "7a4f73", "95658a")[i % 3])
        if i % 3 == 0: k.shape([(x + .8, 34 - h * .8), (x + 1, 32 - h * .8), (x + 3, 29 - h * .8), (x + 5, 32 - h * .8), (x + 5.2, 34 - h * .8)], "7a4f73"), k.line([(x + 3, 29 - h * .8), (x + 3, 27 - h * .8)], "7a4f73", .25)
        for u in range(3):
            if (i * 5 + u) % 4: k.dot(x + 1.3 + 1.7 * u, 32 - h * .35, .33, "f9d37a")
    for j in range(30):
        u = np.linspace(0, 100, 60)
        k.line(np.c_[u, 35.5 + 1.16 * j + (.15 + .022 * j) * np.sin(u * (.9 - .014 * j) + 2.2 * j)], ("8fc0c4", "17405a", "f3b58a")[j % 3], .1 + .006 * j, alpha=.75)
    for i in range(13): k.line([(63 - 7 + .3 * i + sin(i), 36 + 2.4 * i), (63 + 7 - .3 * i + sin(i), 36 + 2.4 * i)], "fff0c4", .34, alpha=.85)
    for x, y, s, c in ((24, 47, 1.0, "c0392b"), (79, 43, .66, "2f5f63"), (47, 60, 1.45, "24384f")):
        with k.at(x, y, 0, s):
            k.shape([(-11, -2), (-6, 0), (6, 0), (12, -3), (9, 2.2), (-8, 2.2)], c, BLACK, .14), k.line([(-9.4, -.4), (9.8, -.6)], "f7d48a", .4)
            k.shape([(-5, -.4), (-5, -4), (-3, -5.4), (2, -5.4), (4, -4), (4, -.4)], "e9b25a", BLACK, .13), k.hatch([(-5, -.4), (-5, -4), (4, -4), (4, -.4)], "8a4a2c", .8, .1, 90, False)
            k.shape([(6.2, -.6), (6.0, -3.4), (7.2, -4.2), (7.8, -.8)], "f7efdf", BLACK, .1), k.circle(6.8, -5, .8, "5a3523"), k.line([(7.2, -3.2), (10, -8), (2.4, 7)], "5a3523", .28, False)
    for x, y in ((12, 13), (16, 11), (20, 13.6), (38, 9), (42, 10.6)): k.line([(x - 1.5, y - .7), (x - .7, y - 1), (x, y), (x + .7, y - 1), (x + 1.5, y - .7)], "5b2f4a", .22)


@hangs("below", 60, 75)
def train(k):
    """Mummy came to Kelbo on it."""
    k.fade(0, 0, 60, 40, "8cc4cf", "f3ecd4")
    for y, rough, seed, c in ((30, 14, 7, "a9b9c9"), (38, 13, 3, "7f9ab0"), (47, 10, 12, "5f8f7a")): ridge(k, 60, 76, y, rough, seed, c)
    k.shape([(0, 45), (60, 52), (60, 75), (0, 75)], "7fa563", smooth=False)
    for i in range(7): k.shape([(3 + 9 * i, 51.6 + i), (3.4 + 9 * i, 47.5 + i), (7.5 + 9 * i, 44.6 + i), (11.6 + 9 * i, 48.5 + i), (12 + 9 * i, 52.6 + i), (12 + 9 * i, 62 + i), (10.6 + 9 * i, 62 + i), (10.4 + 9 * i, 53 + i), (7.5 + 9 * i, 49.5 + i), (4.6 + 9 * i, 52 + i), (4.4 + 9 * i, 61 + i), (3 + 9 * i, 61 + i)], "d9b48a", "6d3f2a", .12)
    with k.at(0, 46.4, 6.4):
        k.box(-2, .2, 66, 1.2, "6d3f2a")
        for i, c in enumerate(("24506a", "c0392b", "c0392b", "c0392b")):
            x = 44 - 14.6 * i
            k.box(x, -6, 13.6, 5.6, c, BLACK, .13), k.box(x - .3, -6.8, 14.2, 1, "f3e6cf", BLACK, .1)
            for j in range(5): k.box(x + 1.1 + 2.5 * j, -5, 1.5, 2, "f9e3a8", BLACK, .08), k.circle(x + 1.6 + 2.6 * j, 0, .75, "23262d", "8f989f", .14)
            k.line([(x, -2.2), (x + 13.6, -2.2)], "f1c95a", .3, False)
        k.box(53, -9.4, 1.8, 3, "23262d")
        for i in range(9): k.circle(53 - 4.4 * i, -11.4 - .5 * i - sin(i), 1.1 + .34 * i, "fdf7ea")
    for i in range(60):
        x, y = k.dice.uniform(0, 60), k.dice.uniform(61, 66)
        with k.at(x, y, 0, .55): k.line([(0, 0), (0, -2)], "3c6e37", .2), k.dot(0, -2.2, .7, ("e2738a", "f7efdf", "f1c95a")[i % 3])
    k.box(0, 65.5, 60, 9.5, "7a2f33"), k.words("KELBO BY RAIL", 30, 69, 5.2, "f7e3b4", width=48), k.words("eleven hours, one window seat", 30, 73, 2.2, "f1b98a", SERIF)


@hangs("below", 100, 70, mount=4, fine=.88)
def valley(k):
    """From the time when the town was four houses and a well."""
    k.box(0, 0, 100, 70, "ead6aa")
    for i in range(500): k.dot(k.dice.uniform(0, 100), k.dice.uniform(0, 70), k.dice.uniform(.05, .5), "c9a874", .14)
    ink = "5a3a24"
    for x, y, n in ((22, 22, 8), (75, 20, 9), (84, 50, 6), (14, 54, 6)):
        for q in range(n):
            r = 2.0 + 1.7 * q
            k.shape([(x + r * 1.35 * cos(a) * (1 + .13 * sin(3 * a + x)), y + r * (1 + .13 * cos(2 * a + y)) * sin(a)) for a in np.linspace(0, 2 * pi, 26)[:-1]], None, "a97f4f", .07 + .08 * (q % 4 == 0))
        for i in range(7): k.shape([(x - 7 + 2.3 * i, y + 1.5 * sin(i * 2)), (x - 5.8 + 2.3 * i, y - 3 + 1.5 * sin(i * 2)), (x - 4.6 + 2.3 * i, y + 1.5 * sin(i * 2))], "ead6aa", ink, .12, False), k.hatch([(x - 5.8 + 2.3 * i, y - 3 + 1.5 * sin(i * 2)), (x - 4.6 + 2.3 * i, y + 1.5 * sin(i * 2)), (x - 5.8 + 2.3 * i, y + 1.5 * sin(i * 2))], ink, .35, .05, 70, False)
    for d in (-.6, 0, .6): k.line([(0, 40 + d), (14, 38 + d), (28, 44 + d), (42, 39 + d), (56, 43 + d), (70, 36 + d), (86, 38 + d), (100, 33 + d)], "5f7f86", .13)
    k.line([(36, 0), (39, 20), (46, 37), (49, 52), (56, 70)], ink, .16)
    for x, y in ((44, 33), (50, 32), (48, 47), (53, 49)): k.box(x, y, 2.2, 1.8, "d9b48a", ink, .12), k.shape([(x - .3, y), (x + 1.1, y - 1.4), (x + 2.5, y)], "b5432f", ink, .12, False)
    for _ in range(90):
        x, y = k.dice.uniform(30, 68), k.dice.uniform(52, 65)
        k.line([(x, y), (x, y - .9)], ink, .1), k.circle(x, y - 1.4, .6, "a9b07a", ink, .08)
    for t, x, y, s, a in (("Kelbo", 56, 36.2, 4.2, 0), ("Velo river", 20, 36.2, 2.4, -4), ("Tiger hill", 22, 10.6, 2.3, 0), ("Monsoon ridge", 75, 7.6, 2.3, 0), ("Mango forest", 49, 61, 2.6, 0)): k.words(t, x, y, s, ink, SERIF, a)
    with k.at(88, 60, 12):
        for i in range(8):
            with k.at(turn=45 * i): k.shape([(0, -(5.4, 3)[i % 2]), (.6, 0), (-.6, 0)], ("b5432f", "ead6aa")[i % 2], ink, .09, False)
    for e, t in ((1.4, .4), (2.2, .12)): k.box(e, e, 100 - 2 * e, 70 - 2 * e, None, ink, t)


@hangs("mirrors", 84, 40)
def name_plate(k):
    """Painted on tin, beside the gate."""
    k.box(0, 0, 84, 40, "7a2e22"), k.box(1.6, 1.6, 80.8, 36.8, "f6e3b4"), k.box(2.8, 2.8, 78.4, 34.4, None, "b5432f", .5)
    for s in (-1, 1):
        with k.at(42 + s * 33.5, 20, 0, .95): m.lotus(k, 4.6, leaves="4f8f49")
    k.words("Kelbo", 42, 14.6, 21, "7a2e22", SERIF), k.words("केल्बो परिवार", 42, 29.6, 11, "24564f", HINDI)


@hangs("below", 60, 72)
def letters(k):
    """Every child of the house has learned them from this sheet."""
    k.box(0, 0, 60, 72, "f7ecd0"), k.box(1.4, 1.4, 57.2, 69.2, None, "2f7f6a", .5), k.words("अ आ इ ई", 30, 7.4, 8.6, "c0392b", HINDI)
    rows = (("अ", "mango"), ("क", "lotus"), ("म", "fish"), ("ह", "elephant"), ("मो", "peacock"), ("ग", "cow"), ("प", "bird"), ("फ", "flower"), ("व", "tree"))
    for i, (letter, thing) in enumerate(rows):
        x, y = 11.5 + 18.5 * (i % 3), 22.5 + 18.6 * (i // 3)
        k.box(x - 8.4, y - 8.4, 16.8, 17, ("fdf6e2", "f9dfc4", "dcebdc")[i % 3], "2f7f6a", .14), k.words(letter, x - 4.3, y - 3.6, 7.0, "24384f", HINDI)
        with k.at(x + 1.8, y + 3.4):
            if thing == "mango": k.shape([(0, -3.6), (2.8, -1.8), (2.6, 1.8), (-.2, 3.6), (-2.8, 1.4), (-2.4, -1.8)], "f1a93a", BLACK, .14)
            elif thing == "lotus": m.lotus(k, 4.4, leaves="5f9f49")
            elif thing == "fish":
                with k.at(size=.85): m.fish(k, "d9652b", ("f1b13b", "c0392b"), "3f8f62")
            elif thing == "elephant":
                with k.at(-.6, -.2, 0, .62): m.elephant(k)
            elif thing == "peacock":
                with k.at(1.6, .6, 0, .56): m.peacock(k, False)
            elif thing == "cow":
                with k.at(size=.85): m.cow(k)
            elif thing == "bird":
                with k.at(.4, 0, 0, 1.8): m.bird(k, "2f7fa8", "f1b13b")
            elif thing == "flower": m.flower(k, 3.9, 8, "e2748a", "e7a52c", second="f7d9d0")
            else:
                with k.at(0, 4.4): m.branch(k, 3.7, 4, ("5f9f49", "e7a52c"))


@hangs("below", 120, 80, fine=.72)
def jeep(k):
    """The Trekker, as it left the works."""
    k.box(0, 0, 120, 80, "23486a"), k.hatch([(0, 0), (120, 0), (120, 80), (0, 80)], "2c577d", 2, .08, 0, False), k.hatch([(0, 0), (120, 0), (120, 80), (0, 80)], "2c577d", 2, .08, 90, False)
    w = "eaf4fa"
    with k.at(37, 34, 0, 1.75):                               # from the side
        k.shape([(-18, 2), (-18, -6), (-6, -6.6), (-4, -7), (-3, -14), (12, -14), (13.4, -6.6), (17.6, -6), (17.6, 2), (13.8, 2), (13, -1.6), (10, -3.4), (7, -1.6), (6.2, 2), (-6.4, 2), (-7.2, -1.6), (-10.2, -3.4), (-13.2, -1.6), (-14, 2)], None, w, .2, False)
        k.shape([(-2.2, -7), (-1.6, -12.8), (4, -12.8), (4, -7)], None, w, .12, False), k.shape([(5, -7), (5, -12.8), (11, -12.8), (12.2, -7)], None, w, .12, False)
        for x in (-10.2, 10): k.circle(x, 2, 3.7, None, w, .2), k.circle(x, 2, 2.1, None, w, .12), [k.line([(x, 2), (x + 2 * cos(pi * i / 3), 2 + 2 * sin(pi * i / 3))], w, .1) for i in range(6)], k.seeds(ring(x, 2, 3.5), w, .7, .05)
        for x in (-2.4, 4.5, 12.4): k.line([(x, -6.6), (x, 1.6)], w, .09, False)
        k.circle(20, -5, 3.4, None, w, .15), k.circle(-17.4, -4, 1, None, w, .15), k.line([(-18, -2), (17.6, -2)], w, .07, False)
    with k.at(93, 35, 0, 1.7):                                # from ahead
        k.shape([(-9, 3), (-9.4, -6), (-8, -7), (-7, -14), (7, -14), (8, -7), (9.4, -6), (9, 3)], None, w, .2, False), k.box(-6.4, -12.8, 12.8, 5.6, None, w, .13), k.box(-5.2, -5, 10.4, 5, None, w, .13)
        for i in range(7): k.line([(-4.2 + 1.4 * i, -4.6), (-4.2 + 1.4 * i, -.4)], w, .25, False)
        for s in (-1, 1): k.circle(s * 7.2, -3, 1.5, None, w, .17), k.box(s * 7.6 - 1.5, 3, 3, 3.4, None, w, .17), k.circle(s * 10.6, -8, 1, None, w, .12)
        k.box(-9.8, .8, 19.6, 1.7, None, w, .14)
    with k.at(40, 62, 0, 1.0):                                # its engine
        k.box(-10, -6, 20, 9, None, w, .18)
        for i in range(4): k.box(-8.6 + 4.6 * i, -11, 3.4, 5, None, w, .14), k.line([(-6.9 + 4.6 * i, -11), (-6.9 + 4.6 * i, -14), (10, -14)], w, .1, False), k.circle(-6.9 + 4.6 * i, -1.5, 1.6, None, w, .12)
        k.circle(-13, -1, 3.4, None, w, .15), k.circle(-13, -1, 1, None, w, .12), k.circle(-13, 6, 1.6, None, w, .12)
    for x0, x1, y, t in ((5, 69, 48, "3.95 m"), (76, 110, 51, "1.80 m")): k.line([(x0, y), (x1, y)], w, .1, False), k.words(t, (x0 + x1) / 2, y - 1.6, 2.5, w), [k.line([(x, y - 1), (x, y + 1)], w, .1, False) for x in (x0, x1)]
    k.words("TREKKER", 91, 62, 8, "f7c948", width=38), k.words("parts, and where Chacha keeps them", 91, 69, 2.7, w, SERIF), k.box(2, 2, 116, 76, None, w, .2)


def cinema(k, w, h, colours, title, second, words):
    """A hand-painted board before the picture house."""
    k.box(0, 0, w, h, colours[0])
    for i in range(30):
        a = 2 * pi * i / 30
        k.shape([(w / 2, h * .45), (w / 2 + 99 * cos(a), h * .45 + 99 * sin(a)), (w / 2 + 99 * cos(a + .1), h * .45 + 99 * sin(a + .1))], colours[1], smooth=False, alpha=.65)
    k.shape([(0, h * .76), (w, h * .71), (w, h), (0, h)], colours[2], smooth=False)
    for dx, c in ((.6, "1a0d14"), (0, "f9d64a")): k.words(title, w / 2 + dx, h * .83 + dx, 15, c, HINDI, -4, width=w * .88)
    k.words(second, w / 2, h * .925, 4.2, "f7efdf", width=w * .72), k.words(words, w / 2, h * .965, 2.3, "f1b98a", SERIF)


def face(k, skin, shade, hair, man=True):
    """As the painters do it: half in coloured light. Twenty high."""
    if not man: k.shape([(-7.6, 12), (-8.8, 0), (-6.6, -9.4), (0, -12), (6.6, -9.4), (8.8, 0), (7.6, 12), (0, 14)], hair)
    k.shape([(-3, 5), (3, 5), (3.4, 13), (-3.4, 13)], shade, smooth=False)
    head = [(-5.7, -4), (-5.6, 1.4), (-4.2, 5.6), (-1.6, 8.4), (0, 8.8), (1.6, 8.4), (4.2, 5.6), (5.6, 1.4), (5.7, -4), (3.6, -8.6), (0, -9.8), (-3.6, -8.6)]
    k.shape(head, skin)
    with k.inside(head): k.shape([(-7, -11), (-1.2, -10), (-1.6, -2), (-.4, 1), (-1.8, 3), (-.8, 9.4), (-7, 10)], shade), k.hatch([(-7, -11), (-2.4, -10), (-2.6, 9.4), (-7, 10)], hair, .55, .1, 35)
    for s in (-1, 1):
        k.line([(s * 1.3, -3.1), (s * 2.9, -3.9), (s * 4.5, -3.1)], hair, .75 if man else .42)
        k.shape([(s * 1.3, -1.4), (s * 2.8, -2.3), (s * 4.3, -1.3), (s * 2.8, -.7)], "fffaf0"), k.dot(s * 2.8, -1.5, .66, "2a1710"), k.dot(s * 2.8 + .25, -1.75, .18, "ffffff"), k.line([(s * 1.2, -1.5), (s * 2.8, -2.4), (s * 4.5, -1.4)], hair, .26)
    k.line([(.2, -1.4), (.9, 1.9), (-.5, 2.3)], hair, .24)
    k.shape([(-2.1, 4.9), (-.7, 4.2), (0, 4.5), (.7, 4.2), (2.1, 4.9), (0, 6.2)], "b03a3a"), k.line([(-2.1, 4.9), (0, 5.1), (2.1, 4.9)], "5a1a20", .15)
    if man:
        k.shape([(-2.9, 3.9), (0, 2.7), (2.9, 3.9), (0, 3.9)], hair)
        k.shape([(-6.1, -1), (-6.6, -6.4), (-4, -11.4), (1.6, -12.8), (6.4, -9.6), (6.2, -1), (5.5, -4.8), (3, -7.6), (-1.6, -6.6), (-4.8, -6.8)], hair)
    else:
        k.shape([(-6, -.6), (-6.8, -6.6), (-3.6, -11.2), (0, -12), (3.6, -11.2), (6.8, -6.6), (6, -.6), (4.6, -6), (0, -9.8), (-4.6, -6)], hair)
        k.dot(0, -4.6, .5, "c0202c"), k.line([(0, -9.8), (0, -6.8)], "f1c94a", .2), k.dot(0, -6.4, .45, "f1c94a")
        for s in (-1, 1): k.circle(s * 6, 3.6, .9, None, "f1c94a", .3), k.dot(s * 6, 5.2, .5, "c0202c")


@hangs("below", 66, 92)
def scooter(k):
    """Dada took Dadi to see it. She knows every song."""
    cinema(k, 66, 92, ("e2573a", "f39a3f", "4a1633"), "प्यार का स्कूटर", "THE SCOOTER OF LOVE", "with nine songs and one petrol tank")
    with k.at(45, 32, 7, 1.95): face(k, "e0a06a", "b5566a", "2a0f1c", False)
    with k.at(21, 38, -6, 1.85): face(k, "d08a56", "7a3a5f", "1c0d18")
    with k.at(33, 62, 0, 1.1):
        for x in (-6, 6): k.circle(x, 3.2, 2.7, "1d1420"), k.circle(x, 3.2, 1.2, "f7efdf")
        k.shape([(-8.6, 2.4), (-8.4, -1), (-5.8, -2.6), (-2.2, -2.2), (-.8, .8), (2.2, 1.4), (3.4, -1.2), (3.9, -6.2), (5.1, -6.4), (5.4, -2), (7.4, .3), (8.6, 1.6), (4.8, 2.2), (3.6, 3.4), (-2.6, 3.4), (-4, 1.4)], "2e9f9b", "1d1420", .25), k.shape([(-7.4, -2.6), (-6.8, -3.8), (-1.6, -3.5), (-1.8, -2.4)], "1d1420")


@hangs("below", 66, 92)
def tiger(k):
    """Chacha was afraid. He was thirty."""
    cinema(k, 66, 92, ("14304a", "1f5a70", "5a1420"), "रात का राजा", "KING OF THE NIGHT", "do not bring small children, or Chacha")
    k.circle(47, 17, 9.5, "f7e9b4")
    with k.at(33, 40, 0, 2.15):
        head = [(-9, -5), (-8.6, -9), (-6, -9.6), (-3, -8.6), (0, -9), (3, -8.6), (6, -9.6), (8.6, -9), (9, -5), (9.6, 1), (7, 6), (3, 9.4), (0, 10), (-3, 9.4), (-7, 6), (-9.6, 1)]
        k.shape(head, "e8862a", "1a0d14", .3)
        for s in (-1, 1):
            k.shape([(s * 9, -.5), (s * 10, 3), (s * 6.6, 7), (s * 3, 9), (s * 2.6, 5)], "fdf0d4"), k.shape([(s * 5.6, -9), (s * 8, -8.4), (s * 7.4, -6)], "fdf0d4", "1a0d14", .2)
            for i in range(5): k.shape([(s * (9.4 - .1 * i), -4 + 2.1 * i), (s * 5.2, -3.2 + 1.7 * i), (s * (9.3 - .2 * i), -3.1 + 2.1 * i)], "1a0d14", smooth=False)
            for i in range(3): k.shape([(s * (.7 + 1.3 * i), -9), (s * (.4 + .9 * i), -5.4 + .5 * i), (s * (1.4 + 1.4 * i), -8.9)], "1a0d14", smooth=False)
            k.shape([(s * 1.7, -1), (s * 3.6, -3), (s * 5.9, -2.2), (s * 4.2, -.5)], "f7e84a", "1a0d14", .3), k.shape(ring(s * 3.8, -1.7, .38, 10, .95), "1a0d14")
            for i in range(4): k.dot(s * (2.2 + .9 * i), 4.2 + .6 * (i % 2), .16, "1a0d14")
            for i in range(3): k.line([(s * 3.4, 4 + .7 * i), (s * 12, 2.4 + 2 * i)], "fffaf0", .12)
            k.shape([(s * 1.2, 6), (s * 1.9, 6), (s * 1.5, 8.2)], "ffffff", smooth=False)
        k.shape([(-1.7, 1.8), (1.7, 1.8), (0, 3.7)], "e2738a", "1a0d14", .18), k.line([(0, 3.6), (0, 5), (-2.6, 6)], "1a0d14", .3), k.line([(0, 5), (2.6, 6)], "1a0d14", .3)
    for i in range(26): k.line([(2.6 * i, 68.5), (2.6 * i + 2 * sin(i), 60 - 5 * abs(sin(i * 1.7)))], ("0c1f2c", "17404a")[i % 2], .9)


@hangs("below", 34, 24, fine=1.1)
def sweets(k):
    """From the shop at the corner, as every year."""
    k.fade(0, 0, 34, 24, "c0392b", "e8862a")
    for i in range(24): k.shape([(17, 10.6), (17 + 40 * cos(pi * i / 12), 10.6 + 40 * sin(pi * i / 12)), (17 + 40 * cos(pi * (i + .5) / 12), 10.6 + 40 * sin(pi * (i + .5) / 12))], "f1a93a", smooth=False, alpha=.3)
    k.shape(ring(17, 19.4, 12, 24, 3.4), "d9a23c", BLACK, .14), k.shape(ring(17, 18.8, 10.6, 24, 2.7), "f1cf7a", BLACK, .08)
    for j, n in enumerate((6, 5, 4, 3, 2, 1)):
        for i in range(n): k.circle(17 + (i - (n - 1) / 2) * 3.0, 18.2 - 2.1 * j, 1.5, ("f1a22c", "f7b94a")[(i + j) % 2], "8a4a1a", .1), k.dot(17 + (i - (n - 1) / 2) * 3.0 - .4, 17.7 - 2.1 * j, .3, "fbe3a8")
    k.words("GUPPI SWEETS", 17, 3.0, 3.6, "fff3d2", width=24)


@hangs("below", 34, 26, fine=1.25)
def month(k):
    """What hangs below the picture of a calendar. Somebody has a dentist."""
    k.box(0, 0, 34, 26, "fdf8ea"), k.words("since Dada's father could count", 17, 1.7, 1.7, "8a3a2c", SERIF)
    for d, t in enumerate("SMTWTFS"): k.words(t, 4.2 + 4.27 * d, 5, 2.0, "c0392b" if d == 0 else "3a3a3f")
    k.line([(2, 6.6), (32, 6.6)], "c0392b", .12, False)
    for n in range(31):
        x, y = 4.2 + 4.27 * ((n + 2) % 7), 9.2 + 3.7 * ((n + 2) // 7)
        if n in (11, 25): k.circle(x, y, 1.7, None, "2f7fb0", .18)
        k.words(str(n + 1), x, y, 2.5, "c0392b" if (n + 2) % 7 == 0 or n == 13 else "3a3a3f")
