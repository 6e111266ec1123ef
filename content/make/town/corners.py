"""What gives a lane its corners: a tea stall, a shrine, a man who irons, a wall that children painted. All look along +z."""
import numpy as np
from . import parts as P
from .mesh import LIGHTS, Shape, Wall
from .palette import C, CLOTHS, mix, tint
from .parts import WHITE, cut

FLAME = (1.0, 0.72, 0.3)


def tin_roof(s, x0, x1, back, front, high, low, colour):
    """Corrugated sheets, seen from both sides."""
    q = [(x0, low, front), (x0, high, back), (x1, high, back), (x1, low, front)]
    a, b, c, d = cut('tin')
    uv = [(a, d), (a, b), (c, b), (c, d)]
    s.face(q, colour, uv)
    s.face(q[::-1], tint(colour, 0.55), uv[::-1])


def kettle(s, x, y, z, colour, size=1.0):
    s.tube(x, y, z, y + 0.16 * size, 0.13 * size, 0.09 * size, colour, 8, False)
    s.tube(x, y + 0.16 * size, z, y + 0.21 * size, 0.09 * size, 0.02, tint(colour, 1.2), 8, False)
    s.rod((x + 0.1 * size, y + 0.06 * size, z), (x + 0.23 * size, y + 0.17 * size, z), 0.02 * size, colour, 4)
    for a, b in (((-0.08, 0.17), (-0.05, 0.3)), ((-0.05, 0.3), (0.05, 0.3)), ((0.05, 0.3), (0.08, 0.17))):
        s.rod((x + a[0] * size, y + a[1] * size, z), (x + b[0] * size, y + b[1] * size, z), 0.01, C['black'], 3)


def tea_stall():
    """Planks, tin and a hot stove; the lane drinks its tea here."""
    s, wood = Shape(), mix(C['wood'], C['sand'], 0.25)
    for x in (-1.42, 1.42):
        s.rod((x, 0, -1.45), (x, 2.62, -1.45), 0.05, wood, 5)
        s.rod((x, 0, 0.5), (x, 2.22, 0.5), 0.045, wood, 5)
    tin_roof(s, -1.75, 1.75, -1.75, 1.15, 2.72, 2.08, mix(C['blue'], C['chalk'], 0.25))
    back = Wall(s, 1.42, -1.42, 0)
    back.rect(0, 0, 2.84, 2.5, C['deepteal'], uv=cut('wood'))
    back.rect(0.2, 1.0, 2.64, 2.2, WHITE, 0.03, cut('shop0', 0.06, 0.02, 0.94, 0.58), LIGHTS)
    Wall(s, -1.42, -1.45, 180).rect(0, 0, 2.84, 2.5, C['deepteal'], uv=cut('wood'))
    for yaw, x, z in ((90, -1.4, 0.1), (270, 1.4, -1.42)):       # side boards, waist high, seen from within and without
        Wall(s, x, z, yaw).rect(0, 0.1, 1.52, 1.05, C['deepteal'], uv=cut('wood'))
    for yaw, x, z in ((270, -1.42, -1.42), (90, 1.42, 0.1)):
        Wall(s, x, z, yaw).rect(0, 0.1, 1.52, 1.05, C['blue'], uv=cut('wood'))
    s.box(-1.4, 0, 0.1, 1.4, 0.86, 0.62, C['brick'], 0.02, 'd')
    front = Wall(s, 1.4, 0.62, 0)
    front.rect(0.0, 0.06, 2.8, 0.8, WHITE, 0.01, cut('mural0', 0.0, 0.05, 0.84, 0.95))
    s.box(-1.48, 0.86, 0.04, 1.48, 0.92, 0.72, C['stone'], 0.02)
    s.box(-1.1, 0.92, 0.18, -0.5, 1.06, 0.58, C['iron'], 0.02, 'd')              # stove, its fire, kettle and milk
    s.face([(-1.02, 0.95, 0.584), (-0.58, 0.95, 0.584), (-0.58, 1.0, 0.584), (-1.02, 1.0, 0.584)][::-1], FLAME, material=LIGHTS)
    kettle(s, -0.93, 1.06, 0.38, C['steel'], 1.15)
    s.tube(-0.62, 1.06, 0.36, 1.2, 0.13, 0.16, tint(C['steel'], 0.8), 9, False)
    s.tube(-0.62, 1.15, 0.36, 1.17, 0.15, 0.15, C['cream'], 9)
    for i, c in enumerate((C['sand'], C['ochre'], C['red'])):                     # biscuits in jars
        s.tube(0.05 + i * 0.27, 0.92, 0.22, 1.17, 0.1, 0.1, c, 8, False)
        s.tube(0.05 + i * 0.27, 1.17, 0.22, 1.22, 0.105, 0.09, C['red'] if i < 2 else C['blue'], 8)
    for i in range(6):                                                           # clay cups, and glasses that wait
        s.tube(0.92 + 0.13 * (i % 3), 0.92, 0.3 + 0.15 * (i // 3), 1.01, 0.035, 0.045, C['terracotta'], 6, top_colour=C['darkwood'])
    for i in range(9):                                                           # packets on a string
        c = CLOTHS[i % 7]
        q = [(-1.2 + i * 0.1, 1.72 - 0.11 * (i % 2), 0.5), (-1.2 + i * 0.1, 2.1, 0.5), (-1.11 + i * 0.1, 2.1, 0.5), (-1.11 + i * 0.1, 1.72 - 0.11 * (i % 2), 0.5)]
        s.face(q, c)
    board = Wall(s, 1.3, 1.1, 0)
    P.signboard(board, 1.3, 2.1, 2.5, 35, 0.05)
    s.tube(1.75, 0, -0.2, 0.62, 0.16, 0.16, C['red'], 8)                          # gas
    s.tube(-1.8, 0, -0.4, 0.85, 0.27, 0.27, C['blue'], 9, top_colour=C['water'])
    s.blob(0.55, 1.92, 0.1, 0.06, 0.08, 0.06, FLAME, 0, 0, 0, FLAME, LIGHTS)
    return s


def plank_bench(length=1.7):
    s = Shape()
    for x in (-length / 2 + 0.15, length / 2 - 0.15):
        s.box(x - 0.03, 0, -0.13, x + 0.03, 0.42, 0.13, C['darkwood'], 0, 'du')
    s.box(-length / 2, 0.42, -0.17, length / 2, 0.47, 0.17, mix(C['wood'], C['sand'], 0.3), 0.015)
    return s


def platform(s, radius):
    """The masonry round an old tree, painted like the kerbs of the lane: everybody's seat."""
    s.tube(0, 0, 0, 0.14, radius + 0.1, radius + 0.1, C['maroon'], 14)
    s.tube(0, 0.14, 0, 0.42, radius, radius, C['chalk'], 14, False)
    s.tube(0, 0.42, 0, 0.5, radius + 0.08, radius + 0.06, C['terracotta'], 14, top_colour=mix(C['paving'], C['terracotta'], 0.3))


def garland(s, a, b, sag, colours, r=0.05):
    a, b = np.array(a, float), np.array(b, float)
    n = max(5, int(np.linalg.norm(b - a) / 0.11) + 4)
    for i in range(n + 1):
        t = i / n
        p = a * (1 - t) + b * t - (0, sag * 4 * t * (1 - t), 0)
        s.blob(*p, r, r, r, colours[i % len(colours)], 0, 0, 0)


def shrine():
    """White walls, an orange god, brass, marigolds and a flame that somebody tends."""
    s = Shape()
    s.box(-0.75, 0, -0.55, 0.75, 0.3, 0.75, C['stone'], 0.03, 'd')
    for i in range(8):
        s.face([(-0.74 + i * 0.185, 0.06, 0.755), (-0.74 + i * 0.185, 0.24, 0.755), (-0.56 + i * 0.185, 0.24, 0.755), (-0.56 + i * 0.185, 0.06, 0.755)], (C['maroon'], C['marigold'])[i % 2])
    s.box(-0.6, 0.3, -0.5, 0.6, 1.5, -0.4, C['white'], 0, 'd')
    Wall(s, 0.5, -0.395, 0).rect(0, 0.35, 1.0, 1.45, mix(C['marigold'], C['flame'], 0.35), low=C['maroon'])
    for x in (-0.6, 0.46):
        s.box(x, 0.3, -0.4, x + 0.14, 1.5, 0.35, C['white'], 0.02, 'd')
    s.box(-0.72, 1.5, -0.6, 0.72, 1.6, 0.5, C['marigold'], 0.03)
    s.tube(0, 1.6, -0.05, 2.0, 0.52, 0.34, C['white'], 8, False)
    s.tube(0, 2.0, -0.05, 2.45, 0.34, 0.04, C['white'], 8, False)
    s.tube(0, 2.45, -0.05, 2.62, 0.07, 0.01, C['ochre'], 6, False)
    s.rod((0.0, 2.4, -0.05), (0.0, 3.3, -0.05), 0.015, C['darkwood'], 3)
    q = [(0, 3.28, -0.05), (0.62, 3.08, -0.05), (0, 2.88, -0.05)]
    s.face(q, C['flame'])
    s.face(q[::-1], C['flame'])
    s.blob(0, 0.62, -0.18, 0.17, 0.24, 0.13, C['flame'], 1, 1, 0.02)
    s.blob(0, 0.9, -0.16, 0.11, 0.12, 0.1, C['flame'], 2, 1, 0.02)
    for x in (-0.035, 0.035):
        s.blob(x, 0.93, -0.065, 0.022, 0.016, 0.01, C['white'], 0, 0, 0, C['white'])
    garland(s, (-0.14, 0.86, -0.05), (0.14, 0.86, -0.05), 0.24, (C['marigold'], C['red']), 0.028)
    garland(s, (-0.58, 1.46, 0.38), (0.58, 1.46, 0.38), 0.2, (C['marigold'], C['marigold'], C['butter']), 0.045)
    s.rod((0, 1.5, 0.25), (0, 1.3, 0.25), 0.008, C['iron'], 3)
    s.tube(0, 1.14, 0.25, 1.3, 0.085, 0.04, C['ochre'], 7, False)
    for x in (-0.3, -0.1, 0.12, 0.32):
        s.tube(x, 0.3, 0.48, 0.33, 0.03, 0.05, C['terracotta'], 6)
        s.blob(x, 0.365, 0.48, 0.016, 0.035, 0.016, FLAME, 0, 0, 0, FLAME, LIGHTS)
    return s


def threads(s, radius):
    """Red and yellow cotton that wishes have wound round a trunk."""
    for i, c in enumerate((C['red'], C['butter'], C['red'], C['marigold'], C['red'])):
        s.tube(0.06, 1.0 + i * 0.055, 0, 1.05 + i * 0.055, radius, radius, c, 7, False)


def press_table():
    """A coal iron, a blanket and half the lane's shirts, below a cloth."""
    s, wood = Shape(), C['wood']
    s.box(-0.95, 0.78, -0.42, 0.95, 0.86, 0.42, mix(C['chalk'], C['blue'], 0.15), 0.03)
    for x in (-0.85, 0.85):
        for z in (-0.34, 0.34):
            s.box(x - 0.04, 0, z - 0.04, x + 0.04, 0.78, z + 0.04, wood, 0, 'du')
    s.box(-0.9, 0.3, -0.38, 0.9, 0.34, 0.38, wood, 0)
    for k in range(5):                  # bundles below, tied in sheets
        s.blob(-0.7 + k * 0.35, 0.45, 0.02 * k, 0.2, 0.15, 0.24, tint(CLOTHS[(k * 3) % 7], 1.1), k, 0, 0.12)
    r = np.random.default_rng(9)
    for x in (0.38, 0.72):
        for k in range(7):
            s.box(x - 0.15, 0.86 + k * 0.045, -0.3, x + 0.15, 0.9 + k * 0.045, 0.06 + r.uniform(-0.02, 0.03), mix(CLOTHS[r.integers(7)], C['white'], r.uniform(0.2, 0.7)), 0, 'd')
    q = [(-0.8, 0.87, -0.25), (-0.8, 0.87, 0.3), (-0.05, 0.87, 0.33), (0.05, 0.87, -0.22)]
    s.face([q[0], q[1], q[2], q[3]], C['sky'])
    s.box(-0.42, 0.88, -0.02, -0.12, 1.0, 0.14, C['iron'], 0.02, 'd')
    s.face([(-0.38, 0.9, 0.143), (-0.38, 0.935, 0.143), (-0.16, 0.935, 0.143), (-0.16, 0.9, 0.143)], FLAME, material=LIGHTS)
    s.box(-0.4, 1.06, 0.04, -0.14, 1.1, 0.08, wood, 0.01)
    for x in (-0.38, -0.18):
        s.box(x, 1.0, 0.045, x + 0.02, 1.06, 0.075, C['iron'], 0)
    for x in (-1.25, 1.25):
        for z in (-0.9, 0.85):
            s.rod((x, 0, z), (x, 2.25 if z < 0 else 2.05, z), 0.03, C['sand'], 4)
    last = None
    for k in range(5):                  # the cloth hangs between its poles
        t = k / 4
        now = (-0.9 + 1.75 * t, 2.25 - 0.2 * t - 0.35 * 4 * t * (1 - t) * 0.5)
        if last:
            q = [(-1.25, last[1], last[0]), (-1.25, now[1], now[0]), (1.25, now[1], now[0]), (1.25, last[1], last[0])]
            s.face(q, C['marigold'] if k % 2 else C['butter'])
            s.face(q[::-1], mix(C['marigold'], C['brick'], 0.5))
        last = now
    P.signboard(Wall(s, 0.8, 0.43, 0), 0.8, 0.44, 1.45, 32, 0.02)
    return s


def shirts(s, a, b, seed):
    """Pressed clothes on hangers along a line."""
    a, b, r = np.array(a, float), np.array(b, float), np.random.default_rng(seed)
    s.rod(a, b, 0.008, C['iron'], 3)
    n = int(np.linalg.norm(b - a) / 0.34)
    d = (b - a) / np.linalg.norm(b - a)
    for i in range(1, n):
        p, c = a + (b - a) * i / n, mix(CLOTHS[r.integers(7)], C['white'], r.uniform(0, 0.6))
        w, h = 0.2, r.uniform(0.55, 0.8)
        q = [p - d * w - (0, h, 0), p - d * w - (0, 0.12, 0), p - (0, 0.02, 0), p + d * w - (0, 0.12, 0), p + d * w - (0, h, 0)]
        q = [tuple(v) for v in q]
        s.face(q, c)
        s.face(q[::-1], tint(c, 0.88))


def garden_wall(length, height, colour, trim, murals):
    """A compound wall with piers, painted between them: (from, width, picture)."""
    s = Shape()
    s.box(0, 0, -0.11, length, height, 0.11, colour, 0, 'd')
    s.box(-0.04, height, -0.17, length + 0.04, height + 0.1, 0.17, trim, 0.02)
    front = Wall(s, length, 0.11, 0)
    front.rect(0, 0, length, 0.3, tint(mix(colour, trim, 0.4), 0.85), 0.012)
    for u, wide, number in murals:
        P.mural(front, u, 0.42, wide, number)
    for i in range(max(2, round(length / 4.4) + 1)):
        x = length * i / max(1, round(length / 4.4))
        s.box(x - 0.16, 0, -0.19, x + 0.16, height + 0.16, 0.19, trim, 0.02, 'd')
    return s


def lying_cow(seed):
    """She rests in the shade and chews."""
    from .street import cow
    _, head, _ = cow(seed)
    s, base = Shape(), [C['chalk'], mix(C['wood'], C['cream'], 0.35), C['sand']][seed % 3]
    low = tint(base, 0.72)
    s.blob(0, 0.36, -0.1, 0.46, 0.36, 0.84, base, 1, 1, 0.03, low)
    s.blob(0, 0.46, 0.42, 0.34, 0.4, 0.4, base, 2, 1, 0.03, low)
    s.blob(0, 0.8, 0.34, 0.16, 0.17, 0.24, base, 3, 1, 0.03)
    s.rod((0, 0.6, 0.62), (0, 0.92, 0.95), 0.21, base, 7, end_radius=0.14)
    for x in (-1, 1):
        s.rod((x * 0.3, 0.16, 0.55), (x * 0.24, 0.07, 0.98), 0.1, base, 5, end_radius=0.06)
        s.rod((x * 0.45, 0.16, -0.6), (x * 0.5, 0.07, -0.15), 0.13, base, 5, end_radius=0.06)
    s.rod((0, 0.5, -0.9), (0.42, 0.05, -1.05), 0.03, base, 4, end_radius=0.02)
    return s.add(head, 0, 0.95, 0.95, 28)


def cat(seed):
    """Sits on a warm wall and looks down on everybody."""
    s, c = Shape(), [C['flame'], C['chalk'], C['black']][seed % 3]
    c = mix(c, C['sand'], 0.35) if seed % 3 < 2 else c
    s.blob(0, 0.13, -0.02, 0.095, 0.14, 0.13, c, 1, 1, 0.02)
    s.blob(0, 0.31, 0.06, 0.068, 0.062, 0.065, c, 2, 1, 0)
    for x in (-1, 1):
        s.tube(x * 0.04, 0.35, 0.05, 0.41, 0.022, 0.002, c, 4, False)
        s.rod((x * 0.04, 0.2, 0.08), (x * 0.045, 0.0, 0.1), 0.02, c, 4)
    s.rod((0, 0.04, -0.12), (0.14, -0.18, -0.08), 0.02, tint(c, 0.85), 4)
    return s


def kite(s, x, y, z, colours):
    """Caught in the wires since the winter feast."""
    top, left, right, foot = (x, y + 0.34, z), (x - 0.27, y, z + 0.05), (x + 0.27, y, z - 0.05), (x + 0.03, y - 0.34, z)
    for q, c in (((top, left, foot), colours[0]), ((top, foot, right), colours[1])):
        s.face(list(q), c)
        s.face(list(q)[::-1], c)
    last = np.array(foot)
    for i in range(4):
        now = last + (0.07 * (-1) ** i, -0.16, 0.02)
        s.rod(last, now, 0.007, C['chalk'], 3)
        last = now
