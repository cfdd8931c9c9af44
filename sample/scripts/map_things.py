"""What the hot-update half puts on the map: the red of blocked land, ways, and the trial ground."""
import numpy

import kit
from kit import pictures
from kit.buildings import *
from kit.models import Model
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
