"""Behind the houses lie small fields with trees on their ridges: the town ends in farmland, not in an empty lawn."""
import numpy as np
from shapely.geometry import Point, box
from shapely.ops import unary_union
from shapely.prepared import prep
from .palette import C, mix, tint
from .plan import LOTS, ROADS, TOWN, corridor

WIDE, DEEP, REACH = 54.0, 38.0, 576.0
# ground material and colour: mustard in flower, young and ripe wheat, ploughed earth, vegetables
CROPS = [('grass', mix(C['butter'], C['lime'], 0.35)), ('grass', tint(C['leaf'], 1.1)), ('grass', mix(C['sand'], C['ochre'], 0.35)),
         ('earth', mix(C['earth'], C['mud'], 0.35)), ('grass', mix(C['darkleaf'], C['leaf'], 0.4)), ('earth', tint(C['earth'], 1.05))]


def rect(b):
    return box(b[0], b[1], b[2], b[3])


def free_land():
    taken = [rect(corridor(r)).buffer(24, join_style=2) for r in ROADS] + [rect(l['box']).buffer(6, join_style=2) for l in LOTS.values()]
    taken += [rect(b).buffer(9, join_style=2) for b in TOWN['buildings']] + [rect(d[1:]).buffer(5, join_style=2) for d in TOWN['drives']]
    return box(-REACH, -REACH, REACH, REACH).difference(unary_union(taken))


def cells():
    """Number, west, south of a grid that is a little uneven."""
    r = np.random.default_rng(12)
    for i in range(int(2 * REACH / WIDE)):
        lean = r.uniform(0, DEEP)
        for j in range(int(2 * REACH / DEEP) - 1):
            yield i * 31 + j, -REACH + i * WIDE, -REACH + j * DEEP + lean


def fields():
    """Area, material and colour of each."""
    land = free_land()
    for k, x, z in cells():
        area = land.intersection(box(x + 0.7, z + 0.7, x + WIDE - 0.7, z + DEEP - 0.7))
        if area.area > 300 and k % 7:
            yield (area, *CROPS[(k * 5 + k // 3) % len(CROPS)])


def ridges(put, ground):
    """Trees where fields meet."""
    from . import nature            # which needs the atlas; the map only asks where fields are
    land, r = prep(free_land().buffer(4)), np.random.default_rng(31)
    for k, x, z in cells():
        for step in (0.0, 0.37):
            a, b = x + r.uniform(-0.3, 0.3), z + DEEP * step + r.uniform(-2, 2)
            if r.random() < 0.55 and land.contains(Point(a, b)) and ground.free(a, b, 2, 2):
                tree = nature.planted((0, 0, 2, 0, 1, 3)[r.integers(6)], int(r.integers(6)))
                put(a, b, int(r.integers(360)), tree[0], tree[1], None, (0.22, 2.4, 'tree trunk'), r.uniform(0.9, 1.4))
