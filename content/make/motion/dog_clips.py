"""What Pibo does. Speeds are those at which the game plays walk and run at their own pace."""
import numpy as np
from curves import curve, ring
from dog_body import Motion

WALK, RUN = 0.40, 0.90


def gait(m, speed, ground, phases, height, bow, ahead):
    """phases: when each paw lands; ground: share of the cycle on the ground; height, bow (of wrist or heel, over
    the phase) and ahead: for fore and hind legs."""
    m.speed = speed
    stride = speed * m.length
    for leg, at in phases.items():
        p = np.mod(m.t / m.length - at, 1)
        fore = leg.endswith("F")
        a, rise = ahead[not fore], height[not fore]
        front, rear = a + stride * ground / 2, a - stride * ground / 2
        keys = [(u * ground, (0, front - stride * ground * u)) for u in np.linspace(0, 1, 13)]
        air = 1 - ground
        keys += [(ground + air * .30, (rise * .95, rear + (front - rear) * .18)), (ground + air * .62, (rise * .8, rear + (front - rear) * .74)),
                 (ground + air * .90, (rise * .16, front + .012))]
        path = ring(keys, p)
        path = np.where((p <= ground)[:, None], np.stack([0 * p, front - stride * p], -1), path)
        up = np.maximum(path[:, 0], 0)
        b = curve(bow[not fore], p, 1.0)
        m.set(**{leg + "_z": path[:, 1], leg + "_up": up, leg + "_bow": b, leg + "_flex": np.clip(b, 0, 90) * np.clip((up - .008) / .045, 0, 1)})
    return m


def wag(m, size, times, at=0.0):
    return m.set(wag=m.wave(size, times, at))


def pant(m, times, size=6, middle=9):
    return m.set(jaw=m.wave(size / 2, times, 0, middle))


def walk():
    m = Motion("Walk", 1.2667, loops=True)
    w = m.wave
    m.set(side=w(.010, 1, .62), lift=w(.005, 2, .12, -.012), turn=w(4, 1, .0), tilt=w(3.5, 1, .2), curve=-w(7, 1, .02), twist=-w(4, 1, .22),
          bend=w(1.5, 2, .3),
          neck=w(3.5, 2, .42, 10), swing=w(2, 1, .5), nod=w(2.5, 2, .5, 3), tail=8, curl=6, ears=w(3, 2, .45, 4))
    gait(m, WALK, .66, dict(LH=0, LF=.25, RH=.5, RF=.75), (.050, .032),
         ([(0, -6), (.1, 0), (.45, 4), (.62, 22), (.70, 50), (.80, 74), (.90, 30), (.96, 0)],
          [(0, -4), (.12, 0), (.45, 8), (.62, 28), (.72, 46), (.84, 26), (.95, 0)]), (0.028, 0.0))
    wag(m, 13, 2, .1)
    return pant(m, 4)


def run():
    """A springy trot: legs swing in diagonal pairs."""
    m = Motion("Run", 0.8667, loops=True)
    w = m.wave
    m.set(lift=w(.014, 2, .96, -.016), lean=w(1.2, 2, .2), turn=w(2, 1, .0), curve=-w(4, 1, .0), tilt=w(2, 1, .15), bend=w(2.5, 2, .1),
          neck=w(2.5, 2, .2, 2), nod=w(2.5, 2, .15, 2), tail=4, curl=10, ears=w(7, 2, .25, 12), flop=w(9, 2, .4, 4))
    gait(m, RUN, .42, dict(LH=0, RF=.02, RH=.5, LF=.52), (.085, .048),
         ([(0, -8), (.06, 0), (.25, 4), (.40, 34), (.52, 82), (.66, 96), (.82, 40), (.94, -6)],
          [(0, -6), (.07, 0), (.25, 8), (.41, 38), (.55, 50), (.75, 30), (.93, -2)]), (0.038, -0.01))
    wag(m, 10, 2, .1)
    return pant(m, 3, 8, 14)


def stood(m):
    return m.set(neck=0, nod=2, tail=6, curl=8, LF_z=.012, RF_z=-.010, LH_z=-.016, RH_z=.012)


def idle():
    m = stood(Motion("Idle", 6, loops=True, soft=2))
    m.set(side=[(0, 0), (1.5, .008), (3.2, .007), (4.6, -.008)], tilt=[(0, 0), (1.6, 2.2), (3.2, 2), (4.7, -2.2)], lift=m.wave(.002, 3, 0, -.004),
          bend=m.wave(.8, 3, .1),
          face=[(0, 0), (0.7, 3), (1.1, 26), (2.3, 24), (2.8, 2), (3.6, -5), (3.95, -30), (4.9, -27), (5.4, -2)],
          nod=[(0, 3), (1.1, -3), (2.4, -2), (3.2, 7), (4, 1), (5, 0)], cock=[(0, 0), (1.2, 5), (2.4, 3), (4.1, -9), (5, -7), (5.5, 0)],
          ears=[(0, 0), (1.0, 0), (1.2, -12), (2.3, -9), (2.9, 4), (3.9, -10), (4.9, -8), (5.4, 0)],
          twitch=[(0, 0), (3.05, 0), (3.14, 16), (3.24, -7), (3.34, 10), (3.5, 0)])
    m.set(late=.15, swing=[(0, 0), (1.2, 10), (2.3, 9), (2.9, 0), (4.1, -12), (5, -10), (5.5, 0)],
          curve=[(0, 0), (1.3, 2), (2.4, 2), (3, 0), (4.2, -2), (5, -2), (5.6, 0)])
    m.set(wag=m.wave(1, 9) * (9 + m.wave(7, 1, .25)))
    return pant(m, 15, 7, 11)


def alert():
    """Head high, ears up, the whole rear wags along."""
    m = stood(Motion("Alert", 2.4, loops=True))
    w = m.wave
    m.set(neck=w(2, 2, .2, -11), nod=w(2.5, 2, .1, -7), cock=[(0, -8), (.9, -8), (1.25, 10), (2.05, 10)], ears=-14, flop=-9, tail=20, curl=14,
          lift=w(.005, 4, .1, -.006), ahead=.006, bend=-1,
          turn=w(2.6, 8, .25), curve=-w(3.2, 8, .25), side=w(.004, 8, .3), wag=w(34, 8, 0))
    for leg, at in (("RF", .3), ("LF", 1.5)):       # treads from paw to paw
        m.set(**{leg + "_up": [(0, 0), (at, 0), (at + .13, .030), (at + .27, 0)], leg + "_bow": [(0, 0), (at, 0), (at + .13, 34), (at + .3, 0)]})
    return pant(m, 8, 8, 13)


def sniff():
    """Nose along the ground in small arcs, with short breaths."""
    m = stood(Motion("Sniff", 4, loops=True))
    w = m.wave
    m.set(lean=11, lift=-.012, bend=9, neck=w(2.5, 2, .3, 92), swing=[(0, 0), (.8, 15), (1.5, 8), (2.3, -13), (3.2, -16)],
          face=[(0, 0), (.9, 20), (1.6, 10), (2.4, -16), (3.3, -19)], nod=w(3, 3, .2, 52), cock=w(4, 1, .1), steady=.9,
          jaw=w(.8, 14, 0, 1), ears=w(2, 4, .1, 6), flop=10, tail=12, curl=12, F_bow=6, LF_z=.045, RF_z=-.005, ahead=.008)
    m.add(nod=w(.9, 14, 0))
    return wag(m, 11, 4)


def sitting(m, up=0.0, ahead=0.0):
    """Rump on the ground, chest high on straight forelegs."""
    m.set(lean=-41, lift=-.262 + up, ahead=.035 + ahead, bend=4, neck=19, nod=3, tail=-62, curl=-4, steady=.95)
    m.set(F_up=up, F_z=-.055 + ahead, F_x=-.008, H_up=up, H_z=.125 + ahead, H_x=.030, H_bow=-52)
    return m


def sit():
    m = sitting(Motion("Sit", 6, loops=True, soft=2))
    w = m.wave
    m.add(lift=w(.002, 3, 0), neck=w(1, 3, .3))
    m.set(face=[(0, 0), (.9, 2), (1.3, 24), (2.6, 22), (3.1, 0), (4.0, -26), (5.2, -22), (5.7, 0)], nod=[(0, 3), (1.3, -3), (2.6, -2), (4, 5), (5.4, 2)],
          cock=[(0, 0), (1.4, 6), (2.5, 4), (4.2, -8), (5.3, -4)], ears=w(5, 2, .2, 4), wag=w(9, 5))
    return pant(m, 15, 7, 12)


def lie():
    """On his belly, the chin low between the forelegs."""
    m = Motion("Lie", 6, loops=True, soft=2)
    w = m.wave
    m.set(lift=w(.003, 2, 0, -.300), lean=-8, bend=w(1, 2, .05, 1), neck=72, nod=w(1, 2, .1, 6), face=[(0, 8), (3, 11), (6, 8)], cock=5,
          tail=30, curl=45, ears=10, flop=8, steady=.9, jaw=0)
    return m.set(F_z=.17, F_x=.012, F_bow=-70, H_z=.16, H_x=.050, H_bow=-72)


def ride():
    """On the seat of a car, whose cushion lies 0.11 m above the figure's place."""
    m = sitting(Motion("PetRide", 5, loops=True, soft=2), .11, .10)
    w = m.wave
    m.add(side=w(.005, 2, .1), lift=w(.002, 5, 0), neck=w(1.5, 2, .3))
    m.set(twist=w(2, 2, .1), face=[(0, 0), (.6, 0), (1.0, 32), (2.2, 34), (2.6, 6), (3.3, -14), (4.3, -10)],
          nod=[(0, 2), (1.0, -5), (2.2, -5), (2.7, 4), (4, -2)], cock=[(0, 0), (1.1, 5), (2.2, 4), (3.4, -7), (4.3, -5)],
          ears=w(5, 3, .2, 6), flop=w(6, 5, .1, 2), wag=w(10, 6))
    return pant(m, 13, 7, 13)


def ride_paw():
    """Seated, a paw is offered and held out until 1.5 s."""
    m = sitting(Motion("PetRidePaw", 2), .11, .10)
    z, up = m.c["RF_z"][0], m.c["RF_up"][0]
    m.set(RF_up=[(0, up), (.12, up), (.42, up + .245), (.62, up + .225), (.82, up + .25), (1.02, up + .225), (1.25, up + .245), (1.45, up + .23),
                 (1.8, up)],
          RF_z=[(0, z), (.12, z), (.30, z + .05), (.45, z + .15), (1.45, z + .15), (1.62, z + .07), (1.8, z)],
          RF_bow=[(0, 0), (.1, 0), (.3, 44), (.5, -38), (1.4, -38), (1.6, 30), (1.8, 0)],
          RF_flex=[(0, 0), (.3, 40), (.5, -20), (1.4, -20), (1.65, 20), (1.8, 0)],
          tilt=[(0, 0), (.35, -5), (1.5, -5), (1.85, 0)], side=[(0, 0), (.35, -.014), (1.5, -.014), (1.85, 0)],
          cock=[(0, 0), (.4, 13), (1.3, 12), (1.8, 0)], nod=[(0, 3), (.4, -6), (1.4, -4), (1.85, 3)], face=[(0, 0), (.4, 8), (1.4, 8), (1.8, 0)],
          ears=[(0, 4), (.35, -12), (1.4, -10), (1.85, 4)], wag=m.wave(24, 6))
    return pant(m, 5, 7, 13)


def high_five():
    """Sits down, slaps the air with a paw held up from 0.9 to 1.5 s, and is up again."""
    m, seat = stood(Motion("PetHighFive", 2.4)), sitting(Motion("", 2.4))
    for k in m.c:
        a, b = m.c[k][0], seat.c[k][0]
        if abs(a - b) > 1e-6 and not k.endswith(("_x", "_z")):
            m.set(**{k: [(0, a), (.05, a), (.50, b), (1.72, b), (2.25, a), (2.4, a)]})
    for leg, at in (("LH", .08), ("RH", .18), ("LF", .26), ("RF", .34)):       # paws find their place one by one, and back again
        away, home = ({k: x.c[f"{leg}_{k}"][0] for k in ("x", "z")} for x in (seat, m))
        m.step(leg, at, at + .16, .018, **away).step(leg, at + 1.72, min(at + 1.88, 2.3), .018, **home)
    m.add(RF_up=[(0, 0), (.48, 0), (.68, .15), (.90, .40), (1.02, .375), (1.2, .405), (1.45, .39), (1.66, .12), (1.82, 0)],
          RF_z=[(0, 0), (.50, 0), (.68, .06), (.92, .17), (1.02, .20), (1.45, .18), (1.66, .07), (1.78, 0)])
    m.set(RF_bow=[(0, 0), (.42, 0), (.62, 55), (.9, -105), (1.45, -105), (1.66, 20), (1.84, 0)],
          RF_flex=[(0, 0), (.42, 0), (.62, 50), (.9, -80), (1.45, -80), (1.66, 20), (1.84, 0)])
    m.add(tilt=[(0, 0), (.5, 0), (.8, -7), (1.5, -7), (1.8, 0)], side=[(0, 0), (.5, 0), (.8, -.02), (1.5, -.02), (1.8, 0)],
          lean=[(0, 0), (.6, 0), (.92, -7), (1.5, -6), (1.8, 0)], neck=[(0, 0), (.6, 0), (.92, -6), (1.5, -5), (1.8, 0)])
    m.set(nod=[(0, 2), (.3, 8), (.85, -14), (1.45, -12), (1.9, 5), (2.4, 2)], cock=[(0, 0), (.7, 0), (.95, -10), (1.5, -8), (2, 0)],
          ears=[(0, 0), (.4, 6), (.9, -13), (1.5, -11), (2.1, 0)], wag=m.wave(26, 8))
    return pant(m, 6, 8, 14)


def leap(m, crouch, off, on, height, end, early=0.0):
    """The hips' height on the way through the air, with the legs gathered and stretched."""
    air = np.clip((m.t - off) / (on - off), 0, 1)
    m.add(lift=[(0, 0), (crouch, -.105), (off, .012), (on, .0), (on + .13, -.085), (end, 0)])
    m.c["lift"] = m.c["lift"] + height * 4 * air * (1 - air)
    m.set(F_air=[(0, 0), (off - .15, 0), (off - .04, 1), (on - .07, 1), (on - .01, 0), (end, 0)],
          H_air=[(0, 0), (off - early, 0), (off + .08 - early, 1), (on - .04, 1), (on + .01, 0), (end, 0)])
    return m


def jump():
    """All four paws leave the ground at 0.42 s and are back at 0.98 s."""
    m = stood(Motion("PetJump", 1.65, soft=.8))
    leap(m, .26, .42, .98, .40, 1.45)
    m.add(lean=[(0, 0), (.26, 6), (.42, -20), (.62, -9), (.98, 13), (1.12, 3), (1.4, 0)],
          bend=[(0, 0), (.26, 8), (.44, -9), (.68, 9), (.98, -2), (1.12, 6), (1.4, 0)],
          neck=[(0, 0), (.26, 12), (.45, -8), (.98, 4), (1.14, 10), (1.4, 0)])
    m.add(F_up=[(0, 0), (.22, 0), (.33, .07), (.42, .06), (.64, .15), (.86, .06), (.98, 0)],
          F_z=[(0, 0), (.42, 0), (.64, -.02), (.82, .04), (.93, 0)], F_bow=[(0, 0), (.36, 0), (.48, 40), (.66, 96), (.88, 10), (.98, 0)],
          H_up=[(0, 0), (.42, 0), (.52, -.015), (.72, .085), (.9, .03), (.98, 0)], H_z=[(0, 0), (.47, 0), (.56, -.06), (.72, .05), (.86, .03),
                                                                                        (.94, 0)], H_bow=[(0, 0), (.3, 0), (.44, 40), (.60, 48),
                                                                                        (.72, 22), (.98, 0)])
    m.set(nod=[(0, 2), (.26, -12), (.6, -6), (.98, 6), (1.3, -4), (1.65, 2)], ears=[(0, 0), (.26, 12), (.5, 20), (.75, -16), (1.0, 16), (1.3, -8),
                                                                                    (1.6, 0)], flop=[(0, 0), (.45, 24), (.75, -20), (1.02, 26),
                                                                                    (1.3, 0)],
          tail=[(0, 6), (.26, -10), (.5, -18), (.8, 26), (1.1, 12), (1.6, 6)], wag=m.wave(1, 7) * np.interp(m.t, (0, .3, 1, 1.2, 1.65),
                                                                                                            (8, 4, 8, 30, 10)))
    return pant(m, 4, 7, 13)


def flip():
    """Backwards once round: off at 0.50 s, on the paws again at 1.28 s."""
    m = stood(Motion("PetFlip", 2.1, soft=.8))
    leap(m, .30, .50, 1.28, .62, 1.8, .07)
    u = np.clip((m.t - .44) / (1.30 - .44), 0, 1)
    m.set(spin=-360 * (u * u * (3 - 2 * u) * .55 + u * .45) * (u > 0))
    m.add(lean=[(0, 0), (.30, 4), (.46, -24), (.62, -8), (1.15, 0), (1.28, 8), (1.45, 3), (1.8, 0)],
          bend=[(0, 0), (.30, 9), (.50, -12), (.80, 20), (1.08, 14), (1.28, 0), (1.42, 7), (1.8, 0)],
          neck=[(0, 0), (.3, 14), (.5, -16), (.85, 10), (1.28, 0), (1.44, 12), (1.8, 0)])
    m.add(F_up=[(0, 0), (.30, 0), (.41, .06), (.5, .06), (.8, .15), (1.1, .10), (1.28, 0)], F_z=[(0, 0), (.46, 0), (.8, -.05), (1.08, .03), (1.2, 0)],
          F_bow=[(0, 0), (.44, 0), (.62, 70), (.95, 92), (1.16, 10), (1.28, 0)],
          H_up=[(0, 0), (.5, 0), (.6, -.01), (.85, .15), (1.1, .07), (1.28, 0)], H_z=[(0, 0), (.54, 0), (.63, -.05), (.85, .07), (1.2, 0)],
          H_bow=[(0, 0), (.38, 0), (.52, 42), (.85, 20), (1.28, 0)])
    m.set(steady=[(0, .85), (.34, .85), (.46, 0), (1.22, 0), (1.36, .85)], nod=[(0, 2), (.3, -14), (.5, -18), (.85, 8), (1.28, -4), (1.5, 6),
                                                                                (1.9, 2)], ears=[(0, 0), (.3, 10), (.6, 22), (1.1, 18), (1.4, -4),
                                                                                (1.8, 0)], flop=[(0, 0), (.55, 20), (1.1, 12), (1.35, 24), (1.7, 0)],
          tail=[(0, 6), (.3, -12), (.6, -26), (1.1, -20), (1.4, 22), (2, 6)], wag=m.wave(1, 9) * np.interp(m.t, (0, .3, 1.3, 1.5, 2.1),
                                                                                                           (8, 0, 0, 30, 10)))
    return pant(m, 5, 7, 13)


CLIPS = [idle, alert, sniff, sit, lie, walk, run, ride, jump, high_five, flip, ride_paw]
