"""Makes the dog: content/motions/pibo.glb with his clips, and pibo_far.glb."""
import os
import dog_clips
from cut import OUT
from dog_face import collar, face, joined
from dog_rig import NAMES, PARENT, REST
from dog_shape import body, skin
from skinned import File

FUR, WET = dict(name="fur", rough=0.9), dict(name="wet", rough=0.22)


def main():
    raw = skin()
    near, far = File(NAMES, PARENT, REST), File(NAMES, PARENT, REST)
    near.mesh("Pibo", [(FUR, *joined([body(raw, 7000), collar()])), (WET, *joined(face()))])
    far.mesh("Pibo", [(FUR, *joined([body(raw, 1010), collar(10), *face(False)]))])
    for cut in dog_clips.CLIPS:
        near.clip(cut())
    sizes = near.save(os.path.join(OUT, "pibo.glb")), far.save(os.path.join(OUT, "pibo_far.glb"))
    print(f"the dog: {len(near.clips)} clips, {sizes[0] / 1000:.0f} and {sizes[1] / 1000:.0f} kB")
