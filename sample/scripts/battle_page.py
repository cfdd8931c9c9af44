"""The page of a battle that is watched, live or again."""
import kit
from kit.screens import *

TOP = (0.5, 1)


def side(name, x, color, outer):
    """A player's name at the outer edge, and how many he has left at the inner one."""
    name_align, count_align = (RIGHT, LEFT) if outer else (LEFT, RIGHT)
    return node(name, at(TOP, x, -10, 440, 84), words("Name", at((outer, 1), 0, 0, 340, 46), size=28, align=name_align),
                label("Count", at((1 - outer, 1), 0, 0, 96, 46), size=28, align=count_align),
                panel("Bar", at(TOP, 0, -52, 440, 22), panel("Left", fill(), color=color), color="#0c1424"))


ORDERS = {"Replay": "battle_replay", "Pause": None, "Speed": None, "Skip": "battle_skip", "Leave": "order_leave"}
kit.write("screens/UI-Battle.prefab", screen(panel(
    "Page", at(TOP, 0, -108, 1180, 150),
    side("Attackers", -350, "#f0503c", 0), side("Defenders", 350, "#4aa8ff", 1),
    label("Round", at(TOP, 0, -14, 250, 70), size=34, color=GOLD, align=CENTRE),
    label("Note", at(TOP, 0, -96, 1140, 44), size=24, color=PALE, align=CENTRE),
    *[button(order, at(TOP, (i - 2) * 200, -160, 188, 56), "", 26, GREEN if i == 0 else BUTTON, key) for i, (order, key) in enumerate(ORDERS.items())],
    color="#18243ad8"), order=12))
