"""How Tavren sets fireworks down and lights them."""


def build(scenes):
    scenes.house.on("Tavren", "FireworkPreviewPlayer")
    scenes.house.on("Tavren/Model", "TavrenIgnitionCinematic")
