"""What attendant and mechanics have in their hands."""
import numpy as np
from shapes import curve

BLACK, STEEL, ALLOY, RED, WOOD = "23262A", "B9C0C6", "DDE2E6", "C23A2B", "B98A55"


def rubber_hose(pen, path, r=.014):
    pen.tube(curve(path, 6), r, BLACK, "satin", 10)


def nozzle(model):
    """z points into the filler; the right hand closes round the grip."""
    pen = model.pen()
    body = [(0, .030, .035), (0, .033, .07), (0, .034, .12), (0, .031, .168)]
    pen.sweep(curve(body, 4), [(np.sin(a) * .026, np.cos(a) * .030) for a in np.linspace(0, 2 * np.pi, 18, endpoint=False)], RED, "gloss", size=curve([(.72, .8, 0), (1, 1, 0), (1, 1, 0), (.86, .86, 0)], 4)[:, :2])
    pen.tube(curve([(0, .034, .045), (0, .012, .004), (0, -.018, -.052), (0, -.038, -.088)], 5), np.linspace(.0205, .0185, 16), BLACK, "satin", 16)
    for k in range(5):                                     # rubber ribs, where the fingers lie
        t = .2 + .13 * k
        pen.tube([(0, .034 - .072 * t - .001, .045 - .133 * t + .002), (0, .034 - .072 * t + .001, .045 - .133 * t - .002)], .0214, "2E3237", "satin", 16)
    pen.tube(curve([(0, .004, .132), (0, -.045, .122), (0, -.090, .055), (0, -.099, -.020), (0, -.062, -.086)], 6), .0062, BLACK, "satin", 8)
    pen.tube(curve([(0, .008, .104), (0, -.026, .072), (0, -.052, -.010), (0, -.058, -.046)], 5), np.linspace(.0062, .0048, 16), ALLOY, "polish", 8)
    with pen.at(0, .0305, .162, tilt=90):
        pen.lathe([(.023, 0), (.027, .010), (.024, .020), (.0135, .024)], BLACK, "satin", 20)
    spout = curve([(0, .030, .178), (0, .030, .215), (0, .027, .29), (0, .020, .39)], 5)
    pen.tube(spout, np.linspace(.0128, .0106, len(spout)), STEEL, "polish", 16)
    pen.tube([(0, .0213, .374), (0, .0199, .3915)], .0112, BLACK, "satin", 14)
    pen.tube([(0, -.036, -.084), (0, -.052, -.113), (0, -.062, -.135)], [.017, .019, .0165], STEEL, "polish", 14)
    model.facts.update(grip=[0, -.002, -.022])


def pump_hose(model):
    """As it hangs at a pump: the pump's side is at z = 0, the nozzle's rest before it."""
    rubber_hose(model.pen(), [(.22, .25, -.10), (.225, .235, .0), (.235, .02, .105), (.215, -.42, .145), (.12, -.70, .20), (.025, -.56, .285), (.0, -.27, .325), (0, -.065, .318)])


def hammer(model):
    """For sheet metal. The handle goes up, the flat face looks ahead."""
    pen = model.pen()
    pen.lathe([(.0095, 0), (.0135, .004), (.0150, .035), (.0138, .080), (.0105, .140), (.0088, .235), (.0088, .262)], WOOD, "satin", 16)
    with pen.at(0, .27, 0, tilt=90):
        pen.lathe([(.0006, -.070), (.006, -.055), (.0085, -.020), (.0115, -.012), (.0115, .014), (.0085, .020), (.0085, .030), (.0155, .036), (.0165, .042), (.0165, .049), (0, .050)], STEEL, "polish", 20)
    model.facts.update(grip=[0, .075, 0])


MODELS = {"fuel-nozzle": nozzle, "pump-hose": pump_hose, "panel-hammer": hammer}
