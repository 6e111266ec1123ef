"""Scenes that consist of a screen alone."""


def build(scenes):
    boot, gallery = scenes["Boot"], scenes["KitGallery"]
    boot.add("Boot")
    boot.on("Boot", "MobileBoot", gameplayScene="HouseRefinementV9",
            bodies=lambda _: sorted({"models/people/" + o["look"] for o in scenes.house.having("look")}),
            motions=["motions/people", "motions/pibo"],
            grounds=["navigation/house", "navigation/pavements"], wallpaper="wallpaper", probes="models/house/light/probes",
            voices=lambda _: sorted({o["look"].partition("_")[0] for o in scenes.house.having("look")}))
    gallery.add("Gallery")
    gallery.on("Gallery", "KitGallery")
