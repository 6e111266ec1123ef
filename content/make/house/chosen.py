"""What the people upstairs have put up, strung, painted and collected. Nothing of it stands in anybody's way: it hangs, leans
or lies flat. As in `decor`, whoever hangs something on a wall turns the pen so that +z looks away from it."""
import numpy as np
import storage as st
from decor import reflect
from palette import blend, linear
from plants import blade, bush

cloths = []             # boxes round what falls from a ceiling: within it a view would be plain cloth


def neon_play(p, x, z, yaw, y, r=.22):
    """The sign of his channel."""
    with p.at(x, 0, z, yaw=yaw):
        t = np.linspace(0, 2 * np.pi, 29)[:-1]
        box = np.c_[np.sign(np.cos(t)) * np.abs(np.cos(t)) ** .35 * r * 1.3, y + np.sign(np.sin(t)) * np.abs(np.sin(t)) ** .35 * r * .9, np.full(28, .035)]
        p.tube(box, .012, "rose", 5, "lit", closed=True)
        p.tube([(-r * .42, y, .035), (r * .32, y + r * .45, .035), (r * .32, y - r * .45, .035)], .012, "marigold", 5, "lit", closed=True)
        for u in (-1, 1):
            p.box(u * r * .9 - .008, u * r * .9 + .008, y + r * .84, y + r * .9, 0, .03, "charcoal", "metal", r=0, skip="-z")


def gear(p, x, z, yaw, y, w=1.25):
    """Two shelves of cameras, lenses that he saved for, and the board that claps."""
    with p.at(x, 0, z, yaw=yaw):
        for k, v in enumerate((y, y + .34)):
            p.box(-w / 2, w / 2, v, v + .025, 0, .19, "oak", "wood", r=.006, skip="-z")
            for s in (-1, 1):
                p.tube([(s * w * .38, v, .17), (s * w * .38, v - .1, .005)], .007, "brass", 4, "metal")
        for i, (r, h) in enumerate(((.034, .07), (.04, .1), (.032, .05), (.045, .14), (.036, .08))):       # lenses stand on their caps
            u = w / 2 - .09 - .115 * i
            p.lathe([(r, 0), (r * 1.06, h), (r * .8, h), (0, h - .015)], ("charcoal", "ivory", "charcoal")[i % 3], 9, u, y + .025, .1, "gloss")
            p.lathe([(r * 1.05, h * .3), (r * 1.06, h * .4)], ("marigold", "brick", "steel")[i % 3], 9, u, y + .025, .1, "metal")
        camera(p, -w / 2 + .16, y + .025, .1)
        camera(p, w / 2 - .2, y + .365, .1, "teak")
        st.books(p, -w / 2 + .05, -w / 2 + .38, y + .365, .02, 71, .2, .15)
        with p.at(.06, y + .365, .09, tilt=-12):                                                # the clapper
            p.box(-.13, .13, 0, .16, -.006, .006, "charcoal", r=.003, skip="-y")
            for s in range(5):
                p.poly([(-.13 + .052 * s, .135, .0065), (-.104 + .052 * s, .135, .0065), (-.092 + .052 * s, .16, .0065), (-.118 + .052 * s, .16, .0065)], "ivory", normal=(0, 0, 1))
            with p.at(-.125, .17, 0, roll=-10):
                p.box(0, .26, 0, .026, -.006, .006, "ivory", r=.002)
        a = np.linspace(-.25, np.pi + .25, 11)                                                  # headphones on the bracket
        p.tube([(-w / 2 + .5 + .07 * np.cos(q), y - .11 + .075 * np.sin(q), .1) for q in a], .009, "charcoal", 5)
        for s in (-1, 1):
            p.soft(-w / 2 + .5 + s * .072 - .018, -w / 2 + .5 + s * .072 + .018, y - .2, y - .11, .065, .135, "saffron", power=3, n=2)


def camera(p, x, y, z, colour="charcoal"):
    p.box(x - .07, x + .07, y, y + .085, z - .03, z + .025, colour, "gloss", r=.01, skip="-y")
    p.box(x - .028, x + .028, y + .085, y + .108, z - .02, z + .02, "charcoal", "gloss", r=.006, skip="-y")
    p.box(x - .071, x + .071, y + .06, y + .087, z - .031, z + .027, "steel", "metal", r=.006)
    with p.at(x, y + .042, z + .025, tilt=90):
        p.lathe([(.034, 0), (.036, .05), (.026, .05), (.022, .035), (0, .03)], "ebony", 12, mat="gloss")


def climbing(p, x, z, yaw, w=2.5, h=2.75, seed=5):
    """Plywood and thirty holds: Dovil screwed it on, Oskira is the only one who reaches the top."""
    rng = np.random.default_rng(seed)
    with p.at(x, 0, z, yaw=yaw):
        n = 2
        for i in range(n):
            for j in range(2):
                a, b, c, d = -w / 2 + w * i / n, -w / 2 + w * (i + 1) / n, .12 + (h - .12) * j / 2, .12 + (h - .12) * (j + 1) / 2
                p.box(a + .004, b - .004, c + .004, d - .004, 0, .024, ("oak", "wheat")[(i + j) % 2], "wood", r=.004, skip="-z")
        for i in range(int(w / .5)):
            for j in range(6):
                u, v = -w / 2 + .25 + .5 * i + rng.uniform(-.15, .15), .42 + .40 * j + rng.uniform(-.11, .11)
                if v > h - .12:
                    continue
                r = rng.uniform(.045, .075)
                with p.at(u, v, .03, tilt=90, yaw=0):
                    p.lump(r, ("brick", "teal", "marigold", "rose", "blue")[rng.integers(5)], 0, .01, 0, rng.integers(99), .32, .62, detail=1, mat="gloss")
        p.tube([(w / 2 - .35, h - .04, .06), (w / 2 - .35, 1.3, .05), (w / 2 - .32, .7, .06)], .011, "saffron", 4)


def wall_bars(p, x, z, yaw, w=.95, h=2.5):
    """From the old school, with a towel where one gives up."""
    with p.at(x, 0, z, yaw=yaw):
        for s in (-1, 1):
            p.box(s * w / 2 - .02, s * w / 2 + .02, .02, h, 0, .11, "teak", "wood", r=.008, skip="-z")
        for i in range(13):
            y = .22 + (h - .34) * i / 12
            p.tube([(-w / 2, y, .085 + .06 * (i == 12)), (w / 2, y, .085 + .06 * (i == 12))], .016, "oak", 5, "wood")
        p.box(-.06, .2, 1.02, 1.50, .098, .112, "rose", "cloth", r=.006)
        p.box(-.06, .2, 1.08, 1.12, .1115, .1135, "ivory", "cloth", r=0, skip="-z")


def hangs(p, x0, y0, z0, x1, y1, z1):
    """Cloth overhead: no camera may rise into it."""
    y = float(p.m[1, 3])
    cloths.append([x0, y + y0, z0, x1, y + y1, z1])


def canopy(p, x, y, z, yaw, colour="ivory", r=.55, drop=1.55):
    """A ring under the ceiling from which thin cloth falls round the head of a bed."""
    with p.at(x, y, z, yaw=yaw):
        rows = ((0, .13), (.14, .30), (.5, .44), (1, r))
        a = np.radians(np.linspace(100, 440, 41))
        for lo, hi in ((0, 17), (23, 40)):                   # parted in front
            part = a[lo:hi + 1]
            g = [[((q + .022 * (v + .2) * np.cos(9 * u)) * np.sin(u), -drop * v, max((q + .022 * (v + .2) * np.cos(9 * u)) * np.cos(u), -.3)) for u in part] for v, q in rows]
            p.sheet(np.array(g), colour, "drape")
            corners = np.reshape(g, (-1, 3)) @ p.m[:3, :3].T + p.m[:3, 3]
            cloths.append([float(v) for v in (*corners.min(0), *corners.max(0))])
        ring = np.linspace(0, 2 * np.pi, 13)[:-1]
        p.tube(np.c_[.13 * np.cos(ring), np.full(12, .005), .13 * np.sin(ring)], .01, "white", 4, closed=True)


def rackets(p, x, z, yaw, y, colours=("rose", "aqua")):
    """Crossed, with the shuttle of the first match that she won."""
    with p.at(x, 0, z, yaw=yaw):
        for s, c in zip((-1, 1), colours):
            with p.at(0, y, .02 + .012 * (s > 0), roll=34 * s):
                a = np.linspace(0, 2 * np.pi, 15)[:-1]
                p.tube(np.c_[.1 * np.cos(a), .24 + .125 * np.sin(a), np.zeros(14)], .006, c, 3, "gloss", closed=True)
                for i in range(-3, 4):
                    k = np.sqrt(1 - (i / 4) ** 2)
                    p.poly([(i * .025 - .001, .24 - .12 * k, 0), (i * .025 + .001, .24 - .12 * k, 0), (i * .025 + .001, .24 + .12 * k, 0), (i * .025 - .001, .24 + .12 * k, 0)], "white", "leaves", (0, 0, 1))
                    p.poly([(-.1 * k, .24 + i * .031 - .001, 0), (.1 * k, .24 + i * .031 - .001, 0), (.1 * k, .24 + i * .031 + .001, 0), (-.1 * k, .24 + i * .031 + .001, 0)], "white", "leaves", (0, 0, 1))
                p.tube([(0, .115, 0), (0, -.1, 0)], .005, "steel", 4, "metal")
                p.tube([(0, -.1, 0), (0, -.24, 0)], .012, "charcoal", 6, "cloth")
        with p.at(0, y + .03, .05, tilt=20):
            p.lathe([(.033, .07), (.014, 0)], "white", 8, mat="leaves")
            p.ball(.014, "ivory", 0, 0, 0, 6)


def invader(p, x, z, yaw, y, colour="aqua", s=.055, rows=("00100100", "10011001", "10111101", "11100111", "11111111", "01111110", "00100100", "01000010")):
    """A lamp that he soldered himself."""
    with p.at(x, 0, z, yaw=yaw):
        n = len(rows[0])
        for j, row in enumerate(rows):
            i = 0
            while i < n:
                k = i
                while k < n and row[k] == "1":
                    k += 1
                if k > i:
                    a, b, v = (i - n / 2) * s, (k - n / 2) * s, y - (j - len(rows) / 2) * s
                    p.box(a + .003, b - .003, v - s + .003, v - .003, 0, .03, colour, "lit", r=0, skip="-z")
                i = max(k, i + 1)


def vanity(p, x, z, yaw, w=1.05, wood="walnut"):
    """A narrow board under a round mirror with bulbs: combs, bangles, and jasmine for her hair."""
    with p.at(x, 0, z, yaw=yaw):
        p.box(-w / 2, w / 2, .74, .77, 0, .24, wood, "wood", r=.008, skip="-z")
        p.box(-w / 2 + .03, w / 2 - .03, .63, .74, 0, .22, wood, "wood", r=.008, skip="-z +y")
        for s in (-1, 1):
            p.box(s * w / 4 - w / 4 + .045, s * w / 4 + w / 4 - .045, .645, .73, .219, .228, blend("blush", "ivory", .4), r=.004, skip="-z")
            p.ball(.011, "brass", s * w / 4, .69, .236, 6, "metal")
        a, y, r = np.linspace(0, 2 * np.pi, 25)[:-1], 1.36, .36
        p.prism(np.c_[(r + .03) * np.cos(a), y + (r + .03) * np.sin(a)], 0, .02, "brass", "metal")
        reflect(p, np.c_[r * np.cos(a), y + r * np.sin(a)], .0215, "mirror_vanity")
        for q in a[::3]:
            p.ball(.017, "lemon", (r + .03) * np.cos(q), y + (r + .03) * np.sin(q), .03, 5, "glow")
        for i, (u, h, c) in enumerate(((-.42, .13, "rose"), (-.36, .09, "marigold"), (-.31, .15, "teal"), (.4, .1, "plum"))):
            p.lathe([(.02, 0), (.024, h * .6), (.009, h * .75), (.009, h), (0, h)], c, 8, u, .77, .1, "gloss")
        p.rod(.035, .1, "teak", .22, .77, .13, 8, "wood")
        for k, c in enumerate(("brass", "maroon", "teal")):
            p.lathe([(.036, .008 + .03 * k), (.041, .02 + .03 * k), (.036, .032 + .03 * k)], c, 9, .22, .77, .13, "metal")
        for k in range(7):
            p.bud(.013, "white", -.14 + .028 * k, .782, .12 + .012 * (k % 2))


def sails(p, x0, x1, y, z0, z1, colours=("marigold", "ivory", "rose", "ivory", "teal"), sag=.22):
    """Lengths of cloth from wall to wall, for shade."""
    n = len(colours)
    for i, c in enumerate(colours):
        a, b = z0 + (z1 - z0) * i / n + .04, z0 + (z1 - z0) * (i + 1) / n - .04
        t = np.linspace(0, 1, 9)
        g = np.array([[(x0 + (x1 - x0) * u, y - sag * (.8 + .4 * (i % 2)) * 4 * u * (1 - u) - .03 * (1 - (2 * v - 1) ** 2), a + (b - a) * v) for u in t] for v in (0, .5, 1)])
        p.sheet(g, c, "drape")


def pavilion(p, c, x0, x1, z0, z1, h=2.25, colours=("maroon", "marigold")):
    """Bamboo, a roof of wedding cloth, scallops and three lanterns: they have their tea here until the rains."""
    for x in (x0, x1):
        for z in (z0, z1):
            p.tube([(x, 0, z), (x, h + .1, z)], .028, "wheat", 6, "wood")
            for y in (.5, 1.1, 1.7):
                p.lathe([(.031, y - .012), (.034, y), (.031, y + .012)], "sand", 6, x, 0, z, "wood")
            c.solid("bamboo post", x, z, .04, 2.2)
    for a, b in (((x0 - .1, z0), (x1 + .1, z0)), ((x0 - .1, z1), (x1 + .1, z1)), ((x0, z0 - .1), (x0, z1 + .1)), ((x1, z0 - .1), (x1, z1 + .1))):
        p.tube([(a[0], h, a[1]), (b[0], h, b[1])], .022, "wheat", 5, "wood")
    cx, cz, n = (x0 + x1) / 2, (z0 + z1) / 2, 8
    rim = [(x0 + (x1 - x0) * i / n, z0) for i in range(n)] + [(x1, z0 + (z1 - z0) * i / n) for i in range(n)] + [(x1 - (x1 - x0) * i / n, z1) for i in range(n)] + [(x0, z1 - (z1 - z0) * i / n) for i in range(n)]
    for i, (a, b) in enumerate(zip(rim, rim[1:] + rim[:1])):
        col = colours[i % 2]
        mid = [((cx + 1.3 * q[0]) / 2.3, h + .25, (cz + 1.3 * q[1]) / 2.3) for q in (a, b)]
        p.poly([(a[0], h + .02, a[1]), (b[0], h + .02, b[1]), mid[1], mid[0]], col, "drape")
        p.poly([mid[0], mid[1], (cx, h + .62, cz)], col, "drape")
        e = ((a[0] + b[0]) / 2, (a[1] + b[1]) / 2)
        p.poly([(a[0], h + .02, a[1]), (a[0], h - .13, a[1]), (e[0], h - .24, e[1]), (b[0], h - .13, b[1]), (b[0], h + .02, b[1])], colours[(i + 1) % 2], "drape")
    hangs(p, x0, h - .24, z0, x1, h + .62, z1)
    for i, (x, z, col) in enumerate(((cx - .7, cz - .3, "saffron"), (cx + .1, cz + .35, "rose"), (cx + .75, cz - .2, "lemon"))):
        p.tube([(x, h + .3, z), (x, h - .1 - .1 * i, z)], .003, "ivory", 3)
        p.lathe([(.04, -.24), (.1, -.18), (.125, -.1), (.1, -.02), (.04, .02)], col, 10, x, h - .12 - .1 * i, z, "glow")
    c.lamp(cx, h - .3, cz, 4.5)


def planter(p, x, top, z, drop, colour="terracotta", seed=0):
    """A pot in knotted string, from which something green looks down."""
    y = top - drop
    for i in range(4):
        a = i * np.pi / 2 + .4
        p.tube([(x, top, z), (x + .02 * np.cos(a), y + .42, z + .02 * np.sin(a)), (x + .115 * np.cos(a), y + .12, z + .115 * np.sin(a)), (x, y - .05, z)], .004, "sand", 3)
    p.lathe([(.06, 0), (.1, .05), (.112, .14), (.095, .14), (0, .12)], colour, 10, x, y, z, "gloss")
    for i in range(11):
        blade(p, (x, y + .13, z), i * 137.5 + seed, .30 + .05 * (i % 4), .06, .5, 2.3, "leaf", "fresh", 5)
    for i in range(3):
        p.ball(.014, "wheat", x, y - .07 - .03 * i, z, 5, "wood")


def beams(p, x0, x1, top, zs, wood="teak", across="x"):
    """Of the old house: they were saved when it was rebuilt."""
    for z in zs:
        if across == "x":
            p.box(x0, x1, top - .13, top, z - .055, z + .055, wood, "wood", r=.01, skip="+y -x +x")
        else:
            p.box(z - .055, z + .055, top - .13, top, x0, x1, wood, "wood", r=.01, skip="+y -z +z")


def backdrop(p, x, z, w=1.85, top=2.72, reach=1.5, colour="teal"):
    """A roll of paper that comes down the wall and runs out over the floor, towards -x."""
    t = np.linspace(0, np.pi / 2, 7)
    path = [(x - .05, top)] + [(x - .06 - .45 * (1 - np.cos(a)), .012 + .45 * (1 - np.sin(a))) for a in t] + [(x - reach, .010)]
    g = np.array([[(u, v, z - w / 2 + w * k) for k in (0, 1)] for u, v in path])
    tone = blend(colour, "ivory", np.linspace(.05, .45, len(path)))
    p.sheet(g, np.repeat(linear(tone)[:, None], 2, 1), "drape")
    p.tube([(x - .05, top + .02, z - w / 2 - .06), (x - .05, top + .02, z + w / 2 + .06)], .045, "ivory", 8)
    for s in (-1, 1):
        p.box(x - .1, x, top + .05, top + .08, z + s * (w / 2 + .03) - .015, z + s * (w / 2 + .03) + .015, "charcoal", "metal", r=0)


def felt(p, x, z, yaw, y, nx, ny, colours, s=.34):
    """Squares that swallow the echo."""
    with p.at(x, 0, z, yaw=yaw):
        for i in range(nx):
            for j in range(ny):
                u, v = (i - (nx - 1) / 2) * s, y + (j - (ny - 1) / 2) * s
                p.box(u - s * .47, u + s * .47, v - s * .47, v + s * .47, 0, .03 + .02 * ((i + j) % 2), colours[(i * 2 + j * 3) % len(colours)], "cloth", r=0, skip="-z")


def lanterns(p, x, top, z, drops, colours=("saffron", "teal", "rose"), spread=.32):
    """Pierced lamps that hang down a stair well."""
    for i, d in enumerate(drops):
        a = i * 2.4
        u, v, y = x + spread * np.cos(a) * (i > 0), z + spread * 1.6 * np.sin(a) * (i > 0), top - d
        p.tube([(u, top, v), (u, y + .16, v)], .004, "charcoal", 3)
        p.lathe([(.03, -.2), (.1, -.14), (.14, -.03), (.12, .07), (.05, .14), (.02, .17)], blend(colours[i % len(colours)], "lemon", .35), 9, u, y, v, "glow")
        p.lathe([(.142, -.04), (.142, -.02)], "brass", 9, u, y, v, "metal")
        p.lathe([(.055, .13), (.03, .19), (0, .2)], "brass", 8, u, y, v, "metal")
        p.lathe([(0, -.27), (.016, -.24), (.034, -.19)], "brass", 8, u, y, v, "metal")


def bougainvillea(p, x, z, yaw, w=2.2, h=2.6, colours=("rose", "plum"), seed=7):
    """Over wires on a wall, flat and wide: it has been told to stop at the roof."""
    rng = np.random.default_rng(seed)
    pink = blend(colours[0], "FF2D7A", .55)
    with p.at(x, 0, z, yaw=yaw):
        for s in (-.5, 0, .4):
            p.tube([(s * .3, 0, .05), (s * w * .35, h * .4, .04), (s * w * .8, h * .85, .05)], .018, "teak", 4, "wood")
        for i in range(13):
            v = (i + .5) / 13
            a, b, r = w * (.10 + .34 * v) * np.sin(i * 2.4), .45 + (h - .75) * v, rng.uniform(.34, .46)
            with p.at(a, b, .03, scale=(1, .8, .3)):
                bush(p, 0, 0, 0, r * .82, seed + i, "forest", "leaf", leaves=26, size=.62)
            for _ in range(9):
                t, q = rng.uniform(0, 6.3), r * rng.uniform(.3, 1.0)
                p.bud(rng.uniform(.045, .07), pink if rng.random() < .8 else colours[1], a + q * np.cos(t), b + .8 * q * np.sin(t), .05 + .1 * (1 - (q / r) ** 2))
