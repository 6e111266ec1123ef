"""The test ground for vehicles: nothing but solid boxes, drawn by tools/vehicle_yard."""
LATER = "Uneven open muddy field", "Tunnel"    # no boxes


def build(scenes):
    yard = scenes["VehicleYard"]
    for name, *box in scenes.plan["scenes"]["scenes/VehicleYard"]["boxes"] + [["Kerb", 14, 0, -30, 20, 0.12, -24]]:
        low, high, pitch = box[:3], box[3:6], box[6] if len(box) > 6 else 0
        if name in LATER: continue
        path = yard.add(name, [(a + b) / 2 for a, b in zip(low, high)], pitch=pitch)
        yard.on(path, "Collider", kind="Box", size=tuple(b - a for a, b in zip(low, high)))
