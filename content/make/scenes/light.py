"""Sun, moon and lamps, and the light that was worked out beforehand."""
from scene import ROOT, To

FOLDER = ROOT/"content/models/house/light"
MAPS = sorted(f.stem for f in FOLDER.glob("*.png") if not f.stem.endswith("-from"))


def map_of(file):
    """Of a model in content/models/house; None when nobody worked out its light."""
    return MAPS.index(file) if file in MAPS else None


def build(scenes):
    house = scenes.house
    house.add("Day and night")
    house.on("Day and night", "Daylight", hours="settings/hours", switches="settings/switches", hour=16.5)
    house.on("Day and night", "DayNightCycle", family=To("Household", "FamilyLife"), daylight=To("{path}", "Daylight"))
    if not MAPS: return
    files = ["models/house/light/" + name for name in MAPS]
    house.on("Day and night", "MobileBakedLighting", colors=files, directions=[f + "-from" for f in files],
             bindings=lambda _: [dict(renderer=To(o["path"], "Model"), map=map_of(o["file"].removeprefix("house/")))
                                 for o in house.having("file") if o["file"].removeprefix("house/") in MAPS])
