"""Penalties and throws at the hoop. The ball lies 1.1 m ahead, and the foot meets it at 0.38 s; thrown, it leaves the hands at
0.45 s. The game leads foot and hands the last few centimetres."""
import numpy as np
from body import Motion
from maths import across, unit

BALL = 0.12                                                     # metres: its radius
HELD, RAISED = (0.08, 1.25, 0.42), (0.08, 1.90, 0.42)           # its middle


def set_to_kick(m):
    """A foot ahead, weight on the other one, and eyes on the ball."""
    m.set(lift=-0.022, lean=5, bend=3, hunch=3, ahead=-0.01, side=0.008, turn=4, twist=2, nod=16, steady=0.9)
    m.set(L_x=0.095, L_z=0.10, L_yaw=4, R_x=0.115, R_z=-0.17, R_yaw=18, R_heel=9, R_splay=3)
    return m.set(L_swing=6, L_out=17, L_elbow=32, R_swing=-6, R_out=16, R_elbow=34, twist=2, curl=1.6, thumb=1.3)


def kick_stance():
    m = set_to_kick(Motion("Before the kick", 3, loops=True))
    m.add(lift=m.wave(0.005, 3, 0.5), ahead=m.wave(0.007, 1, 0.2), side=m.wave(0.005, 1, 0.6), L_elbow=m.wave(3, 1, 0.3), R_elbow=m.wave(3, 1, 0.7))
    return m.breathe(2)


def kick():
    """One long stride to the ball, the leg swings through it, and without haste he steps back."""
    m = set_to_kick(Motion("Kick", 2.4, soft=0.7))
    to = lambda k, *keys: [(0, m.c[k][0]), *keys, (m.length, m.c[k][0])]
    m.set(ahead=to("ahead", (0.12, 0.16), (0.26, 0.58), (0.38, 0.80), (0.52, 0.94), (0.75, 0.99), (1.0, 0.88), (1.3, 0.58), (1.55, 0.33), (2.05, 0.02)),
          lift=to("lift", (0.12, -0.075), (0.27, -0.085), (0.38, -0.055), (0.54, -0.012), (0.78, -0.06), (1.05, -0.03), (1.3, -0.06), (1.7, -0.05), (2.1, -0.022)),
          side=to("side", (0.26, -0.045), (0.38, -0.07), (0.55, -0.07), (0.9, 0), (1.4, 0)),
          lean=to("lean", (0.12, 12), (0.26, -6), (0.38, -9), (0.52, -7), (0.8, 7), (1.2, 3)),
          turn=to("turn", (0.14, 20), (0.26, 26), (0.38, -4), (0.52, -24), (0.8, -8), (1.2, 0)),
          tilt=to("tilt", (0.26, 6), (0.38, 9), (0.52, 4), (0.85, 0)),
          twist=to("twist", (0.16, -18), (0.27, -34), (0.38, 4), (0.54, 26), (0.85, 6), (1.2, 0)),
          bend=to("bend", (0.26, 2), (0.38, 14), (0.52, 20), (0.85, 5), (1.2, 3)),
          nod=to("nod", (0.26, 30), (0.38, 34), (0.5, 22), (0.8, 2), (1.6, 0), (2.2, 14)))
    behind = {k: m.c["L_" + k][0] for k in ("x", "z", "yaw")}, {k: m.c["R_" + k][0] for k in ("x", "z", "yaw")}
    m.step("L", 0.0, 0.26, 0.07, x=0.20, z=0.86, yaw=10)
    m.set(R_free=[(0, 0), (0.06, 0), (0.15, 1), (0.69, 1), (0.81, 0)],
          R_thigh=[(0, 0), (0.10, -18), (0.19, -30), (0.285, 14), (0.385, 43), (0.47, 62), (0.56, 66), (0.72, 46), (0.92, 20)],
          R_knee=[(0, 20), (0.06, 30), (0.10, 46), (0.21, 92), (0.285, 100), (0.385, 66), (0.465, 16), (0.54, 10), (0.72, 62), (0.92, 40)],
          R_ankle=[(0, 0), (0.12, 14), (0.30, 34), (0.46, 44), (0.66, -6), (0.84, 0)], R_open=[(0, 4), (0.22, 14), (0.38, 6), (0.55, 12), (0.8, 4)],
          R_heel=[(0, 9), (0.08, 34), (0.15, 40), (0.5, 0), (1.6, 0), (2.0, 9), (2.4, 9)], R_z=[(0, -0.17), (0.2, -0.17), (0.6, 0.94), (1, 0.94)], R_yaw=[(0, 18), (0.3, 8)])
    m.step("R", 1.02, 1.32, 0.04, z=0.36).step("L", 1.26, 1.62, 0.045, **behind[0]).step("R", 1.58, 1.9, 0.035, **behind[1])
    m.set(L_swing=to("L_swing", (0.2, -34), (0.30, -10), (0.42, 34), (0.56, 44), (0.9, 14), (1.3, 4)), L_out=to("L_out", (0.22, 62), (0.40, 48), (0.56, 24), (0.9, 22)),
          L_elbow=to("L_elbow", (0.22, 28), (0.42, 34), (0.6, 62), (0.95, 40)),
          R_swing=to("R_swing", (0.2, 34), (0.38, -14), (0.54, -44), (0.9, -8)), R_out=to("R_out", (0.22, 26), (0.42, 34), (0.56, 42), (0.9, 20)),
          R_elbow=to("R_elbow", (0.2, 58), (0.4, 36), (0.56, 26), (0.95, 40)))
    return m


def with_ball(m, ball, lets_go=None):
    """The right hand is behind the ball and will push it, the left one keeps it there. Later both come down."""
    ball = np.broadcast_to(np.asarray(ball, float), (len(m.t), 3))
    for side, out, fingers in (("R", (0.62, -0.30, -0.72), (0.1, 1, 0.25)), ("L", (0.93, 0.0, -0.36), (0.05, 1, 0.35))):
        out, mirror = unit(np.array(out)), np.array([1 if side == "R" else -1, 1, 1])
        fingers, palm = unit(across(np.array(fingers), out)), -out
        at = ball * mirror + out * (BALL + 0.02) - fingers * 0.085
        if lets_go:
            down = m.values([(0, 0), (lets_go, 0), (lets_go + 0.5, 1), (m.length, 1)])[:, None]
            at = at * (1 - down) + np.array((0.27, 0.93, 0.17)) * down
            fingers, palm = ([(0, v), (lets_go, v), (lets_go + 0.45, low), (m.length, low)] for v, low in ((fingers, (-0.05, -0.75, 0.6)), (palm, (-0.9, -0.3, -0.3))))
        else:
            fingers, palm = tuple(fingers), tuple(palm)
        m.reach(side, at, fingers, palm, lift=6, curl=0.7, thumb=0.4, spread=0.8)
    return m


def ready_to_throw(m):
    m.set(lift=-0.045, lean=7, bend=5, hunch=4, ahead=-0.015, nod=-10, steady=0.95)
    return m.set(L_x=0.125, L_z=-0.06, L_yaw=9, R_x=0.125, R_z=0.05, R_yaw=4, splay=4)


def throw_stance():
    m = ready_to_throw(Motion("Before the throw", 2.4, loops=True))
    m.add(lift=m.wave(0.008, 2, 0.5), side=m.wave(0.006, 1, 0.6), nod=m.wave(1.5, 1, 0.3))
    return with_ball(m, HELD)


def throw():
    """Knees give way, then everything goes up, and the hands look after the ball."""
    m = ready_to_throw(Motion("Throw", 1.4, soft=0.8))
    to = lambda k, *keys: [(0, m.c[k][0]), *keys, (m.length, m.c[k][0])]
    m.set(lift=to("lift", (0.16, -0.125), (0.42, 0.035), (0.62, 0.03), (0.86, -0.06), (1.1, -0.045)),
          heel=[(0, 0), (0.2, 2), (0.42, 34), (0.62, 32), (0.82, 0)], lean=to("lean", (0.16, 12), (0.42, 2), (0.6, 4), (0.9, 9)),
          bend=to("bend", (0.16, 8), (0.42, -6), (0.62, -3), (0.9, 6)), ahead=to("ahead", (0.16, -0.03), (0.45, 0.045), (0.64, 0.05), (0.9, 0)),
          nod=to("nod", (0.16, -12), (0.45, -24), (0.9, -18)), hunch=to("hunch", (0.4, -3), (0.7, 0)), shrug=[(0, 0), (0.42, 10), (0.66, 10), (0.95, 0)])
    up = np.clip(m.t / 0.45, 0, 1)[:, None] ** 2
    away = m.values([(0, 0), (0.45, 0), (0.6, 1), (1.4, 1)])[:, None]
    with_ball(m, np.array(HELD) * (1 - up) + np.array(RAISED) * up + away * (0, 0, 0.05), 0.72)
    flop = m.values([(0, 0), (0.45, 0), (0.56, 1), (0.78, 1), (1.1, 0.4), (1.4, 0.4)])
    return m.set(curl=0.7 + 0.8 * flop)


# ---- badminton: the racket's head is where the shuttle comes at 0.42 s, and waits for it at 0.3 s ---------------------------

SHAFT, SLANT = 0.475, np.radians(55)       # from the grip to the middle of the strings; how it lies across the palm


def racket(m, *keys):
    """(time, grip, way of the shaft, way of the palm)"""
    wrists, fingers, palms = [], [], []
    for t, grip, shaft, palm in keys:
        shaft = unit(np.array(shaft, float))
        palm = unit(across(np.array(palm, float), shaft))
        along = shaft * np.cos(SLANT) - np.cross(palm, shaft) * np.sin(SLANT)
        wrists.append((t, np.array(grip, float) - 0.082 * along - 0.033 * palm))
        fingers.append((t, along))
        palms.append((t, palm))
    if len(keys) == 1:
        wrists, fingers, palms = (tuple(of[0][1]) for of in (wrists, fingers, palms))
    return m.reach("R", wrists, fingers, palms)


UP_FRONT = (0.21, 1.06, 0.37), (-0.42, 0.78, 0.46), (-0.55, 0, 0.8)


def to_receive(m):
    """Low, on the balls of the feet, the racket before him."""
    m.set(lift=-0.105, lean=15, bend=9, hunch=4, ahead=-0.025, nod=-4, steady=0.95)
    m.set(L_x=0.20, L_z=0.05, L_yaw=10, R_x=0.20, R_z=-0.06, R_yaw=14, splay=8, heel=7)
    return m.set(L_swing=30, L_out=26, L_elbow=66, L_twist=14, L_roll=20, L_curl=1.2, R_curl=2.9, R_thumb=2.3)


def receive():
    m = to_receive(Motion("Receive", 1.1, loops=True))
    m.add(lift=m.wave(0.014, 2, 0.5), heel=m.wave(3, 2, 0.1), L_elbow=m.wave(3, 2, 0.3), side=m.wave(0.010, 1, 0.2), tilt=m.wave(1.0, 1, 0.2))
    return racket(m, (0, *UP_FRONT))


def stroke(name, keys, left, seconds=1.0, **body):
    """Trunk and legs: what is added to the stance at 0.3 s, at 0.42 s, at 0.56 s and at 0.7 s."""
    m = to_receive(Motion(name, seconds, soft=0.7))
    m.add(**{k: [(0, 0), *zip((0.3, 0.42, 0.56, 0.7), v), (seconds, 0)] for k, v in body.items()})
    m.set(**{k: [(0, m.c[k][0]), *zip((0.3, 0.42, 0.56, 0.7), v), (seconds, m.c[k][0])] for k, v in left.items()})
    return racket(m, (0, *UP_FRONT), *keys, (seconds, *UP_FRONT))


def overhead():
    """The racket drops behind the back, the other hand shows the way."""
    return stroke("Overhead", [(0.17, (0.33, 1.42, 0.06), (0.05, 0.95, -0.2), (0.5, 0, 0.8)), (0.3, (0.33, 1.60, -0.07), (0.15, -0.55, -0.8), (0.3, 0.8, -0.5)),
                               (0.42, (0.17, 1.70, 0.36), (0.0, 0.90, 0.43), (0, -0.4, 0.9)), (0.5, (0.05, 1.42, 0.58), (-0.15, 0.1, 0.98), (0, -1, 0.1)),
                               (0.62, (-0.14, 1.08, 0.46), (-0.55, -0.70, 0.45), (-0.3, -0.5, -0.8)), (0.8, (0.08, 1.04, 0.40), (-0.6, 0.1, 0.75), (-0.6, 0, 0.8))],
                  dict(L_swing=(128, 60, 24, 26), L_out=(28, 34, 34, 28), L_elbow=(22, 62, 84, 72)),
                  lift=(0.03, 0.09, 0.03, 0), lean=(-16, -10, 4, 3), bend=(-12, -4, 12, 6), turn=(34, -4, -16, -8), twist=(26, -10, -22, -8), ahead=(-0.05, 0.03, 0.06, 0.03),
                  nod=(-22, -22, -4, 0), side=(0.03, 0, -0.02, 0))


def drive():
    """Beside him, at the height of the chest."""
    return stroke("Drive", [(0.3, (0.46, 1.24, -0.06), (0.25, 0.80, -0.55), (0.75, 0.2, 0.6)), (0.42, (0.42, 1.12, 0.30), (0.72, 0.38, 0.58), (-0.5, 0.15, 0.85)),
                            (0.54, (0.10, 1.20, 0.52), (-0.35, 0.45, 0.82), (-0.9, 0.1, -0.2)), (0.68, (-0.10, 1.26, 0.38), (-0.8, 0.55, 0.1), (-0.2, 0, -1))],
                  dict(L_swing=(52, 30, 14, 22), L_out=(38, 46, 50, 36), L_elbow=(44, 46, 58, 64)),
                  turn=(26, 6, -12, -6), twist=(24, 0, -22, -10), lean=(-2, 2, 2, 0), bend=(-4, 0, 4, 2), lift=(0.02, -0.01, 0.0, 0), tilt=(-4, -7, -2, 0), side=(0.03, 0.06, 0.01, 0), nod=(-4, 0, 0, 0))


def lift():
    """From below, with a lunge."""
    return stroke("Lift", [(0.3, (0.48, 1.06, -0.02), (0.30, 0.40, -0.86), (0.5, 0.6, 0.45)), (0.42, (0.27, 0.86, 0.42), (0.12, -0.42, 0.90), (0, 0.9, 0.42)),
                           (0.54, (0.06, 1.24, 0.56), (-0.25, 0.72, 0.64), (-0.2, 0.6, -0.75)), (0.70, (-0.08, 1.42, 0.34), (-0.55, 0.80, -0.15), (0, -0.2, -1))],
                  dict(L_swing=(30, -8, -4, 20), L_out=(40, 58, 54, 34), L_elbow=(50, 30, 34, 58)),
                  turn=(18, 8, -10, -6), twist=(20, 10, -14, -8), lean=(8, 16, 2, 0), bend=(6, 12, -4, 0), lift=(-0.06, -0.13, -0.05, -0.01), ahead=(0.02, 0.10, 0.06, 0.02), nod=(10, 12, -10, -8))


def backhand():
    """The elbow leads across the body, then the racket flies out."""
    return stroke("Backhand", [(0.3, (-0.05, 1.20, 0.36), (-0.60, 0.42, -0.55), (0.3, -0.5, -0.8)), (0.42, (-0.13, 1.14, 0.42), (-0.78, 0.32, 0.52), (-0.5, -0.2, -0.85)),
                               (0.54, (0.20, 1.24, 0.56), (0.30, 0.55, 0.78), (-0.9, -0.1, 0.4)), (0.70, (0.42, 1.26, 0.36), (0.62, 0.70, 0.35), (-0.6, 0, 1))],
                  dict(L_swing=(20, -4, -14, 16), L_out=(22, 30, 40, 30), L_elbow=(70, 48, 36, 58)),
                  turn=(-26, -14, 8, 4), twist=(-26, -10, 14, 6), lean=(2, 4, 0, 0), bend=(4, 2, 0, 0), lift=(-0.02, -0.03, 0, 0), tilt=(3, 6, 2, 0), side=(-0.03, -0.05, 0, 0))


def serve():
    """The shuttle waits in the other hand, which lets it fall at 0.34 s."""
    m = stroke("Serve", [(0.3, (0.44, 1.00, -0.10), (0.25, 0.25, -0.93), (0.4, 0.75, 0.3)), (0.42, (0.28, 0.94, 0.33), (-0.05, -0.50, 0.86), (0, 0.85, 0.5)),
                         (0.54, (0.10, 1.26, 0.54), (-0.22, 0.78, 0.58), (-0.2, 0.5, -0.8)), (0.72, (-0.06, 1.44, 0.34), (-0.55, 0.80, -0.15), (0, -0.2, -1))],
               {}, turn=(16, 4, -10, -6), twist=(20, 2, -16, -8), lean=(-10, -8, -8, -2), bend=(-4, 0, -4, 0), lift=(0.07, 0.07, 0.08, 0.02), nod=(14, 14, -4, -6))
    return m.reach("L", [(0, (0.22, 1.02, 0.30)), (0.26, (0.00, 1.08, 0.42)), (0.34, (0.00, 1.08, 0.42)), (0.46, (0.10, 1.08, 0.36)), (0.75, (0.26, 1.05, 0.30)), (1.0, (0.22, 1.02, 0.30))],
                   (-0.2, 0.1, 1), (-0.6, -0.75, 0.1), curl=[(0, 1.2), (0.2, 2.1), (0.33, 2.1), (0.38, 0.4), (0.8, 1.2)], thumb=[(0, 1), (0.2, 1.8), (0.33, 1.8), (0.38, 0.2), (0.8, 1)])


CLIPS = [kick_stance, kick, throw_stance, throw, receive, overhead, drive, lift, backhand, serve]
