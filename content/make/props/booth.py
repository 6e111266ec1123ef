"""What lies and stands in a cracker booth: the firecrackers themselves, in the booth's own space. Its middle stays free, for
the seller's elbows."""
import crackers

SHELVES, BACK, COUNTER = (0.6, 1.22, 1.84), -1.36, 1.0    # heights of boards; the middle of the shelves; the counter's height


class Stand:
    """Passes as the model of one firecracker, and puts all that it draws in its place."""

    def __init__(self, model, x, y, z, yaw=0, tilt=0):
        self.model, self.place, self.facts = model, (x, y, z, yaw, tilt), {}

    def pen(self, child=None, at=(0, 0, 0)):
        pen = self.model.pen()
        with pen.at(*self.place), pen.at(*at):
            placed = pen.m
        pen.m = placed
        return pen


def row(model, names, left, right, y, z, deep=1, step=0.11, yaw=0):
    """Evenly from left to right, in so many ranks from front to back."""
    for i, name in enumerate(names):
        x = left + (right - left) * (i + 0.5) / len(names)
        for rank in range(deep): crackers.MODELS[name](Stand(model, x + 0.012 * (rank % 2), y, z - rank * step, yaw + 7 * ((i * 5 + rank * 3) % 5 - 2)))


def packets(model, prints, left, right, y, z, size, high=1):
    """Closed cartons side by side, and upon each other."""
    w, h, d = size
    count = int((right - left) / (w + 0.012))
    for i in range(count):
        for k in range(high - (i * 7 + 3) % 5 // 4):          # here and there one is sold
            stand = Stand(model, left + (i + 0.5) * (right - left) / count, y + k * h, z, 3 * ((i * 3 + k * 5) % 5 - 2))
            name = prints[(i + k * 2) % len(prints)]
            crackers.Paper(stand).box(w, h, d, name, top=name, top_part=(0.25, 0.1, 0.75, 0.9))


def goods(model):
    low, middle, high = SHELVES
    row(model, ["skycake-50", "skycake-25", "skycake-50", "skycake-10", "skycake-25", "skycake-50", "skycake-25", "skycake-50"], -2.18, 2.18, low, BACK + 0.04)
    packets(model, ["cake-25", "cake-10"], -2.15, 2.15, low + 0.25, BACK - 0.02, (0.27, 0.13, 0.2))
    packets(model, ["anar-1", "anar-3", "anar-2"], -0.95, 0.95, middle, BACK - 0.12, (0.2, 0.16, 0.14), 2)
    packets(model, ["rocket-1", "rocket-4"], -2.18, -1.0, middle, BACK - 0.12, (0.22, 0.17, 0.14), 2)
    packets(model, ["rocket-3", "rocket-5"], 1.0, 2.18, middle, BACK - 0.12, (0.22, 0.17, 0.14), 2)
    row(model, ["skyshot-1", "skyshot-4", "skyshot-2", "skyshot-1"], -2.15, -1.0, middle, BACK + 0.12)
    row(model, ["fountain-3", "fountain-2", "fountain-1", "fountain-3", "fountain-1", "fountain-2", "fountain-3"], -0.95, 0.95, middle, BACK + 0.12)
    row(model, ["skyshot-2", "skyshot-5", "skyshot-4"], 1.0, 2.15, middle, BACK + 0.1)
    row(model, ["peacock-sweep", "rocket-1", "peacock-parallel", "rocket-4", "peacock-mix", "rocket-5", "peacock-sweep"], -2.2, 2.2, high, BACK - 0.04)
    packets(model, ["bomb-red", "bomb-green", "bomb-blue", "bomb-pink"], 0.42, 2.2, COUNTER, 0.62, (0.18, 0.075, 0.12), 2)
    packets(model, ["chain-red", "chain-mixed", "bomb-gold"], -2.2, -0.62, COUNTER, 0.62, (0.2, 0.06, 0.13), 3)
    row(model, ["bomb-14", "bomb-13", "bomb-7", "bomb-12", "bomb-9", "bomb-10", "bomb-8", "bomb-6"], 0.42, 2.2, COUNTER, 0.82)
    row(model, ["spinner-2", "spinner-1", "bomb-11", "bomb-4", "bomb-3", "bomb-1"], -2.2, -0.62, COUNTER, 0.84)
    row(model, ["bomb-4", "fountain-1", "bomb-9", "bee-cracker", "bomb-3", "spinner-1", "bomb-10", "bee-cracker", "bomb-12", "fountain-1", "bomb-4"], -2.0, 2.0, COUNTER, 1.05)
    for x in (-2.0, 2.0): crackers.MODELS["24-shots-chain"](Stand(model, x, 2.46, 1.16, 0, 90))


MODELS = {"cracker-goods": goods}
