"""Motorcycles that the player rides: a template of each in Vehicles/<id>. What leans hangs below one object, the rider too."""
import json

from car_lamps import APART, listed
from cars import NEAR, SHADES, needles
from scene import ROOT, To, read

HULL = (0.5, 0.43, 1.13)    # metres: its width, and from where to where above the road
BEYOND = 0.55    # metres of its hull before and behind the axles, both together: hardly less than its tyres, which would enter walls
BARS = 0.035    # metres from a grip to its end
FAIRED = {"raijin-kr10": ("lamp_head_r", "lamp_head_l", "lamp_turn_front_r", "lamp_turn_front_l")}    # they stand still while the bars turn
TUNED = {"varnok-2000": dict(acceleration=8.5, maxLean=34.0, maxSteer=26.0), "raijin-hx": dict(acceleration=10.5),
         "raijin-kr10": dict(acceleration=12.0, maxLean=46.0)}


def motorcycle(scene, name):
    """All of it stands where its drawing has it: content/models/vehicles/<id>.json."""
    drawn, record = read(f"../models/vehicles/{name}.json"), read(f"../vehicles/{name}.json")
    roles, path = drawn["nodes"], scene.add(name)
    visual = scene.add(path + "/Visual")
    lean = scene.add(visual + "/Lean")

    def part(title, node, at=(0, 0, 0), coarse=True, **looks):
        """Both levels of detail on one object, since they move together."""
        object = scene.model(f"{lean}/{title}", "vehicles/" + name, tuple(at), part=node, **looks)
        if coarse: scene.on(object, "Model", model=f"models/vehicles/{name}.middle", part=node, insteadOf=To(object, "Model"), beyond=NEAR, **looks)
        return object

    bars, stand = roles["steering wheel"][0], roles["side stand"][0]
    front, rear = sorted(roles["wheel"], key=lambda w: -w["at"][2])
    part("Body", "body", shades=SHADES)
    fork = part("Fork", bars["node"], bars["at"])
    wheels = [part("Fork/Front wheel", front["node"], front["at"]), part("Rear wheel", rear["node"], rear["at"])]
    stands = part("Side stand", stand["node"], stand["at"], coarse=False)
    outlet = scene.add(lean + "/Exhaust", tuple(roles["exhaust"][0]["at"]), 180)

    def glass(lamp):
        """What lights the way turns with the bars."""
        carrier, outwards = (fork, 1) if lamp["contact"][2] > 0 and lamp["node"] not in FAIRED.get(name, ()) else (lean, 1 if lamp["contact"][2] > 0 else -1)
        at = (lamp["at"][0], lamp["at"][1], lamp["at"][2] + outwards * APART[2])
        return scene.model(f"{carrier}/{lamp['node']}", "vehicles/" + name, at, part=lamp["node"], hidden=True, castsShadow=False)

    scene.on(path, "VehicleLights", lamps=listed(roles, glass))

    grips = {g.get("side") or g["node"].removeprefix("grip_"): g["at"] for g in roles["grip"]}
    pegs = max((p["at"] for p in roles["peg"]), key=lambda at: at[0])
    width, low, high = HULL
    scene.on(path, "Collider", kind="Box", size=(width, high - low, drawn["wheelbase"] + BEYOND), centre=(0, (low + high) / 2, 0))
    scene.on(path, "Body", mass=record["massKg"], upright=True)
    scene.on(path, "CityVehicle", profile="vehicles/" + name, bike=True)
    scene.on(path, "BikeRide", visualRoot=To(visual), leanPivot=To(lean), frontWheel=To(wheels[0]), rearWheel=To(wheels[1]), sideStand=To(stands), standFolds=stand["fold"],
             flanks=[dict(x=grips["right"][0] + BARS, y=grips["right"][1]), dict(x=pegs[0] + BARS, y=pegs[1] - BARS), dict(x=roles["exhaust"][0]["at"][0] + BARS, y=roles["exhaust"][0]["at"][1] - BARS)],
             frontTyreRadius=front["radius"], rearTyreRadius=rear["radius"], topSpeedKph=record["topSpeedKph"], reverseKph=record["reverseSpeedKph"], rpmFromProfile=True, **TUNED.get(name, {}))
    scene.on(path, "BikeWheelRoll")
    scene.on(path, "BikeRiderThrow")
    scene.on(path, "VehicleAudio")
    scene.on(path, "CabinSounds")
    scene.on(path, "MotorcycleExhaustPop", outlet=To(outlet))

    for title, role in {"Driver seat": "driver seat", "Passenger seat": "passenger seat"}.items():
        if role in roles: scene.add(f"{lean}/{title}", tuple(roles[role][0]["at"]))
    dials = needles(roles, lambda *where, **looks: To(part(*where, **looks)), "Fork/")
    scene.on(lean, "VehicleCabin", driverSeat=To(lean + "/Driver seat"), passengerSeat=To(lean + "/Passenger seat") if "passenger seat" in roles else None,
             steeringWheel=To(fork), steeringCenter=tuple(bars["at"]), steeringAxis=tuple(bars["axis"]), steeringRatio=1.0, handlebar=True, **dials,
             calibratedGrips=True, leftGrip=tuple(grips["left"]), rightGrip=tuple(grips["right"]), footPeg=tuple(pegs),
             kneeHint=(0.26, 0.85, 0.55), elbowHint=(0.62, 0.8, -0.1), seatProfile=[dict(zip("xy", p)) for p in roles["saddle"][0]["profile"]])


def build(scenes):
    for record in sorted((ROOT/"content/vehicles").glob("*.json")):
        drawing = ROOT/f"content/models/vehicles/{record.name}"
        if drawing.exists() and json.loads(drawing.read_text())["kind"] == "motorcycle": motorcycle(scenes["Vehicles/" + record.stem], record.stem)
