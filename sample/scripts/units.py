"""Who marches and fights on the map: soldiers, riders, engines, mechas, monsters, carts, townsfolk, and the armies' icons."""
import math
import pathlib
import random
import sys

import numpy

import kit
from kit import pictures
from kit.figures import Figure, footman, stand, walk
from kit.models import Model

sys.path.append(str(pathlib.Path(__file__).parents[2] / "tools"))
from bake import bake

COAT, CLOAK = "ff00ff", "a800a8"  # both take the army's colour
SKIN, STEEL, IRON, LEATHER, WOOD, PLANK, GOLD, LINEN, BONE = "e8b890", "d0d4dc", "565c68", "4a3a30", "70492e", "b08850", "f0c050", "f0e8d0", "ece4cc"


def wave(part, late=0.0):
    return math.sin((part - late) * math.tau)


def ramp(part, start, end):
    """From 0 to 1, gently."""
    t = min(max((part - start) / (end - start), 0), 1)
    return t * t * (3 - 2 * t)


def blow(part):
    """How far it has wound up, and how far it has struck."""
    return ramp(part, 0, 0.3) - ramp(part, 0.3, 0.45), ramp(part, 0.3, 0.45) - ramp(part, 0.6, 1)


def rod(model, a, b, start, end, color, sides=4):
    """From one point to another, with a radius at each."""
    a, b = numpy.array(a, float), numpy.array(b, float)
    along = (b - a) / numpy.linalg.norm(b - a)
    u = numpy.cross(along, (0, 1, 0) if abs(along[1]) < 0.9 else (0, 0, 1))
    u /= numpy.linalg.norm(u)
    angles = [(i + 0.5) * math.tau / sides for i in range(sides)]
    low, high = ([tuple(at + max(radius, 0.001) * (u * math.cos(t) + numpy.cross(along, u) * math.sin(t))) for t in angles] for at, radius in ((a, start), (b, end)))
    return model.piece([[low[i - 1], low[i], high[i], high[i - 1]] for i in range(sides)] + [low, high], color)


def figure(name, shape, idle, run, attack, die, legs=(), radius=0.8, scale=1, afar=0, **more):
    """Poses of 2, 0.6, 0.9 and 0.8 seconds. `legs` are the bones that run on while it attacks on the move."""
    shape.takes = {}
    moveattack = lambda part: attack(part) | {bone: pose for bone, pose in run(part * 2 % 1).items() if bone == "move" or bone.startswith(legs)}
    clips = [("idle", 2, idle, "Loop"), ("run", 0.6, run, "Loop"), ("attack", 0.9, attack, "Once"), ("moveattack", 1.2, moveattack, "Loop"),
             ("die", 0.8, die, "ClampForever")] + [(clip, 1.6, pose, "Loop") for clip, pose in more.items()]
    for clip, seconds, pose, _ in clips:
        shape.take(clip, seconds, pose)
    shape.save(f"units/{name}.gltf")
    bake(kit.path(f"units/{name}.gltf"), kit.path(f"units/{name}"), [(clip, wrap) for clip, *_, wrap in clips], [bone for bone in shape.bones if bone.islower() or bone.startswith("P_")])
    kit.write(f"units/{name}.mat", {"shader": "BakedFigure", "values": {"_Bones": f"{name}_bones.png"} | ({"_Afar": afar} if afar else {})})
    kit.write(f"units/{name}.asset", {"MeshEntityData": {"Scale": scale, "SkeletonAnimation": f"{name}_clips.asset", "Renderer": {
        "SharedMesh": f"{name}.gltf", "SharedMaterials": [f"{name}.mat"], "Radius": radius, "Height": 1.2, "MaterialGroup": {}}}})


def still(name, model):
    model.save(f"units/{name}.gltf")
    kit.write(f"units/{name}.asset", {"SimpleMeshEntityData": {"Renderer": {"SharedMesh": f"{name}.gltf", "SharedMaterials": ["unit_item.mat"], "Radius": 2}}})


def rest(part):
    return {}


# People.
ON_FOOT = "Thigh", "Shin", "Hips"


def person(coat, hat=None, armed=False, weapon=("ArmR", (0.26, 0.5, 0.07))):
    """A footman: without shield and spear unless `armed`, and with a hat for his helmet."""
    f = footman(coat, coat).bone("chest", "Chest", (0, 0.7, 0)).bone("weapon", *weapon)
    if not armed:
        del f.parts[-2:]
    if hat:
        f.parts = [part for part in f.parts if part[1] != "Head"]
        head = f.part("Head").tower(8, 0, 0, 0.84, 0.2, 0.11, 0.13, SKIN)
        for x in (-0.048, 0.048):
            head.box(x, 0.93, 0.113, 0.024, 0.032, 0.02, "2a2420")
        hat(head)
    return f


def hood(color):
    return lambda head: head.tower(8, 0, -0.045, 0.8, 0.2, 0.17, 0.13, color).tower(8, 0, -0.01, 1, 0.19, 0.15, 0.01, color, tilt=(0, -0.1))


def trot(part):
    pose = {bone: tuple(1.35 * angle for angle in angles) for bone, angles in walk(part).items()}
    return pose | {"Chest": (12, pose["Chest"][1], 0), "ArmR": (16 - 8 * wave(part), 0, 5)}


def lunge(share):
    return {"ThighL": (-36 * share, 0, 0), "ShinL": (30 * share, 0, 0), "ThighR": (26 * share, 0, 0)}


def thrust(part):
    level, (back, out) = ramp(part, 0, 0.2) - ramp(part, 0.7, 1), blow(part)
    return lunge(level) | {"move": (0, -0.05 * level, 0.3 * out - 0.08 * back), "Chest": (14 * out, 28 * back - 26 * out, 0), "ArmR": (68 * level, 0, 5),
                           "ArmL": (-50 * level, 0, -10)}


def swing(part):
    up, down = blow(part)
    return lunge(down) | {"move": (0, -0.06 * down, 0.16 * down), "Chest": (26 * down - 14 * up, 0, 0), "ArmR": (-160 * up - 40 * down, 0, 8), "ArmL": (30 * down, 0, -20)}


def shoot(part):
    aim, draw = ramp(part, 0, 0.2) - ramp(part, 0.7, 1), ramp(part, 0.15, 0.4) - ramp(part, 0.4, 0.48)
    return lunge(0.5 * aim) | {"Chest": (-14 * aim, 0, 0), "ArmL": (-100 * aim, 0, 14 * aim), "ArmR": (-100 * aim + 40 * draw, -25 * aim, 30 * draw)}


def fall(part):
    down = ramp(part, 0.1, 0.75)
    return {"move": (0, 0.14 * math.sin(math.pi * down) - 0.33 * down, -0.3 * down), "Hips": (-88 * down, 0, 0), "Head": (14 * down, 40 * down, 0),
            "ArmL": (0, 0, -70 * down), "ArmR": (0, 0, 55 * down), "ThighL": (-25 * down, 0, -12 * down), "ShinL": (40 * down, 0, 0)}


spearman = person(COAT, armed=True, weapon=("ArmR", (0.26, 1.5, 0.07)))
rod(rod(spearman.part("ArmL"), (-0.29, 0.56, 0.03), (-0.33, 0.56, 0.03), 0.25, 0.23, CLOAK, 10), (-0.33, 0.56, 0.03), (-0.37, 0.56, 0.03), 0.08, 0.03, GOLD, 6)
spearman.part("Head").tower(8, 0, 0, 1.06, 0.125, 0.112, 0.02, COAT)
figure("UnitSpearman", spearman, stand, trot, thrust, fall, ON_FOOT)

archer = person(COAT, hood(CLOAK), weapon=("ArmL", (-0.25, 0.42, 0.02)))
bow = [(-0.25, 0.44 + 0.17 * t * t, 0.02 + 0.46 * t) for t in (-1, -0.6, -0.2, 0.2, 0.6, 1)]
for ends in zip(bow, bow[1:]):
    rod(archer.part("ArmL"), *ends, 0.028, 0.028, PLANK)
rod(archer.part("ArmL"), bow[0], bow[-1], 0.008, 0.008, LINEN, 3)
rod(rod(archer.part("Chest"), (-0.08, 0.5, -0.22), (0.1, 0.88, -0.24), 0.055, 0.07, WOOD, 6), (0.1, 0.88, -0.24), (0.16, 1.02, -0.25), 0.04, 0.075, LINEN, 5)
figure("UnitArcher", archer, stand, trot, shoot, fall, ON_FOOT)

bandit = person("6b5a48", hood("a03028"))
rod(bandit.part("ArmR"), (0.25, 0.5, -0.1), (0.25, 0.5, 0.55), 0.025, 0.025, WOOD).box(0.25, 0.33, 0.47, 0.03, 0.26, 0.18, STEEL)
figure("UnitBandit", bandit, stand, trot, swing, fall, ON_FOOT)

farmer = person(COAT, lambda head: head.tower(10, 0, 0, 1, 0.04, 0.25, 0.13, "e0c070").tower(8, 0, 0, 1.04, 0.09, 0.13, 0.09, "e0c070"))
rod(farmer.part("ArmR"), (0.25, 0.5, -0.2), (0.25, 0.5, 0.7), 0.02, 0.02, PLANK).box(0.25, 0.36, 0.68, 0.14, 0.16, 0.025, IRON)
figure("UnitFarmer", farmer, stand, walk, swing, fall, ON_FOOT)

maid = person(COAT, hood(LINEN))
maid.part("Hips").tower(8, 0, 0, 0.14, 0.36, 0.28, 0.17, CLOAK).box(0, 0.2, 0.21, 0.2, 0.3, 0.06, LINEN)
maid.part("ArmL").tower(7, -0.3, 0.03, 0.3, 0.15, 0.09, 0.13, PLANK).tower(6, -0.3, 0.03, 0.45, 0.06, 0.11, 0.05, "d84830")
figure("UnitMaid", maid, stand, walk, lambda part: {"ArmR": (0, 0, (150 + 18 * wave(3 * part)) * (ramp(part, 0, 0.2) - ramp(part, 0.8, 1)))}, fall, ON_FOOT)


def biped():
    """The bones of a footman on something broader."""
    f = Figure().bone("Hips", None, (0, 0.46, 0)).bone("Chest", "Hips", (0, 0.56, 0)).bone("Head", "Chest", (0, 0.95, 0.05)).bone("chest", "Chest", (0, 0.75, 0))
    for side, x in (("L", -1), ("R", 1)):
        f.bone("Thigh" + side, "Hips", (x * 0.16, 0.44, 0)).bone("Shin" + side, "Thigh" + side, (x * 0.16, 0.23, 0)).bone("Arm" + side, "Chest", (x * 0.38, 0.88, 0))
    return f.bone("weapon", "ArmR", (0.42, 0.46, 0.04)).bone("hand", "ArmL", (-0.42, 0.46, 0.04)).bone("shoulder", "Chest", (-0.24, 1, -0.1))


ogre, hide = biped(), "8a9a68"
for side, x in (("L", -1), ("R", 1)):
    ogre.part("Thigh" + side, "Shin" + side).tower(6, x * 0.16, 0, 0.23, 0.24, 0.1, 0.13, hide).tower(6, x * 0.16, 0, 0.05, 0.18, 0.09, 0.1, hide).box(x * 0.16, 0, 0.05, 0.19, 0.08, 0.27, hide)
    rod(ogre.part("Arm" + side), (x * 0.36, 0.92, 0), (x * 0.43, 0.52, 0.03), 0.13, 0.09, hide, 6).tower(6, x * 0.43, 0.04, 0.38, 0.16, 0.1, 0.115, LEATHER)
    rod(ogre.part("Head"), (x * 0.08, 0.96, 0.25), (x * 0.11, 1.08, 0.29), 0.028, 0, BONE).box(x * 0.06, 1.07, 0.235, 0.045, 0.03, 0.03, "ffd030")
    rod(ogre.part("Head"), (x * 0.11, 1.13, 0.1), (x * 0.25, 1.27, 0.08), 0.05, 0, BONE)
ogre.part("Hips").tower(8, 0, 0, 0.32, 0.2, 0.31, 0.28, WOOD)
ogre.part("Chest").tower(8, 0, 0.02, 0.5, 0.2, 0.28, 0.34, "a8b080").tower(8, 0, 0.02, 0.7, 0.3, 0.34, 0.25, hide).tower(6, -0.34, 0, 0.92, 0.11, 0.19, 0.08, IRON)
ogre.part("Head").tower(7, 0, 0.1, 0.92, 0.27, 0.17, 0.12, hide)
rod(ogre.part("ArmR"), (0.44, 0.45, -0.1), (0.44, 0.42, 0.75), 0.04, 0.13, WOOD, 6)
for side, x in (("L", -1), ("R", 1)):  # where a trap holds him
    ogre.bone(f"P_{side}Forearm", "Arm" + side, (x * 0.43, 0.55, 0.03)).bone(f"P_{side}Spine", "Chest", (x * 0.2, 0.8, -0.2))
figure("UnitOgre", ogre, stand, walk, swing, fall, ON_FOOT)


# Mechas. Body and legs are two models with the same bones; on the march they ride two planes.
PLANES_AT, LOW_FLIGHT, MECHA_SCALE = 0.8, 0.37, 1.05


def flight(height):
    return lambda part: {"move": (0, height / MECHA_SCALE + 0.015 * wave(part), 0), "Chest": (10, 0, 0), "ThighL": (-14, 0, -10), "ThighR": (-14, 0, 10),
                         "ShinL": (20, 0, 0), "ShinR": (20, 0, 0), "ArmL": (-12, 0, -14), "ArmR": (-22, 0, 14)}


def mecha(name, plate, glow):
    body, legs = biped(), biped()
    for side, x in (("L", -1), ("R", 1)):
        legs.part("Thigh" + side).box(x * 0.16, 0.22, 0, 0.14, 0.24, 0.16, IRON)
        legs.part("Shin" + side).tower(4, x * 0.16, 0, 0.06, 0.22, 0.15, 0.12, plate).box(x * 0.16, 0, 0.04, 0.22, 0.07, 0.32, IRON).box(x * 0.16, 0.2, 0.09, 0.11, 0.1, 0.06, GOLD)
        (body.part("Arm" + side).tower(4, x * 0.39, 0, 0.8, 0.2, 0.21, 0.13, COAT).box(x * 0.41, 0.62, 0, 0.1, 0.2, 0.11, IRON)
         .box(x * 0.42, 0.4, 0.02, 0.17, 0.25, 0.19, plate))
        body.part("Chest").tower(6, x * 0.12, -0.26, 0.6, 0.48, 0.075, 0.06, IRON).tower(6, x * 0.12, -0.26, 1.08, 0.03, 0.05, 0.05, glow)
    legs.part("Hips").box(0, 0.38, 0, 0.4, 0.14, 0.24, plate)
    chest = body.part("Chest").tower(6, 0, 0, 0.5, 0.1, 0.13, 0.15, IRON).tower(4, 0, 0, 0.58, 0.28, 0.22, 0.35, plate).tower(4, 0, 0, 0.86, 0.1, 0.35, 0.22, CLOAK)
    rod(chest, (0, 0.76, 0.18), (0, 0.76, 0.25), 0.09, 0.07, glow, 8)
    body.part("Head").box(0, 0.95, 0.04, 0.2, 0.17, 0.22, plate).box(0, 1.02, 0.15, 0.16, 0.04, 0.02, glow).box(0, 1.12, 0.02, 0.035, 0.1, 0.2, GOLD)
    for model, shape in ((name, body), (name + "Legs", legs)):
        figure(model, shape, stand, walk, swing, fall, ON_FOOT, 1.5, fly=flight(PLANES_AT), nfly=flight(PLANES_AT - LOW_FLIGHT))


def item(name, model):
    """Made as it is held, and saved with z up."""
    model.faces = [([(x, -z, y) for x, y, z in face], (n[0], -n[2], n[1]), tints) for face, n, tints in model.faces]
    still(name, model)


kit.write("units/unit_item.mat", {"shader": "UnitItem"})
mecha("MechaSteel", STEEL, "50e8ff")
mecha("MechaBrass", "d8a048", "ff7030")
item("MechaHammer", rod(Model(1), (0, 0, -0.15), (0, 0, 0.6), 0.03, 0.03, IRON).box(0, -0.17, 0.6, 0.2, 0.34, 0.2, STEEL).box(0, -0.04, 0.6, 0.22, 0.08, 0.22, GOLD))
item("MechaBlade", rod(Model(1), (0, 0, 0.12), (0, 0, 0.9), 0.085, 0.02, "ffb060").box(0, -0.13, 0.12, 0.07, 0.26, 0.05, IRON))
item("MechaShield", rod(rod(Model(1), (-0.09, 0.08, 0), (-0.14, 0.08, 0), 0.3, 0.27, IRON, 6), (-0.14, 0.08, 0), (-0.2, 0.08, 0), 0.14, 0.04, GOLD, 6))
item("MechaGun", rod(Model(1), (0, 0.08, -0.15), (0, 0.14, 0.45), 0.08, 0.055, IRON, 6).box(0, -0.04, 0, 0.12, 0.1, 0.16, GOLD))

plane, y = Figure().bone("Body", None, (0, PLANES_AT / MECHA_SCALE, 0)), PLANES_AT / MECHA_SCALE - 0.06
hull = rod(rod(plane.part("Body"), (0, y, -0.32), (0, y, 0.2), 0.09, 0.1, STEEL, 6), (0, y, 0.2), (0, y, 0.5), 0.1, 0.01, "e05040", 6)
rod(hull, (0, y, -0.32), (0, y, -0.62), 0.065, 0, "70e0ff", 5).piece(
    [[(x, y + dy, z) for x, z in ((0, 0.3), (0.22, -0.3), (-0.22, -0.3))] for dy in (-0.015, 0.015)], IRON)
hover = lambda part: {"move": (0, 0.015 * wave(part), 0), "Body": (0, 0, 4 * wave(part, 0.25))}
figure("MechaPlane", plane, hover, hover, hover, hover, fly=hover, nfly=hover)


# Beasts, and what they carry or draw.
def beast(hide, mane, z=0.0, f=None, parent=None):
    f = (f or Figure()).bone("Body", parent, (0, 0.62, z)).bone("Neck", "Body", (0, 0.72, z + 0.36))
    rod(rod(f.part("Body"), (0, 0.62, z - 0.45), (0, 0.64, z + 0.42), 0.19, 0.22, hide, 6), (0, 0.72, z - 0.44), (0, 0.42, z - 0.72), 0.07, 0.03, mane)
    for i, (x, along) in enumerate(((-0.12, 0.32), (0.12, 0.32), (-0.12, -0.34), (0.12, -0.34))):
        f.bone(f"Leg{i}", "Body", (x, 0.54, z + along)).part(f"Leg{i}").tower(4, x, z + along, 0.06, 0.5, 0.05, 0.1, hide).box(x, 0, z + along + 0.01, 0.09, 0.07, 0.11, mane)
    return f


def horse(hide, **where):
    f, z = beast(hide, LEATHER, **where), where.get("z", 0)
    neck = rod(rod(f.part("Neck"), (0, 0.66, z + 0.34), (0, 1.06, z + 0.56), 0.18, 0.1, hide, 6), (0, 1.08, z + 0.5), (0, 0.93, z + 0.86), 0.115, 0.07, hide, 6)
    rod(neck, (0, 0.8, z + 0.2), (0, 1.19, z + 0.48), 0.06, 0.05, LEATHER)
    return f


def gallop(part, stride=40):
    return {"move": (0, stride / 800 * wave(part, 0.1), 0), "Body": (stride / 9 * wave(part, 0.3), 0, 0), "Neck": (8 * wave(part, 0.5), 0, 0),
            **{f"Leg{i}": (stride * wave(part, late), 0, 0) for i, late in enumerate((0, 0.1, 0.5, 0.6))}}


def graze(part):
    return {"Neck": (6 + 6 * wave(part), 14 * wave(part, 0.3), 0)}


def pounce(part):
    up, out = blow(part)
    return {"move": (0, 0.12 * up + 0.05 * out, 0.35 * out), "Body": (8 * out - 28 * up, 0, 0), "Neck": (20 * out, 0, 0), "Leg0": (-50 * up, 0, 0), "Leg1": (-35 * up, 0, 0),
            "Leg2": (28 * up, 0, 0), "Leg3": (28 * up, 0, 0), "ArmR": (70 * (up + out), 0, 0)}


def topple(root, height):
    return lambda part: {"move": (0, -height * ramp(part, 0.1, 0.7), 0), root: (0, 0, 82 * ramp(part, 0.1, 0.7))}


def rider(name, hide, banner=False, lance=True):
    f = horse(hide).bone("chest", "Body", (0, 1.1, 0)).bone("ArmR", "Body", (0.22, 1.15, 0)).bone("weapon", "ArmR", (0.27, 1.9, 0.08))
    body = f.part("Body").tower(4, 0, -0.02, 0.42, 0.44, 0.36, 0.27, COAT).tower(8, 0, -0.02, 0.84, 0.34, 0.15, 0.19, STEEL if lance else LEATHER).tower(8, 0, -0.02, 1.18, 0.05, 0.19, 0.08, COAT)
    body.tower(8, 0, 0, 1.22, 0.17, 0.1, 0.12, SKIN).tower(8, 0, -0.01, 1.35, 0.16, 0.145, 0.04, GOLD if banner else STEEL).box(0, 1.48, -0.06, 0.04, 0.12, 0.22, COAT)
    body.tower(4, 0, -0.36, 0.78, 0.42, 0.24, 0.13, CLOAK, tilt=(0, 0.22))
    for x in (-1, 1):
        rod(body, (x * 0.14, 0.88, 0), (x * 0.28, 0.48, 0.14), 0.08, 0.055, LEATHER, 5)
    rod(body, (-0.2, 1.15, 0), (-0.16, 0.94, 0.24), 0.06, 0.045, COAT, 5)
    arm = rod(f.part("ArmR"), (0.2, 1.16, 0), (0.27, 0.92, 0.08), 0.065, 0.05, COAT, 5)
    if lance:
        arm.box(0.27, 0.6, 0.08, 0.035, 1.4, 0.035, WOOD).tower(4, 0.27, 0.08, 2, 0.2, 0.05, 0, GOLD if banner else STEEL)
    if banner:
        arm.box(0.27, 1.52, -0.22, 0.025, 0.44, 0.58, COAT).box(0.27, 1.65, -0.22, 0.04, 0.18, 0.18, GOLD)
    figure(name, f, graze, gallop, pounce, topple("Body", 0.38), "Leg", 1.2)


rider("UnitHero", "f0ece4", banner=True)
rider("UnitCavalry", "8a5a36")
rider("UnitScout", "b88850", lance=False)

wolf = beast("7c808c", "484c58").bone("chest", "Body", (0, 0.65, 0.2)).bone("weapon", "Neck", (0, 0.78, 0.85))
head = rod(rod(wolf.part("Neck"), (0, 0.68, 0.2), (0, 0.8, 0.6), 0.29, 0.17, "a4a8b0", 6), (0, 0.8, 0.58), (0, 0.74, 0.92), 0.14, 0.055, "7c808c", 5).box(0, 0.73, 0.92, 0.06, 0.06, 0.05, "202028")
for x in (-1, 1):
    head.tower(4, x * 0.1, 0.54, 0.9, 0.2, 0.065, 0, "484c58").box(x * 0.075, 0.85, 0.68, 0.045, 0.04, 0.05, "ffd030")
figure("UnitWolf", wolf, graze, gallop, pounce, topple("Body", 0.4), "Leg")


def carriage(width, radius, *axles):
    f = Figure().bone("Frame", None, (0, radius, 0)).bone("chest", "Frame", (0, 0.5, 0))
    for i, z in enumerate(axles):
        wheels = f.bone(f"Wheel{i}", "Frame", (0, radius, z)).part(f"Wheel{i}")
        for x in (-width, width):
            rod(rod(wheels, (x - 0.035, radius, z), (x + 0.035, radius, z), radius, radius, LEATHER, 10), (x - 0.045, radius, z), (x + 0.045, radius, z), 0.75 * radius, 0.75 * radius, PLANK, 10)
            wheels.box(x, 0.2 * radius, z, 0.11, 1.6 * radius, 0.05, WOOD).box(x, radius - 0.025, z, 0.11, 0.05, 1.6 * radius, WOOD)
    return f


def roll(part):
    return {"Frame": (0, 0, 1.2 * wave(part)), "Wheel0": (180 * part, 0, 0), "Wheel1": (180 * part, 0, 0)}


def hurl(part):
    back, out = blow(part)
    return {"move": (0, 0, -0.06 * out), "Frame": (5 * out, 0, 0), "Beam": (68 * out - 12 * back, 0, 0)}


def recoil(part):
    aim, kick = ramp(part, 0, 0.25) - ramp(part, 0.7, 1), ramp(part, 0.35, 0.42) - ramp(part, 0.45, 1)
    return {"move": (0, 0, -0.25 * kick), "Barrel": (-14 * aim - 8 * kick, 0, 0), "Wheel0": (-45 * kick, 0, 0)}


catapult = carriage(0.38, 0.2, 0.4, -0.4).bone("Beam", "Frame", (0, 0.34, 0.12)).bone("weapon", "Beam", (0, 0.72, -0.62))
frame = catapult.part("Frame").box(0, 0.78, 0.3, 0.66, 0.11, 0.11, COAT).box(0, 0.24, 0.56, 0.62, 0.26, 0.05, CLOAK).box(0, 0.2, -0.5, 0.6, 0.09, 0.09, WOOD)
for x in (-0.27, 0.27):
    rod(frame.box(x, 0.2, 0, 0.09, 0.1, 1.15, PLANK).box(x, 0.3, 0.3, 0.08, 0.5, 0.08, WOOD), (x, 0.3, -0.2), (x, 0.76, 0.28), 0.04, 0.04, WOOD)
frame.box(0.27, 0.88, 0.3, 0.025, 0.42, 0.025, WOOD).box(0.27, 1.08, 0.15, 0.02, 0.2, 0.28, COAT)
rod(catapult.part("Beam"), (0, 0.32, 0.16), (0, 0.6, -0.58), 0.06, 0.045, PLANK).tower(6, 0, -0.62, 0.58, 0.1, 0.1, 0.16, IRON).tower(6, 0, -0.62, 0.66, 0.13, 0.12, 0.06, "a8a8a0")
figure("UnitCatapult", catapult, rest, roll, hurl, topple("Frame", -0.15), "Wheel", 1)

cannon = carriage(0.36, 0.34, 0.1).bone("Barrel", "Frame", (0, 0.58, 0.1)).bone("weapon", "Barrel", (0, 0.8, 0.95))
rod(cannon.part("Frame").box(0, 0.28, 0.08, 0.52, 0.24, 0.5, CLOAK), (0, 0.38, 0), (0, 0.07, -0.85), 0.17, 0.09, WOOD)
barrel = rod(cannon.part("Barrel"), (0, 0.5, -0.35), (0, 0.79, 0.9), 0.21, 0.14, IRON, 10)
for t, radius, color in ((0.05, 0.225, GOLD), (0.45, 0.2, COAT), (0.95, 0.175, GOLD), (0.965, 0.11, "181820")):
    rod(barrel, (0, 0.5 + 0.29 * t, -0.35 + 1.25 * t), (0, 0.52 + 0.29 * t, -0.26 + 1.25 * t), radius, radius, color, 10)
figure("UnitCannon", cannon, rest, roll, recoil, topple("Frame", -0.05), "Wheel", 1.2)


def cart(name, load):
    f = horse("9a6a40", z=0.62, f=carriage(0.36, 0.27, -0.55), parent="Frame")
    frame = f.part("Frame").box(0, 0.32, -0.58, 0.6, 0.07, 0.95, WOOD).box(0, 0.39, -1.04, 0.6, 0.18, 0.04, PLANK)
    for x in (-1, 1):
        rod(frame.box(x * 0.29, 0.39, -0.58, 0.04, 0.18, 0.95, PLANK), (x * 0.26, 0.38, -0.15), (x * 0.23, 0.66, 0.8), 0.025, 0.025, WOOD)
    load(frame.box(0.3, 0.5, -1.02, 0.025, 0.8, 0.025, WOOD).box(0.3, 1.04, -1.19, 0.02, 0.24, 0.32, COAT))
    f.part("Body").tower(4, 0, 0.62, 0.52, 0.34, 0.32, 0.26, COAT)
    figure(name, f, graze, lambda part: gallop(part, 26) | roll(part) | {"move": (0, 0, 0)}, graze, topple("Frame", -0.1), radius=1.5)


cart("UnitCart", lambda bed: bed.box(-0.1, 0.39, -0.35, 0.3, 0.32, 0.32, "c8a060").tower(8, 0.1, -0.78, 0.39, 0.38, 0.16, 0.15, WOOD).tower(8, 0.1, -0.78, 0.62, 0.04, 0.165, 0.165, IRON)
     .tower(6, -0.14, -0.72, 0.39, 0.3, 0.16, 0.07, LINEN).tower(6, 0.16, -0.36, 0.39, 0.26, 0.14, 0.05, GOLD))
cart("UnitWagon", lambda bed: rod(rod(bed, (0, 0.66, -1), (0, 0.66, -0.18), 0.33, 0.33, LINEN, 8), (0, 0.66, -0.7), (0, 0.66, -0.48), 0.34, 0.34, COAT, 8))

ship = Figure().bone("Frame", None, (0, 0.9, 0)).bone("chest", "Frame", (0, 0.9, 0))
hull = ship.part("Frame").tower(4, 0, 0, 0.45, 0.2, 0.2, 0.3, PLANK)
for start, end, low, high, color in ((-0.85, -0.4, 0.05, 0.38, LINEN), (-0.4, 0.3, 0.38, 0.4, COAT), (0.3, 0.8, 0.4, 0.1, LINEN)):
    rod(hull, (0, 1.25, start), (0, 1.25, end), low, high, color, 10)
for x, z in ((-1, -1), (-1, 1), (1, -1), (1, 1)):
    rod(hull, (0.18 * x, 0.62, 0.18 * z), (0.25 * x, 1, 0.3 * z), 0.012, 0.012, LEATHER, 3)
hull.box(0, 0.98, -0.78, 0.03, 0.55, 0.25, CLOAK)
drift = lambda part: {"move": (0, 0.02 * wave(part), 0)}
figure("UnitAirship", ship, drift, rest, drift, topple("Frame", 0.5), radius=1.2)

# What stands for an army from far away: a little smaller than a castle's sign.
for name, emblem in (("ArmyIconOwn", GOLD), ("ArmyIconOther", STEEL)):
    icon = Figure().bone("Body", None, (0, 0, 0))
    gem = icon.part("Body").tower(4, 0, 0, 0.05, 0.75, 0.001, 0.42, COAT).tower(4, 0, 0, 0.8, 0.08, 0.46, 0.46, emblem).tower(4, 0, 0, 0.88, 0.3, 0.42, 0.12, COAT)
    gem.tower(4, 0, 0, 1.18, 0.16, 0.12, 0, emblem)
    figure(name, icon, rest, rest, rest, rest, radius=2, scale=4, afar=0.0028)

# What lies around a monster.
lair, place = Model(1).tower(9, 0, 0, -0.09, 0.02, 0.8, 0.72, "7a6448"), random.Random(2)
for i in range(9):
    x, z = (place.uniform(0.68, 0.85) * f(i * 0.7) for f in (math.cos, math.sin))
    if i % 3:
        lair.tower(5, x, z, -0.09, place.uniform(0.08, 0.18), place.uniform(0.08, 0.14), 0.05, "96948c", turn=i)
    else:
        rod(lair, (x, -0.05, z), (0.7 * x + 0.12, -0.04, 0.7 * z), 0.03, 0.03, BONE)
still("MonsterLair", lair)

x, y = numpy.meshgrid(*[numpy.linspace(-1, 1, 64)] * 2)
pictures.save("units/unit_shadow.png", numpy.dstack([numpy.full(x.shape, 255)] * 3 + [255 * (2 * (1 - numpy.hypot(x, y))).clip(0, 1) ** 1.5]), mips=True)
kit.write("units/unit_shadow.mat", {"shader": "GroundMark", "values": {"_MainTex": "unit_shadow.png"}})
