"""The traffic: a template of each vehicle and of whoever rides in it, and what keeps them on the road."""
from car_lamps import listed
from cars import LEANS_BACK, LOWEST, PEDAL
from scene import To, read
from street import PEOPLE

NEAR = 12    # metres, up to which one sees panes, wheels that turn, and people inside
CARS, BIKES = ("saloon", "minivan", "rickshaw"), ("scooter", "cycle")
DRIVERS, RIDERS = ("teacher", "grocer", "hawker", "collegian", "farmer"), ("collegian", "hawker", "teacher")
APART = {"rickshaw": 0.25}    # metres from the middle to each half of a single wheel; the others are held upright
BENT = {"scooter": 4, "cycle": 14}    # degrees that a rider leans ahead


def vehicle(scenes, name):
    path, drawn = name.capitalize(), read(f"../models/traffic/{name}.json")
    scene, roles = scenes["Traffic/" + name], drawn["nodes"]
    bike, open_ = name in BIKES, name in BIKES or name == "rickshaw"
    root, visual = scene.add(path, active=False), scene.add(path + "/Visual")

    def part(title, node, at=(0, 0, 0), **looks): return scene.model(f"{visual}/{title}", "traffic/" + name, at, part=node, **looks)

    body, details = part("Body", "body"), []
    scene.on(body, "Model", model=f"models/traffic/{name}.far", insteadOf=To(body, "Model"), beyond=NEAR)
    bars = roles.get("handlebar", [None])[0]
    if bars: details.append(part("Handlebar", bars["node"], bars["at"]))
    wheels = []
    for wheel in sorted(roles["wheel"], key=lambda w: (-w["at"][2], w["at"][0])):
        steered = bars and wheel["at"][2] > 0
        wheels.append(part(("Handlebar/" if steered else "") + wheel["node"].replace("_", " ").capitalize(), wheel["node"], wheel["at"]))
    details += wheels
    cranks = part("Cranks", roles["cranks"][0]["node"], roles["cranks"][0]["at"]) if "cranks" in roles else None
    if cranks: details.append(cranks)

    hubs = []
    ends = sorted({w["at"][2] for w in roles["wheel"]}, reverse=True)
    for end, z in zip(("front", "rear"), ends):
        there = [w for w in roles["wheel"] if w["at"][2] == z]
        aside = max(w["at"][0] for w in there) or APART.get(name, 0.04)
        for side, x in (("left", -aside), ("right", aside)):
            hub = scene.add(f"{root}/Hub {end} {side}", (x, there[0]["at"][1], z))
            scene.on(hub, "Wheel", radius=there[0]["radius"])
            hubs.append(To(hub, "Wheel"))

    (side, up, ahead), (width, height, length) = drawn["hull"]["centre"], drawn["hull"]["size"]
    low, high = max(up - height / 2, LOWEST), up + height / 2
    if bike: width, high = max(width, 0.5), 1.3    # with its rider
    scene.on(root, "Collider", kind="Box", size=(width, high - low, length), centre=(side, (low + high) / 2, ahead))
    scene.on(root, "Body", upright=bike or None)
    turning = {} if open_ else dict(wheelVisuals=[To(w) for w in wheels], visualWheelIndices=[0, 1, 2, 3])
    scene.on(root, "CityVehicle", profile="vehicles/traffic/" + name, bike=bike, wheels=hubs, **turning)
    if open_: scene.on(root, "TrafficCycle", wheels=[To(w) for w in wheels], radius=roles["wheel"][0]["radius"], cranks=To(cranks) if cranks else None)
    scene.on(root, "VehicleAudio")
    scene.on(root, "VehicleLights", lamps=lamps(part, roles, bars))
    scene.on(root, "TrafficAgent", length=drawn["size"]["length"], width=drawn["size"]["width"], wheelbase=drawn["wheelbase"], visual=To(visual) if bike else None)
    scene.on(root, "TrafficAppearance", details=[To(p, "Model") for p in details])
    seats(scene, root, visual, name, roles, bars, open_)


def lamps(part, roles, bars):
    """Some share their glass."""
    glasses = {}

    def glass(lamp):
        node, steered = lamp["node"], lamp["node"].endswith("_steered")
        if node not in glasses: glasses[node] = part(("Handlebar/" if steered else "") + node, node, bars["at"] if steered else (0, 0, 0), hidden=True, castsShadow=False)
        return glasses[node]
    return listed(roles, glass)


def seats(scene, root, visual, name, roles, bars, open_):
    pitch, hips = BENT.get(name, 0 if bars else LEANS_BACK), roles["driver seat"][0]["at"]
    scene.add(visual + "/Driver seat", tuple(hips), pitch=pitch)
    places = [scene.add(f"{visual}/Passenger seat {i}", tuple(seat["at"]), pitch=0 if bars else LEANS_BACK) for i, seat in enumerate(roles.get("passenger seat", []), 1)]
    scene.on(root, "TrafficSeating", passengers=[To(p) for p in places], scooter=name == "scooter", helmets=name != "cycle", seenTo=None if open_ else NEAR + 4)

    grips = {g.get("side") or g["node"].removeprefix("grip_"): tuple(g["at"]) for g in roles["grip"]}
    wheel = bars or roles["steering wheel"][0]
    if "cranks" in roles: feet = dict(footPeg=(0.135, *roles["cranks"][0]["at"][1:]))
    elif "peg" in roles: feet = dict(footPeg=tuple(roles["peg"][0]["at"]), footHeight=0.34, footPlacement=dict(x=0.22, y=0.2))
    elif "pedal" in roles: feet = dict(footHeight=roles["pedal"][0]["at"][1] - PEDAL, footPlacement=dict(x=0.13, y=roles["pedal"][0]["at"][2] - hips[2] - 0.16))
    else: feet = dict(footHeight=0.28, footPlacement=dict(x=0.13, y=0.36))
    scene.on(visual, "VehicleCabin", driverSeat=To(visual + "/Driver seat"), steeringWheel=To(visual + "/Handlebar") if bars else None,
             steeringCenter=tuple(wheel["at"]), steeringAxis=tuple(wheel["axis"]), steeringRadius=wheel.get("radius"), handlebar=bool(bars),
             steeringRatio=1 if bars else None, calibratedGrips=True, leftGrip=grips["left"], rightGrip=grips["right"], **feet)


def person(scenes, name):
    scene = scenes["Traffic/People/" + name]
    path = scene.add(name.capitalize())
    scene.on(path, "Figure", model="models/street/" + name, motions="motions/seated")
    scene.on(path, "Skin", model="models/street/" + name)
    scene.on(path, "VehicleOccupantPose")
    scene.on(path, "TrafficOccupant", voice=PEOPLE[name], feminineVoice="woman" in PEOPLE[name])


def build(scenes):
    for name in CARS + BIKES: vehicle(scenes, name)
    for name in sorted({*DRIVERS, *RIDERS}): person(scenes, name)
    files = lambda names, folder="": [f"Traffic/{folder}{name}" for name in names]
    scenes.house.add("Traffic")
    scenes.house.on("Traffic", "CityTraffic", player=To("Tavren"), carTemplates=files(CARS), bikeTemplates=files(BIKES),
                    driverTemplates=files(DRIVERS, "People/"), riderTemplates=files(RIDERS, "People/"), hornClip="sounds/vehicles/horn")
    scenes.house.add("Street voices")
    scenes.house.on("Street voices", "StreetCrowdVoice")
