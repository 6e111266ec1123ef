"""Which objects the household's scene has, and where: from the world's plan and the lists of the models."""
from math import atan2, cos, degrees, hypot, sin


def solids(scene, collision):
    """Ground and walls keep the names that tyre marks and ride talk ask for."""
    scene.add("House solids")
    for b in collision["boxes"]:
        low, high = b["box"][:3], b["box"][3:]
        scene.add("House solids/" + b["name"], [(a + c) / 2 for a, c in zip(low, high)], solid=True,
                  size=tuple(c - a for a, c in zip(low, high)), contact=b.get("contact", []))
    for r in collision["ramps"]:
        (z0, y0), (z1, y1) = r["foot"], r["head"]
        slope, t = atan2(y1 - y0, abs(z1 - z0)), r["thickness"]
        sign = 1 if z1 > z0 else -1
        at = (sum(r["x"]) / 2, (y0 + y1) / 2 - cos(slope) * t / 2, (z0 + z1) / 2 + sin(slope) * t / 2 * sign)
        scene.add("House solids/" + r["name"], at, pitch=-degrees(slope) * sign, solid=True, contact=[],
                  size=(r["x"][1] - r["x"][0], t, hypot(z1 - z0, y1 - y0)))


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
        turn = yaw / degrees(1)
        look = p.get("look") or (ahead[0] + 2 * sin(turn), y + (1.2 if "seat" in p else 1.5), ahead[1] + 2 * cos(turn))
        scene.add(path + "/Look", look)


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
        scene.add(person["path"] + "/Model", (x, y - 0.01, z), person["yaw"], figure=True, id=person["id"])


HEIGHTS = dict(dadi=1.54, dada=1.66, papa=1.74, neka=1.60, chacha=1.72, chachi=1.58, dovil=1.77, dorwenna=1.63,
               mirvan=1.70, oskira=1.44)
MEMBERS = list(HEIGHTS)


# What is seen, by the file in content/models; each file's own place is the world's origin.
LOOKS = {
    "House": ["structure", "furnish-basement", "furnish-ground", "furnish-first", "furnish-top", "yard", "front-plot",
              "fitting-lift", "fitting-curtains", "fitting-television", "fitting-ceiling-fan", "fitting-sunroof",
              "fitting-wardrobe", "fitting-thalis", "fitting-gaming-screens", "fitting-laptop"],
    "Town": ["ground", "hills", "town-Neighbourhood", "town-Front", "town-far"],
}


def looks(scene):
    for group, files in LOOKS.items():
        scene.add(group)
        for file in files: scene.add(f"{group}/{file}", looks=True, file=f"{group.lower()}/{file}")


def build(scene, world, collision):
    house = world["house"]
    solids(scene, collision)
    looks(scene)
    points(scene, house)
    scene.add("Household")
    scene.add("Main camera")
    people(scene, house)
