"""Scenes that no player opens: the test track for cars, four kinds of weather, the lamps of the bus."""
from scene import To, read
from services import hang
from solids import box

CARS = "family-trekker", "family-ridgeback", "tavren-velano", "tavren-k580", "tavren-porvanta", "tavren-fortavan", "velora-volt"
APART = 16.0    # metres in the line
LAND = -0.04    # metres, of what lies round the asphalt


def build(scenes):
    track(scenes["FleetReview"], scenes.plan["scenes"]["scenes/FleetReview"])
    weather(scenes["WeatherReview"])
    bus(scenes["BusLampReview"])


def begin(scene, hour, ground, *parts):
    scene.add("Light")
    scene.on("Light", "Daylight", hours="settings/hours", switches="settings/switches", hour=hour)
    scene.add("Main camera")
    scene.on("Main camera", "Camera", farthest=900.0)
    scene.on("Main camera", "Listener")
    scene.add("Grounds")
    for part in parts: scene.model("Grounds/" + part, "town/review-" + ground, part=part)


def track(scene, plan):
    boxes = {name: b[:6] for name, *b in plan["boxes"]}
    begin(scene, 9.5, "track", "Land", "Asphalt", "Things")
    scene.model("Grounds/Hills", "town/hills", (130, LAND - 0.05, -30))
    x0, y0, z0, x1, y1, z1 = boxes["Review asphalt road"]
    box(scene, "Review asphalt road", (x0, y0, z0, x1, y1, z1))
    box(scene, "Land grass", (x0 - 430, LAND - 1, z0 - 430, x1 + 430, LAND, z1 + 430))
    x0, y0, z0, x1, y1, z1 = boxes["Impact wall"]
    scene.add("Impact wall", ((x0 + x1) / 2, (y0 + y1) / 2, (z0 + z1) / 2), 90)
    scene.on("Impact wall", "Collider", kind="Box", size=(z1 - z0, y1 - y0, x1 - x0))
    line = boxes["Line-up floor"]
    scene.add("Line-up")
    for i, car in enumerate(CARS): scene.model(f"Line-up/{car} parked", f"vehicles/{car}.middle", (line[0] + 12 + i * APART, 0, (line[2] + line[5]) / 2), 180)

    nozzle = plan["nozzle"]
    scene.add("Fuel bay", tuple(nozzle))
    box(scene, "Fuel bay forecourt", boxes["Fuel bay forecourt"])
    scene.on("Fuel bay", "FuelStation", nozzleHome=tuple(nozzle), radius=14.0, forecourt=To("Fuel bay forecourt", "Collider"))
    box(scene, "Fuel bay pump", (nozzle[0] - 0.75, 0, nozzle[2] - 0.5, nozzle[0] - 0.05, 2, nozzle[2] + 0.5))
    hang(scene, "Fuel bay/Pump", nozzle, 1)

    scene.add("Review")
    scene.on("Review", "VehicleRecoveryPlanner")
    scene.on("Review", "FleetDrivingReview", cars=list(CARS), lineup=To("Line-up"), station=To("Fuel bay", "FuelStation"), view=To("Main camera", "Camera"),
             impactWall=To("Impact wall"), daylight=To("Light", "Daylight"))
    number = lambda *cars: [CARS.index(car) for car in cars]
    scene.on("Review", "FleetDrivingValidation", pedalCars=number("family-trekker", "tavren-velano", "tavren-porvanta", "velora-volt"), photoCar=CARS.index("tavren-velano"),
             compartmentCars=number("family-ridgeback", "tavren-k580", "tavren-fortavan"))


def ramp(*keys): return dict(keys=[dict(time=t, value=v) for t, v in keys])


def weather(scene):
    begin(scene, 11.0, "weather", "Road", "Land", "Things")
    scene.model("Grounds/Hills", "town/hills", (0, -0.2, 0))
    emitter = lambda name, **looks: scene.on(scene.add(name), "Emitter", **looks)
    amount = lambda low, high=None: dict(low=low, high=low if high is None else high)
    emitter("Rain", film="particles/rain", life=amount(0.75, 0.95), speed=amount(15, 18), size=amount(0.008, 0.014), form="Cone", angle=1.5, radius=7.6,
            formTurn=(90, 0, 0), look="Stretched", colour=dict(r=0.82, g=0.88, b=0.94, a=0.5), greatest=0.6)
    emitter("Splashes", film="particles/drop", life=amount(0.22, 0.4), speed=amount(0.7, 1.4), gravity=amount(1), size=amount(0.05, 0.1), form="Cone", angle=28, radius=6.5,
            formTurn=(-90, 0, 0), colour=dict(r=0.86, g=0.9, b=0.95, a=0.75), fade=ramp((0, 1), (1, 0)), growth=ramp((0, 0.6), (1, 1.5)))
    scene.add("Whirlwind", (0, 0, 59))
    for part in ("Funnel", "Condensation"): scene.model("Whirlwind/" + part, "town/review-weather", (0, 0, 59), part=part, castsShadow=False)
    scene.add("Whirlwind/Dust", (0, 0.6, 59))
    scene.on("Whirlwind/Dust", "Emitter", film="particles/dust", life=amount(0.9, 1.3), speed=amount(4, 8), size=amount(3.0, 5.5), form="Sphere", radius=2.6,
             colour=dict(r=0.62, g=0.55, b=0.45, a=0.5), fade=ramp((0, 0), (0.2, 1), (1, 0)), growth=ramp((0, 0.6), (1, 1.6)), turnSpeed=dict(z=amount(60, 140)))
    for name, width in (("Lightning", 0.5), ("Lightning branch", 0.24)):
        scene.on(scene.add(name), "Line", film="particles/lightning", startWidth=width, endWidth=width * 0.45, hidden=True)
    for name, clip, loop in (("Rain sound", "rain", True), ("Thunder", "thunder", None)):
        scene.on(scene.add(name), "Sound", clip="sounds/places/" + clip, loop=loop, placed=0.0)
    scene.add("Weather")
    scene.on("Weather", "WeatherCheatPreview", view=To("Main camera", "Camera"), daylight=To("Light", "Daylight"), road=To("Grounds/Road", "Model"), rain=To("Rain", "Emitter"),
             splashes=To("Splashes", "Emitter"), dust=To("Whirlwind/Dust", "Emitter"), funnel=To("Whirlwind"), outerCondensation=To("Whirlwind/Condensation", "Model"),
             bolt=To("Lightning", "Line"), branch=To("Lightning branch", "Line"), rainAudio=To("Rain sound", "Sound"), thunderAudio=To("Thunder", "Sound"))
    scene.on("Weather", "WeatherReviewControls", preview=To("Weather", "WeatherCheatPreview"))


def bus(scene):
    begin(scene, 19.3, "yard", "Yard", "Things")
    scene.model("Grounds/Hills", "town/hills", (0, -0.2, 0))
    roles = read("../models/vehicles/town-bus.json")["nodes"]
    scene.add("Bus")
    levels = [To(scene.model("Bus/" + name, "vehicles/town-bus" + end)) for name, end in (("Near", ""), ("Middle", ".middle"), ("Far", ".far"))]
    scene.add("Bus/Lamps")

    def glass(lamp):
        out = 0.012 if lamp["contact"][2] > 0 else -0.012
        x, y, z = lamp["at"]
        return scene.model("Bus/Lamps/" + lamp["node"], "vehicles/town-bus", (x, y, z + out), part=lamp["node"], hidden=True, castsShadow=False)
    lamps = {node["node"]: To(glass(node), "Model") for role in ("head lamp", "tail lamp", "brake lamp", "front indicator", "rear indicator", "reverse lamp") for node in roles[role]}
    of = lambda *roles_, side=None: [lamps[node["node"]] for role in roles_ for node in roles[role] if side in (None, node["side"])]
    scene.add("Bus/Headlight")
    for side in (-1, 1):
        for ahead, reach, strength in ((8.5, 5.5, 9.0), (13.0, 7.0, 8.0)):
            spot = scene.add(f"Bus/Headlight/{'Right' if side > 0 else 'Left'} {ahead:g}", (side * 1.1, 1.2, ahead))
            scene.on(spot, "Light", colour=dict(r=0.92, g=0.97, b=1), intensity=strength, reach=reach)
    scene.add("Review")
    scene.on("Review", "BusLampReview", view=To("Main camera", "Camera"), levels=levels, headlamps=of("head lamp"), tails=of("tail lamp"), brakes=of("brake lamp"),
             leftIndicators=of("front indicator", "rear indicator", side="left"), rightIndicators=of("front indicator", "rear indicator", side="right"),
             reverseLamps=of("reverse lamp"), footprint=To("Bus/Headlight"))
