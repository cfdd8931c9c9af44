"""The chat's screen."""
import math

import kit
from kit import pictures
from kit.screens import *

pictures.save("screens/chat_disc.png", pictures.icon([[[(12 + 11.7 * math.cos(a * math.pi / 48), 12 + 11.7 * math.sin(a * math.pi / 48))
                                                        for a in range(96)]]], size=96))


def disc(name, rect, *children, color="#ffffff"):
    return node(name, rect, *children, Image={"sprite": "chat_disc.png", "color": color, "raycastTarget": False})


def face(rect):
    return disc("Face", rect, words("Letter", fill(), size=36, align=CENTRE))


def column(name, rect, item, spacing):
    return node(name, rect, item, VerticalLayoutGroup={"spacing": spacing, "childControlWidth": True, "childForceExpandHeight": False},
                ContentSizeFitter={"verticalFit": 2})


def side(name, x, color):
    """Face and bubble at the left (0) or right (1) edge. The game gives the bubble its width, and the row its height."""
    bubble = {"anchorMin": [x, 0], "anchorMax": [x, 1], "pivot": [x, 0.5], "position": [88 * (1 - 2 * x), 0, 0], "size": [400, 0]}
    return node(name, fill(), face(at((x, 1), 0, -4, 72, 72)),
                panel("Bubble", bubble, words("Note", fill(28, -44, 28, 12, low=(0, 1)), size=22, color="#c4d2e4"),
                      words("Text", fill(28, 14, 28, 46), align=0, overflow=1), color=color))


conversation = panel(
    "Template", at((0, 1), 0, 0, 520, 116), panel("Selected", fill(), color=BUTTON), face(at((0, 0.5), 18, 0, 76, 76)),
    words("Name", at((0, 1), 112, -14, 300, 44), size=32), label("Time", at((1, 1), -20, -16, 100, 40), size=22, color=PALE, align=RIGHT),
    words("Last", at((0, 0), 112, 16, 360, 36), size=23, color=PALE),
    disc("Badge", at((1, 0), -20, 14, 42, 42), label("Count", fill(), size=24, align=CENTRE), color="#e0524a"), color="#2a3a5480")

kit.write("screens/UI-Chat.prefab", screen(
    node("Shade", fill(), Image={"color": "#0a1028a0"}),
    panel("Side", fill(24, 112, -604, 104, high=(0, 1)),
          label("Title", at((0, 1), 32, -18, 250, 64), size=42, color=GOLD, key="chat_title"),
          button("Found", at((1, 1), -24, -22, 240, 56), size=26, key="chat_new_group"),
          node("View", fill(20, 88, 20, 96), column("Conversations", fill(low=(0, 1)) | {"pivot": [0.5, 1]}, conversation, 8),
               Image={"color": "#00000000"}, RectMask2D={}, ScrollRect={"content": "Side/View/Conversations", "horizontal": False}),
          label("Status", at((0, 0), 32, 22, 280, 48), size=26, color=PALE),
          grid("Steps", at((1, 0), -28, 36, 244, 20), [20, 20], disc("Template", fill(), color="#ffffff26"), spacing=8)),
    panel("Talk", fill(620, 112, 24, 104),
          node("Title", at((0, 1), 32, -18, 900, 64), words("Text", fill(), size=42, color=GOLD), Image={"color": "#00000000"},
               InputField={"textComponent": "Talk/Title/Text", "characterLimit": 30}),
          button("Leave", at((1, 1), -28, -22, 180, 56), size=26, key="chat_leave"),
          node("View", fill(28, 116, 28, 96),
               column("Messages", fill(high=(1, 0)) | {"pivot": [0.5, 0]},
                      node("Template", at((0, 1), 0, 0, 1000, 100), side("Other", 0, "#33445f"), side("Own", 1, "#2f6e4a")), 14),
               Image={"color": "#00000000"}, RectMask2D={}, ScrollRect={"content": "Talk/View/Messages", "horizontal": False}),
          button("News", at((0.5, 0), 0, 128, 360, 56), size=26, color="#8a6a30", key="chat_news"),
          panel("Input", fill(28, 24, 224, -96, high=(1, 0)), label("Hint", fill(24, 0, 24, 0), color="#9fb0c890", key="chat_hint"),
                words("Text", fill(24, 0, 160, 0)), label("Count", at((1, 0.5), -20, 0, 130, 48), size=24, align=RIGHT), color="#0c1424d0",
                InputField={"textComponent": "Talk/Input/Text", "placeholder": "Talk/Input/Hint", "characterLimit": 200, "keepsOnEscape": True}),
          button("Send", at((1, 0), -28, 24, 180, 72), color=GREEN, key="chat_send"))))
