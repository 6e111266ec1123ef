"""Collects what everybody says.

`voices/<speaker>.json` maps the subtitle, which is how the game finds a line, to the Devanagari text that is
spoken; `voices/player-*.json` are the player's answers. `always.json` has lines that stand in the game's code,
`festive.json` those of the festival (a welcome, and by what burns), `street.json` those of strangers, by what happens to them.
"""
import hashlib
import json
import os
import re
from dataclasses import dataclass
from glob import glob

PLAYER = "tavren"


@dataclass
class Line:
    speaker: str
    subtitle: str
    spoken: str
    id: str = ""
    clip: str = ""


def _read(path):
    with open(path, encoding="utf-8") as f:
        return json.load(f)


def _name(subtitle, taken):
    """A readable file name that stays the same as long as the line does."""
    words = re.findall(r"[a-z0-9]+", subtitle.lower())
    name = "-".join(words[:6]) or "line"
    if name in taken or len(words) > 6 or not words:
        name += "-" + hashlib.sha1(subtitle.encode()).hexdigest()[:4]
    return name


def _festival(folder, speaker):
    said = dict(_read(os.path.join(folder, "festive.json")).get(speaker, {}))
    ids = {said.pop("welcome"): f"festive-2026-{speaker}-08"} if said else {}
    return ids | {text: "radodo-watch-" + kind for kind, texts in said.items() for text in texts}


def of_strangers(folder):
    return _read(os.path.join(folder, "street.json"))


def collect(folder):
    """All lines by speaker. Where a subtitle comes twice, the first one stays."""
    texts = {}
    for path in sorted(glob(os.path.join(folder, "voices", "*.json"))):
        name = os.path.basename(path)[:-5]
        speaker = PLAYER if name.startswith("player") else name
        for subtitle, spoken in _read(path).items():
            texts.setdefault(speaker, {}).setdefault(subtitle, spoken)
    for speaker, always in _read(os.path.join(folder, "always.json")).items():
        for subtitle, spoken in always.items():
            texts.setdefault(speaker, {}).setdefault(subtitle, spoken)
    for speaker, events in of_strangers(folder).items():
        for said in events.values():
            for subtitle, spoken in said.items():
                texts.setdefault(speaker, {}).setdefault(subtitle, spoken)
    result = {}
    for speaker, lines in texts.items():
        festival, taken = _festival(folder, speaker), set()
        result[speaker] = []
        for subtitle, spoken in lines.items():
            clip = _name(subtitle, taken)
            taken.add(clip)
            result[speaker].append(Line(speaker, subtitle, spoken, festival.get(subtitle, clip), clip))
    return result
