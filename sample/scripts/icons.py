"""The icons of the screens."""
import math

from kit import pictures


def circle(x, y, r, begin=0, end=360):
    return [(x + r * math.cos(math.radians(a)), y - r * math.sin(math.radians(a))) for a in range(begin, end + 1, 6)]


# Each icon: shapes laid over each other; a contour within a shape cuts a hole into it.
ICONS = {
    "castle": [[[(3, 22), (3, 7), (6, 7), (6, 9), (8, 9), (8, 2), (10.6, 2), (10.6, 4), (13.4, 4), (13.4, 2), (16, 2), (16, 9),
                 (18, 9), (18, 7), (21, 7), (21, 22), (14.5, 22)] + circle(12, 17, 2.5, 0, 180) + [(9.5, 22)]]],
    "mine": [[circle(12, 14.5, 12, 36, 144) + circle(12, 18.5, 12.5, 48, 132)[::-1]], [[(10.7, 4), (13.3, 4), (13.3, 22), (10.7, 22)]]],
    "march": [[[(4.5, 2), (7, 2), (7, 3.4), (21, 3.4), (17, 8.4), (21, 13.4), (7, 13.4), (7, 22), (4.5, 22)]]],
    "star": [[[(12 + r * math.sin(a), 12.8 - r * math.cos(a)) for i in range(10)
               for r, a in [(4.6 if i % 2 else 11, math.pi * i / 5)]]]],
    "clock": [[circle(12, 12, 10), circle(12, 12, 7.4)], [[(10.8, 6.4), (13.2, 6.4), (13.2, 11.6), (16.6, 14), (15.2, 16), (10.8, 13)]]],
    "search": [[circle(10, 10, 8), circle(10, 10, 5.2)], [[(14.6, 16.6), (16.6, 14.6), (22.6, 20.6), (20.6, 22.6)]]],
    "dot": [[circle(12, 12, 10)]],
}

for name, shapes in ICONS.items():
    pictures.save(f"screens/icon_{name}.png", pictures.icon(shapes))
