"""How soft the field before the house is: pools between humps, and one firm way through along the humps."""
import json
from heapq import heappop, heappush
from math import hypot

from scene import To
from surface import surface

FIELD = "town/mud"
COLUMNS, ROWS = 128, 192    # of the map, as the game reads it
LEFT, NEAR, WIDE, LONG = -21, -82, 35.85, 59.75    # what it covers, in the field's own axes
WET, SHORE = 0.2, 0.195    # heights: of the pools, and below which the rim begins, where ruts would hang in the air
POOL, DEEPEST, HUMP, FIRM = 200, 255, 40, 8    # softness
PATH, EDGE = 1.5, 0.8    # metres from its middle; and until it is as soft as all


def build(scenes):
    scenes.files["Offroad/FrontPlotMud"] = json.dumps(dict(ground="models/" + FIELD, softness="Offroad/FrontPlotMud")) + "\n"
    scenes.files["Offroad/FrontPlotMud.bytes"] = softness()
    scenes.house.on("Tavren", "MudFootEffects")

    tyres = scenes["VehicleTyreEffects139"]
    drops = tyres.add("Vehicle tyre effects/Bounded wheel mud splashes")
    tyres.on(drops, "Emitter", film="Offroad/MudDroplets", look="Stretched", lengthBySize=1.5, lengthBySpeed=0.05, greatest=0.08, gravity=dict(low=1.4, high=1.4),
             fade=dict(keys=[dict(time=t, value=v) for t, v in ((0, 1), (0.65, 1), (1, 0))]))
    tyres.on("Vehicle tyre effects", "WheelMudEffects", splashes=To(drops, "Emitter"))


def softness():
    heights = {(p["x"], p["z"]): p["y"] for p in json.loads(surface(FIELD))["points"]}
    xs, zs = sorted({x for x, _ in heights}), sorted({z for _, z in heights})
    grid = [[heights[x, z] for x in xs] for z in zs]
    soft, way = [[stir(grid, i, j) for i in range(len(xs))] for j in range(len(zs))], path(grid, xs, zs)

    def at(x, z):
        if blend(grid, x, z) < SHORE: return 0
        row = max(int((z - NEAR) / LONG * (len(zs) - 1)) - 2, 0)    # it has one corner in each
        off = min(distance(x, z, a, b) for a, b in zip(way[row:], way[row + 1:row + 6]))
        return round(FIRM + (blend(soft, x, z) - FIRM) * min(max((off - PATH) / EDGE, 0), 1))
    return bytes(at(LEFT + WIDE * i / (COLUMNS - 1), NEAR + LONG * j / (ROWS - 1)) for j in range(ROWS) for i in range(COLUMNS))


def stir(grid, i, j):
    """Deepest in the middle of a pool, and the firmer the higher a hump."""
    height = grid[j][i]
    if height > WET + 0.001: return max(POOL - 2000 * (height - WET), HUMP)
    around = [grid[y][x] <= WET + 0.001 for y in (j - 1, j, j + 1) for x in (i - 1, i, i + 1) if 0 <= y < len(grid) and 0 <= x < len(grid[0])]
    return POOL + (DEEPEST - POOL) * sum(around) / len(around)


def blend(grid, x, z):
    """Between the four corners around a place."""
    u, v = (x - LEFT) / WIDE * (len(grid[0]) - 1), (z - NEAR) / LONG * (len(grid) - 1)
    i, j = min(int(u), len(grid[0]) - 2), min(int(v), len(grid) - 2)
    low, high = (row[i] + (row[i + 1] - row[i]) * (u - i) for row in grid[j:j + 2])
    return low + (high - low) * (v - j)


def path(grid, xs, zs):
    """From one end of the field to the other, over high ground where there is some."""
    ends, open, seen = len(grid) - 1, [(0, (i, 0), None) for i in range(4, len(xs) - 4)], {}
    while open:
        so_far, spot, before = heappop(open)
        if spot in seen: continue
        seen[spot] = before
        i, j = spot
        if j == ends: break
        for step in (-1, 0, 1):
            if 3 < i + step < len(xs) - 4: heappush(open, (so_far + hypot(1, step) * (0.3 + 60 * max(0.29 - grid[j + 1][i + step], 0)), (i + step, j + 1), spot))
    way = []
    while spot: way, spot = [(xs[spot[0]], zs[spot[1]]), *way], seen[spot]
    return way


def distance(x, z, a, b):
    """From a piece of the way."""
    (ax, az), (bx, bz) = a, b
    share = ((x - ax) * (bx - ax) + (z - az) * (bz - az)) / ((bx - ax) ** 2 + (bz - az) ** 2)
    share = min(max(share, 0), 1)
    return hypot(x - ax - share * (bx - ax), z - az - share * (bz - az))
