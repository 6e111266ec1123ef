"""What a place sounds like."""
from scene import All, To

DAY, NIGHT, TRADE = (5.5, 19), (18.5, 5.5), (8, 21)

# Clip, where, from how near it is full, from how far it is silent, volume, hours.
HOME = {"Garden": ("garden", (-1, 2, -4), 3, 24, 0.8, DAY), "Lane": ("street", (8, 2, -20), 5, 42, 0.7, DAY),
        "Night in the garden": ("night", (-1, 2, -4), 4, 40, 0.7, NIGHT)}
TOWN = {"Market": ("market", (306, 2, 112), 12, 75, 1, TRADE), "Market's west": ("market", (262, 2, 122), 6, 40, 0.45, TRADE),
        "Park": ("garden", (-30, 3, 75), 10, 60, 0.7, DAY), "Sports ground": ("garden", (-375, 3, 170), 15, 80, 0.6, DAY)}
EVERYWHERE = {"Town by day": ("street", 0.27, DAY), "Town by night": ("night", 0.27, NIGHT)}
AROUND = {"north": (0, 0, 2000), "south-west": (-1700, 0, -1000), "south-east": (1700, 0, -1000)}    # so one hears it on all sides
FANS = {"grandparents": (2.9, 3.4, 2.5), "Tavren": (11.3, 6.9, 5.0), "lounge": (2.8, 6.9, 5.6), "Mirvan": (3.4, 6.9, 15.2)}

# What moves: its sound, what of it is looked at, volume, and the sound with which it stops.
FITTINGS = {"House lift/Cabin": ("lift", "House lift/Cabin", 0.9, None), "House lift/Cabin/Door west": ("slide", "House lift/Cabin/Door west", 0.6, "door-close"),
            "Hall curtains": ("slide", "Hall curtains/Left", 0.5, None), "Television lift": ("slide", "Television lift/Television", 0.7, None),
            "Studio sunroof": ("slide", "Studio sunroof/Left", 0.8, None)}


def build(scenes):
    house = scenes.house
    house.add("Sounds")
    for name, (clip, at, near, far, volume, hours) in (HOME | TOWN).items():
        outdoors(house, name, at, clip, volume, hours, min=near, max=far, falloff="Linear")
    for name, (clip, volume, hours) in EVERYWHERE.items():
        for side, at in AROUND.items(): outdoors(house, f"{name}, {side}", at, clip, volume, hours, min=3000, max=5000)
    fans = {"living": scenes.plan["house"]["fittings"]["fan"]["rotor"], **FANS}
    for name, at in fans.items():
        house.on(house.add("Sounds/Fan " + name, at), "Sound", clip="sounds/house/fan", loop=True, atOnce=True, volume=0.5, min=0.8, max=9, falloff="Linear")
    for path, (clip, part, volume, stops) in FITTINGS.items():
        house.on(path, "Sound", clip="sounds/house/" + clip, loop=True, volume=volume, min=1.5, max=12)
        house.on(path, "FittingSound", part=To(part), stops=stops and "sounds/house/" + stops)
    house.on(All(figure=True), "Footsteps")


def outdoors(house, name, at, clip, volume, hours, **how):
    path = house.add("Sounds/" + name, at)
    house.on(path, "Sound", clip="sounds/places/" + clip, loop=True, atOnce=True, volume=volume, **how)
    house.on(path, "OutdoorSound", hours=dict(zip("xy", hours)))
