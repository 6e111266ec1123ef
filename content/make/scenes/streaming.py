"""Which scenes come and go with the player, and what the game may spend on what he sees."""
import json

from scene import ROOT, All, To


def build(scenes):
    house, town = scenes.house, scenes.plan["town"]
    house.add("Streaming")
    for x, y, z, yaw in town["roadside_returns"]: house.add("Streaming/Roadside return", (x, y, z), yaw, roadside=True)
    house.on("Streaming", "WorldStreamController", player=To("Tavren"), view=To("Main camera", "Camera"),
             reclaimUnusedAssets=True, cells=lambda _: [cell(path, b, scenes[path.removeprefix("scenes/")]) for path, b in town["cells"]])
    house.on("Streaming", "Arrival", player=To("Tavren"))
    house.on("Streaming", "HouseGpuQualityBudget", singleLowCascade=True, lowSoftShadows=True, simpleMatteLighting=True,
             simpleFoliageLighting=True)
    house.on("Streaming", "HouseSunShadowBudget", sun=To("Day and night", "Daylight"))
    house.on("Streaming", "WorldEdgeRecovery", player=To("Tavren", "ThirdPersonMotor"), roadsideReturns=All(roadside=True))


def cell(path, planned, scene):
    """The box round all that a cell shows, and how many drawables it brings."""
    looks = scene.having("file")
    boxes = [planned] + [extent(o["file"]) for o in looks if o["file"].startswith(("town/town-", "house/")) and not o["part"]]
    low, high = [min(b[i] for b in boxes) for i in range(3)], [max(b[i] for b in boxes) for i in range(3, 6)]
    probes = [fields["probes"] for o in scene.objects.values() for type, fields in o["components"] if type == "Interior"]
    return dict(scenePath=path, authoredRenderers=len(looks), probes=probes,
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
