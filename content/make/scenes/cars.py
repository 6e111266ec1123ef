"""The family's cars, where they are parked."""
from math import cos, radians, sin

from scene import To, read

NEAR = 8    # metres, up to which one sees all of it


def build(scenes):
    house = scenes.house
    for car in scenes.plan["yard"]["family_cars"]:
        (x, y, z), yaw, name = car["position"], car["yaw"], car["id"]
        y -= 0.1    # the plan lifts cars a little
        hull = read(f"../models/vehicles/{name}.json")["hull"]
        (side, up, ahead), turn = hull["centre"], radians(yaw)
        house.add(name, (x, y, z), yaw)
        house.on(house.add(name + "/Hull", (x + side * cos(turn) + ahead * sin(turn), y + up, z - side * sin(turn) + ahead * cos(turn)), yaw),
                 "Collider", kind="Box", size=tuple(hull["size"]))
        house.model(name + "/Near", "vehicles/" + name)
        house.model(name + "/Middle", f"vehicles/{name}.middle", insteadOf=To(name + "/Near", "Model"), beyond=NEAR)
