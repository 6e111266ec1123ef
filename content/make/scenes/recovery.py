"""The tow truck that comes when the player's car is stuck, with its crane, and who sends it."""
from cars import cabin
from scene import To, read
from services import worker

MAST = (-1.25, 1.2, -3.9)    # foot of the boom: VehicleRecoveryPlanner::CraneMastLocal, from the road
LAMPS = ("head lamp", "daytime lamp", "tail lamp")    # that always burn
STEEL, WEBBING, CABLE = dict(r=0.42, g=0.45, b=0.48, a=1), dict(r=0.95, g=0.42, b=0.06, a=1), dict(r=0.2, g=0.22, b=0.24, a=1)
FINE = 14    # metres, up to which one sees all of it


def build(scenes):
    scenes.house.on("Town commerce", "VehicleRecoveryCinematic")
    truck(scenes["Recovery115/Tow truck"], "Tow truck")


def truck(scene, root):
    drawn = read("../models/vehicles/tow-truck.json")["nodes"]
    scene.add(root)

    def part(title, node, at=(0, 0, 0), yaw=0, coarse=None, **looks):
        return scene.model(f"{root}/{title}", "vehicles/tow-truck", at, yaw, part=node, **looks)

    body = part("Body", "still", shades=0.7)
    scene.on(body, "Model", model="models/vehicles/tow-truck.middle", part="still", insteadOf=To(body, "Model"), beyond=FINE, shades=0.7)
    cabin(scene, root, drawn, tuple, 0, lambda *which, **looks: To(part(*which, **looks)))
    driver = worker(scene, root + "/Driver", "fitter")
    scene.on(driver, "VehicleOccupantPose")
    wheels = [To(part(w["node"], w["node"], w["at"], 180 if w["side"] == "left" else 0)) for w in drawn["wheel"]]
    glass = [part(lamp["node"], lamp["node"], lamp["at"], castsShadow=False) for role in LAMPS for lamp in drawn[role]]
    beacons = [To(part(b["node"], b["node"], b["at"], hidden=True, castsShadow=False), "Model") for b in drawn["beacon"]]
    ramps = [To(scene.model(f"{root}/Folding loading rail {i}", "props/tow-ramp")) for i in (0, 1)]
    scene.on(scene.add(root + "/Flash", (0, 3.6, 4.5)), "Light", colour=dict(r=1, g=0.55, b=0.1, a=1), intensity=5.0, reach=14.0)
    scene.on(scene.add(root + "/Work light", (0, 4.6, -6.5)), "Light", colour=dict(r=1, g=0.93, b=0.8, a=1), intensity=3.0, reach=17.0, afterDark=True)
    rope(scene, root + "/Steel winch cable", 0.026, CABLE)
    hook = scene.model(root + "/Recovery hook", "props/recovery-crane", part="Hook")
    scene.on(scene.add(root + "/Engine"), "Sound", clip="sounds/vehicles/truck", loop=True, volume=0.32, placed=0.35)
    scene.on(scene.add(root + "/Winch"), "Sound", clip="sounds/vehicles/winch", loop=True, volume=0.22, placed=0.25)
    scene.on(root, "TowTruck", wheels=wheels, driver=To(driver, "VehicleOccupantPose"), beacons=beacons, ramps=ramps, lamps=[To(g, "Model") for g in glass], flash=To(root + "/Flash", "Light"),
             cable=To(root + "/Steel winch cable", "Line"), hook=To(hook), engine=To(root + "/Engine", "Sound"), winch=To(root + "/Winch", "Sound"))
    crane(scene, root + "/Crane")


def rope(scene, path, width, colour, film="particles/rope"):
    scene.on(scene.add(path), "Line", film=film, startWidth=width, endWidth=width, startColour=colour, endColour=colour)


def crane(scene, root):
    scene.add(root, MAST)
    scene.on(root, "RecoveryCrane")

    def piece(title, node, below=root): return scene.model(f"{below}/{title}", "props/recovery-crane", part=node)

    def strut(title, node, *ends, below=root):
        for end in ("", *ends): piece(title + end, node + end, below)

    piece("Pedestal", "Pedestal")
    piece("Turret", "Turret")
    strut("Boom", "Boom", " start", " end")
    strut("Extension", "Extension", " end")
    strut("Barrel", "Barrel", " start", " end")
    strut("Rod", "Rod", " end")
    for i in range(1, 5):
        strut(f"Outrigger {i}", "Outrigger")
        piece(f"Outrigger {i} end", "Outrigger end")
        strut(f"Leg {i}", "Leg")
        piece(f"Leg {i} start", "Leg start")
        piece(f"Pad {i}", "Pad")
    tackle = scene.add(root + "/Tackle")
    piece("Block", "Block", tackle)
    rope(scene, tackle + "/Hoist", 0.035, STEEL)
    for title in ("Spreader", "Crossbar 1", "Crossbar 2"):
        piece(title, "Bar", tackle)
        for end in (" start", " end"): piece(title + end, "Bar" + end, tackle)
    for i in range(1, 5):
        rope(scene, f"{tackle}/Strap {i}", 0.075, WEBBING, None)
        rope(scene, f"{tackle}/Bridle {i}", 0.026, STEEL)
    for i in (1, 2): rope(scene, f"{tackle}/Axle sling {i}", 0.075, WEBBING, None)
