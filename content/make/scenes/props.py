"""What people hold, as templates: scenes/Props. A thing whose pieces come and go has an object for each; a dish that
nobody has touched yet is drawn as one."""
from scene import read

HANDLED = ["glass-of-water", "steel-glass", "coffee-mug", "spoon", "phone", "remote", "book", "keys", "dog-bowl", "watering-can",
           "cloth", "pot", "ladle", "plate-dal-rice", "plate-roti-vegetables", "plate-paratha", "plate-rajma"]


def pieces(name):
    """In the order in which they go."""
    drawn = read(f"../models/props/{name}.json")
    if "bites" in drawn: return ["Thali", *drawn["bites"]]
    return drawn["children"] if name == "coffee-mug" else []


def thing(scene, path, name, at=None, yaw=0):
    file, parts = "props/" + name, pieces(name)
    if name == "glass-of-water":        # what is in it goes, the glass stays
        scene.model(path, file, at, yaw, changes=[dict(node="Water", hidden=True)])
        return scene.model(path + "/Water", file, part="Water")
    dish = "Thali" in parts
    if parts: scene.add(path, at, yaw)
    else: scene.model(path, file, at, yaw)
    if dish: scene.model(path + "/Untouched", file)
    for part in parts: scene.model(f"{path}/{part}", file, active=not dish, part=part)


def build(scenes):
    for name in HANDLED: thing(scenes["Props/" + name], name, name)
