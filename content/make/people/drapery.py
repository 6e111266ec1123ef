"""What cloth shows from near, drawn on a person's picture: folds, seams, weave and woven borders."""
import numpy as np
from scipy.interpolate import PchipInterpolator
from scipy.ndimage import gaussian_filter
from head import step
from piece import linear, mix

MEAN = 0.88                                    # how light cloth is there between its folds
TOP, LOW = 1.53, 0.50                          # heights that a top may cover, of the adult's metres
# Folds as (places from ahead, 0, to behind, 1, and heights), width in centimetres and depth.
TRUNK = [([(.42, 1.34), (.24, 1.28), (.07, 1.25)], 1.5, 1.0), ([(.42, 1.31), (.29, 1.20), (.17, 1.11)], 1.6, .9), ([(.44, 1.27), (.37, 1.15), (.31, 1.03)], 1.6, .7),
         ([(.50, 1.10), (.32, 1.055), (.13, 1.075)], 1.7, .9), ([(.49, 1.035), (.34, .995), (.19, 1.02)], 1.5, .9), ([(.48, .97), (.30, .945), (.10, .985)], 1.7, .7),
         ([(.59, 1.34), (.76, 1.25), (.93, 1.21)], 1.7, .9), ([(.58, 1.30), (.69, 1.16), (.79, 1.05)], 1.7, .9), ([(.54, 1.08), (.72, 1.03), (.93, 1.055)], 1.7, 1.0),
         ([(.54, .995), (.75, .965), (.96, 1.0)], 1.6, .8)]
# The same along an arm, 0 to 1, and round it from its top, 0, to below, 1.
ARM = [([(.06, .75), (.13, .45), (.24, .25)], 1.2, .8), ([(.10, .95), (.20, .65), (.33, .45)], 1.2, .8), ([(.44, .95), (.47, .6), (.43, .25)], 1.1, 1.0), ([(.52, .95), (.53, .55), (.58, .2)], 1.1, 1.0),
       ([(.61, .9), (.64, .5), (.62, .15)], 1.2, .7), ([(.80, .9), (.84, .5), (.81, .1)], 1.0, .8), ([(.90, .9), (.91, .5), (.94, .1)], .9, .9)]
# And down a leg, 0 to 1, round it from ahead, 0, to behind, 1; its inner and its outer side are the same.
LEG = [([(.07, .52), (.10, .28), (.16, .06)], 1.5, .8), ([(.10, .55), (.15, .30), (.24, .12)], 1.5, .7), ([(.49, .05), (.51, .35), (.48, .7)], 1.5, .8), ([(.55, .10), (.56, .45), (.53, .85)], 1.4, .9),
       ([(.46, .95), (.49, .70), (.52, .50)], 1.4, .8), ([(.84, .05), (.86, .4), (.83, .9)], 1.2, .9), ([(.90, .1), (.89, .5), (.92, .95)], 1.2, 1.0), ([(.95, .0), (.96, .5), (.945, .95)], 1.0, .9)]


def pressed(wide, high, size, folds, extra=0.0):
    """Folds lit from above. size: metres that the area covers; folds run through places from 0 to 1."""
    x, y = np.meshgrid((np.arange(wide) + 0.5) / wide * size[0], (np.arange(high) + 0.5) / high * size[1])
    h = np.zeros((high, wide)) + extra
    for line, width, deep in folds:
        pts = np.asarray(line, float) * size
        c = PchipInterpolator(np.linspace(0, 1, len(pts)), pts)(np.linspace(0, 1, 24))
        d = np.hypot(x[..., None] - c[:, 0], y[..., None] - c[:, 1])
        i = d.argmin(2)
        h += deep * np.exp(-(d.min(2) / (width * 0.01)) ** 2) * np.sin(np.pi * (i / 23 * 0.9 + 0.08)) ** 0.8
    down, aside = np.gradient(h, size[1] / high, size[0] / wide)
    d = MEAN * (1 + 0.0016 * (down + 0.35 * aside) + 0.04 * h)
    grain = np.random.default_rng(2).normal(size=h.shape)
    return np.clip(d * (1 + 0.020 * grain + 0.012 * gaussian_filter(grain, (0.4, 2.0))), 0.4, 1)


def line(at, places, width, depth):
    """A seam: a thin dark line with a light one beside it."""
    d = (at - places) / width
    return 1 - depth * np.exp(-d * d) + 0.4 * depth * np.exp(-(d - 1.8) ** 2)


def striped(across, gap):
    """Thin stripes at even steps, a little darker than their cloth."""
    off = np.abs((across / gap + 0.5) % 1 - 0.5) * gap
    return 1 - 0.17 * step(1.6 - off / 0.0022)


def trunk(wide, high, hem, stripes=0):
    place = lambda fold: ([(u, (TOP - y) / (TOP - LOW)) for u, y in fold[0]], *fold[1:])
    u, v = np.meshgrid((np.arange(wide) + 0.5) / wide, (np.arange(high) + 0.5) / high)
    y = TOP - v * (TOP - LOW)
    flutes = 0.9 * step((0.93 - y) / 0.3) * np.sin(2 * np.pi * (6.5 * u + 0.5 * np.sin(5 * u)) + 1.5 * y)
    d = pressed(wide, high, (0.48, TOP - LOW), [place(f) for f in TRUNK], flutes)
    d *= line(u, 0.5, 0.006, 0.16)
    if stripes:
        d *= striped(u * 0.48, stripes)
    return d * line(y, hem[0] + 0.020, 0.0035, 0.26) if hem else d


def arm(wide, high, hem, stripes=0):
    u, v = np.meshgrid((np.arange(wide) + 0.5) / wide, (np.arange(high) + 0.5) / high)
    d = pressed(wide, high, (0.54, 0.16), ARM) * line(v, 0.93, 0.03, 0.16)
    if stripes:
        d *= striped(v * 0.18, stripes)
    return d * line(u, hem[1] / 2 - 0.034, 0.005, 0.26) if hem else d


def leg(wide, high):
    u, v = np.meshgrid((np.arange(wide) + 0.5) / wide, (np.arange(high) + 0.5) / high)
    return pressed(wide, high, (1.0, 0.22), LEG) * line(v, 0.5, 0.02, 0.22)


def mean(colour, thread):
    """What a woven border looks like from afar."""
    return linear(colour) * 0.66 + linear(thread) * 0.34


def border(wide, high, colour, thread, repeats=8):
    """A woven border that runs on without end downwards: lines at its edges and leaves between."""
    u, v = np.meshgrid((np.arange(wide) + 0.5) / wide * 2 - 1, (np.arange(high) + 0.5) / high * repeats % 1 * 2 - 1)
    on = (np.abs(np.abs(u) - 0.84) < 0.07) | (np.abs(np.abs(u) - 0.62) < 0.035)
    on |= (np.abs(u) / 0.44 + np.abs(v) / 0.62 < 1) & ~((np.abs(u) / 0.44 + np.abs(v) / 0.62 < 0.62) & (np.abs(u) / 0.44 + np.abs(v) / 0.62 > 0.34))
    on |= np.hypot(u * 0.8, (np.abs(v) - 1) * 1.4) < 0.20
    soft = gaussian_filter(on.astype(float), 0.5, mode=("wrap", "nearest"))
    return mix(np.tile(linear(colour), (high, wide, 1)), linear(thread), soft)
