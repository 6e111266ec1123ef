"""The ads that one watches for a reward."""
from scene import To


def build(scenes):
    scenes.house.add("Rewarded ads")
    scenes.house.on("Rewarded ads", "RewardedAds", player=To("Tavren", "PlayerControls"))
