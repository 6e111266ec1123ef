"""font.py <folder of the icon package's font> <names> <to>: a font whose letters are named as the icons are."""
import copy, json, sys
from fontTools import subset
from fontTools.ttLib import TTFont

package, names, to = sys.argv[1:]
codes = json.load(open(package + "/codepoints.json"))
wanted = open(names).read().split()

font = TTFont(package + "/lucide.ttf")
chosen = subset.Subsetter(subset.Options(glyph_names=True, layout_features=[], drop_tables=["GSUB", "GPOS", "GDEF"]))
chosen.populate(unicodes=[codes[name] for name in wanted])
chosen.subset(font)

# Letters may carry an icon's older name, and two names may stand for one letter.
letters, shapes, widths = font.getBestCmap(), font["glyf"], font["hmtx"]
order = font.getGlyphOrder()[:1]
glyphs, metrics = {order[0]: shapes[order[0]]}, {order[0]: widths[order[0]]}
for name in wanted:
    old = letters[codes[name]]
    glyphs[name] = copy.deepcopy(shapes[old])
    glyphs[name].recalcBounds(shapes)
    metrics[name] = (widths[old][0], glyphs[name].xMin)    # the package's own bearings would shift them all to the left
order += wanted
font.setGlyphOrder(order)
shapes.glyphs, shapes.glyphOrder, widths.metrics = glyphs, order, metrics
for table in font["cmap"].tables:
    table.cmap = {codes[name]: name for name in wanted if codes[name] in table.cmap}
font["post"].extraNames, font["post"].mapping = [], {}
font.save(to)
