"""The arena: its ring, its fighters and what they wear. Their skills are in arena_acts.py."""
import math
import random

import kit
from kit import rgb
from kit.buildings import BLUE, DARK, GOLD, STONE, WOOD, pine, spire, tree
from kit.figures import Figure, stand, walk
from kit.models import Model
from kit.templates import shown, thing

GROUND_LAYER, LIT_LAYER, RADIUS = 12, 17, 8
BONES = [("Hips", None, (0, 0.46, 0)), ("Chest", "Hips", (0, 0.56, 0)), ("Head", "Chest", (0, 0.84, 0)),
         ("ThighL", "Hips", (-0.085, 0.44, 0)), ("ShinL", "ThighL", (-0.085, 0.23, 0)), ("ArmL", "Chest", (-0.22, 0.78, 0)),
         ("ThighR", "Hips", (0.085, 0.44, 0)), ("ShinR", "ThighR", (0.085, 0.23, 0)), ("ArmR", "Chest", (0.22, 0.78, 0)),
         ("Hand", "ArmR", (0.24, 0.5, 0.03))]
PARTS = ("Body", "LHand", "Leg", "RHand")
OUTFITS = {  # coat, metal, trim, skin, crest
    "Steel": ("3f6ea8", "c8ccd4", "c03a34", "e8b890", "plume"),
    "Gold": ("a82c30", "f0c050", "f6f0e0", "e8b890", "wings"),
    "Night": ("4a3a78", "6a7080", "58d0c0", "d8a880", "wings"),
    "Raider": ("6a4a30", "50545c", "b04828", "86a858", "horns"),
    "Warden": ("e8dcc0", "b08848", "3f8f5a", "c89068", "plume")}


def skeleton():
    figure = Figure()
    for bone in BONES:
        figure.bone(*bone)
    return figure


def dress(f, outfit, parts):
    coat, metal, trim, skin, crest = OUTFITS[outfit]
    leather = "4a3a30"
    for side, x, arm in (("L", -1, "LHand"), ("R", 1, "RHand")):
        if "Leg" in parts:
            (f.part("Thigh" + side, "Shin" + side).tower(6, x * 0.085, 0, 0.23, 0.22, 0.06, 0.08, leather)
             .tower(6, x * 0.085, 0, 0.04, 0.2, 0.056, 0.07, metal).box(x * 0.085, 0, 0.03, 0.12, 0.06, 0.2, coat))
        if arm in parts:
            (f.part("Arm" + side).tower(6, x * 0.23, 0, 0.54, 0.22, 0.05, 0.056, coat).tower(6, x * 0.23, 0, 0.73, 0.11, 0.105, 0.05, metal)
             .box(x * 0.24, 0.46, 0.02, 0.09, 0.1, 0.11, metal))
    if "LHand" in parts:
        f.part("ArmL").box(-0.31, 0.36, 0.03, 0.035, 0.38, 0.32, coat).box(-0.335, 0.36, 0.03, 0.02, 0.38, 0.08, trim).box(-0.345, 0.5, 0.03, 0.03, 0.11, 0.11, metal)
    if "Body" in parts:
        f.part("Hips").tower(8, 0, 0, 0.35, 0.17, 0.21, 0.155, coat).tower(8, 0, 0, 0.51, 0.05, 0.165, 0.165, leather).box(0, 0.505, 0.15, 0.07, 0.06, 0.02, GOLD)
        f.part("Chest").tower(8, 0, 0, 0.55, 0.23, 0.155, 0.2, coat).tower(8, 0, 0, 0.78, 0.06, 0.2, 0.08, metal).box(0, 0.6, 0.16, 0.16, 0.16, 0.04, metal)
        head = f.part("Head").tower(8, 0, 0, 0.84, 0.19, 0.105, 0.125, skin).tower(8, 0, 0, 0.99, 0.06, 0.14, 0.14, metal).tower(8, 0, 0, 1.05, 0.1, 0.14, 0.04, metal)
        head.box(0, 0.88, 0.1, 0.07, 0.014, 0.02, leather)
        for x in (-1, 1):
            head.box(x * 0.045, 0.935, 0.108, 0.024, 0.032, 0.02, "2a2420")
            if crest != "plume":
                head.tower(4, x * 0.13, 0, 1.03, 0.24, 0.05, 0.005, trim if crest == "wings" else "efe2c4", tilt=(x * 0.11, -0.08 if crest == "wings" else 0.04))
        if crest == "plume":
            head.box(0, 1.12, -0.04, 0.04, 0.13, 0.2, trim)
    return f


def poses(*keys):
    """Of (part, pose): eases from each to the next."""
    def at(part):
        (t0, a), (t1, b) = next(pair for pair in zip(keys, keys[1:]) if part <= pair[1][0])
        t = (part - t0) / (t1 - t0)
        t, rest = t * t * (3 - 2 * t), (0, 0, 0)
        return {bone: tuple(u + (v - u) * t for u, v in zip(a.get(bone, rest), b.get(bone, rest))) for bone in a | b}
    return at


def run(part):
    pose = {bone: tuple(1.4 * v for v in value) for bone, value in walk(part).items()}
    return pose | {"Hips": (10, 0, 0)}


REST = stand(0)
WOUND_UP = {"Hips": (-6, 25, 0), "Chest": (-10, 20, 0), "Head": (10, -40, 0), "ArmR": (-165, 0, 12), "ArmL": (-45, 0, -15), "ThighL": (-25, 0, 0), "ThighR": (15, 0, 0)}
STRUCK = {"move": (0, -0.07, 0.18), "Hips": (12, -20, 0), "Chest": (14, -15, 0), "Head": (-18, 30, 0), "ArmR": (-55, 0, 0), "Hand": (45, 0, 0),
          "ArmL": (30, 0, -25), "ThighR": (-60, 0, 0), "ShinR": (50, 0, 0), "ThighL": (22, 0, 0)}
RAISED = {"move": (0, 0.02, 0), "Chest": (-10, 0, 0), "Head": (-16, 0, 0), "ArmR": (-170, 0, -12), "Hand": (80, 0, 0), "ArmL": (0, 0, -55), "ThighL": (0, 0, -12), "ThighR": (0, 0, 12)}
FLINCH = {"move": (0, -0.03, -0.14), "Hips": (-14, 0, 0), "Chest": (-22, 0, 0), "Head": (-18, 0, 0), "ArmL": (-40, 0, -35), "ArmR": (-40, 0, 35), "ThighL": (-15, 0, 0)}
TOSSED = FLINCH | {"move": (0, 0.9, -0.3), "Hips": (-60, 0, 0), "ThighL": (-30, 0, -15), "ShinR": (60, 0, 0)}
FALLEN = {"move": (0, -0.3, -0.45), "Hips": (-88, 0, 0), "Head": (0, 35, 0), "ArmL": (0, 0, -65), "ArmR": (0, 0, 70), "Hand": (85, 0, 0), "ThighL": (0, 0, -14), "ThighR": (0, 0, 12)}
TAKES = {  # seconds, pose, wrap
    "Stand": (4, stand, "Loop"), "Run": (0.55, run, "Loop"),
    "attack": (1, poses((0, REST), (0.32, WOUND_UP), (0.46, STRUCK), (0.68, STRUCK), (1, REST)), "Once"),
    "channel": (1, poses((0, RAISED), (0.5, RAISED | {"move": (0, 0.08, 0)}), (1, RAISED)), "Loop"),
    "hit": (0.6, poses((0, REST), (0.25, FLINCH), (1, REST)), "Default"),
    "hitfly": (0.5, poses((0, FLINCH), (1, TOSSED)), "ClampForever"),
    "die": (0.9, poses((0, REST), (0.3, FLINCH), (1, FALLEN)), "ClampForever")}


def path(bone):
    parent = next(parent for name, parent, _ in BONES if name == bone)
    return f"{path(parent)}/{bone}" if parent else bone


def joints(parent=None, origin=(0, 0, 0)):
    return [thing(name, children=joints(name, at) or None, Transform={"position": [round(a - o, 4) for a, o in zip(at, origin)]})
            for name, above, at in BONES if above == parent]


def skin(mesh=None, **more):
    return {"mesh": mesh, "materials": ["ArenaFigure.mat"], "bones": [path(name) for name, *_ in BONES], "rootBone": "Hips",
            "localBounds": {"extents": [1.2, 1.2, 1.2]}} | more


def fighters():
    takes = dress(skeleton(), "Steel", ["Leg"])
    for name, (seconds, pose, wrap) in TAKES.items():
        takes.take(name, seconds, pose)
        kit.write(f"arena/Fighter_{name}.asset", {"AnimationClip": {"model": "arena_takes.gltf", "take": name, "wrap": wrap}})
    takes.save("arena/arena_takes.gltf")
    clips = lambda prefix="": [{"name": prefix + name, "clip": f"Fighter_{name}.asset"} for name in TAKES]

    for outfit in ("Steel", "Gold", "Night"):
        for part in PARTS:
            dress(skeleton(), outfit, [part]).save(f"arena/arena_{outfit}{part}.gltf")
            kit.write(f"arena/{outfit}{part}.asset", {"SkinPartRes": {
                "mesh": f"arena_{outfit}{part}.gltf", "material": "ArenaFigure.mat", "rootBone": {"bone": {"name": "Hips"}},
                "bones": [name for name, *_ in BONES], "dataBones": [{"bone": {"name": name}} for name, *_ in BONES]}})
    for outfit in ("Raider", "Warden"):
        dress(skeleton(), outfit, PARTS).save(f"arena/arena_{outfit}.gltf")

    move = {"name": "Move", "blendBy": "MoveSpeed", "blend": [{"at": 0, "clip": "Fighter_Stand.asset"}, {"at": 1, "clip": "Fighter_Run.asset"}]}
    kit.write("arena/Fighter.asset", {"AnimatorController": {"parameters": [{"name": "MoveSpeed"}], "states": [move] + clips()}})
    animator = {"controller": "Fighter.asset"}
    kit.write("arena/Knight.prefab", thing(children=joints() + [thing(part, SkinnedMeshRenderer=skin(castShadows="Off")) for part in PARTS],
                                           Animator=animator, VlkAnimator={"states": clips(), "cullingMode": "AlwaysAnimate"}))
    kit.write("arena/Raider.prefab", thing(children=joints(), SkinnedMeshRenderer=skin("arena_Raider.gltf"), Animation={"clips": clips("Raider_")}))
    kit.write("arena/Warden.prefab", thing(children=joints(), SkinnedMeshRenderer=skin("arena_Warden.gltf"), Animator=animator))

    cape = skeleton()
    cape.part("Chest", "Hips", 0.2).tower(4, 0, -0.27, 0.22, 0.6, 0.26, 0.17, "2f7a58", tilt=(0, 0.16)).box(0, 0.78, -0.06, 0.4, 0.06, 0.24, "f6f0e0")
    cape.save("arena/arena_cape.gltf")
    kit.write("arena/Cape.prefab", thing(SkinnedMeshRenderer=skin("arena_cape.gltf", bones=[], rootBone=None, castShadows="Off"),
                                         DecalSkinnedAssetData={"rootBoneName": "Hips", "boneNames": [name for name, *_ in BONES]}))


def weapons():
    """Made upright; the hand holds them forwards."""
    grip = lambda length: Model(1).box(0, -0.12, 0, 0.04, length, 0.04, WOOD)
    for name, model in {"Sword": grip(0.22).box(0, 0.08, 0, 0.05, 0.04, 0.22, GOLD).tower(4, 0, 0, 0.12, 0.55, 0.05, 0.04, "e0e6ee", 0).tower(4, 0, 0, 0.67, 0.12, 0.04, 0, "e0e6ee", 0),
                        "Hammer": grip(0.75).box(0, 0.5, 0, 0.16, 0.18, 0.32, "8890a0").box(0, 0.49, 0, 0.18, 0.2, 0.08, GOLD)}.items():
        model.save(f"arena/arena_{name}.gltf")
        blade = thing("Blade", children=[thing("Tip", Transform={"position": [0, 0.7, 0]})], MeshFilter={"mesh": f"arena_{name}.gltf"},
                      MeshRenderer={"materials": ["ArenaFigure.mat"], "castShadows": "Off"})  # as its bearer, who has a shadow of his own
        kit.write(f"arena/{name}.prefab", thing(children=[blade], Animator={}, VlkAnimator={"cullingMode": "AlwaysAnimate", "states": [
            {"name": take, "clip": f"Weapon_{take}.asset"} for take in ("standy", "swell")]}))
    for take, size in (("standy", 1), ("swell", 1.35)):
        kit.write(f"arena/Weapon_{take}.asset", {"AnimationClip": {"wrap": "ClampForever", "tracks": [
            {"path": "Blade", "kind": "Rotation", "keys": [{"value": [70, 0, 0]}]},
            {"path": "Blade", "kind": "Scale", "keys": [{"value": [1, 1, 1]}, {"time": 0.3, "value": [size] * 3}]}]}})


def height(x, z):
    return 0.9 * math.exp(-((x + 4.6) ** 2 + (z - 3) ** 2) ** 2 / 14)


def floor():
    m, chance, sides = Model(1), random.Random(3), 48
    for ring in range(16):
        for i in range(sides):
            corners = [(r * math.cos(a * math.tau / sides), r * math.sin(a * math.tau / sides))
                       for r, a in ((ring / 2, i), (ring / 2 + 0.5, i), (ring / 2 + 0.5, i + 1), (ring / 2, i + 1))]
            face = [(x, height(x, z), z) for x, z in corners][:4 if ring else 3]
            x, y, z = face[1]
            slope = [height(x - 0.1, z) - height(x + 0.1, z), 0.2, height(x, z - 0.1) - height(x, z + 0.1)]
            color = "8fb060" if y > 0.12 else "b8714a" if ring in (4, 15) or (ring < 3 and i // 6 % 2) else "d9bf8c"
            light = chance.uniform(0.97, 1.03)
            m.faces.append((face, [v / math.hypot(*slope) for v in slope], [[round(k * light) for k in rgb(color)]] * len(face)))
    return m


def stands():
    m, chance, sides = Model(0.85), random.Random(4), 32
    at = lambda r, i, y: (r * math.cos(i * math.tau / sides), y, r * math.sin(i * math.tau / sides))
    for i in range(sides):
        behind = i < sides * 0.56 or i > sides * 0.92  # the near side stays low, for the view
        for step in range(4 if behind else 1):
            inner, top = RADIUS - 0.1 + step * 0.8, (0.9 if behind else 0.3) + step * 0.45
            low, high = ([at(inner, i, y), at(inner + 0.8, i, y), at(inner + 0.8, i + 1, y), at(inner, i + 1, y)] for y in (0, top))
            m.piece([[low[k], low[(k + 1) % 4], high[(k + 1) % 4], high[k]] for k in range(4)] + [high], (STONE, DARK)[(i + step) % 2])
            for seat in (0.2, 0.5, 0.8):
                if step and chance.random() < 0.7:
                    x, y, z = at(inner + 0.4, i + seat, top)
                    m.tower(5, x, z, y, 0.36, 0.17, 0.12, chance.choice([BLUE, "c03a34", "e8dcc0", "3f8f5a", GOLD, "7a5ca0"]))
                    m.box(x, y + 0.36, z, 0.18, 0.18, 0.18, chance.choice(["e8b890", "c89068"]))
        if behind and i % 4 == 0:
            x, _, z = at(RADIUS + 3.6, i, 0)
            spire(m, x, z, 0.6, 3.1, "b8503a", BLUE)
        if behind and i % 2:
            x, _, z = at(RADIUS - 0.22, i, 0)
            m.tower(4, x, z, 0.25, 0.7, 0.1, 0.24, ("c03a34", BLUE)[i // 2 % 2])
    return m.tower(24, 0, 0, -0.3, 0.28, 90, 90, "86b256")


def barricade():
    m = Model(0.9).box(0, 0.3, 0, 1.9, 0.1, 0.12, WOOD)
    for i in range(5):
        for lean in (-0.5, 0.5):
            m.tower(5, -0.8 + i * 0.4 + lean * 0.1, -lean * 0.5, 0, 0.8, 0.07, 0.02, "9a6c42", tilt=(0, lean * 1.1))
    return m


def ring():
    for name, model in {"floor": floor(), "stands": stands(), "barricade": barricade(), "tree": tree("5f9c3c", "7db848"), "pine": pine("3f7d4c")}.items():
        model.save(f"arena/arena_{name}.gltf")
    kit.write("arena/Barricade.prefab", thing(**shown("arena_barricade.gltf", "ArenaFigure.mat")))
    chance = random.Random(6)
    trees = [thing("Tree", Transform={"position": [r * math.cos(a), 0, r * math.sin(a)], "scale": chance.uniform(1.8, 2.8)},
                   **shown(chance.choice(["arena_tree.gltf", "arena_pine.gltf"]), "ArenaFigure.mat"))
             for r, a in ((chance.uniform(15, 22), math.radians(-25 + i * 6)) for i in range(39))]
    kit.write("arena/Arena.prefab", thing(children=[
        thing("Camera", tag="MainCamera", RigBrain={"enabled": False},
              Camera={"fieldOfView": 34, "farClip": 200, "cullingMask": 1 | 1 << GROUND_LAYER | 1 << LIT_LAYER, "backgroundColor": "#a8cbe8", "postProcessing": True}),
        thing("Sun", Transform={"rotation": [50, 35, 0]}, Light={"shadows": "Soft", "color": [0.62, 0.56, 0.44]},
              Volume={"profile": "ArenaBlur.asset", "weight": 0}),
        thing("Floor", layer=GROUND_LAYER, MeshCollider={"mesh": "arena_floor.gltf"}, **shown("arena_floor.gltf", "ArenaFigure.mat")),
        thing("Stands", **shown("arena_stands.gltf", "ArenaFigure.mat")), *trees]))
    kit.write("arena/ArenaBlur.asset", {"VolumeProfile": {"DepthOfField": {"radius": 1.5, "start": 5, "end": 10}}})
    kit.write("arena/ArenaFigure.mat", {"shader": "ArenaFigure"})


def shadows_and_markers():
    blot = Model(1)
    around = [(0.42 * math.cos(i * math.tau / 16), 0.03, 0.42 * math.sin(i * math.tau / 16)) for i in range(16)]
    blot.faces = [(around, [0, 1, 0], [[255] * 3] * 16)]
    blot.save("arena/arena_blot.gltf")
    kit.write("arena/ArenaBlot.mat", {"shader": "effect", "values": {"_Color": [0.1, 0.08, 0.12, 0.32]}})
    kit.write("arena/FakeShadow.prefab", thing(MeshFilter={"mesh": "arena_blot.gltf"}, MeshRenderer={"materials": ["ArenaBlot.mat"], "castShadows": "Off"}))
    kit.write("builtin/RealShadow.mat", {"shader": "GroundShadow"})
    kit.write("builtin/AStarDebug/Marker.mat", {"shader": "lit"})
    for name, color in (("walkable", "70c878"), ("unWalkable", "505058"), ("obs_skill", "e05040")):
        Model(1).box(0, -2, 0, 1, 1, 1, color).save(f"builtin/AStarDebug/{name}_mesh.gltf")
        kit.write(f"builtin/AStarDebug/{name}.prefab", thing(**shown(f"AStarDebug/{name}_mesh.gltf", "AStarDebug/Marker.mat")))


fighters()
weapons()
ring()
shadows_and_markers()
