"""What furnishes each storey of the house, in scenes that come and go with the player, and what somebody left lying."""
import light
from scene import All

FILES = {"Basement": ["furnish-basement"], "Ground": ["furnish-ground"], "Upper": ["furnish-first", "furnish-top"]}

# By their name in content/models/props: where, and which way they are turned.
THINGS = [("football", (-2.55, 0.16, -7.6), 0), ("dog-bowl", (6.3, 0.5, 8.25), 0),
          ("market-basket", (3.5, 0.5, 7.56), 20), ("coffee-mug", (0.85, 4.93, 2.45), 40), ("headphones-desk", (9.95, 4.74, 0.62), 150),
          ("basketball", (-2.6, 0.17, -8.2), 0), ("steel-glass", (2.45, 1.26, 8.75), 0)]

# What the family takes from there when one asks for it. What was drawn for a palm lies on its back: pitch.
FETCHED = [("remote", (11.36, 0.9175, 5.99), 255, 90), ("book", (11.67, 0.9175, 5.93), 172, 90), ("keys", (4.68, 1.3475, 6.98), 205, 90),
           ("watering-can", (5.55, 0.31, -3.3), 200, 0)]


def build(scenes):
    storeys = {path: b for path, b in scenes.plan["town"]["cells"] if "/HouseContent/" in path}
    for path, b in storeys.items():
        cell, name = scenes[path.removeprefix("scenes/")], path.rpartition("/")[2]
        cell.add(name)
        cell.on(name, "WorldStreamCell")
        cell.on(name, "HouseShadowGeometry", casters=All("Model"))
        for file in FILES[name]: cell.model(f"{name}/{file}", "house/" + file, lightmap=light.map_of(file))
        lay(cell, name, lambda at: within(b, at))
    scenes.house.add("OUTDOOR - things")
    lay(scenes.house, "OUTDOOR - things", lambda at: not any(within(b, at) for b in storeys.values()))


def lay(scene, group, wanted):
    for name, at, yaw in THINGS:
        if wanted(at): scene.model(f"{group}/{name}", "props/" + name, at, yaw)
    for name, at, yaw, pitch in FETCHED:
        if wanted(at): scene.on(scene.model(f"{group}/{name}", "props/" + name, at, yaw, pitch), "HouseThing", thing="Props/" + name)


def within(b, at): return all(low <= v <= high for low, v, high in zip(b, at, b[3:]))
