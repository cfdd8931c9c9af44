"""Cut gems, stones, glows and frames. Outlines are points from -1 to 1, y up."""
import math

import numpy
from PIL import Image, ImageChops, ImageDraw, ImageFilter

from kit import pictures, rgb

FINE = 4  # times as large while it is drawn


def ring_of(corners, radius=1.0, turn=90, inner=None):
    steps = corners * (2 if inner else 1)
    return [((inner if inner and i % 2 else radius) * math.cos(a), (inner if inner and i % 2 else radius) * math.sin(a))
            for i in range(steps) for a in [math.radians(turn) + 2 * math.pi * i / steps]]


def scaled(outline, factor, dx=0.0, dy=0.0):
    return [(x * factor + dx, y * factor + dy) for x, y in outline]


def toned(color, light):
    """Towards white above 0, towards a deep shade below."""
    own = numpy.array(rgb(color), float)
    return tuple(int(v) for v in (own + (255 - own) * light if light > 0 else own * (1 + light) + numpy.array([8, 4, 30]) * -light))


class Board:
    def __init__(self, size=128):
        self.size, self.picture = size, Image.new("RGBA", (size * FINE,) * 2)

    def points(self, outline):
        half = self.size * FINE / 2
        return [(half + x * half, half - y * half) for x, y in outline]

    def mask(self, outline):
        mask = Image.new("L", self.picture.size)
        ImageDraw.Draw(mask).polygon(self.points(outline), 255)
        return mask

    def fill(self, outline, top, bottom=None, alpha=1.0, blur=0, within=None):
        mask = self.mask(outline).filter(ImageFilter.GaussianBlur(blur * FINE)) if blur else self.mask(outline)
        if within:
            mask = ImageChops.multiply(mask, self.mask(within))
        ys = [y for _, y in self.points(outline)]
        down = (numpy.arange(mask.height)[:, None] - min(ys)) / (max(ys) - min(ys)) + numpy.zeros(mask.width)
        layer = Image.fromarray(pictures.mix(top, bottom or top, down).astype(numpy.uint8)).convert("RGBA")
        layer.putalpha(mask.point(lambda v: v * alpha))
        self.picture.alpha_composite(layer)

    def line(self, outline, color, width):
        ImageDraw.Draw(self.picture).line(self.points(outline), color, int(width * FINE), "curve")

    def cut(self, outline, color, table=0.56, contrast=0.55):
        """Facets around a flat top, lit from the upper left."""
        self.fill(scaled(outline, 1.03, 0, -0.07), (0, 0, 10), alpha=0.55, blur=2.5)
        self.fill(scaled(outline, 1.07), toned(color, -0.72))
        top = scaled(outline, table, 0, 0.04)
        for i, (a, b) in enumerate(zip(outline, outline[1:] + outline[:1])):
            light = math.cos(math.atan2(a[0] - b[0], b[1] - a[1]) - math.radians(115)) * contrast
            self.fill([a, b, top[(i + 1) % len(top)], top[i]], toned(color, light + 0.08), toned(color, light - 0.08))
        self.fill(top, toned(color, contrast * 0.6), toned(color, -0.08))
        return top

    def done(self):
        return self.picture.resize((self.size,) * 2, Image.LANCZOS)


def gem(outline, color, size=128, shines=True):
    board = Board(size)
    top = board.cut(outline, color, contrast=0.55 if shines else 0.3)
    if shines:
        board.fill([(-1, -0.35), (-1, 0.1), (0.3, 1), (0.9, 1)], (255, 255, 255), alpha=0.28, within=top)
        x, y = max(top, key=lambda p: p[1] - p[0])
        board.fill(scaled(ring_of(4, inner=0.2), 0.24, x, y), (255, 255, 255))
    return board.done()


def flat(outline, size=128):
    white = Image.new("RGBA", (size, size), "white")
    white.putalpha(Board(size).mask(outline).reduce(FINE))
    return white


def light(alpha_of, size=128, color="ffffff", height=None):
    """`alpha_of` gets x and y."""
    x, y = numpy.meshgrid(numpy.linspace(-1, 1, size), numpy.linspace(1, -1, height or size))
    alpha = numpy.clip(alpha_of(x, y), 0, 1)
    colors = pictures.mix(rgb(color), (255, 255, 255), (alpha - 0.75) * 4)
    return Image.fromarray(numpy.dstack([colors, alpha * 255]).astype(numpy.uint8))


def rounded(half=0.94, corner=0.2):
    return [(math.copysign(half - corner, math.cos(a + 0.7)) + corner * math.cos(b), math.copysign(half - corner, math.sin(a + 0.7)) + corner * math.sin(b))
            for quarter in range(4) for a in [quarter * math.pi / 2] for step in range(7) for b in [a + step * math.pi / 12]]


def frame(inside_top, inside_bottom, size=128):
    """A golden rim, to be sliced."""
    board = Board(size)
    board.fill(rounded(0.99, 0.4), rgb("2a1606"))
    board.fill(rounded(0.96, 0.38), rgb("ffe9a8"), rgb("a86a1c"))
    board.fill(rounded(0.87, 0.3), rgb("5c3510"), rgb("e0b060"))
    board.fill(rounded(0.83, 0.27), rgb(inside_top), rgb(inside_bottom))
    return board.done()
