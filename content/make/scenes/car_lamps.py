"""The lamps of vehicles. A drawing has lit glass of its own just before the dark one, which shows while the lamp burns."""
from scene import To

APART = (0.001, 0, 0.002)    # metres outwards, away from the same glass on the vehicle's body
KINDS = {"head lamp": dict(front=True), "daytime lamp": dict(front=True, daytimeRunning=True), "front indicator": dict(front=True, indicator=True),
         "tail lamp": {}, "brake lamp": dict(brakeOnly=True), "rear indicator": dict(indicator=True), "reverse lamp": dict(reverseOnly=True)}


def lamps(scene, path, name, roles, place, yaw):
    listed = []
    for role, kind in KINDS.items():
        for lamp in roles.get(role, []):
            x, _, z = contact = lamp["contact"]
            at = [p + (apart if c > 0 else -apart) for p, c, apart in zip(lamp["at"], contact, APART)]
            glass = scene.model(f"{path}/Lamps/{lamp['node']}", "vehicles/" + name, place(at), yaw, part=lamp["node"], hidden=True, castsShadow=False)
            listed.append(dict(kind, surfaces=[To(glass, "Model")], emissionOnlySurface=True, localContact=tuple(contact), right=x > 0 or None))
    scene.add(path + "/Lamps")
    scene.on(path, "VehicleLights", lamps=listed)
