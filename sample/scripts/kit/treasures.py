"""Small coloured pictures of what a player collects."""
import math

from PIL import Image, ImageDraw


def _star(outer, inner):
    return [(12 + r * math.sin(math.pi * i / 5), 12.6 - r * math.cos(math.pi * i / 5)) for i in range(10) for r in [inner if i % 2 else outer]]


def _disc(x, y, r):
    return [(x + r * math.cos(a * math.pi / 24), y + r * math.sin(a * math.pi / 24)) for a in range(48)]


# Layers of (colour, outline) on a grid of 24, from the top left.
SHAPES = {
    "coin": [("#a8701c", _disc(12, 12, 11)), ("#f6c344", _disc(12, 12, 9.4)),
             ("#a8701c", [(7, 16), (6, 8), (9.6, 11.4), (12, 6.4), (14.4, 11.4), (18, 8), (17, 16)])],
    "gem": [("#2c7fc4", [(6, 3), (18, 3), (23, 9), (12, 22), (1, 9)]), ("#8fd8ff", [(6, 3), (18, 3), (23, 9), (1, 9)]),
            ("#55b2ee", [(7.5, 9), (12, 3), (16.5, 9), (12, 22)])],
    "shield": [("#d8dee8", [(3, 2), (21, 2), (21, 13), (17, 19), (12, 23), (7, 19), (3, 13)]),
               ("#c4453c", [(5, 4), (19, 4), (19, 12.5), (15.6, 17.6), (12, 20.5), (8.4, 17.6), (5, 12.5)]),
               ("#f2ead8", [(5, 13), (12, 7), (19, 13), (17.4, 15), (12, 10.6), (6.6, 15)])],
    "potion": [("#cfe6e0", _disc(12, 15.4, 7.6)), ("#cfe6e0", [(9.4, 4), (14.6, 4), (14.6, 10), (9.4, 10)]),
               ("#4fbf6a", _disc(12, 15.4, 6.2)[:27] + _disc(12, 15.4, 6.2)[46:]), ("#94602e", [(9, 1), (15, 1), (14.4, 4.6), (9.6, 4.6)])],
    "sword": [("#dfe6f0", [(22, 2), (21.4, 6.4), (10, 17), (7, 14), (17.6, 2.6)]), ("#94602e", [(7.4, 14.6), (9.4, 16.6), (4, 22), (2, 20)]),
              ("#f6c344", [(5.4, 10.6), (13.4, 18.6), (11.6, 20.4), (3.6, 12.4)])],
    "star": [("#c8861e", _star(11.8, 5.6)), ("#ffdf70", _star(9, 4))],
}


def treasure(name, size=96):
    picture = Image.new("RGBA", (size * 4, size * 4), SHAPES[name][0][0] + "00")
    for color, outline in SHAPES[name]:
        ImageDraw.Draw(picture).polygon([(x * size / 6, y * size / 6) for x, y in outline], color)
    return picture.reduce(4)
