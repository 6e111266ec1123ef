"""The family's house as it stands: what one sees of it, and what one bumps into."""
from scene import To, read
from solids import LEAVES, POSTS, TREADS, UNSEEN, box, slope

SEEN = ["structure", "yard", "yard-middle", "front-plot", "front-plot-middle"]
TERRACE = 7.5

# What is so high up that nobody walks into it; the camera would.
HUNG = {"Kitchen cupboards": (0.95, 1.95, 10.95, 5.55, 3.1, 11.38), "Small bathroom cabinet": (0.1, 5.2, 18.6, 1.7, 6.25, 18.95),
        "Parapet gable": (5.5, 8.5, -0.02, 8.7, 9.08, 0.15)}


def build(scenes):
    house, plan, shapes = scenes.house, scenes.plan["house"], read("house/collision.json")
    seen(house, plan["slabs"])
    solids(house, shapes, plan["stairs"]["risers_per_flight"])
    guards(house, plan["walls"], shapes["boxes"])


def seen(house, slabs):
    house.add("House")
    for file in SEEN: house.model("House/" + file, "house/" + file)
    house.model("House/structure-middle", "house/structure-middle", insteadOf=To("House/structure", "Model"), beyond=9)
    house.model("House/structure-far", "house/structure-far", insteadOf=To("House/structure-middle", "Model"), beyond=85)
    house.model("House/curtains-middle", "house/curtains-middle", inOpenings=True)
    house.on("House", "Interior", rooms="models/house/rooms", probes="models/house/light/probes")
    house.on("House", "HouseShadowGeometry", surfaces=[
        dict(renderer=To("House/structure", "Model"), a=(x0, y, z0), b=(x0, y, z1), c=(x1, y, z1), d=(x1, y, z0))
        for (_, y), (x0, z0, x1, z1) in ((slab["y"], slab["box"]) for slab in slabs[1:])])


def solids(house, shapes, risers):
    """Ground and walls keep the names that tyre marks and ride talk ask for."""
    house.add("House solids")
    for b in shapes["boxes"]:
        through = b.get("small") or b["name"].endswith("rail")
        layer = POSTS if b["name"].endswith(" post") else through and UNSEEN
        box(house, "House solids/" + b["name"], b["box"], contact=b.get("contact"), layer=layer)
    for b in shapes["leaves"]: box(house, "House solids/" + b["name"], b["box"], trigger=True, layer=LEAVES)
    for name, b in HUNG.items(): box(house, "House solids/" + name, b)
    for r in shapes["ramps"]:
        (z0, y0), (z1, y1) = r["foot"], r["head"]
        slope(house, "House solids/" + r["name"], (sum(r["x"]) / 2, y1, z1), 0 if z1 > z0 else 180, r["x"][1] - r["x"][0],
              y1 - y0, abs(z1 - z0), r["thickness"])
        if r["name"].startswith("Stair"): treads(house, r, risers)


def treads(house, ramp, count):
    """What feet stand on under the ramp that carries people up a flight. The first is the floor before its lowest step."""
    (z0, y0), (z1, y1) = ramp["foot"], ramp["head"]
    for i in range(count):
        a, b, top = z0 + (z1 - z0) * i / count, z0 + (z1 - z0) * (i + 1) / count, y0 + (y1 - y0) * i / count
        box(house, "House solids/Tread", (ramp["x"][0], top - 0.1, min(a, b), ramp["x"][1], top, max(a, b)), trigger=True, layer=TREADS)


def guards(house, walls, boxes):
    """Nobody jumps over what keeps people from a fall, not even from somebody's shoulders."""
    rims = [b["box"] for b in boxes if b["name"].endswith("rail") and not b["name"].startswith("Stair")]
    for w in walls:
        if w.get("name") != "parapet": continue
        along, across, top = (w["a"], w["b"]), (w["at"] - w["t"] / 2, w["at"] + w["t"] / 2), w["top"] + TERRACE
        (x0, x1), (z0, z1) = (along, across) if w["axis"] == "z" else (across, along)
        rims.append((x0, TERRACE, z0, x1, top, z1))
    for x0, _, z0, x1, top, z1 in rims: box(house, "House solids/Guard", (x0, top, z0, x1, top + 3, z1), layer=UNSEEN)
