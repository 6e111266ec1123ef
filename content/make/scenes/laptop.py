"""The laptop on Tavren's desk, and where he sits, looks and types."""
from fittings import nodes
from scene import To

WRIST = (.078, .044, .122)    # from the middle of the keyboard: to the side, up, towards him
SLOPE = 5                    # degrees that his hands lean down to the keys


def build(scenes):
    house, plan = scenes.house, scenes.plan["house"]["laptop"]
    x, y, z, yaw, pitch = plan["view"]
    house.add("Laptop")
    for part, node in dict(Body="Laptop", Screen="Laptop screen", Things="Desk things").items():
        house.model("Laptop/" + part, "house/fitting-laptop", *nodes("house/fitting-laptop")[node], part=node)
    house.add("Laptop/Seat", plan["seat"][:3], plan["seat"][3])
    house.add("Laptop/View", (x, y, z), yaw, pitch)
    kx, ky, kz = plan["keyboard"]
    for side, way in dict(Left=1, Right=-1).items():
        house.add(f"Laptop/{side} hand", (kx + way * WRIST[0], ky + WRIST[1], kz + WRIST[2]), yaw, SLOPE)
    chair = next(f for f in scenes.plan["house"]["furniture"] if f["name"] == "Laptop chair")
    house.on("Laptop", "LaptopStation", seat=To("{path}/Seat"), view=To("{path}/View"), keyboardLeft=To("{path}/Left hand"),
             keyboardRight=To("{path}/Right hand"), screen=To("{path}/Screen", "Model"), chairHeight=chair["h"])
    house.on("Tavren/Model", "LaptopHands")
