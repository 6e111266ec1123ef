"""What hangs in the house. Pictures of the two lower floors share one sheet, those of the upper ones another, and the
photographs a third, so that a room draws its walls in one go. Carpets, covers and painted doors have theirs too."""
SHEETS = dict(below=2048, above=2048, photographs=1024, mirrors=768, woven=1536)
HANGING = {}


def hangs(sheet, w, h, mount=0, fine=1.0, share=(1, 1)):
    """In centimetres; `mount`: the width of the card round it; `fine`: how much closer one looks than at the others; `share`:
    what of its width and height is drawn, when the rest is the same turned round."""
    def take(draw):
        assert draw.__name__ not in HANGING, draw.__name__
        HANGING[draw.__name__] = dict(sheet=sheet, w=w, h=h, mount=mount, fine=fine, share=share, draw=draw)
        return draw
    return take
