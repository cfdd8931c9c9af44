"""The page of a battle that is watched, live or again."""
import kit
from kit.screens import CENTRE, GOLD, GREEN, PALE, RIGHT, at, button, fill, label, node, panel, screen

TOP = (0.5, 1)


def side(name, x, color, align):
    return node(name, at(TOP, x, -10, 440, 84), label("Name", at(TOP, 0, 0, 440, 46), size=28, **align),
                panel("Bar", at(TOP, 0, -52, 440, 22), panel("Left", fill(), color=color), color="#0c1424"))


ORDERS = ("Replay", "Pause", "Speed", "Skip", "Leave")
kit.write("screens/UI-Battle.prefab", screen(panel(
    "Page", at(TOP, 0, -108, 1240, 150),
    side("Attackers", -380, "#f0503c", {}), side("Defenders", 380, "#4aa8ff", {"align": RIGHT}),
    label("Round", at(TOP, 0, -14, 300, 70), size=34, color=GOLD, align=CENTRE),
    label("Note", at(TOP, 0, -96, 1200, 44), size=24, color=PALE, align=CENTRE),
    *[button(order, at(TOP, (i - 2) * 200, -160, 188, 56), order, 26, **({"color": GREEN} if i == 0 else {})) for i, order in enumerate(ORDERS)],
    color="#18243ad8"), order=12))
