"""What the household's baked mesh covers. Of several zones the last one counts."""
from scene import read

ROOM = 0.3    # metres round the family's cars, whose bodies leave no gap of their own


def build(scenes):
    house, plan = scenes.house, scenes.plan
    lot = next(l["box"] for l in plan["town"]["lots"] if l["id"] == "family")
    plot, gate = plan["front_plot"]["box"], plan["yard"]["gate"]
    (x, _, near), (_, _, far) = gate["link"]
    whole = [min(lot[0], plot[0]), plot[1], max(lot[2], plot[2]), lot[3]]

    path, size = zone(house, "Household ground", whole)
    house.on(path, "Ground", mesh="navigation/house", size=size)
    for name, b, fields in (("Town", whole, dict(kind="Blocked")),
                            ("Lot", lot, {}),
                            ("Front plot", plot, dict(region="front plot", open=False)),
                            ("Crossing", plan["yard"]["crossing"], dict(region="front plot", open=False)),
                            ("Gate", [x - gate["width"] / 2, far, x + gate["width"] / 2, near], dict(region="gate", open=False))):
        path, size = zone(house, "Household ground/" + name, b)
        house.on(path, "Marker", size=size, **fields)
    for car in plan["yard"]["family_cars"]:
        (x, y, z), (wide, _, long) = car["position"], (d + 2 * ROOM for d in read(f"../models/vehicles/{car['id']}.json")["hull"]["size"])
        if car["yaw"] % 180: wide, long = long, wide
        path, size = zone(house, f"Household ground/Bay of {car['id']}", [x - wide / 2, z - long / 2, x + wide / 2, z + long / 2], y - 0.5, y + 1.5)
        house.on(path, "Marker", size=size, kind="Blocked")


def zone(house, path, b, low=-3.5, high=11):
    return house.add(path, ((b[0] + b[2]) / 2, (low + high) / 2, (b[1] + b[3]) / 2)), (b[2] - b[0], high - low, b[3] - b[1])
