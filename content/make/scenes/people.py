"""What all people of the house have, the player and the family."""
from scene import To


def person(house, path, look, at, yaw, radius, height, phase, motions="person", part=None, jump=None):
    """Others find him as All(person=True) and his body, "<path>/Model", as All(figure=True)."""
    house.add(path, at, yaw, person=True)
    house.on(path, "Walker", centre=(0, height / 2, 0), radius=radius, height=height, slopeLimit=50, skin=0.03)
    house.on(path, "PlayerControls")
    house.on(path, "ThirdPersonMotor", animator=To("{path}/Model", "Figure"), orbit=To("Main camera", "OrbitCamera") if path == "Tavren" else None,
             jumpHeight=jump)
    house.on(path, "CharacterFaceControls")
    house.on(path, "StandingIdleVariation", initialPhase=phase * 0.37 % 1)

    x, y, z = at
    body = house.add(path + "/Model", (x, y - 0.01, z), yaw, figure=True, look=look)    # the capsule rests a little above the floor
    house.on(body, "Figure", model="models/people/" + look, motions="motions/" + motions)
    house.on(body, "Skin", model="models/people/" + look, part=part)
    house.on(body, "CharacterGroundContact")
    house.on(body, "FamilyMouthRig")
