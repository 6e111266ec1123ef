"""Cuts all clips of the people into content/motions/people.glb."""
import json
import os
import air
import deeds
import gait
import pastimes
import places
import seats
import standing
import thing
from body import NAMES, PARENT, REST
from skinned import File

OUT = os.path.join(places.ROOT, "content", "motions")


def clips():
    for module in (standing, gait, air, seats, deeds, pastimes):
        for cut in module.CLIPS:
            yield cut()


def main():
    file, seconds, things = File(NAMES, PARENT, REST), 0, {}
    for m in clips():
        file.clip(m)
        seconds += m.length
        if hasattr(m, "things"):
            things[m.name] = [thing.told(m, t) for t in m.things]
    with open(os.path.join(places.MAKE, "motion", "things.json"), "w") as f:
        f.write("{\n" + ",\n".join(f"{json.dumps(name)}: {json.dumps(of)}" for name, of in things.items()) + "\n}\n")
    size = file.save(os.path.join(OUT, "people.glb"))
    print(f"{len(file.clips)} clips, {seconds:.0f} s, {size / 1000:.0f} kB")
