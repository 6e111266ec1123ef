"""Reads the world plan and answers where things are."""
import json
import places

with open(places.PLAN) as f:
    WORLD = json.load(f)
HOUSE, YARD, PLOT = WORLD["house"], WORLD["yard"], WORLD["front_plot"]
FLOORS = HOUSE["floors"]
OUTLINE = (-0.25, 0.0, 14.25, 24.5)
WELL = HOUSE["stairs"]["well"]
SHAFT = HOUSE["lift"]["shaft"]
SUNROOF = HOUSE["fittings"]["sunroof"]["opening"]


def inside(box, x, z, margin=0.0):
    return box[0] - margin <= x <= box[2] + margin and box[1] - margin <= z <= box[3] + margin


def room_at(floor, x, z, margin=0.0):
    for r in HOUSE["rooms"]:
        if r["floor"] == floor and any(inside(b, x, z, margin) for b in r["boxes"]):
            return r["id"]
    return None


def rooms(floor):
    return [r for r in HOUSE["rooms"] if r["floor"] == floor]


def walls(floor):
    return [w for w in HOUSE["walls"] if w["floor"] == floor]


def furniture(floor):
    return [f for f in HOUSE["furniture"] if f["floor"] == floor]


def passable(wall, opening):
    """Glass is a way out only onto the balcony."""
    return opening[3] < 0.3 and (opening[2] != "glass" or wall["floor"] == "first")


def side_point(wall, s, side, away=0.03):
    """The point just off one face of a wall, s metres along it."""
    off = wall["at"] + side * (wall["t"] / 2 + away)
    return (off, s) if wall["axis"] == "x" else (s, off)
