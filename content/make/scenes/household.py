"""Which objects the household's scene has, and where: from the world's plan and the lists of the models."""
import json
from math import atan2, cos, degrees, hypot, radians, sin

import pastimes
import props
import pavements
import halls
from scene import ROOT


TERRACE = 7.5
UNSEEN, TREADS, LEAVES = 2, 6, 7    # layers: the camera looks through the first, only feet meet the second, only it the third


def box(scene, group, name, b, solid=True, contact=(), **facts):
    scene.add(f"{group}/{name}", [(a + c) / 2 for a, c in zip(b, b[3:])], solid=solid, contact=contact,
              size=tuple(c - a for a, c in zip(b, b[3:])), **facts)


def treads(scene, ramp, count):
    """What feet stand on under the ramp that carries people up a flight. The first is the floor before its lowest step."""
    (z0, y0), (z1, y1) = ramp["foot"], ramp["head"]
    for i in range(count):
        a, b, top = z0 + (z1 - z0) * i / count, z0 + (z1 - z0) * (i + 1) / count, y0 + (y1 - y0) * i / count
        box(scene, "House solids", "Tread", (ramp["x"][0], top - 0.1, min(a, b), ramp["x"][1], top, max(a, b)),
            solid=False, tread=True, layer=TREADS)


def slope(scene, group, name, head, yaw, width, rise, run, thickness):
    """A slab below the line that comes up to `head` along yaw."""
    tilt, turn = atan2(rise, run), radians(yaw)
    back, down = run / 2 - sin(tilt) * thickness / 2, rise / 2 + cos(tilt) * thickness / 2
    at = (head[0] - sin(turn) * back, head[1] - down, head[2] - cos(turn) * back)
    scene.add(f"{group}/{name}", at, yaw, -degrees(tilt), solid=True, contact=[], size=(width, thickness, hypot(rise, run)))


def ramps(scene, group, listed):
    for r in listed: slope(scene, group, r["name"], r["at"], r["yaw"], r["width"], r["rise"], r["length"], 0.2)


# What hangs so high that nobody walks into it; the camera would.
HUNG = {"Kitchen cupboards": (0.95, 1.95, 10.95, 5.55, 3.1, 11.38), "Small bathroom cabinet": (0.1, 5.2, 18.6, 1.7, 6.25, 18.95)}


def solids(scene, collision, town, risers):
    """Ground and walls keep the names that tyre marks and ride talk ask for."""
    scene.add("House solids")
    for b in collision["boxes"]:
        through = b.get("small") or b["name"].endswith("rail")
        box(scene, "House solids", b["name"], b["box"], contact=b.get("contact", []), layer=through and UNSEEN)
    for b in collision["leaves"]: box(scene, "House solids", b["name"], b["box"], solid=False, leaf=True, layer=LEAVES)
    for name, b in HUNG.items(): box(scene, "House solids", name, b)
    for r in collision["ramps"]:
        (z0, y0), (z1, y1) = r["foot"], r["head"]
        slope(scene, "House solids", r["name"], (sum(r["x"]) / 2, y1, z1), 0 if z1 > z0 else 180, r["x"][1] - r["x"][0],
              y1 - y0, abs(z1 - z0), r["thickness"])
        if r["name"].startswith("Stair"): treads(scene, r, risers)
    scene.add("Town solids")
    for name, b in town["ground"]: box(scene, "Town solids", name, b)
    ramps(scene, "Town solids", town["ramps"])
    scene.add("Town solids/ground_hills grass", solid="mesh", surface="town/hills")


def guards(scene, walls, boxes):
    """Nobody jumps over what keeps people from a fall, not even from somebody's shoulders."""
    rims = [b["box"] for b in boxes if b["name"].endswith("rail") and not b["name"].startswith("Stair")]
    for w in walls:
        if w.get("name") != "parapet": continue
        along, across, top = (w["a"], w["b"]), (w["at"] - w["t"] / 2, w["at"] + w["t"] / 2), w["top"] + TERRACE
        (x0, x1), (z0, z1) = (along, across) if w["axis"] == "z" else (across, along)
        rims.append((x0, TERRACE, z0, x1, top, z1))
    for x0, _, z0, x1, top, z1 in rims:
        box(scene, "House solids", "Guard", (x0, top, z0, x1, top + 3, z1), layer=UNSEEN)


def walkable(scene, world):
    """What the household's baked mesh covers. Of several zones the last one counts."""
    lot = next(l["box"] for l in world["town"]["lots"] if l["id"] == "family")
    plot, crossing, gate = world["front_plot"]["box"], world["yard"]["crossing"], world["yard"]["gate"]
    (x, _, near), (_, _, far) = gate["link"]
    whole = [min(lot[0], plot[0]), plot[1], max(lot[2], plot[2]), lot[3]]

    def zone(path, b, low=-3.5, high=11, **facts):
        scene.add(path, ((b[0] + b[2]) / 2, (low + high) / 2, (b[1] + b[3]) / 2),
                  size=(b[2] - b[0], high - low, b[3] - b[1]), **facts)

    zone("Household ground", whole)
    zone("Household ground/Town", whole, zone="blocked")
    zone("Household ground/Lot", lot, zone="floor")
    zone("Household ground/Front plot", plot, zone="region", region="front plot")
    zone("Household ground/Crossing", crossing, zone="region", region="front plot")
    zone("Household ground/Gate", [x - gate["width"] / 2, far, x + gate["width"] / 2, near], zone="region", region="gate")


def points(scene, house):
    """Where the family sits, stands, works and sleeps."""
    for p in house["activity_points"]:
        y = 0.05 if p["floor"] == "yard" else house["floors"][p["floor"]]["y"]
        x, z, yaw = p["approach"]
        path = scene.add("Point " + p["id"], point=True, **p)
        scene.add(path + "/Approach", (x, y, z), yaw)
        ahead = (x, z)
        if "seat" in p:
            sx, up, sz = p["seat"]
            scene.add(path + "/Seat", (sx, y + up, sz), yaw)
            ahead = (sx, sz)
        turn = radians(yaw)
        look = p.get("look") or (ahead[0] + 2 * sin(turn), y + (1.2 if "seat" in p else 1.5), ahead[1] + 2 * cos(turn))
        scene.add(path + "/Look", look)
        for model, bone, at, yaw, pitch, roll in pastimes.things(p):
            if not bone: at = at[0], at[1] + y, at[2]
            scene.add(path + "/" + model, at, yaw, pitch, roll, active=False, looks=True, file="props/" + model, bone=bone, thing=p["id"])


def people(scene, house):
    first = next(a for a in house["arrivals"] if a["id"] == "tavren-bedroom")
    scene.add("Tavren", first["position"], first["yaw"], person=True, id="tavren", radius=0.28, height=1.75)
    homes = {p["home"]: p for p in house["activity_points"] if "home" in p}
    for member in MEMBERS:
        home = scene.objects[f'Point {homes[member]["id"]}/Approach']
        scene.add("Member " + member, home["at"], home["yaw"], person=True, member=True, id=member,
                  radius=0.25, height=HEIGHTS[member], home=homes[member]["id"])
    for person in scene.having(person=True):    # the capsule rests a little above the floor
        x, y, z = person["at"]
        scene.add(person["path"] + "/Model", (x, y - 0.01, z), person["yaw"], figure=True, look=LOOKS.get(person["id"], person["id"]))
    scene.add("Tavren/Model/Phone", scene.objects["Tavren/Model"]["at"], looks=True, file="props/phone")


def dog(scene, house):
    scene.add("Pibo", house["dog"]["start"], 150, dog=True)
    scene.add("Pibo/Model", house["dog"]["start"], 150)
    scene.add("Pibo's places")
    for at in house["dog"]["home"]: scene.add("Pibo's places/Place", at, haunt=True)


def brother(scene, house):
    """What the brother's hands and eyes find at his desk, the way he walks up and down, and his headphones."""
    desk = house["mirvan"]
    scene.add("Gaming place")
    for name in ("seat", "keyboard", "mouse", "screen"):
        x, y, z, yaw = (*desk[name], 0)[:4]
        scene.add("Gaming place/" + name.capitalize(), (x, y, z), yaw)
    floor = house["floors"]["first"]["y"]
    for x, z in desk["route"]: scene.add("Gaming place/Way", (x, floor, z), way=True)
    scene.add("Gaming place/Headphones", (3.32, floor + 0.74, 17.72), 200, active=False, looks=True, file="props/headphones-desk")
    body = scene.objects["Member mirvan/Model"]
    scene.add("Member mirvan/Model/Headphones", body["at"], body["yaw"], looks=True, file="props/headphones")


HEIGHTS = dict(dadi=1.54, dada=1.66, papa=1.74, neka=1.60, chacha=1.72, chachi=1.58, dovil=1.77, dorwenna=1.63,
               mirvan=1.70, oskira=1.44)
MEMBERS = list(HEIGHTS)
LOOKS = dict(tavren="tavren_himalayan-tee")    # outfits are files of their own


# What is seen: file in content/models and, for coarser twins, what they stand for and from how many metres on.
HOUSE = ["structure", "yard", "yard-middle", "front-plot", "front-plot-middle", "fitting-laptop"]
FURNITURE = {"Basement": ["furnish-basement"], "Ground": ["furnish-ground"], "Upper": ["furnish-first", "furnish-top"]}
NEAR_CAR = 8
# Those whose light was worked out, by its place in the scene's list.
BAKED = [f for f in ["structure", "yard"] + sum(FURNITURE.values(), []) + halls.FILES if (ROOT/f"content/models/house/light/{f}.png").exists()]


def looks(scene, world):
    scene.add("House")
    for file in HOUSE: scene.add("House/" + file, looks=True, file="house/" + file)
    scene.add("House/structure-middle", looks=True, file="house/structure-middle", instead="House/structure", start=9)
    scene.add("House/structure-far", looks=True, file="house/structure-far", instead="House/structure-middle", start=85)
    scene.add("House/curtains-middle", looks=True, file="house/curtains-middle", curtains=True)
    scene.add("Town")
    for file in ("ground", "hills"): scene.add("Town/" + file, looks=True, file="town/" + file)
    scene.add("Uneven open muddy field", world["mud"]["position"], looks=True, file="town/mud", solid="mesh", surface="town/mud")
    for path, _ in world["town"]["cells"]:
        cell = path.rpartition("/")[2]
        if "/Town/" in path: scene.add("Town/Far " + cell, looks=True, file="town/town-far", part="Far " + cell, standsFor=path)
    for car in world["yard"]["family_cars"]:
        x, y, z = car["position"]
        path = scene.add(car["id"], (x, y - 0.1, z), car["yaw"], car=True, id=car["id"])    # the plan lifts cars a little
        hull = json.loads((ROOT/f"content/models/vehicles/{car['id']}.json").read_text())["hull"]
        (side, up, ahead), turn = hull["centre"], radians(car["yaw"])
        middle = (x + side * cos(turn) + ahead * sin(turn), y - 0.1 + up, z - side * sin(turn) + ahead * cos(turn))
        scene.add(path + "/Hull", middle, car["yaw"], solid=True, contact=[], size=tuple(hull["size"]))
        scene.add(path + "/Near", scene.objects[path]["at"], car["yaw"], looks=True, file="vehicles/" + car["id"])
        scene.add(path + "/Middle", scene.objects[path]["at"], car["yaw"], looks=True, file=f"vehicles/{car['id']}.middle",
                  instead=path + "/Near", start=NEAR_CAR)


def nodes(file):
    """Where the parts of a model stand: name -> place, yaw. Model files mirror z."""
    data = (ROOT/f"content/models/{file}.glb").read_bytes()
    listed = json.loads(data[20:20 + int.from_bytes(data[12:16], "little")])["nodes"]
    for n in listed:
        (x, y, z), turn = n.get("translation", (0, 0, 0)), n.get("rotation", (0, 0, 0, 1))
        yield n["name"], (x, y, -z), -2 * degrees(atan2(turn[1], turn[3]))


def fittings(scene, moving):
    """What moves in the house. Each part stands where its model has it: hinges, lower edges, hanging points."""
    scene.add("House lift")
    for name, place, yaw in nodes("house/fitting-wardrobe"):
        if name == ALCOVE: scene.add(ALCOVE, place, yaw)
        else: scene.add(f"{ALCOVE}/{name}", scene.objects[ALCOVE]["at"], scene.objects[ALCOVE]["yaw"], looks=True,
                        file="house/fitting-wardrobe", part=name)
    for path in ("Hall curtains", "Television lift", "Ceiling fan", "Gaming screens", "Studio sunroof"): scene.add(path)
    at = {name: (place, yaw) for file in FITTINGS for name, place, yaw in nodes("house/fitting-" + file)}
    x, y, z = at["Lift cabin"][0]
    placed = lambda b: [v + o for v, o in zip(b, (x, y, z) * 2)]
    for file, parts in FITTINGS.items():
        for path, node in parts.items():
            if path.endswith("Lid"): scene.add(path.rpartition("/")[0], *at[node])    # it turns about its own x axis
            scene.add(path, *at[node], looks=True, file="house/fitting-" + file, part=node)
            if path == "House lift/Cabin":
                for b in moving["cabin"]["boxes"]: box(scene, path, b["name"], placed(b["box"]))
                box(scene, path, "Barrier", placed(moving["cabin"]["barrier"]))
    for i, d in enumerate(moving["landings"]): box(scene, "House lift", f"Barrier {i}", d["box"])


ALCOVE = "Tavren dressing alcove refinement"
SIDES = ("west", "east")
FITTINGS = {    # file -> object -> node
    "lift": {"House lift/Call panels": "Lift call panels", "House lift/Cabin": "Lift cabin",
             **{f"House lift/Cabin/Door {s}": f"Cabin door {s}" for s in SIDES},
             **{f"House lift/Landing door {i} {s}": f"Landing door {i} {s}" for i in range(4) for s in SIDES}},
    "curtains": {f"Hall curtains/{n.capitalize()}": f"Hall curtain {n}" for n in ("rail", "left", "right")},
    "television": {"Television lift/Television": "Television", "Television lift/Hinge/Lid": "Television cabinet lid"},
    "ceiling-fan": {"Ceiling fan/Rod": "Ceiling fan", "Ceiling fan/Rotor": "Ceiling fan rotor"},
    "gaming-screens": {f"Gaming screens/{part} {n}": f"{part} {n}" for n in ("main", "side") for part in ("Monitor", "Gaming screen")},
    "sunroof": {f"Studio sunroof/{s.capitalize()}": f"Sunroof shade {s}" for s in ("left", "right")},
}


# Things that somebody left lying, by their name in content/models/props: where, and which way they are turned.
THINGS = [("watering-can", (5.55, 0.31, -3.3), 200), ("football", (-1.6, 0.16, -5.2), 0), ("dog-bowl", (6.3, 0.5, 8.25), 0),
          ("market-basket", (3.5, 0.5, 7.56), 20), ("coffee-mug", (0.85, 4.93, 2.45), 40), ("headphones-desk", (9.95, 4.74, 0.62), 150),
          ("basketball", (-2.3, 0.17, -6.3), 0), ("steel-glass", (2.45, 1.26, 8.75), 0)]

# What a place sounds like: clip, where, from how near it is full, from how far it is silent, volume.
SOUNDS = {"Garden": ("places/garden", (-1, 2, -4), 3, 24, 0.8), "Lane": ("places/street", (8, 2, -20), 5, 42, 0.7)}
FANS = {"living": (11.2, 3.4, 5.9), "grandparents": (2.9, 3.4, 2.5), "Tavren": (11.3, 6.9, 5.0), "lounge": (2.8, 6.9, 5.6), "Mirvan": (3.4, 6.9, 15.2)}


def within(b, at):
    return all(low <= v <= high for low, v, high in zip(b, at, b[3:]))


def things(scene, group, wanted):
    for name, at, yaw in THINGS:
        if wanted(at): scene.add(f"{group}/{name}", at, yaw, looks=True, file="props/" + name)


def dining(scene, house):
    """Every seat has its own dish, and a glass beside it."""
    table = house["dining"]
    scene.add("Dining table")
    for i, (seat, dish) in enumerate(zip(table["seats"], DISHES)):
        *sit, yaw = seat["sit"]
        path = scene.add(f"Dining table/Seat {i}", sit, yaw, chair=i)
        for point in ("approach", "place", "serve"): scene.add(f"{path}/{point.capitalize()}", seat[point], yaw)
        props.thing(scene, path + "/Plate", dish, seat["place"], yaw)
        x, y, z = seat["place"]
        side = cos(radians(yaw))    # people sit on both long sides
        scene.add(path + "/Glass", (x + 0.19 * side, y, z + 0.13 * side), yaw, looks=True, file="props/steel-glass")


DISHES = ["plate-dal-rice", "plate-roti-vegetables", "plate-paratha", "plate-rajma"]


def life(scene, world):
    storeys = [b for path, b in world["town"]["cells"] if "/HouseContent/" in path]
    scene.add("OUTDOOR - things")
    things(scene, "OUTDOOR - things", lambda at: not any(within(b, at) for b in storeys))
    scene.add("Sounds")
    for name, (clip, at, near, far, volume) in SOUNDS.items():
        scene.add("Sounds/" + name, at, ambience=True, clip=clip, near=near, far=far, volume=volume)
    for name, at in FANS.items(): scene.add(f"Sounds/Fan {name}", at, ambience=True, clip="house/fan", near=0.8, far=6, volume=0.6)


def build(scene, world, collision, town):
    house = world["house"]
    solids(scene, collision, town, house["stairs"]["risers_per_flight"])
    guards(scene, house["walls"], collision["boxes"])
    walkable(scene, world)
    pavements.build(scene, world)
    looks(scene, world)
    fittings(scene, collision["moving"])
    life(scene, world)
    dining(scene, house)
    points(scene, house)
    scene.add("Household")
    scene.add("Family voice")
    scene.add("Main camera")
    scene.add("Touch controls")
    scene.add("Day and night")
    scene.add("Settings")
    scene.add("Streaming")
    for x, y, z, yaw in world["town"]["roadside_returns"]: scene.add("Streaming/Roadside return", (x, y, z), yaw, roadside=True)
    people(scene, house)
    dog(scene, house)
    brother(scene, house)
