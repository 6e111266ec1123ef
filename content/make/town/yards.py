"""Places that were nothing but ground, or a bare wall: what people have left there since. Files of their own, as in `busy`."""
import math
from . import farms, forecourts, life, parked, parts as P, street, wares
from .busy import SMALL, Yard, chairs, filled, tent
from .glb import Node
from .grounds import HEDGES, HEDGE_HEIGHT
from .mesh import Shape, Wall
from .palette import C, mix, tint
from .plan import LEVEL, TOWN


def post(p, x, z, height, colour):
    p.large.rod((x - p.middle[0], 0, z - p.middle[2]), (x - p.middle[0], height, z - p.middle[2]), 0.05, colour, 6)
    p.solid('flag pole', x - 0.06, LEVEL, z - 0.06, x + 0.06, height, z + 0.06)


def pennants(p, spots, height, colour, seed=0):
    """Poles, and flags from one to the next."""
    for x, z in spots:
        post(p, x, z, height, colour)
    for k, ((ax, az), (bx, bz)) in enumerate(zip(spots, spots[1:])):
        p.flags((ax, height, az), (bx, height, bz), k + seed, 0.5)


def ring(x, z, r, start=0, end=360, steps=24):
    turns = [math.radians(start + (end - start) * k / steps) for k in range(steps + 1)]
    return [(x + r * math.sin(a), z + r * math.cos(a)) for a in turns]


def container(colour, number):
    """It came by ship, and now keeps ramps and cones."""
    s = Shape()
    s.box(-3.03, 0.1, -1.22, 3.03, 2.6, 1.22, colour, 0.03)
    for x in (-2.9, 2.9):
        for z in (-1.1, 1.1):
            s.box(x - 0.1, 0, z - 0.1, x + 0.1, 0.1, z + 0.1, C['iron'], 0, 'd')
    for side in (Wall(s, 3.0, 1.225, 0), Wall(s, -3.0, -1.225, 180)):
        for k in range(5):
            side.rect(k * 1.2, 0.24, k * 1.2 + 1.2, 2.48, tint(colour, 1.1), 0.004, P.cut('tin'))
        P.wall_paint(side, 1.5, 0.55, 3.0, number)
    doors = Wall(s, 3.035, -1.2, 270)
    for u in (0.3, 0.9, 1.5, 2.1):
        doors.box(u - 0.02, 0.2, u + 0.02, 2.5, 0, 0.05, C['steel'], 0)
    return s


def arch():
    """Full of air, above the start."""
    s = Shape()
    for x in (-4.4, 4.4):
        for k in range(6):
            s.tube(x, 0.72 * k, 0, 0.72 * k + 0.72, 0.42, 0.42, (C['red'], C['white'])[k % 2], 10, k == 5)
    s.box(-4.8, 4.1, -0.42, 4.8, 5.1, 0.42, C['red'], 0.15)
    for side in (Wall(s, 4.4, 0.43, 0), Wall(s, -4.4, -0.43, 180)):
        for k in range(9):
            side.rect(k * 0.98, 4.25, k * 0.98 + 0.98, 4.95, (1, 1, 1), 0.004, P.cut('checks', 0, 0, 1, 0.7))
    return s


def tyre_wall(r, start, end):
    """Two high, red and white, in a bend round its own middle."""
    s = Shape()
    for i, (x, z) in enumerate(ring(0, 0, r, start, end, round(math.radians(end - start) * r / 0.86))):
        for k in range(2):
            forecourts.tyre(s, x, 0.21 * k, z, r=0.42, colour=(C['red'], C['white'])[(i + k) % 2])
    return s


def steps():
    """Three rows for whoever watches."""
    s = Shape()
    for row in range(3):
        s.box(-5, 0.4 * row, -0.8 - 0.8 * row, 5, 0.4 * row + 0.4, 0.8 - 0.8 * row, (C['sky'], C['butter'], C['coral'])[row], 0.03, 'd')
    return s


def stunts():
    """Paint and rubber on the ground; along the fence containers, seats and flags."""
    p = Yard('stunt yard')
    for r, width, colour in ((9.0, 0.5, C['marigold']), (10.0, 0.3, C['red'])):
        p.line(ring(272, -328, r), colour, width, True)
    way = [(236, -356)] + [(x, z) for x, _, z in next(a for a in TOWN['activities'] if a['kind'] == 'StuntRun')['coins']]
    for (ax, az), (bx, bz) in zip(way, way[1:]):        # dashes from coin to coin
        long = math.dist((ax, az), (bx, bz))
        for k in range(1, int(long / 5)):
            u, v = k * 5 / long, (k * 5 + 2.4) / long
            p.line([(ax + (bx - ax) * u, az + (bz - az) * u), (ax + (bx - ax) * v, az + (bz - az) * v)], C['blue'], 0.45, True)
    for x, z, r, a, b in ((258, -346, 7, 20, 250), (286, -336, 5.5, 150, 400), (246, -318, 6, 250, 470), (296, -310, 7, 200, 330)):
        for k in (0, 1.5):          # both rear tyres
            p.line(ring(x, z, r + k, a, b, 18), mix(C['black'], C['stone'], 0.4), 0.24)
    for x in (234.2, 237.8):
        p.line([(x, -360), (x, -350)], C['chalk'], 0.2)
    for z in (-360, -359.2):
        p.line([(234.2, z), (237.8, z)], C['chalk'], 0.3)
    for x, z, yaw in ((236, -347, 0), (243, -340, 40), (260, -312, 35), (284, -300, 90), (291, -341, 200), (270, -355, 250)):
        p.arrow(x, z, yaw, C['chalk'])
    tyres = Shape()                 # the island that one circles round
    for k in range(9):
        a = k * 0.698
        for i in range(3):
            forecourts.tyre(tyres, 1.25 * math.cos(a), 0.21 * i, 1.25 * math.sin(a), r=0.42, colour=(C['red'], C['white'], C['blue'])[(k + i) % 3])
    p.put_down(tyres, 272, -328, 0, ('tyres', 1.6, 1.6, 0.8))
    p.put_down(wares.banner(C['red'], 28), 272, -328)
    for x, z, start, end in ((266, -340, 150, 240), (285, -315, 330, 420), (258, -321, 250, 320)):
        p.put_down(tyre_wall(5, start, end), x, z)
        for a, b in ring(x, z, 5, start, end, 5):
            p.solid('tyres', a - 0.6, LEVEL, b - 0.6, a + 0.6, LEVEL + 0.42, b + 0.6)
    p.put_down(arch(), 237.6, -353.4, 32)
    for side in (-4.4, 4.4):
        x, z = 237.6 + side * math.cos(math.radians(32)), -353.4 - side * math.sin(math.radians(32))
        p.solid('arch', x - 0.42, LEVEL, z - 0.42, x + 0.42, 4.3, z + 0.42)
    for i, (x, z, yaw) in enumerate(((306.4, -287.4, 0), (306.4, -290.2, 0), (227, -287.6, 90), (306.8, -367, 0))):
        p.put_down(container((C['blue'], C['coral'], C['deepteal'], C['marigold'])[i], i), x, z, yaw, ('container', 3.05, 1.25, 2.6))
    p.put_down(container(C['butter'], 4), 306.4, -288.8, 0, y=2.6)
    p.put_down(steps(), 307.4, -338, 270, ('stand steps', 5, 2.0, 1.2))
    p.put_down(steps(), 282, -368.4, 0, ('stand steps', 5, 2.0, 1.2))
    p.put_down(tent(4.4, 3.0, C['red'], C['white'], 3.0), 252.4, -286.2)
    for x in (250.2, 254.6):
        for z in (-287.7, -284.7):
            p.solid('awning pole', x - 0.06, LEVEL, z - 0.06, x + 0.06, 2.5, z + 0.06)
    p.put_down(chairs(C['blue'], 4), 252.4, -286.2, 180, None, True)
    for k, x in enumerate((243, 276, 298)):
        p.put_down(street.hoarding(k + 1), x, -371.9 if k % 2 else -282.4, 0 if k % 2 else 180)
    pennants(p, [(311.4, z) for z in (-370.6, -352, -330, -308, -293)], 4.4, C['red'])
    pennants(p, [(x, -371.4) for x in (223, 245, 267, 289, 311.4)], 4.4, C['red'], 2)
    return p


def tractor():
    """It pulls out whoever is stuck, and has often been so itself."""
    s, red = Shape(), C['red']
    for x in (-0.78, 0.78):
        parked.tyre(s, x, 0.74, -0.62, 0.74, 0.19, C['butter'])
        parked.tyre(s, x * 0.86, 0.42, 1.32, 0.42, 0.11, C['butter'])
        s.box(x - 0.24, 1.42, -1.2, x + 0.24, 1.5, 0.02, red, 0.03)
    s.box(-0.3, 0.72, 0.1, 0.3, 1.36, 1.72, red, 0.07)
    s.box(-0.25, 0.8, 1.72, 0.25, 1.28, 1.75, C['iron'], 0.01)
    for x in (-0.36, 0.36):
        s.blob(x, 1.12, 1.66, 0.09, 0.09, 0.07, C['white'], 0, 0, 0)
    s.box(-0.26, 0.55, -1.0, 0.26, 0.86, 0.2, C['iron'], 0.03)
    s.box(-0.27, 1.12, -0.78, 0.27, 1.2, -0.34, C['black'], 0.03)
    s.box(-0.27, 1.2, -0.84, 0.27, 1.56, -0.76, C['black'], 0.03)
    s.rod((0, 1.3, 0.12), (0, 1.55, -0.08), 0.025, C['iron'], 5)
    s.tube(0, 1.55, -0.1, 1.58, 0.2, 0.2, C['black'], 10)
    s.rod((0.18, 1.3, 1.0), (0.18, 2.15, 1.0), 0.035, C['iron'], 6)
    return s


def mud():
    """Its western side, where the village watches: flags, seats under cloth, straw, and the tractor."""
    p = Yard('mud field')
    pennants(p, [(-14.4, z) for z in (-50, -61, -72, -84, -96, -108)], 3.4, C['wood'])
    pennants(p, [(x, -110) for x in (-14.4, -3, 9, 21.6)], 3.4, C['wood'], 3)
    p.put_down(tractor(), -16.8, -76.4, 78, ('tractor', 1.0, 1.7, 1.7))
    p.put_down(tent(5.0, 3.2, C['marigold'], C['white'], 3.0), -18.2, -66.4, 90)
    for x in (-19.8, -16.6):
        for z in (-68.9, -63.9):
            p.solid('awning pole', x - 0.06, LEVEL, z - 0.06, x + 0.06, 2.5, z + 0.06)
    p.put_down(chairs(C['red'], 5), -17.8, -66.4, 90, ('wares', 1.7, 0.3, 0.5), True)
    for k, z in enumerate((-56.6, -86.8)):
        p.put_down(street.hoarding(3 * k), -18.4, z, 90, ('hoarding', 2.3, 0.2, 6.2))
    p.put_down(farms.stacks(1), -19.6, -95.4, 70, ('straw', 1.7, 1.7, 3.2))
    for k, (x, z) in enumerate(((-15.2, -101.8), (-15.4, -53), (3.4, -111.2), (14.8, -111.2))):
        p.put_down(forecourts.tyre_stack(k), x, z, 40 * k, ('tyres', 0.7, 0.7, 0.9))
    return p


def bikes():
    """Behind the motorcycles' showroom: what the school painted, and what waits to be repaired."""
    p = Yard('dureru zudo rezad')
    x1, z1 = -165, 315
    back, brick = Wall(p.large, x1 - p.middle[0], z1 - p.middle[2], 0), mix(C['clay'], C['black'], 0.4)
    back.rect(0, 0, 30, 0.9, brick, 0.012)
    for u in (0, 7.4, 14.84, 22.3, 29.68):
        back.box(u, 0, u + 0.32, 7.6, 0, 0.1, brick, 0, drop='du')
    back.rect(0, 4.05, 30, 4.25, brick, 0.02)
    P.mural(back, 0.8, 1.5, 6.2, 1), P.wall_paint(back, 23.4, 1.2, 4.4, 2)
    back.rect(8.6, 0.1, 12.6, 3.3, (1, 1, 1), 0.016, P.cut('shutter1'))
    back.box(8.3, 3.3, 12.9, 3.5, 0, 0.5, C['terracotta'], 0.02)
    back.rect(16.4, 0.1, 17.4, 2.3, (1, 1, 1), 0.016, P.cut('door1'))
    for k, u in enumerate((1.8, 5.0, 16.4, 19.6, 24.4, 27.4)):
        P.flat_window(back, u, 5.0, 1.2, 1.4, k, C['cream'])
    for u in (18.4, 20.0):
        P.cooler(back, u, 2.4)
    for u in (7.1, 22.0):
        P.pipe(back, u, 7.4, C['chalk'])
    for thing, x, z, yaw, solid in ((forecourts.tyre_stack(2), -170.6, 315.8, 0, ('tyres', 0.7, 0.6, 1.0)), (forecourts.drums(1), -183.2, 316, 30, ('drums', 0.7, 0.7, 0.9)),
                                    (wares.rope_bed(1), -190.4, 316.2, 90, ('rope bed', 0.45, 0.9, 0.5)), (wares.tea_corner(2), -187.4, 316.4, 0, ('table', 0.5, 0.45, 0.6)),
                                    (life.TWO[1][0], -179.6, 316.2, 200, ('parked frame', 0.3, 0.9, 1.0)), (life.TWO[4][0], -180.9, 316.2, 190, ('parked frame', 0.3, 0.9, 1.0))):
        p.put_down(thing, x, z, yaw, solid)
    return p


def leaves(seed):
    """What the shears have missed on three metres of a hedge."""
    s = Shape()
    for k in range(6):
        for y, high, wide, count in ((0.68, 0.27, 0.38, 15), (0.34, 0.34, 0.4, 9)):
            s.leaves(k * 0.5 - 1.25, HEDGE_HEIGHT * y, 0, 0.42, HEDGE_HEIGHT * high, wide, count, 0.2, tint(C['leaf'], 1.05), tint(C['darkleaf'], 0.95), seed * 12 + 2 * k + (y > 0.5), -0.6)
    return s


def hedges():
    """The park's hedges have their leaves in a file of their own: one sees them from near by only."""
    p, looks, twigs = Yard('kelbo park'), [leaves(k) for k in range(3)], []
    for ax, az, bx, bz in HEDGES:
        long, yaw = math.dist((ax, az), (bx, bz)), 0 if az == bz else 90
        count = round(long / 3)
        for i in range(count):
            t = (i + 0.5) / count
            twigs.append(Node('Leaves', looks[i % 3], (round(ax + (bx - ax) * t - p.middle[0], 3), 0, round(az + (bz - az) * t - p.middle[2], 3)), yaw + 180 * (i % 2), joined=1))
    p.moving['kelbo-park-hedges'] = [Node('Park hedges', None, p.middle, children=twigs, hide_beyond=SMALL, vanishes=1)]
    return p


def all_yards():
    return filled([stunts(), mud(), bikes(), hedges()])
