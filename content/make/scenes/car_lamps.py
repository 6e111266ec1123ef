"""The lamps of vehicles. A drawing has lit glass of its own just before the dark one, which shows while the lamp burns."""
from scene import To

APART = (0.001, 0, 0.002)    # metres outwards, away from the same glass on the vehicle's body
KINDS = {"head lamp": dict(front=True), "daytime lamp": dict(front=True, daytimeRunning=True), "front indicator": dict(front=True, indicator=True),
         "tail lamp": {}, "brake lamp": dict(brakeOnly=True), "rear indicator": dict(indicator=True), "reverse lamp": dict(reverseOnly=True)}


def lamps(scene, path, name, roles, place, yaw):
    def glass(lamp):
        at = [p + (apart if c > 0 else -apart) for p, c, apart in zip(lamp["at"], lamp["contact"], APART)]
        return scene.model(f"{path}/Lamps/{lamp['node']}", "vehicles/" + name, place(at), yaw, part=lamp["node"], hidden=True, castsShadow=False)

    scene.add(path + "/Lamps")
    scene.on(path, "VehicleLights", lamps=listed(roles, glass))


def listed(roles, glass):
    """All that a drawing has, each with the object that `glass` makes for it."""
    return [dict(kind, surfaces=[To(glass(lamp), "Model")], emissionOnlySurface=True, localContact=tuple(lamp["contact"]), right=lamp["contact"][0] > 0)
            for role, kind in KINDS.items() for lamp in roles.get(role, [])]
