"""People who stand: idling, small gestures of the upper body, and the reception."""
from body import Motion


def stand(m, leg="R", ease=1.0):
    """Weight on one leg; the other hip sinks, its knee gives way, and the spine leans back over the middle."""
    s, o = (1, "L") if leg == "R" else (-1, "R")
    m.set(side=0.022 * s * ease, lift=-0.0065, tilt=-2.2 * s * ease, turn=2.5 * s * ease, lean=3, sway=3.4 * s * ease, ahead=-0.012, hunch=2, nod=1)
    m.c["twist"] += -3.0 * s * ease
    m.set(**{leg + "_x": 0.092, leg + "_z": -0.034, leg + "_yaw": 7, o + "_x": 0.112, o + "_z": 0.004, o + "_yaw": 14, o + "_splay": 3})
    return m


def idle():
    m = stand(Motion("Idle", 7, loops=True))
    m.add(side=m.wave(0.009, 1, 0.3), tilt=m.wave(0.7, 1, 0.3), sway=m.wave(0.9, 1, 0.36), turn=m.wave(1.0, 1, 0.1), ahead=m.wave(0.004, 1, 0.6))
    m.set(face=[(0, 0), (1.8, -3), (3.6, 1), (5.2, 4), (6.2, 1)], nod=[(0, 1), (2.2, 2.5), (4.4, 0), (6, 1.5)], cock=m.wave(1.0, 1, 0.5))
    m.set(L_swing=m.wave(1.2, 1, 0.45, 5), R_swing=m.wave(1.2, 1, 0.7, 1), L_elbow=m.wave(1.5, 1, 0.55, 19), R_elbow=m.wave(1.5, 1, 0.8, 14))
    return m.breathe(2)


def elder(m):
    """Bent by the years, but the eyes are up."""
    return m.add(hunch=10, bend=3, nod=-5, lift=-0.007)


def elder_idle():
    """The hands lie in each other."""
    m = elder(stand(Motion("Elder idle", 8, loops=True), "L", 0.7))
    m.add(side=m.wave(0.007, 1, 0.3), tilt=m.wave(0.5, 1, 0.3), sway=m.wave(0.7, 1, 0.36), turn=m.wave(0.8, 1, 0.1))
    m.reach("R", (0.060, 0.085, 0.190), (-0.9, -0.25, 0.25), (0, -0.25, -1), space="hips", curl=1.5, lift=4)
    m.reach("L", (0.052, 0.062, 0.218), (-0.9, -0.2, 0.2), (0, -0.15, -1), space="hips", curl=1.5, lift=4)
    m.add(face=[(0, 0), (2.2, -4), (4.1, 1), (6.0, 5), (7.2, 1)], nod=[(0, 0), (2.4, 2.5), (4.8, -1), (6.6, 1.5)], cock=m.wave(1.4, 1, 0.5))
    return m.breathe(2, 1.2)


def style_1():
    """A hand on the hip."""
    m = stand(Motion("Idle style 1", 6, loops=True), "L")
    m.add(side=m.wave(0.006, 1, 0.6), tilt=m.wave(0.6, 1, 0.6), sway=m.wave(0.8, 1, 0.66))
    m.set(face=[(0, 0), (1.5, 7), (3.0, 6), (4.4, -3)], cock=m.wave(1.2, 1, 0.2), R_elbow=18)
    m.reach("L", (0.198, 0.045, 0.020), (-0.22, -0.42, 0.88), (-0.95, 0.1, -0.2), space="hips", lift=30, curl=1.2)
    return m.breathe(2)


def style_2():
    """Hands folded in front, as one waits politely."""
    m = stand(Motion("Idle style 2", 6, loops=True), "R", 0.6)
    m.add(side=m.wave(0.005, 1, 0.2), sway=m.wave(0.6, 1, 0.3))
    m.set(face=[(0, 0), (2, -6), (3.4, -4), (4.8, 3)], nod=[(0, 2), (2.4, 5), (4.6, 1)])
    m.reach("R", (0.062, 0.030, 0.170), (-0.83, -0.5, 0.1), (0, -0.15, -1), space="hips", curl=1.6)
    m.reach("L", (0.050, 0.006, 0.200), (-0.83, -0.5, 0.1), (0, -0.1, -1), space="hips", curl=1.8)
    return m.breathe(2)


# ---- gestures: only spine, head and arms are used, over the idle legs --------------------------------------

def gesture(name, seconds, loops=False, bent=False):
    m = stand(Motion(name, seconds, loops)).set(L_swing=5, R_swing=1, L_elbow=19, R_elbow=14)
    return elder(m) if bent else m


def rest():
    m = gesture("Rest", 7, True)
    m.set(face=[(0, 0), (2.4, 4), (4.6, -3)], nod=[(0, 1), (1.8, 2.5), (4, 0.5)], cock=m.wave(1, 1, 0.4))
    m.add(L_elbow=m.wave(1.5, 1, 0.2), R_elbow=m.wave(1.5, 1, 0.6), sway=m.wave(0.5, 1, 0.3))
    return m.breathe(2)


def look_around():
    m = gesture("Look around", 5.2)
    look = [(0, 0), (0.35, 1), (1.15, -46), (2.0, -42), (2.35, -40), (3.35, 44), (4.2, 40), (5.0, 0), (5.2, 0)]
    m.set(face=look, nod=[(0, 1), (0.7, 4), (1.3, -3), (2.2, -2), (2.8, 4), (3.5, -4), (4.2, -2), (5.0, 1)],
          cock=[(0, 0), (1.2, -3), (2.3, -2), (3.4, 3), (4.3, 2), (5.1, 0)])
    turn = [(t, v * 0.30) for t, v in look]
    m.add(late=0.16, twist=turn, sway=[(0, 0), (1.3, 1.5), (2.3, 1), (3.5, -2), (4.3, -1), (5.1, 0)])
    m.add(late=0.28, L_swing=[(0, 0), (1.3, -5), (2.3, -4), (3.5, 6), (4.3, 5), (5.0, 0)],
          R_swing=[(0, 0), (1.3, 5), (2.3, 4), (3.5, -6), (4.3, -5), (5.0, 0)])
    return m.breathe(2, 0.8)


def shoulder_ease():
    """Shoulders go up, back and down, one after the other; the neck stretches to both sides."""
    m = gesture("Shoulder ease", 4.6)
    roll = dict(shrug=[(0, 0), (0.35, 3), (0.95, 17), (1.35, 11), (1.8, -4), (2.3, 0)],
                draw=[(0, 0), (0.5, 12), (1.0, 4), (1.45, -17), (1.95, -8), (2.5, 0)],
                out=[(0, 0), (0.9, 7), (1.5, 9), (2.1, -1), (2.6, 0)], swing=[(0, 0), (0.6, 6), (1.4, -9), (2.2, 0)],
                elbow=[(0, 0), (0.9, 14), (1.6, 8), (2.3, 0)])
    m.add(**{"R_" + k: v for k, v in roll.items()})
    m.add(late=0.22, **{"L_" + k: v for k, v in roll.items()})
    m.add(bend=[(0, 0), (0.7, 4), (1.5, -7), (2.3, 0)], hunch=[(0, 0), (0.6, 5), (1.5, -7), (2.3, 0)])
    m.set(cock=[(0, 0), (1.9, 0), (2.7, 17), (3.0, 16), (3.75, -13), (4.0, -12), (4.55, 0)], face=[(0, 0), (2, 0), (2.8, 7), (3.8, -7), (4.55, 0)],
          nod=[(0, 1), (0.8, 7), (1.5, -8), (2.2, 1), (2.9, 5), (3.9, 5), (4.5, 1)])
    return m


def hand_fidget(name="Hand fidget", bent=False):
    """Talks with the hands, and goes on as long as somebody has to say something."""
    m = explains(name, bent).then(confides(bent))
    m.loops = True
    return m


def elder_talk():
    return hand_fidget("Elder talk", bent=True)


def explains(name, bent):
    """One hand opens, the other joins in, both fall back."""
    m = gesture(name, 6.4, bent=bent)
    up, out, side_ = (-0.5, 0.2, 0.9), (0.1, 0.1, 1), (-0.6, 0.1, 0.8)
    m.hand("R", (0.72, (0.22, 1.08, 0.28), up, (-0.7, 0.7, 0)), (1.15, (0.26, 1.04, 0.31), up, (-0.6, 0.8, 0)),
           (1.5, (0.22, 1.09, 0.30), up, (-0.8, 0.6, 0)),
           (1.95, (0.30, 1.05, 0.31), out, (-0.2, 1, 0)), (2.5, (0.21, 1.07, 0.29), up, (-0.9, 0.4, 0)),
           (3.1, (0.29, 1.12, 0.31), (0.2, 0.25, 1), (-0.2, 1, 0)), (3.5, (0.28, 1.05, 0.32), (0.2, 0.1, 1), (-0.2, 1, 0)),
           (4.1, (0.17, 1.09, 0.29), side_, (-1, 0.1, -0.2)), (4.7, (0.22, 1.04, 0.29), side_, (-1, -0.1, 0)), home=6.0,
           curl=[(0, 1), (0.9, 0.55), (1.9, 0.35), (2.5, 0.8), (3.3, 0.3), (4.1, 0.9), (5.4, 1)], lift=6)
    m.hand("L", (3.0, (0.27, 1.07, 0.29), (0.1, 0.2, 1), (-0.3, 1, 0)), (3.5, (0.28, 1.02, 0.31), (0.1, 0.1, 1), (-0.3, 1, 0)),
           (4.1, (0.17, 1.08, 0.28), side_, (-1, 0.1, -0.2)), (4.7, (0.22, 1.02, 0.28), side_, (-1, 0, 0)),
           leave=2.2, home=5.8, curl=[(0, 1), (2.4, 1), (3.2, 0.4), (4.1, 0.8), (5.3, 1)], lift=4)
    beat = [(0, 0), (0.9, 3), (1.5, -1), (2.0, 4), (2.6, -1), (3.3, 5), (4.1, -2), (4.8, 2), (5.8, 0)]
    m.add(twist=[(t, -v) for t, v in beat], bend=[(0, 0), (1.2, 2), (3.3, 4), (5.2, 0)], sway=[(0, 0), (2, -2), (3.4, 2), (5.2, 0)])
    m.set(late=0.05, nod=[(0, 1), (0.7, -2), (1.15, 5), (1.6, -1), (2.0, 4), (2.6, -1), (3.2, -3), (3.6, 6), (4.2, 0), (4.7, 4), (5.6, 1)],
          cock=[(0, 0), (1.2, 4), (2.2, -4), (3.3, 6), (4.3, -4), (5.5, 0)], face=[(0, 0), (1.1, 4), (2.4, -6), (3.5, 5), (4.6, -2), (5.6, 0)])
    return m.breathe(3, 0.6)


def confides(bent):
    """The left hand weighs something, the right one goes to the heart and opens to the other person."""
    m = gesture("", 6.0, bent=bent)
    up, out = (-0.4, 0.25, 0.9), (0.15, 0.15, 1)
    m.hand("L", (0.8, (0.21, 1.06, 0.28), up, (-0.5, 0.8, 0)), (1.2, (0.24, 1.02, 0.31), out, (-0.2, 1, 0)), (1.6, (0.23, 1.07, 0.29), up, (-0.4, 0.9, 0)),
           (2.0, (0.27, 1.02, 0.31), out, (-0.1, 1, 0)), (2.7, (0.21, 0.98, 0.24), (-0.2, -0.3, 0.9), (-0.8, 0.4, 0)), home=3.9,
           curl=[(0, 1), (0.8, 0.5), (1.6, 0.7), (2.1, 0.35), (3.2, 1)], lift=4)
    m.hand("R", (2.75, (0.09, 1.21, 0.20), (-0.9, 0.35, 0.15), (-0.2, 0, -1)), (3.35, (0.09, 1.20, 0.20), (-0.9, 0.35, 0.15), (-0.2, 0, -1)),
           (3.95, (0.27, 1.08, 0.33), (0.1, 0.2, 1), (-0.2, 1, 0)), (4.4, (0.27, 1.05, 0.33), (0.1, 0.15, 1), (-0.2, 1, 0)),
           leave=1.9, home=5.7, curl=[(0, 1), (2, 1), (2.8, 0.6), (3.4, 0.7), (4.0, 0.3), (5.2, 1)], lift=6)
    beat = [(0, 0), (0.9, -3), (1.6, 0), (2.1, -4), (2.9, 2), (4.0, 5), (4.6, 3), (5.6, 0)]
    m.add(twist=beat, bend=[(0, 0), (1.2, 2), (2.9, -1), (4.0, 4), (5.3, 0)], sway=[(0, 0), (1.6, 2), (3.2, -1), (4.2, -2), (5.4, 0)])
    m.set(late=0.05, nod=[(0, 1), (0.8, 3), (1.2, 5), (1.6, 1), (2.0, 5), (2.7, 3), (3.3, 7), (3.9, -2), (4.4, 4), (5.4, 1)],
          cock=[(0, 0), (1.2, -4), (2.0, -5), (3.1, 6), (4.2, 3), (5.5, 0)], face=[(0, 0), (1.2, -4), (2.2, -5), (3.2, 2), (4.2, 4), (5.5, 0)])
    return m.breathe(3, 0.6)


def glance_right():
    m = gesture("Glance right", 3.2)
    look = [(0, 0), (0.25, -2), (0.75, 38), (1.35, 41), (1.7, 39), (2.4, 2), (2.8, 0)]
    m.set(face=look, nod=[(0, 1), (0.5, 4), (0.9, 0), (1.6, 1), (2.0, 4), (2.6, 1)], cock=[(0, 0), (0.8, 4), (1.7, 4), (2.6, 0)])
    m.add(late=0.12, twist=[(t, v * 0.22) for t, v in look], sway=[(0, 0), (0.9, -1.2), (1.7, -1), (2.7, 0)])
    m.add(late=0.25, L_swing=[(0, 0), (0.9, 4), (1.7, 3), (2.7, 0)], R_swing=[(0, 0), (0.9, -4), (1.7, -3), (2.7, 0)])
    return m


def breath_reset():
    """A deep breath in, held, and let go."""
    m = gesture("Breath reset", 4.4)
    air = [(0, 0), (0.25, -0.1), (1.45, 1), (1.85, 1), (2.35, 0.25), (3.0, -0.22), (4.0, 0)]
    of = lambda size: [(t, v * size) for t, v in air]
    m.add(hunch=of(-9), bend=of(-3), shrug=of(8), draw=of(-6), out=of(5), nod=of(-6))
    m.add(late=0.1, elbow=of(7), twist=0)
    m.add(late=0.15, face=[(0, 0), (2.2, 0), (3.0, -5), (4.0, 0)])
    return m


def other_hand_relax():
    """The left hand closes, stretches its fingers and is shaken out; he glances down at it."""
    m = gesture("Other hand relax", 4.2)
    m.set(L_swing=[(0, 5), (0.9, 13), (2.4, 12), (3.7, 5)], L_elbow=[(0, 19), (1.0, 58), (2.3, 52), (3.8, 19)],
          L_curl=[(0, 1), (0.6, 1), (1.1, 3.2), (1.4, 3.2), (1.85, 0), (2.15, 0.1), (2.5, 1)], L_spread=[(0, 0), (1.4, 0), (1.85, 1), (2.15, 1), (2.5, 0)],
          L_wrist=[(0, 4), (1.2, 4), (1.85, -10), (2.2, -7), (2.55, 14), (2.9, -1), (3.2, 8), (3.6, 4)])
    m.set(nod=[(0, 1), (0.9, 12), (2.2, 11), (3.2, 1)], face=[(0, 0), (0.9, -11), (2.2, -9), (3.3, 0)], cock=[(0, 0), (1.0, -3), (2.2, -3), (3.3, 0)])
    m.add(twist=[(0, 0), (1.1, -2), (2.4, -2), (3.6, 0)], sway=[(0, 0), (1.1, -1), (2.4, -1), (3.6, 0)])
    return m.breathe(2, 0.8)


def standing():
    """Behind the counter: attentive, hands together."""
    m = stand(Motion("Standing", 6, loops=True), "L", 0.5)
    m.add(side=m.wave(0.005, 1, 0.4), sway=m.wave(0.6, 1, 0.5))
    m.reach("R", (0.060, 0.115, 0.185), (-0.9, -0.1, 0.25), (0, -0.25, -1), space="hips", curl=1.5, lift=6)
    m.reach("L", (0.052, 0.092, 0.215), (-0.9, -0.1, 0.2), (0, -0.15, -1), space="hips", curl=1.5, lift=6)
    m.set(face=[(0, 0), (1.8, 4), (4, -4)], nod=[(0, 2), (1.2, 4), (3.4, 1)], cock=m.wave(1.5, 1, 0.3))
    return m.breathe(2)


CLIPS = [idle, elder_idle, style_1, style_2, rest, look_around, shoulder_ease, hand_fidget, elder_talk, glance_right, breath_reset, other_hand_relax, standing]
