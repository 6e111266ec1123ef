"""What a clip is before it is cut: named controls with one value a frame."""
import numpy as np
from curves import RATE, curve, soften
from maths import quats


class Controls:
    """Controls are set by numbers, by keys [(time, value)] or by one value for each frame."""

    def __init__(self, name, seconds, loops, soft, controls):
        self.name, self.loops, self.soft = name, loops, soft
        self.length, self.frames = seconds, int(np.ceil(seconds * RATE - 0.01))
        self.t = np.linspace(0, seconds, self.frames + 1)
        self.c = {k: np.full(len(self.t), float(v)) for k, v in controls.items()}
        self.speed = 0        # metres a second that its steps cover
        self.carried = 0      # metres ahead that the game moves the body besides
        self.notes = {}       # what the limbs missed, for check.py

    def values(self, v, late=0.0):
        if isinstance(v, list):
            v = curve(v, self.t - late, self.length if self.loops else 0)
            return soften(v, self.soft, self.loops)
        if isinstance(v, tuple):
            return np.tile(np.array(v, float), (len(self.t), 1))
        return np.broadcast_to(np.asarray(v, float), self.t.shape if np.ndim(v) < 2 else np.shape(v)).copy()

    def set(self, late=0.0, **controls):
        """Short names may stand for several controls (see `named`); `late` shifts keys, so that a part follows."""
        for k, v in controls.items():
            for name in self.named(k):
                self.c[name] = self.values(v, late)
        return self

    def add(self, late=0.0, **controls):
        for k, v in controls.items():
            for name in self.named(k):
                self.c[name] = self.c[name] + self.values(v, late)
        return self

    def step(self, side, start, end, height=0.03, **to):
        """Lifts a foot, and only while it is up does it move on, to new x, z, yaw or splay."""
        u = np.clip((self.t - start) / (end - start), 0, 1)
        ease = np.clip((u - 0.1) / 0.8, 0, 1)
        ease = ease ** 3 * (10 - 15 * ease + 6 * ease ** 2)
        for k, v in to.items():
            c = self.c[f"{side}_{k}"]
            self.c[f"{side}_{k}"] = c + (v - c) * ease
        self.c[side + "_up"] = self.c[side + "_up"] + height * np.sin(np.pi * u) ** 1.5
        return self

    def then(self, other):
        """Goes on with what begins where this one ends."""
        both = {}
        for k in self.c.keys() | other.c.keys():
            a, b = self.c.get(k), other.c.get(k)
            a = np.repeat(b[:1], len(self.t), 0) if a is None else a      # a hand that only one of them leads
            b = np.repeat(a[-1:], len(other.t), 0) if b is None else b
            both[k] = np.concatenate([a, b[1:]])
        self.c, self.t = both, np.concatenate([self.t, other.t[1:] + self.length])
        self.length, self.frames = self.length + other.length, self.frames + other.frames
        return self

    def wave(self, size, times=1, at=0.0, middle=0.0):
        """`times` in the clip, highest at the share `at` of one wave."""
        return middle + size * np.cos(2 * np.pi * (times * self.t / self.length - at))

    def baked(self):
        """Quaternions (frame, bone, 4) and the hips' places; a loop's last frame is its first."""
        turns, hips = self.pose()
        q = np.stack([quats(turns[:, i]) for i in range(turns.shape[1])], 1)
        if self.loops:
            hips[-1] = hips[0]
            q[-1] = q[0] * np.where((q[0] * q[-2]).sum(-1, keepdims=True) < 0, -1, 1)
        return q, hips
