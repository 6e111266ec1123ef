"""Makes all voice clips and the voice bank of each speaker."""
import json
import os
from concurrent.futures import ProcessPoolExecutor
from dataclasses import asdict

import numpy as np

from sound import audio, cache
from . import finish, lines, lips, melody, people, recorded, speech, text, units

HERE = os.path.dirname(os.path.abspath(__file__))
QUALITY = 1.0                 # Vorbis quality: about 45 kbit a second, speech stays clear

# What strangers say every day, and what only in one season; the game counts the seasons so.
SEASONS = {"everyday": 0, "winter": 2, "spring": 3, "summer": 4, "monsoon": 5, "autumn": 6}

_tools = {}                   # reader and units, made once in each worker


def _ready(work):
    if not _tools:
        _tools["reader"] = text.Reader()
        _tools["units"] = units.Units(work)
    return _tools["reader"], _tools["units"]


def say(spoken, speaker, work):
    """One line: finished sound, its sounds in time, and what espeak-ng did not know."""
    reader, store = _ready(work)
    clauses = reader.read(spoken)
    if not clauses:
        raise ValueError(f"nothing to say in {spoken!r}")
    random = np.random.default_rng(int(cache.digest(speaker.id, spoken), 16))
    sounds, tune, pauses, end = melody.plan(clauses, speaker, random)
    voice = speech.speak(sounds, tune, end, store, speaker, random)
    return finish.finish(voice, speaker, pauses, random), sounds, reader.unknown


def _make(job):
    line, recording, target, work = job
    x, sounds, unknown = say(line.spoken, people.speaker(line.speaker), work)
    if recording:
        x, sounds = recorded.take(recording, sounds, x)
    audio.save(target, x, QUALITY)
    track = _track(work, line)
    os.makedirs(os.path.dirname(track), exist_ok=True)
    with open(track, "w", encoding="utf-8") as f:
        json.dump(lips.track(sounds, x), f, separators=(",", ":"))
    return sorted(unknown)


def _track(work, line):
    """Where a line's mouth waits until its speaker's bank is written."""
    return os.path.join(work, "tracks", line.speaker, line.clip + ".json")


def _bank(speaker, spoken_lines, folder, work):
    """The speaker's bank, as the game reads it."""
    entries = []
    for line in spoken_lines:
        with open(_track(work, line), encoding="utf-8") as f:
            track = json.load(f)
        entries.append({"id": line.id, "subtitle": line.subtitle, "clip": f"voices/{speaker}/{line.clip}", "volume": 1,
                        "speech": track, "releaseAfterPlayback": True, "celebrationAside": False})
    bank = {"actorId": speaker, "sourceNotes": "Made by content/make/voices", "lines": entries}
    with open(os.path.join(folder, speaker + ".json"), "w", encoding="utf-8") as f:
        json.dump(bank, f, ensure_ascii=False, separators=(",", ":"))


def _profile(speaker, events, clips):
    """A stranger's voice: lists of clips, with captions where a line is remembered."""
    clips_of = lambda event: [clips[subtitle] for subtitle in events.get(event, ())]
    profile = {"id": speaker, "feminine": "woman" in speaker}
    profile.update({event: clips_of(event) for event in ("traffic", "blocked", "driverBlocked", "nearMiss", "collision")})
    for event in ("festival", "vlog"):
        profile.update({event: clips_of(event), event + "Text": list(events.get(event, ()))})
    ordinary = [(subtitle, number) for season, number in SEASONS.items() for subtitle in events.get(season, ())]
    profile.update({"everyday": [clips[subtitle] for subtitle, _ in ordinary], "everydayText": [subtitle for subtitle, _ in ordinary],
                    "everydaySeasons": [number for _, number in ordinary]})
    for event in ("exhaustPop", "flyingRoadster", "varnok"):
        profile[event] = {"clip": next(iter(clips_of(event)), ""), "caption": next(iter(events.get(event, ())), "")}
    return profile


def _street(strangers, everyone, folder):
    """One bank for all strangers; their mouths don't move."""
    clips = {speaker: {line.subtitle: f"voices/{speaker}/{line.clip}" for line in everyone[speaker]} for speaker in strangers}
    bank = {"profiles": [_profile(speaker, events, clips[speaker]) for speaker, events in strangers.items()]}
    with open(os.path.join(folder, "street.json"), "w", encoding="utf-8") as f:
        json.dump(bank, f, ensure_ascii=False, separators=(",", ":"))


def build(source, recordings, out, work, jobs):
    """Makes what is new or changed. Returns (lines, lines made, unknown sounds)."""
    made = cache.Made(out, work)
    code = cache.code_of(*[os.path.join(HERE, n) for n in sorted(os.listdir(HERE)) if n.endswith((".py", ".txt"))
                           and n not in ("people.py", "lines.py", "bank.py", "check.py", "check_lines.py", "test_sound.py")], os.path.join(HERE, "..", "sound", "audio.py"))
    everyone, waiting, wanted = lines.collect(source), [], set()
    for speaker, spoken_lines in everyone.items():
        who = asdict(people.speaker(speaker))
        for line in spoken_lines:
            name = f"{speaker}/{line.clip}.ogg"
            recording = recorded.find(recordings, "voices", speaker, line.clip)
            key = cache.digest(code, QUALITY, who, line.spoken, open(recording, "rb").read() if recording else "")
            wanted.add(name)
            if not made.fresh(name, key) or not os.path.exists(_track(work, line)):
                waiting.append((name, key, (line, recording, os.path.join(out, name), work)))
    unknown = set()
    if waiting:
        _ready(work)                                      # prepares the units before the workers share them
        with ProcessPoolExecutor(jobs) as pool:
            for (name, key, _), missing in zip(waiting, pool.map(_make, [w[2] for w in waiting], chunksize=8)):
                made.note(name, key)
                unknown.update(missing)
    made.keep_only("", wanted)
    strangers = lines.of_strangers(source)
    for speaker, spoken_lines in everyone.items():
        if speaker not in strangers:
            _bank(speaker, spoken_lines, out, work)
    _street(strangers, everyone, out)
    made.write()
    return sum(map(len, everyone.values())), len(waiting), sorted(unknown)
