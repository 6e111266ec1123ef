"""What hangs in the house. Pictures of the two lower floors share one sheet, those of the upper ones another, and the
photographs a third, so that a room draws its walls in one go."""
SHEETS = dict(below=2048, above=2048, photographs=1024)
HANGING = {}


def hangs(sheet, w, h, mount=0, fine=1.0):
    """In centimetres; `mount`: the width of the card round it; `fine`: how much closer one looks than at the others."""
    def take(draw):
        assert draw.__name__ not in HANGING, draw.__name__
        HANGING[draw.__name__] = dict(sheet=sheet, w=w, h=h, mount=mount, fine=fine, draw=draw)
        return draw
    return take
