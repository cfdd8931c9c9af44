"""Models of flat faces with colours in their corners, as glTF."""
import base64
import math
import random
import struct

import kit
from kit import rgb


class Model:
    """Convex pieces with flat faces, darker towards the ground. x points right, y up, z away from the player."""

    def __init__(self, shade=0.72):
        self.faces, self.shade, self.random = [], shade, random.Random(1)

    def piece(self, faces, color):
        points = [p for face in faces for p in face]
        middle = [sum(p[i] for p in points) / len(points) for i in range(3)]
        for face in faces:
            a, b, c = face[:3]
            u, v = [b[i] - a[i] for i in range(3)], [c[i] - a[i] for i in range(3)]
            n = [u[1] * v[2] - u[2] * v[1], u[2] * v[0] - u[0] * v[2], u[0] * v[1] - u[1] * v[0]]
            length = math.hypot(*n) or 1
            n = [x / length for x in n]
            if sum(n[i] * (a[i] - middle[i]) for i in range(3)) < 0:
                n, face = [-x for x in n], face[::-1]
            light = self.random.uniform(0.96, 1.04)
            colors = [[min(255, round(k * light * (self.shade + (1 - self.shade) * min(max(p[1], 0) / 1.4, 1)))) for k in rgb(color)] for p in face]
            self.faces.append((face, n, colors))
        return self

    def tower(self, sides, x, z, y, height, low, high, color, turn=None, tilt=(0, 0)):
        """A piece with a regular outline: a column, a cone, a box."""
        turn = math.pi / sides if turn is None else turn
        ring = lambda r, at, dx=0, dz=0: [(x + dx + r * math.cos(turn + i * math.tau / sides), at, z + dz + r * math.sin(turn + i * math.tau / sides)) for i in range(sides)]
        bottom, top = ring(low, y), ring(max(high, 0.001), y + height, *tilt)
        faces = [[bottom[i], bottom[(i + 1) % sides], top[(i + 1) % sides], top[i]] for i in range(sides)]
        return self.piece(faces + [top] + ([bottom] if y > 0 else []), color)

    def box(self, x, y, z, w, h, d, color):
        """From the middle of its bottom."""
        c = [[(x + i * w / 2, y + k * h, z + j * d / 2) for i, j in ((-1, -1), (1, -1), (1, 1), (-1, 1))] for k in (0, 1)]
        sides = [[c[0][i], c[0][(i + 1) % 4], c[1][(i + 1) % 4], c[1][i]] for i in range(4)]
        return self.piece(sides + c, color)

    def roof(self, x, y, z, w, h, d, color):
        """The ridge runs along x."""
        c = [(x + i * w / 2, y, z + j * d / 2) for i, j in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
        l, r = (x - w * 0.46, y + h, z), (x + w * 0.46, y + h, z)
        return self.piece([[c[0], c[1], r, l], [c[2], c[3], l, r], [c[0], l, c[3]], [c[1], c[2], r], c], color)

    def battlement(self, x0, x1, y, z, color, step=0.62, size=0.34):
        count = max(int((x1 - x0) / step), 1)
        for i in range(count):
            self.box(x0 + (i + 0.5) * (x1 - x0) / count, y, z, size, 0.34, 0.22, color)
        return self

    def save(self, name, update=False, uvs=None):
        positions, normals, colors, indices, coordinates = [], [], [], [], []
        for face, n, tints in self.faces:
            first = len(positions)
            positions += [(-x, y, z) for x, y, z in face]
            normals += [(-n[0], n[1], n[2])] * len(face)
            colors += [(*c, 255)[:4] for c in tints]
            coordinates += [uvs(p) for p in face] if uvs else []
            a, b, c = positions[first:first + 3]
            u, v = [b[i] - a[i] for i in range(3)], [c[i] - a[i] for i in range(3)]
            turned = (u[1] * v[2] - u[2] * v[1]) * -n[0] + (u[2] * v[0] - u[0] * v[2]) * n[1] + (u[0] * v[1] - u[1] * v[0]) * n[2] < 0
            for i in range(1, len(face) - 1):
                indices += [first, first + i + 1, first + i] if turned else [first, first + i, first + i + 1]
        data, views, accessors = b"", [], []

        def add(rows, form, kind, component, **more):
            nonlocal data
            part = b"".join(struct.pack("<" + form, *row) for row in rows)
            views.append({"buffer": 0, "byteOffset": len(data), "byteLength": len(part)})
            accessors.append({"bufferView": len(views) - 1, "componentType": component, "count": len(rows), "type": kind, **more})
            data += part + b"\0" * (-len(part) % 4)
            return len(accessors) - 1

        bounds = {name: [round(pick(p[i] for p in positions), 4) for i in range(3)] for name, pick in (("min", min), ("max", max))}
        attributes = {"POSITION": add(positions, "3f", "VEC3", 5126, **bounds), "NORMAL": add(normals, "3f", "VEC3", 5126),
                      "COLOR_0": add(colors, "4B", "VEC4", 5121, normalized=True)}
        if uvs:
            attributes["TEXCOORD_0"] = add(coordinates, "2f", "VEC2", 5126)
        model = {"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0]}], "nodes": [{"mesh": 0}],
                 "meshes": [{"primitives": [{"attributes": attributes, "indices": add([(i,) for i in indices], "H", "SCALAR", 5123)}]}],
                 "accessors": accessors, "bufferViews": views,
                 "buffers": [{"byteLength": len(data), "uri": "data:application/octet-stream;base64," + base64.b64encode(data).decode()}]}
        kit.write(name, model, update)
