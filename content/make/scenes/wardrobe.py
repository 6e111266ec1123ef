"""The player's clothes, and the wardrobe in which they hang."""
from fittings import PLAYER, nodes
from scene import To

PEOPLE = "models/people/tavren_"


def build(scenes):
    house, plan = scenes.house, scenes.plan["house"]["fittings"]
    alcove = plan["alcove"]["name"]
    for name, (at, yaw) in nodes("house/fitting-wardrobe").items():
        if name == alcove: house.add(alcove, at, yaw)
        else: house.model(f"{alcove}/{name}", "house/fitting-wardrobe", part=name)
    house.on(alcove, "HouseWardrobe", motor=PLAYER, leaves=[To(f"{alcove}/Wardrobe leaf {i}") for i in range(plan["wardrobe"]["leaves"])])
    house.on("Tavren/Model", "ModularCharacter", outfitId="himalayan-tee", wearGlasses=False,
             outfits=[dict(id="boxer", displayName="Teal shorts", category="Essentials", picture="tavren_boxer", model=PEOPLE + "boxer",
                           swatch=colour("2f7f8a")),
                      dict(id="himalayan-tee", displayName="Himalayan tee", category="Everyday", picture="tavren",
                           model=PEOPLE + "himalayan-tee", swatch=colour("f2a11e")),
                      dict(id="market-jacket", displayName="Market jacket", category="From the market", picture="tavren_market-jacket",
                           model=PEOPLE + "market-jacket", swatch=colour("2c4a7c"))],
             eyewear=[dict(id="default", picture="tavren_glasses", model=PEOPLE + "boxer", part="Glasses", swatch=colour("2b2622")),
                      dict(id="amber-aviator", displayName="Amber aviators", picture="tavren_amber-aviator",
                           model=PEOPLE + "amber-aviator", swatch=colour("c8741c"))])


def colour(hex):
    return {part: int(hex[i:i + 2], 16) / 255 for i, part in zip((0, 2, 4), "rgb")}
