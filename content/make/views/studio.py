"""Hands scenes to the program's tool "still"."""
import json, subprocess, tempfile
from pathlib import Path

import sets
from scene import ROOT, Scene, Source

CLIPS = ["Idle", "Sit", "phone", "call_out", "dance", "yes", "interact", "Jump", "Standing", "crouch", "Elder idle",
         "Idle style 1", "Idle style 2"]


class Studio:
    def __init__(self):
        motions = ROOT/"build/motions/stills.json"
        motions.parent.mkdir(parents=True, exist_ok=True)
        motions.write_text(json.dumps({"clips": "motions/people", "numbers": [],
                                       "layers": [{"name": "Base", "states": [{"name": c} for c in CLIPS]}]}))
        self.source = Source()
        self.source.fields |= Source.of((ROOT/"tools/still/main.cpp").read_text())

    def take(self, name, build, size, target, *film):
        """film: how many pictures, and how many of them a second."""
        scene = Scene(self.source)
        build(lambda hour: sets.Set(scene, hour))
        if scene.held: raise SystemExit(f"{name}: nobody knows {', '.join(sorted(scene.held))}")
        with tempfile.TemporaryDirectory() as folder:
            (Path(folder)/"scenes").mkdir()
            (Path(folder)/"scenes/View.json").write_text(scene.text())
            subprocess.run([ROOT/"build/release/tools/still", folder, "View", size, target, *map(str, film)], check=True, cwd=ROOT)
