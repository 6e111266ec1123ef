"""Second coordinates: where on a model's light map each of its surfaces lies.

No corner is split for them. Flat faces that lie in one plane and touch share a chart, so a wall is one piece whatever its
colours. Every other part is peeled like an orange: one side lies in the middle, those round it fold outwards, and the cut
goes through the side that nobody sees. Triangles of that side run the other way round on the map, and the baker skips them.
A chart's outermost corners lie in the middle of its outermost texels, so charts need no gutter.
"""
import hashlib
import numpy as np
from scipy.ndimage import maximum_filter1d
from scipy.sparse import coo_matrix
from scipy.sparse.csgraph import connected_components
import plan

SIZES = {"structure": 2048, "furnish-basement": 1024, "furnish-ground": 1024, "furnish-first": 1024, "furnish-top": 1024, "yard": 1024}
EYES = 1.55                   # metres above the floor: below it nobody sees undersides, above it no tops
FINEST = 40                   # texels on a metre
UP = np.array([0, 1, 0.0])


def lay(model):
    """Appends the second coordinates to the first ones of every chunk. Returns the mark of this layout, which its maps bear."""
    size = SIZES[model.name]
    # whoever only draws the same another way must not change the map: the last bits of places and directions don't count
    chunks = [(np.round(c[0], 6), np.round(c[1], 5), *c[2:]) for by in model.chunks.values() for c in by]
    flat = [i for i, c in enumerate(chunks) if np.ptp(c[1], axis=0).max() < 1e-3]
    peeled = sorted(set(range(len(chunks))) - set(flat))
    maps = [None] * len(chunks)                  # per chunk: metres on its chart
    charts = planes(chunks, flat, maps)
    for i in peeled:
        maps[i] = peel(*(chunks[i][k] for k in (0, 1, 4)))
        charts.append(([(i, slice(None))], importance(chunks[i][0], chunks[i][1])))
    extent = np.array([np.ptp(np.concatenate([maps[i][s] for i, s in members]), axis=0) for members, _ in charts])
    weight = np.array([w for _, w in charts])[:, None]
    fine, places = FINEST, None
    while places is None:
        tiles = np.maximum(np.ceil(extent * fine * weight).astype(int) + 1, 2)
        places = pack(tiles, size) if tiles.prod(1).sum() < size * size else None
        fine *= .97 if places is None else 1
    print("%-28s %d charts, %.0f texels on a metre" % (model.name, len(charts), fine))
    second = [np.zeros((len(c[0]), 2)) for c in chunks]
    for (members, _), room, tile, (at, turned) in zip(charts, extent, tiles, places):
        low = np.min([maps[i][s].min(0) for i, s in members], axis=0)
        for i, s in members:
            t = (maps[i][s] - low) / np.maximum(room, 1e-6) * (tile - 1)
            t = np.c_[tile[1] - 1 - t[:, 1], t[:, 0]] if turned else t
            second[i][s] = (at + t + .5) / size
    k = iter(second)
    for by in model.chunks.values():
        by[:] = [(p, n, c, np.c_[uv, next(k)], f) for p, n, c, uv, f in by]
    return hashlib.sha1(np.round(np.concatenate(second) * size * 8).astype(int).tobytes()).hexdigest()[:8]


def floor_below(y):
    return max((f["y"] for f in plan.FLOORS.values() if f["y"] <= y + .05), default=0)


def importance(p, n):
    """Surfaces between two storeys, in the earth or on the roofs need no fine light."""
    at, side = p.mean(0) + n.mean(0) * .08, n.mean(0)[1]
    if abs(side) > .9 and np.ptp(p[:, 1]) < .01 and any(abs(p[0, 1] - f["ceiling" if side > 0 else "y"]) < .03 for f in plan.FLOORS.values()):
        return .02
    if at[1] < -2.9:
        return .02
    if at[1] < -.1 and not plan.inside(plan.OUTLINE, at[0], at[2]):
        return .12
    return .4 if at[1] > 10.9 else 1


def planes(chunks, flat, maps):
    """Charts of touching faces that lie in one plane and look the same way."""
    if not flat:
        return []
    start = np.cumsum([0] + [len(chunks[i][0]) for i in flat])
    p, n = (np.concatenate([chunks[i][k] for i in flat]) for k in (0, 1))
    tris = np.concatenate([chunks[i][4] + s for i, s in zip(flat, start)])
    plane = np.c_[np.round(n, 2), np.round((p * n).sum(1) / .008)]
    _, corner = np.unique(np.c_[plane, np.round(p / .006)], axis=0, return_inverse=True)
    corner = corner.reshape(-1)
    edges = np.r_[corner[tris[:, :2]], corner[tris[:, 1:]]]
    _, part = connected_components(coo_matrix((np.ones(len(edges)), edges.T), shape=(corner.max() + 1,) * 2), directed=False)
    part = part[corner]
    for i, s in zip(flat, start):
        m = n[s]
        across = np.cross(UP, m) if abs(m[1]) < .9 else np.cross([0, 0, 1.0], m)
        across /= np.linalg.norm(across)
        maps[i] = chunks[i][0] @ np.array([across, np.cross(m, across)]).T
    members = {}
    for i, s in zip(flat, start):
        own = part[s:s + len(chunks[i][0])]
        for k in np.unique(own):
            members.setdefault(k, []).append((i, np.flatnonzero(own == k)))
    out = []
    for group in members.values():
        at = np.concatenate([chunks[i][0][s] for i, s in group])
        out.append((group, importance(at, chunks[group[0][0]][1])))
    return out


def hidden(side, p):
    """Whether nobody sees the faces of this part that look to one side."""
    low, high = p.min(0), p.max(0)
    ground = floor_below((low[1] + high[1]) / 2)
    if ground < 0 and not plan.inside(plan.OUTLINE, *((low + high) / 2)[[0, 2]]):
        ground = 0                                # round the house one doesn't stand in its cellar
    if side[1] < -.9:
        return low[1] - ground < EYES
    if side[1] > .9:
        return high[1] - ground > EYES
    at = (low + high) / 2 + side * (np.abs(side) @ (high - low) / 2 + .05)        # against a wall?
    floor = next((k for k, f in plan.FLOORS.items() if f["y"] == ground), None)
    return plan.inside(plan.OUTLINE, at[0], at[2]) and floor is not None and plan.room_at(floor, at[0], at[2]) is None


def peel(p, n, f):
    """Lays the outside of a part flat, in metres."""
    mean = n.mean(0)
    length = np.linalg.norm(mean)
    if length > .3 and (n @ mean / length).min() > .2:
        return unfold(p, n, f, mean / length)[0]
    sides = np.unique(np.round(n, 2), axis=0)
    boxy = len(sides) <= 6 and np.isin(np.round(np.abs(sides @ sides.T), 1), (0, 1)).all()
    ways = [s / np.linalg.norm(s) for s in np.r_[sides, -sides]] if boxy else [UP, -UP]
    best = None
    for way in ways:
        if hidden(-way, p) or not (n @ way < -.9).any():
            laid, area = unfold(p, n, f, way)
            if best is None or area < best[1] * .95:
                best = laid, area
    return (best or unfold(p, n, f, UP))[0]


def unfold(p, n, f, way):
    """`way` is the side in the middle."""
    side = next((s for s in n if abs(s @ way) < .05), UP if abs(way[1]) < .9 else np.array([1.0, 0, 0]))
    across = np.cross(side, way)
    across /= np.linalg.norm(across)
    axes = np.array([across, np.cross(way, across)])
    q, out = p @ axes.T, n @ axes.T
    q = q - (q.min(0) + q.max(0)) / 2
    lean = np.linalg.norm(out, axis=1)
    depth = (p @ way).max() - p @ way
    bottom = n @ way < -.9
    area = np.linalg.norm(np.cross(p[f[:, 1]] - p[f[:, 0]], p[f[:, 2]] - p[f[:, 0]]), axis=1) / 2
    area = area[~bottom[f].all(1)].sum()
    a, b = np.ptp(q, axis=0)
    h = depth.max()
    # long sides are squeezed, so that the map's corners stay small
    k = 1.7 * area - a * b
    squeeze = np.clip((-(a + b) + np.sqrt((a + b) ** 2 + 4 * max(k, 0))) / (4 * h + 1e-9), .12, 1)
    if (lean < .98).all() and not bottom.any():
        squeeze = min(squeeze, .5)
    fold = out / np.maximum(lean, 1e-6)[:, None] * np.clip(lean / .5, 0, 1)[:, None]
    under = np.clip(-(n @ way), 0, 1) * max(a, b) * .25
    laid = q + fold * (depth * squeeze + under)[:, None]
    if bottom.any():
        corner = np.where(q < -1e-5, -1, 1) * (np.array([a, b]) / 2 + h * squeeze)
        laid[bottom] = corner[bottom]
    return laid, np.ptp(laid, axis=0).prod()


def pack(tiles, size):
    """Places for rectangles, the tallest first, each as low as it gets; None when there are too many."""
    turned = tiles[:, 1] > tiles[:, 0]
    wide = np.where(turned[:, None], tiles[:, ::-1], tiles)
    top, out = np.zeros(size, int), [None] * len(tiles)
    for i in np.lexsort((-wide[:, 0], -wide[:, 1])):
        w, h = wide[i]
        if w > size:
            return None
        over = maximum_filter1d(top, w, origin=-(w // 2), mode="nearest")[:size - w + 1]
        x = int(over.argmin())
        y = top[x:x + w].max()
        if y + h > size:
            return None
        top[x:x + w] = y + h
        out[i] = np.array([x, y]), turned[i]
    return out
