"""Sitting, lying and the ways there and back. The figure's place is where it stands before and after."""
import numpy as np
from body import Motion
from standing import stand, standing

CHAIR = dict(lift=-0.404, ahead=-0.375)        # hips 0.55 m high, 0.10 m above a chair of 0.45 m
KNEES = dict(x=0.125, z=-0.005, yaw=8, splay=2)


def seated(m, lean=-4, bend=6, hunch=4, rise=0.0, hands=True):
    """Upright on a chair, hands on the thighs."""
    m.set(**CHAIR, **KNEES, lean=lean, bend=bend, hunch=hunch, nod=3)
    m.c["lift"] += rise
    if hands:
        on_thighs(m)
    return m


def on_thighs(m, hold=1):
    return m.reach("both", (0.018, -0.232, 0.106), (-0.2, -1, 0.0), (-0.06, 0.05, -1), hold, "thigh", lift=12, curl=1.1)


def quiet(m, times=2):
    """What keeps a sitting body alive."""
    m.add(sway=m.wave(0.8, 1, 0.2), twist=m.wave(1.0, 1, 0.55), side=m.wave(0.003, 1, 0.2))
    return m.breathe(times)


def sit():
    m = seated(Motion("Sit", 7, loops=True))
    m.set(face=[(0, 0), (1.6, 8), (3.0, 6), (4.6, -6), (5.8, -3)], nod=[(0, 3), (1.4, 5), (3.2, 1), (5, 4)], cock=m.wave(1.5, 1, 0.3))
    return quiet(m)


def sit_idle():
    """At the table: a little ahead, hands in the lap."""
    m = seated(Motion("sit_idle", 6, loops=True), lean=0, bend=8, hands=False)
    m.reach("R", (0.055, 0.075, 0.215), (-0.75, -0.1, 0.6), (-0.1, -1, 0), 1, "hips", lift=14, curl=1.3)
    m.reach("L", (0.070, 0.055, 0.200), (-0.75, -0.05, 0.6), (0, 1, 0.1), 1, "hips", lift=14, curl=1.5)
    m.set(face=[(0, 0), (1.7, -7), (3.6, 5)], nod=[(0, 5), (1.8, 3), (3.4, 8), (4.8, 4)])
    return quiet(m)


def relaxed():
    """Back in the sofa, one foot further out."""
    m = seated(Motion("RelaxSeated", 8, loops=True), lean=-14, bend=8, hunch=7, hands=False)
    m.set(L_x=0.15, L_z=0.10, L_yaw=14, L_toe=0, L_splay=8, R_x=0.12, R_z=0.0, R_yaw=9, R_splay=5, steady=0.9)
    m.reach("R", (0.022, -0.205, 0.104), (-0.25, -1, 0.0), (-0.08, 0.05, -1), 1, "thigh", lift=18, curl=1.2)
    m.reach("L", (0.004, -0.185, 0.108), (-0.55, -0.8, 0.0), (-0.05, 0.05, -1), 1, "thigh", lift=18, curl=1.3)
    m.set(face=[(0, 0), (2, 7), (4, 5), (6, -5)], nod=[(0, 4), (2.6, 7), (5, 3)], cock=m.wave(2, 1, 0.15, 2))
    return quiet(m)


def gaming():
    """At the desk, forearms over the edge, fingers at work."""
    m = seated(Motion("Gaming", 4, loops=True), lean=4, bend=12, hunch=10, hands=False)
    tap = m.wave(0.006, 8, 0.1) * (0.6 + m.wave(0.4, 2, 0.3))
    for side, hand, shift in (("R", (0.165, 0.80, 0.055), 0.0), ("L", (0.125, 0.80, 0.055), 0.25)):
        drift = m.wave(0.012, 1, shift) + m.wave(0.006, 3, shift)
        at = np.tile(hand, (len(m.t), 1)) + np.stack([drift, np.abs(np.roll(tap, int(shift * 20))) * 0.6, -drift * 0.7], -1)
        at[-1] = at[0]
        m.reach(side, at, (-0.12, -0.10, 1), (-0.12, -1, 0), lift=8, curl=1.5 + m.wave(0.25, 8, shift), thumb=1.4)
    m.set(nod=m.wave(1.2, 2, 0.2, 6), face=[(0, 0), (0.9, 4), (2.1, -5), (3.2, 1)], cock=m.wave(1.5, 1, 0.4))
    m.add(sway=m.wave(1.3, 1, 0.3), twist=m.wave(1.0, 1, 0.6))
    return m.breathe(1, 0.8)


def laptop_sit():
    """A still pose that others steer by: hips 0.65 m above the root, straight under the spine."""
    m = Motion("LaptopSit", 1)
    m.set(lift=0.65 - 0.954, ahead=0, lean=-3, bend=7, hunch=5, nod=4, x=0.115, z=0.45, yaw=6, splay=2)
    return m.reach("both", (0.135, 0.86, 0.33), (-0.15, -0.1, 1), (-0.1, -1, 0), lift=8, curl=1.3)


def sitting_down(name, seconds=1.0, hands=None):
    """A look behind, hips go back and the trunk ahead as balance, then it unfolds on the seat."""
    m = stand(Motion(name, seconds, soft=1.4))
    end, s = seated(Motion("", seconds)), seconds
    go = lambda k, *keys: [(0, m.c[k][0])] + [(t * s, v) for t, v in keys] + [(s, end.c[k][0])]
    m.set(lift=go("lift", (0.16, -0.02), (0.72, -0.395), (0.8, -0.408)), ahead=go("ahead", (0.12, -0.005), (0.66, -0.36), (0.8, -0.378)),
          side=go("side", (0.4, 0.004)), tilt=go("tilt", (0.4, 0)), turn=go("turn", (0.3, 5), (0.7, 1)), sway=go("sway", (0.4, 0)),
          twist=go("twist", (0.22, 5), (0.6, 0)),
          lean=go("lean", (0.45, 27), (0.68, 22), (0.92, -4)), bend=go("bend", (0.42, 15), (0.7, 13), (0.94, 5)), hunch=go("hunch", (0.5, 9)),
          nod=go("nod", (0.25, 17), (0.6, 13), (0.85, 6)), face=go("face", (0.2, 17), (0.5, 7), (0.8, 0)))
    m.step("L", 0.06 * s, 0.34 * s, **KNEES)
    m.step("R", 0.20 * s, 0.46 * s, 0.02, **KNEES)
    return carry_hands(m, hands, (0.2 * s, 0.85 * s)) if hands else on_thighs(m, [(0, 0), (0.08 * s, 0), (0.56 * s, 1), (s, 1)])


def standing_up(name, seconds=1.0, hands=None):
    """The trunk swings ahead first, then the legs push, and it straightens last."""
    m = stand(Motion(name, seconds, soft=1.4))
    start, s = seated(Motion("", seconds)), seconds
    go = lambda k, *keys: [(0, start.c[k][0])] + [(t * s, v) for t, v in keys] + [(s, m.c[k][0])]
    last = {f: {k: m.c[f + "_" + k][0] for k in KNEES} for f in "LR"}
    m.set(lift=go("lift", (0.20, -0.404), (0.30, -0.392), (0.60, -0.130), (0.75, -0.042), (0.9, -0.010)),
          ahead=go("ahead", (0.08, -0.375), (0.34, -0.315), (0.60, -0.155), (0.75, -0.070), (0.93, -0.004)),
          side=go("side", (0.5, 0.004)), tilt=go("tilt", (0.6, 0)), turn=go("turn", (0.6, 0)), sway=go("sway", (0.6, 0)), twist=go("twist", (0.6, 0)),
          lean=go("lean", (0.32, 33), (0.48, 33), (0.92, 3)), bend=go("bend", (0.3, 17), (0.5, 16), (0.92, 0)),
          hunch=go("hunch", (0.35, 8), (0.9, 1)),
          nod=go("nod", (0.3, 9), (0.6, 6), (0.9, 0)), face=0, **KNEES)
    m.step("L", 0.66 * s, 0.86 * s, 0.02, **last["L"])
    m.step("R", 0.78 * s, 0.97 * s, 0.014, **last["R"])
    return carry_hands(m, hands, (0.15 * s, 0.9 * s)) if hands else on_thighs(m, [(0, 1), (0.40 * s, 1), (0.80 * s, 0), (s, 0)])


def carry_hands(m, others, times):
    """Hands go from where one clip begins to where another one does."""
    for f in "LR":
        a, b = (other.hand_at_start(f) for other in others)
        m.reach(f, *([(0, a[k]), (times[0], a[k]), (times[1], b[k]), (m.length, b[k])] for k in range(3)), lift=8, curl=1.4)
    return m


def lying(m):
    """On the back, head on a pillow, hips 0.10 m above the bed."""
    m.set(side=0, ahead=0, lift=0.60 - 0.954, lean=-87, turn=0, tilt=0, twist=0, sway=0, bend=9, hunch=9, steady=0, nod=7, face=9, cock=3,
          free=1, L_thigh=9, L_knee=14, L_open=7, L_inward=-16, L_ankle=24, R_thigh=3, R_knee=5, R_open=6, R_inward=-20, R_ankle=28)
    m.reach("R", (0.07, 0.175, 0.145), (-0.9, -0.15, 0.1), (0, 0, -1), 1, "hips", lift=16, curl=1.2)
    m.reach("L", (0.30, 0.02, -0.035), (0.06, -1, 0.02), (-0.2, 0, -1), 1, "hips", lift=8, curl=1.4)
    return m


def lying_rest():
    m = lying(Motion("LyingRest", 8, loops=True))
    m.add(face=[(0, 0), (3, 5), (6, 1)], cock=m.wave(0.8, 1, 0.3))
    b = m.wave(0.5, 2, 0.45, 0.5)
    m.add(hunch=-2.0 * b, bend=-1.0 * b, nod=1.2 * b, shrug=1.5 * b)
    m.c["R_hand"] = m.c["R_hand"] + np.stack([0 * b, 0 * b, 0.007 * b], -1)
    return m


def bed(name, seconds, back=False):
    """Down on the edge, legs up, back onto the pillow. The game carries the body sideways meanwhile."""
    m, end = stand(Motion(name, seconds, soft=2)), lying(Motion("", seconds))
    s = seconds
    first = {k: v[0].copy() for k, v in m.c.items()}
    last = {k: v[0].copy() for k, v in end.c.items()}

    def when(t):      # nobody sits down before the game has carried him over the bed's edge
        t = np.interp(t, (0, 0.05, 0.33, 0.66, 0.92, 1), (0, 0.08, 0.38, 0.69, 0.93, 1) if back else (0, 0.14, 0.45, 0.73, 0.94, 1))
        return (1 - t if back else t) * s

    def way(k, *keys):
        return sorted((when(t), v) for t, v in [(0, first[k]), *keys, (1, last[k])])

    m.set(lift=way("lift", (0.05, -0.004), (0.17, -0.10), (0.33, -0.352), (0.40, -0.36), (0.7, -0.354)),
          ahead=way("ahead", (0.05, 0), (0.30, -0.10), (0.55, -0.05), (0.85, 0)),
          side=way("side", (0.3, 0)), turn=way("turn", (0.3, 0)), tilt=way("tilt", (0.3, 0), (0.5, 4), (0.62, -3), (0.8, 0)),
          sway=way("sway", (0.3, 0), (0.55, -5), (0.8, 0)), twist=way("twist", (0.3, 0)),
          lean=way("lean", (0.05, 2), (0.22, 22), (0.36, 4), (0.5, -22), (0.62, -38), (0.88, -86)),
          bend=way("bend", (0.05, -1), (0.22, 15), (0.4, 14), (0.62, 28), (0.76, 24), (0.93, 9)),
          hunch=way("hunch", (0.25, 8), (0.62, 16), (0.93, 9)), nod=way("nod", (0.18, 16), (0.4, 8), (0.66, 18), (0.93, 7)),
          face=way("face", (0.2, 8), (0.5, 0), (0.85, 0)),
          cock=way("cock", (0.8, 0)), steady=way("steady", (0.42, 0.85), (0.72, 0.1), (0.85, 0)))
    for f, late in (("L_", 0.0), ("R_", 0.055)):
        t = lambda x: x + late
        leg = dict(free=[(t(0.34), 0), (t(0.42), 1)], up=[(t(0.33), 0), (t(0.42), 0.09)], heel=[(0.22, 0), (t(0.34), 12), (t(0.46), 0)],
                   x=[(0.2, 0.11)],
                   thigh=[(0.2, 60), (t(0.38), 88), (t(0.5), 97), (t(0.62), 68), (0.9, last[f + "thigh"])],
                   knee=[(0.2, 60), (t(0.38), 86), (t(0.5), 72), (t(0.64), 42), (0.92, last[f + "knee"])],
                   ankle=[(t(0.38), 0), (t(0.55), 12), (0.9, last[f + "ankle"])], open=[(0.38, 5)], inward=[(0.4, 0), (0.7, -4)])
        m.set(**{f + k: way(f + k, *keys) for k, keys in leg.items()})
    for f in "LR":      # hands behind the hips carry the trunk down
        hang, rest_ = stand(Motion("", s)).hand_at_start(f), end.hand_at_start(f)
        ways = [(0, *hang), (0.13, *hang), (0.30, (0.31, 0.62, -0.17), (0.45, -0.25, 0.8), (0.1, -1, -0.1)),
                (0.44, (0.32, 0.60, -0.17), (0.6, -0.1, 0.7), (0, -1, 0)),
                (0.66, (0.33, 0.61, -0.20), (0.5, 0, 0.9), (0, -1, 0)), (0.92, *rest_), (1, *rest_)]
        ways = sorted((when(t), *v) for t, *v in ways)
        m.reach(f, *([(w[0], w[k]) for w in ways] for k in (1, 2, 3)), curl=way(f + "_curl", (0.4, 0.5), (0.7, 0.6)),
                lift=way(f + "_lift", (0.3, 10), (0.7, 10)))
    return m


def reception_seated():
    """Hands on a counter of 0.75 m."""
    m = seated(Motion("Seated", 6, loops=True), hands=False)
    m.reach("R", (0.10, 0.795, 0.07), (-0.75, -0.02, 0.6), (0, -1, 0), lift=8, curl=1.4)
    m.reach("L", (0.14, 0.795, 0.08), (-0.6, -0.02, 0.8), (0, -1, 0), lift=8, curl=1.4)
    m.set(nod=[(0, 3), (1.2, 9), (2.1, 10), (2.9, 1), (3.9, 1), (5.0, 8)], face=[(0, 0), (1.6, -3), (2.8, 8), (3.9, 10), (4.9, 1)])
    return quiet(m)


def reception_up():
    return standing_up("Stand up", 1.3, (reception_seated(), standing()))


def reception_down():
    return sitting_down("Sit down", 1.3, (standing(), reception_seated()))


def down():
    return sitting_down("SitDown")


def up():
    return standing_up("StandUp")


def lie_down():
    return bed("LieDown", 3.85)


def lie_up():
    return bed("LieStandUp", 3.05, back=True)


CLIPS = [sit, sit_idle, relaxed, gaming, laptop_sit, down, up, lying_rest, lie_down, lie_up, reception_seated, reception_up, reception_down]
