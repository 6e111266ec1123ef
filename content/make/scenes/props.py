"""What people hold, as templates: scenes/Props. A thing whose pieces come and go has an object for each; a dish that
nobody has touched yet is drawn as one."""
import json

from scene import ROOT

INDEX = json.loads((ROOT/"content/models/props/index.json").read_text())
HANDLED = ["glass-of-water", "steel-glass", "coffee-mug", "spoon", "phone", "remote", "book", "keys", "dog-bowl", "watering-can",
           "cloth", "plate-dal-rice", "plate-roti-vegetables", "plate-paratha", "plate-rajma"]


def pieces(name):
    """In the order in which they go."""
    thing = INDEX[name]
    if "bites" in thing: return ["Thali", *thing["bites"]]
    return thing["children"] if name == "coffee-mug" else []


def thing(scene, path, name, at=None, yaw=0):
    file, parts, dish = "props/" + name, pieces(name), "bites" in INDEX[name]
    if parts: scene.add(path, at, yaw)
    else: scene.model(path, file, at, yaw)
    if dish: scene.model(path + "/Untouched", file)
    for part in parts: scene.model(f"{path}/{part}", file, active=not dish, part=part)


def build(scenes):
    for name in HANDLED: thing(scenes["Props/" + name], name, name)
