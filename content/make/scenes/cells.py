"""The scenes that come and go with the player: the cells of the town, and what furnishes each storey of the house."""
import json

import household
from scene import ROOT, Scene


def build(source, world, town):
    """Path below content/scenes -> scene."""
    scenes = {}
    for path, bounds in world["town"]["cells"]:
        group, name = path.split("/")[1:]
        scenes[f"{group}/{name}"] = street(source, name, town["cells"][name]) if group == "Town" else storey(source, name, bounds)
    return scenes


def street(source, name, solids):
    scene, root = Scene(source), "OUTDOOR - " + name
    scene.add(root, cell=True)
    scene.add(root + "/Town", looks=True, **near(name))
    scene.add(root + "/Solids")
    for title, b in solids["boxes"]: household.box(scene, root + "/Solids", title, b)
    household.ramps(scene, root + "/Solids", solids["ramps"])
    return scene


def near(name):
    """Cells without a model of their own yet show their coarse one."""
    file = f"town/town-{name}"
    return dict(file=file) if (ROOT/f"content/models/{file}.glb").exists() else dict(file="town/town-far", part="Far " + name)


def storey(source, name, bounds):
    scene = Scene(source)
    scene.add(name, cell=True)
    for file in household.FURNITURE[name]: scene.add(f"{name}/{file}", looks=True, file="house/" + file)
    household.things(scene, name, lambda at: household.within(bounds, at))
    return scene


def listed(world, scenes):
    """What the streaming needs to know: path, the box round all that a cell shows, and how many drawables it brings."""
    for path, plan in world["town"]["cells"]:
        looks = scenes[path.partition("/")[2]].having(looks=True)
        boxes = [plan] + [extent(o["file"]) for o in looks if o["file"].startswith(("town/town-", "house/")) and not o.get("part")]
        low, high = [min(b[i] for b in boxes) for i in range(3)], [max(b[i] for b in boxes) for i in range(3, 6)]
        yield dict(scenePath=path, authoredRenderers=len(looks),
                   bounds=dict(centre=tuple((a + b) / 2 for a, b in zip(low, high)), half=tuple((b - a) / 2 for a, b in zip(low, high))))


def extent(file):
    """Of a model whose nodes stand at its origin. Model files mirror z."""
    data = (ROOT/f"content/models/{file}.glb").read_bytes()
    parts = [a for a in json.loads(data[20:20 + int.from_bytes(data[12:16], "little")])["accessors"] if "min" in a and a["type"] == "VEC3"]
    x0, y0, z1 = (min(a["min"][i] for a in parts) for i in range(3))
    x1, y1, z0 = (max(a["max"][i] for a in parts) for i in range(3))
    return x0, y0, -z0, x1, y1, -z1
