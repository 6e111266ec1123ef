#!/usr/bin/python3
"""Writes content/models/house/rooms.json from the world's plan: the rooms of the family's house, and what lies open
between them and to the outside. The picture draws only what can be seen through these openings."""
import json, sys
from pathlib import Path

HERE = Path(__file__).resolve().parent
SLAB = 0.08     # half of a floor's thickness belongs to the rooms on both sides
WALL = 0.07     # so does half of an inner wall, with the sides of its doorways
THIN = 0.02
CORNER = 2.5    # metres in which one may look through two windows
EAVES = 0.3     # metres from the rim of the terrace, over which one looks down
LOOKS_IN = 8    # metres from which one sees more than the curtains of a window


def point(x, y, z):
    return dict(zip("xyz", (round(v, 3) for v in (x, y, z))))


def span(x0, y0, z0, x1, y1, z1):
    return dict(low=point(x0, y0, z0), high=point(x1, y1, z1))


def across(axis, at, a, b, y0, y1):
    """A flat box in a wall that stands across `axis`."""
    return span(at - THIN, y0, a, at + THIN, y1, b) if axis == "x" else span(a, y0, at - THIN, b, y1, at + THIN)


def corners(house, wall):
    """Where rooms end that lie at this wall: an arch may lead into two of them."""
    k = 0 if wall["axis"] == "x" else 1
    boxes = [b for r in house["rooms"] if r["floor"] == wall["floor"] for b in r["boxes"]]
    return sorted({e for b in boxes if min(abs(b[k] - wall["at"]), abs(b[k + 2] - wall["at"])) < 2 * WALL for e in (b[1 - k], b[3 - k])})


def openings(house):
    for wall in house["walls"]:
        y = house["floors"][wall["floor"]]["y"]
        if "top" in wall: continue    # parapets
        for a, b, kind, y0, y1 in wall["openings"]:
            ends = [a, *(e for e in corners(house, wall) if a < e < b), b]
            for low, high in zip(ends, ends[1:]):
                yield dict(across(wall["axis"], wall["at"], low, high, y + y0, y + y1), glass=kind in ("window", "high", "glass"))


def joints(house):
    """Where rooms touch without a wall between them."""
    rooms = [(r["floor"], r["id"], b) for r in house["rooms"] if not r["open_air"] for b in r["boxes"]]
    for i, (floor, one, p) in enumerate(rooms):
        for other_floor, other, q in rooms[i + 1:]:
            if floor != other_floor or one == other: continue
            y0, y1 = house["floors"][floor]["y"], house["floors"][floor]["ceiling"]
            for axis, k in (("x", 0), ("z", 1)):
                for low, high in ((p, q), (q, p)):
                    if abs(low[k + 2] - high[k]) > 0.01: continue
                    a, b = max(low[1 - k], high[1 - k]), min(low[3 - k], high[3 - k])
                    if b - a > 0.1: yield dict(across(axis, high[k], a, b, y0, y1), glass=False)


def storeys(house):
    """The stairs join the floors."""
    x0, z0, x1, z1 = house["stairs"]["well"]
    for below, above in house["stairs"]["storeys"]:
        y = (house["floors"][below]["ceiling"] + house["floors"][above]["y"]) / 2
        yield dict(span(x0, y - THIN, z0, x1, y + THIN, z1), glass=False)


def skylight(house):
    x0, z0, x1, z1 = house["fittings"]["sunroof"]["opening"]
    y = (house["floors"]["top"]["ceiling"] + house["roofs"][0][5]) / 2
    yield dict(span(x0, y - THIN, z0, x1, y + THIN, z1), glass=True)


def main():
    house = json.loads((HERE/"world.json").read_text())["house"]
    rooms = []
    for r in house["rooms"]:
        floor = house["floors"][r["floor"]]
        if r["open_air"]: continue
        spaces = [span(x0 - WALL, floor["y"] - SLAB, z0 - WALL, x1 + WALL, floor["ceiling"] + SLAB, z1 + WALL) for x0, z0, x1, z1 in r["boxes"]]
        rooms.append(dict(name=f'{r["floor"]} {r["id"]}', spaces=spaces))
    x0, z0, x1, z1 = house["lift"]["shaft"]
    rooms.append(dict(name="lift", spaces=[span(x0, house["floors"]["basement"]["y"] - SLAB, z0, x1, house["roofs"][1][5], z1)]))
    x0, y0, z0, x1, y1, z1 = house["indoor"][0]    # the storeys that fill the whole outline
    storeyed = span(x0 + CORNER, y0, z0 + CORNER, x1 - CORNER, y1, z1 - CORNER)
    ends = [[edge(s[end][axis] for r in rooms for s in r["spaces"]) for axis in "xz"] for end, edge in (("low", min), ("high", max))]
    (x0, z0), (x1, z1) = ends
    terrace = dict(span(x0 + EAVES, y0, z0 + EAVES, x1 - EAVES, y1, z1 - EAVES), fromAbove=True)
    lists = dict(rooms=rooms, openings=[*openings(house), *joints(house), *storeys(house), *skylight(house)], solids=[storeyed, terrace])
    text = ",\n".join(f'"{name}": [\n' + ",\n".join(json.dumps(e) for e in entries) + "\n]" for name, entries in lists.items())
    file = HERE.parents[1]/"models/house/rooms.json"
    text = f'{{"walls": ["models/house/structure"], "looksIn": {LOOKS_IN},\n{text}}}\n'
    if "--check" not in sys.argv: file.write_text(text)
    elif file.read_text() != text: sys.exit("rooms.json is older than the plan: run content/make/world/rooms.py")


if __name__ == "__main__": main()
