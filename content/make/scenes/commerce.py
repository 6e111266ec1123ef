"""What the player does in town: shops, services, vehicles of his own."""
from fittings import PLAYER


def build(scenes):
    house = scenes.house
    house.add("Town commerce")
    house.on("Town commerce", "CityCommerce", player=PLAYER)
