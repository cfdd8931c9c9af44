"""Screens in the sample's look. A screen is at least 1920 x 1080 units, whatever the window's shape."""
from kit.templates import thing

INK, PALE, GOLD, PANEL, BUTTON, GREEN = "#f2ead8", "#9fb0c8", "#ffe0a0", "#18243ae0", "#3a4c6a", "#3f8f5a"
LEFT, CENTRE, RIGHT = 3, 4, 5


def at(anchor, x, y, width, height):
    """A rectangle that keeps to a point of its parent: (0, 0) is the lower left corner, (1, 1) the upper right."""
    return {"anchorMin": anchor, "anchorMax": anchor, "pivot": anchor, "position": [x, y, 0], "size": [width, height]}


def fill(left=0, bottom=0, right=0, top=0, low=(0, 0), high=(1, 1)):
    """A rectangle that fills its parent, or a part of it, but for margins."""
    return {"anchorMin": low, "anchorMax": high, "position": [(left - right) / 2, (bottom - top) / 2, 0],
            "size": [-left - right, -bottom - top]}


def node(name, rect, *children, **components):
    return thing(name, children=list(children) or None, RectTransform=rect, **components)


def screen(*children, order=10, **components):
    return thing(layer=5, children=list(children), RectTransform={}, GraphicRaycaster={},
                 Canvas={"renderMode": 1, "planeDistance": 10, "sortingOrder": order},
                 CanvasScaler={"referenceResolution": [1920, 1080], "expand": True}, **components)


def panel(name, rect, *children, color=PANEL, **components):
    return node(name, rect, *children, Image={"sprite": "panel.png", "type": 1, "color": color}, **components)


def plate(name, rect, *children, color=PANEL, **components):
    """A panel through which a finger reaches what lies below."""
    return node(name, rect, *children, Image={"sprite": "panel.png", "type": 1, "color": color, "raycastTarget": False}, **components)


def image(name, rect, sprite, color="#ffffff", **components):
    return node(name, rect, Image={"sprite": sprite, "color": color, "raycastTarget": False}, **components)


def label(name, rect, text="", size=30, color=INK, align=LEFT, key=None, **components):
    """With `key` it shows that text in the player's language."""
    if key:
        components["LocalizationLabel"] = {"languageKey": key}
    return node(name, rect, Text={"text": text, "font": "Fonts/Main.ttf", "fontSize": size, "alignment": align, "color": color,
                                  "raycastTarget": False}, **components)


def words(*arguments, overflow=0, **settings):
    """A label for what players write: no tags count in it."""
    made = label(*arguments, **settings)
    made["components"]["Text"] |= {"richText": False, "verticalOverflow": overflow}
    return made


def button(name, rect, text="", size=30, color=BUTTON, key=None, **components):
    return panel(name, rect, label("Label", fill(), text, size, align=CENTRE, key=key), color=color, Button={}, **components)


def grid(name, rect, cell, item, spacing=12, align=0, **components):
    """For a GameUIContainer: `item` is its "Template"."""
    return node(name, rect, item, GridLayoutGroup={"cellSize": cell, "spacing": [spacing] * 2, "childAlignment": align}, **components)
