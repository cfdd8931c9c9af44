#!/usr/bin/env python3
"""Builds the town: its models, the painted ground with the shadows that fall on it, and the scene; then the same town at
harvest, which comes as an update."""
import base64
import json
import math
import os
import random
import struct
import zlib

HERE = os.path.dirname(os.path.abspath(__file__))
TOWN, HARVEST = os.path.join(HERE, "town"), os.path.join(HERE, "..", "content", "update", "town")
SUN = (52, 34)  # degrees down, and to the right
GROUND, SIZE = 90, 1024  # metres across, and pixels


def rgb(text):
    return tuple(int(text[i:i + 2], 16) for i in (0, 2, 4))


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

    def save(self, path, uvs=None):
        positions, normals, colors, indices, coordinates = [], [], [], [], []
        for face, n, tints in self.faces:
            first = len(positions)
            positions += [(-x, y, z) for x, y, z in face]
            normals += [(-n[0], n[1], n[2])] * len(face)
            colors += [(*c, 255) for c in tints]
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
        with open(path, "w") as file:
            json.dump(model, file)


STONE, DARK, WOOD, CREAM, GLASS, BLUE, GOLD = "c2b8a3", "a2988a", "70492e", "efe2c4", "3b4d63", "3f6ea8", "f0c050"


def house(roof, wall, deep=2.0):
    m = Model().box(0, 0, 0, 2.5, 1.25, deep, wall)
    for x in (-1.2, 0, 1.2):
        m.box(x, 0, -deep / 2, 0.12, 1.25, 0.08, WOOD)
    m.box(0, 1.18, -deep / 2, 2.6, 0.1, 0.1, WOOD)
    m.box(-0.6, 0, -deep / 2 - 0.02, 0.46, 0.82, 0.1, "55341f")
    m.box(0.6, 0.5, -deep / 2 - 0.02, 0.5, 0.42, 0.08, GLASS).box(-1.27, 0.5, 0.1, 0.06, 0.42, 0.5, GLASS).box(1.27, 0.5, 0.1, 0.06, 0.42, 0.5, GLASS)
    m.piece([[(s * 1.25, 1.25, -deep / 2), (s * 1.25, 1.25, deep / 2), (s * 1.25, 2.2, 0)] for s in (-1, 1)], wall)
    return m.roof(0, 1.2, 0, 3.0, 1.25, deep + 0.6, roof).box(0.75, 1.5, 0.45, 0.34, 1.15, 0.34, DARK)


def spire(m, x, z, radius, height, roof=BLUE, flag="d8483c"):
    m.tower(8, x, z, 0, height, radius, radius * 0.94, STONE).tower(8, x, z, height, 0.35, radius * 1.18, radius * 1.18, DARK)
    m.tower(8, x, z, height + 0.35, radius * 2.3, radius * 1.25, 0, roof)
    top = height + 0.35 + radius * 2.3
    m.box(x, top - 0.1, z, 0.05, 0.75, 0.05, WOOD).box(x + 0.32, top + 0.28, z, 0.6, 0.32, 0.04, flag)
    return m.box(x, height * 0.62, z - radius * 0.93, 0.2, 0.5, 0.12, GLASS)


def castle():
    m = Model()
    m.box(0, 0, 0, 6.4, 0.35, 5.8, DARK).box(0, 0.3, 0, 5.2, 2.5, 4.6, STONE).battlement(-2.6, 2.6, 2.8, -2.2, STONE)
    m.box(0, 2.6, 0.3, 3.2, 2.2, 2.8, "cfc5b0").battlement(-1.6, 1.6, 4.8, -1.0, STONE).roof(0, 4.8, 0.4, 3.2, 1.5, 2.4, BLUE)
    for x, z in ((-2.6, -2.3), (2.6, -2.3), (-2.6, 2.3), (2.6, 2.3)):
        spire(m, x, z, 0.75, 3.7)
    spire(m, 0, 1.3, 0.85, 6.6, flag=GOLD)
    m.box(0, 0.3, -2.32, 1.3, 1.5, 0.12, "55341f").tower(8, 0, -2.32, 1.8, 0.35, 0.65, 0.3, "55341f")
    for x in (-1.5, 1.5):
        m.box(x, 1.1, -2.36, 0.62, 1.4, 0.06, "c03a34").box(x, 1.6, -2.4, 0.3, 0.34, 0.04, GOLD).box(x * 0.6, 3.4, -1.12, 0.36, 0.7, 0.06, GLASS)
    return m


def wall():
    return (Model().box(0, 0, 0, 4, 1.7, 0.7, STONE).box(0, 1.7, 0, 4, 0.12, 0.86, DARK)
            .battlement(-2, 2, 1.8, -0.3, STONE).box(0, 0.2, -0.37, 4, 0.16, 0.04, DARK))


def gate():
    m = Model()
    for x in (-1.75, 1.75):
        m.box(x, 0, 0, 1.5, 3.1, 1.6, STONE).box(x, 3.1, 0, 1.7, 0.16, 1.8, DARK).battlement(x - 0.85, x + 0.85, 3.26, -0.78, STONE, 0.55)
        m.tower(4, x, 0.1, 3.26, 1.5, 1.05, 0, "b8503a").box(x, 1.3, -0.84, 0.6, 1.3, 0.06, BLUE).box(x, 1.8, -0.88, 0.26, 0.3, 0.04, GOLD)
    m.box(0, 2.0, 0, 2.2, 0.9, 1.2, STONE).battlement(-1, 1, 2.9, -0.5, STONE, 0.5)
    for x in (-0.75, -0.25, 0.25, 0.75):
        m.box(x, 1.65, -0.4, 0.07, 0.4, 0.07, WOOD)
    return m


def tree(low, high):
    m = Model(0.62).tower(5, 0, 0, 0, 0.8, 0.16, 0.11, WOOD)
    m.tower(7, 0, 0, 0.55, 0.6, 0.45, 0.85, low).tower(7, 0, 0, 1.15, 0.65, 0.85, 0.62, high, tilt=(0.05, 0))
    return m.tower(7, 0.05, 0, 1.8, 0.4, 0.62, 0.12, high)


def pine(color):
    m = Model(0.62).tower(5, 0, 0, 0, 0.5, 0.14, 0.12, WOOD)
    for i, y in enumerate((0.4, 1.0, 1.55)):
        m.tower(7, 0, 0, y, 1.05 - i * 0.1, 0.85 - i * 0.2, 0, color, turn=i * 0.4)
    return m


def mill():
    m = Model().tower(8, 0, 0, 0, 3.2, 1.15, 0.78, CREAM).tower(8, 0, 0, 3.2, 1.0, 0.98, 0.1, "8a5436")
    return m.box(0, 0, -1.06, 0.5, 0.9, 0.16, "55341f").box(0, 1.8, -0.9, 0.36, 0.4, 0.1, GLASS).box(0, 2.9, -0.95, 0.16, 0.16, 0.7, WOOD)


def sails():
    m = Model(1).box(0, -0.12, 0, 0.24, 0.24, 0.2, WOOD)
    for x, y in ((1, 0), (0, 1), (-1, 0), (0, -1)):
        m.box(x * 1.05, y * 1.05 - (0.05 if x else 1), 0, 2 if x else 0.09, 0.1 if x else 2, 0.06, WOOD)
        m.box(x * 1.25 + y * 0.24, y * 1.25 - x * 0.24 - (0.2 if x else 0.75), 0.02, 1.5 if x else 0.4, 0.4 if x else 1.5, 0.03, "f6efdc")
    return m


def soldier(banner):
    m = Model(0.85).box(-0.1, 0, 0, 0.12, 0.32, 0.14, "4a3a30").box(0.1, 0, 0, 0.12, 0.32, 0.14, "4a3a30")
    m.tower(6, 0, 0, 0.3, 0.5, 0.24, 0.2, "3f6ea8" if not banner else "c03a34").tower(6, 0, 0, 0.8, 0.24, 0.14, 0.14, "e8b890")
    m.tower(6, 0, 0, 0.95, 0.22, 0.19, 0.03, "c8ccd4")
    if banner:
        return m.box(0.26, 0.2, 0, 0.05, 1.9, 0.05, WOOD).box(0.26, 1.35, -0.32, 0.04, 0.7, 0.6, GOLD).box(0.26, 1.52, -0.32, 0.07, 0.34, 0.28, "c03a34")
    return m.box(0.26, 0.1, 0, 0.04, 1.4, 0.04, WOOD).tower(4, 0.26, 0, 1.5, 0.2, 0.06, 0, "e0e4ea").box(-0.26, 0.35, 0.02, 0.07, 0.42, 0.34, "c03a34")


def well():
    m = Model().tower(8, 0, 0, 0, 0.55, 0.62, 0.6, STONE).tower(8, 0, 0, 0.55, 0.02, 0.45, 0.45, "2f4a66")
    return m.box(-0.55, 0, 0, 0.1, 1.5, 0.1, WOOD).box(0.55, 0, 0, 0.1, 1.5, 0.1, WOOD).roof(0, 1.4, 0, 1.6, 0.5, 1.1, "b8503a")


def tent():
    m = Model(0.9)
    for i in range(8):
        a, b = (math.tau * k / 8 for k in (i, i + 1))
        ring = lambda r, y: [(r * math.cos(t), y, r * math.sin(t)) for t in (a, b)]
        color = ("d8483c", "f8f0dc")[i % 2]
        for low, high in ((ring(1.15, 0), ring(1.2, 1.1)), (ring(1.45, 1.0), ring(0.02, 2.2))):
            m.piece([[*low, *high[::-1]]], color)
            m.faces[-1] = outward(*m.faces[-1])
    return m.box(0, 2.1, 0, 0.05, 0.7, 0.05, WOOD).box(0.25, 2.45, 0, 0.5, 0.28, 0.03, GOLD)


def outward(face, n, colors):
    x, z = (sum(p[i] for p in face) for i in (0, 2))
    return (face, n, colors) if n[0] * x + n[2] * z > 0 else (face, [-v for v in n], colors)


def table():
    m = Model(0.9).box(0, 0.5, 0, 2.4, 0.1, 0.7, "a8754a").box(0, 0.25, -0.65, 2.4, 0.07, 0.24, WOOD).box(0, 0.25, 0.65, 2.4, 0.07, 0.24, WOOD)
    for x, color in ((-0.9, "e08a2c"), (-0.35, "c03a34"), (0.3, GOLD), (0.85, "7aa840")):
        m.tower(6, x, 0, 0.6, 0.2, 0.14, 0.1, color)
    return m.box(-1, 0, 0, 0.1, 0.5, 0.6, WOOD).box(1, 0, 0, 0.1, 0.5, 0.6, WOOD)


def horizon(grass, hills):
    """What lies around the painted ground, to the hills."""
    m, place = Model(1), random.Random(5)
    half = GROUND / 2
    inner = [(-half, 0, -half), (half, 0, -half), (half, 0, half), (-half, 0, half)]
    outer = [(x * 6, 0, z * 6) for x, _, z in inner]
    for i in range(4):
        m.faces.append(([inner[i], inner[(i + 1) % 4], outer[(i + 1) % 4], outer[i]], [0, 1, 0], [grass] * 4))
    for far, high, color in ((95, 4, hills[0]), (140, 8, hills[1]), (200, 15, hills[2])):
        for i in range(26):
            angle = math.radians(-20 + i * 220 / 25) + place.uniform(-0.03, 0.03)
            height = high * place.uniform(0.6, 1.25)
            m.tower(7, far * math.cos(angle), far * math.sin(angle), -1, height, far * 0.2, far * 0.03, color, turn=place.uniform(0, 1))
    return m


def sky(low, high):
    m = Model(1)
    ring = lambda y, r: [(r * math.cos(i * math.tau / 16), y, r * math.sin(i * math.tau / 16)) for i in range(16)]
    rows = [(-20, 400, 0), (0, 400, 0), (45, 392, 0.25), (110, 370, 0.6), (220, 300, 1), (400, 1, 1)]
    mix = lambda t: [round(a + (b - a) * t) for a, b in zip(rgb(low), rgb(high))]
    for (y0, r0, t0), (y1, r1, t1) in zip(rows, rows[1:]):
        a, b = ring(y0, r0), ring(y1, r1)
        for i in range(16):
            k = (i + 1) % 16
            n = [-(a[i][0] + a[k][0]), -0.1, -(a[i][2] + a[k][2])]
            m.faces.append(([a[i], a[k], b[k], b[i]], [v / math.hypot(*n) for v in n], [mix(t0), mix(t0), mix(t1), mix(t1)]))
    return m


RING = 13  # from the middle to the corners of the wall
WAY = [(0, 1), (0, -14.2), (-1.6, -16.6), (-5.5, -18.2), (-13, -18.6), (-27, -17.8)]  # from the castle to the fields


def near_way(x, z):
    def line(a, b):
        dx, dz = b[0] - a[0], b[1] - a[1]
        t = min(max(((x - a[0]) * dx + (z - a[1]) * dz) / (dx * dx + dz * dz), 0), 1)
        return math.hypot(x - a[0] - t * dx, z - a[1] - t * dz)
    return min(line(a, b) for a, b in zip(WAY, WAY[1:]))


FIELDS = [(-20, -13, 8, 7), (-20.5, -4, 7, 8), (19.5, -13, 8, 7), (21, -3, 7, 9)]  # middle and size


def places(harvest):
    """Template, x, z, turn, scale."""
    place = random.Random(11)
    town = [("Castle", 0, 5.2, 0, 1), ("Gate", 0, -RING * math.cos(math.pi / 8), 0, 1), ("Well", -1.9, -1.6, 20, 1), ("Mill", -17.5, 6, -25, 1.1)]
    for i in range(8):
        angle = math.pi / 8 + i * math.pi / 4
        town.append(("Tower", RING * math.cos(angle), RING * math.sin(angle), 0, 1))
        middle, side = angle + math.pi / 8, RING * math.cos(math.pi / 8)
        for along in ((-3.4, 3.4) if i == 5 else (-2.45, 2.45)):
            x, z = side * math.cos(middle) - along * math.sin(middle), side * math.sin(middle) + along * math.cos(middle)
            town.append(("Wall", x, z, -math.degrees(middle) - 90, 1))
    for name, x, z, turn in (("House", -4.3, -7.2, 12), ("Cottage", 4.4, -7.4, -14), ("Cottage", -7.6, -4.6, 48), ("House", 7.8, -4.4, -42),
                             ("House", -5.2, -2.6, 80), ("House", 5.0, -2.2, -75), ("Cottage", -9.2, -0.6, 80), ("Cottage", 9.0, 0.2, -85),
                             ("House", -6.2, 1.8, 55), ("House", 6.4, 2.4, -60), ("House", -8.8, 4.6, 60), ("Cottage", 8.6, 5.2, -50),
                             ("Cottage", -5.8, 8.2, 25), ("House", 5.6, 8.8, -20), ("House", 17.2, 5.0, -30)):
        town.append((name, x, z, turn, place.uniform(0.94, 1.06)))
    if harvest:
        town += [("Tent", 3.0, -4.9, 0, 0.95), ("Tent", -2.9, -5.0, 20, 0.85), ("Tent", -7.4, -15.4, 10, 1.15), ("Tent", 7.2, -15.6, 0, 1.15),
                 ("Table", 2.0, 0.2, 80, 1), ("Table", 2.2, -2.6, 95, 1), ("Table", 3.6, -17.2, -12, 1.2), ("Table", 10.8, -15.2, -10, 1.2)]
        town += [("Hay", x + dx, z + dz, place.uniform(0, 180), 1.25) for x, z, _, _ in FIELDS for dx, dz in ((-2, -1.8), (1.8, 1.2), (-1, 2.2), (2, -2.2))]
        town += [("Hay", -3.8, -14.2, 20, 1.1), ("Hay", 3.6, -14.4, -25, 1.1)]
    trees = 0
    while trees < 90:
        angle, far = place.uniform(0, math.tau), place.uniform(15.5, 42)
        x, z = far * math.cos(angle), far * math.sin(angle)
        free = near_way(x, z) > 2.2 and all(abs(x - fx) > w / 2 + 1 or abs(z - fz) > d / 2 + 1 for fx, fz, w, d in FIELDS)
        if z > -13 and free and all(math.hypot(x - t[1], z - t[2]) > 1.9 for t in town):
            town.append(("Pine" if place.random() < 0.45 else "Tree", x, z, place.uniform(0, 360), place.uniform(0.9, 1.7)))
            trees += 1
    for x, z in ((-2.6, 0.8), (2.9, 1.4), (-7.2, -8.2), (7.4, -7.8), (10.2, -2.6), (-10.6, 2.2), (3.6, 10.4), (-3.4, 10.6)):
        town.append(("Tree", x, z, x * 50, place.uniform(0.7, 0.95)))
    return town


def shadows(town, models):
    """How much of the sun each pixel of the ground misses, 0 to 255."""
    down, right = map(math.radians, SUN)
    fall = math.sin(right) / math.tan(down), math.cos(right) / math.tan(down)
    scale, rows = SIZE / GROUND, [bytearray(SIZE) for _ in range(SIZE)]
    for name, px, pz, turn, size in town:
        c, s = math.cos(math.radians(turn)) * size, math.sin(math.radians(turn)) * size
        for face, *_ in models[name].faces if name in models else []:
            points = [((px + c * x + s * z + fall[0] * y * size + GROUND / 2) * scale, (GROUND / 2 - pz + s * x - c * z - fall[1] * y * size) * scale) for x, y, z in face]
            low, high = min(p[1] for p in points), max(p[1] for p in points)
            for row in range(max(math.ceil(low - 0.5), 0), min(math.ceil(high - 0.5), SIZE)):
                at = row + 0.5
                cuts = [a[0] + (at - a[1]) * (b[0] - a[0]) / (b[1] - a[1]) for a, b in zip(points, points[1:] + points[:1]) if (a[1] <= at) != (b[1] <= at)]
                if len(cuts) > 1:
                    begin, end = (min(max(round(x), 0), SIZE) for x in (min(cuts), max(cuts)))
                    rows[row][begin:end] = b"\xff" * (end - begin)
    for _ in range(2):  # soft edges, along the rows and then along the columns
        rows = [bytearray((a + 2 * b + c) >> 2 for a, b, c in zip(row[:1] + row, row, row[1:] + row[-1:])) for row in rows]
        rows = [bytearray(column) for column in zip(*rows)]
    return rows


def noise(seed, cells):
    """Smooth values from -1 to 1 over the ground."""
    place = random.Random(seed)
    grid = [[place.uniform(-1, 1) for _ in range(cells + 2)] for _ in range(cells + 2)]

    def at(x, z):
        x, z = (x / GROUND + 0.5) * cells, (z / GROUND + 0.5) * cells
        i, j = int(x), int(z)
        u, v = x - i, z - j
        u, v = u * u * (3 - 2 * u), v * v * (3 - 2 * v)
        a, b = grid[j], grid[j + 1]
        return (a[i] * (1 - u) + a[i + 1] * u) * (1 - v) + (b[i] * (1 - u) + b[i + 1] * u) * v
    return at


def ground(path, town, models, grass, crops):
    shade, broad, fine = shadows(town, models), noise(1, 14), noise(2, 90)
    earth, paving = rgb("c9a676"), rgb("cbbb9c")
    lines = []
    for row in range(SIZE):
        z, line = GROUND / 2 - (row + 0.5) * GROUND / SIZE, bytearray(1)
        for column in range(SIZE):
            x = (column + 0.5) * GROUND / SIZE - GROUND / 2
            edge = min(max((GROUND / 2 - max(abs(x), abs(z))) / 8, 0), 1)
            rough = fine(x, z)
            light, color = 1 + edge * (0.09 * broad(x, z) + 0.05 * rough), grass
            for k, (fx, fz, w, d) in enumerate(FIELDS):
                if abs(x - fx) < w / 2 + 0.1 * rough and abs(z - fz) < d / 2 + 0.1 * rough:
                    color, light = crops[k % len(crops)], light * (1.06 if int((x if k % 2 else z) * 2.4 + 200) % 2 else 0.9)
            inside = math.hypot(x, z * 1.15)
            way = min(near_way(x, z) - 1.0 if abs(x) < 32 and z < 3 else 9, math.hypot(x, z + 1.6) - 4.2)
            way += 0.3 * rough
            if inside < 17 and way >= 0.3:  # trodden between the houses
                wear = max(0, 0.35 + 0.5 * broad(z, x)) * min((17 - inside) / 5, 1)
                color = tuple(a + (b - a) * wear for a, b in zip(color, earth))
            if way < 0.3:
                t = min((0.3 - way) / 0.5, 1)
                color = tuple(a + (b - a) * t for a, b in zip(color, paving if inside < 15 else earth))
            dark = shade[row][column] / 255 * edge
            line += bytes(min(int(k * light * (1 - dark * d)), 255) & 254 for k, d in zip(color, (0.46, 0.4, 0.3)))
        lines.append(line)
    chunk = lambda kind, data: struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    with open(path, "wb") as file:
        file.write(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", SIZE, SIZE, 8, 2, 0, 0, 0)) +
                   chunk(b"IDAT", zlib.compress(b"".join(lines), 9)) + chunk(b"IEND", b""))


def scene(path, town):
    def thing(name=None, template=None, children=None, **components):
        object = {key: value for key, value in (("name", name), ("template", template)) if value}
        return object | ({"components": components} if components else {}) | ({"children": children} if children else {})

    place = lambda x, z, y=0, **more: {"position": [round(x, 2), y, round(z, 2)]} | more
    objects = [
        thing("Camera", Transform={"position": [0, 14, -37], "rotation": [18, 0, 0]},
              Camera={"fieldOfView": 38, "cullingMask": 1, "backgroundColor": "#a8cbe8"}) | {"tag": "MainCamera"},
        thing("Sun", Transform={"rotation": [*SUN, 0]}, Light={"color": "#fff0d6", "intensity": 1.0}),
        thing("Ground", Transform={"scale": [GROUND, 1, GROUND]}, MeshFilter={"mesh": "plane.gltf"}, MeshRenderer={"materials": ["ground.mat"]}),
        thing("Horizon", MeshFilter={"mesh": "horizon.gltf"}, MeshRenderer={"materials": ["painted.mat"]}),
        thing("Sky", MeshFilter={"mesh": "sky.gltf"}, MeshRenderer={"materials": ["sky.mat"]}),
        thing("Road", Transform={}, children=[thing(str(i), Transform=place(x, z)) for i, (x, z) in enumerate(WAY)]),
        thing("March", Transform={}, children=[thing(template="Banner.prefab", Transform=place(0, 0))] + [
            thing(template="Soldier.prefab", Transform=place(x, z)) for z in (-0.9, -1.7, -2.5, -3.3, -4.1) for x in (-0.4, 0.4)]) | {"active": False},
    ]
    for name, x, z, turn, size in town:
        objects.append(thing(template=name + ".prefab", Transform=place(x, z, rotation=[0, round(turn), 0]) | ({"scale": [round(size, 2)] * 3} if size != 1 else {})))
    with open(path, "w") as file:
        file.write("[\n" + ",\n".join("  " + json.dumps(object) for object in objects) + "\n]\n")


def save(folder, models):
    for name, model in models.items():
        model.save(os.path.join(folder, name.lower() + ".gltf"))
        with open(os.path.join(folder, name + ".prefab"), "w") as file:
            below = {"children": [{"name": "Sails", "components": {"Transform": {"position": [0, 2.98, -1.4]}, "MeshFilter": {"mesh": "sails.gltf"},
                                                                   "MeshRenderer": {"materials": ["painted.mat"]}}}]} if name == "Mill" else {}
            json.dump({"components": {"MeshFilter": {"mesh": name.lower() + ".gltf"}, "MeshRenderer": {"materials": ["painted.mat"]}}} | below, file, indent=2)
            file.write("\n")


summer = {"Castle": castle(), "House": house("c0543a", CREAM), "Cottage": house("cf9a4c", "e2cfa6", 2.3), "Wall": wall(), "Gate": gate(),
          "Tower": spire(Model(), 0, 0, 0.85, 2.7, "b8503a", BLUE), "Tree": tree("5f9c3c", "7db848"), "Pine": pine("3f7d4c"), "Mill": mill(),
          "Well": well(), "Soldier": soldier(False), "Banner": soldier(True)}
feast = {"Tree": tree("d0692a", "eb9a34"), "Tent": tent(), "Table": table()}
save(TOWN, summer)
save(HARVEST, feast)
sails().save(os.path.join(TOWN, "sails.gltf"))
plane = Model(1)
plane.faces = [([(-0.5, 0, -0.5), (0.5, 0, -0.5), (0.5, 0, 0.5), (-0.5, 0, 0.5)], [0, 1, 0], [[255] * 3] * 4)]
plane.save(os.path.join(TOWN, "plane.gltf"), lambda p: (p[0] + 0.5, 0.5 - p[2]))
sky("dcebf2", "5f9fd8").save(os.path.join(TOWN, "sky.gltf"))
sky("f8e2c0", "7fa8cc").save(os.path.join(HARVEST, "sky.gltf"))
for folder, harvest, grass, hills, crops in (
        (TOWN, False, "86b256", ("78a562", "86a98c", "98b4b4"), ("9cc25a", "7a5c3e", "b8c860", "6f9c48")),
        (HARVEST, True, "b3ad55", ("b3954c", "b79a70", "bca897"), ("e8c050", "dcae44"))):
    horizon(rgb(grass), hills).save(os.path.join(folder, "horizon.gltf"))
    town = places(harvest)
    scene(os.path.join(folder, "Town.scene"), town)
    ground(os.path.join(folder, "ground.png"), town, summer | feast if harvest else summer, rgb(grass), [rgb(color) for color in crops])
