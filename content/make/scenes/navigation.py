"""The way through the town: the map, its radar, and how much of the street one hears in the house."""
from fittings import PLAYER
from scene import To


def build(scenes):
    house = scenes.house
    house.add("Navigation")
    house.on("Navigation", "CityNavigation", data="town/map", player=PLAYER, family=To("Household", "FamilyLife"), art=To("Household", "DeviceArt"))
    house.on("Navigation", "CityInteriorAudio", navigation=To("Navigation", "CityNavigation"))
