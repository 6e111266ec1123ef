"""Where the family sits, stands, works and sleeps, and what lies there for their hands."""
from math import cos, radians, sin

import pastimes
from scene import To

DESK_LAMPS = {"papa-desk": (10.65, 23.85), "study-table": (12.15, 23.85), "chacha-desk": (12.55, 18.5), "oskira-desk": (1.45, 9.1)}     # before their shades
HEARD = {"pot": ("cooking", 0.9)}    # things: their sound and its volume, while somebody is busy with them
TELEVISION = (2.7, 5.5, 8.2)
STAYS = dict(Desk=(150, 300), Leisure=(120, 300), Study=(150, 300), Garden=(120, 240), Rest=(120, 300), Privacy=(10, 18))    # seconds, where one sits
FOR_ALL = {"lounge-rest-2"}    # before the television


def floor_of(plan, point): return 0.05 if point["floor"] == "yard" else plan["floors"][point["floor"]]["y"]


def build(scenes):
    plan = scenes.plan["house"]
    for p in plan["activity_points"]: point(scenes.house, p, floor_of(plan, p))


def hears(house, thing, clip, volume):
    house.on(thing, "Sound", clip="sounds/house/" + clip, loop=True, atOnce=True, volume=volume, min=1.5, max=9)


def point(house, p, y):
    (x, z, yaw), seat = p["approach"], p.get("seat")
    path = house.add("Point " + p["id"])
    house.add(path + "/Approach", (x, y, z), yaw)
    if seat: x, z = seat[0], seat[2]
    if seat: house.add(path + "/Seat", (x, y + seat[1], z), yaw)
    turn = radians(yaw)
    house.add(path + "/Look", p.get("look") or (x + 2 * sin(turn), y + (1.2 if seat else 1.5), z + 2 * cos(turn)))

    things, does = [], pastimes.AT.get(p["id"])
    for model, bone, at, yaw, pitch, roll in pastimes.things(p):
        if not bone: at = at[0], at[1] + y, at[2]
        thing = house.model(f"{path}/{model}", "props/" + model, at, yaw, pitch, roll, active=False)
        if model in HEARD: hears(house, thing, *HEARD[model])
        things.append(dict(object=To(thing), bone=bone or None))
    if p["id"] in DESK_LAMPS:
        x, z = DESK_LAMPS[p["id"]]
        lamp = house.add(path + "/Desk lamp", (x, y + 1.15, z), active=False)
        house.on(lamp, "Light", colour=dict(r=1, g=0.84, b=0.6), intensity=2.4, reach=3.5, afterDark=True)
        things.append(dict(object=To(lamp)))
    if does == "Remote":
        thing = house.add(path + "/Television's sound", TELEVISION, active=False)
        hears(house, thing, "television", 0.9)
        things.append(dict(object=To(thing)))
    touched = lambda _: [To(s["path"], "Collider") for s in house.having("contact") if p["id"] in s["contact"]] or None

    house.on(path, "FamilyActivityPoint", pointId=p["id"], label=p["label"], activity=p["activity"], exclusiveActorId=None if p["id"] in FOR_ALL else p.get("member"),
             adultsOnly=p.get("adultsOnly"), householdZone=p.get("zone"), availableHours=p.get("hours") and dict(zip("xy", p["hours"])),
             duration=dict(zip("xy", STAYS[p["activity"]])) if seat or p["activity"] == "Privacy" else None,
             approach=To("{path}/Approach"), look=To("{path}/Look"), exit=To("{path}/Approach") if p.get("stand") == 0.18 else None,
             seat=To("{path}/Seat") if seat else None, seated=bool(seat) or None, reclined=p.get("lie"), seatStandDistance=p.get("stand"),
             contactColliders=touched, motion=does, handsOn=does in pastimes.HANDS_ON or None, things=things or None)
