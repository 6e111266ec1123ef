"""How Tavren sets fireworks down and lights them."""
from scene import To


def build(scenes):
    house = scenes.house
    house.on("Tavren", "FireworkPreviewPlayer")
    lighter = house.model("Tavren/Model/Lighter", "props/lighter", active=False)
    flame = house.add(lighter + "/Flame")
    house.on(flame, "Line", film="particles/flame", roundness=0)
    house.on(flame, "Light", colour=dict(r=1, g=0.62, b=0.25), intensity=0.9, reach=1.2)
    house.on(lighter, "Sound", clip="sounds/festival/lighter", min=0.8, max=14.0)
    house.on(lighter, "HeldLighter", flame=To(flame, "Line"), shine=To(flame, "Light"), click=To(lighter, "Sound"))
    ember = house.add("Tavren/Model/Ember")
    house.on(ember, "Emitter", film="particles/spark", rate=dict(low=70, high=70), life=dict(low=0.08, high=0.24), speed=dict(low=0.15, high=0.7),
             gravity=dict(low=0.4, high=0.4), form="Sphere", radius=0.003, size=dict(low=0.006, high=0.014), colour=dict(r=1, g=0.62, b=0.2, a=1),
             look="Stretched", lengthBySize=1.5, lengthBySpeed=0.02, most=24)
    house.on("Tavren/Model", "TavrenIgnitionCinematic", lighter=To(lighter, "HeldLighter"), ember=To(ember, "Emitter"))
