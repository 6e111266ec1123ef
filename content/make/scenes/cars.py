"""Vehicles: a template of each in Vehicles/<id>, and the family's own, where they are parked."""
from math import cos, radians, sin

from car_bodywork import apart, bodywork
from car_damage import damage
from car_lamps import lamps
from car_workshop import workshop
from scene import ROOT, To, read

SHADES = 0.6    # of the light below it goes
NEAR = 8    # metres, up to which one sees all of it
LOWEST = 0.19    # metres from the road to the hull, or kerbs would stop a low one
PEDAL = 0.09    # metres above the floor
LEANS_BACK = -17    # degrees
WHEELS = {"front_l": "front left", "front_r": "front right", "rear_l": "rear left", "rear_r": "rear right"}


def vehicle(scene, path, name, at=(0, 0, 0), yaw=0, **own):
    """All of it stands where its drawing has it: content/models/vehicles/<id>.json."""
    drawn = read(f"../models/vehicles/{name}.json")
    (x, y, z), turn = at, radians(yaw)
    place = lambda p: (x + p[0] * cos(turn) + p[2] * sin(turn), y + p[1], z - p[0] * sin(turn) + p[2] * cos(turn))
    roles = drawn["nodes"]

    def part(title, node, where, coarse=True, turned=0, **looks):
        """Both levels of detail on one object, since they move together."""
        object = scene.model(f"{path}/{title}", "vehicles/" + name, place(where), yaw + turned, part=node, **looks)
        if coarse: scene.on(object, "Model", model=f"models/vehicles/{name}.middle", part=node, insteadOf=To(object, "Model"), beyond=NEAR, **looks)
        return To(object)

    scene.add(path, at, yaw)
    part("Body", "still", (0, 0, 0), shades=SHADES, changes=apart(roles))
    visuals, hubs = [], []
    for end, title in WHEELS.items():
        node = next(w for w in roles["wheel"] if w["node"] == "wheel_" + end)
        visuals.append(part(f"Wheel {title}", node["node"], node["at"], turned=180 if end.endswith("l") else 0))
        hub = scene.add(f"{path}/Hub {title}", place(node["at"]), yaw)
        scene.on(hub, "Wheel", radius=node["radius"])
        hubs.append(To(hub, "Wheel"))

    (side, up, ahead), (width, height, length) = drawn["hull"]["centre"], drawn["hull"]["size"]
    low, high = max(up - height / 2, LOWEST), up + height / 2
    scene.on(path, "Collider", kind="Box", size=(width, high - low, length), centre=(side, (low + high) / 2, ahead))
    scene.on(path, "Body", mass=read(f"../vehicles/{name}.json")["massKg"])
    scene.on(path, "CityVehicle", profile="vehicles/" + name, wheels=hubs, wheelVisuals=visuals, visualWheelIndices=[0, 1, 2, 3],
             open=drawn.get("open"), **own)
    scene.on(path, "VehicleAudio")
    scene.on(path, "CabinSounds")
    lamps(scene, path, name, roles, place, yaw)
    cabin(scene, path, roles, place, yaw, part)
    bodywork(scene, path, name, drawn, part, place)
    workshop(scene, path, name, drawn, place, yaw)
    if drawn["kind"] != "motorcycle": damage(scene, path, "vehicles/" + name, drawn, place, yaw)


def cabin(scene, path, roles, place, yaw, part):
    """Feet rest on pegs, or on a floor whose height and length follow from the pedals."""
    wheel, hips = roles["steering wheel"][0], roles["driver seat"][0]["at"]
    bars = wheel.get("handlebar")
    for title, role in {"Driver seat": "driver seat", "Passenger seat": "passenger seat"}.items():
        if role in roles: scene.add(f"{path}/{title}", place(roles[role][0]["at"]), yaw, pitch=0 if bars else LEANS_BACK)
    grips = {g["side"]: tuple(g["at"]) for g in roles["grip"] if "side" in g} or {g["node"].removeprefix("grip_"): tuple(g["at"]) for g in roles["grip"]}
    feet = dict(footPeg=tuple(roles["peg"][0]["at"])) if "peg" in roles else {}
    if "pedal" in roles:
        _, up, ahead = roles["pedal"][0]["at"]
        feet = dict(footHeight=up - PEDAL, footPlacement=dict(x=0.13, y=ahead - hips[2] - 0.16))
    scene.on(path, "VehicleCabin", driverSeat=To("{path}/Driver seat"), passengerSeat=To("{path}/Passenger seat") if "passenger seat" in roles else None,
             steeringWheel=part("Steering wheel", wheel["node"], wheel["at"], coarse=bars), steeringCenter=tuple(wheel["at"]),
             steeringAxis=tuple(wheel["axis"]), steeringRadius=wheel.get("radius"), handlebar=bars,
             needles=[part(needle["node"].replace("_", " of ").capitalize(), needle["node"], needle["at"], coarse=False) for needle in roles.get("needle", [])] or None,
             calibratedGrips=True, leftGrip=grips["left"], rightGrip=grips["right"], **feet)


def build(scenes):
    for record in sorted((ROOT/"content/vehicles").glob("*.json")):
        drawing = ROOT/f"content/models/vehicles/{record.name}"
        if drawing.exists() and read(drawing)["kind"] != "motorcycle": vehicle(scenes["Vehicles/" + record.stem], record.stem, record.stem)
    for car in scenes.plan["yard"]["family_cars"]:
        x, y, z = car["position"]
        vehicle(scenes.house, car["id"], car["id"], (x, y - 0.1, z), car["yaw"], familyOwned=True)    # the plan lifts cars a little
