"""Poses of the one skeleton from few controls: trunk, head, arms and legs that swing or reach for a place."""
import os
import sys
import numpy as np
from controls import Controls
from curves import curve
from maths import AHEAD, RIGHT, UP, across, angles, apply, back, bent, between, carried, frame, matrices, quats, turn, unit

sys.path.append(os.path.join(os.path.dirname(os.path.dirname(os.path.abspath(__file__))), "people"))
import rig          # noqa: E402
JOINTS = rig.joints()
NAMES = [j[0] for j in JOINTS]
PARENT = [NAMES.index(j[1]) if j[1] else -1 for j in JOINTS]
REST = np.array([j[2] for j in JOINTS], float)
HIPS = REST[0][1]
SIDES = (("L", "Left", -1.0), ("R", "Right", 1.0))
BALL, HEEL = np.array([0, 0.028, 0.132]), np.array([0, 0, -0.050])   # what a tilted foot turns about, from the ankle down


def rest(name):
    return REST[NAMES.index(name)]


def hand_axes(side):
    """At rest: along the fingers, and out of the hand's back."""
    along = unit(rest(side + "Middle1") - rest(side + "Hand"))
    return along, unit(across(UP, along))


TRUNK = dict(side=0, lift=0, ahead=0, turn=0, lean=0, tilt=0,     # hips: metres from standing, then degrees
             twist=0, bend=0, sway=0, hunch=0,                    # spine, on top of the hips
             face=0, nod=0, cock=0, steady=0.85)                  # head, and how much it ignores the trunk
ARM = dict(swing=3, out=9, twist=12, elbow=14, roll=12, wrist=4, aside=0, shrug=0, draw=0,
           curl=1, thumb=1, point=0, spread=0, hold=0, lift=0)
LEG = dict(x=0.098, z=-0.024, up=0, yaw=7, heel=0, toe=0, edge=0, splay=0, toes=0,
           free=0, thigh=0, open=0, inward=0, knee=0, ankle=0)


class Motion(Controls):
    """One clip of a person. `L_` and `R_` name a side; a limb's control without them means both."""

    def __init__(self, name, seconds, loops=False, soft=1.2):
        super().__init__(name, seconds, loops, soft, {**TRUNK, **{f"{s}_{k}": v for s, _, _ in SIDES for k, v in {**ARM, **LEG}.items()}})
        self.space = {"L": "root", "R": "root"}

    def named(self, k):
        if k in self.c or k[:2] in ("L_", "R_"):
            return [k]
        if k not in {**ARM, **LEG}:
            raise KeyError(k)
        return ["L_" + k, "R_" + k]

    def reach(self, side, hand, fingers=(0, 0, 1), palm=(0, -1, 0), hold=1, space="root", late=0.0, **more):
        """Wrist to a place, fingers and palm towards a direction, as the right hand sees it; the left one mirrors.
        `space`: root, or what carries the hand along: hips, chest, thigh (which points down its own y)."""
        for s, _, out in SIDES:
            if side not in (s, "both"):
                continue
            mirror = np.array([out, 1, 1])
            self.space[s] = space
            self.c[s + "_hand"] = self.values(hand, late) * mirror
            self.c[s + "_aim"] = self.aimed(fingers, palm, mirror, late)
            self.set(late, **{s + "_hold": hold}, **{f"{s}_{k}": v for k, v in more.items()})
        return self

    def aimed(self, fingers, palm, mirror, late):
        """Turns of a hand, eased as turns: directions alone would race where they swing right round."""
        lists = [v for v in (fingers, palm) if isinstance(v, list)]
        if not lists or isinstance(fingers, np.ndarray) or isinstance(palm, np.ndarray):
            return frame(self.values(fingers, late) * mirror, -self.values(palm, late) * mirror)
        times = np.array(sorted({k[0] for v in lists for k in v}))
        of = lambda v: curve(v, times, self.length if self.loops else 0) if isinstance(v, list) else np.tile(np.array(v, float), (len(times), 1))
        return matrices(unit(self.values(list(zip(times, quats(frame(of(fingers) * mirror, -of(palm) * mirror)))), late)))

    def hand_at_start(self, side):
        """(place, fingers, palm), to leave from or to arrive at."""
        local, hips = self.pose()
        at, turns = places(np.stack([quats(local[:1, i]) for i in range(len(NAMES))], 1), hips[:1])
        name = dict(L="Left", R="Right")[side] + "Hand"
        mirror = np.array([-1 if side == "L" else 1, 1, 1])
        along, up = hand_axes(dict(L="Left", R="Right")[side])
        m = turns[0, NAMES.index(name)]
        return tuple(at[0, NAMES.index(name)] * mirror), tuple(m @ along * mirror), tuple(m @ -up * mirror)

    def hand(self, side, *keys, leave=0.0, home=None, **more):
        """A gesture: from where the arm hangs at the start through (time, place, fingers, palm) and back again."""
        hang, home = self.hand_at_start(side), self.length if home is None else home
        ways = [(0, *hang), (leave, *hang), *keys, (home, *hang)] if leave else [(0, *hang), *keys, (home, *hang)]
        hold = [(0, 0), (leave, 0), (leave + 0.12, 1), (home - 0.22, 1), (home, 0)]
        return self.reach(side, *([(w[0], w[k]) for w in ways] for k in (1, 2, 3)), hold=hold if leave else hold[1:], **more)

    def breathe(self, times, depth=1.0):
        b = self.wave(0.5, times, 0.45) - 0.5
        return self.add(bend=-1.0 * depth * b, hunch=-1.6 * depth * b, shrug=1.5 * depth * b, out=0.8 * depth * b, nod=0.5 * depth * b)

    # ---- from controls to turns -------------------------------------------------------------------------

    def pose(self):
        """Turns of all bones in their parents (frame, bone, 3, 3) and the hips' places."""
        c, n = self.c, len(self.t)
        world = np.tile(np.eye(3), (n, len(NAMES), 1, 1))
        place = np.tile(REST, (n, 1, 1))

        def put(name, m):
            world[:, NAMES.index(name)] = m

        def carry(name):
            """Where a joint is, once its parents are turned."""
            i = NAMES.index(name)
            p = PARENT[i]
            place[:, i] = place[:, p] + apply(world[:, p], REST[i] - REST[p])
            return place[:, i]

        hips = angles(c["turn"], c["lean"], c["tilt"])
        place[:, 0] = REST[0] + np.stack([c["side"], c["lift"], c["ahead"]], -1)
        put("Hips", hips)
        m = hips
        for name, share, hunch in (("Spine", 0.32, 0.1), ("Chest", 0.36, 0.4), ("UpperChest", 0.32, 0.5)):
            carry(name)
            m = m @ angles(c["twist"] * share, c["bend"] * share + c["hunch"] * hunch, c["sway"] * share)
            put(name, m)
        chest = m
        # The head looks where it is told; the trunk takes it along only as far as it is not steady.
        level = between(chest, angles(0 * c["turn"], 0, 0), c["steady"])
        look = level @ angles(c["face"], c["nod"], c["cock"])
        carry("Neck")
        neck = between(chest, look, np.full(n, 0.42))
        put("Neck", neck)
        carry("Head")
        put("Head", look)
        for s, side, out in SIDES:
            self.leg(s, side, out, hips, put, carry)
            bone = NAMES.index(dict(root="Hips", hips="Hips", chest="UpperChest", thigh=side + "UpperLeg")[self.space[s]])
            space = (np.eye(3), 0) if self.space[s] == "root" else (world[:, bone], place[:, bone])
            self.arm(s, side, out, chest, space, put, carry)
        local = np.empty_like(world)
        for i, p in enumerate(PARENT):
            if NAMES[i].endswith("Tip"):
                world[:, i] = world[:, p]
            local[:, i] = world[:, i] if p < 0 else back(world[:, p]) @ world[:, i]
        return local, place[:, 0]

    def arm(self, s, side, out, chest, space, put, carry):
        c = {k: self.c[f"{s}_{k}"] for k in ARM}
        goal = self.c.get(s + "_hand")
        sw, ab = np.radians(c["swing"]), np.radians(c["out"])
        d = np.stack([np.sin(ab) * out, -np.cos(ab) * np.cos(sw), np.cos(ab) * np.sin(sw)], -1)
        f = unit(across(np.stack([0 * sw, np.sin(sw), np.cos(sw)], -1), d))
        tw = np.radians(c["twist"])[:, None]
        f = np.cos(tw) * f + np.sin(tw) * out * np.cross(d, f)
        # Raised arms take the shoulder along.
        hold = c["hold"]
        if goal is not None:
            want = apply(space[0], goal) + space[1]
            to = unit(apply(back(chest), want - carry(side + "Clavicle")))
            aim = unit(d * (1 - hold[:, None]) + to * hold[:, None])
        else:
            aim = d
        rise = np.clip((aim[:, 1] + 0.35) / 1.35, 0, 1) ** 1.3
        ahead = np.clip(aim[:, 2], 0, 1)
        clavicle = chest @ turn(AHEAD, out * (c["shrug"] + 24 * rise)) @ turn(UP, -out * (c["draw"] + 9 * ahead * (1 - rise)))
        carry(side + "Clavicle")
        put(side + "Clavicle", clavicle)
        shoulder = carry(side + "UpperArm")
        a, b, w = (rest(side + k) for k in ("UpperArm", "LowerArm", "Hand"))
        u0, l0 = unit(b - a), unit(w - b)
        la, lb = np.linalg.norm(b - a), np.linalg.norm(w - b)
        d, f = apply(chest, d), apply(chest, f)
        e = np.radians(c["elbow"])[:, None]
        g = np.cos(e) * d + np.sin(e) * f
        if goal is not None:
            wrist = shoulder + d * la + g * lb
            target = wrist + (want - wrist) * hold[:, None]
            line = unit(target - shoulder)
            # Held ahead, an elbow hangs down and a little out; other lines take the shortest turn from there.
            easy = apply(chest, carried(np.array([0.5 * out, -1, 0]), unit(np.array([0.35 * out, -0.1, 1])), apply(back(chest), line)))
            easy = apply(turn(line, out * c["lift"]), unit(across(easy, line)))
            own = unit(across(d, line) + easy * 0.02)
            d, g, _, _, self.notes[s + "_short"] = bent(shoulder, target, la, lb, own * (1 - hold[:, None]) + easy * hold[:, None], 0.998)
            f = unit(across(g, d))
        hinge = np.cross(d, f)
        hinge0 = np.cross(u0, unit(across(AHEAD, u0)))
        put(side + "UpperArm", frame(d, hinge) @ back(frame(u0, hinge0)))
        lower = frame(g, hinge) @ back(frame(l0, hinge0))
        carry(side + "LowerArm")
        k0, up0 = hand_axes(side)
        bend0, side0 = np.cross(k0, -up0), np.cross(k0, AHEAD)
        hand = lower @ turn(l0, out * c["roll"]) @ turn(bend0, c["wrist"]) @ turn(side0, c["aside"])
        if goal is not None:
            hand = between(hand, space[0] @ self.c[s + "_aim"] @ back(frame(k0, up0)), hold)
        q = quats(back(lower) @ hand)
        wrung = np.degrees(2 * np.arctan2((q[:, :3] * l0).sum(-1), q[:, 3]))
        wrung = np.mod(wrung + 180, 360) - 180
        put(side + "LowerArm", lower @ turn(l0, wrung * 0.55))
        carry(side + "Hand")
        put(side + "Hand", hand)
        self.fingers(side, hand, c, put)

    def fingers(self, side, hand, c, put):
        """curl and thumb: 0 straight, 1 relaxed, 4 a fist."""
        k0, up0 = hand_axes(side)
        close, apart = np.cross(k0, -up0), np.cross(k0, AHEAD)
        for k, (finger, relaxed) in enumerate(dict(Index=(13, 18, 10), Middle=(17, 22, 12), Ring=(21, 26, 14), Little=(24, 28, 16)).items()):
            curl = c["curl"] * (1 - c["point"] * (finger == "Index"))
            fist = np.clip((curl - 1) / 3, 0, 1)
            m = hand @ turn(apart, (1.5 - k) * (2 + 5 * c["spread"]) * (1 - fist))
            for j, full in enumerate((82, 96, 60)):
                m = m @ turn(close, np.minimum(curl, 1) * relaxed[j] * (1 - fist) + full * fist)
                put(f"{side}{finger}{j + 1}", m)
        root, next_, little = (rest(side + k) for k in ("Thumb1", "Thumb2", "Little1"))
        over = np.cross(unit(next_ - root), unit(little - next_ - up0 * 0.06))       # towards the little finger's root
        fist = np.clip((c["thumb"] - 1) / 3, 0, 1)
        m = hand
        for j, (relaxed, full) in enumerate(((6, 22), (10, 40), (12, 52))):
            m = m @ turn(over, np.minimum(c["thumb"], 1) * relaxed * (1 - fist) + full * fist)
            put(f"{side}Thumb{j + 1}", m)

    def leg(self, s, side, out, hips, put, carry):
        c = {k: self.c[f"{s}_{k}"] for k in LEG}
        a, b, w = (rest(side + k) for k in ("UpperLeg", "LowerLeg", "Foot"))
        u0, l0 = unit(b - a), unit(w - b)
        la, lb = np.linalg.norm(b - a), np.linalg.norm(w - b)
        hip = carry(side + "UpperLeg")
        yaw = turn(UP, out * c["yaw"])
        pitch = turn(RIGHT, c["heel"] - c["toe"]) @ turn(AHEAD, out * c["edge"])
        pivot = np.where((c["heel"] >= c["toe"])[:, None], BALL, HEEL)
        ankle = np.stack([out * c["x"], c["up"], c["z"]], -1) + apply(yaw, pivot + apply(pitch, np.array([0, w[1], 0]) - pivot))
        foot = yaw @ pitch
        # A free leg swings from the hip.
        sw, ab, tw = (np.radians(c[k]) for k in ("thigh", "open", "inward"))
        d = np.stack([np.sin(ab) * out, -np.cos(ab) * np.cos(sw), np.cos(ab) * np.sin(sw)], -1)
        f = unit(across(np.stack([0 * sw, np.sin(sw), np.cos(sw)], -1), d))
        f = np.cos(tw)[:, None] * f + np.sin(tw)[:, None] * out * np.cross(d, f)
        d, f = apply(hips, d), apply(hips, f)
        k = np.radians(c["knee"])[:, None]
        g = np.cos(k) * d - np.sin(k) * f
        free = c["free"][:, None]
        target = ankle + (hip + d * la + g * lb - ankle) * free
        line = unit(target - hip)
        ahead = carried(apply(hips @ turn(UP, out * (c["yaw"] * 0.6 + c["splay"])), AHEAD), apply(hips, -UP), line)
        pole = unit(across(ahead, line)) * (1 - free) + unit(across(d, line) + f * 0.02) * free
        d, g, _, hinge, self.notes[s + "_leg"] = bent(hip, target, la, lb, pole)
        hinge0 = np.cross(u0, unit(across(AHEAD, u0)))
        put(side + "UpperLeg", frame(d, hinge) @ back(frame(u0, hinge0)))
        carry(side + "LowerLeg")
        lower = frame(g, hinge) @ back(frame(l0, hinge0))
        put(side + "LowerLeg", lower)
        carry(side + "Foot")
        foot = between(foot, lower @ turn(RIGHT, c["ankle"]), c["free"])
        put(side + "Foot", foot)
        # Toes stay on the ground while the heel rises; then the foot turns about their tip, which clears the ground.
        tipped = np.degrees(np.arcsin(np.clip(0.65 * c["up"] / 0.072, 0, 1)))
        put(side + "Toes", foot @ turn(RIGHT, c["toes"] - np.clip(c["heel"] - tipped, 0, 62) * (1 - c["free"])))

def places(q, hips, parents=PARENT, rest=REST):
    """Joints in the figure's space (frame, bone, 3) and their turns, from what a clip holds."""
    m = np.stack([matrices(q[:, i]) for i in range(len(parents))], 1)
    at = np.tile(rest, (len(q), 1, 1))
    at[:, 0] = hips
    for i, p in enumerate(parents):
        if p >= 0:
            at[:, i] = at[:, p] + apply(m[:, p], rest[i] - rest[p])
            m[:, i] = m[:, p] @ m[:, i]
    return at, m
