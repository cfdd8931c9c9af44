"""The account's screen, and what the publisher's desktop views show: pay dialog, page and spinner."""
import pathlib
import random

import numpy
from PIL import Image

import kit
from kit import pictures
from kit.screens import *
from kit.templates import thing


def row(name, place, title, action, hint=None):
    """What it is about, how it stands, perhaps something to type, and its button."""
    typed = [panel("Input", at((1, 0.5), -300, 0, 380, 68), label("Hint", fill(20, 0, 20, 0), hint, 26, "#9fb0c890"),
                   label("Text", fill(20, 0, 20, 0), size=26), color="#0c1424d0",
                   InputField={"textComponent": f"Box/{name}/Input/Text", "placeholder": f"Box/{name}/Input/Hint"})] if hint else []
    return panel(name, at((0.5, 1), 0, -130 - 124 * place, 1320, 108), label("Title", at((0, 0.5), 28, 0, 180, 60), title, color=PALE),
                 label("State", at((0, 0.5), 210, 0, 420, 60), "-"), *typed,
                 button("Do", at((1, 0.5), -20, 0, 260, 68), action, color=GREEN), color="#2a3a5480")


kit.write("screens/UI-Account.prefab", screen(panel(
    "Box", at((0.5, 0.5), 0, 0, 1400, 780), label("Title", at((0, 1), 48, -32, 900, 72), "Your account", 46, GOLD),
    row("User", 0, "Player", "Log in"), row("Mail", 1, "E-mail", "Bind", "name@example.org"), row("Gems", 2, "Gems", "Buy 60"),
    row("Gift", 3, "Gift", "Redeem", "code"), row("Notice", 4, "Notice", "Ask"))))

# It only looks like a code: no phone could read it.
chance = random.Random(3)
code = numpy.array([[chance.random() < 0.5 for _ in range(25)] for _ in range(25)])
for x, y in ((3, 3), (21, 3), (3, 21)):
    for i in range(max(x - 4, 0), min(x + 5, 25)):
        for j in range(max(y - 4, 0), min(y + 5, 25)):
            code[j, i] = max(abs(i - x), abs(j - y)) in (2, 4)
pathlib.Path("web").mkdir(exist_ok=True)  # the cloud server gives it out
Image.fromarray(numpy.pad(code, 2, constant_values=True).astype(numpy.uint8) * 255).resize((290, 290), Image.NEAREST).convert("RGB").save("web/code.png")


def plain(name, rect, color, *children, **components):
    """Built-in templates have no panel of the screens' bundle."""
    return node(name, rect, *children, Image={"color": color}, **components)


dialog = screen(plain("Shade", fill(), "#0e1728c0"), plain(
    "Box", at((0.5, 0.5), 0, 0, 1100, 600), "#223250", label("Tip", at((0, 1), 48, -32, 900, 64), size=42, color=GOLD, key="pay_tip"),
    label("Order", at((0, 1), 48, -130, 560, 300), size=32, align=0), plain("Code", at((1, 0.5), -48, -20, 420, 420), "#ffffff"),
    plain("Close", at((0, 0), 48, 48, 260, 72), BUTTON, label("Label", fill(), align=CENTRE, key="settings_close"), Button={})),
    order=60, PayGUI={"PayTxt": "Box/Order", "PayTipTxt": "Box/Tip", "PayImg": "Box/Code", "BtnClose": "Box/Close"})
dialog["components"]["Canvas"]["renderMode"] = 0
kit.write("builtin/PayGUI.prefab", dialog)
kit.write("builtin/WebView.prefab", thing(children=[thing("Page", active=False, WebPage={})], WebView={"mobileWebview": "Page"}))

y, x = numpy.mgrid[-1:1:64j, -1:1:64j]
ring = (1 - abs(numpy.hypot(x, y) - 0.78) * 6).clip(0, 0.3) / 0.3 * (numpy.arctan2(y, x) / (2 * numpy.pi) + 0.5)
pictures.save("builtin/brevon_loading.png", numpy.dstack([numpy.full((64, 64, 3), 255), ring * 255]))
