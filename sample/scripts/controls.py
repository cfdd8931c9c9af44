"""The show-case of what a screen's code works with: looks, numbers, drawers, choices, long lists and news."""
import kit
from kit.gallery import *

ROW, DARK = "#2a3a54", "#0e1626"
TOP, MIDDLE = (0.5, 1), (0.5, 0.5)


def quest(i, picture):
    path = f"Page/Quests/Chapter/Quest{i}"

    def look(name, tint, **more):
        return {"stateName": name, "stateImage": [{"gameObject": path + "/Icon", "color": tint}],
                "stateTextMesh": [{"gameObject": path + "/Look", "color": tint, "isChangeContent": True, "content": name}], **more}

    looks = [look("Locked", "#5a6a86"), look("Open", INK), look("Done", GOLD, stateTween=[{"tweener": path + "/Star"}])]
    return panel(f"Quest{i}", at((0, 1), 24 + 194 * i, -90, 178, 290), image("Icon", at(TOP, 0, -60, 110, 110), f"icon_{picture}.png"),
                 label("Look", at((0.5, 0), 0, 30, 178, 48), size=28, align=CENTRE),
                 image("Star", at((1, 1), -6, -6, 52, 52), "icon_star.png", GOLD, TweenScale={"from": [3, 3, 1], "to": [1, 1, 1], "duration": 0.4}),
                 color=ROW, UIState={"defaults": [path + "/Star"], "runtimeStates": looks})


def day(number):
    looks = ["Done" if i < number else "Open" if i == number else "Locked" for i in range(3)]
    return {"stateName": f"Day {number + 1}",
            "stateItems": [{"state": f"Page/Quests/Chapter/Quest{i}", "selectName": look} for i, look in enumerate(looks)]}


def folding(thing, kind, folded, unfolded):
    """With the two tweens that a folding panel looks for."""
    tweens = [{kind: {"style": style, "from": begin, "to": end, "duration": 0.4}}
              for style, begin, end in [("ControlShow", folded, unfolded), ("ControlHide", unfolded, folded)]]
    return thing | {"components": [thing["components"], *tweens]}


def mark(name, y, text):
    return label(name, at((1, 1), -20, y, 76, 36), text, 24, GOLD, CENTRE)


quests = [node("Chapter", fill(), *[quest(i, name) for i, name in enumerate(["mine", "house", "castle"])],
               UIStateGroup={"states": [day(number) for number in range(4)]})]
forge = [image("Sword", at((0, 1), 28, -96, 170, 170), "treasure_sword.png"),
         label("Time", at((0, 1), 230, -90, 350, 56), size=40), label("Gold", at((0, 1), 230, -156, 350, 48), size=34, color=GOLD),
         label("Power", at((0, 1), 230, -212, 350, 48), size=34, color=PALE),
         panel("Work", at((0, 0), 28, 76, 556, 40), node("Area", fill(), panel("Fill", fill(), color=GREEN)), color=DARK,
               Slider={"fillRect": "Page/Forge/Work/Area/Fill", "value": 0, "transition": "None"}),
         label("Swords", at((0, 0), 28, 20, 556, 48), size=28, align=CENTRE)]
store = [button("Open", at((0, 1), 28, -90, 260, 68), "The store", color=GREEN),
         folding(image("Arrow", at((0, 1), 332, -124, 44, 44) | {"pivot": MIDDLE}, "icon_march.png", INK), "TweenRotation", [0, 0, 0], [0, 0, 90]),
         folding(label("Note", at((0, 1), 376, -100, 210, 48), "Three things", 28, PALE, CanvasGroup={"alpha": 0}), "TweenAlpha", 0, 1),
         folding(panel("Shelf", at((0, 1), 28, -174, 60, 12), color=GOLD), "TweenWidth", 60, 556),
         node("Room", at((0, 1), 28, -200, 556, 190),
              folding(panel("Drawer", at((1, 0.5), 556, 0, 556, 190), *[image(name, at((0, 0.5), 30 + 180 * i, 0, 130, 130), f"treasure_{name}.png")
                                                                     for i, name in enumerate(["gem", "shield", "potion"])], color=ROW),
                      "TweenPosition", [556, 0, 0], [0, 0, 0]), RectMask2D={})]
NEWS = "The miller's brother has seen riders beyond the river, and nobody knows whose they are."


def choice(name, text, color):
    return panel(name, fill(), label("Label", fill(), text, 28, align=CENTRE), color=color)


camp = [button("Mail", at((0, 1), 28, -96, 250, 84), "Send a scout", 28),
        node("Ride", at((0, 1), 320, -96, 260, 84), node("Background", fill(), choice("Rest", "At rest", BUTTON)), choice("Ready", "Saddled", GREEN),
             EmptyGraphic={}, Toggle={"graphic": "Page/Camp/Ride/Ready", "transition": "None"}),
        node("News", at((0, 1), 28, -216, 556, 56), label("Text", at((0, 0.5), 0, 0, 2000, 56), NEWS, 28, PALE), RectMask2D={})]
camp[0]["children"] += [panel("numkuang", at((1, 1), 14, 14, 56, 48), color="#e0524a"), label("num", at((1, 1), 14, 14, 56, 48), size=28, align=CENTRE)]
muster = [node("List", fill(28, 24, 100, 84),
               node("Content", at(TOP, 0, 0, 472, 0), panel("Template", at((0, 1), 0, 0, 112, 60), label("Label", fill(), size=26, align=CENTRE), color=ROW),
                    GridLayoutGroup={"cellSize": [112, 60], "spacing": [8, 8], "constraint": "FixedColumnCount", "constraintCount": 4},
                    ContentSizeFitter={"verticalFit": "PreferredSize"}),
               RectMask2D={}, EmptyGraphic={}, ScrollRect={"content": "Page/Muster/List/Content", "horizontal": False}),
          mark("Up", -96, "more"), mark("Down", -370, "more")]
log = [node("List", fill(28, 24, 28, 84),
            node("Content", at(TOP, 0, 0, 540, 0),
                 node("Template", at(TOP, 0, 0, 540, 60), panel("Back", fill(0, 4, 0, 4), color=ROW), label("Text", fill(20, 0, 20, 0), size=26)),
                 VerticalLayoutGroup={"spacing": 0, "childControlWidth": False, "childControlHeight": False, "childForceExpandHeight": False}),
            RectMask2D={}, EmptyGraphic={}, UIScrollRect={"content": "Page/Log/List/Content", "horizontal": False})]

CARDS = [("Quests", "Looks by name", quests), ("Forge", "Numbers that run", forge), ("Store", "Drawers", store),
         ("Camp", "Buttons and news", camp), ("Muster", "A few items a frame", muster), ("Log", "Lines of any height", log)]
EDGE, WIDTH = 1 / 120, 59 / 180  # in parts of the page, whose own edges belong to the fitter
kit.write("widgets/UI-Controls.prefab", screen(node("Page", fill(0, 104, 0, 96), *[
    card(name, title, (EDGE + i % 3 * WIDTH, 0.5 - i // 3 / 2), (EDGE + (i % 3 + 1) * WIDTH, 1 - i // 3 / 2), *children)
    for i, (name, title, children) in enumerate(CARDS)], SuperWideScreenFitter={})))
kit.write("widgets/UI-Ask.prefab", screen(
    panel("Box", at(MIDDLE, 0, 0, 760, 300), label("Text", at(TOP, 0, -56, 700, 80), "Shall the camp move on?", 38, align=CENTRE),
          button("Close", at((0.5, 0), 0, 40, 260, 76), "Not yet", color=GREEN), color="#18243af4"), order=60))
