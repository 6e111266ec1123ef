"""The screen of settings."""
from scene import To


def build(scenes):
    scenes.house.add("Settings")
    scenes.house.on("Settings", "MobileGameSettings", player=To("Tavren", "PlayerControls"), previewMobile=True)
