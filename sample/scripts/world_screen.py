"""What lies over the map, and the settings."""
import kit
from kit.screens import *

MIDDLE, SHADE, CHOSEN = (0.5, 0.5), "#18243af2", "#8a6a30"


def tile(name, corner, place, icon, *marks, color=SHADE):
    """At that place in the row that begins in the left (0) or right (1) corner."""
    return panel(name, at((corner, 0), (24 + place * 148) * (1 - 2 * corner), 18, 140, 104), *marks,
                 image("Icon", at((0.5, 1), 0, -12, 50, 50), f"icon_{icon}.png", "#f0c060"),
                 label("Label", at((0.5, 0), 0, 6, 140, 34), size=21, align=CENTRE, key="play_" + name.lower()), color=color, Button={})


def line(name, anchor, y, color, ground):
    """As wide as its text."""
    return plate(name, at(anchor, 0, y, 900, 58), words("Text", fill(), size=28, color=color, align=CENTRE), color=ground,
                 HorizontalLayoutGroup={"padding": {"left": 32, "right": 32}, "childControlWidth": True, "childControlHeight": True},
                 ContentSizeFitter={"horizontalFit": "PreferredSize"})


SIGHTS = ("Throng", "Orbit", "Tower", "Flyover", "Mountains", "Coast")
kit.write("screens/UI-World.prefab", screen(
    node("Loading", fill(),
         label("Text", at(MIDDLE, 0, 50, 900, 70), size=40, color=GOLD, align=CENTRE, key="play_loading"),
         panel("Bar", at(MIDDLE, 0, -30, 900, 30), panel("Done", fill(high=(0, 1)), color="#d9a441"), color="#0c1424"),
         Image={"color": "#141f33"}),
    node("Play", fill(),
         line("Caption", (0.5, 0), 136, INK, "#18243ac0"), line("Tip", (0.5, 1), -128, GOLD, "#0c1424e0"),
         panel("Battle", at((0, 1), 24, -120, 330, 68), image("Icon", at((0, 0.5), 18, 0, 40, 40), "icon_swords.png", GOLD),
               label("Label", fill(64, 0, 8, 0), size=28, align=CENTRE, key="play_battle"), color="#a8362c", Button={}),
         tile("Chat", 0, 0, "chat", panel("Unread", at((1, 1), 10, 10, 44, 40), label("RedDotCount", fill(), size=22, align=CENTRE),
                                         label("RedDotMore", fill(0, 10), size=22, align=CENTRE), color="#e8352a")),
         tile("Puzzle", 0, 1, "gem"), tile("Trial", 0, 2, "swords"), tile("Sights", 0, 3, "eye"),
         tile("Marks", 1, 3, "pin", panel("New", at((1, 1), 8, 8, 28, 28), color="#e8352a")),
         tile("Move", 1, 2, "move", panel("On", fill(), color=CHOSEN)), tile("Town", 1, 1, "house"), tile("Home", 1, 0, "castle", color="#2f6e4ae8"),
         panel("SightList", at((0, 0), 418, 130, 240, 8 + 68 * len(SIGHTS)),
               *[button(name, at((0.5, 0), 0, 8 + 68 * i, 224, 60), size=26, key="play_" + name.lower()) for i, name in enumerate(SIGHTS)]),
         node("Menu", at((0, 0), 0, 0, 0, 0), *[button(f"Choice{i}", at((0, 1), 196 * i, 0, 188, 58), "", 26, GREEN) for i in range(4)]),
         SuperWideScreenFitter={}),
    panel("Top", fill(24, -96, 24, 20, low=(0, 1)),
          image("Icon", at((0, 0.5), 20, 0, 48, 48), "icon_castle.png", "#f0c060"),
          label("Title", at((0, 0.5), 84, 0, 560, 64), size=38, color=GOLD),
          label("Count", at((1, 0.5), -700, 0, 420, 64), size=26, color=PALE, align=RIGHT),
          image("Clock", at((1, 0.5), -630, 0, 32, 32), "icon_clock.png", PALE),
          label("Time", at((1, 0.5), -450, 0, 170, 64), size=32),
          button("Back", at((1, 0.5), -246, 0, 184, 58), size=28, key="world_back"),
          panel("Settings", at((1, 0.5), -10, 0, 224, 58), image("Icon", at((0, 0.5), 16, 0, 34, 34), "icon_gear.png", INK),
                label("Label", fill(50, 0, 8, 0), size=28, align=CENTRE, key="settings_title"), color=BUTTON, Button={}),
          color="#18243af2")))

kit.write("screens/UI-Connecting.prefab", screen(
    panel("Box", at(MIDDLE, 0, 0, 960, 400),
          label("Title", at((0.5, 1), 0, -48, 860, 70), size=46, color=GOLD, align=CENTRE, key="world_broken"),
          label("Text", at(MIDDLE, 0, 20, 860, 60), size=32, align=CENTRE),
          button("Back", at((0.5, 0), 0, 44, 380, 92), size=36, key="world_back"), color="#22324cff"),
    order=90))


def row(name, place, *children):
    return node(name, at((0.5, 1), 0, -136 - 104 * place, 1120, 76),
                label("Name", at((0, 0.5), 0, 0, 310, 76), color=PALE, key="settings_" + name.lower()), *children)


def choice(name, place, *options):
    """An option is the key of its text, or in a list the text itself."""
    width = 812 / len(options)
    return row(name, place, *[panel(f"Option{i}", at((0, 0.5), 320 + i * width, 0, width - 12, 76), panel("Chosen", fill(), color=CHOSEN),
                              label("Label", fill(), align=CENTRE, **({"text": option[0]} if isinstance(option, list) else {"key": option})),
                              color="#2a3a54", Button={}) for i, option in enumerate(options)])


def volume(name, place):
    way = f"Box/{name}/Volume/Way/"
    return row(name, place, panel(
        "Volume", at((0, 0.5), 338, 0, 764, 32),
        node("Way", fill(), panel("Fill", fill(), color="#d9a441"), panel("Handle", fill(-18, -12, -18, -12, high=(0, 1)), color=INK)),
        color="#0c1424", Slider={"fillRect": way + "Fill", "handleRect": way + "Handle"}))


kit.write("screens/UI-Settings.prefab", screen(
    node("Shade", fill(), Image={"color": "#0e172880"}, Button={}),
    panel("Box", at(MIDDLE, 0, 0, 1216, 808),
          image("Icon", at((0, 1), 48, -44, 48, 48), "icon_gear.png", "#f0c060"),
          label("Title", at((0, 1), 112, -32, 600, 72), size=46, color=GOLD, key="settings_title"),
          choice("Quality", 0, *[f"settings_quality_{i}" for i in range(4)]), choice("Rate", 1, ["30"], ["45"], ["60"]),
          choice("Language", 2, ["English"], ["中文"], ["العربية"]), volume("Music", 3), volume("Sound", 4),
          button("Restart", at((0, 0), 48, 40, 340, 76), key="settings_restart"),
          button("Close", at((1, 0), -48, 40, 260, 76), color=GREEN, key="settings_close"), color="#18243af4"),
    order=50))
