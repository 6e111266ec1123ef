"""Scenes that consist of a screen alone."""
from scene import Scene


def alone(source, path, component, **fields):
    scene = Scene(source)
    scene.add(path)
    scene.put(scene.having(path=path), component, fields)
    return scene


def build(source, house):
    bodies = sorted({f'models/people/{o["look"]}' for o in house.having(figure=True)})
    return {"Boot": alone(source, "Boot", "MobileBoot", gameplayScene="HouseRefinementV9", bodies=bodies),
            "KitGallery": alone(source, "Gallery", "KitGallery")}
