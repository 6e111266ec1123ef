"""What opens and moves on a vehicle's body: its fuel filler, roofs of three kinds, and the jets of a lift."""
from math import hypot

from car_skin import Skin, along, cross, less, unit
from drawing import Drawing
from scene import To

GRID = 9    # heights of the skin below a flap, in each direction


def filler(scene, path, name, roles, kind):
    """A flap in the flattest metal near the place that the drawing gives it. On quads the cap alone, on the tank."""
    at, quad = roles["filler"][0]["at"], kind == "quad"
    size = 0.085 if quad else 0.15
    skin = Skin(name)
    outward = (0, 1, 0) if quad else (1 if at[0] > 0 else -1, 0, 0)
    corners, middle, normal = skin.flattest(at, outward, size * 0.72, 0.05 if quad else 0.2)
    up = unit(cross(normal, (0, 0, 1 if normal[0] < 0 else -1)))
    right = cross(up, normal)
    around = list(skin.near(middle, size * 1.5))
    steps = [(i / (GRID - 1) - 0.5) * size for i in range(GRID)]
    heights = {(x, y): skin.height(along(along(middle, right, x), up, y), normal, around) for y in steps for x in steps}
    known = [spot for spot, height in heights.items() if height is not None]
    nearest = lambda spot: heights[min(known, key=lambda other: hypot(other[0] - spot[0], other[1] - spot[1]))]    # beyond an edge
    a, b, c = (skin.points[i] for i in corners)
    red, green, blue, _ = skin.paint
    scene.on(path, "VehicleFuelPort", fitted=True, localPosition=middle, localOutward=normal, doorSize=dict(x=size, y=size),
             roundDoor=quad or kind == "convertible", doorShape=list(map(nearest, heights)),
             paintColor={part: value ** (1 / 2.2) for part, value in zip("rgb", (red, green, blue))},
             bodySurface=To("{path}/Body", "Model"), mountTriangle=list(corners), mountWeights=(1 / 3, 1 / 3, 1 / 3),
             mountNormal=unit(cross(less(b, a), less(c, a))))


def apart(roles):
    """Nodes of the still body that move all the same: they stand on objects of their own, and the body leaves them out."""
    return [dict(node=node["node"], hidden=True) for role in ("side windows", "sunroof") for node in roles.get(role, [])]


def roof(scene, path, name, roles, part):
    """`part` adds an object with a node of the drawing."""
    add = lambda title, role, **looks: part(title, roles[role][0]["node"], roles[role][0]["at"], **looks)
    if "rear bow" in roles:
        front = dict(node=roles["front bow"][0]["node"], hidden=True)
        bows = [add("Roof", "rear bow", changes=[front]), add("Roof/Front bow", "front bow")]
        scene.on(path, "VehicleConvertibleRoof", rearBow=bows[0], frontBow=bows[1], sideWindows=add("Side windows", "side windows"))
    if "removable top" in roles:
        scene.on(path, "VehicleRemovableRoof", panel=add("Roof", "removable top"), storedOffset=tuple(roles["removable top"][0]["stored"]))
    if "sunroof" in roles:
        node = roles["sunroof"][0]
        scene.on(path, "VehicleSunroof", panel=add("Sunroof", "sunroof"), slide=tuple(node["slide"]), frontEdge=front_edge(name, node["node"]))


def front_edge(name, node):
    """Metres from its middle."""
    drawing = Drawing("vehicles/" + name)
    mesh = next(n["mesh"] for n in drawing.listed["nodes"] if n.get("name") == node)
    return max(z for part in drawing.listed["meshes"][mesh]["primitives"] for _, _, z in drawing.points(part))


GAS = dict(film="particles/smoke", most=64, life=dict(low=0.4, high=0.62), speed=dict(low=5, high=6.2), size=dict(low=0.32, high=0.44),
           form="Cone", angle=9, radius=0.05, colour=dict(r=0.86, g=0.94, b=1, a=0.55), turn=dict(z=dict(low=0, high=360)),
           growth=dict(keys=[dict(time=0, value=0.5), dict(time=1, value=2.8)]),
           fade=dict(keys=[dict(time=0, value=0), dict(time=0.1, value=1), dict(time=1, value=0)]))
FLAME = dict(film="particles/spark", most=16, life=dict(low=0.1, high=0.16), speed=dict(low=4, high=6), size=dict(low=0.24, high=0.34),
             form="Cone", angle=3, radius=0.02, look="Stretched", lengthBySize=4, lengthBySpeed=0.04, colour=dict(r=0.35, g=0.7, b=1, a=0.95))


def lift(scene, path, roles, place):
    """Gas jets below the floor, each with a flame."""
    jets = []
    for node in roles.get("lift jet", []):
        for title, looks in ("Gas", GAS), ("Flame", FLAME):
            jet = scene.add(f"{path}/{title} {node['node']}", place(node["at"]))
            scene.on(jet, "Emitter", **looks)
            jets.append(To(jet, "Emitter"))
    if not jets: return
    sound = scene.add(f"{path}/Thrust")
    scene.on(sound, "Sound", clip="sounds/vehicles/jets", loop=True, volume=1, min=8, max=120)
    scene.on(path, "VehicleLift", gasJets=jets, thrustAudio=To(sound, "Sound"))


def bodywork(scene, path, name, drawn, part, place):
    if drawn["kind"] != "motorcycle": filler(scene, path, name, drawn["nodes"], drawn["kind"])
    roof(scene, path, name, drawn["nodes"], part)
    lift(scene, path, drawn["nodes"], place)
