"""The scenes that come and go with the player: the cells of the town, and what furnishes each storey of the house."""
import json

import halls
import household
from scene import ROOT, Scene


def build(source, world, town, moving):
    """Path below content/scenes -> scene."""
    scenes = {}
    for path, bounds in world["town"]["cells"]:
        group, name = path.split("/")[1:]
        scenes[f"{group}/{name}"] = street(source, name, town["cells"][name], moving.get(name, [])) if group == "Town" else storey(source, name, bounds)
    return scenes


def street(source, name, solids, moving):
    scene, root = Scene(source), "OUTDOOR - " + name
    scene.add(root, cell=True)
    scene.add(root + "/Town", looks=True, file="town/town-" + name)
    for thing in moving:
        scene.add(f"{root}/{thing['name']}", thing["at"], thing["yaw"], looks=True, file="town/" + thing["file"], part=thing["part"])
    scene.add(root + "/Solids")
    for title, b in solids["boxes"]: household.box(scene, root + "/Solids", title, b)
    household.ramps(scene, root + "/Solids", solids["ramps"])
    halls.furnish(scene, root, name, household.box)
    return scene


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
    """Of a model whose drawables stand at its origin; "joined" things lie within them. Model files mirror z."""
    data = (ROOT/f"content/models/{file}.glb").read_bytes()
    listed = json.loads(data[20:20 + int.from_bytes(data[12:16], "little")])
    meshes = [listed["meshes"][n["mesh"]] for n in listed["nodes"] if "mesh" in n and "joined" not in n.get("extras", {})]
    parts = [listed["accessors"][p["attributes"]["POSITION"]] for m in meshes for p in m["primitives"]]
    x0, y0, z1 = (min(a["min"][i] for a in parts) for i in range(3))
    x1, y1, z0 = (max(a["max"][i] for a in parts) for i in range(3))
    return x0, y0, -z0, x1, y1, -z1
