"""The page of a battle that is watched, live or again."""
import kit
from kit.screens import BUTTON, CENTRE, GOLD, GREEN, PALE, RIGHT, at, button, fill, label, node, panel, screen

TOP = (0.5, 1)


def side(name, x, color, align):
    return node(name, at(TOP, x, -10, 440, 84), label("Name", at(TOP, 0, 0, 440, 46), size=28, **align),
                panel("Bar", at(TOP, 0, -52, 440, 22), panel("Left", fill(), color=color), color="#0c1424"))


ORDERS = {"Replay": "battle_replay", "Pause": None, "Speed": None, "Skip": "battle_skip", "Leave": "order_leave"}
kit.write("screens/UI-Battle.prefab", screen(panel(
    "Page", at(TOP, 0, -108, 1180, 150),
    side("Attackers", -350, "#f0503c", {}), side("Defenders", 350, "#4aa8ff", {"align": RIGHT}),
    label("Round", at(TOP, 0, -14, 250, 70), size=34, color=GOLD, align=CENTRE),
    label("Note", at(TOP, 0, -96, 1140, 44), size=24, color=PALE, align=CENTRE),
    *[button(order, at(TOP, (i - 2) * 200, -160, 188, 56), "", 26, GREEN if i == 0 else BUTTON, key) for i, (order, key) in enumerate(ORDERS.items())],
    color="#18243ad8"), order=12))
