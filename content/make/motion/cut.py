"""Cuts the people's clips: into content/motions/people.glb what all of them do, into sports.glb what the town's challenges need."""
import json
import os
import air
import deeds
import gait
import pastimes
import places
import seats
import sports
import standing
import thing
from body import NAMES, PARENT, REST
from skinned import File

OUT = os.path.join(places.ROOT, "content", "motions")


EVERYDAY = standing, gait, air, seats, deeds, pastimes


def clips(modules=(*EVERYDAY, sports)):
    for module in modules:
        for cut in module.CLIPS:
            yield cut()


def main():
    save("people", EVERYDAY)
    save("sports", [sports])


def save(name, modules):
    file, seconds, things = File(NAMES, PARENT, REST), 0, {}
    for m in clips(modules):
        file.clip(m)
        seconds += m.length
        if hasattr(m, "things"):
            things[m.name] = [thing.told(m, t) for t in m.things]
    if things:
        with open(os.path.join(places.MAKE, "motion", "things.json"), "w") as f:
            f.write("{\n" + ",\n".join(f"{json.dumps(name)}: {json.dumps(of)}" for name, of in things.items()) + "\n}\n")
    size = file.save(os.path.join(OUT, name + ".glb"))
    print(f"{name}: {len(file.clips)} clips, {seconds:.0f} s, {size / 1000:.0f} kB")
