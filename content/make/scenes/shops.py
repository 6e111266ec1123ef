"""What the town's shops sell, where they bring it, and what stands in their halls."""
import json
from math import cos, radians, sin

from cars import SHADES
from offers import PRICES
from scene import ROOT, To
from solids import disc
from wardrobe import EYEWEAR, OUTFITS

CELLS = {"Velora Motors": "Market", "Dureru Zudo Rezad": "North"}
SEEN_FROM = {"Velora Motors": (125, 155, 180, 215, 300), "Dureru Zudo Rezad": (155, 180)}    # degrees from each exhibit, with room for the whole turn
PLATFORMS = {"Velora Motors": ("platform-cars", 2.55), "Dureru Zudo Rezad": ("platform-bikes", 1.5)}
RISE = 0.1    # metres, of a platform
FAR = 20    # metres, from which on a coarser exhibit will do
SOLD = (-300, 2.03, 206.78)    # on the sign of the plot
DESK = 0.75    # metres, of a clerk's
AHEAD = 0.375    # metres from a chair to where one stands before it
STAFF = {"Velora Motors": dict(look=0, keeper=(208.3, 155.9, 90), clerk=(222.6, 154.1, 0), welcome="Welcome to Velora Motors! Walk round, sit down, take your time."),
         "Dureru Zudo Rezad": dict(look=1, keeper=(-186.4, 296.2, 90), clerk=(-173.6, 294.4, 0), welcome="Welcome to Dureru Zudo Rezad! The tea is on the house.")}


def build(scenes):
    for point in scenes.plan["town"]["points"]:
        if point["kind"] in ("Cars", "Bikes", "Clothing", "Plot"): shop(scenes.house, point)
        if "exhibits" in point: showroom(scenes, scenes["Town/" + CELLS[point["title"]]], point)
        if point["kind"] == "Clothing": boutique(scenes, scenes["Town/Market"], point)


def exhibited(title): return [v for v in PRICES[title] if (ROOT/f"content/models/vehicles/{v}.exhibit.glb").exists()]


def record(vehicle):
    file = ROOT/f"content/vehicles/{vehicle}.json"
    return file.exists() and json.loads(file.read_text())


def shop(house, point):
    """Views over a plot and of who tries something on go by the shop's own object."""
    *at, yaw = point["parent"]
    path = house.add("Shop " + point["title"], tuple(at), yaw)
    house.add(path + "/Point", tuple(point["position"]), point["yaw"])
    if "delivery" in point: house.add(path + "/Delivery", tuple(point["delivery"][:3]), point["delivery"][3])
    house.on(path + "/Point", "CityPoint", title=point["title"], kind=point["kind"], radius=point["radius"], offers=offers(point["title"]),
             ownedBoard=To(house.model(path + "/Sold board", "props/sold-board", SOLD, 180, roll=7)) if point["kind"] == "Plot" else None,
             delivery=To(path + "/Delivery") if "delivery" in point else None,
             deliveryOverflow=[dict(zip("xy", map(float, o))) for o in point.get("overflow", [])] or None)


def offers(title):
    return [dict(sold(title, name), price=price, preview="shops/" + name) for name, price in PRICES[title].items() if sold(title, name)]


def sold(title, name):
    """None of a vehicle that has no record yet."""
    if name in OUTFITS: return dict(id="outfit-" + name, title=OUTFITS[name]["displayName"], outfitId=name)
    if name in EYEWEAR: return dict(id=name, title=EYEWEAR[name]["displayName"], eyewearId=name)
    if name == "west-gardens-plot": return dict(id=name, title=title)
    return record(name) and dict(id=name, title=record(name)["displayName"], vehicleTemplate="Vehicles/" + name)


def showroom(scenes, cell, point):
    title = point["title"]
    model, radius = PLATFORMS[title]
    scenes.files["solids/" + model] = disc(radius, RISE)
    room = cell.add(f"OUTDOOR - {CELLS[title]}/{title} showroom", tuple(point["parent"][:3]))
    exhibits, coarser = [], []
    for vehicle, (x, y, z, yaw), heading in zip(exhibited(title), point["exhibits"], SEEN_FROM[title]):
        stand = cell.model(f"{room}/Platform {vehicle}", "props/" + model, (x, y, z), yaw)
        cell.on(stand, "Collider", kind="Hull", mesh="solids/" + model)
        cell.on(stand, "Body", kinematic=True)
        cell.on(stand, "CityShowroomTurntable", ridingSurface=To(stand, "Collider"))
        shown = cell.model(f"{stand}/Exhibit {vehicle}", f"vehicles/{vehicle}.exhibit", (x, y + RISE, z), yaw, shades=SHADES)
        coarse = cell.model(f"{shown}/From afar", f"vehicles/{vehicle}.far.exhibit", (x, y + RISE, z), yaw, shades=SHADES, insteadOf=To(shown, "Model"), beyond=FAR)
        coarser.append(To(coarse, "Model"))
        hull(cell, shown, vehicle)
        exhibits.append(dict(offerId=vehicle, vehicle=To(shown), viewingDirection=(sin(radians(heading)), 0.32, cos(radians(heading)))))
    cell.on(room, "CityShowroomDisplays", kind=point["kind"], exhibits=exhibits)
    receptionist = staff(cell, room, title, **STAFF[title])
    hall = next(i["box"] for i in scenes.plan["town"]["interiors"] if i["id"] == title.lower())
    inside = space(cell, room, hall, 7)
    cell.on(room, "CityShowroomLighting", interior=inside)
    cell.on(room, "CityShowroomFloorDetail", groundFloor=dict(cars=coarser), footprint=inside)
    cell.on(room, "CityShowroomReception", greeter=To(receptionist, "ShopkeeperGreeting"), greetingArea=inside, welcome=STAFF[title]["welcome"])


def boutique(scenes, cell, point):
    """One of the three sisters is always there."""
    room = cell.add("OUTDOOR - Market/Dunmerra Style staff", tuple(point["position"]))
    keeper = person(cell, room + "/Keeper", "grocer", 1, (267.7, 0.05, 97.6), 0)
    cell.on(keeper, "ShopkeeperGreeting", greetingDistance=8.0, exitDistance=9.0)
    hall = next(i["box"] for i in scenes.plan["town"]["interiors"] if i["id"] == "dunmerra style")
    cell.on(room, "CityShowroomReception", greeter=To(keeper, "ShopkeeperGreeting"), greetingArea=space(cell, room, hall, 5),
            welcome="Welcome to Dunmerra Style! Try on whatever you like.")


def space(cell, room, box, height):
    """In the room's own space, whose axes are the world's."""
    x, y, z = cell.place(room)[0]
    return dict(centre=((box[0] + box[2]) / 2 - x, height / 2 - y, (box[1] + box[3]) / 2 - z), half=((box[2] - box[0]) / 2, height / 2, (box[3] - box[1]) / 2))


def staff(cell, room, title, look, keeper, clerk, welcome):
    """She stands where her chair lets her, and sees whoever comes through the door."""
    receptionist = f"{room}/Receptionist of {title}"
    worker(cell, receptionist, "receptionist", look, keeper, chair=-AHEAD, ahead=0)
    cell.model(receptionist + " desk/Showroom chair", "props/showroom-chair", *cell.place(receptionist + " desk/Chair"))
    cell.on(receptionist, "ShopkeeperGreeting", greetingDistance=8.0, exitDistance=9.0)
    x, z, yaw = clerk
    worker(cell, f"{room}/Clerk of {title}", "accountant", look, clerk, chair=0, ahead=AHEAD, tablet=cell.model(f"{room}/Tablet", "props/showroom-tablet", (x, 0.05 + DESK, z + 0.53), yaw))
    return receptionist


def worker(cell, path, model, look, place, chair, ahead, tablet=None):
    x, z, yaw = place
    along = lambda way: (x + way * sin(radians(yaw)), 0.05, z + way * cos(radians(yaw)))
    cell.add(path + " desk", along(chair), yaw)
    cell.add(path + " desk/Chair", along(chair), yaw)
    person(cell, path, model, look, along(ahead), yaw)
    cell.on(path, "CityShowroomSeatPose", chair=To(path + " desk/Chair"), workTablet=tablet and To(tablet))


def person(cell, path, model, look, at, yaw):
    cell.add(path, at, yaw)
    cell.on(path, "Figure", model="models/street/" + model, motions="motions/showroom")
    cell.on(path, "Skin", model="models/street/" + model)
    cell.on(path, "StreetLook", look=look)
    cell.on(path, "CharacterFaceControls", smile=35.0)
    cell.on(path, "Collider", kind="Capsule", radius=0.25, height=1.7, centre=(0, 0.85, 0))
    return path


def hull(cell, path, vehicle):
    drawn = json.loads((ROOT/f"content/models/vehicles/{vehicle}.json").read_text())["hull"]
    cell.on(path, "Collider", kind="Box", size=tuple(drawn["size"]), centre=tuple(drawn["centre"]))
