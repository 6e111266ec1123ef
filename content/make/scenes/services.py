"""Where the player's vehicles are filled up, repaired and washed, and who does it."""

from scene import To

UNIFORMS = {"South Approach Fuel": 1, "Velora Charging": 2}    # the others wear the first
CREW = {"Garage/Fitter": ("fitter", dict(work="Hammering"), "props/panel-hammer"), "Garage/Apprentice": ("apprentice", dict(work="Polishing"), "props/cloth")}
OFF_THE_PUMP = 0.185    # metres, at which a nozzle's grip hangs before its rest
LAMP, LIT = 4.5, 14.0    # metres; brightness
HOSE = (0.22, 0.25, -0.08)    # where it leaves the pump, seen from there


def build(scenes):
    for point in scenes.plan["town"]["points"]:
        if point["kind"] in ("Repair", "Wash", "Fuel"): service(scenes.house, point)
        if point["kind"] == "Fuel": pump(scenes["Town/" + ("South" if point["position"][2] < 0 else "Market")], point)
    attendant(scenes["Fuel129/Station attendant"])
    nozzle(scenes["Fuel127/Fuel nozzle"])
    for template, mechanic in CREW.items(): technician(scenes[template], *mechanic)
    scenes.house.on("Town commerce", "GarageRepairCinematic", technicians=list(CREW))


def service(house, point):
    title = point["title"]
    path = house.add("Service " + title, tuple(point["position"]), point["yaw"])
    house.add(path + "/Delivery", tuple(point["delivery"][:3]), point["delivery"][3])
    house.on(path, "CityPoint", title=title, kind=point["kind"], radius=point["radius"], delivery=To(path + "/Delivery"))
    if point["kind"] == "Wash": sound(house, path, "wash", full=8.0)
    if point["kind"] == "Fuel":
        house.on(path, "FuelStation", nozzleHome=tuple(point["nozzle"]), radius=point["radius"], uniform=UNIFORMS.get(title), charges="Charging" in title,
                 forecourt=To(f"Town solids/{title.rstrip(' 12')} forecourt", "Collider"))


def pump(cell, point):
    """Its nozzle hangs there with the hose, and both are put away while the attendant has them."""
    x, y, z = point["nozzle"]
    side = 1 if x > point["position"][0] else -1
    name = "South" if z < 0 else "Market"
    path = hang(cell, f"OUTDOOR - {name}/Pump {point['title']}", (x, y, z), side)
    lamp = cell.add(path + "/Lamp", ((x + point["delivery"][0]) / 2, LAMP, z + 1))    # in the roof, over whoever fills up
    cell.on(lamp, "Light", colour=dict(r=1, g=0.94, b=0.84), intensity=LIT, reach=10.0, afterDark=True)


def hang(cell, path, at, side):
    """A nozzle on the side of its pump, 1 east or -1 west."""
    x, y, z = at
    path = cell.add(path, (x, y, z), 90 * side)
    hangs = cell.model(path + "/Nozzle", "props/fuel-nozzle", (x + side * OFF_THE_PUMP, y, z), 90 * side + 180)
    cell.model(hangs + "/Hose", "props/pump-hose", (x, y, z), 90 * side)
    cell.on(path, "PumpNozzle", nozzle=To(hangs), hoseHome=HOSE)
    return path


def sound(scene, path, clip, full=2.0, **how): scene.on(path, "Sound", clip="sounds/services/" + clip, min=full, max=30.0, **how)


def worker(scene, name, model):
    scene.add(name)
    scene.on(name, "Figure", model="models/street/" + model, motions="motions/person")
    scene.on(name, "Skin", model="models/street/" + model)
    scene.on(name, "StreetLook")
    return name


def attendant(scene):
    scene.on(worker(scene, "Station attendant", "attendant"), "CharacterFaceControls", smile=35.0)
    scene.on("Station attendant", "FuelAttendantPose")


def nozzle(scene):
    """The hand's grip leads from below to the spout."""
    root = scene.model("Fuel nozzle", "props/fuel-nozzle")
    sound(scene, root, "fuel", loop=True)
    scene.add(root + "/Tip", (0, 0.02, 0.39))
    scene.add(root + "/Grip", (0, -0.002, -0.022), pitch=61.5)
    scene.add(root + "/Hose", (0, -0.062, -0.135))


def technician(scene, model, work, tool):
    root = worker(scene, model.capitalize(), model)
    scene.on(root, "GarageTechnicianPose", tool=To(scene.model(root + "/Tool", tool)), **work)
    if work["work"] == "Hammering": sound(scene, root, "hammer")
