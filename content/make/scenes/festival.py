"""The festival: its two stalls, who sells crackers there, and the lamps on the family's house."""
from math import cos, pi, radians, sin

from fittings import PLAYER
from scene import To

SELLERS = [(0, "Dusting", "feather-duster", (0.2, 1.02, 0.42), dict(yaw=60, pitch=-86)), (2, "Sums", "pencil", (0.16, 1.02, 0.5), {})]    # look, and what they do; where their tools lie
AT_COUNTER, ASIDE = 0.58, 0.7    # metres ahead of where the plan has them, and to the right: one looks over the customer's shoulder


def build(scenes):
    house, plan = scenes.house, scenes.plan
    house.add("Festival")
    stalls = [stall(house, f"Festival/Cracker stall {i + 1}", place, *SELLERS[i]) for i, place in enumerate(plan["town"]["crackers"])]
    lights(house)
    house.on("Festival", "RadodoEvent", library="Festival/FireworkLibrary", houseLights=To("Festival/House lights", "RadodoHouseLights"),
             stalls=[To(s) for s in stalls], house=To("House"), indoorBounds=[room(b) for b in plan["house"]["indoor"]])


def stall(house, path, place, look, work, tool, lies, turned):
    """He stands at his counter, and what he uses lies on it."""
    (x, y, z), yaw = place["keeper"], place["stall"][3]
    x, z = x + ASIDE * cos(radians(yaw)), z - ASIDE * sin(radians(yaw))
    ahead = lambda right, up, forward: (x + right * cos(radians(yaw)) + forward * sin(radians(yaw)), y + up, z - right * sin(radians(yaw)) + forward * cos(radians(yaw)))
    house.add(path, tuple(place["stall"][:3]), yaw)
    seller = house.add(path + "/Cracker seller " + path[-1], ahead(0, 0, AT_COUNTER), yaw)
    house.on(seller, "Figure", model="models/street/cracker-seller", motions="motions/showroom")
    house.on(seller, "Skin", model="models/street/cracker-seller")
    house.on(seller, "StreetLook", look=look)
    house.on(seller, "CharacterFaceControls", smile=35.0)
    house.on(seller, "Collider", kind="Capsule", radius=0.25, height=1.7, centre=(0, 0.85, 0))
    house.on(seller, "ShopkeeperGreeting", greetingDistance=3.2, exitDistance=3.8)    # from one end of the counter to the other
    house.on(house.add(path + "/Lamp", ahead(0, 2.45, AT_COUNTER + 0.7)), "Light", colour=dict(r=1, g=0.86, b=0.62), intensity=8.0, reach=6.0, afterDark=True)
    house.model(path + "/Goods", "props/cracker-goods", tuple(place["stall"][:3]), yaw)
    right, up, forward = lies
    thing = house.model(path + "/Tool", "props/" + tool, ahead(right, up, forward + AT_COUNTER), yaw + turned.get("yaw", 0), turned.get("pitch", 0))
    house.on(seller, "SellerPastime", work=work, tool=To(thing))
    if work == "Sums": house.model(path + "/Book", "props/exercise-book", ahead(0, 1.002, 0.5 + AT_COUNTER), yaw)
    return path


def lights(house):
    """The bulbs, and the glow round them."""
    house.add("Festival/House lights")
    for name, film, look in (("Bulbs", "particles/bulb", dict(size=0.045, cable=0.018, seenFrom=60.0)), ("Glow", "Lighting/HeadlightLED", dict(size=0.2, seenFrom=200.0))):
        house.on(house.add("Festival/House lights/" + name), "BulbStrings", film=film, runs=[dict(points=[tuple(p) for p in points], sag=sag) for points, sag in strings()], **look)
    house.on("Festival/House lights", "RadodoHouseLights", bulbs=To("{path}/Bulbs"), halos=To("{path}/Glow"))
    switch = house.add("Festival/House lights/Switch", (5.54, 1.5, -1.5))
    house.model(switch + "/Box", "props/festival-switch", (5.54, 1.75, -1.465))
    house.on(switch, "HouseLightSwitch", festival=To("Festival", "RadodoEvent"), player=PLAYER)


def strings():
    """Points, and how far a stretch between two of them hangs."""
    between = lambda a, b, n: [a + (b - a) * i / n for i in range(n + 1)]
    roof, wall, front = 8.74, 2.07, -0.16
    yield [(x, roof, front) for x in between(-0.16, 5.4, 3)], 0.1
    yield [(5.4 + 3.4 * t, 8.68 + 0.55 * sin(pi * t) ** 0.7, -0.07) for t in between(0, 1, 10)], 0
    yield [(x, roof, front) for x in between(8.8, 14.16, 3)], 0.1
    yield [(-0.32, roof, z) for z in between(0, 11.8, 5)], 0.08
    yield [(14.32, roof, z) for z in between(0, 24.3, 10)], 0.08
    for a, b in ((-0.3, 5.3), (8.9, 14.3)): yield [(x, 3.76, front) for x in between(a, b, 3)], 0.08
    for x in (5.4, 8.8): yield [(x, 8.5, -0.15), (x, 5.15, -0.15)], 0
    yield [(5.42, 5.03, -0.1), (5.42, 5.05, -1.56), *((x, 5.05, -1.56) for x in between(5.42, 8.78, 3)[1:]), (8.78, 5.03, -0.1)], 0.08
    for a, b, n in ((-3.2, 0.4, 1), (3.6, 9.4, 2)): yield [(x, wall, -14.3) for x in between(a, b, n)], 0.04


def room(b): return dict(centre=tuple((low + high) / 2 for low, high in zip(b, b[3:])), half=tuple((high - low) / 2 for low, high in zip(b, b[3:])))
