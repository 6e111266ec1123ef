"""Building parts. Each takes a Wall (u to the right, v up, w towards the viewer) and puts itself on it."""
import json
import os
import numpy as np
import places
from .mesh import LIGHTS, PANES, TOWN, Wall
from .palette import C, CLOTHS, mix, tint

OUT, LISTS = os.path.join(places.MODELS, 'town'), places.scratch('town')
PICTURE = json.load(open(os.path.join(LISTS, 'atlas.json')))
WHITE = (1.0, 1.0, 1.0)


def cut(name, u0=0.0, v0=0.0, u1=1.0, v1=1.0):
    """A part of a picture, counted from its top left."""
    a, b, c, d = PICTURE[name]
    return (a + (c - a) * u0, b + (d - b) * v0, a + (c - a) * u1, b + (d - b) * v1)


def lit(u, v, wall):
    """Some rooms are dark at night."""
    return TOWN if int(abs(u * 3.1 + v * 5.3 + wall.x * 1.7 + wall.z * 2.3)) % 5 < 2 else PANES


def pane_at(kind, u, v, wall):
    """Frames of one house are alike; who lives behind them differs."""
    return 'window%d' % (kind % 5 + 5 * (int(abs(u * 7.3 + v * 2.9 + wall.x * 0.7 + wall.z * 1.3)) % 5 < 2))


def window(wall, u, v, w, h, pane, trim, shade=True, deep=0.14, soft=0.02):
    """Pane set into the wall, sill, and the concrete sunshade that every house here has."""
    wall.rect(u, v, u + w, v + h, WHITE, -deep, cut(pane_at(pane, u, v, wall)), lit(u, v, wall))
    wall.reveal(u, v, u + w, v + h, deep, tint(trim, 0.9))
    if wall.y + v < 3:
        wall.box(u - 0.08, v - 0.1, u + w + 0.08, v, 0, 0.09, trim, soft)
    if shade:
        wall.box(u - 0.2, v + h + 0.06, u + w + 0.2, v + h + 0.15, 0, 0.48, trim, soft)


def flat_window(wall, u, v, w, h, pane, trim, shade=True):
    """The same for sides that are seldom seen near: a painted pane and a thin shade."""
    wall.rect(u, v, u + w, v + h, WHITE, 0.015, cut(pane_at(pane, u, v, wall)), lit(u, v, wall))
    if shade:
        wall.box(u - 0.15, v + h + 0.05, u + w + 0.15, v + h + 0.13, 0, 0.4, trim, 0)


def shutters(wall, u, v, w, h, colour):
    for a, b in ((u - 0.46, u - 0.04), (u + w + 0.04, u + w + 0.46)):
        wall.box(a, v, b, v + h, 0.0, 0.05, colour, 0)
        wall.rect(a + 0.05, v + 0.06, b - 0.05, v + h - 0.06, colour, 0.055, cut('louvre'))


def door(wall, u, v, w, h, kind, trim, deep=0.16):
    wall.rect(u, v, u + w, v + h, WHITE, -deep, cut('door%d' % kind))
    wall.reveal(u, v, u + w, v + h, deep, trim)


def balcony(wall, u0, u1, v, colour, trim, kind, out=1.15):
    """A slab with a front of bars, lattice or masonry; v is the floor."""
    wall.box(u0, v - 0.16, u1, v, 0, out, trim, 0.03)
    h = 0.95
    if kind == 0:       # lattice between posts
        n = max(1, round((u1 - u0) / 1.0))
        for i in range(n):
            a, b = [u0 + 0.05 + (u1 - u0 - 0.1) * k / n for k in (i, i + 1)]
            wall.rect(a, v, b, v + h - 0.08, colour, out - 0.08, cut('jali'))
        wall.shape.face([wall.at(u1 - 0.05, v, out - 0.12), wall.at(u1 - 0.05, v + h - 0.08, out - 0.12), wall.at(u0 + 0.05, v + h - 0.08, out - 0.12),
                         wall.at(u0 + 0.05, v, out - 0.12)], tint(colour, 0.8))
    elif kind == 1:     # masonry
        wall.box(u0 + 0.02, v, u1 - 0.02, v + h - 0.1, out - 0.16, out - 0.03, colour, 0, False, 'd')
    else:               # iron bars
        n = max(4, int((u1 - u0) / 0.34))
        for i in range(1, n):
            u = u0 + (u1 - u0) * i / n
            wall.box(u - 0.017, v, u + 0.017, v + h - 0.05, out - 0.1, out - 0.065, colour, 0, True, 'du')
    for u in (u0 + 0.02, u1 - 0.14):
        wall.box(u, v, u + 0.12, v + h, out - 0.17, out - 0.02, trim, 0.02, False, 'd')
        if kind == 1:
            wall.box(u + 0.02, v, u + 0.1, v + h - 0.1, 0, out - 0.1, colour, 0, True, 'd')
        else:
            wall.box(u + 0.03, v + h - 0.14, u + 0.09, v + h - 0.05, 0, out - 0.1, trim, 0)
            wall.box(u + 0.04, v + 0.4, u + 0.08, v + 0.47, 0, out - 0.1, trim, 0, drop='d')
    wall.box(u0 - 0.03, v + h - 0.05, u1 + 0.03, v + h + 0.04, out - 0.2, out + 0.02, trim, 0.03, False)


def awning(wall, u0, u1, v, out, cloth, other, drop=0.55):
    """A striped cloth that sags a little, with a scalloped edge."""
    n = max(4, int((u1 - u0) / 0.55))
    rib = [u0 + (u1 - u0) * i / n for i in range(n + 1)]
    for i in range(n):
        c = cloth if i % 2 else other
        a, b = rib[i], rib[i + 1]
        m, e = v - drop * 0.42, v - drop
        wall.slope(a, v, 0.03, b, m, out * 0.5, c)
        wall.slope(a, m, out * 0.5, b, e, out, tint(c, 0.97))
        s = wall.shape
        flap = [wall.at(a, e, out), wall.at(b, e, out), wall.at(b, e - 0.15, out + 0.01), wall.at((a + b) / 2, e - 0.24, out + 0.01), wall.at(a, e - 0.15, out + 0.01)]
        s.face(flap[::1], tint(c, 0.9))
    # the underside keeps the sky from shining through
    wall.shape.face([wall.at(u0, v - 0.02, 0.03), wall.at(u0, v - drop - 0.02, out), wall.at(u1, v - drop - 0.02, out), wall.at(u1, v - 0.02, 0.03)], tint(mix(cloth, other, 0.5), 0.5))


def signboard(wall, u, v, w, number, out=0.16, h=None, frame=None):
    """A painted board with lit face, centred at u; its picture is 4.8 times as wide as high."""
    h = h or w / 4.8
    wall.box(u - w / 2 - 0.05, v - 0.05, u + w / 2 + 0.05, v + h + 0.05, 0, out, frame or C['white'], 0.03)
    wall.rect(u - w / 2, v, u + w / 2, v + h, WHITE, out + 0.004, cut('sign%d' % number), LIGHTS)
    return h


def shopfront(wall, u0, u1, h, number, shut, trim, deep=0.7):
    """Opening with the goods behind it, or its rolling shutter down."""
    if shut:
        wall.rect(u0, 0.12, u1, h, WHITE, -0.1, cut('shutter%d' % (number % 4)))
        wall.reveal(u0, 0.12, u1, h, 0.1, trim)
    else:
        wall.rect(u0, 0.12, u1, h, WHITE, -deep, cut('shop%d' % (number % 8)), LIGHTS)
        wall.reveal(u0, 0.12, u1, h, deep, tint(C['cream'], 0.8))
        wall.box(u0, h - 0.22, u1, h, -0.2, -0.02, C['steel'], 0.03, False, 'u')
    wall.box(u0 - 0.05, 0, u1 + 0.05, 0.12, 0, 0.42, C['stone'], 0.03)


def tank(shape, x, y, z, colour=None):
    colour = colour or C['tank']
    shape.box(x - 0.5, y, z - 0.5, x + 0.5, y + 0.35, z + 0.5, C['concrete'], 0, 'du')
    shape.tube(x, y + 0.35, z, y + 1.45, 0.62, 0.6, colour, 9, False)
    shape.tube(x, y + 1.45, z, y + 1.7, 0.6, 0.12, tint(colour, 1.25), 9, False)


def stair_head(shape, x, y, z, colour, trim, kind):
    w, d, h = 2.5, 3.2, 2.3
    shape.box(x, y, z - d, x + w, y + h, z, colour, 0, 'du')
    shape.box(x - 0.2, y + h, z - d - 0.2, x + w + 0.2, y + h + 0.14, z + 0.35, trim, 0)
    face = Wall(shape, x + w, z, 0, y)
    face.rect(0.8, 0, 1.7, 1.95, WHITE, 0.012, cut('door%d' % kind))


def parapet(shape, w, d, y, colour, trim, style, left, right):
    """A low wall round the roof; the street side is the show piece."""
    t, h = 0.2, 0.85
    front = Wall(shape, w, 0, 0, y)
    if style == 0:
        front.box(0, 0, w, h, -t, 0, colour, 0, False, 'd')
    elif style == 1:        # lattice between piers
        n = max(2, round(w / 1.7))
        for i in range(n):
            a, b = w * i / n, w * (i + 1) / n
            front.rect(a, 0, b, h, colour, -0.05, cut('jali', 0, 0, 1, 0.5))
            if i:
                front.box(a - 0.1, 0, a + 0.1, h, -0.1, 0.01, trim, 0, True, 'du')
        for a in (0, w - 0.3):
            front.box(a, 0, a + 0.3, h + 0.1, -t, 0.03, trim, 0.03, False, 'd')
        Wall(shape, 0, -0.1, 180, y).rect(0, 0, w, h, tint(colour, 0.9))
    else:                   # a raised middle
        front.box(0, 0, w, h * 0.75, -t, 0, colour, 0, False, 'd')
        front.box(w * 0.28, h * 0.75, w * 0.72, h * 1.35, -t, 0.02, colour, 0.05, False, 'd')
        front.box(w * 0.28 - 0.06, h * 1.35, w * 0.72 + 0.06, h * 1.35 + 0.1, -t - 0.05, 0.07, trim, 0.03, False)
    top = h * 0.75 if style == 2 else h
    front.box(-0.04, top, w + 0.04, top + 0.1, -t - 0.04, 0.07, trim, 0.03, False)
    for x, free in ((0, left), (w - t, right)):
        if free:
            shape.box(x, y, -d + t, x + t, y + h * 0.75, -t, colour, 0, 'dn')
    shape.box(0, y, -d, w, y + h * 0.75, -d + t, colour, 0, 'd')


def clothes_line(shape, x0, x1, y, z, r):
    for x in (x0, x1):
        shape.box(x - 0.03, y, z - 0.03, x + 0.03, y + 1.9, z + 0.03, C['wood'], 0, 'du')
    x = x0 + 0.2
    while x < x1 - 0.6:
        w, h, c = r.uniform(0.4, 0.75), r.uniform(0.6, 1.15), CLOTHS[r.integers(len(CLOTHS))]
        a = [(x, y + 1.85, z), (x + w, y + 1.85, z), (x + w, y + 1.85 - h, z + 0.05), (x, y + 1.85 - h, z + 0.05)]
        shape.face(a, c)
        shape.face(a[::-1], tint(c, 0.9))
        x += w + r.uniform(0.08, 0.3)


def cooler(wall, u, v):
    """A desert cooler or air conditioner under a window."""
    wall.box(u, v, u + 0.85, v + 0.58, 0.05, 0.42, C['chalk'], 0.04, False)
    wall.rect(u + 0.1, v + 0.08, u + 0.55, v + 0.5, C['steel'], 0.424, cut('louvre'))


def pot(shape, x, y, z, r, seed=0, size=1.0):
    shape.tube(x, y, z, y + 0.3 * size, 0.13 * size, 0.19 * size, C['terracotta'], 7)
    green = C['leaf'] if seed % 2 else C['lime']
    shape.leaves(x, y + 0.32 * size, z, 0.05 * size, 0.1 * size, 0.05 * size, 11, 0.36 * size, green, tint(green, 0.55), seed, 0, wide=0.2)


def goods(shape, x, z, r, depth=0.9):
    """What a shop puts on its step: crates, sacks, jars, buckets."""
    kind = r.integers(4)
    if kind == 0:
        for i in range(2):
            c = CLOTHS[r.integers(7)]
            shape.box(x - 0.35, 0, z - 0.1 + i * 0.45, x + 0.35, 0.34 + 0.25 * (1 - i), z + 0.3 + i * 0.45, C['wood'], 0.02, 'd')
            for k in range(3):
                shape.blob(x - 0.22 + k * 0.22, 0.38 + 0.25 * (1 - i), z + 0.1 + i * 0.45, 0.13, 0.11, 0.15, c, k, 0, 0.05)
    elif kind == 1:
        for i in range(3):
            shape.blob(x - 0.42 + i * 0.42, 0.3, z + 0.15, 0.24, 0.34, 0.22, C['jute'], i + 5, 0, 0.08)
    elif kind == 2:
        for i in range(3):
            shape.tube(x - 0.4 + i * 0.4, 0, z + 0.15, 0.42, 0.13, 0.18, CLOTHS[r.integers(7)], 8)
    else:
        shape.box(x - 0.5, 0, z - 0.05, x + 0.5, 0.75, z + 0.35, C['sand'], 0.03, 'd')
        for i in range(4):
            shape.tube(x - 0.36 + i * 0.24, 0.75, z + 0.15, 1.0, 0.09, 0.09, CLOTHS[r.integers(7)], 6, top_colour=C['white'])


def mural(wall, u, v, w, number):
    """What the school painted; 4.6 times as wide as high."""
    wall.rect(u, v, u + w, v + w / 4.6, WHITE, 0.014, cut('mural%d' % (number % 3)))


def rangoli(shape, x, y, z, r, number):
    """A circle of coloured powder on the ground."""
    disc(shape, x, y, z, r, 'rangoli%d' % (number % 2))


def disc(shape, x, y, z, r, picture, sides=14):
    a, b, c, d = cut(picture)
    ring = [(np.cos(2 * np.pi * i / sides), np.sin(2 * np.pi * i / sides)) for i in range(sides)][::-1]
    shape.face([(x + r * p, y, z + r * q) for p, q in ring], WHITE, [((a + c) / 2 + (c - a) * 0.47 * p, (b + d) / 2 + (d - b) * 0.47 * q) for p, q in ring])


def wall_paint(wall, u, v, w, number):
    """An advertisement painted straight on the plaster, its colours gone a little pale."""
    wall.rect(u, v, u + w, v + w * 0.58, mix(C['cream'], WHITE, 0.6), 0.015, cut('board%d' % (number % 6), 0.012, 0.02, 0.988, 0.98))


def creeper(shape, wall, u, v, seed):
    """Bougainvillea on a blind wall: two stems, cushions of leaves and blossoms. Below 2 m they are so flat that no head gets in."""
    side = 1 if seed % 2 else -1
    for way in ((0, -0.1), (0.06, 0.3), (0.07, 0.65), (0.02, 1), (-0.08, 1.45)), ((-0.1, -0.1), (-0.01, 0.35), (0.09, 0.8), (0.14, 1.3)):
        way = np.array([wall.at(u + du * side, v + dv, 0.05 if dv < 1.2 else -0.02) for du, dv in way])
        for a, b in zip(way, way[1:]):
            shape.rod(a, b + 0.05 * (b - a), 0.036, C['bark'], 6, end_radius=0.03, uv=PICTURE['bark'])
    flat, out = np.array((abs(wall.nz), 0.9, abs(wall.nx))), np.array((wall.nx, 0, wall.nz))
    leaf, blossom = tint(C['leaf'], 1.1), tint(C['blossom'], 1.35)
    balls = []          # of each, more than half is in the wall
    for du, dv, r, blooms in ((0.1, 1.2, 0.38, False), (-0.24, 1.6, 0.5, False), (0.3, 1.78, 0.5, False), (0.04, 2.25, 0.62, False), (0.9, 2.36, 0.36, False),
                              (-0.6, 2.12, 0.42, True), (0.72, 1.98, 0.42, True), (0.42, 2.55, 0.54, True), (-0.22, 2.75, 0.52, True)):
        deep = 0.05 if dv < 2 else 0.16
        balls.append((np.array(wall.at(u + du * side, v + dv, -deep)), r * flat + 2 * deep * abs(out), blooms))
    for i, (p, k, blooms) in enumerate(balls):
        def hidden(q):
            return ((q - wall.at(u, v)) @ out < 0) | np.any([np.linalg.norm((q - o) / l, axis=1) < 0.9 for o, l, _ in balls if o is not p], axis=0)
        shape.blob(*p, *(k * 0.96), blossom if blooms else mix(C['darkleaf'], leaf, 0.5), seed + i, 1, 0.1, uv=PICTURE['leaves0'], hidden=hidden)
        shape.leaves(*p, *k, 30 if blooms else 66, 0.14, leaf, C['darkleaf'], seed + i, -1, hidden, wide=0.28)
        shape.leaves(*p, *k, 66 if blooms else 12, 0.12, blossom, tint(blossom, 0.65), seed + i + 9, -1, hidden, wide=0.36)


def pipe(wall, u, h, colour):
    """A rain pipe with its foot and clamps."""
    wall.box(u - 0.05, 0.25, u + 0.05, h, 0.03, 0.13, colour, 0, False, 'du')
    wall.box(u - 0.06, 0.1, u + 0.06, 0.3, 0.03, 0.26, colour, 0, False, 'd')
    for k in range(1, int(h / 2.2) + 1):
        wall.box(u - 0.08, k * 2.2, u + 0.08, k * 2.2 + 0.05, 0, 0.15, C['iron'], 0)


def washing(wall, u0, u1, v, out, r):
    """Cloths and a quilt over the rail of a balcony."""
    u = u0 + r.uniform(0.2, 0.8)
    while u < u1 - 0.7:
        w, h, c = r.uniform(0.45, 0.95), r.uniform(0.45, 0.8), CLOTHS[r.integers(len(CLOTHS))]
        c = mix(c, C['white'], r.uniform(0, 0.5))
        wall.rect(u, v + 1.03 - h, u + w, v + 1.03, c, out + 0.05, low=tint(c, 0.85))
        wall.slope(u, v + 1.05, out - 0.2, u + w, v + 1.03, out + 0.05, tint(c, 1.05))
        u += w + r.uniform(0.1, 0.9)


def dish(shape, x, y, z):
    shape.rod((x, y, z), (x, y + 0.7, z), 0.03, C['steel'], 4)
    ring = [(0.42 * np.cos(i * np.pi / 5), 0.42 * np.sin(i * np.pi / 5)) for i in range(10)]
    q = [(x + a, y + 0.85 + b * 0.75, z + 0.1 - b * 0.6) for a, b in ring]
    shape.face(q, C['chalk'])
    shape.face(q[::-1], C['steel'])
    shape.rod((x, y + 0.85, z + 0.1), (x, y + 1.1, z + 0.5), 0.015, C['steel'], 3)


def bulbs(wall, u0, u1, v, out):
    """A string of small lamps along an edge, as for a wedding."""
    n = max(4, int((u1 - u0) / 0.45))
    for i in range(n):
        u = u0 + (u1 - u0) * (i + 0.5) / n
        c = [C['butter'], C['marigold'], C['butter'], C['rose']][i % 4]
        wall.rect(u - 0.045, v - 0.1 - 0.07 * (i % 2), u + 0.045, v - 0.07 * (i % 2), c, out, material=LIGHTS)


def posters(wall, u, v, r):
    """Bills pasted over each other beside a door."""
    for k in range(int(r.integers(1, 4))):
        w, x, y = r.uniform(0.3, 0.38), r.uniform(0.1, 0.4), r.uniform(0.05, 0.2)
        a, b = u + r.uniform(0, 0.04), v - 0.5 + k * 0.42
        wall.rect(a, b, a + w, b + w * 1.35, mix(C['cream'], WHITE, 0.7), 0.016 + 0.003 * k, cut('board%d' % r.integers(6), x, y, x + 0.45, y + 0.75))
