"""What the shops sell, as their lists show it."""
from offers import PRICES
from scene import read
from sets import around
from wardrobe import EYEWEAR

FORECOURT, TURNED = (212.0, 0.05, 142.6), 205


def vehicle(name, away=7.4, upright=25):
    """Fresh from the wash, before the showroom."""
    def build(new):
        s = new(9.2)
        s.town("Market", "North")
        s.model("Vehicle", "vehicles/" + name, FORECOURT, TURNED)
        s.camera(around(FORECOURT, TURNED, 0.55 * away, 1.5, 0.83 * away), around(FORECOURT, TURNED, 0, 0.72, 0), upright)
    return build


def worn(look, glasses=None, middle=1.3, away=3.3, upright=19):
    """By Tavren, in the park."""
    def build(new):
        s = new(9.6)
        s.town("Neighbourhood", "Centre")
        at, yaw = (-30.0, 0.06, 64.9), 184
        wearer = s.person(look, at, yaw, "Idle", 0.3, 80, sees="Camera")
        if glasses: s.put(wearer, "Skin", model="models/people/" + glasses)
        s.camera(around(at, yaw, -0.5, middle + 0.15, away), around(at, yaw, 0, middle, 0), upright)
    return build


def glasses(model): return worn("tavren_himalayan-tee", model, 1.6, 1.5, 13)


def plot(new):
    """Room for a house, and nobody's yet."""
    s = new(8.6)
    s.town("West")
    s.camera((-307.5, 2.6, 196.0), (-299.6, 2.2, 214), 40)


TALL = {"tavren-fortavan": 29, "tavren-k580": 29}    # degrees; the others need 25


def seen(kind, offer):
    """As its shop shows whatever it sells."""
    if kind == "Cars": return vehicle(offer, upright=TALL.get(offer, 25))
    if kind == "Bikes": return vehicle(offer, 4.4)
    if kind == "Plot": return plot
    return glasses("tavren_" + offer) if offer in EYEWEAR else worn("tavren_" + offer)


KINDS = {point["title"]: point["kind"] for point in read("world/world.json")["town"]["points"]}
SETS = {f"shops/{offer}": seen(KINDS[shop], offer) for shop, offers in PRICES.items() for offer in offers}
SIZES = {"shops": "320x240"}
