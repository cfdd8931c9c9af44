"""Pages of the widget gallery (sample/hotfix/widgets/Gallery.h)."""
import kit
from kit.screens import *


def card(name, title, low, high, *children):
    """A titled box over a part of the page, from `low` to `high` in parts of it. The title takes the upper 76 units."""
    return panel(name, fill(8, 8, 8, 8, low, high), label("Title", fill(28, -68, 28, 12, low=(0, 1)), title, 32, GOLD), *children,
                 color="#18243af2")


def page(title, *children, **components):
    """The children lie in "Page": at least 1888 x 880 units, between the caption and the buttons of the show-case."""
    kit.write(f"widgets/UI-Widgets{title}.prefab", screen(node("Page", fill(16, 104, 16, 96), *children), **components))
