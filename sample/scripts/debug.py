"""What testers see: the GM screen and its batches, overlays, markers, and the meadow where trees fall."""
import math
import random

import numpy
from PIL import Image, ImageDraw, ImageFont

import kit
from kit import pictures
from kit.buildings import pine, tree
from kit.models import Model
from kit.screens import *
from kit.templates import fades, particles, shown, thing

small = lambda name, rect: grid(name, rect, [280, 60], button("Template", fill(), size=25), spacing=10)
kit.write("screens/UI-Debug.prefab", screen(panel(
    "Box", fill(40, 40, 40, 40), label("Title", at((0, 1), 32, -20, 300, 64), "Log", 42, GOLD),
    *(button(kind, at((0, 1), 160 + 190 * i, -24, 180, 56), kind, 26, GREEN) for i, kind in enumerate(("Logs", "Warnings", "Errors"))),
    panel("Filter", at((0, 1), 740, -24, 440, 56), label("Hint", fill(20, 0, 20, 0), "filter", 26, "#9fb0c890"), label("Text", fill(20, 0, 20, 0), size=26),
          color="#0c1424d0", InputField={"textComponent": "Box/Filter/Text", "placeholder": "Box/Filter/Hint"}),
    button("Close", at((1, 1), -32, -24, 180, 56), "Close", 26),
    panel("Log", fill(32, 32, 640, 104), label("Text", fill(20, 16, 20, 16), size=22, align=0), color="#0c1424f0", RectMask2D={}),
    small("Tools", at((1, 1), -32, -104, 570, 500)), label("Heading", at((1, 0), -32, 260, 570, 56), "Batches", color=PALE),
    small("Batches", at((1, 0), -32, 32, 570, 220)), color="#18243af8"), order=70))


def batch(name, comment, *commands):
    kit.write(f"screens/GM{name.replace(' ', '')}.asset", {"PreEditGMBatch": {"name": name, "comment": comment, "cmdList": [
        {"cmd": cmd, "paraList": [{"key": key, "value": str(value)} for key, value in paras.items()]} for cmd, paras in commands]}})
    return f"GM{name.replace(' ', '')}.asset"


kit.write("screens/GMBatches.asset", {"PreEditGMBatchDatas": {"gmBatchList": [
    batch("Join the Lions", "an alliance, and its mark", ("cue", {"name": "alliance.join"}), ("cue", {"name": "alliance.mark"})),
    batch("Drop the line", "the server hangs up", ("cue", {"name": "link.drop"})),
    batch("Slow motion", "a quarter of the speed", ("timescale", {"value": 0.25})),
    batch("Full speed", "as it was", ("timescale", {"value": 1}))]}})

kit.write("screens/UI-DebugFPS.prefab", screen(
    label("Text", at((0, 1), 24, -100, 1500, 90), align=0, color="#ffff80"),
    panel("GMTool", at((1, 1), -24, -100, 150, 70), label("BtnTxtGM", fill(8, 0, 0, 0)), Button={}), order=80))
kit.write("builtin/Launch/LaunchUI/UI-PowerPanel.prefab", screen(
    node("Back", at((1, 0.5), -24, 0, 520, 340), label("Text", fill(20, 14, 20, 14), size=26, align=0), Image={"color": "#0c1424d0", "raycastTarget": False}),
    order=80, **{"PowerPanel": {"battery": "Back/Text"}}))
kit.write("screens/UI-Movie.prefab", screen(node("Picture", at((0.5, 0.5), 0, 0, 960, 540))))
kit.write("screens/UI-Login.prefab", screen(label("Text", at((0.5, 0.5), 0, 0, 1200, 90), "The map's test has ended", 46, GOLD, CENTRE)))

square = Model(1)
square.faces = [([(-5, 0, -5), (5, 0, -5), (5, 0, 5), (-5, 0, 5)], [0, 1, 0], [[255] * 3] * 4)]
square.save("debug/debug_square.gltf")
kit.write("debug/DebugArea.mat", {"shader": "effect"})
kit.write("debug/DebugArea.prefab", thing(**shown("debug_square.gltf", "DebugArea.mat")))
for digit in range(10):
    icon = Image.new("RGBA", (64, 64), (255, 255, 255, 0))
    ImageDraw.Draw(icon).text((32, 32), str(digit), "white", ImageFont.truetype("DejaVuSans-Bold.ttf", 46), "mm", stroke_width=3, stroke_fill="black")
    pictures.save(f"builtin/Gizmos/Shuzi_{digit}.png", icon)

# The demo finds trees by their objects' names, and grass by its material's.
MIDDLE, chance = (700, 105, 700), random.Random(2)
tuft = Model(0.6)
for _ in range(14):
    tuft.tower(3, chance.uniform(-0.55, 0.55), chance.uniform(-0.55, 0.55), 0, chance.uniform(0.4, 0.75), 0.09, 0, chance.choice(("a4cc58", "c4d468")),
               tilt=(chance.uniform(-0.2, 0.2), chance.uniform(-0.2, 0.2)))
for name, model in {"tuft": tuft, "tree": tree("5f9c3c", "7db848"), "pine": pine("3f7d4c")}.items():
    model.save(f"debug/meadow_{name}.gltf")
kit.write("debug/GrassMat_meadow.mat", {"shader": "Plant"})
kit.write("debug/MeadowTree.mat", {"shader": "Plant"})
kit.write("debug/MeadowGround.mat", {"shader": "Lit", "values": {"_BaseColor": "#6c8f48"}})


def plant(name, x, z, mesh, material):
    return thing(name, Transform={"position": [MIDDLE[0] + x, MIDDLE[1], MIDDLE[2] + z], "rotation": [0, chance.randrange(360), 0]}, **shown(mesh, material))


demo = {"camera_move_speed": 6, "Grass_BurnArea": 4}
kit.write("debug/Meadow.prefab", thing(children=[
    thing("Camera", tag="MainCamera", Transform={"position": [MIDDLE[0], 118, MIDDLE[2] - 16], "rotation": [40, 0, 0]}, Camera={"fieldOfView": 40, "cullingMask": 1},
          **{"TestClick": demo | {"TreeDropArea": 4, "Grass_SpreadSpeed": 2, "Grass_Radius": 0.1}, "TestBlowed": demo | {"spreadSpeed": 2}}),
    thing("Sun", Transform={"rotation": [42, 48, 0]}, Light={}),
    thing("Ground", Transform={"position": MIDDLE, "scale": [12, 1, 12]}, **shown("debug_square.gltf", "MeadowGround.mat")),
    *(plant("leaf", 4 * x + chance.uniform(-1.3, 1.3), 4 * z + chance.uniform(-1.3, 1.3), chance.choice(("meadow_tree.gltf", "meadow_pine.gltf")), "MeadowTree.mat")
      for x in range(-5, 6) for z in range(-1, 5)),
    *(plant("grass", 1.2 * x, 1.2 * z, "meadow_tuft.gltf", "GrassMat_meadow.mat") for x in range(-14, 15) for z in range(-6, 12))]))

y, x = numpy.mgrid[-1:1:32j, -1:1:32j]
pictures.save("builtin/Assets/Res/Effect/glow.png", numpy.dstack([numpy.full((32, 32, 3), 255), (1 - numpy.hypot(x, y)).clip(0) * 255]))
kit.write("builtin/Assets/Res/Effect/Glow.mat", {"shader": "effect", "values": {"_BaseMap": "Assets/Res/Effect/glow.png"}})
for name, color, speed in (("eff_scene_ranshao_01", "#ff9a30", 0.5), ("eff_scene_chuicao_01", "#f0f8d0", 0.9)):
    kit.write(f"builtin/Assets/Res/Effect/Prefab/scene/{name}.prefab", particles(
        None, [0, 0, 0], "Assets/Res/Effect/Glow.mat", {"duration": 2, "loop": False, "startLifetime": 1, "startSpeed": speed, "startSize": 0.16, "startColor": color},
        emission={"rateOverTime": 90}, shape={"kind": "Sphere", "radius": 0.7}, colorOverLife=fades((0, 1), (1, 0))))

swell = lambda style: {"style": style, "duration": 1, "from": [0.2, 0.2, 1], "to": [1, 1, 1]}
kit.write("screens/UI-Tweens.prefab", screen(
    panel("Once", at((1, 1), -24, -110, 240, 90), label("Label", fill(), "Once", align=CENTRE), color=GREEN, TweenScale=swell("Once")),
    panel("Always", at((1, 1), -24, -220, 240, 90), label("Label", fill(), "To and fro", align=CENTRE), TweenScale=swell("PingPong")), TweenTest={}))
