"""What the hot-update half puts on the map: the red of blocked land, ways, the trial ground, and the map's screen."""
import numpy

import kit
from kit import pictures
from kit.buildings import *
from kit.models import Model
from kit.screens import *
from kit.templates import shown, thing

x, y = numpy.meshgrid(*[numpy.linspace(-1, 1, 32)] * 2)
pictures.save("map/map_dash.png", numpy.dstack([x * 0 + 255] * 3 + [(0.55 - abs(x + abs(y) * 0.5 - 0.2)).clip(0) * 2000 * (abs(y) < 0.9)]),
              wrap="repeat", mips=True)
kit.write("map/MapLine.mat", {"shader": "effect", "values": {"_BaseMap": "map_dash.png", "_BaseMap_ST": [1.8, 1, 0, 0], "_USpeed": -1}})
kit.write("map/MoveCityObstacle.mat", {"shader": "unlit", "queue": 3100, "values": {
    "_Color": [1, 0.1, 0.06, 0.42], "_SrcBlend": 5, "_DstBlend": 10, "_ZWrite": 0, "_ZTest": 8, "_Cull": 0}})
kit.write("map/MoveCityObstacle.prefab", thing(Transform={}))
kit.write("map/MapOrbit.prefab", thing(VirtualCamera={"followOffset": [0, 11, -19], "orbitSpeed": 45}))
kit.write("map/MapLine.prefab", thing(LineRenderer={
    "materials": ["MapLine.mat"], "useWorldSpace": True, "textureMode": "Tile", "startWidth": 0.3, "endWidth": 0.3,
    "startColor": "#fff2c0c0", "endColor": "#fff2c0c0"}))



def model(name, built, material="Stone.mat", scale=1, **components):
    built.save(f"map/{name}.gltf")
    kit.write(f"map/{name}.prefab", thing(children=[thing("Body", Transform={"scale": [scale] * 3}, **shown(name + ".gltf", material))], **components))


column = Model()
for x, z in ((0, 0.9), (-0.5, 0), (0.5, 0), (-0.5, -0.8), (0.5, -0.8)):
    column.faces += [([(a + x, b, c + z) for a, b, c in face], normal, tints) for face, normal, tints in soldier(z > 0).faces]
model("MapTroop", column, scale=0.9, BoxCollider={"center": [0, 0.6, 0], "size": [2.2, 1.4, 2.4]})

ground = Model(1).tower(32, 0, 0, -0.1, 0.1, 8.2, 8, "c9ad78")
for step in range(56):
    angle = step * 2 * numpy.pi / 56
    if not 39 < step < 45:  # the gate
        x, z, tall = 8 * numpy.cos(angle), 8 * numpy.sin(angle), 0.8 + 0.15 * (step % 2)
        ground.tower(5, x, z, 0, tall, 0.24, 0.22, WOOD).tower(5, x, z, tall, 0.3, 0.22, 0.02, "c99a5e")
model("TrialGround", ground)

kit.write("map/TrialSeat.mat", {"shader": "unlit"})
model("eff_scene_fuben_dige_jiahao_01", Model(1).tower(20, 0, 0, 0.04, 0.02, 1.35, 1.35, "fff2c0").tower(20, 0, 0, 0.06, 0.02, 1.2, 1.2, "3f8f4f"),
      "TrialSeat.mat", BoxCollider={"size": [2.4, 0.2, 2.4]})
for number in (1, 2, 3):  # in Roman numerals
    numeral = Model(1).box(0, 0.1, 0.55, 0.4 * number + 0.2, 0.02, 0.14, "ffffff").box(0, 0.1, -0.55, 0.4 * number + 0.2, 0.02, 0.14, "ffffff")
    for stroke in range(number):
        numeral.box((stroke - (number - 1) / 2) * 0.4, 0.1, 0, 0.18, 0.02, 1.1, "ffffff")
    model(f"eff_scene_fuben_dige_shuzi_{number}", numeral, "TrialSeat.mat")

ORDERS = ("Home", "Coast", "Mountains", "Move castle", "Fly-over", "Tower view", "Orbit")
kit.write("screens/UI-World.prefab", screen(
    node("Loading", fill(),
         label("Text", at((0.5, 0.5), 0, 50, 900, 70), "The land is being laid out", 40, GOLD, CENTRE),
         panel("Bar", at((0.5, 0.5), 0, -30, 900, 30), panel("Done", fill(high=(0, 1)), color="#d9a441"), color="#0c1424"),
         Image={"color": "#141f33"}),
    node("Play", fill(),
         panel("Caption", at((0.5, 0), 0, 108, 1300, 60), label("Text", fill(), align=CENTRE), color="#18243ab0"),
         panel("Tip", at((0.5, 1), 0, -130, 900, 64), label("Text", fill(), color=GOLD, align=CENTRE), color="#0c1424e0"),
         button("Trial", at((0, 1), 24, -120, 180, 66), "Trial", 28),
         panel("Marks", at((0, 1), 24, -198, 180, 66), label("Label", fill(), "Marks", 28, align=CENTRE),
               panel("New", at((1, 1), 10, 10, 30, 30), color="#e8352a"), color=BUTTON, Button={}),
         *[button(f"Choice{i}", at((1, 0), -24, 520 - i * 88, 250, 76), "", 32, GREEN) for i in range(4)],
         *[button(order, at((0.5, 0), (i - 3) * 236, 28, 224, 66), order, 28) for i, order in enumerate(ORDERS)]),
    panel("Top", fill(24, -96, 24, 20, low=(0, 1)),
          image("Icon", at((0, 0.5), 20, 0, 48, 48), "icon_castle.png", "#f0c060"),
          label("Title", at((0, 0.5), 84, 0, 560, 64), size=38, color=GOLD),
          label("Count", at((1, 0.5), -700, 0, 420, 64), size=26, color=PALE, align=RIGHT),
          image("Clock", at((1, 0.5), -630, 0, 32, 32), "icon_clock.png", PALE),
          label("Time", at((1, 0.5), -450, 0, 170, 64), size=32),
          button("Town", at((1, 0.5), -226, 0, 204, 58), "Town", color=GREEN),
          button("Back", at((1, 0.5), -10, 0, 204, 58), key="world_back"), color="#18243ac8")))
