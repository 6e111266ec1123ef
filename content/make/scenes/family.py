"""The family's members, their life together, and how they talk with the player."""
from people import person
from points import floor_of
from scene import All, To

HEIGHTS = dict(dadi=1.54, dada=1.66, papa=1.74, neka=1.60, chacha=1.72, chachi=1.58, dovil=1.77, dorwenna=1.63,
               mirvan=1.70, oskira=1.44)


def build(scenes):
    house, plan = scenes.house, scenes.plan["house"]
    homes = {p["home"]: p for p in plan["activity_points"] if "home" in p}
    for i, (name, height) in enumerate(HEIGHTS.items()): member(house, name, height, homes[name], floor_of(plan, homes[name]), i + 1)

    house.add("Household")
    house.on("Household", "DeviceArt")
    house.on("Household", "FamilyInteractionUI", life=To("Household", "FamilyLife"), art=To("Household", "DeviceArt"))
    house.on("Household", "ConversationStage", life=To("Household", "FamilyLife"), orbit=To("Main camera", "OrbitCamera"))
    house.on("Household", "FamilyLife", player=To("Tavren", "PlayerControls"), actors=All("FamilyNpc"),
             voice=To("Family voice", "FamilyDialogueVoice"), points=All("FamilyActivityPoint"),
             arrivalSpots=[{k: tuple(v) if isinstance(v, list) else v for k, v in a.items()} for a in plan["arrivals"]])
    house.on("Household", "BedroomLamps", life=To("Household", "FamilyLife"), interior=To("House", "Interior"))
    house.add("Family voice")
    house.on("Family voice", "Sound", min=4.5, max=16, speech=True)    # full in the car that one looks at from behind
    house.on("Family voice", "FamilyDialogueVoice", source=To("Family voice", "Sound"))


def member(house, name, height, home, floor, number):
    path, (x, z, yaw) = "Member " + name, home["approach"]
    elder = name in ("dadi", "dada")
    person(house, path, name, (x, floor, z), yaw, 0.25, height, number, "elder" if elder else "person", "Body" if name == "mirvan" else None,
           0.1 if elder else 0.35)
    house.on(path, "CharacterVehicleContact", family=True)
    house.on(path, "FamilyNpc", life=To("Household", "FamilyLife"), profile="family/" + name,
             home=To("Point " + home["id"], "FamilyActivityPoint"), nightRestPoint=To("Point bed-" + name, "FamilyActivityPoint"),
             desk=To("{path}/Model", "MirvanRoomRoutine") if name == "mirvan" else None,
             spectacled=To("{path}/Model", "Skin") if name == "dadi" else None)
    house.on(path, "FamilyArmSpacing")
    house.on(path + "/Model", "VehicleOccupantPose")
