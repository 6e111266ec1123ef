"""The test ground for vehicles: nothing but solid boxes, drawn by tools/vehicle_yard."""
from scene import Scene

LATER = "Uneven open muddy field", "Tunnel"    # no boxes


def build(source, world):
    scene = Scene(source)
    for name, *box in world["scenes"]["scenes/VehicleYard"]["boxes"] + [["Kerb", 14, 0, -30, 20, 0.12, -24]]:
        low, high, pitch = box[:3], box[3:6], box[6] if len(box) > 6 else 0
        if name in LATER: continue
        scene.add(name, [(a + b) / 2 for a, b in zip(low, high)], pitch=pitch, size=tuple(b - a for a, b in zip(low, high)))
    scene.put(scene.objects.values(), "Collider", dict(kind=0, size=lambda o: o["size"]))
    return {"VehicleYard": scene}
