"""What a place sounds like."""

# Clip, where, from how near it is full, from how far it is silent, volume.
SOUNDS = {"Garden": ("places/garden", (-1, 2, -4), 3, 24, 0.8), "Lane": ("places/street", (8, 2, -20), 5, 42, 0.7)}
FANS = {"grandparents": (2.9, 3.4, 2.5), "Tavren": (11.3, 6.9, 5.0), "lounge": (2.8, 6.9, 5.6), "Mirvan": (3.4, 6.9, 15.2)}


def build(scenes):
    house = scenes.house
    house.add("Sounds")
    fans = {"living": scenes.plan["house"]["fittings"]["fan"]["rotor"], **FANS}
    for name, (clip, at, near, far, volume) in (SOUNDS | {f"Fan {name}": ("house/fan", at, 0.8, 6, 0.6) for name, at in fans.items()}).items():
        house.on(house.add("Sounds/" + name, at), "Sound", clip="sounds/" + clip, loop=True, atOnce=True, volume=volume, min=near, max=far,
                 falloff="Linear")
