"""The dining table: every seat has its own dish, and a glass beside it."""
from math import cos, radians

import props
from scene import To

DISHES = ["plate-dal-rice", "plate-roti-vegetables", "plate-paratha", "plate-rajma"]


def build(scenes):
    house, seats = scenes.house, []
    house.add("Dining table")
    for i, (seat, dish) in enumerate(zip(scenes.plan["house"]["dining"]["seats"], DISHES)):
        *sit, yaw = seat["sit"]
        path = house.add(f"Dining table/Seat {i}", sit, yaw)
        for point in ("approach", "place", "serve"): house.add(f"{path}/{point.capitalize()}", seat[point], yaw)
        props.thing(house, path + "/Plate", dish, seat["place"], yaw)
        x, y, z = seat["place"]
        side = cos(radians(yaw))    # people sit on both long sides
        house.model(path + "/Glass", "props/steel-glass", (x + 0.19 * side, y, z + 0.13 * side), yaw)
        seats.append(dict(sit=To(path), **{p: To(f"{path}/{p.capitalize()}") for p in ("approach", "place", "serve", "plate")},
                          familySeat=To(f"Point dining-{i}", "FamilyActivityPoint")))
    house.on("Dining table", "FamilyDiningTable", seats=seats)
