"""The sample's houses, towers, trees and people, in metres."""
import math

import numpy

from kit import rgb
from kit.models import Model

STONE, DARK, WOOD, CREAM, GLASS, BLUE, GOLD = "c2b8a3", "a2988a", "70492e", "efe2c4", "3b4d63", "3f6ea8", "f0c050"
WALL = 4.3  # a piece of it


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
    return (Model().box(0, 0, 0, WALL, 1.7, 0.7, STONE).box(0, 1.7, 0, WALL, 0.12, 0.86, DARK)
            .battlement(-WALL / 2, WALL / 2, 1.8, -0.3, STONE).box(0, 0.2, -0.37, WALL, 0.16, 0.04, DARK))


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


def panes(model):
    """Its glass once more, a little in front, to shine after sunset."""
    m = Model(1)
    is_glass = lambda tint: numpy.allclose(numpy.divide(tint, sum(tint)), numpy.divide(rgb(GLASS), sum(rgb(GLASS))), atol=0.01)
    m.faces = [([tuple(numpy.add(p, numpy.multiply(n, 0.01))) for p in face], n, [[255] * 3] * len(face)) for face, n, tints in model.faces if is_glass(tints[0])]
    return m
