"""The field of the crowd, and the entities on it: baked soldiers and horses, a wall, fish, a drum and a clash."""
import math
import pathlib
import random
import sys

import numpy

import kit
from kit import pictures, rgb
from kit.buildings import pine, tree
from kit.figures import Figure, footman, stand, walk
from kit.models import Model
from kit.sounds import pluck, sequence, sheet, times
from kit.templates import shown, thing

sys.path.append(str(pathlib.Path(__file__).parents[2] / "tools"))
from bake import bake

COAT, SKIN, STEEL, LEATHER, WOOD = "ff00ff", "e8b890", "c8ccd4", "4a3a30", "70492e"  # the coat takes the entity's colour
CLIPS = ("idle", "Loop"), ("run", "Loop"), ("attack", "Once")
GROUND = 105


def run(part):
    pose = {bone: tuple(1.35 * angle for angle in angles) for bone, angles in walk(part).items()}
    return pose | {"Chest": (14, pose["Chest"][1], 0), "ArmR": (20, 0, 5)}


def attack(part):
    reach = math.sin(math.pi * part) ** 0.5
    thrust = math.sin(math.pi * min(max(part * 2 - 0.5, 0), 1))
    return {"move": (0, -0.05 * reach, 0.25 * thrust), "Chest": (16 * thrust, 25 * reach - 50 * thrust, 0), "ArmR": (62 * reach, 0, 5),
            "ArmL": (-50 * reach, 0, -10), "ThighL": (-36 * reach, 0, 0), "ShinL": (30 * reach, 0, 0), "ThighR": (26 * reach, 0, 0)}


def gallop(part):
    swing = lambda late: math.sin((part - late) * math.tau)
    return {"move": (0, 0.07 * swing(0.1), 0), "Body": (5 * swing(0.3), 0, 0), "Neck": (8 * swing(0.5), 0, 0), "Leg0": (40 * swing(0), 0, 0),
            "Leg1": (40 * swing(0.1), 0, 0), "Leg2": (40 * swing(0.5), 0, 0), "Leg3": (40 * swing(0.6), 0, 0)}


def riding(pose, horse):
    return lambda part: pose(part) | {"move": (0, 0.62 + horse(part).get("move", (0, 0, 0))[1], 0), "Hips": (0, 0, 0),
                                      "ThighL": (-45, 0, -32), "ThighR": (-45, 0, 32), "ShinL": (55, 0, 20), "ShinR": (55, 0, -20)}


def graze(part):
    return {"Neck": (10 * math.sin(part * math.tau), 0, 0)}


def paw(part):
    return {"Neck": (-20 * math.sin(part * math.pi), 0, 0), "Leg0": (-60 * math.sin(part * math.pi), 0, 0)}


def soldier(level):
    """All levels have the same bones, and so share one picture of them. The coarsest has 60 triangles."""
    f = footman(COAT, COAT).bone("Hand", "ArmR", (0.26, 0.5, 0.07)).bone("Tip", "ArmR", (0.26, 1.5, 0.07))
    f.takes = {}
    if level:
        f.parts, sides = [], 6 if level == 1 else 3
        for side, x in (("L", -0.085), ("R", 0.085)):
            f.part("Thigh" + side).tower(sides, x, 0, 0, 0.45, 0.06, 0.09, "a89c84")
        f.part("Chest").tower(sides + 1, 0, 0, 0.38, 0.46, 0.19, 0.22, COAT)
        f.part("Head").tower(sides, 0, 0, 0.84 + 0.16 * (level == 1), 0.32 - 0.15 * (level == 1), 0.17, 0, STEEL)
        f.part("ArmR").tower(3, 0.26, 0.07, 0, 1.55, 0.03, 0.015, WOOD)
        f.part("ArmL").box(-0.3, 0.38, 0.03, 0.04, 0.38, 0.3, COAT)
    if level == 1:
        f.part("Head").tower(6, 0, 0, 0.84, 0.17, 0.105, 0.125, SKIN)
        f.part("ArmR").box(0.23, 0.5, 0, 0.1, 0.3, 0.1, COAT)
    return f


def horse():
    f, hide = Figure().bone("Body", None, (0, 0.8, 0)).bone("Neck", "Body", (0, 0.95, 0.45)), "8a5a36"
    f.part("Body").box(0, 0.62, 0, 0.38, 0.4, 1.15, hide).box(0, 0.6, 0, 0.44, 0.45, 0.6, COAT).tower(4, 0, -0.78, 0.5, 0.48, 0.02, 0.07, LEATHER, tilt=(0, 0.2))
    (f.part("Neck").tower(4, 0, 0.45, 0.9, 0.5, 0.21, 0.13, hide, tilt=(0, 0.22)).box(0, 1.27, 0.8, 0.17, 0.2, 0.42, hide)
     .tower(4, 0, 0.32, 1, 0.54, 0.06, 0.06, LEATHER, tilt=(0, 0.26)).box(0, 1.28, 1.02, 0.15, 0.16, 0.05, "e8e0d0"))
    for i, (x, z) in enumerate(((-0.13, 0.44), (0.13, 0.44), (-0.13, -0.44), (0.13, -0.44))):
        f.bone(f"Leg{i}", "Body", (x, 0.68, z)).part(f"Leg{i}").tower(4, x, z, 0.08, 0.62, 0.055, 0.11, hide).box(x, 0, z, 0.1, 0.09, 0.12, LEATHER)
    return f


def figure(name, shape, poses, levels=(), bones=()):
    for (clip, _), seconds, pose in zip(CLIPS, (2, 0.6, 0.9), poses):
        shape.take(clip, seconds, pose)
    shape.save(f"crowd/{name}.gltf")
    bake(kit.path(f"crowd/{name}.gltf"), kit.path(f"crowd/{name}"), CLIPS, bones)
    kit.write(f"crowd/{name}.mat", {"shader": "BakedFigure", "values": {"_Bones": f"{name}_bones.png"}})
    renderer = {"SharedMesh": f"{name}.gltf", "SharedMaterials": [f"{name}.mat"], "Radius": 0.6, "Height": 1.2, "MaterialGroup": {},
                "LodGroup": {"Items": [{"SharedMesh": level} for level in levels]}}
    kit.write(f"crowd/{name}.asset", {"MeshEntityData": {"Renderer": renderer, "SkeletonAnimation": f"{name}_clips.asset"}})
    return renderer


LEVELS = ["Spearman1.gltf", "Spearman2.gltf"]
for level in (1, 2):
    soldier(level).save("crowd/" + LEVELS[level - 1])
SPEARMAN = figure("Spearman", soldier(0), (stand, run, attack), LEVELS, ("Chest", "Hand", "Tip"))
figure("Lancer", soldier(0), (riding(stand, graze), riding(run, gallop), riding(attack, paw)), LEVELS, ("Chest",))
figure("Charger", horse(), (graze, gallop, paw))


def still(name, model, kind="SimpleMeshEntityData", **more):
    model.save(f"crowd/{name}.gltf")
    kit.write(f"crowd/{name}.asset", {kind: {"Renderer": {"SharedMesh": f"{name}.gltf", "SharedMaterials": ["field.mat"]}, **more}})


def pointed(length, width, height, color, at=0):
    """A double pyramid along z."""
    ring = [(width, 0, at), (0, height, at), (-width, 0, at), (0, -height, at)]
    return [[ring[i], ring[(i + 1) % 4], (0, 0, at + tip)] for i in range(4) for tip in length], color


kit.write("crowd/field.mat", {"shader": "lit"})
still("Brand", Model(1).tower(6, 0, 0.1, -0.15, 0.5, 0.025, 0.04, WOOD).tower(6, 0, 0.1, 0.35, 0.12, 0.05, 0.08, LEATHER))
still("Plinth", Model().tower(8, 0, 0, 0, 0.12, 1.15, 1.1, "8d8778").tower(8, 0, 0, 0.12, 0.14, 0.9, 0.85, "b9b2a0"))
kit.write("crowd/Torchbearer.asset", {"MeshEntityData": {"Renderer": SPEARMAN, "SkeletonAnimation": "Spearman_clips.asset", "Attachment": {"Attachments": [
    {"ResName": {"ResType": "Mesh", "ResName": "Brand.asset"}, "BindPointName": "Hand", "LocalPosition": [0.08, 0, 0]}]}}})

# Fish, and the lily that draws them round the pond.
for name, color, patch in (("Koi", "f07828", "fff4e0"), ("Carp", "f4f0e8", "d83828")):
    still(name, Model(1).piece(*pointed((0.22, -0.34), 0.1, 0.08, color)).piece(*pointed((0.18, -0.01), 0.12, 0.03, patch, -0.44))
          .piece(*pointed((0.1, -0.03), 0.18, 0.02, patch, 0.02)), Scale=1.5)
kit.write("crowd/LilyRound.asset", {"AnimationClipData": {"FPS": 2, "Length": 18, "Loop": True, "Frames": [
    {"Pos": [2.5 * math.cos(i * math.tau / 36), 0, 2.5 * math.sin(i * math.tau / 36)], "Rot": [0, -i * 10, 0]} for i in range(37)]}})
still("Lily", Model(1).tower(9, 0, 0, 0.3, 0.03, 0.6, 0.6, "4f9a48").tower(6, 0, 0, 0.33, 0.2, 0.1, 0.32, "f8b0d0").tower(6, 0, 0, 0.5, 0.08, 0.1, 0.08, "f8d850"),
      "MeshEntityData", Animation={"Clips": ["LilyRound.asset"]})
kit.write("crowd/Pond.asset", {"FishSchoolData": {
    "FollowTargets": ["Lily.asset"], "Fishes": [{"Prefab": "Koi.asset", "Count": 45}, {"Prefab": "Carp.asset", "Count": 25}], "InitialSize": [6, 0.2, 6],
    "SeparationWeight": [0.7, 1.2], "AlignmentWeight": [0.2, 0.5], "FollowWeight": [1.3, 1.7], "MoveSpeed": [0.75, 1.1], "Radius": 9}})

# Five rings of wall.
Model().box(0, 0, 0, 0.86, 1.1, 0.5, "c4bca8").box(0, 1.1, 0, 0.88, 0.1, 0.6, "8d8778").box(0, 1.2, 0, 0.45, 0.3, 0.5, "c4bca8").save("crowd/WallPiece.gltf")
pieces = []
for count in (50, 75, 100, 125, 150):
    for i in range(count):
        radius, s, c = count * 0.8 / math.tau, math.sin(i * math.tau / count), math.cos(i * math.tau / count)
        pieces.append({"LocalToRoot": [[c, 0, -s, 0], [0, 1, 0, 0], [s, 0, c, 0], [radius * s, 0, radius * c, 1]]})
kit.write("crowd/Ramparts.prefab", thing(Transform={"position": [0, GROUND, 0]}, ScenePrefabInfo={"TotalBatch": 1, "TotalInstance": 500, "BatchGroups": [{
    "SharedMesh": "WallPiece.gltf", "SharedMaterials": ["field.mat"], "CastShadows": "On", "ReceiveShadows": True,
    "Instances": [{"LocalToRoot": sum(piece["LocalToRoot"], [])} for piece in pieces],
    "Bounds": {"center": [0, 0.75, 0], "extents": [20, 0.75, 20]}, "MeshBounds": {"center": [0, 0.75, 0], "extents": [0.45, 0.75, 0.3]}}]}))

# The field: a meadow in a ring of trees.
light = 1 + 0.07 * pictures.noise(3, 5, 512) + 0.05 * pictures.noise(4, 37, 512) + 0.035 * pictures.noise(5, 170, 512)
pictures.save("crowd/meadow.png", pictures.mix(rgb("6a9a48"), rgb("9aa454"), pictures.noise(6, 9, 512) * 0.7) * light[..., None], mips=True, wrap="repeat")
kit.write("crowd/meadow.mat", {"shader": "lit", "values": {"_MainTex": "meadow.png"}})
meadow = Model(1)
meadow.faces.append(([(-400, 0, -400), (-400, 0, 400), (400, 0, 400), (400, 0, -400)], (0, 1, 0), [(255, 255, 255)] * 4))
meadow.save("crowd/Meadow.gltf", uvs=lambda p: (p[0] / 36, p[2] / 36))
tree("4c8a3c", "6aa848").save("crowd/FieldTree.gltf")
pine("35704a").save("crowd/FieldPine.gltf")
place, trees = random.Random(3), []
for _ in range(260):
    angle, far = place.uniform(-0.3, math.pi + 0.3), place.uniform(36, 75)
    trees.append(thing(Transform={"position": [1.2 * far * math.cos(angle), 0, far * math.sin(angle)], "scale": [place.uniform(1.3, 2.4)] * 3},
                       **shown(place.choice(("FieldTree.gltf", "FieldPine.gltf")), "field.mat")))
kit.write("crowd/Field.prefab", thing(Transform={"position": [0, GROUND, 0]}, children=[
    thing("Camera", tag="MainCamera", Camera={"fieldOfView": 38, "cullingMask": 1, "clear": "Skybox"}),
    thing("Sun", Transform={"rotation": [48, 40, 0]}, Light={"shadows": "Soft", "color": [0.8, 0.73, 0.6, 1]}),
    thing("Meadow", **shown("Meadow.gltf", "meadow.mat")), *trees]))

drum = sequence(1.2, *[(beat, share * pluck(110, 0.28, 14)) for beat, share in ((0, 1), (0.3, 0.5), (0.6, 0.8), (0.9, 0.5))])
sheet("Crowd", March=(drum + 0.15 * numpy.sin(2 * numpy.pi * 555 * times(1.2)),
                      {"category": "Effects", "bus": "World", "loop": True, "near": 6, "far": 40, "volume": 0.6}),
      Clash=(pluck(1900, 0.3, 14, (1, 0.6, 0.5)), {"category": "Effects", "bus": "World", "near": 6, "far": 40, "volume": 0.25}))
