"""Walking and running. Feet on the ground go back exactly as fast as the body goes ahead and roll over heel
and ball; in the air they follow the thigh's and knee's angles of people who walk."""
import numpy as np
from body import BALL, HEEL, HIPS, SIDES, Motion, rest
from curves import curve, ring, soften
from maths import RIGHT, angles, apply, turn

THIGH, SHIN = (np.linalg.norm(rest(a) - rest(b)) for a, b in (("LeftLowerLeg", "LeftUpperLeg"), ("LeftFoot", "LeftLowerLeg")))
ANKLE = rest("LeftFoot")[1]
TOES = 0.065


def rolled(pitch):
    """Ankle of a foot that stands at the origin and is tilted about its ball or heel."""
    pivot = np.where((pitch >= 0)[:, None], BALL, HEEL)
    return pivot + apply(turn(RIGHT, pitch), np.array([0, ANKLE, 0]) - pivot)


def pushed(pitch):
    """At last the ball leaves the ground too and the foot turns about the toes' tip."""
    a = np.radians(np.clip(1.3 * (pitch - 38), 0, 50))
    return np.stack([0 * a, TOES * np.sin(a), TOES * (1 - np.cos(a))], -1)


def feet(m, speed, ground, ahead, pitch, air, land, x, yaw):
    """Plants and swings both feet. Phase 0 is the left foot's landing.
    ground: share of the cycle on the ground; ahead: where the flat ankle lands;
    pitch: the foot's tilt [(phase, degrees)]; air: [(phase, thigh, knee)] in degrees;
    land: (phase, metres above, metres beyond) the place of landing."""
    m.speed = speed
    c, stride = m.c, speed * m.length
    share = m.t / m.length
    trunk = angles(c["turn"], c["lean"], c["tilt"])
    hips = np.array([0, HIPS, 0]) + np.stack([c["side"], c["lift"], c["ahead"]], -1)
    for s, side, out in SIDES:
        phase = np.mod(share + (0 if s == "L" else 0.5), 1)
        hip = hips + apply(trunk, rest(side + "UpperLeg") - rest("Hips"))
        by_phase = lambda at, of: np.stack([np.interp(np.mod(at - (0 if s == "L" else 0.5), 1) * m.length, m.t, of[:, k]) for k in range(3)], -1)
        tilt = lambda p: curve(pitch, p, 1.0)
        planted = lambda p: (rolled(tilt(p)) + pushed(tilt(p)))[:, 1:] + np.stack([0 * p, ahead - stride * p], -1)
        dense = np.linspace(0, ground, 25)
        keys = list(zip(dense, planted(dense)))
        for p, thigh, knee in air:
            a, b = np.radians(thigh), np.radians(thigh - knee)
            at = by_phase(np.array([p]), hip)[0]
            keys.append((p, [at[1] - THIGH * np.cos(a) - SHIN * np.cos(b), at[2] + THIGH * np.sin(a) + SHIN * np.sin(b)]))
        p, rise, beyond = land                         # comes down from above, already on its way back
        keys.append((p, planted(np.zeros(1))[0] + (rise, beyond)))
        path = np.where((phase <= ground)[:, None], planted(phase), ring(keys, phase))
        lean = tilt(phase)
        flat = rolled(lean)
        m.set(**{s + "_x": x, s + "_yaw": yaw, s + "_heel": np.maximum(lean, 0), s + "_toe": np.maximum(-lean, 0),
                 s + "_up": path[:, 0] - flat[:, 1], s + "_z": path[:, 1] - flat[:, 2]})


def walk():
    m = Motion("Walk", 1.0, loops=True)
    w = m.wave
    m.set(side=-w(0.019, 1, 0.27), ahead=w(0.006, 2, 0.2),
          lift=ring([(2 * p, v) for p, v in ((0, -.0500), (.035, -.0492), (.08, -.038), (.13, -.025), (.2, -.0145), (.29, -.0125), (.37, -.0205),
                                             (.44, -.037))], 2 * m.t / m.length),
          turn=w(5.5, 1, 0.02), lean=w(1.0, 2, 0.1, 3.5), tilt=w(3.6, 1, 0.17),
          twist=-w(9.5, 1, 0.04), sway=-w(4.4, 1, 0.20), bend=w(1.2, 2, 0.25, -0.5), steady=0.92, nod=w(1.0, 2, 0.3, 1), face=-w(1.0, 1, 0.1))
    feet(m, 1.45, 0.605, 0.332,
         pitch=[(0, -19), (0.04, -10), (0.085, 0), (0.27, 0), (0.34, 1.5), (0.4, 5), (0.45, 9), (0.5, 17), (0.53, 27), (0.56, 42), (0.60, 61),
                (0.65, 67), (0.75, 40), (0.83, 9), (0.90, -9), (0.96, -18)],
         air=[(0.70, 11, 62), (0.78, 22, 57), (0.85, 28.5, 40)], land=(0.955, 0.014, 0.020), x=0.058, yaw=6)
    for s, at in (("L", 0.55), ("R", 0.05)):
        m.set(**{s + "_swing": w(19, 1, at, -3), s + "_elbow": w(10, 1, at + 0.07, 24), s + "_out": w(1.5, 2, 0.3, 8),
                 s + "_twist": w(5, 1, at + 0.06, 9), s + "_wrist": w(5, 1, at - 0.15, 4), s + "_roll": w(6, 1, at, 18),
                 s + "_shrug": w(0.9, 2, 0.62), s + "_draw": w(3, 1, at)})
    return m


def stroll():
    """Half as fast: short steps that hardly roll, arms that hang and sway."""
    m = Motion("Stroll", 1.22, loops=True)
    w = m.wave
    m.set(side=-w(0.024, 1, 0.27), ahead=w(0.003, 2, 0.2),
          lift=ring([(2 * p, v) for p, v in ((0, -.0300), (.04, -.0290), (.1, -.0220), (.17, -.0150), (.25, -.0120), (.33, -.0150), (.42, -.0235))],
                    2 * m.t / m.length),
          turn=w(3.2, 1, 0.02), lean=w(0.6, 2, 0.1, 2), tilt=w(2.6, 1, 0.17),
          twist=-w(5, 1, 0.04), sway=-w(3.0, 1, 0.20), bend=w(0.8, 2, 0.25, 0), steady=0.92, nod=w(0.7, 2, 0.3, 2), face=-w(0.6, 1, 0.1))
    feet(m, 0.75, 0.655, 0.215,
         pitch=[(0, -10), (0.05, -5), (0.10, 0), (0.36, 0), (0.43, 2), (0.49, 6), (0.54, 12), (0.58, 20), (0.62, 31), (0.655, 42),
                (0.70, 46), (0.78, 28), (0.85, 8), (0.91, -3), (0.97, -9)],
         air=[(0.74, 7, 52), (0.81, 17, 51), (0.88, 21, 36)], land=(0.965, 0.013, 0.012), x=0.068, yaw=8)
    for s, at in (("L", 0.55), ("R", 0.05)):
        m.set(**{s + "_swing": w(9, 1, at, -1), s + "_elbow": w(4, 1, at + 0.07, 18), s + "_out": w(0.8, 2, 0.3, 8),
                 s + "_twist": w(3, 1, at + 0.06, 10), s + "_wrist": w(3, 1, at - 0.15, 4), s + "_roll": w(3, 1, at, 15),
                 s + "_shrug": w(0.6, 2, 0.62), s + "_draw": w(1.5, 1, at)})
    return m


def elder_walk():
    """Steps that stay near the ground, feet apart, arms that hardly swing."""
    m = Motion("Elder walk", 1.16, loops=True)
    w = m.wave
    m.set(side=-w(0.030, 1, 0.27), ahead=w(0.003, 2, 0.2),
          lift=ring([(2 * p, v) for p, v in ((0, -.0350), (.04, -.0340), (.1, -.0290), (.17, -.0240), (.25, -.0220), (.33, -.0240), (.42, -.0300))],
                    2 * m.t / m.length),
          turn=w(2.6, 1, 0.02), lean=w(0.6, 2, 0.1, 4), tilt=w(2.2, 1, 0.17),
          twist=-w(4, 1, 0.04), sway=-w(3.6, 1, 0.20), bend=w(0.8, 2, 0.25, 3), steady=0.9, nod=w(0.8, 2, 0.3, -3), face=-w(0.6, 1, 0.1), hunch=10)
    feet(m, 0.78, 0.665, 0.205,
         pitch=[(0, -7), (0.05, -3), (0.10, 0), (0.38, 0), (0.45, 2), (0.51, 6), (0.56, 11), (0.60, 17), (0.64, 25), (0.665, 31),
                (0.71, 34), (0.79, 20), (0.86, 5), (0.92, -3), (0.97, -6)],
         air=[(0.75, 12, 63), (0.82, 20, 59), (0.89, 23.5, 43)], land=(0.96, 0.017, 0.014), x=0.080, yaw=12)
    for s, at in (("L", 0.55), ("R", 0.05)):
        m.set(**{s + "_swing": w(6, 1, at, 5), s + "_elbow": w(3, 1, at + 0.07, 32), s + "_out": w(0.8, 2, 0.3, 9),
                 s + "_twist": w(3, 1, at + 0.06, 12), s + "_wrist": w(3, 1, at - 0.15, 4), s + "_roll": w(3, 1, at, 15),
                 s + "_shrug": w(0.6, 2, 0.62), s + "_draw": w(1.5, 1, at)})
    return m


def run():
    m = Motion("Run", 0.7, loops=True)
    w = m.wave
    ground = 0.335
    p = np.mod(2 * m.t / m.length, 1) / 2          # since either foot landed
    dip = np.where(p < ground, -0.040 * np.sin(np.pi * np.minimum(p, ground) / ground),
                   0.062 * np.clip((p - ground) / (0.5 - ground), 0, 1) * np.clip((0.5 - p) / (0.5 - ground), 0, 1))
    m.set(side=-w(0.010, 1, 0.2), lift=soften(dip, 0.8, True) - 0.036, ahead=w(0.006, 2, 0.1),
          turn=w(7, 1, 0.0), lean=w(1.5, 2, 0.3, 8), tilt=w(3.5, 1, 0.15),
          twist=-w(15, 1, 0.02), sway=-w(4, 1, 0.16), bend=w(1.5, 2, 0.45, 3), steady=0.94, nod=w(1.2, 2, 0.35, 2), face=-w(1.5, 1, 0.1))
    feet(m, 3.0, ground, 0.225,
         pitch=[(0, -7), (0.03, -1.5), (0.06, 0), (0.14, 0), (0.2, 6), (0.25, 14), (0.3, 31), (0.34, 50), (0.40, 74), (0.5, 92), (0.6, 84), (0.7, 55),
                (0.8, 22), (0.9, -2), (0.96, -8)],
         air=[(0.42, -14, 50), (0.50, 2, 82), (0.58, 20, 98), (0.67, 36, 94), (0.76, 43, 70), (0.85, 39, 38)], land=(0.95, 0.024, 0.048), x=0.045,
         yaw=4)
    for s, at in (("L", 0.52), ("R", 0.02)):
        m.set(**{s + "_swing": w(33, 1, at, -10), s + "_elbow": w(9, 1, at + 0.08, 88), s + "_out": w(3, 1, at + 0.5, 13),
                 s + "_twist": w(9, 1, at + 0.04, 7), s + "_wrist": w(6, 1, at - 0.2, 6), s + "_roll": 12,
                 s + "_shrug": w(2, 2, 0.65, 2), s + "_draw": w(6, 1, at), s + "_curl": 2.2, s + "_thumb": 1.8})
    return m


CLIPS = [walk, stroll, elder_walk, run]
