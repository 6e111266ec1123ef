"""What makes the market square a room: a row of kiosks behind it, gates of flowers and light, and what children drag their parents to."""
import math
import numpy as np
from . import forecourts, life, street
from .mesh import LIGHTS, Shape
from .palette import C, CLOTHS, tint
from .place import Place
from .plan import LEVEL

BACK, FRONT, WEST, EAST = 92.6, 121.9, 286.4, 369.6       # metres: the square's edges


def gate(width=6.4, height=4.3):
    """Two painted posts and a beam with a sun on it, wound with marigolds and lamps."""
    s, half = Shape(), width / 2
    for x in (-half, half):
        for y0, y1, c in ((0, 0.9, C['maroon']), (0.9, 1.1, C['butter']), (1.1, height, C['deepteal'])):
            s.box(x - 0.19, y0, -0.19, x + 0.19, y1, 0.19, c, 0.02, 'd')
        s.tube(x, height, 0, height + 0.5, 0.24, 0.02, C['marigold'], 8, False)
    s.box(-half - 0.5, height - 0.55, -0.13, half + 0.5, height, 0.13, C['maroon'], 0.03)
    for z in (0.14, -0.14):
        for i in range(13):
            x = -half + width * (i + 0.5) / 13
            q = [(x - 0.17, height - 0.28, z), (x, height - 0.1, z), (x + 0.17, height - 0.28, z), (x, height - 0.46, z)]
            s.face(q if z < 0 else q[::-1], [C['butter'], C['rose'], C['sky']][i % 3])
        ring = [((0.78 if k % 2 else 0.52) * math.cos(k * math.pi / 12), height + 0.32 + (0.78 if k % 2 else 0.52) * math.sin(k * math.pi / 12)) for k in range(24)]
        sun = [(a, b, z * 1.1) for a, b in ring if b > height - 0.1]
        s.face(sun[::-1] if z > 0 else sun, C['marigold'])
        core = [(0.4 * math.cos(k * math.pi / 8), height + 0.32 + 0.4 * math.sin(k * math.pi / 8), z * 1.25) for k in range(16)]
        s.face(core if z > 0 else core[::-1], C['butter'], material=LIGHTS)
    for a, b in ((-half, 0), (0, half)):
        for i in range(11):
            t = (i + 0.5) / 11
            s.blob(a + (b - a) * t, height - 0.5 - 1.36 * t * (1 - t), 0.17, 0.1, 0.08, 0.07, (C['marigold'], C['butter'], C['marigold'], C['flame'])[i % 4], i, 0, 0)
        for i in range(9):
            x = a + (b - a) * (i + 0.5) / 9
            life.bulb(s, x, height - 0.62 - 0.1 * (i % 2), 0.0, [C['butter'], C['red'], C['lime'], C['butter']][i % 4], 0.06)
    return s


def carousel():
    """Turned by hand: four seats under a cloth, one song."""
    s = Shape()
    s.tube(0, 0, 0, 0.16, 1.5, 1.45, C['red'], 16, top_colour=C['butter'])
    s.tube(0, 0.16, 0, 2.9, 0.1, 0.08, C['white'], 8, False)
    n = 16
    for i in range(n):
        a, b = 2 * math.pi * i / n, 2 * math.pi * (i + 1) / n
        c = (C['red'], C['white'])[i % 2]
        top, p, q = (0, 3.35, 0), (2.3 * math.cos(a), 2.55, 2.3 * math.sin(a)), (2.3 * math.cos(b), 2.55, 2.3 * math.sin(b))
        s.face([top, q, p], c)
        s.face([top, p, q], tint(c, 0.62))
        low = [(x, y - 0.26, z) for x, y, z in (p, q)]
        s.face([p, q, low[1], low[0]], (C['marigold'], C['sky'])[i % 2])
        s.face([q, p, low[0], low[1]], tint((C['marigold'], C['sky'])[i % 2], 0.7))
        life.bulb(s, 2.3 * math.cos(a), 2.24, 2.3 * math.sin(a), (C['butter'], C['red'])[i % 2], 0.06)
    for i in range(6):
        a = i * math.pi / 3
        x, z, c = 1.85 * math.cos(a), 1.85 * math.sin(a), CLOTHS[i % 7]
        s.rod((x, 2.6, z), (x, 0.55, z), 0.025, C['steel'], 5)
        seat = Shape()              # a horse, as somebody's uncle carves them
        seat.blob(0, 0.72, 0, 0.15, 0.17, 0.4, c, i, 1, 0.02)
        seat.rod((0, 0.8, 0.28), (0, 1.14, 0.46), 0.1, c, 6, end_radius=0.07)
        seat.blob(0, 1.17, 0.54, 0.075, 0.085, 0.16, c, i, 0, 0)
        seat.box(-0.17, 0.84, -0.17, 0.17, 0.9, 0.14, C['butter'], 0.02)
        for k in (-0.09, 0.09):
            seat.rod((k, 0.62, 0.26), (k, 0.3, 0.42), 0.04, c, 4, end_radius=0.025)
            seat.rod((k, 0.62, -0.28), (k, 0.3, -0.46), 0.04, c, 4, end_radius=0.025)
        seat.rod((0, 0.8, -0.38), (0, 0.5, -0.56), 0.04, C['black'], 4, end_radius=0.01)
        s.add(seat, x, 0, z, math.degrees(-a))
    return s


def balloons(seed):
    """More than a bicycle can carry."""
    s, r = Shape(), np.random.default_rng(seed)
    s.rod((0, 0, 0), (0, 1.7, 0), 0.025, C['wood'], 5)
    s.tube(0, 0, 0, 0.1, 0.3, 0.26, C['iron'], 10)
    for i in range(15):
        a, up = i * 2.4, 1.75 + 1.1 * i / 15
        out = 0.62 * math.sin(math.pi * (i + 2) / 18) + 0.05
        x, z = out * math.cos(a), out * math.sin(a)
        s.rod((0, 1.65, 0), (x, up - 0.15, z), 0.003, C['white'], 3)
        s.blob(x, up, z, 0.155, 0.19, 0.155, tint([C['red'], C['marigold'], C['sky'], C['rose'], C['lime'], C['lilac']][i % 6], r.uniform(0.95, 1.15)), i, 1, 0)
    return s


def bazaar():
    p = Place('Bazaar')
    for k, x in enumerate(np.arange(291.6, 367, 2.62)):        # their backs to the fields, their light to the square
        if min(abs(x - t) for t in (288, 352, 368)) > 2.2:
            p.near.add(KIOSKS[k % 8], x, LEVEL, BACK + 1.6)
            p.far.add(forecourts.shed_far(2.3, 2.4, 1.6, CLOTHS[k % 7]), x, LEVEL, BACK + 0.8)
            p.solid('kiosk wall', x - 1.25, LEVEL, BACK, x + 1.25, 2.4, BACK + 2.0)
            if k % 2:
                p.point('Lamp kiosk', x - 1.3, 2.2, BACK + 2.7, reach=5.5)
    forecourts.wall(p, EAST + 2.0, 120.6, 270, 27.8, C['butter'], C['maroon'], [(1.6 + 4.4 * k, k + 1) for k in range(6)])
    forecourts.wall(p, EAST + 2.0, BACK - 0.35, 0, EAST + 2.0 - WEST, C['sand'], C['terracotta'], [(2 + 6.1 * k, k) for k in range(13)], 2.3)
    for x in (309.0, 343.0):
        p.near.add(GATE, x, LEVEL, FRONT)
        p.far.add(forecourts.shed_far(7, 0.6, 0.3, C['maroon']), x, LEVEL + 3.8, FRONT)
        p.point('Lamp gate', x, 3.9, FRONT - 0.8, reach=7)
        for side in (-3.2, 3.2):
            p.solid('gate post', x + side - 0.2, LEVEL, FRONT - 0.2, x + side + 0.2, 4.3, FRONT + 0.2)
    p.near.add(carousel(), 363.4, LEVEL, 112.4)
    p.far.tube(363.4, LEVEL, 112.4, 3.3, 2.2, 0.4, C['red'], 8, False)
    p.solid('carousel', 361.8, LEVEL, 110.8, 365.0, 1.2, 114.0)
    p.point('Lamp carousel', 363.4, 2.3, 112.4, reach=6.5)
    p.small.add(balloons(2), 349.4, LEVEL, 118.6)
    p.small.add(balloons(5), 297.6, LEVEL, 119.6)
    for x, z in ((349.4, 118.6), (297.6, 119.6)):
        p.solid('balloons', x - 0.25, LEVEL, z - 0.25, x + 0.25, 2.2, z + 0.25)
    for k, x in enumerate((291.6, 304.8, 317.6, 331.4, 357.2)):
        p.near.add(CARTS[k % 4], x, LEVEL, 118.2, 180)
        p.far.add(forecourts.shed_far(1.9, 1.2, 1.1, CLOTHS[k]), x, LEVEL, 118.2)
        p.solid('cart', x - 0.95, LEVEL, 117.6, x + 0.95, 1.1, 118.8)
        p.point('Lamp cart', x + 0.4, 2.0, 117.2, reach=5)
    for i, x in enumerate(np.arange(290, 369, 9.6)):            # bulbs from the kiosks to the street, above all heads
        forecourts.strings(p.small, (x, 4.1, BACK + 2), (x + 3.2, 4.1, FRONT - 0.4), i, 0.5)
        for z in (100.2, 106.4, 113.6):
            p.point('Lamp string', x + 1.6, 3.7, z, reach=7)
    return p


KIOSKS, CARTS, GATE = [street.tea_kiosk(k) for k in range(8)], [street.cart(k) for k in range(4)], gate()
