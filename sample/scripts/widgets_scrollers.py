"""The gallery's page of things that turn, page and snap."""
import math

from kit import pictures
from kit.gallery import *

MIDDLE, TOP = (0.5, 0.5), (0.5, 1)
ICONS = ["castle", "march", "mine", "star", "clock"]
COLORS = ["#b5533c", "#3f8f5a", "#3f6fb5", "#c08f2e", "#7d55a8"]


def box(place, name, title, *children):
    x, y = place % 3 / 3, 0.5 - place // 3 / 2
    return card(name, title, (x, y), (x + 1 / 3, y + 0.5), *children)


def tile(name, i, width, height, **components):
    return panel(name, at(MIDDLE, 0, 0, width, height), image("Icon", at(MIDDLE, 0, 0, 76, 76), f"icon_{ICONS[i]}.png", INK),
                 color=COLORS[i], **components)


def carousel(card_name, kind, width, height, **settings):
    items = [tile(f"Item{i}", i, width, height, Button={}, **{kind + "Item": {}, kind + "Drag": {}}) for i in range(5)]
    names = [f"Page/{card_name}/Items/Item{i}" for i in range(5)]
    return node("Items", fill(20, 20, 20, 76), *items, RectMask2D={}, **{kind: {"test": True, "listItems": names, **settings}})


def looped(*keys):
    return {"keys": list(keys), "wrap": "Loop"}


HILL = looped([0, 0.4, 1.6, 1.6], [0.5, 1, 0, 0], [1, 0.4, -1.6, -1.6])
ring = carousel("Ring", "ScrollEllipse", 150, 170, r=56, longR=205, minScale=0.5)
row = carousel("Row", "ScrollView3D", 160, 230, cellWidth=124, factor=0.002, scaleCurve=HILL, depthCurve=HILL,
               positionCurve=looped([0, 0, 1, 1], [1, 1, 1, 1]))


def shelf(i):
    path = f"Page/Pages/List/Content/Shelf{i}"
    pages = [panel(f"Page{n}", fill(), image("Icon", at((0, 0.5), 36, 0, 76, 76), f"icon_{ICONS[(i + n) % 5]}.png", INK),
                   label("Label", fill(140), f"Offer {i + 1}, page {n + 1}", 32), color=COLORS[(i + n) % 5]) for n in range(3)]
    dot = node("Dot", at(MIDDLE, 0, 0, 14, 14), image("On", fill(), "icon_dot.png"), Image={"sprite": "icon_dot.png", "color": "#00000060", "raycastTarget": False},
               Toggle={"graphic": path + "/Dots/Dot/On"})
    return node(f"Shelf{i}", at(TOP, 0, -140 * i, 560, 130), grid("Content", at((0, 0.5), 0, 0, 1680, 130), [560, 130], pages[0], 0)
                | {"children": pages}, grid("Dots", at((0.5, 0), 0, 8, 200, 14), [14, 14], dot, 10, CENTRE, ToggleGroup={}), RectMask2D={},
                ScrollRect={"content": path + "/Content", "vertical": False, "inertia": False},
                ScrollRectDragAdapter={"parentScrollRect": "Page/Pages/List"}, ScrollPage={"pageToggle": path + "/Dots/Dot"})


shelves = node("List", fill(20, 20, 20, 80), node("Content", at(TOP, 0, 0, 560, 690), *map(shelf, range(5))), RectMask2D={},
               EmptyGraphic={}, ScrollRect={"content": "Page/Pages/List/Content", "horizontal": False})

hours = [label(f"{hour:02}:00", at(TOP, 0, -150 - 60 * hour, 300, 60) | {"pivot": MIDDLE}, f"{hour:02}:00", 38, align=CENTRE) for hour in range(24)]
picker = node("Wheel", at(MIDDLE, 0, -30, 360, 300), panel("Line", at(MIDDLE, 0, 0, 360, 60), color=GREEN),
              node("Content", at(TOP, 0, 0, 300, 240 + 60 * 24), *hours), RectMask2D={}, EmptyGraphic={},
              ScrollRectCenter={"content": "Page/Picker/Wheel/Content", "horizontal": False, "upOffset": 120, "targetHeight": 60})


def polygon(name, color):
    return node(name, at(MIDDLE, 0, -44, 10, 10), PolygonUI={"sprite": "solid.png", "color": color, "raycastTarget": False})


radar = [polygon("Outer", "#2c3c58"), polygon("Inner", "#3a4c6a"), polygon("Values", "#ffc860c0")]
radar += [label(name, at(MIDDLE, 205 * math.sin(i * math.tau / 5), 162 * math.cos(i * math.tau / 5) - 44, 150, 40), name, 26, PALE, CENTRE)
          for i, name in enumerate(["Attack", "Speed", "Siege", "Load", "Guard"])]

LIST = "Page/Choices/Troops/Template"
ITEM = LIST + "/Item"
dropdown = panel("Troops", at((0, 1), 28, -90, 270, 64), label("Caption", fill(20), size=28),
                 panel("Template", at(TOP, 0, -66, 270, 60),
                       panel("Item", at(TOP, 0, 0, 270, 60), label("Lit", fill(20), size=28, color=GOLD),
                             label("Plain", fill(20), size=28), color="#2c3c58", Toggle={}), color="#0e1626") | {"active": False},
                 color=BUTTON, DropdownEx={"template": LIST, "captionText": "Page/Choices/Troops/Caption", "itemText": ITEM + "/Lit",
                                           "unSelectItemText": ITEM + "/Plain",
                                           "options": [{"text": text} for text in ["Footmen", "Archers", "Riders"]]})


def switch(name, y, on):
    path = "Page/Choices/" + name
    looks = [panel(look, at((0, 0.5), 0, 0, 96, 48), image("Knob", at((side, 0.5), 0, 0, 48, 48), "icon_dot.png", INK), color=color)
             for look, side, color in [("On", 1, GREEN), ("Off", 0, BUTTON)]]
    return node(name, at((0, 1), 330, y, 260, 56), *looks, label("Label", fill(112), name, 28),
                ToggleEx={"isOn": on, "nodeShow": path + "/On", "nodeHide": path + "/Off"})


morale = panel("Morale", at((0, 0), 28, 40, 270, 32), node("Area", fill(), panel("Fill", fill())), color="#0e1626",
               Slider={"fillRect": "Page/Choices/Morale/Area/Fill", "value": 0.7, "transition": "None"},
               UISliderColors={"target": "Page/Choices/Morale/Area/Fill", "colors": ["#c8402c", "#e0b030", "#3fb060"]})

pictures.save("widgets/solid.png", pictures.Image.new("RGBA", (4, 4), "white"))
page("Scrollers",
     box(0, "Ring", "A ring", ring), box(1, "Row", "A row along curves", row), box(2, "Pages", "Pages inside a list", shelves),
     box(3, "Picker", "A picker that snaps", picker), box(4, "Radar", "A radar chart", *radar),
     box(5, "Choices", "Choices", switch("Music", -94, True), switch("Alerts", -164, False), morale,
         button("Loose", at((0, 0), 350, 30, 210, 72), "Drag me", color=GREEN, UIDragFree={}), dropdown))
