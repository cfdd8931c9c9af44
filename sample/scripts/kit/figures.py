"""Models that move: bones, a skin and takes, as glTF."""
import base64
import math

import numpy

import kit
from kit.models import Model

FRAMES = 24  # keys a second


def turn(x=0, y=0, z=0):
    """Degrees, about z, then x, then y, as glTF's quaternion."""
    (sx, cx), (sy, cy), (sz, cz) = ((math.sin(math.radians(a) / 2), math.cos(math.radians(a) / 2)) for a in (x, y, z))
    return cy * sx * cz + sy * cx * sz, cy * sx * sz - sy * cx * cz, sy * sx * cz - cy * cx * sz, cy * cx * cz + sy * sx * sz


class Figure:
    """Faces z. Bones and parts are given where they are when it stands."""

    def __init__(self):
        self.bones, self.parts, self.takes = {}, [], {}

    def bone(self, name, parent, at):
        self.bones[name] = parent, numpy.array(at, float)
        return self

    def part(self, bone, lower=None, bend=0.05):
        """A model to add pieces to. With `lower`, what lies below that bone follows it, and the skin bends in between."""
        self.parts.append((Model(1), bone, lower, bend))
        return self.parts[-1][0]

    def take(self, name, seconds, pose):
        """pose(0 to 1) gives degrees (x, y, z) by bone, and under "move" how far the first bone is from its place."""
        self.takes[name] = seconds, pose
        return self

    def save(self, name, update=False):
        names, mirror = list(self.bones), numpy.array([-1, 1, 1])
        data, views, accessors = bytearray(), [], []

        def add(rows, form="f4", **more):
            rows = numpy.array(rows, form).reshape(len(rows), -1)
            views.append({"buffer": 0, "byteOffset": len(data), "byteLength": rows.nbytes})
            accessors.append({"bufferView": len(views) - 1, "componentType": {"f4": 5126, "u2": 5123, "u1": 5121}[form], "count": len(rows),
                              "type": {1: "SCALAR", 3: "VEC3", 4: "VEC4", 16: "MAT4"}[rows.shape[1]], **more})
            if form == "f4":
                accessors[-1] |= {"min": rows.min(0).tolist(), "max": rows.max(0).tolist()}
            data.extend(rows.tobytes() + b"\0" * (-rows.nbytes % 4))
            return len(accessors) - 1

        positions, normals, colors, joints, weights, indices = [], [], [], [], [], []
        for model, bone, lower, bend in self.parts:
            for face, normal, tints in model.faces:
                first = len(positions)
                for point, tint in zip(face, tints):
                    below = min(max((self.bones[lower][1][1] - point[1]) / (2 * bend) + 0.5, 0), 1) if lower else 0
                    positions.append(mirror * point), normals.append(mirror * normal), colors.append((*tint, 255))
                    joints.append((names.index(bone), names.index(lower or bone), 0, 0)), weights.append((1 - below, below, 0, 0))
                indices += [k for i in range(1, len(face) - 1) for k in (first, first + i + 1, first + i)]
        skin = {"POSITION": add(positions), "NORMAL": add(normals), "COLOR_0": add(colors, "u1", normalized=True),
                "JOINTS_0": add(joints, "u1"), "WEIGHTS_0": add(weights)}

        rest = {bone: at - (self.bones[parent][1] if parent else 0) for bone, (parent, at) in self.bones.items()}
        nodes = [{"name": bone, "translation": (mirror * rest[bone]).tolist()} for bone in names]
        for bone, (parent, _) in self.bones.items():
            if parent:
                nodes[names.index(parent)].setdefault("children", []).append(names.index(bone))
        binds = add([[1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, *(-mirror * at), 1] for _, at in self.bones.values()])

        animations = []
        for take, (seconds, pose) in self.takes.items():
            parts = numpy.linspace(0, 1, max(round(seconds * FRAMES), 1) + 1)
            poses, times = [pose(part) for part in parts], add(parts * seconds)
            tracks = [(i, "rotation", [turn(*one.get(bone, ())) for one in poses]) for i, bone in enumerate(names)]
            tracks.append((0, "translation", [mirror * (rest[names[0]] + one.get("move", (0, 0, 0))) for one in poses]))
            animations.append({"name": take, "samplers": [{"input": times, "output": add(values)} for *_, values in tracks],
                               "channels": [{"sampler": i, "target": {"node": node, "path": path}} for i, (node, path, _) in enumerate(tracks)]})

        mesh = {"primitives": [{"attributes": skin, "indices": add(indices, "u2")}]}
        kit.write(name, {"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0, len(nodes)]}],
                         "nodes": nodes + [{"name": "Skin", "mesh": 0, "skin": 0}], "meshes": [mesh], "animations": animations,
                         "skins": [{"joints": list(range(len(names))), "inverseBindMatrices": binds}], "accessors": accessors, "bufferViews": views,
                         "buffers": [{"byteLength": len(data), "uri": "data:application/octet-stream;base64," + base64.b64encode(data).decode()}]}, update)


def walk(part):
    swing, lift = math.sin(part * math.tau), math.cos(part * math.tau)
    return {"move": (0, 0.022 * math.cos(2 * part * math.tau) - 0.018, 0), "Hips": (0, 5 * swing, 0), "Chest": (5, -11 * swing, 0), "Head": (-4, 6 * swing, 0),
            "ThighL": (-32 * swing - 7, 0, 0), "ShinL": (8 + 52 * max(lift, 0), 0, 0), "ThighR": (32 * swing - 7, 0, 0), "ShinR": (8 + 52 * max(-lift, 0), 0, 0),
            "ArmL": (26 * swing, 0, -8), "ArmR": (-14 - 9 * swing, 0, 5)}


def stand(part):
    breath = math.sin(2 * part * math.tau)
    return {"move": (0, 0.004 * breath, 0), "Chest": (1.5 * breath, 0, 0), "Head": (0, 24 * math.sin(part * math.tau), 0),
            "ThighL": (0, -8, -4), "ThighR": (0, 8, 4), "ArmL": (0, 0, -7 - breath), "ArmR": (0, 0, 4)}


def footman(coat="3f6ea8", trim="c03a34", banner=False):
    """1.2 metres tall, with the takes "walk" (1.3 metres a second) and "stand"."""
    skin, steel, leather, wood, gold = "e8b890", "c8ccd4", "4a3a30", "70492e", "f0c050"
    f = Figure().bone("Hips", None, (0, 0.46, 0)).bone("Chest", "Hips", (0, 0.56, 0)).bone("Head", "Chest", (0, 0.84, 0))
    for side, x in (("L", -1), ("R", 1)):
        f.bone("Thigh" + side, "Hips", (x * 0.085, 0.44, 0)).bone("Shin" + side, "Thigh" + side, (x * 0.085, 0.23, 0))
        f.bone("Arm" + side, "Chest", (x * 0.22, 0.78, 0))
        (f.part("Thigh" + side, "Shin" + side).tower(6, x * 0.085, 0, 0.23, 0.22, 0.058, 0.075, "d8cdb4").tower(6, x * 0.085, 0, 0.04, 0.19, 0.052, 0.06, leather)
         .box(x * 0.085, 0, 0.03, 0.11, 0.06, 0.19, leather))
        (f.part("Arm" + side).tower(6, x * 0.23, 0, 0.54, 0.22, 0.045, 0.055, coat).tower(6, x * 0.22, 0, 0.74, 0.09, 0.085, 0.045, steel)
         .box(x * 0.235, 0.47, 0.02, 0.08, 0.08, 0.1, skin))
    f.part("Hips").tower(8, 0, 0, 0.36, 0.16, 0.2, 0.155, coat).tower(8, 0, 0, 0.51, 0.05, 0.163, 0.163, leather).box(0, 0.505, 0.15, 0.07, 0.06, 0.02, gold)
    f.part("Chest").tower(8, 0, 0, 0.55, 0.23, 0.155, 0.19, coat).tower(8, 0, 0, 0.78, 0.06, 0.19, 0.08, steel).box(0, 0.62, 0.165, 0.1, 0.11, 0.02, gold)
    head = f.part("Head").tower(8, 0, 0, 0.84, 0.19, 0.105, 0.125, skin).tower(8, 0, 0, 1.0, 0.025, 0.175, 0.15, steel).tower(8, 0, 0, 1.02, 0.15, 0.135, 0.03, steel)
    head.box(0, 1.13, -0.03, 0.035, 0.11, 0.15, trim).box(0, 0.885, 0.105, 0.1, 0.022, 0.02, wood)
    for x in (-0.045, 0.045):
        head.box(x, 0.94, 0.108, 0.022, 0.03, 0.02, "2a2420")
    f.part("ArmL").box(-0.3, 0.38, 0.03, 0.035, 0.36, 0.3, trim).box(-0.325, 0.51, 0.03, 0.03, 0.1, 0.1, gold)
    pole = f.part("ArmR").box(0.26, 0.03, 0.07, 0.03, 1.95 if banner else 1.35, 0.03, wood)
    if banner:
        pole.box(0.26, 1.35, -0.22, 0.02, 0.6, 0.55, gold).box(0.26, 1.5, -0.22, 0.04, 0.3, 0.26, trim)
    else:
        pole.tower(4, 0.26, 0.07, 1.38, 0.2, 0.045, 0, "e0e4ea")
    return f.take("walk", 0.75, walk).take("stand", 4, stand)
