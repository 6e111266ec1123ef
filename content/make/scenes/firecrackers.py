"""What the player does with the firecrackers in his bag."""


def build(scenes): scenes.house.on("Festival", "FirecrackerControls")
