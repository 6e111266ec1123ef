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
                           model=PEOPLE + "market-jacket", swatch=colour("2c4a7c")),
                      dict(id="festival-kurta", displayName="Festival kurta", category="From the market", picture="tavren_festival-kurta",
                           model=PEOPLE + "festival-kurta", swatch=colour("17727a")),
                      dict(id="block-print-shirt", displayName="Block-print shirt", category="From the market", picture="tavren_block-print-shirt",
                           model=PEOPLE + "block-print-shirt", swatch=colour("f4ead2"))],
             eyewear=[dict(id="default", picture="tavren_glasses", model=PEOPLE + "boxer", part="Glasses", swatch=colour("2b2622")),
                      dict(id="amber-aviator", displayName="Amber aviators", picture="tavren_amber-aviator",
                           model=PEOPLE + "amber-aviator", swatch=colour("c8741c")),
                      dict(id="round-gold", displayName="Round golds", picture="tavren_round-gold", model=PEOPLE + "round-gold", swatch=colour("2f6b4f")),
                      dict(id="midnight-square", displayName="Midnight squares", picture="tavren_midnight-square", model=PEOPLE + "midnight-square",
                           swatch=colour("15161c"))])


def colour(hex):
    return {part: int(hex[i:i + 2], 16) / 255 for i, part in zip((0, 2, 4), "rgb")}
