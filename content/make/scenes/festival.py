"""The festival: its two stalls, who sells crackers there, and what it knows of the house."""
from scene import To

SELLERS = [("hawker", 1), ("grocer", 2)]    # model and look


def build(scenes):
    house, plan = scenes.house, scenes.plan
    house.add("Festival")
    stalls = [stall(house, f"Festival/Cracker stall {i + 1}", place, *SELLERS[i]) for i, place in enumerate(plan["town"]["crackers"])]
    house.on("Festival", "RadodoEvent", stalls=[To(s) for s in stalls], house=To("House"), indoorBounds=[room(b) for b in plan["house"]["indoor"]])


def stall(house, path, place, model, look):
    house.add(path, tuple(place["stall"][:3]), place["stall"][3])
    seller = house.add(path + "/Seller", tuple(place["keeper"]), place["stall"][3])
    house.on(seller, "Figure", model="models/street/" + model, motions="motions/showroom")
    house.on(seller, "Skin", model="models/street/" + model)
    house.on(seller, "StreetLook", look=look)
    house.on(seller, "CharacterFaceControls", smile=35.0)
    house.on(seller, "Collider", kind="Capsule", radius=0.25, height=1.7, centre=(0, 0.85, 0))
    house.on(seller, "ShopkeeperGreeting", greetingDistance=3.2, exitDistance=3.8)    # from one end of the counter to the other
    return path


def room(b): return dict(centre=tuple((low + high) / 2 for low, high in zip(b, b[3:])), half=tuple((high - low) / 2 for low, high in zip(b, b[3:])))
