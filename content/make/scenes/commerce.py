"""What the player does in town: shops, services, vehicles of his own."""
from math import cos, radians, sin

from fittings import PLAYER
from scene import All, To

# Three more vehicles stand before the painted places, as far from these as the court is long, so that all can drive out.
FARTHER_IN, IN_FRONT = 0.8, [(x, 0.05, -12.1, 180) for x in (-10.5, -16.5, -4.6)]


def build(scenes):
    house = scenes.house
    cars = [To(car["id"], "CityVehicle") for car in scenes.plan["yard"]["family_cars"]]
    house.add("Town commerce")
    house.on("Town commerce", "CityCommerce", player=PLAYER, points=All("CityPoint"))
    house.on("Town commerce", "OwnVehicles", familyVehicles=cars,
             homePurchaseParking=[place(x, y, z + FARTHER_IN, yaw) for x, y, z, yaw in scenes.plan["town"]["home_parking"]] + [place(*spot) for spot in IN_FRONT])
    house.on("Town commerce", "DriveCompanions")
    house.on("Town commerce", "ParkedInTheWay")
    house.on("Town commerce", "VehicleHud", showDesktopPedals=False)
    house.on("Town commerce", "VehicleRecoveryPlanner")


def place(x, y, z, yaw): return dict(position=(x, y, z), rotation=dict(y=sin(radians(yaw / 2)), w=cos(radians(yaw / 2))))
