"""The gallery's pages of lists and of badges."""
from PIL import Image

from kit import pictures, treasures
from kit.gallery import *

for name in treasures.SHAPES:
    pictures.save(f"widgets/treasure_{name}.png", treasures.treasure(name), mips=True, filter="trilinear")
thumb = Image.new("RGBA", (32, 32), "white")
thumb.putalpha(treasures.treasure("coin", 32).getchannel("A").point(lambda alpha: alpha // 6))
pictures.save("widgets/treasure_thumb.png", thumb)
ROW = "#2a3a54"


def icon(rect, name=""):
    return node("Icon", rect, LazyLoadImage={"spriteName": name, "useThumb": True, "thumbName": "treasure_thumb.png", "raycastTarget": False})


def gaps(x, y, **padding):
    return {"GameListLoopLayout": {"Space": {"x": x, "y": y}, "Padding": padding}}


def scroller(card_name, *templates, **components):
    path = f"Page/{card_name}/Scroll/View"
    content = node("Content", at((0, 1), 0, 0, 0, 0) | {"anchorMax": [1, 1]}, node("Template", fill(), *templates), **components)
    return node("Scroll", fill(24, 100, 24, 80), node("View", fill(), content, Image={}, Mask3D={"showMaskGraphic": False}, RectMask2D={}, UIEffectMask={}),
                ScrollRect={"content": path + "/Content", "viewport": path, "horizontal": False})


def hint(text):
    return label("Hint", fill(28, 16, 28, -92, high=(1, 0)), text, 24, PALE)


def top(width, height):
    return at((0, 1), 0, 0, width, height)


page("Lists",
     card("Long", "10,000 entries", (0, 0), (0.42, 1),
          scroller("Long",
                   node("Template0", top(720, 52), label("Text", fill(8), size=28, color=GOLD), **gaps(0, 4, top=8)),
                   panel("Template1", top(720, 84), icon(at((0, 0.5), 16, 0, 60, 60)), label("Text", fill(96, 0, 24, 0), size=28),
                         node("Glitter", at((0, 0.5), 46, 0, 0, 0), UIEffect={"PrefabName": "UIGlitter.prefab"}), color=ROW, **gaps(0, 8, bottom=8)),
                   panel("Template2", top(136, 128), icon(at((0.5, 1), 0, -14, 68, 68)),
                         label("Text", fill(0, 6, 0, -40, high=(1, 0)), size=22, color=PALE, align=CENTRE),
                         node("Shine", at((0.5, 1), 0, -48, 0, 0)), color=ROW, **gaps(10, 8, bottom=8)),
                   LayoutItemRemoveTweenConfig={"TweenData": {"scaleDuration": 0.4}}),
          hint("A tap removes an entry. Pull past the end for more."), button("End", at((1, 1), -24, -14, 180, 52), "To the end", 24)),
     card("Tree", "A tree", (0.42, 0), (0.69, 1),
          scroller("Tree", panel("Template0", top(444, 72), label("Text", fill(24), size=28), color=BUTTON, **gaps(0, 6, bottom=6)),
                   panel("Template1", top(412, 60), label("Text", fill(24), size=26), color=ROW, **gaps(0, 6, left=32, bottom=6)),
                   node("Template2", top(380, 48), label("Text", fill(24), size=24, color=PALE), **gaps(0, 0, left=64, bottom=6))),
          hint("One branch is open at a time.")),
     card("Bag", "A grid with a gap for its tip", (0.69, 0), (1, 1),
          node("Cells", fill(24, 100, 24, 88), panel("Template", fill(), icon(fill(18, 18, 18, 18)), color=ROW),
               panel("Tip", top(520, 140), label("Text", fill(24, 12, 24, 12), size=26), color="#2f6e4a", LayoutElement={"ignoreLayout": True}),
               BagTipsGridLayoutGroup={"cellSize": [121, 121], "spacing": [12, 12], "constraint": "FixedColumnCount", "constraintCount": 4,
                                       "tipsTransform": "Page/Bag/Cells/Tip"}),
          hint("Tap a cell.")))


def badge():
    return panel("Badge", at((1, 1), 18, 18, 64, 52), label("RedDotCount", fill(), size=28, align=CENTRE),
                 label("RedDotMore", fill(0, 14), size=28, align=CENTRE), color="#e0524a")


def entry(name, rect, picture, text):
    return panel(name, rect, icon(at((0.5, 1), 0, -24, 110, 110), f"treasure_{picture}.png"),
                 label("Text", fill(0, 12, 0, -64, high=(1, 0)), text, 28, align=CENTRE), badge(), color=BUTTON)


def line(x, y, width, height):
    return node("Line", at((0.5, 1), x, y, width, height), Image={"color": "#4a5f82"})


def branch(name, x, picture):
    return node(name, at((0.5, 1), x, -400, 400, 420), line(0, 50, 4, 50), entry("Entry", at((0.5, 1), 0, 0, 240, 210), picture, name),
                button("One", at((0.5, 1), -92, -240, 172, 64), "Mark 1", 26, GREEN),
                button("Many", at((0.5, 1), 92, -240, 172, 64), "Mark 50", 26, GREEN), button("Clear", at((0.5, 1), 0, -316, 356, 64), "Clear", 26))


page("Badges", card("Menu", "A parent counts what its children count", (0, 0), (1, 1), line(0, -300, 4, 50), line(0, -348, 1044, 4),
                    entry("Hero", at((0.5, 1), 0, -100, 240, 210), "star", "Hero"),
                    branch("Equipment", -520, "sword"), branch("Talents", 0, "potion"), branch("Summons", 520, "gem")))
