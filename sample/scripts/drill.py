"""What the drill ground needs beside the armies: a fort, a pond, and the tag that follows a guard."""
import math

import kit
from kit.models import Model
from kit.screens import at, fill, label, panel, CENTRE
from kit.templates import shown, thing

STONE, DARK, ROOF = "c4bca8", "8d8778", "3f78d8"
fort = Model().tower(8, 0, 0, 0, 0.8, 1.95, 1.85, STONE).tower(8, 0, 0, 0.8, 0.1, 1.95, 1.95, DARK).box(0, 0, -1.76, 0.6, 0.6, 0.1, "5a3a24")
for i in range(24):
    fort.tower(4, 1.78 * math.cos(i * math.tau / 24), 1.78 * math.sin(i * math.tau / 24), 0.9, 0.14, 0.12, 0.12, STONE, turn=(i + 3) * math.tau / 24)
fort.tower(8, 0, 0.4, 0.9, 1, 0.7, 0.65, STONE).tower(8, 0, 0.4, 1.9, 0.9, 0.85, 0, ROOF).save("drill/DrillFort.gltf")
kit.write("drill/DrillFort.prefab", thing(**shown("DrillFort.gltf", "field.mat")))

kit.write("drill/DrillTag.prefab", panel(None, at((0.5, 0.5), 0, 0, 120, 40), label("Name", fill(), "Guard", 26, align=CENTRE), color="#a02820e0") | {"layer": 5})

kit.write("drill/DrillRound.asset", {"AnimationClipData": {"FPS": 2, "Length": 12, "Loop": True, "Frames": [
    {"Pos": [math.cos(i * math.tau / 24), 0, math.sin(i * math.tau / 24)]} for i in range(25)]}})
kit.write("drill/DrillBait.asset", {"MeshEntityData": {"Scale": 0.4, "Animation": {"Clips": ["DrillRound.asset"]}, "Renderer": {"SharedMesh": "Lily.gltf", "SharedMaterials": ["field.mat"]}}})
for name in ("Koi", "Carp"):
    kit.write(f"drill/Drill{name}.asset", {"SimpleMeshEntityData": {"Scale": 0.55, "Renderer": {"SharedMesh": f"{name}.gltf", "SharedMaterials": ["field.mat"]}}})
kit.write("drill/DrillPond.asset", {"FishSchoolData": {
    "FollowTargets": ["DrillBait.asset"], "Fishes": [{"Prefab": "DrillKoi.asset", "Count": 10}, {"Prefab": "DrillCarp.asset", "Count": 6}], "InitialSize": [2.4, 0.02, 2.4],
    "SeparationWeight": [0.7, 1], "AlignmentWeight": [0.2, 0.5], "FollowWeight": [1.4, 1.8], "MoveSpeed": [0.35, 0.55], "Radius": 2.4}})
