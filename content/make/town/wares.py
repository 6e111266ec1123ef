"""What people put out on the pavement: seats, sacks, crates, flowers, and a dog that sleeps between them."""
import math
import numpy as np
from .mesh import Shape, Wall
from .palette import C, CLOTHS, mix, tint
from .parts import WHITE, cut


def chair(s, x, z, yaw, colour):
    t = Shape()
    t.box(-0.22, 0.4, -0.21, 0.22, 0.44, 0.22, colour, 0.015)
    t.box(-0.21, 0.44, -0.25, 0.21, 0.86, -0.2, colour, 0.015)
    for a in (-0.2, 0.2):
        for b in (-0.19, 0.19):
            t.rod((a * 1.1, 0, b * 1.1), (a, 0.42, b), 0.02, tint(colour, 0.85), 3)
    s.add(t, x, 0, z, yaw)


def tea_corner(seed):
    """Two or three chairs round a low table with glasses on it."""
    s, r = Shape(), np.random.default_rng(seed)
    c = [C['blue'], C['red'], C['white'], C['green']][seed % 4]
    s.box(-0.32, 0.42, -0.26, 0.32, 0.47, 0.26, C['wood'], 0.02)
    for a in (-0.26, 0.26):
        s.box(a - 0.025, 0, -0.2, a + 0.025, 0.42, 0.2, C['darkwood'], 0, 'du')
    for k in range(3):
        s.tube(r.uniform(-0.22, 0.22), 0.47, r.uniform(-0.16, 0.16), 0.56, 0.03, 0.036, C['clay'], 6)
    for x, z, yaw in ((-0.72, 0.05, 100), (0.74, -0.05, 255), (0.1, -0.68, 5))[:2 + seed % 2]:
        chair(s, x, z, yaw, c)
    return s


def rope_bed(seed):
    """The bed that every watchman naps on."""
    s, c = Shape(), [C['jute'], C['chalk']][seed % 2]
    for x in (-0.42, 0.42):
        for z in (-0.85, 0.85):
            s.tube(x, 0, z, 0.5, 0.04, 0.035, C['darkwood'], 5)
        s.rod((x, 0.42, -0.85), (x, 0.42, 0.85), 0.035, C['wood'], 5)
    for z in (-0.85, 0.85):
        s.rod((-0.42, 0.42, z), (0.42, 0.42, z), 0.035, C['wood'], 5)
    s.box(-0.4, 0.4, -0.83, 0.4, 0.43, 0.83, c, 0)
    s.box(-0.4, 0.43, -0.82, 0.4, 0.49, 0.3, CLOTHS[seed % 7], 0.03)
    s.box(-0.27, 0.43, 0.42, 0.27, 0.55, 0.76, C['white'], 0.05)
    return s


def sacks(seed):
    """Open sacks of grain and spice, their rims rolled."""
    s = Shape()
    heaps = [C['marigold'], C['red'], C['butter'], C['lime'], C['clay'], C['chalk']]
    for i, (x, z) in enumerate(((-0.62, -0.1), (-0.05, 0.0), (0.52, -0.06), (-0.34, 0.46), (0.24, 0.48))):
        s.tube(x, 0, z, 0.42, 0.25, 0.23, C['jute'], 8, False)
        s.tube(x, 0.42, z, 0.48, 0.27, 0.22, tint(C['jute'], 1.15), 8, False)
        s.tube(x, 0.43, z, 0.56, 0.22, 0.03, heaps[(i + seed) % 6], 8, False)
    return s


def crates(seed):
    """Fruit in slatted boxes, two of them set on edge."""
    s, r = Shape(), np.random.default_rng(seed)
    fruit = [C['marigold'], C['red'], C['leaf'], C['butter'], C['maroon']]
    for i in range(4):
        x, y, z = (i % 2) * 0.66 - 0.33, 0.0 if i < 2 else 0.3, 0.28 if i < 2 else -0.18
        s.box(x - 0.3, 0, z - 0.22, x + 0.3, y + 0.26, z + 0.22, tint(C['wood'], 1.1 + 0.1 * (i % 2)), 0.015, 'd')
        for a in range(3):
            for b in range(2):
                s.blob(x - 0.19 + a * 0.19, y + 0.28, z - 0.1 + b * 0.19, 0.105, 0.09, 0.1, tint(fruit[(i + seed) % 5], r.uniform(0.85, 1.15)), a, 0, 0)
    return s


def cans(seed):
    """The milkman's cans."""
    s = Shape()
    for i, (x, z) in enumerate(((-0.3, 0), (0.12, 0.1), (-0.05, -0.34))[:2 + seed % 2]):
        s.tube(x, 0, z, 0.42, 0.16, 0.17, C['steel'], 9, False)
        s.tube(x, 0.42, z, 0.55, 0.17, 0.09, C['steel'], 9, False)
        s.tube(x, 0.55, z, 0.64, 0.11, 0.11, tint(C['steel'], 1.2), 9)
    return s


def flowers(seed):
    """Marigold chains on a rack before the one who threads them."""
    s = Shape()
    for x in (-0.8, 0.8):
        s.box(x - 0.03, 0, -0.03, x + 0.03, 1.75, 0.03, C['wood'], 0, 'd')
    s.rod((-0.85, 1.72, 0), (0.85, 1.72, 0), 0.025, C['wood'], 4)
    for i in range(9):
        c = [C['marigold'], C['butter'], C['red'], C['white']][(i + seed) % 4]
        s.box(-0.74 + i * 0.185 - 0.045, 0.85 - 0.12 * (i % 3), -0.045, -0.74 + i * 0.185 + 0.045, 1.7, 0.045, c, 0.03, 'u')
    s.box(-0.7, 0, 0.25, 0.7, 0.32, 0.75, C['darkwood'], 0.03, 'd')
    for i in range(4):
        s.blob(-0.5 + i * 0.33, 0.34, 0.5, 0.16, 0.1, 0.18, [C['marigold'], C['blossom'], C['butter'], C['red']][(i + seed) % 4], i, 0, 0.1)
    return s


def cloth_seller(seed):
    """Vegetables in heaps on a cloth, below an umbrella."""
    s = Shape()
    c, heaps = CLOTHS[(seed * 3) % 7], [C['leaf'], C['red'], C['maroon'], C['marigold'], C['chalk'], C['lime']]
    s.box(-1.1, 0, -0.6, 1.1, 0.015, 0.75, mix(c, C['jute'], 0.4), 0, 'd')
    for i in range(4):
        for j in range(2):
            s.blob(-0.8 + i * 0.53, 0.04, -0.2 + j * 0.58, 0.23, 0.2, 0.22, heaps[(i + 2 * j + seed) % 6], i + 3 * j, 0, 0.18)
    s.rod((0.95, 0, -0.7), (0.8, 2.1, -0.5), 0.025, C['wood'], 4)
    for i in range(8):
        a, b = i * math.pi / 4, (i + 1) * math.pi / 4
        q = [(0.8, 2.25, -0.5), (0.8 + 1.3 * math.cos(b), 1.85, -0.5 + 1.3 * math.sin(b)), (0.8 + 1.3 * math.cos(a), 1.85, -0.5 + 1.3 * math.sin(a))]
        s.face(q, c if i % 2 else C['white'])
        s.face(q[::-1], tint(c, 0.5))
    return s


def dog(seed):
    """Asleep, nose to tail."""
    s, c = Shape(), [C['sand'], C['wood'], C['black'], C['chalk']][seed % 4]
    s.blob(0, 0.13, 0, 0.36, 0.15, 0.22, c, 1, 1, 0.04)
    s.blob(0.33, 0.11, 0.16, 0.12, 0.1, 0.11, c, 2, 0, 0)
    s.blob(0.4, 0.08, 0.27, 0.055, 0.05, 0.1, tint(c, 0.8), 3, 0, 0)
    s.rod((0.05, 0.05, 0.2), (0.34, 0.04, 0.3), 0.035, c, 4)
    s.rod((-0.32, 0.1, 0.05), (-0.12, 0.05, 0.3), 0.03, c, 4)
    for a in (0.27, 0.36):
        s.blob(a, 0.21, 0.1, 0.03, 0.055, 0.03, tint(c, 0.7), 4, 0, 0)
    return s


def banner(colour, sign):
    """A tall cloth on a bent pole, as showrooms put out."""
    s = Shape()
    s.tube(0, 0, 0, 0.12, 0.3, 0.26, C['stone'], 8)
    s.rod((0, 0.1, 0), (0, 3.9, 0), 0.03, C['steel'], 5)
    s.rod((0, 3.9, 0), (0.45, 4.3, 0), 0.025, C['steel'], 4)
    q = [(0.04, 1.0, 0), (0.04, 3.88, 0), (0.45, 4.26, 0), (0.78, 3.7, 0), (0.72, 1.1, 0)]
    s.face(q, colour)
    s.face(q[::-1], tint(colour, 0.9))
    for yaw in (0, 180):
        w = Wall(s, 0.72 if yaw == 0 else 0.06, 0, yaw)
        w.rect(0, 2.2, 0.66, 2.2 + 0.66 / 4.8, WHITE, 0.012, cut('sign%d' % sign))
        w.rect(0, 1.4, 0.66, 1.5, C['marigold'], 0.012)
    return s
