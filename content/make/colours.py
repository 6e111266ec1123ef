"""The family's colours, for everything in and around the house."""
import numpy as np

COLOURS = dict(
    white="FFFDF6", ivory="FBF1DE", cream="F7E3C2", sand="E9CB9C", wheat="DDB67E",
    peach="F6BE92", apricot="EFA25F", terracotta="CB6A42", brick="B4563C", maroon="8A3A36",
    rose="E2938A", blush="F4C6BC", marigold="F7A823", saffron="F08A2C", mustard="D6A13C", lemon="F8DD86",
    fresh="93C35C", leaf="5F9F49", forest="3C6E47", sage="B0C7A2", mint="C4E3CC",
    teal="2E8F8B", aqua="84CBC5", sky="B2DCE8", blue="4F92CC", indigo="3F4F90", navy="2C3654",
    lilac="CBBBE0", plum="80507E",
    oak="D9A86E", teak="B57A46", walnut="7D4C2E", ebony="4A3024",
    stone="CDBFA9", pebble="A39E97", slate="636872", charcoal="383A42", ink="1E2026",
    steel="CBD0D4", brass="DCAE52", copper="C97F50", gold="F2BE45", soil="6F4C37", glass="CFE9F2",
)


def srgb(colour):
    if isinstance(colour, str):
        h = COLOURS.get(colour, colour)
        return np.array([int(h[i:i + 2], 16) / 255 for i in (0, 2, 4)])
    return np.asarray(colour, float)


def linear(colour):
    """Palette name, hex or sRGB triples as linear light."""
    c = srgb(colour)
    return np.where(c <= 0.04045, c / 12.92, ((c + 0.055) / 1.055) ** 2.4)


def blend(a, b, t):
    """Between two colours; t may be an array, then so is the answer. One colour is a tuple, so it can be a key."""
    a, b, t = srgb(a), srgb(b), np.asarray(t, float)[..., None]
    mixed = a * (1 - t) + b * t
    return mixed if mixed.ndim > 1 else tuple(mixed)
