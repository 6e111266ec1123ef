"""What work, waiting and selling leave on the widest forecourts, where nobody drives. Each is a file of its own, which can change without its part of the town."""
import math
from . import forecourts, life, parts as P, street, wares
from .glb import Node
from .mesh import Shape, Wall
from .palette import C, mix, tint
from .place import Place
from .plan import LEVEL, LOTS

NEAR, SMALL = 95, 60        # metres from which nobody misses them
PAINT = LEVEL + 0.012


class Yard(Place):
    """Draws into nodes of its own, and so into no part of the town."""

    def __init__(self, lot):
        super().__init__(lot)
        x0, z0, x1, z1 = LOTS[lot]['box']
        self.middle, self.large, self.little = ((x0 + x1) / 2, LEVEL, (z0 + z1) / 2), Shape(), Shape()
        name = lot.replace(' ', '-') + '-forecourt'
        self.moving[name] = [Node(f'{lot} large', self.large, self.middle, hide_beyond=NEAR, vanishes=1), Node(f'{lot} small', self.little, self.middle, hide_beyond=SMALL, vanishes=1)]

    def put_down(self, shape, x, z, yaw=0, solid=None, small=False, y=0.0, size=1.0):
        """In the town's places; solid: its name, half width, half length and height."""
        (self.little if small else self.large).add(shape, x - self.middle[0], y, z - self.middle[2], yaw, size)
        if solid:
            name, across, along, height = solid
            if abs(yaw % 180 - 90) < 45:
                across, along = along, across
            self.solid(name, x - across, LEVEL, z - along, x + across, LEVEL + height, z + along)

    def park(self, thing, x, z, yaw):
        car, name, (across, along), height = thing
        self.things.append((x, z, yaw, car, None, None, None))
        if abs(yaw % 180 - 90) < 45:
            across, along = along, across
        self.solid(name, x - across, LEVEL, z - along, x + across, LEVEL + height, z + along)

    def line(self, points, colour=C['chalk'], width=0.12, wide=False):
        """Paint on the ground; wide: one sees it from farther off."""
        for (ax, az), (bx, bz) in zip(points, points[1:]):
            long = math.dist((ax, az), (bx, bz))
            u, v = (bx - ax) / long, (bz - az) / long
            a, b, half = (ax - self.middle[0], az - self.middle[2]), (bx - self.middle[0], bz - self.middle[2]), width / 2
            (self.large if wide else self.little).face([(a[0] - v * half, PAINT - LEVEL, a[1] + u * half), (b[0] - v * half, PAINT - LEVEL, b[1] + u * half),
                              (b[0] + v * half, PAINT - LEVEL, b[1] - u * half), (a[0] + v * half, PAINT - LEVEL, a[1] - u * half)], tint(colour, 0.9), normal=(0, 1, 0))

    def arrow(self, x, z, yaw, colour=C['chalk']):
        s, c = math.sin(math.radians(yaw)), math.cos(math.radians(yaw))
        at = lambda ahead, right: (x - self.middle[0] + s * ahead + c * right, PAINT - LEVEL, z - self.middle[2] + c * ahead - s * right)
        for corners_ in ([(-1.2, -0.09), (0.3, -0.09), (0.3, 0.09), (-1.2, 0.09)], [(0.3, -0.34), (1.1, 0), (0.3, 0.34)]):
            self.little.face([at(*q) for q in corners_], tint(colour, 0.9), normal=(0, 1, 0))

    def flags(self, a, b, seed, sag=0.5):
        """From corner to corner, above all roofs of cars."""
        off = self.middle
        street.flags(self.little, (a[0] - off[0], a[1], a[2] - off[2]), (b[0] - off[0], b[1], b[2] - off[2]), seed, sag)

    def bulbs(self, a, b, seed, sag=0.5):
        off = self.middle
        forecourts.strings(self.little, (a[0] - off[0], a[1], a[2] - off[2]), (b[0] - off[0], b[1], b[2] - off[2]), seed, sag)


def tent(wide, deep, cloth, other, high=2.9):
    """Striped cloth on four painted poles, scalloped at its rim: whoever sells something puts one up."""
    s, n = Shape(), 8
    for x in (-wide / 2, wide / 2):
        for z in (-deep / 2, deep / 2):
            s.rod((x, 0, z), (x, high - 0.45, z), 0.035, C['steel'], 6)
            s.tube(x, 0, z, 0.1, 0.2, 0.17, C['stone'], 8)
    ridge, eaves = high, high - 0.5
    for i in range(n):
        a, b, c = -wide / 2 + wide * i / n, -wide / 2 + wide * (i + 1) / n, cloth if i % 2 else other
        for side in (-1, 1):
            top, low = [(a, ridge, 0), (b, ridge, 0)], [(b, eaves, side * deep / 2), (a, eaves, side * deep / 2)]
            hem = [(b, eaves, side * deep / 2), ((a + b) / 2, eaves - 0.32, side * deep / 2), (a, eaves, side * deep / 2)]
            for face in (top + low, hem):
                face = face if side > 0 else face[::-1]
                s.face(face[::-1], c)
                s.face(face, tint(c, 0.6))
    for side in (-1, 1):        # its ends
        x = side * wide / 2
        face = [(x, eaves, -deep / 2), (x, ridge, 0), (x, eaves, deep / 2)]
        s.face(face, tint(other, 0.9 if side < 0 else 0.7))
        s.face(face[::-1], tint(other, 0.7 if side < 0 else 0.9))
    return s


def rope(s, posts, colour):
    """Brass posts and a rope, which keeps fingers off new paint."""
    for x, z in posts:
        s.tube(x, 0, z, 0.05, 0.16, 0.15, C['ochre'], 8)
        s.rod((x, 0, z), (x, 0.92, z), 0.022, C['ochre'], 6)
        s.blob(x, 0.95, z, 0.04, 0.04, 0.04, C['ochre'], 0, 0, 0)
    for (ax, az), (bx, bz) in zip(posts, posts[1:]):
        life.hang(s, (ax, 0.88, az), (bx, 0.88, bz), 0.22, colour, 6, 0.018)


def stage():
    """This month's car on a red carpet, still below its satin: it is shown on Sunday."""
    s = Shape()
    s.box(-1.8, 0, -3.0, 1.8, 0.14, 3.0, C['maroon'], 0, 'd')
    s.box(-1.55, 0.14, -2.8, 1.55, 0.15, 2.8, C['red'], 0, 'd')
    outline = [(-2.25, 0.2), (-2.2, 0.82), (-1.3, 0.98), (-0.85, 1.42), (0.5, 1.46), (1.15, 1.02), (2.1, 0.84), (2.2, 0.2)]      # along the car: where, and how high
    sides = [(-1.0, 0.16), (-0.9, 0.75), (-0.62, 1.0), (0.62, 1.0), (0.9, 0.75), (1.0, 0.16)]                                    # across: where, and the share of that height
    points = [(x, 0.15 + max(0.02, high * share), z) for z, high in outline for x, share in sides]
    wide = len(sides)
    tris = [t for i in range(len(outline) - 1) for j in range(wide - 1) for k in [i * wide + j] for t in ((k, k + wide, k + wide + 1), (k, k + wide + 1, k + 1))]
    normals = []
    for x, y, z in points:
        n = (x * 0.9, 0.35 + y * 0.5, z * 0.3)
        normals.append(tuple(c / math.hypot(*n) for c in n))
    s.mesh(points, normals, [tint(C['navy'], 0.7 + 0.45 * p[1]) for p in points], tris)
    for x0, z0, x1, z1 in ((-0.1, -2.2, 0.1, 2.1), (-0.95, -0.3, 0.95, -0.1)):      # its ribbon
        s.box(x0, 1.4, max(z0, -0.8), x1, 1.63, min(z1, 0.45), C['marigold'], 0, 'd')
    rope(s, [(-2.3, -3.2), (-2.3, 3.2), (2.3, 3.2), (2.3, -3.2)], C['maroon'])
    return s


def chairs(colour, count, apart=0.72):
    s = Shape()
    for i in range(count):
        wares.chair(s, (i - (count - 1) / 2) * apart, 0.08 * (i % 2), 6 - 5 * (i % 3), colour)
    return s


def counter(cloth, sign):
    """A table in its cloth, with leaflets, sweets for whoever signs, and a name."""
    s = Shape()
    s.box(-0.9, 0, -0.35, 0.9, 0.78, 0.35, cloth, 0.03, 'd')
    s.box(-0.94, 0.78, -0.39, 0.94, 0.81, 0.39, tint(cloth, 1.25), 0.01)
    for i, x in enumerate((-0.62, -0.4, -0.18)):
        s.box(x - 0.09, 0.81, -0.1, x + 0.09, 0.83 + 0.02 * i, 0.16, (C['white'], C['sky'], C['butter'])[i], 0)
    s.tube(0.42, 0.81, 0.02, 0.85, 0.2, 0.22, C['steel'], 10)
    for i in range(7):
        s.blob(0.42 + 0.11 * math.cos(i * 1.05), 0.89, 0.02 + 0.11 * math.sin(i * 1.05), 0.05, 0.045, 0.05, (C['marigold'], C['butter'])[i % 2], i, 0, 0)
    P.signboard(Wall(s, 0.8, 0.36, 0), 0.8, 0.32, 1.5, sign, 0.02)
    return s


def hoist():
    """Three poles, a chain and the engine that hangs from it."""
    s = Shape()
    top = (0, 2.7, 0)
    for i in range(3):
        a = i * 2.094 + 0.5
        s.rod((1.15 * math.cos(a), 0, 1.15 * math.sin(a)), top, 0.045, C['steel'], 6)
    s.rod(top, (0, 1.45, 0), 0.018, C['iron'], 4)
    s.box(-0.09, 2.0, -0.07, 0.09, 2.28, 0.07, C['marigold'], 0.03)
    s.box(-0.32, 0.85, -0.2, 0.32, 1.28, 0.2, tint(C['steel'], 0.6), 0.04)
    s.box(-0.26, 1.28, -0.12, 0.26, 1.38, 0.12, tint(C['steel'], 0.95), 0.03)
    s.tube(0.0, 0.74, 0.0, 0.85, 0.2, 0.24, tint(C['iron'], 0.9), 8)
    for i in range(4):
        s.rod((-0.22 + i * 0.145, 1.1, 0.18), (-0.22 + i * 0.145, 0.92, 0.36), 0.035, mix(C['brick'], C['iron'], 0.5), 5)
    s.box(-0.34, 0, -0.3, 0.34, 0.07, 0.3, tint(C['iron'], 0.7), 0.02, 'd')       # the tray below, for its oil
    return s


def bench():
    """Where everything is taken apart: a vice, tins, spanners on a board, and a radio."""
    s, wood = Shape(), mix(C['wood'], C['iron'], 0.25)
    s.box(-1.2, 0.82, -0.34, 1.2, 0.9, 0.34, wood, 0.015)
    for x in (-1.1, 1.1):
        for z in (-0.26, 0.26):
            s.box(x - 0.04, 0, z - 0.04, x + 0.04, 0.82, z + 0.04, wood, 0, 'du')
    s.box(-1.12, 0.26, -0.28, 1.12, 0.3, 0.28, wood, 0)
    for i, c in enumerate((C['red'], C['butter'], C['deepteal'], C['blue'])):
        s.tube(-0.8 + i * 0.5, 0.3, 0, 0.56, 0.12, 0.12, c, 8, top_colour=tint(c, 0.6))
    s.box(-0.98, 0.9, 0.02, -0.7, 1.06, 0.2, C['blue'], 0.02)
    s.box(-0.9, 1.06, -0.06, -0.78, 1.16, 0.3, C['steel'], 0.02)
    s.box(0.1, 0.9, -0.22, 0.52, 1.12, -0.08, C['red'], 0.03)                     # the radio
    s.box(0.15, 0.95, -0.079, 0.3, 1.07, -0.07, C['black'], 0)
    s.rod((0.48, 1.1, -0.15), (0.66, 1.5, -0.2), 0.006, C['steel'], 3)
    s.box(-1.2, 0.9, -0.36, 1.2, 1.75, -0.32, tint(C['wood'], 1.1), 0.01)
    for i in range(9):
        long = 0.18 + 0.03 * i
        s.box(-1.05 + i * 0.24, 1.62 - long, -0.315, -1.02 + i * 0.24, 1.62, -0.3, C['steel'], 0, 's')
        s.blob(-1.035 + i * 0.24, 1.62, -0.305, 0.035, 0.035, 0.012, C['steel'], 0, 0, 0)
    return s


def panels():
    """Doors and bonnets that wait for their cars."""
    s = Shape()
    for i, c in enumerate((C['white'], C['red'], C['navy'], C['butter'], C['steel'])):
        x, lean = -1.5 + i * 0.72, 0.22
        outline = [(0, 0), (0.92, 0), (0.98, 0.42), (0.8, 0.62), (0.62, 1.05), (0.12, 1.05), (0, 0.62)]
        face = [(x + u, v, 0.34 - lean * v - 0.05 * i % 0.1) for u, v in outline]
        s.face(face, tint(c, 0.95))
        s.face(face[::-1], tint(c, 0.55))
        glass = [(x + u, v, 0.352 - lean * v - 0.05 * i % 0.1) for u, v in ((0.12, 0.66), (0.72, 0.66), (0.57, 0.98), (0.18, 0.98))]
        s.face(glass, C['black'])
    return s


def scrap():
    """Rims, silencers and a bumper: somebody will want them."""
    s = Shape()
    for k, (x, z) in enumerate(((0, 0), (0.62, 0.12), (0.25, 0.5))):
        for i in range(2 + k % 2):
            forecourts.tyre(s, x, 0.2 * i, z, r=0.3, colour=tint(C['steel'], 0.55 + 0.1 * i))
    s.rod((-0.7, 0.08, -0.4), (0.7, 0.12, -0.5), 0.09, mix(C['brick'], C['iron'], 0.5), 7)
    s.rod((0.7, 0.12, -0.5), (1.25, 0.14, -0.45), 0.035, mix(C['brick'], C['steel'], 0.5), 5)
    s.box(-0.9, 0.0, 0.85, 0.9, 0.16, 0.98, C['chalk'], 0.05)
    return s


def cover():
    """A sheet tied over a barrow whose owner has gone home, lumpy with what it keeps dry."""
    s, cloth, wide, deep, low = Shape(), mix(C['blue'], C['steel'], 0.35), 1.02, 0.64, 0.74
    across, along = 9, 5
    point = lambda i, j: (2 * i / across - 1, 2 * j / along - 1)
    rise = lambda u, v: 0.6 * (1 - u ** 6) ** 0.5 * (1 - v ** 6) ** 0.5 * (0.93 + 0.07 * math.sin(7 * u + 2) * math.cos(5 * v))
    points = [(wide * u, low + rise(u, v), deep * v) for i in range(across + 1) for j in range(along + 1) for u, v in [point(i, j)]]
    tris = [t for i in range(across) for j in range(along) for a in [i * (along + 1) + j] for t in ((a, a + 1, a + along + 2), (a, a + along + 2, a + along + 1))]
    normals = []
    for i in range(across + 1):
        for j in range(along + 1):
            u, v = point(i, j)
            n = (u ** 5 * 1.4, 1.0 - 0.6 * max(abs(u), abs(v)) ** 4, v ** 5 * 1.4)
            length = math.hypot(*n)
            normals.append(tuple(c / length for c in n))
    s.mesh(points, normals, [tint(cloth, 0.75 + 0.3 * (p[1] - low) / 0.5) for p in points], tris)
    for u in (-0.45, 0.45):             # its ropes
        last = None
        for k in range(9):
            v = 2 * k / 8 - 1
            now = (wide * u, low + rise(u, v) + 0.012, deep * v * 1.01)
            if last: s.rod(last, now, 0.014, C['jute'], 4)
            last = now
    return s


def bucket():
    """Full, below the spout of a hand pump."""
    s = Shape()
    s.tube(0, 0, 0, 0.34, 0.15, 0.2, C['blue'], 12, False)
    s.tube(0, 0.33, 0, 0.36, 0.21, 0.21, tint(C['blue'], 0.8), 12, top_colour=mix(C['water'], C['white'], 0.45))
    last = None
    for k in range(7):
        a = math.pi * k / 6
        now = (0.2 * math.cos(a), 0.34 + 0.05 * math.sin(a), 0.2 * math.sin(a))
        if last: s.rod(last, now, 0.008, C['steel'], 4)
        last = now
    return s


def garage():
    """Between the two ways in, which meet along the street: a tarpaulin over the bench, a rickshaw on its jack, doors without cars."""
    p = Yard('kelbo garage')
    for name, shape in (('barrow-cover', cover()), ('bucket', bucket())):      # scenes put them where they belong
        p.moving[name] = [Node(name, shape, hide_beyond=SMALL, vanishes=1)]
    p.put_down(tent(5.2, 3.6, C['sky'], C['chalk'], 3.0), 173.6, 39.4)
    for x, z in ((171.0, 37.6), (176.2, 37.6), (171.0, 41.2), (176.2, 41.2)):
        p.solid('awning pole', x - 0.06, LEVEL, z - 0.06, x + 0.06, 2.5, z + 0.06)
    p.put_down(bench(), 173.4, 40.4, 180, ('table', 1.2, 0.36, 1.0))
    p.put_down(hoist(), 178.2, 39.4, 0, ('drums', 0.6, 0.6, 1.3))
    p.park(life.BIG[0], 180.4, 40.6, 172)
    p.put_down(panels(), 171.6, 46.2, 0, ('wares', 1.9, 0.25, 1.0))
    p.put_down(scrap(), 167.4, 47.6, 30, ('tyres', 0.8, 0.7, 0.6))
    p.park(life.BIG[3], 181.4, 49.2, 4)
    p.put_down(forecourts.drums(3), 175.4, 47.0, 40, ('drums', 0.75, 0.75, 0.9), True)
    p.put_down(chairs(C['blue'], 3), 178.6, 46.6, 200, ('wares', 1.0, 0.3, 0.5), True)
    for z, colour in ((30.0, C['butter']), (57.0, C['sky'])):      # which way to which door
        for x in (163.0, 170.0, 177.0):
            p.arrow(x, z, 90, colour)
        for side in (-4.2, 4.2):
            p.line([(160.5, z + side), (182.5, z + side)], colour)
    for k, (a, b) in enumerate((((160.2, 4.6, 24.6), (184.0, 4.6, 24.2)), ((160.2, 4.6, 36.0), (184.0, 4.6, 36.6)), ((160.2, 4.6, 51.0), (184.0, 4.6, 50.4)), ((160.2, 4.6, 63.4), (184.0, 4.6, 63.6)))):
        p.flags(a, b, k * 3, 0.9)
    for x, z in ((160.2, 24.6), (160.2, 36.0), (160.2, 51.0), (160.2, 63.4)):
        p.large.rod((x - p.middle[0], 0, z - p.middle[2]), (x - p.middle[0], 4.65, z - p.middle[2]), 0.05, C['deepteal'], 6)
        p.solid('flag pole', x - 0.06, LEVEL, z - 0.06, x + 0.06, 4.6, z + 0.06)
    return p


def fuel():
    """Rickshaws queue for gas, somebody presses cane, and flags run from the roof to the street."""
    p = Yard('velora fuel')
    for i, k in enumerate((0, 1, 0)):
        p.park(life.BIG[k], 161.0, 144.4 + 3.3 * i, 180 + 3 * (i % 2))
    for i, (a, b) in enumerate((((160.4, 5.0, 141.4), (164.4, 4.5, 146.2)), ((164.4, 4.5, 146.2), (173.0, 5.2, 139.4)), ((173.0, 5.2, 139.4), (181.6, 4.5, 146.2)), ((181.6, 4.5, 146.2), (196.4, 5.0, 141.2)))):
        p.flags(a, b, i * 2, 0.6)
    p.large.rod((173.0 - p.middle[0], 0, 139.4 - p.middle[2]), (173.0 - p.middle[0], 5.3, 139.4 - p.middle[2]), 0.06, C['deepteal'], 6)
    p.solid('flag pole', 172.94, LEVEL, 139.34, 173.06, 5.2, 139.46)
    p.put_down(nature_ring(), 173.0, 139.4, 0, ('planter', 0.8, 0.8, 0.4))
    p.put_down(tent(3.4, 2.4, C['marigold'], C['cream'], 2.8), 186.8, 143.0)
    for x in (185.1, 188.5):
        for z in (141.8, 144.2):
            p.solid('awning pole', x - 0.06, LEVEL, z - 0.06, x + 0.06, 2.3, z + 0.06)
    p.put_down(counter(C['mint'], 21), 186.8, 143.2, 180, ('table', 0.95, 0.4, 0.8))
    p.put_down(chairs(C['red'], 3), 186.8, 144.3, 180, None, True)
    for x, yaw in ((166.6, 0), (181.4, 180), (189.5, 0)):
        p.arrow(x, 143.6, yaw)
        p.line([(x - 1.5, 146.4), (x - 1.5, 157.6)])
        p.line([(x + 1.5, 146.4), (x + 1.5, 157.6)])
    return p


def nature_ring():
    """Kerbstones round a post, with flowers."""
    s = Shape()
    s.tube(0, 0, 0, 0.34, 0.8, 0.78, C['chalk'], 12, top_colour=tint(C['earth'], 0.7))
    for i in range(5):
        s.add(forecourts.SHRUBS[i % len(forecourts.SHRUBS)], 0.48 * math.cos(i * 1.257), 0.28, 0.48 * math.sin(i * 1.257), 70 * i, 0.55)
    return s


def motors():
    """The month's car on its carpet, a tent where one signs, and chairs for the whole family."""
    p = Yard('velora motors')
    p.put_down(stage(), 206.4, 145.4, 205, ('parked car', 1.9, 3.1, 1.6))
    p.put_down(tent(4.4, 3.2, C['maroon'], C['butter'], 3.1), 235.2, 145.2)
    for x in (233.0, 237.4):
        for z in (143.6, 146.8):
            p.solid('awning pole', x - 0.06, LEVEL, z - 0.06, x + 0.06, 2.6, z + 0.06)
    p.put_down(counter(C['maroon'], 18), 235.2, 145.6, 180, ('table', 0.95, 0.4, 0.8))
    p.put_down(chairs(C['white'], 4), 235.0, 149.0, 180, ('wares', 1.5, 0.3, 0.5), True)
    for i, x in enumerate((203.0, 208.6, 214.0, 230.0)):
        p.put_down(wares.banner((C['navy'], C['maroon'], C['deepteal'], C['marigold'])[i], 18), x, 140.4, 180, ('flag pole', 0.08, 0.08, 3.9))
    for i, (a, b) in enumerate((((201.5, 4.6, 139.0), (212.0, 4.2, 152.6)), ((228.5, 4.6, 139.0), (218.0, 4.2, 152.6)))):
        p.flags(a, b, i * 3, 0.5)
    for x in (219.0, 225.0):
        p.line([(x, 147.4), (x, 152.0)])
    return p


def filled(yards):
    """Without nodes that nothing was put into."""
    for yard in yards:
        kept = {name: [node for node in nodes if node.children or node.shape.triangles()] for name, nodes in yard.moving.items()}
        yard.moving = {name: nodes for name, nodes in kept.items() if nodes}
    return yards


def all_yards():
    return filled([garage(), fuel(), motors()])
