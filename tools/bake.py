#!/usr/bin/python3
"""Bakes the motions of a skinned glTF model for entities: NAME_bones.png for the shader, and NAME_clips.asset, a
SkeletonAnimationData with the clips and the frames of the extra bones.

    tools/bake.py Soldier.glb sample/assets/army/Soldier --clips idle:Loop run:Loop attack:Once --bones Hand

The picture holds floats: a row for each frame, and in it three texels for each joint, the rows of its matrix. A loop's
last frame is its first. A mount must list its clips in its rider's order."""
import argparse
import base64
import json
import pathlib
import struct

import numpy
from PIL import Image

MIRROR = numpy.diag([-1.0, 1, 1, 1])  # from glTF's space into the game's
WRAPS = "Once", "Loop", "PingPong", "ClampForever"


class Model:
    """A file that holds all its data, as the game wants it too."""

    def __init__(self, path):
        data, binary = pathlib.Path(path).read_bytes(), b""
        if data[:4] == b"glTF":
            size, = struct.unpack_from("<I", data, 12)
            data, binary = data[20:20 + size], data[28 + size:]
        self.file = json.loads(data)
        self.buffers = [base64.b64decode(one["uri"].split(",")[1]) if "uri" in one else binary for one in self.file["buffers"]]
        self.nodes = self.file["nodes"]
        self.parents = {child: i for i, node in enumerate(self.nodes) for child in node.get("children", ())}
        if len(self.file.get("skins", ())) != 1:
            raise ValueError("the model must have exactly one skin")
        skin = self.file["skins"][0]
        self.joints = skin["joints"]
        self.binds = (self.numbers(skin["inverseBindMatrices"]).reshape(-1, 4, 4).transpose(0, 2, 1) if "inverseBindMatrices" in skin
                      else [numpy.eye(4)] * len(self.joints))

    def numbers(self, index):
        accessor = self.file["accessors"][index]
        view, width = self.file["bufferViews"][accessor["bufferView"]], {"SCALAR": 1, "VEC3": 3, "VEC4": 4, "MAT4": 16}[accessor["type"]]
        if accessor["componentType"] != 5126:
            raise ValueError("motions must be stored as floats")
        return numpy.ndarray((accessor["count"], width), "<f4", self.buffers[view["buffer"]],
                             view.get("byteOffset", 0) + accessor.get("byteOffset", 0), (view.get("byteStride", 4 * width), 4))

    def find(self, kind, name):
        for i, one in enumerate(self.file.get(kind, ())):
            if one.get("name") == name:
                return i
        raise ValueError(f"{name} is none of the model's {kind}")

    def tracks(self, take):
        """(times, values, whether it jumps from key to key) by (node, path)."""
        motion, tracks = self.file["animations"][self.find("animations", take)], {}
        for channel in motion["channels"]:
            sampler, target = motion["samplers"][channel["sampler"]], channel["target"]
            if target["path"] != "weights":
                values, way = self.numbers(sampler["output"]), sampler.get("interpolation")
                tracks[target["node"], target["path"]] = self.numbers(sampler["input"])[:, 0], values[1::3] if way == "CUBICSPLINE" else values, way == "STEP"
        return tracks

    def pose(self, tracks, time):
        """The matrix of each node, in the model's space."""
        def value(node, path, rest):
            if (node, path) not in tracks:
                return numpy.array(self.nodes[node].get(path, rest), float)
            times, values, jumps = tracks[node, path]
            at = numpy.interp(time, times, range(len(times)))
            a, b = values[int(at)], values[min(int(at) + 1, len(times) - 1)]
            return a + ((-b if path == "rotation" and a @ b < 0 else b) - a) * (0 if jumps else at % 1)

        def matrix(node):
            if node not in known:
                own = compose(value(node, "translation", (0, 0, 0)), value(node, "rotation", (0, 0, 0, 1)), value(node, "scale", (1, 1, 1)))
                if "matrix" in self.nodes[node]:
                    own = numpy.reshape(self.nodes[node]["matrix"], (4, 4)).T
                known[node] = matrix(self.parents[node]) @ own if node in self.parents else own
            return known[node]

        known = {}
        return [matrix(node) for node in range(len(self.nodes))]


def compose(position, turn, scale):
    x, y, z, w = turn / numpy.linalg.norm(turn)
    cross = numpy.array([[0, -z, y], [z, 0, -x], [-y, x, 0]])
    matrix = numpy.eye(4)
    matrix[:3, :3], matrix[:3, 3] = (numpy.eye(3) + 2 * w * cross + 2 * cross @ cross) * scale, position
    return matrix


def decompose(matrix):
    scale = numpy.linalg.norm(matrix[:3, :3], axis=0)
    (a, b, c), (d, e, f), (g, h, i) = matrix[:3, :3] / numpy.maximum(scale, 1e-9)
    # Each row is the quaternion times one of its own parts: the longest is the most exact.
    turn = max(numpy.array([[1 + a - e - i, b + d, c + g, h - f], [b + d, 1 - a + e - i, f + h, c - g],
                            [c + g, f + h, 1 - a - e + i, d - b], [h - f, c - g, d - b, 1 + a + e + i]]), key=numpy.linalg.norm)
    parts = {"Position": matrix[:3, 3], "Rotation": turn / numpy.linalg.norm(turn), "Scale": scale}
    return {name: part.round(5).tolist() for name, part in parts.items()}


def bake(path, name, clips, bones=(), fps=30):
    """`clips` are (take, wrap mode); `name` is the path of the results without their endings."""
    model, rows, table, frames = Model(path), [], [], []
    extras = [model.find("nodes", bone) for bone in bones]
    for take, wrap in clips:
        if wrap not in WRAPS:
            raise ValueError(f"{wrap} is none of {', '.join(WRAPS)}")
        tracks = model.tracks(take)
        length = max(times[-1] for times, *_ in tracks.values())
        moments = numpy.linspace(0, length, max(round(length * fps), 1) + 1)
        if wrap == "Loop":
            moments[-1] = 0
        table.append({"Name": take, "FirstFrameIndex": len(rows), "TotalFrame": len(moments), "FPS": fps, "WrapMode": wrap})
        for moment in moments:
            pose = model.pose(tracks, moment)
            rows.append([(MIRROR @ pose[joint] @ bind @ MIRROR)[:3] for joint, bind in zip(model.joints, model.binds)])
            frames += [decompose(MIRROR @ pose[node] @ MIRROR) for node in extras]

    picture = pathlib.Path(f"{name}_bones.png")
    Image.fromarray(numpy.array(rows[::-1], "<f4").view(numpy.uint8).reshape(len(rows), -1, 4)).save(picture)
    pathlib.Path(f"{picture}.json").write_text(json.dumps({"floats": True, "filter": "point"}))
    pathlib.Path(f"{name}_clips.asset").write_text(json.dumps({"SkeletonAnimationData": {
        "Clips": table, "BoneTextures": {"BlockWidth": 3, "BlockHeight": 1, "Textures": [picture.name]},
        "ExtraBone": {"BoneNames": list(bones), "Frames": frames}}}))


if __name__ == "__main__":
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("model")
    parser.add_argument("name")
    parser.add_argument("--clips", nargs="+", required=True, metavar="TAKE:WRAP")
    parser.add_argument("--bones", nargs="*", default=(), help="nodes that others can follow")
    parser.add_argument("--fps", type=int, default=30)
    given = parser.parse_args()
    try:
        bake(given.model, given.name, [clip.rpartition(":")[::2] for clip in given.clips], given.bones, given.fps)
    except (OSError, ValueError, KeyError) as problem:
        parser.exit(1, f"{given.model} can't be baked: {problem}\n")
