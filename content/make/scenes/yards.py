"""The test ground for vehicles: nothing but solid things, drawn by tools/vehicle_yard."""
from surface import surface

THICK = 0.3    # metres, of the tunnel's walls and roof


def build(scenes):
    yard = scenes["VehicleYard"]
    for name, *box in scenes.plan["scenes"]["scenes/VehicleYard"]["boxes"] + [["Kerb", 14, 0, -30, 20, 0.12, -24]]:
        low, high, pitch = box[:3], box[3:6], box[6] if len(box) > 6 else 0
        if name == "Tunnel": tunnel(yard, name, low, high)
        elif name == "Uneven open muddy field": mud(scenes, yard, name, low)
        else: solid(yard, name, low, high, pitch)


def solid(yard, path, low, high, pitch=0):
    yard.on(yard.add(path, [(a + b) / 2 for a, b in zip(low, high)], pitch=pitch), "Collider", kind="Box", size=tuple(b - a for a, b in zip(low, high)))


def tunnel(yard, name, low, high):
    (x0, y0, z0), (x1, y1, z1) = low, high
    solid(yard, name + " west", low, (x0 + THICK, y1, z1))
    solid(yard, name + " east", (x1 - THICK, y0, z0), high)
    solid(yard, name + " roof", (x0, y1 - THICK, z0), high)


def mud(scenes, yard, name, low):
    """The field before the family's house once more."""
    x, z, *_ = scenes.plan["mud"]["local"]
    scenes.files["models/town/mud"] = surface("town/mud")
    yard.on(yard.add(name, (low[0] - x, 0, low[2] - z)), "Collider", kind="Mesh", mesh="models/town/mud")
