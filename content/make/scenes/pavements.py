"""What the town's baked mesh covers: all open ground. Strollers keep to pavements, zebras, squares, parks and the ground before shops."""
import strollers

OPEN = ("market square", "dunmerra style", "velora motors", "dureru zudo rezad", "kelbo garage", "velora fuel", "south fuel", "cracker stall",
        "kelbo park", "sports ground", "stunt yard", "velora circuit",
        "garden plot")    # lots that people walk on
SHUT = ("Court", "Household")    # the latter has a mesh of its own
WILD = ("Town", "Carriageway")    # no stroller goes there, but whoever comes along with Tavren
COURT = (-3.4, 11.4, 3.9)    # metres from its near player, behind him, ahead and to the sides: nobody walks through a game
LANE = 1.6    # metres to either side of its middle
ZEBRA = (3.4, 6.0)    # metres from the crossing carriageway


def build(scenes):
    """Of several boxes the last one counts."""
    house, town, roads = scenes.house, scenes.plan["town"], scenes.plan["town"]["roads"]
    house.add("Pavements")
    house.on("Pavements", "Ground", mesh="navigation/pavements", size=(930, 4, 930), cell=0.25)

    def zone(name, x0, z0, x1, z1):
        path = house.add("Pavements/" + name, ((x0 + x1) / 2, 0.3, (z0 + z1) / 2))
        house.on(path, "Marker", kind="Blocked" if name in SHUT else "Floor", areas=16 if name in WILD else 8, size=(x1 - x0, 1.2, z1 - z0))

    def along(road, a, b, half):
        return (a, road["at"] - half, b, road["at"] + half) if road["runs"] == "east-west" else (road["at"] - half, a, road["at"] + half, b)

    zone("Town", -465, -465, 465, 465)
    for r in roads: zone("Roadside", *along(r, r["a"] - whole(r), r["b"] + whole(r), whole(r) + 7))
    for lot in town["lots"]:
        if lot["id"] in OPEN: zone("Square", *(v + d for v, d in zip(lot["box"], (-0.6, -0.6, 0.6, 0.6))))
    for _, *drive in town["drives"]: zone("Way", *drive)
    for (ax, az), (bx, bz) in strollers.lanes(town): zone("Way", min(ax, bx) - LANE, min(az, bz) - LANE, max(ax, bx) + LANE, max(az, bz) + LANE)
    for r in roads: zone("Carriageway", *along(r, r["a"] - r["carriageway"] / 2, r["b"] + r["carriageway"] / 2, r["carriageway"] / 2))
    for r in roads:
        for a, b in ends(town, r): zone("Zebra", *along(r, *sorted((a, b)), r["carriageway"] / 2))
    x, _, z, _ = next(spot["start"] for spot in town["activities"] if spot["kind"] == "Badminton")
    zone("Court", x + COURT[0], z - COURT[2], x + COURT[1], z + COURT[2])
    zone("Household", *next(lot["box"] for lot in town["lots"] if lot["id"] == "family"))
    x0, z0, x1, z1 = scenes.plan["yard"]["crossing"]
    zone("Zebra", x0, z0, x1, z1 + 2)    # through the family's gate: inside it the household's mesh takes over
    for name, x, z in ("Gate", (x0 + x1) / 2, z1 + 1.3), ("Drive", 11.85, z1), ("Ramp", 16.8, z1):
        house.add("Pavements/" + name, (x, 0.05, z))
        house.on("Pavements/" + name, "Passage")


def whole(road): return road["carriageway"] / 2 + road["pavement"]


def ends(town, road):
    """Where zebras lie: on both sides of every road that crosses this one, as far as it runs."""
    i = 0 if road["runs"] == "east-west" else 1
    for junction in town["junctions"]:
        if junction[1 - i] != road["at"] or not road["a"] <= junction[i] <= road["b"]: continue
        other = next(r for r in town["roads"] if r["runs"] != road["runs"] and r["at"] == junction[i])
        for side in (-1, 1):
            near, far = (junction[i] + side * (other["carriageway"] / 2 + d) for d in ZEBRA)
            if road["a"] < far < road["b"]: yield near, far
