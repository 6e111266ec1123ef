"""Writes joints, skins and clips as .glb. Clips carry what the game must know of them: whether they loop, and how fast
their steps go."""
import numpy as np
import gltf
from gltf import CORNERS, FLIP

gltf.CODES["int16"] = 5122


def fewest(values, error, whole):
    """The frames that a track must keep so that straight lines between them stay that near."""
    frames = np.arange(len(values))
    if not whole and np.ptp(values, axis=0).max() < error:
        return frames[:1]
    for gap in (8, 6, 5, 4, 3, 2):
        keys = np.unique(np.r_[frames[::gap], frames[-1]])
        between = np.stack([np.interp(frames, keys, values[keys, k]) for k in range(values.shape[1])], 1)
        if np.abs(between - values).max() < error:
            return keys
    return frames


class File:
    def __init__(self, names, parents, rest):
        """Joints without a turn of their own; children follow their parents in the list."""
        self.buffer, self.nodes, self.meshes, self.materials, self.clips = gltf.Buffer(), [], [], [], []
        self.known = {}
        self.joints = len(names)
        self.images, self.textures = [], []
        for i, name in enumerate(names):
            at = (rest[i] - (rest[parents[i]] if parents[i] >= 0 else 0)) * FLIP
            self.nodes.append(dict(name=name, translation=[round(float(v), 6) for v in at]))
            if parents[i] >= 0:
                self.nodes[parents[i]].setdefault("children", []).append(i)
        bind = np.tile(np.eye(4, dtype="float32"), (len(names), 1, 1))
        bind[:, 3, :3] = -rest * FLIP     # columns first
        self.bind = self.buffer.put(bind.reshape(-1, 16), "MAT4")

    def mesh(self, name, parts):
        """parts: [(material, points, normals, linear colours, bones, weights, triangles)], four bones a corner. A material
        may have a "picture" (a .png's bytes) and says where it lies: "spread", a function of points."""
        draws, put = [], self.buffer.put
        for material, p, n, c, bones, weights, tris in parts:
            names = [m["name"] for m in self.materials]
            if material["name"] not in names:
                surface = dict(metallicFactor=0, roughnessFactor=material["rough"])
                if "picture" in material:
                    self.images.append(dict(mimeType="image/png", bufferView=self.buffer.view(material["picture"])))
                    self.textures.append(dict(source=len(self.images) - 1))
                    surface["baseColorTexture"] = dict(index=len(self.textures) - 1)
                self.materials.append(dict(name=material["name"], pbrMetallicRoughness=surface))
                names.append(material["name"])
            w = np.floor(weights / weights.sum(1, keepdims=True) * 255)
            w[:, 0] += 255 - w.sum(1)          # the heaviest bone comes first and takes what rounding lost
            at = dict(POSITION=put(gltf.steps(p * FLIP, 8192), "VEC3", CORNERS, bounds=True), NORMAL=put(gltf.normals(n * FLIP), "VEC3", CORNERS, True),
                      COLOR_0=put(gltf.colours(np.c_[c, np.ones(len(c))]), "VEC4", CORNERS, True),
                      JOINTS_0=put(bones.astype("uint8"), "VEC4", CORNERS), WEIGHTS_0=put(w.astype("uint8"), "VEC4", CORNERS, True))
            if "picture" in material:
                at["TEXCOORD_0"] = put(gltf.steps(material["spread"](p), 4096), "VEC2", CORNERS)
            draws.append(dict(attributes=at, indices=self.buffer.triangles(tris[:, ::-1], len(p)), material=names.index(material["name"])))
        self.meshes.append(dict(name=name, primitives=draws))
        self.nodes.append(dict(name=name, mesh=len(self.meshes) - 1, skin=0))

    def clip(self, motion):
        """Every bone but the tips has a track, with as few keys as it needs; still ones hold a single key."""
        turns, hips = motion.baked()
        samplers, channels = [], []

        def track(node, path, values, error):
            keys = fewest(values, error, whole=path == "translation")
            turn = path == "rotation"
            values = np.round(values[keys] * 32767).astype("int16") if turn else gltf.steps(values[keys], 8192)
            samplers.append(dict(input=self.once(motion.t[keys].astype("float32")[:, None], "SCALAR", bounds=True),
                                 output=self.once(values, "VEC4" if turn else "VEC3", share=turn)))
            channels.append(dict(sampler=len(samplers) - 1, target=dict(node=node, path=path)))

        for i in range(turns.shape[1]):
            if not self.nodes[i]["name"].endswith("Tip"):
                track(i, "rotation", turns[:, i] * np.array([-1, -1, 1, 1]), 0.0006)
        track(0, "translation", hips * FLIP, 0.0003)      # always whole: it carries the length
        notes = dict(loops=motion.loops, **(dict(speed=motion.speed) if motion.speed else {}))
        self.clips.append(dict(name=motion.name, samplers=samplers, channels=channels, extras=notes))

    def once(self, array, kind, **more):
        """Many clips hold a hand alike."""
        key = kind, array.tobytes()
        if key not in self.known:
            self.known[key] = self.buffer.put(array, kind, **more)
        return self.known[key]

    def save(self, path):
        skin = dict(joints=list(range(self.joints)), inverseBindMatrices=self.bind)
        return gltf.save(path, self.buffer, self.nodes, meshes=self.meshes, materials=self.materials, skins=[skin], animations=self.clips, images=self.images, textures=self.textures)
