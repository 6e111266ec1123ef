"""What blows do to vehicles. All of it follows from the roles that a drawing's record gives to its nodes."""
import json, struct

from scene import ROOT, To, read

TRAFFIC = "saloon", "minivan", "rickshaw"
HANGS = {"bumper_front": (0, 0, 5), "bumper_rear": (0, 0, -5)}    # degrees that a bumper droops at one end
LAMPS = {"front": ("head lamp", "daytime lamp", "lamp cover"), "rear": ("tail lamp", "brake lamp")}
SMALL = "front indicator", "rear indicator", "reverse lamp"    # these break off whole
SKIN = ("body", "fixtures", "glass", "bonnet", "tailgate", "bumper", "door", "lamp cover", "removable top", "sunroof", "trim", "rear bow", "front bow", "side windows", "cabin")


def parts(roles):
    """Panes crack, lids spring open, bumpers fall off. Speeds are those of the blow, in m/s."""
    for n in roles.get("glass", []) + roles.get("sunroof", []):    # first: what sits in a door breaks before that springs open
        laminated = n.get("laminated")
        yield dict(id=n["node"], kind="Glass", surfaces=[n["node"]], laminated=laminated, frontalImpactReach=2.6 if laminated else None)
    for role in ("bonnet", "tailgate", "door"):
        for n in roles.get(role, []):
            lid = role == "bonnet"
            yield dict(id=n["node"], kind="Bonnet" if lid else "Door", surfaces=[n["node"]], hinge=n["node"], hingeAxis=tuple(n["axis"]), openingSign=n["opening"],
                       crackSpeed=7.2 if lid else 11, breakSpeed=25 if lid else 28, influenceRadius=0.9 if lid else 0.35)
    for n in roles.get("bumper", []):
        yield dict(id=n["node"], kind="Bumper", surfaces=[n["node"]], hinge=n["node"], hingeAngles=HANGS[n["node"]], influenceRadius=0.5)
    for end, kinds in LAMPS.items():
        for side in ("left", "right"):
            nodes = [lens(n) for kind in kinds for n in roles.get(kind, []) if n.get("side") == side]
            if nodes: yield dict(id=f"{end} lamp {side}", kind="Lamp", surfaces=nodes, influenceRadius=0.9)


def lens(lamp): return lamp.get("lens", lamp["node"])    # several may burn as one


def lamps(roles): return {lens(n) for role, nodes in roles.items() if "lamp" in role or "indicator" in role for n in nodes}


def damage(scene, path, name, drawn, place, yaw):
    roles = drawn["nodes"]
    bay = smoke = None
    if "engine bay" in roles:
        bay = scene.model(f"{path}/Engine bay", name, place(roles["engine bay"][0]["at"]), yaw, part=roles["engine bay"][0]["node"])
        smoke = tuple(roles["smoke"][0]["at"])
    nose = drawn["hull"]["centre"][2] + drawn["hull"]["size"][2] / 2
    scene.on(path, "VehicleDamage", panels=sorted({*(n["node"] for role in SKIN for n in roles.get(role, [])), *lamps(roles)}),
             lining=roles["cabin"][0]["node"] if "cabin" in roles else None, breakableParts=list(dict.fromkeys(lens(n) for role in SMALL for n in roles.get(role, []))), impactParts=list(parts(roles)),
             engineBay=bay and To(bay), ventedCompartment=drawn.get("vented"), engineSmokeAnchor=smoke, fittedFrontZ=nose)


def single(number): return struct.unpack("f", struct.pack("f", number))[0]


def keys(file):
    """A key for each mesh, as VehicleMeshSource finds it from what a picture knows, and the node that has it."""
    raw = (ROOT/f"content/models/{file}.glb").read_bytes()
    drawn = json.loads(raw[20:20 + struct.unpack_from("<I", raw, 12)[0]])
    for node in drawn["nodes"]:
        if "mesh" not in node: continue
        mesh = drawn["meshes"][node["mesh"]]
        corners = [drawn["accessors"][p["attributes"]["POSITION"]] for p in mesh["primitives"]]
        low, high = ([f(a[end][i] for a in corners) for i in range(3)] for f, end in ((min, "min"), (max, "max")))
        low[2], high[2] = -high[2], -low[2]    # files are right-handed
        thousandths = lambda values: ",".join(str(round(single(v * 1000))) for v in values)
        yield "|".join((mesh["name"], str(sum(a["count"] for a in corners)), str(len(corners)), str(sum(drawn["accessors"][p["indices"]]["count"] for p in mesh["primitives"])),
                        thousandths(single(a + b) / 2 for a, b in zip(low, high)), thousandths(single(b - a) for a, b in zip(low, high)))), f"models/{file}#{node['name']}"


def build(scenes):
    files = [f"vehicles/{r.stem}{end}" for r in sorted((ROOT/"content/vehicles").glob("*.json")) for end in ("", ".middle")]
    files += [f"traffic/{name}{end}" for name in TRAFFIC for end in ("", ".far")]
    sources = [dict(key=key, path=path) for file in files if (ROOT/f"content/models/{file}.glb").exists() for key, path in keys(file)]
    scenes.files["VehicleDamageSources/index"] = json.dumps(dict(sources=sources), indent=1) + "\n"
    for name in TRAFFIC:
        drawn = read(f"../models/traffic/{name}.json")
        damage(scenes["Traffic/" + name], name.capitalize(), "traffic/" + name, {**drawn, "nodes": {"body": [{"node": "body"}], **drawn["nodes"]}}, tuple, 0)
