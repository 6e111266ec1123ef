"""What moves in the house. Each part stands where its model has it: hinges, lower edges, hanging points."""
import json
from math import atan2, degrees

from scene import ROOT, To, read
from solids import LEAVES, box

PLAYER = To("Tavren", "ThirdPersonMotor")
SIDES = ("west", "east")
FILM = dict(columns=10, rows=18, framesPerSecond=8)     # as views/film shoots it


def nodes(file):
    """Name -> place, yaw. Model files mirror z."""
    data = (ROOT/f"content/models/{file}.glb").read_bytes()
    found = {}
    for n in json.loads(data[20:20 + int.from_bytes(data[12:16], "little")])["nodes"]:
        (x, y, z), turn = n.get("translation", (0, 0, 0)), n.get("rotation", (0, 0, 0, 1))
        found[n["name"]] = (x, y, -z), -2 * degrees(atan2(turn[1], turn[3]))
    return found


def parts(house, file, named):
    """Object -> node of the fitting's model."""
    at = nodes("house/fitting-" + file)
    for path, node in named.items(): house.model(path, "house/fitting-" + file, *at[node], part=node)


def build(scenes):
    house = scenes.house
    lift(house, read("house/collision.json")["moving"], scenes.plan["house"]["fittings"]["lift_doors"]["travel"])

    house.add("Hall curtains")
    parts(house, "curtains", {f"Hall curtains/{n.capitalize()}": f"Hall curtain {n}" for n in ("rail", "left", "right")})
    house.on("Hall curtains", "HouseCurtainMotor", leftPanel=To("{path}/Left"), rightPanel=To("{path}/Right"), player=PLAYER)

    house.add("Television lift")
    house.add("Television lift/Hinge", *nodes("house/fitting-television")["Television cabinet lid"])    # the lid turns about its own x axis
    parts(house, "television", {"Television lift/Television": "Television", "Television lift/Television/Screen": "Television screen",
                                "Television lift/Hinge/Lid": "Television cabinet lid", "Cinema screen": "Cinema screen"})
    f = scenes.plan["house"]["fittings"]["television"]
    (w, h), x, y, z = f["size"], f["x"], f["raised_y"], f["z"]
    box(house, "Television lift/Television/Back", [x - w / 2, y, z - 0.02, x + w / 2, y + h, z + 0.03], trigger=True, layer=LEAVES)     # or it hides who stands behind it
    for i, screen in enumerate(("Television lift/Television/Screen", "Cinema screen")):
        house.on(screen, "HouseMediaScreen", screens=[To("{path}", "Model")], phaseOffset=11.25 * i, **FILM)
    house.on("Television lift", "HouseTvLift", television=To("{path}/Television"), hingedLid=To("{path}/Hinge/Lid"), player=PLAYER)

    house.add("Ceiling fan")
    parts(house, "ceiling-fan", {"Ceiling fan/Rod": "Ceiling fan", "Ceiling fan/Rotor": "Ceiling fan rotor"})
    house.on("Ceiling fan", "HouseCeilingFan", rotor=To("{path}/Rotor"))

    for room, (x, y, z, yaw) in scenes.plan["house"]["fittings"]["clocks"].items():
        clock = f"Clock {room}"
        house.add(clock, (x, y, z), yaw)
        for hand in "hour", "minute": house.model(f"{clock}/{hand.capitalize()} hand", "house/fitting-clock-hands", (x, y, z), yaw, part=f"Clock {hand} hand")
        house.on(clock, "WallClock", hourHand=To("{path}/Hour hand"), minuteHand=To("{path}/Minute hand"))

    house.add("Gaming screens")
    parts(house, "gaming-screens", {f"Gaming screens/{part} {n}": f"{part} {n}" for n in ("main", "side") for part in ("Monitor", "Gaming screen")})
    house.on("Gaming screens", "HouseMediaScreen", screens=[To("{path}/Gaming screen " + n, "Model") for n in ("main", "side")],
             desk=To("Point mirvan-desk", "FamilyActivityPoint"))

    house.add("Studio sunroof")
    parts(house, "sunroof", {f"Studio sunroof/{s.capitalize()}": f"Sunroof shade {s}" for s in ("left", "right")})
    house.on("Studio sunroof", "StudioSunroofControl", leftShade=To("{path}/Left"), rightShade=To("{path}/Right"), player=PLAYER)



def lift(house, solids, travel):
    house.add("House lift")
    parts(house, "lift", {"House lift/Call panels": "Lift call panels", "House lift/Cabin": "Lift cabin",
                          **{f"House lift/Cabin/Door {s}": f"Cabin door {s}" for s in SIDES},
                          **{f"House lift/Landing door {i} {s}": f"Landing door {i} {s}" for i in range(4) for s in SIDES}})
    at = nodes("house/fitting-lift")["Lift cabin"][0]
    cabin = [(b["name"], b["box"]) for b in solids["cabin"]["boxes"]] + [("Barrier", solids["cabin"]["barrier"])]
    for name, b in cabin: box(house, "House lift/Cabin/" + name, [v + o for v, o in zip(b, at * 2)])
    for i, d in enumerate(solids["landings"]): box(house, f"House lift/Barrier {i}", d["box"])

    def door(barrier, leaf):
        return dict(panels=[To(f"House lift/{leaf} {s}") for s in SIDES], travel=travel, barrier=To("House lift/" + barrier, "Collider"))

    house.on("House lift", "HouseLiftV7", cabin=To("House lift/Cabin"), rider=To("Tavren", "Walker"), cabinDoor=door("Cabin/Barrier", "Cabin/Door"),
             landingDoors=[door(f"Barrier {i}", f"Landing door {i}") for i in range(4)])
