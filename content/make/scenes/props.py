"""What people hold, as templates: content/scenes/Props. A thing whose pieces come and go has an object for each; a dish that
nobody has touched yet is drawn as one."""
import json

from scene import ROOT, Scene

INDEX = json.loads((ROOT/"content/models/props/index.json").read_text())
HANDLED = ["glass-of-water", "steel-glass", "coffee-mug", "spoon", "phone", "remote", "book", "keys", "dog-bowl", "watering-can",
           "cloth", "plate-dal-rice", "plate-roti-vegetables", "plate-paratha", "plate-rajma"]


def pieces(name):
    """In the order in which they go."""
    thing = INDEX[name]
    if "bites" in thing: return ["Thali", *thing["bites"]]
    return thing["children"] if name == "coffee-mug" else []


def thing(scene, path, name, at=(0, 0, 0), yaw=0):
    parts = pieces(name)
    dish = "bites" in INDEX[name]
    scene.add(path, at, yaw, looks=not parts, file="props/" + name)
    if dish: scene.add(path + "/Untouched", at, yaw, looks=True, file="props/" + name)
    for part in parts: scene.add(f"{path}/{part}", at, yaw, active=not dish, looks=True, file="props/" + name, part=part)


def build(source):
    scenes = {}
    for name in HANDLED:
        scene = scenes["Props/" + name] = Scene(source)
        thing(scene, name, name)
        scene.put(scene.having(looks=True), "Model", dict(model="models/{file}", part=lambda o: o.get("part")))
    return scenes
