"""The town: its ground, which is always there, its streets, which come and go with the player, and what stands for them
from far away."""
import json
from math import cos, radians, sin

import strollers
from scene import To, number, read
from solids import LEAVES, POSTS, box, ramps
from surface import surface


def build(scenes):
    house, shapes, moving, parked, kerb = scenes.house, *(read(f"town/{name}.json") for name in ("solids", "moving", "parked", "kerb"))
    house.add("Town")
    for file in ("ground", "hills"): house.model("Town/" + file, "town/" + file)
    house.add("Town solids")
    for name, b in shapes["ground"]: box(house, "Town solids/" + name, b)
    ramps(house, "Town solids", shapes["ramps"])
    race_track(scenes, shapes["plates"])
    walk_on(scenes, house.add("Town solids/ground_hills grass"), "town/hills")
    walk_on(scenes, house.model("Uneven open muddy field", "town/mud", scenes.plan["mud"]["position"]), "town/mud")
    for path, _ in scenes.plan["town"]["cells"]:
        if "/Town/" not in path: continue
        name = path.rpartition("/")[2]
        house.on(house.model("Town/Far " + name, "town/town-far", part="Far " + name), "CellStandIn", cell=path)
        street(scenes["Town/" + name], name, shapes["cells"][name], moving.get(name, []), parked.get(name, []), kerb.get(name, []))
        buckets(scenes["Town/" + name], name, shapes["cells"][name]["boxes"], scenes.plan["town"])


def walk_on(scenes, path, file):
    """A model that is its own collider."""
    scenes.files["models/" + file] = surface(file)
    scenes.house.on(path, "Collider", kind="Mesh", mesh="models/" + file)


def race_track(scenes, plates):
    """One sheet through the middle of all plates, since tyre marks end where one collider meets the next."""
    points = []
    for plate in plates:
        (x, y, z), turn = plate["at"], radians(plate["yaw"])
        points += [dict(x=number(x + side * cos(turn)), y=number(y), z=number(z - side * sin(turn))) for side in (-plate["width"] / 2, plate["width"] / 2)]
    corners = [(i + k) % len(points) for i in range(0, len(points), 2) for k in (0, 2, 1, 1, 2, 3)]
    scenes.files["models/town/circuit"] = json.dumps(dict(points=points, corners=corners)) + "\n"
    path = scenes.house.add("Town solids/" + plates[0]["name"])
    scenes.house.on(path, "Collider", kind="Mesh", mesh="models/town/circuit")


SLIM, SPOUT = 0.5, 0.45    # metres; how far that of a hand pump reaches


def passable(title, b):
    """Cloth only stops the camera, which passes fences, and whatever is too slim to hide somebody for long."""
    if title.startswith("cloth "): return dict(trigger=True, layer=LEAVES)
    return dict(layer=POSTS) if title == "fence" or max(b[3] - b[0], b[5] - b[2]) < SLIM < b[4] - b[1] else {}


def street(cell, name, shapes, moving, parked, kerb):
    root = cell.add("OUTDOOR - " + name)
    cell.on(root, "WorldStreamCell")
    cell.model(root + "/Town", "town/town-" + name)
    for thing in moving: cell.model(f"{root}/{thing['name']}", "town/" + thing["file"], thing["at"], thing["yaw"], part=thing["part"])
    for i, car in enumerate(kerb): cell.model(f"{root}/Parked car {i}", "town/kerb", car["at"], car["yaw"], part=car["look"])
    cell.add(root + "/Solids")
    boxes = [box(cell, f"{root}/Solids/{title}", b, **passable(title, b)) for title, b in shapes["boxes"]]
    rows = {row: cell.model(f"{root}/Parked {row}", "town/town-parked", part=row) for row in sorted({p["row"] for p in parked})}
    for p in parked:
        cell.on(boxes[p["solid"]], "ParkedTwoWheeler", row=To(rows[p["row"]]), one=f"{name} {p['solid']}", look=p["look"], yaw=p["yaw"],
                mass=16 if "bicycle" in p["look"] else 105)
    for b in shapes["crowns"]: box(cell, f"{root}/Solids/leaves", b, trigger=True, layer=LEAVES)
    ramps(cell, root + "/Solids", shapes["ramps"])


def buckets(cell, name, boxes, town):
    """One below the spout of each hand pump."""
    for title, (x0, y, z0, x1, _, z1) in boxes:
        if title != "hand pump": continue
        x, z = (x0 + x1) / 2, (z0 + z1) / 2
        aside, ahead = strollers.facing(town, x, z)
        cell.model(f"OUTDOOR - {name}/Bucket", "town/bucket", (x + aside * SPOUT, y + 0.1, z + ahead * SPOUT))
