"""What tyres leave behind: a template that the first drive sets into the world."""
from scene import To

FADE = [(0, 0.08), (0.045, 1), (0.55, 0.55), (1, 0)]    # of a puff over its life
GROWTH = [(0, 0.7), (1, 2.5)]


def ramp(keys): return dict(keys=[dict(time=t, value=v) for t, v in keys])


def build(scenes):
    scene = scenes["VehicleTyreEffects139"]
    root = scene.add("Vehicle tyre effects")
    puffs = scene.add(root + "/World tyre dust and smoke")
    scene.on(puffs, "Emitter", film="particles/smoke", fade=ramp(FADE), growth=ramp(GROWTH), greatest=0.3, noise=0.5)
    scene.on(root, "VehicleTyreEffects", skidMaterial="particles/tyre", particles=To(puffs, "Emitter"))
