"""What the player does in town: shops, services, vehicles of his own."""
from fittings import PLAYER
from scene import To


def build(scenes):
    house = scenes.house
    cars = [To(car["id"], "CityVehicle") for car in scenes.plan["yard"]["family_cars"]]
    house.add("Town commerce")
    house.on("Town commerce", "CityCommerce", player=PLAYER, familyVehicles=cars)
    house.on("Town commerce", "VehicleHud", showDesktopPedals=False)
    house.on("Town commerce", "VehicleRecoveryPlanner")
