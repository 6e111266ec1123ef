"""Scenes that consist of a screen alone."""
from scene import Scene


def alone(source, path, component, **fields):
    scene = Scene(source)
    scene.add(path)
    scene.put(scene.having(path=path), component, fields)
    return scene


def build(source):
    return {"Boot": alone(source, "Boot", "MobileBoot", gameplayScene="HouseRefinementV9"),
            "KitGallery": alone(source, "Gallery", "KitGallery")}
