"""Goal and hoop: nets that ripple, what a ball meets there, the balls and who guards the goal."""
import json
from math import atan2, cos, degrees, hypot, pi, radians, sin

from scene import To, number
from services import worker
from solids import UNSEEN

NETS = {"Town/West": ("Goal net", "Hoop net"), "Town/Neighbourhood": ("Badminton net",)}
HALF = 3.5                                          # metres from the goal's middle to each post
SLOPE = ((0, 1.9), (1.9, 1.1), (2.42, 0.05))        # height and depth of its net, from the ground to the bar
THIN = 0.05
BRIGHT, AHEAD = 15.0, 8.5                          # of a floodlight; metres from its mast to the middle of its beam
BALLS = {"football": dict(mass=0.43, radius=0.11, bounce=0.62), "basketball": dict(mass=0.62, radius=0.12, bounce=0.74)}
RING, IRON = 0.235, 0.013                           # metres: the hoop's radius, and its own thickness


def build(scenes):
    for cell, nets in NETS.items():
        for net in nets: scenes[cell].on(f"OUTDOOR - {cell[5:]}/{net}", "SportsNet")
    spots = {spot["kind"]: spot for spot in scenes.plan["town"]["activities"]}
    goal(scenes["Town/West"], spots["Penalties"]["finish"])
    hoop(scenes, scenes["Town/West"], spots["Basketball"]["finish"])
    for cell, masts in scenes.plan["town"]["floodlights"].items():
        for x, z, yaw in masts: floodlight(scenes["Town/" + cell], cell, x, z, radians(yaw))
    goalkeeper(scenes["Sports/Goalkeeper"])
    for name in BALLS:
        scene = scenes["Sports/" + name.capitalize()]
        rolls(scene, scene.model(name.capitalize(), "props/" + name), name)


def goal(cell, finish):
    x, y, z, _ = finish
    net = "OUTDOOR - West/Goal net"

    def sheet(name, at, size, pitch=0.0):
        path = cell.add(f"{net}/{name}", at, pitch=pitch, layer=UNSEEN)
        cell.on(path, "Collider", kind="Box", size=size)
        cell.on(path, "SportsNetSurface", net=To(net, "SportsNet"))
    for name, (low, far), (high, near) in (("Back", *SLOPE[:2]), ("Top", *SLOPE[1:])):
        rise, ahead = high - low, near - far
        sheet(name, (x, y + (low + high) / 2, z + (far + near) / 2), (2 * HALF, hypot(rise, ahead), THIN), degrees(atan2(ahead, rise)))
    for name, side in (("Left side", -1), ("Right side", 1)): sheet(name, (x + side * HALF, y + 0.95, z + 0.7), (THIN, 1.9, 1.2))


def hoop(scenes, cell, finish):
    """Its iron as triangles: a ball rolls round on it."""
    x, y, z, _ = finish
    sides, round_iron = 20, 6
    points = [(r * cos(a), IRON * sin(b), r * sin(a)) for a in (2 * pi * i / sides for i in range(sides)) for b in (2 * pi * k / round_iron for k in range(round_iron)) for r in (RING + IRON * cos(b),)]
    corners = []
    for i in range(sides):
        for k in range(round_iron):
            a, b, c, d = (i % sides * round_iron + k % round_iron for i, k in ((i, k), (i + 1, k), (i + 1, k + 1), (i, k + 1)))
            corners += a, c, b, a, d, c
    scenes.files["models/town/hoop-ring"] = json.dumps(dict(points=[dict(zip("xyz", map(number, p))) for p in points], corners=corners)) + "\n"
    path = cell.add("OUTDOOR - West/Hoop ring", (x, y, z), layer=UNSEEN)
    cell.on(path, "Collider", kind="Mesh", mesh="models/town/hoop-ring", bounce=0.4)


def floodlight(scene, cell, x, z, turn):
    path = scene.add(f"OUTDOOR - {cell}/Floodlight", (x + AHEAD * sin(turn), 6.4, z + AHEAD * cos(turn)))
    scene.on(path, "Light", colour=dict(r=1, g=0.95, b=0.86), intensity=BRIGHT, reach=24.0, afterDark=True)


def goalkeeper(scene):
    path = worker(scene, "Goalkeeper", "goalkeeper")
    scene.on(path, "CharacterFaceControls", smile=10.0)
    scene.on(path, "SportsGoalkeeper")


def rolls(scene, path, name, damping=0.0):
    """The model there becomes a ball that can be kicked."""
    facts = BALLS[name]
    scene.on(path, "Body", mass=facts["mass"], damping=damping, spinDamping=0.35)
    scene.on(path, "Collider", kind="Ball", radius=facts["radius"], bounce=facts["bounce"], friction=0.6)
