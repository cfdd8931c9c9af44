"""What goes with marches: their lines, an escort's box and smoke, the crane that unloads it, and the dust of a battle's start."""
import numpy

import kit
from kit import pictures
from kit.clips import track
from kit.models import Model
from kit.templates import fades, particles, shown, thing

x, y = numpy.meshgrid(*[numpy.linspace(-1, 1, 32)] * 2)
arrow = (0.42 - abs(x + abs(y) * 0.6 - 0.3)).clip(0) * 2400 * (abs(y) < 0.9)
pictures.save("map/march_arrow.png", numpy.dstack([x * 0 + 255] * 3 + [numpy.maximum(arrow, (abs(y) < 0.9) * 60).clip(0, 255)]), wrap="repeat", mips=True)
kit.write("map/MarchLine.mat", {"shader": "effect", "values": {"_BaseMap": "march_arrow.png", "_BaseMap_ST": [1.8, 1, 0, 0], "_USpeed": -1}})
for name, color in {"green": "#8cff3ce6", "blue": "#2ce0ffe6", "white": "#ffffffb4", "red": "#ff4030f0"}.items():
    kit.write(f"map/marchline_{name}.prefab", thing(
        LineRenderer={"materials": ["MarchLine.mat"], "useWorldSpace": True, "textureMode": "Tile", "startWidth": 0.3, "endWidth": 0.3,
                      "startColor": color, "endColor": color},
        CSMarchlineScale={"ViewDistRange": [25, 200], "LineWidthRange": [0.26, 1.1]}))

for name, wood, bands in (("Plain", "a8754a", "4a4a52"), ("Royal", "7a3fb0", "f0c040")):
    box = Model(0.9).box(0, 0.3, -0.1, 0.62, 0.42, 0.8, wood).roof(0, 0.72, -0.1, 0.66, 0.16, 0.84, wood)
    for z in (-0.36, 0.16):
        box.box(0, 0.29, z, 0.66, 0.5, 0.08, bands)
    box.save(f"map/EscortBox{name}.gltf")
    kit.write(f"map/EscortBox{name}.prefab", thing(**shown(f"EscortBox{name}.gltf", "Stone.mat")))

for plunders, color, rate in ((1, "#b8b4ac", 7), (2, "#3c3834", 14)):
    for suffix, share in (("", 1), ("_low", 0.4)):
        kit.write(f"map/eff_sence_shipsmoke0{plunders}{suffix}.prefab", thing(Transform={}, children=[particles(
            "Smoke", [0, 1.1, 0], "ObjectPuff.mat",
            {"startLifetime": [1.4, 2], "startSpeed": [0.7, 1], "startSize": [0.5, 0.8], "startColor": color, "worldSpace": True},
            emission={"rateOverTime": rate * share}, shape={"kind": "Cone", "radius": 0.15, "angle": 10}, sizeOverLife=[[0, 0.6], [1, 2]],
            colorOverLife=fades((0, 0), (0.1, 0.9), (1, 0)))]))

kit.write("map/Eff_dashijie_bingzhong_chuchang.prefab", thing(Transform={}, children=[particles(
    "Dust", [0, 0.8, 0], "ObjectPuff.mat",  # above the ground, which would cut off what is below it
    {"loop": False, "duration": 0.1, "startLifetime": [0.9, 1.6], "startSpeed": [1.5, 3.2], "startSize": [0.9, 1.7], "startColor": "#e0d0b0"},
    emission={"rateOverTime": 0, "bursts": [{"time": 0, "count": 26}]}, shape={"kind": "Hemisphere", "radius": 1.3},
    colorOverLife=fades((0, 0), (0.1, 0.5), (1, 0)))]))


def bone(name, place, child=None, model=None):
    if model:
        model.save(f"map/Crane{name}.gltf")
    return thing(name, children=child and [child], Transform={"position": place}, **(shown(f"Crane{name}.gltf", "Stone.mat") if model else {}))


# It stands two units from the box, with the jib along z. The box hangs on from the fifth second, 0.3 along the hook's x.
WOOD, IRON = "b07c48", "50545c"
hook = bone("Bone008", [0, -1, 0], bone("P_guazai", [0.3, -0.9, 0]), Model(1).box(0, -0.05, 0, 0.5, 0.08, 0.5, IRON))
rope = bone("Bone007", [0, 0, 0], hook, Model(1).box(0, -1, 0, 0.04, 1, 0.04, "30281e"))
jib = bone("Bone004", [0, 2.2, 0], bone("Bone009", [0, 0, 2], bone("Bone006", [0, 0, 0], rope)),
           Model(1).box(0, 0, 0.7, 0.18, 0.18, 2.9, WOOD).box(0, -0.35, -0.6, 0.5, 0.4, 0.5, IRON).roof(0, 0.18, 0, 0.7, 0.35, 0.7, "c0543a"))
mast = bone("Bone003", [0, 0.3, 0], jib, Model(0.85).tower(4, 0, 0, 0, 2.2, 0.3, 0.18, WOOD))
foot = bone("Bone001", [0, 0, 0], mast, Model(0.8).tower(8, 0, 0, 0, 0.3, 0.8, 0.7, "9a968c"))
MAST = "root/Bone001/Bone003"
kit.write("map/Crane@work.asset", {"AnimationClip": {"tracks": [
    track("root", "Scale", (0, [1, 0.05, 1]), (0.8, [1, 1, 1]), (10, [1, 1, 1])),
    track(MAST, "Rotation", (0, [0, 120, 0]), (1, [0, 120, 0]), (3.8, [0, 0, 0]), (6.2, [0, 0, 0]), (9, [0, -120, 0]), (10, [0, -120, 0])),
    track(MAST + "/Bone004", "Rotation", (0, [-22, 0, 0]), (3.8, [-22, 0, 0]), (4.8, [8, 0, 0]), (5.2, [8, 0, 0]), (6.2, [-22, 0, 0]), (10, [-22, 0, 0]))]}})
kit.write("map/YS_Tadiao_01.prefab", thing(children=[bone("root", [0, 0, 0], foot)],
                                           Animation={"clips": [{"name": "chufagongzuo", "clip": "Crane@work.asset"}]}))
