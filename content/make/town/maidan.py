"""The lawn opposite the family's gate, free for cars and fireworks: whatever stops a car stands behind it."""
import numpy as np
from . import life, nature, wares
from .mesh import Shape
from .palette import C, mix, tint
from .place import Place
from .plan import LEVEL

PITCH = -37.5           # the worn strip, from west to east
WICKETS = -2.2, 14.2


def wicket():
    s = Shape()
    for z in (-0.11, 0, 0.11):
        s.tube(0, 0, z, 0.71, 0.018, 0.018, C['wood'], 6)
    for z in (-0.055, 0.055):
        s.rod((0, 0.72, z - 0.05), (0, 0.72, z + 0.05), 0.011, C['red'], 4)
    return s


def bat():
    """Leans to the west; the ball lies beside it."""
    s = Shape()
    s.box(-0.02, 0, -0.055, 0.02, 0.56, 0.055, C['butter'], 0.012)
    s.box(-0.022, 0.3, -0.057, 0.022, 0.42, 0.057, C['teal'], 0)
    s.tube(0, 0.55, 0, 0.84, 0.018, 0.018, C['maroon'], 6)
    for part in s.parts.values():
        part.p = [(x - 0.42 * y, y, z) for x, y, z in part.p]
    s.blob(0.3, 0.037, 0.3, 0.037, 0.037, 0.037, C['red'], 1, 1, 0)
    return s


def egret(pecks):
    """White birds follow the cows."""
    s, white = Shape(), C['chalk']
    s.blob(0, 0.33, 0, 0.07, 0.085, 0.16, white, 1, 1, 0.02, tint(white, 0.85))
    neck = [(0, 0.36, 0.13), (0, 0.44, 0.2), (0, 0.3, 0.3), (0, 0.12, 0.34)] if pecks else [(0, 0.36, 0.12), (0, 0.5, 0.19), (0, 0.58, 0.13), (0, 0.68, 0.17)]
    for a, b in zip(neck, neck[1:]):
        s.rod(a, b, 0.022, white, 5)
    (_, y, z), down = neck[-1], -0.09 if pecks else -0.01
    s.blob(0, y, z + 0.02, 0.028, 0.03, 0.045, white, 2, 1, 0)
    s.rod((0, y, z + 0.05), (0, y + down, z + (0.08 if pecks else 0.15)), 0.011, C['marigold'], 4, end_radius=0.002)
    for x in (-0.03, 0.03):
        s.rod((x, 0.27, -0.01), (x, 0, 0.02), 0.007, C['black'], 3)
    return s


def satchel(colour):
    s = Shape()
    s.box(-0.16, 0, -0.08, 0.16, 0.36, 0.08, colour, 0.05)
    s.box(-0.13, 0.03, 0.07, 0.13, 0.19, 0.12, tint(colour, 0.8), 0.03)
    return s


def kite(colour):
    """Torn off, it came down here."""
    s, y = Shape(), 0.36
    q = [(0, y, 0), (0.34, y + 0.3, 0.1), (0, y + 0.66, 0.16), (-0.34, y + 0.3, 0.1)]
    s.face(q, colour), s.face(q[::-1], tint(colour, 0.8))
    for k in range(4):
        s.rod((0.06 * k, y - 0.09 * k, 0), (0.06 * k + 0.06, y - 0.09 * k - 0.09, 0), 0.012, mix(colour, C['white'], 0.4 * (k % 2)), 3)
    return s


def tally(s, x, z):
    """The score in chalk: they lead by a few runs."""
    for k in (-0.5, 0.5):
        s.box(x + k - 0.03, LEVEL, z - 0.03, x + k + 0.03, LEVEL + 1.5, z + 0.03, C['wood'], 0.01, 'd')
    s.box(x - 0.56, LEVEL + 0.72, z + 0.03, x + 0.56, LEVEL + 1.42, z + 0.06, C['darkwood'], 0.01)
    s.box(x - 0.5, LEVEL + 0.78, z + 0.055, x + 0.5, LEVEL + 1.36, z + 0.065, C['black'], 0)
    for row, runs in enumerate((9, 6)):
        for k in range(runs):
            u, y = x + 0.42 - 0.075 * k - 0.04 * (k // 5), LEVEL + 1.12 - 0.27 * row
            lean = 0.3 if k % 5 == 4 else 0.0
            s.rod((u + lean, y, z + 0.068), (u, y + 0.15, z + 0.068), 0.006, C['white'], 3)


def place():
    p = Place('Front plot maidan')
    tally(p.near, 15.2, -46.2)
    for thing, name, half, height, x, z, yaw in (
            (wares.rope_bed(1), 'rope bed', (0.45, 0.9), 0.5, -20.2, -50.6, 80), (wares.cans(0), 'milk cans', (0.35, 0.35), 0.6, -18.6, -50.2, 0),
            (*life.TWO[8], -14.2, -49.7, 95), (*life.TWO[6], -15.0, -49.7, 88),
            *((*life.COWS[k], x, z, yaw) for k, (x, z, yaw) in enumerate(((-16.4, -52.6, 60), (-19.2, -54.4, 330), (-14.6, -56.0, 20))))):
        p.stand((thing, name, half, height), x, z, yaw)
    r = np.random.default_rng(12)
    for x in np.arange(-21.4, 25.6, 1.15):          # along the pavement, but where people cross
        if abs(x - 2) > 1.6:
            for k in range(int(r.integers(1, 3))):
                nature.tuft(p.small, x + r.uniform(-0.5, 0.5), LEVEL, -25.95 - r.uniform(0, 0.35), int(r.integers(999)), r.uniform(0.6, 1.05))
    loose = [(wicket(), x, PITCH, 0) for x in WICKETS] + [(bat(), WICKETS[0] + 0.38, PITCH, 0), (kite(C['rose']), 8.6, -47.4, 0)]
    loose += [(satchel(C[c]), x, -47.0, yaw) for c, x, yaw in (('blue', -12.6, 20), ('maroon', -11.9, -15), ('green', -11.3, 40))]     # the players came from school
    loose += [(egret(k % 2), x, z, yaw) for k, (x, z, yaw) in enumerate(((-14.9, -51.6, 240), (-17.7, -52.9, 20), (-12.2, -45.6, 130), (-17.6, -55.3, 300), (-16.2, -46.4, 190)))]
    p.things += [(x, z, yaw, None, None, shape, None) for shape, x, z, yaw in loose]
    return p
