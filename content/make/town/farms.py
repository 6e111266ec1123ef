"""What stands in the fields round the town: farmsteads, straw, cane, a pump, and somebody in old clothes against the crows."""
import numpy as np
from shapely.geometry import Point
from shapely.prepared import prep
from . import fields, life, nature, street
from .mesh import Shape, Wall
from .palette import C, mix, tint
from .parts import WHITE, cut
from .plan import LEVEL, cell_of

TILLED = ('Neighbourhood', 'Centre', 'Market', 'East')
MUD = [mix(C['earth'], C['sand'], 0.45), mix(C['clay'], C['sand'], 0.6), C['sky'], C['cream'], mix(C['mint'], C['cream'], 0.4)]


def farmstead(seed):
    """Two rooms below tiles, a verandah, the cow's lean-to, and what the year has left before the door."""
    s, far, r = Shape(), Shape(), np.random.default_rng(seed)
    c, trim = MUD[seed % len(MUD)], [C['blue'], C['green'], C['maroon']][seed % 3]
    w, d, h, rise = r.uniform(5.6, 7.4), 4.2, 2.5, 1.5
    front = Wall(s, w / 2, d / 2, 0)
    s.box(-w / 2, 0, -d / 2, w / 2, h, d / 2, c, 0, 'd')
    for yaw, x, z, length in ((0, w / 2, d / 2, w), (180, -w / 2, -d / 2, w), (90, w / 2, -d / 2, d), (270, -w / 2, d / 2, d)):
        Wall(s, x, z, yaw).rect(0, 0, length, 0.6, tint(mix(c, trim, 0.45), 0.8), 0.012)
    front.rect(w * 0.42, 0.02, w * 0.42 + 1.0, 2.0, WHITE, 0.02, cut('door%d' % (seed % 6)))
    for u in (w * 0.14, w * 0.76):
        front.rect(u, 0.95, u + 0.9, 2.0, WHITE, 0.02, cut('window%d' % (seed % 10)))
    for shape in (s, far):
        tiles = C['terracotta'] if seed % 4 else C['steel']
        a, b = w / 2 + 0.4, d / 2 + 0.45
        shape.face([(-a, h - 0.15, b), (a, h - 0.15, b), (a, h + rise, 0), (-a, h + rise, 0)], tiles)
        shape.face([(a, h - 0.15, -b), (-a, h - 0.15, -b), (-a, h + rise, 0), (a, h + rise, 0)], tint(tiles, 0.85))
        for x, order in ((-w / 2, 1), (w / 2, -1)):
            shape.face([(x, h, -d / 2), (x, h, d / 2), (x, h + rise * 0.88, 0)][::-order], tint(c, 0.95))
    s.face([(-w / 2 - 0.4, h - 0.2, d / 2), (w / 2 + 0.4, h - 0.2, d / 2), (w / 2 + 0.4, h - 0.62, d / 2 + 1.9), (-w / 2 - 0.4, h - 0.62, d / 2 + 1.9)][::-1], tint(C['jute'], 0.9))
    s.face([(-w / 2 - 0.4, h - 0.22, d / 2), (w / 2 + 0.4, h - 0.22, d / 2), (w / 2 + 0.4, h - 0.64, d / 2 + 1.9), (-w / 2 - 0.4, h - 0.64, d / 2 + 1.9)], tint(C['jute'], 0.5))
    for x in (-w / 2, 0, w / 2):
        s.rod((x, 0, d / 2 + 1.75), (x, h - 0.6, d / 2 + 1.75), 0.06, C['wood'], 5)
    straw(s, w / 2 + 2.6, -0.6, 0.8)
    body, head, neck = street.cow(seed)
    s.add(Shape().add(body).add(head, neck[0], neck[1] - 0.1, neck[2], 20), -w / 2 - 2.2, 0, 0.8, 60)
    s.tube(w / 2 + 1.2, 0, d / 2 + 2.2, 0.75, 0.8, 0.8, C['stone'], 12, top_colour=C['water'])
    far.box(-w / 2, 0, -d / 2, w / 2, h, d / 2, c, 0, 'du')
    return s, far


def straw(s, x, z, size=1.0):
    """Built round a pole, pointed against the rain."""
    c = mix(C['sand'], C['butter'], 0.4)
    s.tube(x, 0, z, 1.9 * size, 1.35 * size, 1.6 * size, c, 11, False)
    s.tube(x, 1.9 * size, z, 3.3 * size, 1.7 * size, 0.1, tint(c, 1.05), 11, False)
    s.rod((x, 3.2 * size, z), (x, 3.8 * size, z), 0.03, C['wood'], 4)


def stacks(seed):
    s = Shape()
    straw(s, 0, 0)
    straw(s, 2.9, 1.2, 0.75)
    return s


def scarecrow(seed):
    s, c = Shape(), [C['red'], C['blue'], C['marigold']][seed % 3]
    s.rod((0, 0, 0), (0, 1.75, 0), 0.03, C['wood'], 5)
    s.rod((-0.75, 1.32, 0), (0.75, 1.32, 0), 0.025, C['wood'], 5)
    for z, k in ((0.05, 1), (-0.05, 0.8)):
        q = [(-0.7, 1.36, z), (-0.26, 0.6, z), (0.26, 0.6, z), (0.7, 1.36, z)]
        s.face(q if z < 0 else q[::-1], tint(c, k))
    s.blob(0, 1.66, 0, 0.14, 0.16, 0.14, C['jute'], 1, 1, 0.03)
    s.tube(0, 1.74, 0, 1.77, 0.24, 0.24, C['sand'], 9)
    s.tube(0, 1.77, 0, 1.93, 0.13, 0.1, C['sand'], 9)
    return s


def cane(seed):
    """Sugar cane, higher than a man."""
    s, far = Shape(), Shape()
    for k in range(4):
        z = -4.5 + 3 * k
        s.box(-7, 0, z - 0.8, 7, 1.5, z + 0.8, tint(C['palmleaf'], 0.55), 0, 'd')
        for i in range(9):
            s.leaves(-6.3 + i * 1.58, 1.4, z, 0.75, 0.2, 0.75, 13, 1.05, tint(C['lime'], 1.05), tint(C['palmleaf'], 0.65), seed + k * 9 + i, 0)
    far.box(-7, 0, -5.3, 7, 2.0, 5.3, tint(C['lime'], 0.8), 0, 'd')
    return s, far


def well(seed):
    """A pump house; its water runs into a tank and on into the furrows."""
    s = Shape()
    s.box(-1.1, 0, -1.1, 1.1, 2.1, 1.1, C['chalk'], 0.03, 'd')
    s.box(-1.25, 2.1, -1.25, 1.25, 2.22, 1.25, C['concrete'], 0.02)
    Wall(s, 0.5, 1.1, 0).rect(0, 0.02, 0.9, 1.85, WHITE, 0.012, cut('door1'))
    s.rod((0.9, 0.95, 1.0), (0.9, 0.95, 2.0), 0.07, C['blue'], 7)
    s.rod((0.9, 0.95, 2.0), (0.9, 0.42, 2.35), 0.06, mix(C['water'], C['white'], 0.6), 6)
    s.box(0.0, 0, 1.7, 2.4, 0.5, 3.3, C['concrete'], 0.03, 'd')
    s.face([(0.12, 0.505, 1.82), (0.12, 0.505, 3.18), (2.28, 0.505, 3.18), (2.28, 0.505, 1.82)], C['water'])
    return s


FARMS, CANE = [farmstead(k) for k in range(5)], [cane(k) for k in range(2)]
SMALL = [(stacks(0), 'straw', (1.6, 1.6), 3), (scarecrow(0), None, None, 0), (well(0), 'pump house', (1.1, 1.1), 2.2), (scarecrow(1), None, None, 0), (life.COWS[1][0], 'cow', (0.4, 0.95), 1.4)]


def beside(put, x, z, yaw, boxes):
    """What is solid round something that stands there: name, x0, z0, x1, z1 as seen from it, height."""
    across, along = {0: (1, 0), 90: (0, -1), 180: (-1, 0), 270: (0, 1)}[yaw]
    for name, x0, z0, x1, z1, high in boxes:
        (a, c), (b, d) = (sorted(ends) for ends in zip(*((x + u * across - v * along, z + u * along + v * across) for u, v in ((x0, z0), (x1, z1)))))
        put.solid(name, [a, LEVEL, b, c, LEVEL + high, d])


def before_door(seed):
    """Of a farmstead."""
    side = np.random.default_rng(seed).uniform(5.6, 7.4) / 2    # its first number is the width
    return (('water tank', side + 0.5, 3.6, side + 1.9, 5.0, 0.75), ('straw', side + 1.45, -1.75, side + 3.75, 0.55, 2.0), ('cow', -side - 2.9, -0.7, -side - 1.5, 0.7, 1.4))


def nobody(*_):
    """What lies far from all ways isn't worth its room on the GPU."""


def scatter(put, ground):
    """Two things for most fields; farmsteads stand under a tree."""
    land, r = prep(fields.free_land().buffer(-3)), np.random.default_rng(57)
    for k, x, z, part in ((*cell, part) for cell in fields.cells() for part in (0.26, 0.72)):
        a, b, roll = x + fields.WIDE * (part + r.uniform(-0.1, 0.1)), z + fields.DEEP * r.uniform(0.3, 0.7), r.random()
        stand = put if cell_of(a, b) in TILLED else nobody
        if not land.contains(Point(a, b).buffer(7 if roll < 0.4 else 2)) or not ground.free(a, b, 6 if roll < 0.4 else 2, 6):
            continue
        if roll < 0.14:
            kind = int(r.integers(len(FARMS)))
            near, far = FARMS[kind]
            yaw = int(r.choice([0, 90, 180, 270]))
            stand(a, b, yaw, near, far, None, ((3.6, 2.2), 4, 'farm wall'))
            if stand is put:
                beside(put, a, b, yaw, before_door(kind))
            shade = nature.planted(nature.ROUND, int(r.integers(6)))
            stand(a - 5.5, b - 4.5, int(r.integers(360)), *shade, None, (0.22, 2.4, 'tree trunk'), 1.25)
        elif roll < 0.4:
            near, far = CANE[int(r.integers(2))]
            stand(a, b, 90 * int(r.integers(2)), near, far, None, ((7, 5.3), 1.6, 'cane'))
        elif roll < 0.85:
            shape, name, half, h = SMALL[int(r.integers(len(SMALL)))]
            yaw = int(r.choice([0, 90, 180, 270]))
            stand(a, b, yaw, shape, None, None, (half, h, name) if name else None)
            if stand is put and name == 'pump house':
                beside(put, a, b, yaw, [('water tank', 0, 1.7, 2.4, 3.3, 0.5)])
        ground.take(a, b, 4)
