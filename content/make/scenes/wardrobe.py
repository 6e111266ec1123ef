"""The player's clothes, and the wardrobe in which they hang."""
from fittings import PLAYER, nodes
from scene import To

PEOPLE = "models/people/tavren_"
BOUGHT = "From the market"
OUTFITS = {"boxer": dict(displayName="Teal shorts", category="Essentials", swatch="2f7f8a"),
           "himalayan-tee": dict(displayName="Himalayan tee", category="Everyday", swatch="f2a11e", picture="tavren"),
           "market-jacket": dict(displayName="Market jacket", category=BOUGHT, swatch="2c4a7c"),
           "festival-kurta": dict(displayName="Festival kurta", category=BOUGHT, swatch="17727a"),
           "block-print-shirt": dict(displayName="Block-print shirt", category=BOUGHT, swatch="f4ead2")}
EYEWEAR = {"default": dict(swatch="2b2622", picture="tavren_glasses", model="boxer", part="Glasses"),
           "amber-aviator": dict(displayName="Amber aviators", swatch="c8741c"),
           "round-gold": dict(displayName="Round golds", swatch="2f6b4f"),
           "midnight-square": dict(displayName="Midnight squares", swatch="15161c")}


def build(scenes):
    house, plan = scenes.house, scenes.plan["house"]["fittings"]
    alcove = plan["alcove"]["name"]
    for name, (at, yaw) in nodes("house/fitting-wardrobe").items():
        if name == alcove: house.add(alcove, at, yaw)
        else: house.model(f"{alcove}/{name}", "house/fitting-wardrobe", part=name)
    house.on(alcove, "HouseWardrobe", motor=PLAYER, leaves=[To(f"{alcove}/Wardrobe leaf {i}") for i in range(plan["wardrobe"]["leaves"])])
    house.on("Tavren/Model", "ModularCharacter", outfitId="himalayan-tee", wearGlasses=False, outfits=[worn(name, **facts) for name, facts in OUTFITS.items()],
             eyewear=[worn(name, **facts) for name, facts in EYEWEAR.items()])


def worn(name, swatch, picture=None, model=None, **facts):
    """people/portraits takes its picture."""
    return dict(id=name, picture=picture or "tavren_" + name, model=PEOPLE + (model or name), swatch=colour(swatch), **facts)


def colour(hex):
    return {part: int(hex[i:i + 2], 16) / 255 for i, part in zip((0, 2, 4), "rgb")}
