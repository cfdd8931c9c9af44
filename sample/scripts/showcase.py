"""The menu of the show-cases, and the frame around the one that is open."""
import kit
from kit.screens import *

kit.write("screens/UI-Menu.prefab", screen(
    node("Shade", fill(), Image={"color": "#0e1728c0"}),
    panel("Box", at((0.5, 0.5), 0, 0, 1440, 800),
          label("Title", at((0, 1), 48, -32, 900, 72), size=46, color=GOLD, key="menu_title"),
          button("Close", at((1, 1), -48, -32, 240, 72), key="world_back"),
          grid("List", fill(48, 48, 48, 144), [324, 96], button("Template", fill(), size=34), spacing=16)),
    order=12))

kit.write("screens/UI-Showcase.prefab", screen(
    button("Back", at((0, 1), 24, -24, 180, 64), key="menu_back"),
    panel("Caption", fill(220, -88, 24, 24, low=(0, 1)), words("Text", fill(24, 0, 24, 0)), color="#18243ab0"),
    grid("Buttons", fill(24, 24, 24, -224, high=(1, 0)), [222, 64], button("Template", fill(), size=26), align=7),
    order=40))
