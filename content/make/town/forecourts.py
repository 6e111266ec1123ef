"""What gathers before workshops, pumps and showrooms: beds and walls round the yard, what the work needs, what people who wait need.
The ways that cars take from the street to the doors stay free."""
import math
import numpy as np
from . import corners, life, nature, parts as P, street
from .mesh import LIGHTS, Shape, Wall
from .palette import C, mix, tint
from .parts import WHITE, cut
from .place import Place
from .plan import LEVEL

FLOWERS = [None, C['blossom'], C['marigold'], None, C['red']]
MAST, MAST_FAR = street.lamp(), Shape()
MAST_FAR.box(-0.07, 0, -0.07, 0.07, 5.4, 0.07, C['deepteal'], 0, 'du')


def bed(p, x0, z0, x1, z1, seed, tall=None):
    """Kerbstones round earth, in it what somebody waters each morning."""
    s, along = p.near, x1 - x0 > z1 - z0
    length, wide, h = (x1 - x0, z1 - z0, 0.3) if along else (z1 - z0, x1 - x0, 0.3)
    n = max(2, round(length / 1.2))
    for i in range(n):                      # black and white, like the town's kerbs
        a, b = length * i / n, length * (i + 1) / n
        c = C['chalk'] if i % 2 else tint(C['iron'], 0.9)
        for side in (0, wide - 0.14):
            q = (x0 + a, z0 + side, x0 + b, z0 + side + 0.14) if along else (x0 + side, z0 + a, x0 + side + 0.14, z0 + b)
            s.box(q[0], LEVEL, q[1], q[2], LEVEL + h, q[3], c, 0, 'd')
    for end in (0, length - 0.14):
        q = (x0 + end, z0 + 0.14, x0 + end + 0.14, z1 - 0.14) if along else (x0 + 0.14, z0 + end, x1 - 0.14, z0 + end + 0.14)
        s.box(q[0], LEVEL, q[1], q[2], LEVEL + h, q[3], C['chalk'], 0, 'd')
    s.face([(x0 + 0.1, LEVEL + 0.22, z0 + 0.1), (x0 + 0.1, LEVEL + 0.22, z1 - 0.1), (x1 - 0.1, LEVEL + 0.22, z1 - 0.1), (x1 - 0.1, LEVEL + 0.22, z0 + 0.1)], tint(C['earth'], 0.7))
    r, count = np.random.default_rng(seed), max(1, int(length / 1.05))
    middle = ((z0 + z1) / 2) if along else ((x0 + x1) / 2)
    for i in range(count):
        at = (x0 if along else z0) + length * (i + 0.5) / count
        x, z = (at, middle) if along else (middle, at)
        if tall is not None and i % 5 == 2:
            near, far = nature.planted(tall, seed + i)
            p.near.add(near, x, LEVEL + 0.2, z, 67 * i % 360, 0.8)
            p.far.add(far, x, LEVEL + 0.2, z, 67 * i % 360, 0.8)
        else:
            p.small.add(SHRUBS[(i * 3 + seed) % len(SHRUBS)], x, LEVEL + 0.2, z, 83 * i % 360, min(1.0, wide * 0.8) * r.uniform(0.9, 1.1))
    p.far.box(x0, LEVEL, z0, x1, LEVEL + 0.7, z1, tint(C['leaf'], 0.8), 0, 'd')
    p.solid('planter', x0, LEVEL, z0, x1, LEVEL + h, z1)


def shrub(seed):
    """Clipped, but not this month. Its flowers sit among the leaves."""
    s, r = Shape(), np.random.default_rng(seed)
    g = mix(C['leaf'], C['darkleaf'], r.random() * 0.8)
    s.blob(0, 0.3, 0, 0.4, 0.34, 0.4, tint(g, 0.95), seed, 0, 0.1, tint(g, 0.55), uv=nature.LEAF[0])
    s.leaves(0, 0.3, 0, 0.37, 0.31, 0.37, 58, 0.17, tint(g, 1.15), tint(g, 0.5), seed, -0.35)
    if FLOWERS[seed % 5]:
        s.leaves(0, 0.32, 0, 0.4, 0.34, 0.4, 16, 0.09, tint(FLOWERS[seed % 5], 1.1), FLOWERS[seed % 5], seed + 9, 0.05, wide=0.32)
    return s


def wall(p, x, z, yaw, length, colour, trim, adverts=(), height=1.85):
    """The compound's wall, which starts at (x, z) and runs to the right of who looks at its painted side."""
    s = corners.garden_wall(length, height, colour, trim, [])
    face, behind = Wall(s, length, 0.11, 0), Wall(s, 0, -0.11, 180)
    behind.rect(0, 0, length, 0.3, tint(mix(colour, trim, 0.4), 0.85), 0.012)
    for u, number in adverts:
        for side, k in ((face, 0), (behind, 2)):
            side.rect(u, 0.36, u + 2.45, 0.36 + 2.45 * 0.55, mix(C['cream'], WHITE, 0.6), 0.013, cut('board%d' % ((number + k) % 6), 0.012, 0.02, 0.988, 0.98))
    side = {0: (-1, 0), 180: (1, 0), 90: (0, 1), 270: (0, -1)}[yaw]        # from its right end as one sees it to its left
    end = (x + side[0] * length, z + side[1] * length)
    p.near.add(s, *{0: (end[0], LEVEL, z), 180: (end[0], LEVEL, z), 90: (x, LEVEL, end[1]), 270: (x, LEVEL, end[1])}[yaw], yaw)
    a, b = sorted((x, end[0])), sorted((z, end[1]))
    p.far.box(a[0] - 0.12, LEVEL, b[0] - 0.12, a[1] + 0.12, LEVEL + height, b[1] + 0.12, colour, 0, 'd')
    p.solid('yard wall', a[0] - 0.15, LEVEL, b[0] - 0.15, a[1] + 0.15, LEVEL + height + 0.1, b[1] + 0.15)


def lamp(p, x, z, yaw):
    p.things.append((x, z, yaw, MAST, MAST_FAR, None, (0.12, 5.2, 'lamp post'), 1, 'Lamp'))


def fire_buckets():
    """Sand for the worst day: every pump has these."""
    s = Shape()
    for x in (-0.75, 0.75):
        s.box(x - 0.03, 0, -0.03, x + 0.03, 1.35, 0.03, C['red'], 0, 'd')
    s.box(-0.8, 1.28, -0.04, 0.8, 1.36, 0.04, C['red'], 0)
    for i in range(4):
        x = -0.54 + i * 0.36
        s.rod((x, 1.3, 0), (x, 1.14, 0.02), 0.008, C['iron'], 3)
        s.tube(x, 0.84, 0.04, 1.1, 0.09, 0.135, C['red'], 9, False)
        s.tube(x, 1.05, 0.04, 1.06, 0.12, 0.12, C['sand'], 9)
        s.face([(x - 0.06, 0.92, 0.155), (x - 0.06, 1.01, 0.17), (x + 0.06, 1.01, 0.17), (x + 0.06, 0.92, 0.155)][::-1], C['white'])
    s.tube(1.05, 0, 0, 0.5, 0.085, 0.085, C['red'], 9, False)          # and an extinguisher
    s.tube(1.05, 0.5, 0, 0.58, 0.085, 0.03, C['black'], 9)
    s.rod((1.05, 0.55, 0), (1.17, 0.22, 0.05), 0.014, C['black'], 4)
    return s


def air_pump():
    """Free air, says the board; the hose hangs over its hook and one tyre is always waiting."""
    s = Shape()
    s.box(-0.28, 0, -0.2, 0.28, 1.15, 0.2, C['marigold'], 0.05, 'd')
    s.box(-0.2, 1.15, -0.14, 0.2, 1.5, 0.14, C['navy'], 0.04)
    ring = [(0.11 * math.cos(i * math.pi / 6), 0.11 * math.sin(i * math.pi / 6)) for i in range(12)]
    s.face([(a, 1.33 + b, 0.146) for a, b in ring], (0.95, 0.95, 0.86), material=LIGHTS)
    s.box(-0.008, 1.33, 0.15, 0.008, 1.42, 0.155, C['red'], 0)
    for k in range(14):                     # the hose in loops
        a, b = 2 * math.pi * k / 14, 2 * math.pi * (k + 1) / 14
        for q, w in ((0.2, 0.23), (0.235, 0.25)):
            s.rod((q * math.cos(a), 0.66 + q * math.sin(a), w), (q * math.cos(b), 0.66 + q * math.sin(b), w), 0.018, C['black'], 4)
    tyre(s, 0.45, 0, 0.27, lean=True)
    return s


def tyre(s, x, y, z, lean=False, r=0.32, colour=C['black']):
    """Flat on the ground, or leaning on what is behind it."""
    n = 12
    ring = [(math.cos(2 * math.pi * i / n), math.sin(2 * math.pi * i / n)) for i in range(n)]
    rows = [(0.93, 0.0), (1.0, 0.05), (1.0, 0.16), (0.93, 0.21), (0.6, 0.19), (0.6, 0.02)]
    if lean:
        rows.insert(0, rows[-1])            # one sees its lower side, too
    t = Shape()
    for (ra, ya), (rb, yb) in zip(rows, rows[1:]):
        for i in range(n):
            (a, b), (c, d) = ring[i], ring[(i + 1) % n]
            t.face([(r * ra * a, ya, r * ra * b), (r * rb * a, yb, r * rb * b), (r * rb * c, yb, r * rb * d), (r * ra * c, ya, r * ra * d)], colour)
    if lean:                                # its upper side turned to the front
        part = t.parts[next(iter(t.parts))]
        k = math.radians(-76)
        turn = lambda q: (q[0], q[1] * math.cos(k) + q[2] * math.sin(k), -q[1] * math.sin(k) + q[2] * math.cos(k))
        part.p, part.n = [(a, b - r * math.sin(k), c) for a, b, c in map(turn, part.p)], [turn(q) for q in part.n]
    s.add(t, x, y, z)


def tyre_stack(seed):
    """Sold by the piece; the lowest ones hold flowers, painted like a toy."""
    s = Shape()
    for x, z, n in ((0, 0, 5), (0.7, 0.1, 4), (0.36, 0.62, 3 + seed % 2)):
        for k in range(n):
            tyre(s, x + 0.02 * (k % 2), 0.21 * k, z, r=0.33, colour=tint(C['black'], 1 + 0.25 * (k % 2)))
    return s


def tyre_planter(seed):
    s, c = Shape(), [C['red'], C['butter'], C['sky'], C['white']][seed % 4]
    for k in range(2):
        tyre(s, 0, 0.21 * k, 0, r=0.36, colour=c if k else C['white'])
    s.add(shrub(seed * 2 + 1), 0, 0.3, 0, size=0.66)
    return s


def drums(seed):
    """Oil, and what became of it."""
    s = Shape()
    for i, (x, z) in enumerate(((0, 0), (0.66, 0.05), (0.3, 0.58))):
        c = [C['blue'], C['red'], C['butter'], C['deepteal']][(i + seed) % 4]
        s.tube(x, 0, z, 0.88, 0.29, 0.29, c, 12, False)
        for y in (0.0, 0.29, 0.58, 0.85):
            s.tube(x, y, z, y + 0.035, 0.3, 0.3, tint(c, 0.85), 12, y > 0.8, top_colour=tint(c, 0.6))
    s.box(-0.5, 0, 0.72, -0.14, 0.38, 0.9, C['red'], 0.04, 'd')             # a can with its handle
    s.box(-0.4, 0.38, 0.78, -0.22, 0.44, 0.84, C['black'], 0.01)
    return s


def waiting_shed(sign):
    """A tin roof, a bench, a water pot and somebody's newspaper."""
    s, wood = Shape(), mix(C['deepteal'], C['steel'], 0.3)
    for x in (-1.6, 1.6):
        s.rod((x, 0, -0.7), (x, 2.55, -0.7), 0.045, wood, 6)
        s.rod((x, 0, 0.75), (x, 2.2, 0.75), 0.04, wood, 6)
    corners.tin_roof(s, -1.9, 1.9, -0.95, 1.2, 2.66, 2.12, mix(C['terracotta'], C['chalk'], 0.2))
    s.add(corners.plank_bench(2.4), -0.2, 0, -0.35)
    s.box(-0.5, 0.47, -0.44, -0.12, 0.485, -0.2, C['chalk'], 0)
    s.box(1.12, 0, -0.62, 1.62, 0.55, -0.2, C['stone'], 0.02, 'd')
    s.blob(1.37, 0.74, -0.41, 0.2, 0.2, 0.2, C['terracotta'], 2, 1, 0.01)
    s.tube(1.37, 0.9, -0.41, 0.98, 0.09, 0.11, C['terracotta'], 8)
    s.tube(1.55, 0.55, -0.28, 0.68, 0.03, 0.036, C['steel'], 6)
    P.signboard(Wall(s, 1.5, 1.16, 0), 1.5, 2.14, 2.4, sign, 0.05)
    return s


def drying_rack(seed):
    """The wash's cloths, yellow and blue, and its buckets."""
    s, r = Shape(), np.random.default_rng(seed)
    for x in (-1.5, 1.5):
        s.rod((x, 0, 0), (x, 1.7, 0), 0.03, C['steel'], 5)
        s.rod((x, 0.02, -0.3), (x, 0.02, 0.3), 0.025, C['steel'], 4)
    for z, y in ((0, 1.68), (0, 1.2)):
        s.rod((-1.5, y, z), (1.5, y, z), 0.009, C['iron'], 3)
        x = -1.4
        while x < 1.0:
            w, h, c = r.uniform(0.26, 0.42), r.uniform(0.3, 0.42), [C['butter'], C['sky'], C['rose'], C['white']][r.integers(4)]
            q = [(x, y, z + 0.01), (x, y - h, z + 0.04), (x + w, y - h, z + 0.04), (x + w, y, z + 0.01)]
            s.face(q, c)
            s.face(q[::-1], tint(c, 0.9))
            x += w + r.uniform(0.03, 0.14)
    for i, c in enumerate((C['red'], C['blue'], C['green'])):
        s.tube(-0.9 + i * 0.42, 0, 0.55 + 0.1 * (i % 2), 0.3, 0.11, 0.155, c, 10, False)
        s.tube(-0.9 + i * 0.42, 0.24, 0.55 + 0.1 * (i % 2), 0.25, 0.14, 0.14, mix(C['water'], C['white'], 0.5), 10)
    return s


def water_tower():
    """A black tank on a brick base: the wash empties it by noon."""
    s = Shape()
    s.box(-0.85, 0, -0.85, 0.85, 1.9, 0.85, C['brick'], 0.03, 'd')
    s.box(-0.95, 1.9, -0.95, 0.95, 2.02, 0.95, C['concrete'], 0.03)
    s.tube(0, 2.02, 0, 3.35, 0.78, 0.78, C['tank'], 14, False)
    for k in range(4):
        s.tube(0, 2.2 + k * 0.3, 0, 2.26 + k * 0.3, 0.805, 0.805, tint(C['tank'], 1.2), 14, False)
    s.tube(0, 3.35, 0, 3.62, 0.78, 0.2, tint(C['tank'], 1.3), 14)
    s.rod((0.9, 2.15, 0.3), (0.9, 0.3, 0.3), 0.03, C['chalk'], 5)
    s.rod((0.76, 2.15, 0.3), (0.92, 2.15, 0.3), 0.03, C['chalk'], 5)
    return s


def grating(s, x, z0, z1):
    """A drain across the way in."""
    n = int((z1 - z0) / 1.0)
    for i in range(n):
        a, b = z0 + (z1 - z0) * i / n, z0 + (z1 - z0) * (i + 1) / n
        u0, v0, u1, v1 = cut('louvre')
        s.face([(x - 0.2, LEVEL + 0.012, a), (x - 0.2, LEVEL + 0.012, b), (x + 0.2, LEVEL + 0.012, b), (x + 0.2, LEVEL + 0.012, a)], tint(C['iron'], 1.1), [(u0, v0), (u1, v0), (u1, v1), (u0, v1)])


def garage():
    """Workshop and wash share a yard; between them one drinks tea until the car is ready."""
    p = Place('Kelbo Garage yard')
    wall(p, 160.0, 71.7, 180, 47.6, C['butter'], C['maroon'], [(3 + 5.9 * k, k) for k in range(7)])
    wall(p, 207.6, 16.3, 0, 47.6, C['sky'], C['deepteal'], [(3.2 + 5.9 * k, k + 3) for k in range(7)])
    wall(p, 207.6, 71.7, 270, 55.4, C['chalk'], C['brick'])
    bed(p, 158.5, 17.0, 159.7, 31.0, 3, nature.NARROW)
    bed(p, 158.5, 57.2, 159.7, 71.0, 4, nature.NARROW)
    bed(p, 166.5, 43.2, 178.0, 44.8, 5)
    lamp(p, 172.2, 44.0, 0)
    lamp(p, 159.1, 24.4, 90)
    lamp(p, 159.1, 64.0, 90)
    p.near.add(corners.tea_stall(), 192.5, LEVEL, 45.4, 270)
    p.far.add(shed_far(3.2, 2.4, 2.2, C['deepteal']), 192.5, LEVEL, 45.4)
    p.solid('tea stall wall', 191.7, LEVEL, 43.9, 194.0, 2.5, 46.9)
    p.point('Lamp tea stall', 191.0, 2.3, 45.4, reach=7)
    for x, z, yaw in ((188.6, 46.6, 0), (188.4, 43.6, 90)):
        p.small.add(corners.plank_bench(), x, LEVEL, z, yaw)
        p.solid('bench', x - (0.85 if yaw == 0 else 0.17), LEVEL, z - (0.17 if yaw == 0 else 0.85), x + (0.85 if yaw == 0 else 0.17), LEVEL + 0.47, z + (0.17 if yaw == 0 else 0.85))
    p.stand(life.SOLD[1], 187.0, 41.2, 30)
    p.stand(life.SOLD[3], 189.8, 41.0, 300)
    near, far = nature.planted(nature.ROUND, 1)
    ring = Shape()
    corners.platform(ring, 1.25)
    p.near.add(ring, 196.6, LEVEL, 41.4)
    p.near.add(near, 196.6, LEVEL + 0.42, 41.4, 30, 1.15)
    p.far.add(far, 196.6, LEVEL + 0.4, 41.4, 30, 1.15)
    p.solid('tree platform', 195.5, LEVEL, 40.3, 197.7, LEVEL + 0.5, 42.5)
    p.solid('tree trunk', 196.35, LEVEL, 41.15, 196.85, 3.0, 41.65)
    p.stand((tyre_stack(0), 'tyres', (0.75, 0.75), 1.05), 182.2, 21.0, 20)
    p.stand((drums(0), 'drums', (0.75, 0.75), 0.9), 181.6, 38.4, 70)
    p.stand((tyre_stack(1), 'tyres', (0.75, 0.75), 1.05), 183.0, 40.0, 190)
    for k, (x, z) in enumerate(((161.0, 31.4), (161.0, 56.6), (183.2, 22.9), (183.2, 37.1), (183.2, 49.9), (183.2, 64.1))):
        p.stand((PLANTERS[k % 4], 'planter', (0.36, 0.36), 0.8), x, z, 40 * k)
    p.stand((WATER, 'water tower', (0.95, 0.95), 3.6), 181.4, 67.0, 0)
    p.stand((drying_rack(2), 'drying rack', (1.5, 0.3), 1.7), 176.6, 66.6, 180)
    grating(p.near, 183.0, 52.2, 61.8)
    street.flags(p.small, (184.0, 4.6, 37.2), (184.0, 4.6, 49.8), 2, 0.7)
    cosy = ((184.2, 4.3, 37.6), (192.0, 2.7, 45.0)), ((184.2, 4.3, 49.4), (192.0, 2.7, 46.0))
    for k, (a, b) in enumerate(cosy):
        strings(p.small, a, b, k)
    p.stand(life.BIG[4], 176.2, 25.4, 62)          # next in line
    p.point('Lamp garage door', 183.0, 3.4, 30.0, reach=8)
    p.point('Lamp wash door', 183.0, 3.4, 57.0, reach=8)
    return p


def strings(s, a, b, seed, sag=0.4):
    life.hang(s, a, b, sag, steps=8)
    a, b = np.array(a, float), np.array(b, float)
    n = int(np.linalg.norm(b - a) / 0.75)
    for i in range(1, n):
        x, y, z = a + (b - a) * i / n - (0, sag * 4 * i / n * (1 - i / n) + 0.08, 0)
        life.bulb(s, x, y, z, [C['butter'], C['marigold'], C['butter'], C['red']][(i + seed) % 4])


def shed_far(w, h, d, colour):
    s = Shape()
    s.box(-w / 2, 0, -d / 2, w / 2, h, d / 2, colour, 0, 'd')
    return s


def pumps():
    """Velora Fuel: air, water, sand, shade, and a rickshaw that waits for its turn."""
    p = Place('Velora Fuel yard')
    wall(p, 158.3, 167.7, 180, 11.6, C['mint'], C['deepteal'], [(1.2, 5), (5.6, 1)])
    wall(p, 181.2, 167.7, 180, 17.2, C['mint'], C['deepteal'], [(1.4, 2), (6.6, 4), (12.2, 0)])
    bed(p, 158.5, 141.6, 159.7, 158.0, 6, nature.PALM)
    bed(p, 184.4, 138.2, 197.6, 139.4, 7)
    bed(p, 158.5, 138.2, 162.0, 140.6, 8)
    p.stand((fire_buckets(), 'fire buckets', (0.85, 0.15), 1.4), 167.6, 161.0, 180)
    p.stand((air_pump(), 'air pump', (0.35, 0.25), 1.5), 184.6, 162.4, 180)
    p.stand((waiting_shed(21), 'waiting shed', (1.65, 0.6), 2.2), 163.4, 163.6, 180)
    p.stand((drums(1), 'drums', (0.75, 0.75), 0.9), 183.0, 165.6, 100)
    p.stand(life.BIG[1], 188.2, 164.6, 95)
    for i in range(4):
        p.stand(life.TWO[(i * 2 + 1) % len(life.TWO)], 192.2 + 0.85 * i, 164.8, 176 + 3 * i)
    for k, (x, z) in enumerate(((169.3, 160.9), (181.9, 160.9), (197.2, 147), (197.2, 157))):
        p.stand((PLANTERS[(k + 1) % 4], 'planter', (0.36, 0.36), 0.8), x, z, 70 * k)
    lamp(p, 196.9, 140.8, 270)
    lamp(p, 159.2, 160.5, 90)
    for x in (167.5, 173, 178.5):
        for z in (149, 155):
            p.point('Lamp pumps', x, 4.5, z, reach=8.5, cool=0.7)
    p.point('Lamp office', 175.5, 2.4, 160.4, reach=6)
    p.point('Lamp charger', 192.2, 2.3, 152, reach=5, cool=1)
    strings(p.small, (164.2, 4.6, 158.2), (170.2, 3.2, 161.2), 1)
    strings(p.small, (181.8, 4.6, 158.2), (180.8, 3.2, 161.2), 2)
    return p


def used_cars():
    """Beside Velora Motors stands what others have driven, below flags and bulbs."""
    p = Place('Velora Motors yard')
    wall(p, 230.4, 177.7, 180, 17.2, C['chalk'], C['navy'], [(1.2, 5), (5.4, 3), (9.8, 5)])
    wall(p, 247.7, 177.7, 270, 38.0, C['chalk'], C['navy'], [(2.4 + 6.1 * k, k + 1) for k in range(6)])
    bed(p, 201.0, 138.2, 215.4, 139.4, 9)
    bed(p, 228.6, 138.2, 247.0, 139.4, 10)
    for i, z in enumerate((151.0, 154.6, 158.2, 161.8, 165.4, 169.0)):
        p.stand(life.BIG[(2, 4, 5, 3, 6, 2)[i]], 243.6, z, 270)
        price_card(p.small, 240.9, z)
    for z in (149.2, 160.0, 171.0):
        for x in (240.0, 247.3):
            p.near.tube(x, LEVEL, z, 4.0, 0.05, 0.04, C['navy'], 6)
            p.solid('flag pole', x - 0.05, LEVEL, z - 0.05, x + 0.05, 4.0, z + 0.05)
        street.flags(p.small, (240.0, 3.95, z), (247.3, 3.95, z), int(z), 0.4)
    for x in (240.0, 247.3):
        for a, b in ((149.2, 160.0), (160.0, 171.0)):
            strings(p.small, (x, 3.9, a), (x, 3.9, b), int(x), 0.6)
    for z in (154.6, 165.4):
        p.point('Lamp used cars', 242.5, 3.6, z, reach=8)
    for x in (210.6, 219.4):                    # beside the door
        p.stand((POT, 'planter', (0.4, 0.4), 1.5), x, 151.9, 0)
    for i in range(4):
        p.stand(life.TWO[(i * 3) % 6], 203.8 + 0.9 * i, 151.4, 4 * i - 6)
    for x in (204, 210, 220, 226):
        p.point('Lamp showroom', x, 3.3, 151.2, reach=7.5, cool=0.5)
    lamp(p, 231.6, 141.0, 180)
    p.stand((waiting_shed(18), 'waiting shed', (1.65, 0.6), 2.2), 236.4, 175.4, 180)
    return p


def price_card(s, x, z):
    """On a stick before each bonnet."""
    s.rod((x, LEVEL, z), (x, 0.95, z), 0.015, C['steel'], 4)
    w = Wall(s, x - 0.012, z - 0.22, 270)
    w.rect(0, 0.8, 0.44, 1.12, C['butter'])
    w.rect(0.05, 0.87, 0.39, 1.05, C['red'], 0.004)
    Wall(s, x + 0.012, z + 0.22, 90).rect(0, 0.8, 0.44, 1.12, C['butter'])


def bikes():
    """Before Dureru Zudo Rezad riders show each other their machines."""
    p = Place('Dureru Zudo Rezad yard')
    bed(p, -197.0, 278.2, -181.6, 279.4, 11)
    bed(p, -166.4, 278.2, -161.0, 279.4, 12)
    wall(p, -160.3, 317.6, 270, 38.0, C['sand'], C['black'], [(2.4 + 6.1 * k, k + 2) for k in range(6)])
    for i in range(7):
        p.stand(life.TWO[i % 6], -194.2 + 1.15 * i, 290.6, 8)
    for x in (-184.6, -175.4):
        p.stand((POT, 'planter', (0.4, 0.4), 1.5), x, 291.9, 0)
    for x in (-191, -184, -176, -169):
        p.point('Lamp showroom', x, 3.3, 291.2, reach=7.5, cool=0.5)
    p.stand((tyre_stack(2), 'tyres', (0.75, 0.75), 1.05), -164.0, 290.4, 0)
    p.stand(life.SOLD[2], -163.4, 286.6, 200)
    lamp(p, -197.0, 284.0, 90)
    return p


def south_pump():
    p = Place('South Approach Fuel yard')
    wall(p, 195.7, -300.3, 270, 31.4, C['peach'], C['brick'], [(2.2 + 6.1 * k, k) for k in range(5)])
    wall(p, 195.7, -331.7, 0, 37.0, C['peach'], C['brick'], [(2.2 + 6.1 * k, k + 2) for k in range(6)])
    bed(p, 158.5, -331.0, 159.7, -327.6, 13)
    bed(p, 164.0, -301.8, 190.0, -300.6, 14)
    p.stand((fire_buckets(), 'fire buckets', (0.85, 0.15), 1.4), 181.6, -325.2, 0)
    p.stand((air_pump(), 'air pump', (0.35, 0.25), 1.5), 170.2, -328.6, 0)
    p.stand((drums(2), 'drums', (0.75, 0.75), 0.9), 193.8, -321.6, 20)
    p.stand((waiting_shed(22), 'waiting shed', (1.65, 0.6), 2.2), 166.0, -328.8, 0)
    for i in range(3):
        p.stand(life.TWO[i * 2], 173.6 + 0.9 * i, -328.8, 4 * i)
    for x in (174, 181):
        p.point('Lamp pumps', x, 4.5, -316, reach=8.5, cool=0.7)
    lamp(p, 159.1, -304.4, 90)
    return p


def big_pot():
    s = Shape()
    s.tube(0, 0, 0, 0.55, 0.27, 0.38, C['chalk'], 12, False)
    s.tube(0, 0.55, 0, 0.62, 0.42, 0.42, C['chalk'], 12, top_colour=C['earth'])
    s.rod((0, 0.6, 0), (0, 0.95, 0), 0.04, C['bark'], 5)
    for y, r in ((1.1, 0.36), (1.5, 0.25)):
        s.blob(0, y, 0, r, r * 0.86, r, C['darkleaf'], 3, 1, 0.04, uv=nature.LEAF[0])
        s.leaves(0, y, 0, r, r * 0.86, r, 26, 0.16, C['leaf'], C['darkleaf'], 4, -1)
    return s


SHRUBS = [shrub(k) for k in range(7)]
PLANTERS = [tyre_planter(k) for k in range(4)]
POT, WATER = big_pot(), water_tower()


def all_yards():
    return [garage(), pumps(), used_cars(), bikes(), south_pump()]
