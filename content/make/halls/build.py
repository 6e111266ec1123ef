"""Builds what is inside the town's buildings, with the house's own tools:  blender -b --python halls/build.py [-- name ...]"""
import json
import os
import sys
import time
import numpy as np

HERE = os.path.dirname(os.path.abspath(__file__))
MAKE = os.path.dirname(HERE)
sys.path[:0] = [os.path.join(MAKE, "house"), HERE, os.path.join(MAKE, "pictures"), MAKE]
import placards     # noqa: E402, F401  hangs its pictures before anybody asks where they lie
import build as house   # noqa: E402
import charts       # noqa: E402
import glb          # noqa: E402
import palette      # noqa: E402
import places       # noqa: E402
import shapes       # noqa: E402

palette.MATERIALS["halls"] = dict(rough=.6, texture="halls.jpg", shade=.4)
import bays         # noqa: E402
import dunmerra     # noqa: E402
import hall         # noqa: E402
import showrooms    # noqa: E402
import wexmoor      # noqa: E402

HALLS = {"hall-dunmerra": dunmerra.build, "hall-velora": showrooms.velora, "hall-dureru": showrooms.dureru, "hall-garage": bays.garage,
         "hall-wash": bays.wash, "hall-wexmoor-0": wexmoor.ground, "hall-wexmoor-1": wexmoor.upper}
VANISH, ALL = ((.3, 14), (1.0, 34)), 88     # metres large, and from where it is gone; the town's own walls go at 80
VILLA = ((.3, 14), (1.0, 20))               # small windows, and the family's yard before it is full already
EVENNESS = .14                              # halls are deeper than rooms, and their far ends shouldn't be dim
UPSTAIRS = ((1.5, 1.6), )                   # nobody sees it from below


def thin_out(model, vanish):
    """From the street one sees a room, not its buttons."""
    chunks = {}
    for (node, mat), parts in model.chunks.items():
        for part in parts:
            extent = np.ptp(part[0], axis=0)
            distance = next((d for size, d in vanish if extent.max() < size and extent.min() > .004 and mat in shapes.SMALL), ALL)
            name = node if distance == ALL else model.node("%s small %g" % (node, distance), hide_beyond=distance, vanishes=1)
            chunks.setdefault((name, mat), []).append(part)
    model.chunks = chunks
    for node in model.nodes.values():
        if not node["role"]:
            node["extra"].setdefault("hide_beyond", ALL)
            node["extra"]["vanishes"] = 1


def make(name, furnish):
    start = time.time()
    model = shapes.Model(name)
    hall = furnish(model)
    thin_out(model, UPSTAIRS if hall.storey == "first" else VILLA if name == "hall-wexmoor-0" else VANISH)
    drawn = {node for node, _ in model.chunks}
    model.nodes = {n: v for n, v in model.nodes.items() if n in drawn or v["role"]}
    charts.SIZES[name], charts.plan = 1024, hall
    next(iter(model.nodes.values()))["extra"]["light"] = charts.lay(model)
    meshes = house.gather(model)
    house.local(model, meshes)
    figures = glb.write(os.path.join(places.MODELS, "house", name + ".glb"), model.nodes, meshes)
    print("%-20s %6d triangles %5d kB %3d draws %3d lamps %4.1f s" % (name, figures["triangles"], figures["bytes"] // 1024, figures["draws"], hall.lamps, time.time() - start), flush=True)
    return hall


def rooms(models):
    """What the picture and the baker of light know of a building: its storeys by the names of their models."""
    storeys = list(models.values())
    (x0, z0, x1, z1), low, high = storeys[0].box, storeys[0].y, storeys[-1].y + storeys[-1].top
    sides = {side for s in storeys for side, *_ in s.openings}
    solids = [hall.span(x0, low, z0, x1, high, z1)] if len(sides) == 1 else []      # else one looks through it
    return dict(walls=["models/house/" + name for name in models], rooms=[s.spaces() for s in storeys],
                openings=[way for s in storeys for way in s.ways()], solids=solids, evenness=EVENNESS)


def main(only):
    path = os.path.join(HERE, "solids.json")
    solids = json.load(open(path)) if os.path.exists(path) else {}
    floors = {}                                  # of one building
    for name, furnish in HALLS.items():
        if only and not any(o in name for o in only):
            continue
        made = make(name, furnish)
        solids[name] = made.solids
        floors.setdefault(name.rstrip("-01"), {})[name] = made
    for name, storeys in floors.items():
        with open(os.path.join(places.MODELS, "house", name + "-rooms.json"), "w") as f:
            f.write(json.dumps(rooms(storeys), indent=1) + "\n")
    with open(path, "w") as f:
        f.write("{\n" + ",\n".join('"%s": [\n%s\n]' % (n, ",\n".join(map(json.dumps, s))) for n, s in sorted(solids.items())) + "\n}\n")


if __name__ == "__main__":
    main(sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else [])
    sys.stdout.flush()
    os._exit(0)
