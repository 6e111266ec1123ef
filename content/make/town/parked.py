"""Two-wheelers that stand at the roadside while their owner drinks tea. All look along +z."""
import math
import numpy as np
from .mesh import Shape
from .palette import C, tint
from .street import wheel

ROUND = 13          # corners of a tyre


def hull(s, profile, half, colour, bevel=0.06):
    """A painted body whose side is `profile` (z, y), going round; its long edges are broken once and shade round."""
    p = np.array(profile, float)
    middle = p.mean(0)
    inner = p + (middle - p) * min(0.4, bevel * 2.2 / max(np.abs(p - middle).max(), 0.1))
    edge = np.roll(p, -1, 0) - p
    out = np.c_[edge[:, 1], -edge[:, 0]] / np.linalg.norm(edge, axis=1)[:, None]
    out *= np.sign((out * (p - middle)).sum())
    out += np.roll(out, 1, 0)
    out /= np.linalg.norm(out, axis=1)[:, None]
    n, points, normals = len(p), [], []
    for x, ring, side in ((-half, inner, -1), (bevel - half, p, 0), (half - bevel, p, 0), (half, inner, 1)):
        points += [(x, y, z) for z, y in ring]
        normals += [(side, 0, 0) if side else (0, y, z) for z, y in out]
    faces = [(k * n + i, k * n + (i + 1) % n, (k + 1) * n + (i + 1) % n) for k in range(3) for i in range(n)]
    faces += [(k * n + i, (k + 1) * n + (i + 1) % n, (k + 1) * n + i) for k in range(3) for i in range(n)]
    faces += [(k, k + i, k + i + 1) for k in (0, 3 * n) for i in range(1, n - 1)]
    q, centre = np.array(points), np.array((0, middle[1], middle[0]))
    faces = [f if np.cross(q[f[1]] - q[f[0]], q[f[2]] - q[f[0]]) @ (q[list(f)].mean(0) - centre) > 0 else f[::-1] for f in faces]
    s.mesh(points, normals, [tint(colour, 0.8) if y < middle[1] else colour for _, y, _ in points], faces, 'enamel')


def tyre(s, x, y, z, r, half, hub=None):
    """A solid wheel that turns about x."""
    s.rod((x - half, y, z), (x + half, y, z), r, C['black'], ROUND)
    ring = [(r * math.cos(2 * math.pi * i / ROUND), r * math.sin(2 * math.pi * i / ROUND)) for i in range(ROUND)]
    for side in (-1, 1):
        for size, colour, out in ((1, C['black'], half), (0.6, hub or C['steel'], half + 0.006)):
            q = [(x + side * out, y + a * size, z + b * size) for a, b in ring]
            s.face(q if side > 0 else q[::-1], colour)


def scooter(colour):
    s = Shape()
    for z in (-0.6, 0.62):
        tyre(s, 0, 0.23, z, 0.23, 0.05)
    hull(s, [(-0.92, 0.48), (-0.82, 0.74), (-0.2, 0.78), (0.04, 0.6), (0.0, 0.34), (-0.75, 0.34)], 0.2, colour, 0.07)
    s.box(-0.14, 0.77, -0.85, 0.14, 0.87, -0.05, C['black'], 0.03)
    s.box(-0.17, 0.28, -0.05, 0.17, 0.35, 0.42, C['iron'], 0.02)
    hull(s, [(0.36, 0.3), (0.48, 0.3), (0.56, 0.95), (0.46, 0.98)], 0.2, colour, 0.04)
    s.blob(0, 0.4, 0.64, 0.075, 0.11, 0.27, colour, 0, 0, 0, material='enamel')
    s.rod((-0.33, 1.06, 0.42), (0.33, 1.06, 0.42), 0.022, C['black'], 4)
    hull(s, [(0.4, 0.94), (0.62, 0.96), (0.6, 1.1), (0.42, 1.12)], 0.12, colour, 0.03)
    s.face([(-0.06, 0.98, 0.625), (0.06, 0.98, 0.625), (0.06, 1.08, 0.61), (-0.06, 1.08, 0.61)], C['white'])
    for k in (-1, 1):
        s.rod((k * 0.27, 1.07, 0.42), (k * 0.34, 1.26, 0.4), 0.012, C['steel'], 3)
        s.box(k * 0.34 - 0.05, 1.24, 0.38, k * 0.34 + 0.05, 1.32, 0.41, C['black'], 0)
    s.box(-0.09, 0.5, -0.95, 0.09, 0.56, -0.9, C['red'], 0)
    s.rod((0.05, 0.32, -0.1), (0.2, 0.0, -0.12), 0.012, C['steel'], 3)
    return s


def bicycle(colour):
    s = Shape()
    for z in (-0.53, 0.53):
        wheel(s, 0, 0.34, z, 0.34, C['black'], 16)
    bar = lambda a, b, r=0.017, c=colour: s.rod((0, a[1], a[0]), (0, b[1], b[0]), r, c, 4)
    crank, seat, head = (-0.08, 0.3), (-0.22, 0.82), (0.36, 0.84)
    for a, b in ((crank, seat), (seat, head), (crank, (0.4, 0.7)), (crank, (-0.53, 0.34)), (seat, (-0.53, 0.34)), ((0.34, 0.98), (0.53, 0.34))):
        bar(a, b)
    s.box(-0.08, 0.88, -0.38, 0.08, 0.95, -0.1, C['darkwood'], 0.02)
    s.rod((-0.27, 1.0, 0.26), (0.27, 1.0, 0.26), 0.014, C['steel'], 4)
    s.box(-0.09, 0.74, -0.85, 0.09, 0.77, -0.35, C['steel'], 0)
    s.rod((0.02, 0.3, -0.1), (0.16, 0, -0.16), 0.01, C['steel'], 3)
    return s
