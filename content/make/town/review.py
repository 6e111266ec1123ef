"""The grounds of the review scenes: a test track, a country road for the weather, a yard for the bus. They stand in the same
land as the town, but no player ever comes there."""
import math
import numpy as np
from . import ambient, houses, nature, shops, street
from .glb import Node
from .ground import noise
from .mesh import Shape
from .palette import C, mix, tint
from .plan import WORLD

TRACK = {box[0]: box[1:7] for box in WORLD['scenes']['scenes/FleetReview']['boxes']}
LANES = (-95, -62, -29, -12)        # z of their middles: crashes, handling, frames, start
PAINT, ASPHALT = 0.012, mix(C['asphalt'], C['stone'], 0.08)
LAND = -0.04


def worn(x, z): return tint(ASPHALT, 1 + 0.08 * noise(x * 2, z * 2))


def grass(x, z): return mix(C['grass'], C['drygrass'], 0.45 + 0.4 * noise(x, z))


def sheet(s, x0, z0, x1, z1, y, step, material, colour):
    """Level ground with a corner every so many metres."""
    xs, zs = (np.linspace(a, b, max(2, round((b - a) / step) + 1)) for a, b in ((x0, x1), (z0, z1)))
    points, n = [(float(x), y, float(z)) for z in zs for x in xs], len(xs)
    tris = []
    for j in range(len(zs) - 1):
        for i in range(n - 1):
            a = j * n + i
            tris += [(a, a + n, a + n + 1), (a, a + n + 1, a + 1)]
    s.mesh(points, [(0, 1, 0)] * len(points), [colour(x, z) for x, _, z in points], tris, material)


def around(s, x0, z0, x1, z1, reach, step):
    """Land on all sides of a rectangle."""
    a, b, c, d = x0 - reach, z0 - reach, x1 + reach, z1 + reach
    for box in ((a, b, c, z0), (a, z1, c, d), (a, z0, x0, z1), (x1, z0, c, z1)):
        sheet(s, *box, LAND, step, 'grass', grass)


def stripe(s, x0, z0, x1, z1, colour=C['line'], y=PAINT):
    s.face([(x0, y, z0), (x0, y, z1), (x1, y, z1), (x1, y, z0)], colour, material='asphalt')


def trees(s, spots, seed, near=lambda x, z: False):
    """Whole ones where somebody comes close, else what one sees of them from afar."""
    r = np.random.default_rng(seed)
    for x, z in spots:
        kind = (nature.ROUND, nature.ROUND, nature.ROUND, nature.NARROW, nature.FLAME, nature.PALM)[r.integers(6)]
        whole, far = nature.planted(kind, int(r.integers(6)))
        s.add(whole if near(x, z) else far, x, LAND, z, float(r.uniform(0, 360)), float(r.uniform(0.9, 1.5)))


def row(x0, x1, z, step, seed, wild=5.0):
    r = np.random.default_rng(seed)
    return [(x + r.uniform(-wild, wild), z + r.uniform(-wild, wild)) for x in np.arange(x0, x1, step)]


def track():
    """A line every 50 m, a red and white post at every second one; the wall, the line of cars and the pump."""
    land, s, things = Shape(), Shape(), Shape()
    x0, _, z0, x1, _, z1 = TRACK['Review asphalt road']
    around(land, x0, z0, x1, z1, 430, 70)
    sheet(s, x0, z0, x1, z1, 0.0, 20, 'asphalt', worn)
    for z in LANES:
        for side in (-3.8, 3.8):
            stripe(s, x0, z + side - 0.07, x1, z + side + 0.07)
    for k, x in enumerate(range(int(x0) + 50, int(x1), 50)):
        stripe(s, x - 0.12, z0 + 16, x + 0.12, -7.5)
        if k % 2:
            for z in (-7, z0 + 15):
                for i in range(4):
                    things.tube(x, i * 0.3, z, i * 0.3 + 0.3, 0.07, 0.07, C['white'] if i % 2 else C['red'], 8, i == 3)
    wall = TRACK['Impact wall']
    things.box(*wall, C['concrete'], 0.06, 'd')
    for i in range(8):
        things.box(wall[0] - 0.012, 0.9, wall[2] + i, wall[0], 1.5, wall[2] + i + 1, C['chalk'] if i % 2 else C['red'], 0, 'e')
    for z in (wall[2] - 1.2, wall[5] + 1.2):        # straw beside it
        for x in np.arange(wall[0] - 14, wall[0] + 8, 1.7):
            things.box(x, 0, z - 0.45, x + 1.55, 0.8, z + 0.45, tint(C['jute'], 0.9 + 0.2 * (math.sin(x * 7) * 0.5 + 0.5)), 0.08, 'd')
    line = TRACK['Line-up floor']
    sheet(s, line[0], line[2], line[3], line[5], PAINT, 12, 'asphalt', lambda x, z: tint(C['concrete'], 0.82 + 0.05 * noise(x * 3, z * 3)))
    for x in np.arange(line[0], line[3] + 1, 8.0):
        stripe(s, x - 0.06, line[2] + 1, x + 0.06, line[5] - 1, y=PAINT * 2)
    bay = TRACK['Fuel bay forecourt']
    sheet(s, bay[0], bay[2], bay[3], bay[5], PAINT, 6, 'asphalt', lambda x, z: tint(C['concrete'], 0.9 + 0.04 * noise(x * 4, z * 4)))
    shops.pump(things, -20.4, 36, 1, 21)        # under the open sky: one looks at cars from above
    shops.price_board(things, -9.5, 42.5, 21, (shops.LITRE,) * 3)
    office = houses.dress([40, 31, 66, 41, 6.8], 180, 'shop', 12)
    things.add(office.near).add(office.small)
    for i, (x, z) in enumerate(((30, 30), (72, 30), (-40, 32), (-4, 46))):
        things.add(street.lamp(), x, 0, z, 180)
    for x in (34, 70):
        things.add(street.bench(), x, 0, 27.5, 180)
    trees(things, row(x0, x1, 74, 17, 5) + row(x0, x1, 96, 26, 6) + row(x0, x1, -136, 19, 7) + row(x0, x1, -158, 28, 8), 9, lambda x, z: -90 < x < 110 and 60 < z < 85)
    ambient.bake([things], 0.0)
    return [Node('Land', land), Node('Asphalt', s), Node('Things', things)]


def weather():
    """A road between fields, with a farm to which a storm comes."""
    road, land, things = Shape(), Shape(), Shape()
    sheet(road, -4, -60, 4, 230, 0.0, 10, 'road', lambda x, z: tint((1, 1, 1), 0.92 + 0.08 * noise(x * 5, z * 3)))
    for z in np.arange(-58, 228, 6.0):
        stripe(land, -0.06, z, 0.06, z + 2.6)
    for side in (-1, 1):
        stripe(land, min(side * 3.7, side * 3.82), -60, max(side * 3.7, side * 3.82), 230)
        edge = sorted((side * 4, side * 7))
        sheet(land, edge[0], -60, edge[1], 230, LAND / 2, 5, 'earth', lambda x, z: mix(C['earth'], C['drygrass'], 0.4 + 0.3 * noise(x * 9, z * 5)))
        crops = [('grass', mix(C['butter'], C['lime'], 0.35)), ('earth', tint(C['earth'], 1.05)), ('grass', tint(C['leaf'], 1.1)), ('grass', mix(C['sand'], C['ochre'], 0.35)), ('grass', mix(C['darkleaf'], C['leaf'], 0.4))]
        for k, z in enumerate(range(-60, 230, 29)):
            material, colour = crops[(k + (side > 0) * 2) % len(crops)]
            edge = sorted((side * 7, side * 180))
            sheet(land, edge[0], z, edge[1], z + 29, LAND, 12, material, lambda x, z, c=colour: tint(c, 1 + 0.1 * noise(x * 3, z * 3)))
    around(land, -180, -60, 180, 230, 430, 60)
    farm = houses.dress([12, 34, 22, 44, 6.8], 270, 'home', 21)
    things.add(farm.near).add(farm.small)
    things.add(street.cow(2)[0], 27, 0, 29, 60)
    for x, z, size in ((25, 40, 2.6), (28.5, 44, 2.1)):        # stacks of straw
        things.tube(x, 0, z, size * 0.7, size * 0.62, size * 0.7, C['jute'], 14, False)
        things.tube(x, size * 0.7, z, size * 1.35, size * 0.74, 0.05, tint(C['jute'], 0.85), 14, False)
    street.fence(things, 9.5, 26, 9.5, 50, 0, 1.1, C['wood'])
    street.fence(things, 9.5, 26, 32, 26, 0, 1.1, C['wood'])
    poles = [(-6.2, float(z)) for z in range(-38, 220, 32)]
    for i, (x, z) in enumerate(poles):
        things.add(street.pole(), x, 0, z, 0)
        if i:
            street.wires(things, poles[i - 1], 0, (x, z), 0)
    close = lambda x, z: z < 75 and abs(x) < 40
    spots = [(-11, 8), (-16, 21), (-9.5, 36), (-22, 47), (10.5, 14), (17, 20), (24, 49), (31, 36), (-13, 62), (11, 66)]
    spots += row(-170, 170, 118, 15, 3, 8) + row(-170, 170, 165, 17, 4, 10) + [(x, z) for z, x in row(20, 200, -62, 22, 11, 9)] + [(x, z) for z, x in row(20, 200, 66, 22, 12, 9)]
    trees(things, spots, 14, close)
    for i, z in enumerate(range(-6, 60, 9)):
        nature.bush(things, 7.6 + (i % 3) * 0.5, 0, z + 2.5, i, 0.9)
        nature.bush(things, -8.4 - (i % 2) * 0.6, 0, z, i + 20, 0.8)
    ambient.bake([things], 0.0)
    return [Node('Road', road), Node('Land', land), Node('Things', things), Node('Funnel', funnel(0, C['steel'])), Node('Condensation', funnel(1, C['steel']))]


def funnel(outer, colour):
    """Cloud that is drawn down to the ground, wound round itself. Its foot stands at the origin, its top is above every picture."""
    s, rows, sides = Shape(), 48, 30
    points, normals, colours, tris = [], [], [], []
    for j in range(rows + 1):
        t = j / rows
        radius = (0.8 + 5 * t ** 1.5 + 20 * t ** 4) * (1.28 if outer else 1)
        cx, cz = 1.5 * math.sin(t * 3.6), 0.9 * math.sin(t * 2.5 + 1)
        for i in range(sides):
            a = i / sides * 2 * math.pi
            swirl = math.sin(a * 3 + t * 44 + outer) + 0.6 * math.sin(a * 5 - t * 61)
            r = radius * (1 + 0.07 * swirl)
            points.append((cx + r * math.cos(a), 66 * t, cz + r * math.sin(a)))
            normals.append((math.cos(a), 0.0, math.sin(a)))
            colours.append(tint(colour, (0.42 + 0.2 * t) * (1 + 0.14 * swirl)))
    for j in range(rows):
        for i in range(sides):
            a, b = j * sides + i, j * sides + (i + 1) % sides
            tris += [(a, a + sides, b + sides), (a, b + sides, b)]
    s.mesh(points, normals, colours, tris, 'glass' if outer else 'asphalt')
    return s


def yard():
    """A depot: asphalt between a wall and trees."""
    s, things = Shape(), Shape()
    around(s, -40, -40, 40, 40, 550, 70)
    sheet(s, -40, -40, 40, 40, 0.0, 8, 'asphalt', worn)
    for x in (-12, -4, 4, 12):
        stripe(s, x - 0.08, -9, x + 0.08, 9)
    office = houses.dress([-38, 41, -6, 53, 6.8], 180, 'shop', 5)
    things.add(office.near).add(office.small)
    shed = houses.dress([16, -38, 38, -27, 6.8], 0, 'home', 8)
    things.add(shed.near).add(shed.small)
    for x, z, yaw in ((-22, 14, 180), (20, 14, 180), (-20, -16, 0), (8, -22, 0)):
        things.add(street.lamp(), x, 0, z, yaw)
    things.add(street.bench(), -20, 0, 38, 180).add(street.tea_kiosk(4), 14, 0, 26, 180)
    trees(things, row(-60, 80, 64, 11, 2, 4) + row(-60, 80, -50, 11, 3, 4) + [(x, z) for z, x in row(-45, 45, 50, 12, 4, 4) + row(-45, 45, -50, 12, 5, 4)], 6, lambda x, z: z > 20 and abs(x) < 50)
    ambient.bake([things], 0.0)
    return [Node('Yard', s), Node('Things', things)]


def grounds():
    yield 'track', track()
    yield 'weather', weather()
    yield 'yard', yard()
