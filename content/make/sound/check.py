#!/usr/bin/python3
"""Listens to all finished sounds: clipping, silence, seams of loops, mouths that don't fit (a minute or two)."""
import json
import os
import sys

import numpy as np

MAKE = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
sys.path.insert(0, MAKE)
from effects import catalogue  # noqa: E402
from sound import audio  # noqa: E402

ROOT = os.path.dirname(os.path.dirname(MAKE))


def seam(x):
    """The jump from the end of a loop to its start, against the usual steps beside it."""
    near = np.concatenate([x[-300:], x[:300]])
    steps = np.abs(np.diff(near, 2))
    return steps[297:301].max() / (np.percentile(np.abs(np.diff(x, 2)), 99.5) + 1e-9)


def faults(x, loop):
    if np.abs(x).max() >= 0.999:
        yield "clipped"
    if abs(x.mean()) > 0.01:
        yield f"off centre by {x.mean():.3f}"
    if loop and seam(x) > 2.5:
        yield f"seam {seam(x):.1f}"
    if not loop:
        loud = np.nonzero(np.abs(x) > 0.01 * np.abs(x).max())[0]
        if loud[0] > 0.2 * audio.RATE:
            yield f"starts late, {loud[0] / audio.RATE:.2f} s"
        if len(x) - loud[-1] > audio.RATE:
            yield f"silent end, {(len(x) - loud[-1]) / audio.RATE:.2f} s"
        if np.abs(x[-40:]).max() > 0.02:
            yield "cut off"


def bank_faults(path, out):
    """A speaker's bank must name clips that exist and move the mouth in order."""
    with open(path, encoding="utf-8") as f:
        lines = json.load(f).get("lines", ())             # strangers have profiles instead, and mouths that rest
    seen = set()
    for line in lines:
        track, cues = line["speech"], line["speech"]["cues"]
        times = [t for c in cues for t in (c["start"], c["end"])]
        if line["subtitle"] in seen:
            yield f"twice: {line['subtitle']}"
        seen.add(line["subtitle"])
        if not os.path.exists(os.path.join(out, line["clip"] + ".ogg")):
            yield f"no clip: {line['clip']}"
        if times != sorted(times) or times[-1] > track["duration"] or {c["shape"] for c in cues} - {0, *b"ABCDEFGH"}:
            yield f"mouth out of order: {line['clip']}"
        if len(track["envelope"]) != int(np.ceil(track["duration"] * track["envelopeRate"] - 1e-6)):
            yield f"loudness of {len(track['envelope'])} steps: {line['clip']}"


def main():
    loops = {name for name, effect in catalogue.catalogue().items() if effect.loop}
    count = bad = 0
    for root in (os.path.join(ROOT, "content", "sounds"), os.path.join(ROOT, "build", "voices")):
        for folder, _, files in sorted(os.walk(root)):
            for file in sorted(files):
                path = os.path.join(folder, file)
                name = os.path.relpath(path, root)
                found = []
                if file.endswith(".ogg"):
                    x = audio.load(path)
                    found = list(faults(x, name[:-4] in loops))
                    count += 1
                elif folder == root and root.endswith("voices"):
                    found = list(bank_faults(path, os.path.dirname(root)))
                bad += len(found)
                for fault in found:
                    print(name, fault)
    print(f"{count} sounds, {bad} faults")
    return bool(bad)


if __name__ == "__main__":
    sys.exit(main())
