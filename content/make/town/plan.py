"""Reads the town plan: roads, which street a building looks at, which cell it belongs to."""
import json
import places

LEVEL = 0.05            # pavements, lots and lawns; roads lie at 0
WORLD = json.load(open(places.PLAN))
TOWN = WORLD['town']
ROADS = TOWN['roads']
CELLS = {c[0].split('/')[-1]: c[1] for c in TOWN['cells'] if '/Town/' in c[0]}
HOMES = ('Kelbo Lane', 'West Garden Road', 'Garden Road')
LOTS = {l['id']: l for l in TOWN['lots']}


def corridor(road, half=None):
    """Box of a road with its pavements, or of the carriageway alone when half is given."""
    h = road['carriageway'] / 2 + road['pavement'] if half is None else half
    along = [road['a'] - h, road['b'] + h]
    if road['runs'] == 'east-west':
        return [along[0], road['at'] - h, along[1], road['at'] + h]
    return [road['at'] - h, along[0], road['at'] + h, along[1]]


def carriage(road):
    return corridor(road, road['carriageway'] / 2)


def beside_road(x, z, reach=6.0):
    """Whether somebody who walks along a street comes by."""
    return any(b[0] - reach < x < b[2] + reach and b[1] - reach < z < b[3] + reach for b in map(corridor, ROADS))


def cell_of(x, z):
    """The cell whose box holds or is nearest to a point."""
    def away(b):
        return max(b[0] - x, 0, x - b[3]) ** 2 + max(b[2] - z, 0, z - b[5]) ** 2
    return min(CELLS, key=lambda n: (away(CELLS[n]), n))


def fronts(box):
    """Streets beside a building: (gap to the pavement, yaw towards it, road), nearest first."""
    x0, z0, x1, z1 = box[:4]
    x, z = (x0 + x1) / 2, (z0 + z1) / 2
    out = []
    for r in ROADS:
        c = corridor(r)
        if r['runs'] == 'east-west' and c[0] < x < c[2]:
            out.append((c[1] - z1, 0, r) if z < r['at'] else (z0 - c[3], 180, r))
        elif r['runs'] == 'north-south' and c[1] < z < c[3]:
            out.append((c[0] - x1, 90, r) if x < r['at'] else (x0 - c[2], 270, r))
    return sorted(out, key=lambda o: o[0])


def local_frame(box, yaw):
    """Where a thing built in 0..width, 0..-depth goes so that it fills the box and looks along yaw."""
    x0, z0, x1, z1 = box[:4]
    at = {0: (x0, z1), 90: (x1, z1), 180: (x1, z0), 270: (x0, z0)}[yaw]
    size = (x1 - x0, z1 - z0) if yaw in (0, 180) else (z1 - z0, x1 - x0)
    return at, size


def world_box(at, yaw, x0, z0, x1, z1):
    """A box of such a local frame in the world."""
    def turn(x, z):
        return {0: (x, z), 90: (z, -x), 180: (-x, -z), 270: (-z, x)}[yaw]
    a, b = turn(x0, z0), turn(x1, z1)
    return [round(v, 3) for v in (at[0] + min(a[0], b[0]), at[1] + min(a[1], b[1]), at[0] + max(a[0], b[0]), at[1] + max(a[1], b[1]))]
