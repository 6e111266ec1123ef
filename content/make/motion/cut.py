"""Cuts all clips of the people into content/motions/people.glb."""
import os
import air
import deeds
import gait
import places
import seats
import standing
from body import NAMES, PARENT, REST
from skinned import File

OUT = os.path.join(places.ROOT, "content", "motions")


def clips():
    for module in (standing, gait, air, seats, deeds):
        for cut in module.CLIPS:
            yield cut()


def main():
    file, seconds = File(NAMES, PARENT, REST), 0
    for m in clips():
        file.clip(m)
        seconds += m.length
    size = file.save(os.path.join(OUT, "people.glb"))
    print(f"{len(file.clips)} clips, {seconds:.0f} s, {size / 1000:.0f} kB")
