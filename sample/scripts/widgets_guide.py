"""The gallery's page of tutorial masks."""
import math

import numpy

from kit import pictures
from kit.gallery import *

MIDDLE, SHADE = (0.5, 0.5), (4, 8, 20, 175)


def window(size, half, corner, glow):
    """Shade with a clear rounded window, and a golden light along its edge. In pixels."""
    x, y = (abs(axis + 0.5 - size / 2) - half + corner for axis in numpy.mgrid[:size, :size])
    outside = numpy.hypot(x.clip(0), y.clip(0)) + numpy.maximum(x, y).clip(None, 0) - corner
    lit = pictures.mix(SHADE, (255, 214, 110, 255), (1 - outside.clip(0) / glow).clip(0) ** 3)
    lit[..., 3] *= (outside + 1).clip(0, 1)
    return lit


pictures.save("widgets/guide_light.png", window(256, 100, 26, 22))
pictures.save("widgets/guide_frame.png", window(128, 36, 8, 22), border=[34] * 4)


def order(name, icon, y):
    return panel(name, at(MIDDLE, 0, y, 170, 170), image("Icon", at(MIDDLE, 0, 22, 84, 84), f"icon_{icon}.png", GOLD),
                 label("Label", at((0.5, 0), 0, 12, 160, 44), name, 28, align=CENTRE), color=BUTTON, Button={})


def step(place, name, title, *mask):
    stage = panel("Stage", fill(20, 76, 20, 80), order("Build", "castle", 225), order("Gather", "mine", 0), order("March", "march", -225),
                  *mask, color="#2f5a44")
    return card(name, title, (place / 3, 0), ((place + 1) / 3, 1), stage,
                label("Heard", fill(28, 16, 28, -64, high=(1, 0)), "Tap the lit button", 28, PALE))


hexagon = [[128 * math.cos(-i * math.tau / 6), 128 * math.sin(-i * math.tau / 6)] for i in range(6)]
page("Guide",
     step(0, "Light", "A light that follows", node("Arrow", at(MIDDLE, 0, 225, 226, 226)),
          node("Mask", fill(), GuideHightPassEventLightMask={"texture": "guide_light.png", "arrow": "Page/Light/Stage/Arrow"})),
     step(1, "Frame", "A frame around any control",
          node("Mask", fill(), NoviceGuideFilter={"sprite": "guide_frame.png", "isForceGuide": True})),
     step(2, "Hole", "A hole of any shape",
          node("Mask", fill(), HolloweOutImage={"color": [v / 255 for v in SHADE], "hollowOutPoints": hexagon,
                                                "hollowAreaEnableRaycast": False})))
