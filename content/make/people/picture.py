"""The picture that a person wears: what the corners of a mesh are too far apart to say. Faces, irises, hair and cloth lie
in it side by side. It holds colours; the corners under it keep only the shade. What has no place in it wears a white spot.
Left and right share their halves, so no seam runs down a face."""
import io
import numpy as np
from PIL import Image, ImageDraw
from scipy.ndimage import distance_transform_edt, gaussian_filter1d, zoom
import complexion
import drapery
from head import step
from piece import linear, mix

WIDE, HIGH = 512, 512
BRIGHT = 1.15                                    # the picture is so much lighter: corners can only darken it
AREAS = dict(face=(0, 0, 256, 320), eye=(0, 324, 96, 420), hair=(100, 324, 256, 408), hand=(100, 412, 256, 512), white=(0, 424, 96, 512),
             top=(258, 0, 484, 300), arm=(258, 304, 484, 380), leg=(258, 384, 484, 512), border=(488, 0, 504, 512))
FINE = 3                                         # strokes are drawn so much larger
TURN, LOW, TOP = 2.6, -72.0, 204.0               # what a face's area holds: radians from ahead, and millimetres of height


def face_spot(p):
    """Where a place of the head lies in its area, 0 to 1; p in millimetres of head.py."""
    return np.c_[np.arctan2(np.abs(p[:, 0]), p[:, 2] + 2) / TURN, (TOP - p[:, 1]) / (TOP - LOW)]


class Picture:
    def __init__(self, person):
        self.person, self.head, self.face = person, person.head, person.head.face
        self.pixels, self.painted = np.ones((HIGH, WIDE, 3)), np.zeros((HIGH, WIDE), bool)
        self.spots = dict(face=face_spot, eye=self.eye_spot, hair=self.head.strand)
        self.put("face", self.paint_face(*self.size("face")))
        self.put("eye", self.paint_eye(*self.size("eye")))
        self.put("hair", self.paint_hair(*self.size("hair")))
        for area, cloth in (("top", drapery.trunk(*self.size("top"), person.hem, person.stripes)), ("arm", drapery.arm(*self.size("arm"), person.hem, person.stripes)), ("leg", drapery.leg(*self.size("leg")))):
            self.put(area, cloth[..., None])
        self.put("hand", complexion.hand(person.body, self.face.k["age"], *self.size("hand")))
        if person.woven:
            self.put("border", drapery.border(*self.size("border"), *person.woven) * BRIGHT)
        self.bleed()

    # ---- where cloth lies
    def top(self, p):
        s = self.person.body.s
        return np.c_[np.arctan2(np.abs(p[:, 0]), p[:, 2] + 0.004 * s) / np.pi, (drapery.TOP - p[:, 1] / s) / (drapery.TOP - drapery.LOW)]

    def along(self, p):
        """How far out on the arm, 0 to 1 at the wrist, and what lies beside its line."""
        j = self.person.joints
        at, wrist = j["RightUpperArm"], j["RightHand"]
        q, d = np.c_[np.abs(p[:, 0]), p[:, 1:]] - at, wrist - at
        t = q @ d / (d @ d)
        return t, q - t[:, None] * d

    def arm(self, p):
        t, off = self.along(p)
        up = np.array((0.64, 0.77, 0))
        return np.c_[t, np.abs(np.arctan2(off[:, 2], off @ up)) / np.pi]

    def leg(self, p):
        s, j = self.person.body.s, self.person.joints
        axis = [np.interp(p[:, 1], [j["Right" + n][1] for n in ("Foot", "LowerLeg", "UpperLeg")], [j["Right" + n][i] for n in ("Foot", "LowerLeg", "UpperLeg")]) for i in (0, 2)]
        return np.c_[(1.02 - p[:, 1] / s) / 1.0, np.abs(np.arctan2(np.abs(p[:, 0]) - axis[0], p[:, 2] - axis[1])) / np.pi]

    def cut(self, q):
        """Tops have their sleeves in an area of their own; of hands only the back is painted."""
        if q.area == "hand":
            a, b, c = (q.p[q.f[:, k]] for k in range(3))
            n = np.cross(b - a, c - a)
            back = n[:, 1] > 0.25 * np.linalg.norm(n, axis=1)
            parts = [q.keep(side) for side in (back, ~back)]
            parts[1].area = None
            return parts
        if q.area != "top" or q.spot is not None:
            return [q]
        t, off = self.along(q.p[q.f].mean(1))
        out = (t > 0.02) & (np.linalg.norm(off, axis=1) < 0.10 * self.person.body.s)
        parts = [q.keep(side) for side in (~out, out) if side.any()]
        if out.any():
            parts[-1].area = "arm"
        return parts

    @staticmethod
    def size(area):
        x0, y0, x1, y1 = AREAS[area]
        return x1 - x0, y1 - y0

    def put(self, area, colours):
        x0, y0, x1, y1 = AREAS[area]
        self.pixels[y0:y1, x0:x1], self.painted[y0:y1, x0:x1] = colours, True

    def bleed(self):
        """Areas run on into the gaps between them, and round the picture's sides: from afar a texel is a mean of many."""
        x0, y0, x1, y1 = AREAS["white"]
        self.painted[y0:y1, x0:x1] = True
        wide = np.pad(~self.painted, ((0, 0), (16, 16)), mode="wrap")
        y, x = distance_transform_edt(wide, return_distances=False, return_indices=True)[:, :, 16:-16]
        self.pixels = self.pixels[y, (x - 16) % WIDE]

    def at(self, q):
        """Where the corners of a piece lie in the whole picture, 0 to 1."""
        x0, y0, x1, y1 = AREAS[q.area or "white"]
        if not q.area:
            return np.tile(((x0 + x1) / 2 / WIDE, (y0 + y1) / 2 / HIGH), (len(q.p), 1))
        if q.area == "border":                               # runs on without end
            return (np.array((x0 + 1, 0)) + q.spot * (x1 - x0 - 2, HIGH)) / (WIDE, HIGH)
        if q.spot is not None:
            spot = q.spot
        elif q.area == "hand":
            spot = complexion.hand_spot(self.person.body, q.p)
        elif q.area in ("top", "arm", "leg"):
            spot = getattr(self, q.area)(q.p)
        else:
            spot = self.spots[q.area]((q.p - self.head.at) / self.head.unit)
        return (np.array((x0, y0)) + 2 + np.clip(spot, 0, 1) * (x1 - x0 - 4, y1 - y0 - 4)) / (WIDE, HIGH)

    def wash(self, q):
        """What the corners make of it, once they are shaded; before, `wash` holds the colours that the picture repeats."""
        told = q.wash * BRIGHT
        own = np.isnan(told)
        if own.any():
            told = np.where(own, self.seen(self.at(q)), told)
        wash = q.c / told
        return wash / np.maximum(wash.max(1, keepdims=True), 1)           # too light a colour keeps its hue

    def seen(self, uv):
        """The colours there."""
        x, y = np.clip((uv * (WIDE, HIGH)).astype(int), 0, (WIDE - 1, HIGH - 1)).T
        return self.pixels[y, x]

    def file(self):
        c = np.clip(self.pixels, 0, 1)
        c = np.where(c <= 0.0031308, c * 12.92, 1.055 * c ** (1 / 2.4) - 0.055)
        out = io.BytesIO()
        Image.fromarray(np.round(c * 255).astype("uint8")).save(out, "JPEG", quality=90, subsampling=0)
        return out.getvalue()

    # ---- faces
    def paint_face(self, wide, high):
        # where each texel lies on the head: few rays, and even steps between them
        u, v = np.meshgrid(np.linspace(0, 1, 66), np.linspace(0, 1, 82))
        a, y = u.ravel() * TURN, TOP - v.ravel() * (TOP - LOW)
        way, r = np.c_[np.sin(a), 0 * a, np.cos(a)], np.full(len(a), 30.0)
        for _ in range(60):
            r -= np.clip(self.face.joined(np.c_[0 * a, y, 0 * a - 2] + way * r[:, None]), -6, 6) * 0.85
        r = np.clip(r, 5, 140)
        p = (np.c_[0 * a, y, 0 * a - 2] + way * r[:, None]).reshape(82, 66, 3)
        p = np.stack([zoom(p[..., i], (high / 82, wide / 66), order=1, grid_mode=True, mode="nearest") for i in range(3)], -1).reshape(-1, 3)
        return self.hairs(complexion.look(self.head, p).reshape(high, wide, 3)) * BRIGHT

    def hairs(self, c):
        """Brows and the finest hair before the hairline, stroke by stroke."""
        high, wide = c.shape[:2]
        rng = np.random.default_rng(7)
        for strokes, colour, strong in complexion.strokes(self.head, rng):
            mask = Image.new("L", (wide * FINE, high * FINE))
            pen = ImageDraw.Draw(mask)
            for line, width in strokes:
                q = face_spot(line) * ((wide - 4) * FINE, (high - 4) * FINE) + 2 * FINE
                d = np.gradient(q, axis=0)
                d = np.c_[-d[:, 1], d[:, 0]] / np.maximum(np.linalg.norm(d, axis=1, keepdims=True), 1e-6)
                w = width * FINE * wide / (TURN * 78) * np.linspace(1, 0.25, len(q))[:, None] / 2
                pen.polygon([tuple(v) for v in np.r_[q + d * w, (q - d * w)[::-1]]], fill=int(255 * rng.uniform(0.65, 1)))
            on = np.asarray(mask.resize((wide, high), Image.BOX), float) / 255 * strong
            c = mix(c, colour, on)
        return c

    # ---- eyes
    def eye_spot(self, p):
        k = self.face.k
        s = np.where(p[:, :1] > 0, 1, -1)
        return (p[:, :2] - (k["eye_x"], k["eye_y"]) * np.c_[s, 1 + 0 * s]) / (2 * k["iris"] * 1.35) + 0.5

    def paint_eye(self, wide, high):
        """An iris with fibres, darker at its rim and lit from below, and the white around it."""
        iris = linear(self.head.paint["iris"])
        x, y = np.meshgrid((np.arange(wide) + 0.5 - 2) / (wide - 4) * 2 - 1, (np.arange(high) + 0.5 - 2) / (high - 4) * 2 - 1)
        x, y = x * 1.35, y * 1.35                            # in radii of the iris; y runs up, as on the head
        r, a = np.hypot(x, y), np.arctan2(y, x)
        rng = np.random.default_rng(3)
        fibres = gaussian_filter1d(rng.normal(size=360), 1.2, mode="wrap") * 2
        streak = np.interp(a % (2 * np.pi), np.linspace(0, 2 * np.pi, 360), fibres)
        low = step(0.55 - y * 0.75)
        c = iris * (0.55 + 1.9 * low + 0.30 * streak * step((r - 0.4) / 0.2))[..., None]
        c = mix(c, iris * (2.6, 2.2, 1.5), 0.45 * np.exp(-((r - 0.54) / 0.10) ** 2) * (0.3 + 0.7 * low))          # a warm ring round the pupil
        c = mix(c, iris * 0.14, step((r - 0.80) / 0.20) * 0.92)
        c = mix(c, linear("0a0605"), step((0.46 - r) / 0.06))
        white = linear("fbf4ea") * (0.86 + 0.10 * low)[..., None]
        return mix(c, white, step((r - 0.97) / 0.10)) * BRIGHT

    # ---- hair
    def paint_hair(self, wide, high):
        """Strands that run down the area, in locks of different widths."""
        rng = np.random.default_rng(11)
        rows = []
        for fine, soft in ((0.6, 0.17), (2.0, 0.20), (6.0, 0.17)):
            n = np.array([gaussian_filter1d(rng.normal(size=wide), fine, mode="nearest") for _ in range(5)])
            n = n / n.std() * soft
            rows.append(zoom(n, (high / 5, 1), order=1, grid_mode=True, mode="nearest"))
        d = np.clip(0.72 + sum(rows) * self.head.contrast, 0.3, 1.0)
        return np.repeat(d[..., None], 3, 2)
