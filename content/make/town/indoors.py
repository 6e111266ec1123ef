"""What makes a room somebody's: pictures, curtains, lamps, plants, a swing, a seat on the floor."""
import math
import numpy as np
from . import nature, parts as P
from .mesh import LIGHTS, Shape, Wall
from .palette import C, CLOTHS, tint

GLOW = (1.0, 0.84, 0.56)


def picture(s, x, y, z, yaw, w, name, ratio, frame, part=(0, 0, 1, 1)):
    """x, z is its left corner as seen from the room."""
    wall = Wall(s, x, z, yaw, y)
    wall.box(-0.06, -0.06, w + 0.06, w * ratio + 0.06, 0, 0.045, frame, 0)
    wall.rect(0, 0, w, w * ratio, (1, 1, 1), 0.05, P.cut(name, *part))


def curtains(s, x, y, z, yaw, w, h, colour):
    """Both drawn aside on one rod; folds by turns of shade."""
    wall = Wall(s, x, z, yaw, y)
    wall.box(-0.25, h, w + 0.25, h + 0.04, 0.06, 0.1, C['ochre'], 0, False)
    for a, step in ((-0.2, 1), (w + 0.2, -1)):
        for k in range(5):
            u0, u1 = sorted((a + step * k * 0.13, a + step * (k + 1) * 0.13))
            wall.rect(u0, 0.02, u1, h, tint(colour, 1.08 if k % 2 else 0.84), 0.1 if k % 2 else 0.07)
        u0, u1 = sorted((a, a + step * 0.65))
        wall.rect(u0, h * 0.42, u1, h * 0.42 + 0.07, C['ochre'], 0.11)


def pendant(s, x, y, z, drop, colour, r=0.28):
    """A woven shade below the ceiling at y."""
    s.rod((x, y, z), (x, y - drop, z), 0.01, C['black'], 3)
    s.tube(x, y - drop - 0.26, z, y - drop, r, r * 0.45, colour, 10, False)
    s.tube(x, y - drop - 0.25, z, y - drop - 0.02, r * 0.93, r * 0.4, GLOW, 8, False, LIGHTS)
    s.blob(x, y - drop - 0.2, z, 0.07, 0.09, 0.07, GLOW, 0, 0, 0, GLOW, LIGHTS)


def floor_lamp(s, x, y, z, colour):
    s.tube(x, y, z, y + 0.04, 0.16, 0.16, C['ochre'], 9)
    s.rod((x, y, z), (x, y + 1.5, z), 0.015, C['ochre'], 4)
    s.tube(x, y + 1.42, z, y + 1.75, 0.24, 0.15, colour, 10, False, LIGHTS)


def tall_plant(s, x, y, z, seed, size=1.0):
    """Large bent leaves in a painted pot."""
    r = np.random.default_rng(seed)
    s.tube(x, y, z, y + 0.42 * size, 0.17 * size, 0.24 * size, [C['terracotta'], C['deepteal'], C['chalk'], C['marigold']][seed % 4], 9, top_colour=C['darkwood'])
    leaves = Shape()
    nature.fronds(leaves, (0, 0, 0), r, 8, 2.3, 2)
    s.add(leaves, x, y + 0.45 * size, z, size=0.42 * size)


def cushion(s, x, y, z, colour, size=0.42):
    s.box(x - size / 2, y, z - size / 2, x + size / 2, y + 0.14, z + size / 2, colour, 0.06)


def swing(s, x, y, z, ceiling):
    """The carved seat on brass chains that every joint family fights over; it looks along +z."""
    for a in (-0.8, 0.8):
        for b in (-0.25, 0.25):
            s.rod((x + a, y + 0.5, z + b), (x + a, ceiling, z + b * 0.4), 0.014, C['ochre'], 4)
    s.box(x - 0.92, y + 0.42, z - 0.34, x + 0.92, y + 0.5, z + 0.34, C['wood'], 0.02)
    s.box(x - 0.85, y + 0.5, z - 0.3, x + 0.85, y + 0.6, z + 0.3, C['maroon'], 0.04)
    s.box(x - 0.92, y + 0.5, z - 0.36, x + 0.92, y + 0.95, z - 0.3, C['wood'], 0.03)
    for k, c in enumerate((C['marigold'], C['teal'], C['rose'])):
        s.box(x - 0.7 + k * 0.5, y + 0.6, z - 0.29, x - 0.3 + k * 0.5, y + 0.94, z - 0.16, c, 0.05)


def tea_tray(s, x, y, z):
    s.tube(x, y, z, y + 0.02, 0.2, 0.21, C['ochre'], 12)
    for i in range(3):
        s.tube(x + 0.1 * math.cos(i * 2.1), y + 0.02, z + 0.1 * math.sin(i * 2.1), y + 0.09, 0.03, 0.038, [C['blue'], C['white'], C['terracotta']][i], 7)


def floor_seat(s, x, y, z, seed=0):
    """Mattress, bolsters, a low table with tea, drums beside them."""
    s.box(x - 1.3, y, z - 0.5, x + 1.3, y + 0.14, z + 0.5, C['white'], 0.04, 'd')
    s.box(x - 1.28, y + 0.14, z - 0.5, x + 1.28, y + 0.16, z + 0.52, C['maroon'], 0, 'd')
    for k in range(3):
        s.rod((x - 1.1 + k * 0.78, y + 0.28, z - 0.34), (x - 0.5 + k * 0.78, y + 0.28, z - 0.34), 0.13, CLOTHS[(k * 2 + seed) % 7], 8)
    s.box(x - 0.45, y + 0.2, z + 0.9, x + 0.45, y + 0.26, z + 1.4, C['wood'], 0.02)
    for a in (-0.36, 0.36):
        s.box(x + a - 0.04, y, z + 0.98, x + a + 0.04, y + 0.2, z + 1.32, C['darkwood'], 0, 'du')
    tea_tray(s, x, y + 0.26, z + 1.15)
    for k, c in enumerate((C['wood'], C['steel'])):
        s.tube(x + 1.7 + k * 0.36, y, z + 0.1, y + 0.3, 0.15, 0.12 + 0.03 * k, c, 9, top_colour=C['cream'])
        s.tube(x + 1.7 + k * 0.36, y + 0.3, z + 0.1, y + 0.305, 0.055, 0.055, C['black'], 7)
