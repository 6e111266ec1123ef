"""What a day leaves at the roadside: parked two-wheelers, wares, tea corners, wires to every house, strings over the street."""
import math
import numpy as np
from . import kerb, parked, street, wares
from .mesh import LIGHTS, Shape
from .palette import C, tint
from .plan import TOWN, fronts



def grazing(seed):
    """A cow that has stopped here, her head low or turned to the traffic."""
    body, head, neck = street.cow(seed)
    return Shape().add(body).add(head, neck[0], neck[1] - 0.12 * seed, neck[2], 25 - 30 * seed)


# Half width, floor, rear, top, front of what fills the simpler look, below and above: its panels leave gaps, and the meadow would be seen through the doors.
FILLED = dict(saloon=((0.62, 0.24, -1.9, 0.74, 1.8), (0.56, 0.74, -0.9, 1.24, 0.4)), minivan=((0.62, 0.24, -1.5, 0.94, 1.1), (0.55, 0.94, -1.4, 1.42, 0.9)))


class Kerb:
    """A vehicle of the traffic, and how it looks from across the street."""

    def __init__(self, name, colour):
        self.near, self.far = kerb.shape(name, colour), kerb.shape(name + ' far', colour)
        for (half, low, rear, top, front), inside in zip(FILLED.get(name, ()), (tint(colour, 0.7), tint(C['black'], 0.4))):
            self.far.box(-half, low, rear, half, top, front, inside, 0, 'd')


PAINTS = [C['red'], C['blue'], C['white'], C['deepteal'], C['maroon'], C['black'], C['marigold'], C['steel']]
# shape, name of its solid box, half width and half length, height; it looks at the road unless it stands along it
TWO = [(parked.scooter(c), 'parked scooter', (0.3, 0.9), 1.0) for c in PAINTS[:6]] + [(parked.bicycle(c), 'parked bicycle', (0.2, 0.85), 0.9) for c in (C['black'], C['green'], C['red'])]
GIVES_WAY = {thing[1] for thing in TWO}     # to cars
BIG = [(Kerb('rickshaw', C[c]), 'parked rickshaw', (0.66, 1.35), 1.72) for c in ('green', 'marigold')] + [
    (Kerb(name, C[c]), 'parked car', half, h) for name, c, half, h in (
        ('saloon', 'white', (0.87, 2.14), 1.47), ('minivan', 'steel', (0.76, 1.82), 1.8), ('saloon', 'maroon', (0.87, 2.14), 1.47), ('saloon', 'navy', (0.87, 2.14), 1.47),
        ('minivan', 'chalk', (0.76, 1.82), 1.8))]
SOLD = [(make(k), name, half, h) for make, count, name, half, h in (
    (wares.tea_corner, 4, 'table', (0.5, 0.45), 0.6), (wares.sacks, 3, 'sacks', (0.85, 0.6), 0.5), (wares.crates, 4, 'crates', (0.65, 0.5), 0.6),
    (wares.cans, 2, 'milk cans', (0.35, 0.35), 0.6), (wares.flowers, 2, 'flower stand', (0.85, 0.5), 1.7), (wares.cloth_seller, 3, 'wares', (1.1, 0.6), 0.3)) for k in range(count)]
HOMELY = [(wares.rope_bed(k), 'rope bed', (0.45, 0.9), 0.5) for k in range(2)] + [(wares.tea_corner(5), 'table', (0.5, 0.45), 0.6), (wares.cans(1), 'milk cans', (0.35, 0.35), 0.6)]
DOGS = [wares.dog(k) for k in range(4)]
COWS = [(grazing(k), 'cow', (0.4, 0.95), 1.4) for k in range(3)]
HOW_OFTEN = dict(shop=(0.5, 0.12, 0.33), wide=(0.3, 0.3, 0.2), home=(0.4, 0.1, 0.0))      # two-wheelers, cars, wares; the rest sleeps


def row(spot, yaw, road, lo, hi, t, edge, kind, put, ground, seed):
    """Fills the strip behind the pavement. Every few metres a gap is left to walk through."""
    r, s = np.random.default_rng(seed), lo + 1.5
    two, big, sold = HOW_OFTEN[kind]
    along = 90 if road['runs'] == 'east-west' else 0
    back = 0.7 if kind == 'home' else 0.0       # homes have a wall along the pavement: their things stand behind it
    while s < hi - 2:
        roll = r.random()
        if roll < two:
            for k in range(int(r.integers(1, 2 if kind == 'home' else 6))):
                s += stand(put, ground, TWO[r.integers(len(TWO))], spot(road, s, t * (edge + 1.0 + back)), yaw + r.uniform(-7, 7) + 180 * (r.random() < 0.3), 0.42) and 0.72
        elif roll < two + big:
            thing = BIG[r.integers(len(BIG))]
            s += 2.2
            s += stand(put, ground, thing, spot(road, s, t * (edge + 1.05 + back)), along + 180 * (r.random() < 0.5), 1.75, 'near') and 2.4
        elif roll < two + big + sold:
            s += stand(put, ground, SOLD[r.integers(len(SOLD))], spot(road, s + 1, t * (edge + r.uniform(0.8, 1.8))), yaw, 0.95) and 2.2
        elif kind == 'home' and r.random() < 0.5:
            s += stand(put, ground, HOMELY[r.integers(len(HOMELY))], spot(road, s + 1, t * (edge + 1.1 + back)), along, 1.0) and 2.2
        elif r.random() < 0.1:
            s += stand(put, ground, COWS[r.integers(3)], spot(road, s + 1, t * (edge + 1.1 + back)), along + r.uniform(-8, 8), 1.1, 'near') and 2.4
        elif r.random() < 0.35:
            x, z = spot(road, s, t * (edge + 0.5))
            if ground.free(x, z, 0.6, 0.8):
                put(x, z, int(r.integers(360)), None, None, DOGS[r.integers(4)], None)
                ground.take(x, z, 0.5)
        s += r.uniform(1.2, 3.6) if kind == 'shop' else r.uniform(5, 14)


def stand(put, ground, thing, at, yaw, room, kind='small'):
    shape, name, half, height = thing
    if not ground.free(*at, room, 0.95 + min(half) * 0.5):
        return False
    put(*at, yaw, shape if kind == 'near' else None, None, shape if kind == 'small' else None, (half, height, name))
    ground.take(*at, room * 0.9)
    return True


def drops(pole, put):
    """From a pole two wires hang to the nearest house on either side of the street."""
    x, z = pole
    for b in TOWN['buildings']:
        if abs((b[0] + b[2]) / 2 - x) > 26 or abs((b[1] + b[3]) / 2 - z) > 26:
            continue
        gap, yaw, _ = fronts(b)[0]
        wall = dict([(0, (min(max(x, b[0] + 2), b[2] - 2), b[3])), (180, (min(max(x, b[0] + 2), b[2] - 2), b[1])), (90, (b[2], min(max(z, b[1] + 2), b[3] - 2))), (270, (b[0], min(max(z, b[1] + 2), b[3] - 2)))])[yaw]
        if not 1 < math.dist(wall, pole) < 20:
            continue
        s = Shape()
        for k in (0, 1):
            hang(s, (0, 6.7 - 0.3 * k, 0), (wall[0] - x + 0.5 * k, 5.6 - 0.5 * k, wall[1] - z + 0.5 * k), 0.35 + 0.25 * k)
        put(x, z, 0, None, None, s, None)


def hang(s, a, b, sag, colour=C['iron'], steps=5, radius=0.013):
    last = a = np.array(a, float)
    for k in range(1, steps + 1):
        t = k / steps
        p = a * (1 - t) + np.array(b, float) * t - (0, sag * 4 * t * (1 - t), 0)
        s.rod(last, p, radius, colour, 3)
        last = p


def across(road, s, spot, width, put, seed):
    """Flags by day, bulbs by night, from one side of a market street to the other."""
    (ax, az), (bx, bz) = spot(road, s, -width), spot(road, s + 3, width)
    m, shape = ((ax + bx) / 2, (az + bz) / 2), Shape()
    a, b = np.array([ax - m[0], 6.6, az - m[1]]), np.array([bx - m[0], 6.6, bz - m[1]])
    if seed % 2:
        street.flags(shape, a, b, seed, 0.8)
    else:
        hang(shape, a, b, 0.8, steps=8)
        n = int(np.linalg.norm(b - a) / 0.7)
        for i in range(1, n):
            t = i / n
            x, y, z = a * (1 - t) + b * t - (0, 0.8 * 4 * t * (1 - t) + 0.08, 0)
            bulb(shape, x, y, z, [C['butter'], C['red'], C['lime'], C['sky'], C['marigold']][i % 5])
    put(m[0], m[1], 0, None, None, shape, None)


def bulb(s, x, y, z, colour, r=0.055):
    """Four small faces round a post: it glows to all sides."""
    q = [(x + r, z), (x, z + r), (x - r, z), (x, z - r)]
    for (a, b), (c, d) in zip(q, q[1:] + q[:1]):
        s.face([(a, y - r, b), (c, y - r, d), (c, y + r, d), (a, y + r, b)], colour, material=LIGHTS)
