"""Measures every clip: feet that slide or sink, jerks, joints bent too far, clips that don't join. How they look on
people tells figure-view."""
import numpy as np
import dog_rig as dog
from body import NAMES, places, rest
from curves import RATE
from cut import clips

I = NAMES.index
BED = ("LyingRest", "LieDown", "LieStandUp", "Asleep on the back", "Asleep on the side")
AIR = ("Jump", "Fall", "Kick")  # the game lets their feet alone
SWUNG = ("Kick",)               # as hard as one can
FOLLOWS = [("Jump", "Fall"), ("SitDown", "Sit"), ("SitDown", "RelaxSeated"), ("Sit", "StandUp"), ("StandUp", "Idle"), ("Idle", "SitDown"),
           ("Idle", "LieDown"),
           ("LieDown", "LyingRest"), ("LyingRest", "LieStandUp"), ("LieStandUp", "Idle"), ("Evasion hop", "Idle"), ("Seated", "Stand up"),
           ("Stand up", "Standing"), ("Sit down", "Seated"),
           ("Rest", "Look around"), ("Look around", "Rest"), ("Hand fidget", "Rest"), ("Shoulder ease", "Rest"), ("Glance right", "Rest"),
           ("Breath reset", "Rest"), ("Other hand relax", "Rest"), ("Idle", "Rest"),
           ("Before the kick", "Kick"), ("Kick", "Before the kick"), ("Before the throw", "Throw")]


def bend(at, a, b, c):
    u, v = at[:, I(b)] - at[:, I(a)], at[:, I(c)] - at[:, I(b)]
    return np.degrees(np.arccos(np.clip((u * v).sum(-1) / np.linalg.norm(u, axis=-1) / np.linalg.norm(v, axis=-1), -1, 1)))


def ground(m, at, turns, soles):
    """The lowest a sole comes, and how fast it moves while it carries: heel, ball and toes one by one. [(bone, place, rest)]"""
    worst, low = 0.0, 1.0
    for i, p, rest_ in soles:
        way = at[:, i] + np.einsum("nij,j->ni", turns[:, i], p - rest_) + np.outer(m.t * m.speed + m.carried, (0, 0, 1))
        down = (way[:-1, 1] < 0.004) & (way[1:, 1] < 0.004)
        worst = max(worst, (np.linalg.norm(np.diff(way, axis=0)[:, [0, 2]], axis=1) * down).max())
        low = min(low, way[:, 1].min())
    return low * 100, worst * RATE * 100


SOLES = [(I(s + bone), np.array([rest(s + bone)[0], 0, z]), rest(s + bone)) for s in ("Left", "Right") for bone,
         z in (("Foot", -0.074), ("Toes", 0.108), ("Toes", 0.170))]
PAWS = [(dog.NAMES.index(s + bone), dog.rest(s + bone) * (1, 0, 1), dog.rest(s + bone)) for s in ("Left", "Right") for bone in ("Paw", "Toes")]


def dog_clips():
    """(name, seconds, lowest point, slide, what the legs missed)"""
    from dog_clips import CLIPS
    for cut in CLIPS:
        m = cut()
        at, turns = places(*m.baked(), dog.PARENT, dog.REST)
        yield m.name, m.length, *ground(m, at, turns, PAWS), max(m.notes[k].max() for k in ("LF", "RF", "LH", "RH")) * 1000


def main():
    bad, ends = 0, {}
    print(f"{'clip':18}{'s':>5} {'lowest':>7} {'slide':>6} {'jerk':>6} {'turn/s':>7} {'knee':>5} {'elbow':>5} {'short':>6}")
    print(f"{'':18}{'':>5} {'cm':>7} {'cm/s':>6} {'m/s2':>6} {'degrees':>7} {'most':>5} {'most':>5} {'mm':>6}")
    for m in clips():
        q, hips = m.baked()
        at, turns = places(q, hips)
        ends[m.name] = (at[0], at[-1])
        low, slid = ground(m, at, turns, SOLES)
        if m.name in AIR + BED:
            slid = 0
        round_ = np.concatenate([at[-3:-1], at, at[1:3]]) if m.loops else at
        push = np.linalg.norm(np.diff(round_, 2, axis=0), axis=-1).max() * RATE ** 2 if len(at) > 2 else 0
        spin = 2 * np.degrees(np.arccos(np.clip(np.abs((q[1:] * q[:-1]).sum(-1)), 0, 1))).max() * RATE
        knee = max(bend(at, s + "UpperLeg", s + "LowerLeg", s + "Foot").max() for s in ("Left", "Right"))
        elbow = max(bend(at, s + "UpperArm", s + "LowerArm", s + "Hand").max() for s in ("Left", "Right"))
        short = max([0] + [(m.notes[s + "_short"] * (m.c[s + "_hold"] > 0.95)).max() for s in "LR" if s + "_short" in m.notes]) * 1000
        over = max(np.where(m.c[s + "_free"] < 0.5, m.notes[s + "_leg"], 0).max() for s in "LR") * 1000
        faults = [w for w, wrong in (("sinks", low < -1.5 and m.name not in AIR), ("slides", slid > 15), ("jerks", push > 160 and m.name not in SWUNG), ("knee", knee > 150),
                                     ("elbow", elbow > 155), ("hand short", short > 20), ("leg short", over > 3)) if wrong]
        bad += len(faults)
        print(f"{m.name:18}{m.length:5.2f} {low:7.1f} {slid:6.1f} {push:6.0f} {spin:7.0f} {knee:5.0f} {elbow:5.0f} {max(short, over):6.0f} ", *faults)
    for a, b in FOLLOWS:
        gap = np.linalg.norm(ends[a][1] - ends[b][0], axis=-1)
        worst = gap.argmax()
        bad += gap[worst] > 0.16
        print(f"{a} -> {b}: {gap[worst] * 100:.0f} cm ({NAMES[worst]})" + ("  FAR" if gap[worst] > 0.16 else ""))
    for name, length, low, slid, short in dog_clips():
        wrong = low < -1 or slid > (60 if name in ("PetJump", "PetFlip") else 20) or short > 30      # one frame of a leap may slip
        bad += wrong
        print(f"Pibo {name:13}{length:5.2f} {low:7.1f} {slid:6.1f} {'':26}{short:6.0f}" + ("  FAULT" if wrong else ""))
    return bad
