"""Pibo, and where he likes to be."""
from scene import All, To


def build(scenes):
    house, plan = scenes.house, scenes.plan["house"]["dog"]
    house.add("Pibo", plan["start"], 150)
    house.add("Pibo/Model")
    house.on("Pibo/Model", "Figure", model="motions/pibo", motions="motions/dog")
    house.on("Pibo/Model", "Skin", model="motions/pibo")
    house.on("Pibo/Model", "PetBody")
    house.on("Pibo", "Agent", turnSpeed=200)
    house.on("Pibo", "Sound")
    house.on("Pibo", "FamilyPet", family=To("Household", "FamilyLife"), animator=To("Pibo/Model", "Figure"), voice=To("Pibo", "Sound"),
             whines=["sounds/dog/whine-1", "sounds/dog/whine-2"], barks=["sounds/dog/bark-1", "sounds/dog/bark-2"],
             homePoints=All(haunt=True))
    house.add("Pibo's places")
    for at in plan["home"]: house.add("Pibo's places/Place", at, haunt=True)
