"""Pictures, with Pillow and numpy."""
import subprocess

import numpy
from PIL import Image, ImageDraw

import kit


def save(name, picture, update=False, **settings):
    """A Pillow image, or rows of pixels from the top. Settings: mips, filter, wrap, pixelsPerUnit, pivot, border."""
    if not isinstance(picture, Image.Image):
        picture = Image.fromarray(numpy.clip(picture, 0, 255).astype(numpy.uint8))
    picture.save(kit.path(name, update))
    if settings:
        kit.write(name + ".json", settings, update)


def film(name, frames, rate=12, sound=None):
    """Of Pillow images of 480 x 270. `sound` is a source in the words of FFmpeg's filters."""
    subprocess.run(["ffmpeg", "-v", "error", "-f", "rawvideo", "-pix_fmt", "rgb24", "-s", "480x270", "-r", str(rate), "-i", "-",
                    *(["-f", "lavfi", "-i", sound] if sound else []), "-c:v", "mpeg4", "-q:v", "3", kit.path(name)],
                   input=b"".join(frame.tobytes() for frame in frames), check=True)


def icon(shapes, size=64, grid=24):
    """White shapes for templates to tint. A shape is an outline and the holes in it, in points on a grid from the top left."""
    fine = size * 8
    alpha = Image.new("L", (fine, fine))
    for shape in shapes:
        mask = Image.new("L", alpha.size)
        for i, contour in enumerate(shape):
            ImageDraw.Draw(mask).polygon([(x * fine / grid, y * fine / grid) for x, y in contour], 0 if i else 255)
        alpha.paste(255, mask=mask)
    picture = Image.new("RGBA", (size, size), "white")
    picture.putalpha(alpha.reduce(8))
    return picture


def noise(seed, cells, size):
    """size x size smooth values from -1 to 1 that tile, with so many bumps across."""
    grid = numpy.random.RandomState(seed).uniform(-1, 1, (cells, cells))
    at = numpy.arange(size) * cells / size
    i, t = at.astype(int), at % 1
    j, t = (i + 1) % cells, t * t * (3 - 2 * t)
    rows = grid[:, i] * (1 - t) + grid[:, j] * t
    return rows[i] * (1 - t[:, None]) + rows[j] * t[:, None]


def mix(under, over, share):
    """Colours or pictures, by a share for each pixel."""
    share = numpy.clip(share, 0, 1)[..., None]
    return numpy.asarray(under) * (1 - share) + numpy.asarray(over) * share
