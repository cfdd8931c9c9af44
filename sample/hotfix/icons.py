#!/usr/bin/env python3
"""Draws the icons of the screens into assets/hotfix/: white shapes on a grid of 24, which templates tint."""
import math
import os
import struct
import zlib

SIZE, FINE = 64, 8  # pixels, and rows and columns a pixel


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


def alpha(shapes):
    fine = SIZE * FINE
    rows = []
    for y in range(fine):
        at, row = (y + 0.5) * 24 / fine, bytearray(fine)
        for shape in shapes:
            cuts = sorted(a[0] + (at - a[1]) * (b[0] - a[0]) / (b[1] - a[1]) for contour in shape
                          for a, b in zip(contour, contour[1:] + contour[:1]) if (a[1] <= at) != (b[1] <= at))
            for begin, end in zip(cuts[::2], cuts[1::2]):
                begin, end = (min(max(round(x * fine / 24), 0), fine) for x in (begin, end))
                row[begin:end] = b"\1" * (end - begin)
        rows.append(row)
    return [[255 * sum(sum(row[x * FINE:(x + 1) * FINE]) for row in rows[y * FINE:(y + 1) * FINE]) // FINE**2
             for x in range(SIZE)] for y in range(SIZE)]


def png(pixels):
    def chunk(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    lines = b"".join(b"\0" + b"".join(bytes((255, 255, 255, a)) for a in row) for row in pixels)
    return (b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", SIZE, SIZE, 8, 6, 0, 0, 0)) +
            chunk(b"IDAT", zlib.compress(lines, 9)) + chunk(b"IEND", b""))


folder = os.path.join(os.path.dirname(os.path.abspath(__file__)), "assets", "hotfix")
os.makedirs(folder, exist_ok=True)
for name, shapes in ICONS.items():
    with open(os.path.join(folder, f"icon_{name}.png"), "wb") as file:
        file.write(png(alpha(shapes)))
