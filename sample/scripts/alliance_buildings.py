"""What alliances build: flags, fortresses and their scaffolds, fields, and the trap with its lightning."""
import math

from PIL import Image, ImageDraw

import kit
from kit import pictures
from kit.buildings import *
from kit.clips import save_clip, track
from kit.models import Model
from kit.templates import shown, thing

EARTH, IRON, TIMBER, SLATE = "9c8458", "4a505c", "c8a064", "56607a"


def part(name, model, place=(0, 0, 0), scale=1, file=None):
    model.save(f"map/{file or name}.gltf")
    return thing(name, Transform={"position": list(place), "scale": [scale] * 3}, **shown(f"{file or name}.gltf", "Stone.mat"))


def clips(model, **tracks):
    return {"clips": [{"name": f"{model}@{name}", "clip": save_clip("map", f"{model}@{name}", *some)} for name, some in tracks.items()]}


def building(name, model, width, height, banners=(), moving=(), **components):
    """A banner is (x, y of its rod, z, size)."""
    cloths = []
    for x, y, z, size in banners:
        model.box(x, y, z, 1.6 * size, 0.08, 0.08, WOOD)
        cloths.append(thing("Cloth", Transform={"position": [x, y - 3.1 * size, z], "scale": [size] * 3}, MeshFilter={"mesh": "LandFlagCloth.gltf"},
                            MeshRenderer={"materials": ["Banner.mat"], "castShadows": "Off"}))
    kit.write(f"map/{name}.prefab", thing(
        children=[part("Root", model, file=name), thing("flag", Transform={}, children=cloths), thing("effect", Transform={}), *moving],
        BoxCollider={"center": [0, height / 2, 0], "size": [width, height, width]}, **{"SlgGame.MapModelSetting": {"MeshRenderer": "Root"}}, **components))


def pole(model, x, z, height, y=0):
    return model.box(x, y, z, 0.1, height, 0.1, WOOD).tower(4, x, z, y + height, 0.3, 0.11, 0, GOLD)


flag = Model().tower(8, 0, 0, 0, 0.2, 1.25, 1.15, DARK).tower(8, 0, 0, 0.2, 0.9, 0.72, 0.58, STONE).tower(8, 0, 0, 1.1, 0.16, 0.74, 0.74, DARK)
for i in range(4):
    x, z = 0.95 * math.cos((i + 0.5) * math.pi / 2), 0.95 * math.sin((i + 0.5) * math.pi / 2)
    flag.box(x, 0.2, z, 0.24, 0.45, 0.24, STONE).tower(4, x, z, 0.65, 0.2, 0.17, 0, GOLD)
building("AllianceFlag", pole(flag, 0, 0, 2.5, 1.2), 2, 3.6, [(0, 3.5, -0.06, 1.05)])

fortress = Model().tower(8, 0, 0, 0, 0.15, 3.5, 3.4, EARTH).tower(8, 0, 0, 0.15, 1.25, 2.7, 2.5, STONE).tower(8, 0, 0, 1.4, 0.12, 2.62, 2.62, DARK)
for i in range(24):
    fortress.box(2.36 * math.cos(i * math.tau / 24), 1.5, 2.36 * math.sin(i * math.tau / 24), 0.26, 0.26, 0.26, STONE)
for x, z in ((-1.9, -1.9), (1.9, -1.9), (-1.9, 1.9), (1.9, 1.9)):
    fortress.tower(6, x, z, 0, 2.1, 0.62, 0.52, STONE).tower(6, x, z, 2.1, 0.2, 0.66, 0.66, DARK).tower(6, x, z, 2.3, 0.9, 0.72, 0, SLATE)
fortress.box(0, 1.5, 0.2, 2.1, 2.3, 2.1, CREAM).box(0, 3.8, 0.2, 2.4, 0.18, 2.4, DARK).tower(4, 0, 0.2, 3.98, 1.3, 1.7, 0, SLATE).tower(4, 0, 0.2, 5.2, 0.5, 0.12, 0, GOLD)
fortress.box(0, 0.15, -2.45, 1.3, 1.5, 0.5, DARK).box(0, 0.15, -2.7, 0.75, 1.0, 0.06, WOOD)
building("AllianceFortress", fortress, 5, 4.5, [(0, 3.6, -0.86, 1), (-1.9, 2, -2.45, 0.55), (1.9, 2, -2.45, 0.55)])


def storey(number):
    m = Model(1)
    for x, z in ((-1, -1), (1, -1), (1, 1), (-1, 1)):
        m.box(x * 1.1, 0, z * 1.1, 0.09, 1.05, 0.09, WOOD)
    for side in (-1, 1):
        m.box(side * 1.1, 0.9, 0, 0.32, 0.06, 2.5, TIMBER).box(0, 0.9, side * 1.1, 2.5, 0.06, 0.32, TIMBER)
        m.tower(4, side * 1.1, -1.1, 0, 0.9, 0.04, 0.04, WOOD, tilt=(0, 2.2))
    m.tower(4, -1.1, -1.1, 0, 0.9, 0.04, 0.04, WOOD, tilt=(2.2, 0))
    return part(f"Storey{number}", m, (0, number - 1, 0), file=f"AllianceStorey{number}")


crane = Model(1).box(0, 0, 0, 0.12, 1.2, 0.12, WOOD).box(0.35, 1.1, 0, 1.5, 0.1, 0.1, WOOD).box(1, 0.55, 0, 0.03, 0.55, 0.03, IRON).box(1, 0.3, 0, 0.3, 0.26, 0.3, STONE)
phase = lambda storeys: [track(f"Storey{i}", "Scale", (0, [1 if i <= storeys else 0.001] * 3)) for i in (1, 2, 3)] + [
    track("Crane", "Position", (0, (-1.1, storeys, 1.1))), track("Crane", "Rotation", (0, (0, -50, 0)), (1.5, (0, 40, 0)), (3, (0, -50, 0)))]
kit.write("map/AllianceScaffold.prefab", thing(
    Transform={}, children=[storey(1), storey(2), storey(3), part("Crane", crane, file="AllianceCrane")],
    Animation=clips("AllianceScaffold", anim01=phase(1), anim02=phase(2), anim03=phase(3))))

turning = lambda path, seconds: [track(path, "Rotation", *[(i * seconds / 4, (0, 0, i * 90)) for i in range(5)])]
farm = Model(0.85).box(0, 0, 0, 4.4, 0.06, 4, "87653f")
for row in range(8):
    for column in range(6):
        farm.tower(4, column * 0.42 - 1.9, row * 0.45 - 1.6, 0.06, 0.34, 0.17, 0.26, "ecc94e" if row % 4 else "8fba48")
farm.faces += [([(x * 0.65 + 1.3, y * 0.65, z * 0.65 + 0.8) for x, y, z in face], n, tints) for face, n, tints in mill().faces]
building("AllianceFarm", pole(farm, 1.5, -1.5, 1.9), 4, 2, [(1.5, 1.8, -1.53, 0.55)], [part("Sails", sails(), (1.3, 1.93, -0.05), scale=0.6, file="AllianceSails")],
         Animation=clips("AllianceFarm", slow=turning("Sails", 12), fast=turning("Sails", 2)))

mine = Model().tower(10, 0, 0, 0, 0.08, 2.3, 2.2, "8f8a7c").tower(6, -0.5, 0.6, 0, 1.1, 1.5, 1, "8e8c8a").tower(5, -0.6, 0.7, 1.1, 0.7, 0.9, 0.3, "b0aeaa")
mine.box(-0.5, 0, -0.65, 0.7, 0.75, 0.3, "221c18").box(-0.5, 0.75, -0.72, 1.05, 0.14, 0.3, WOOD).tower(5, -1.3, -1.3, 0, 0.45, 0.5, 0.1, "e09a50")
for x in (0.6, 1.4):
    mine.tower(4, x, 0.1, 0, 1.7, 0.08, 0.08, WOOD, tilt=(1 - x, 0))
wheel = Model(1).box(0, -0.6, 0, 0.09, 1.2, 0.09, TIMBER).box(0, -0.045, 0, 1.2, 0.09, 0.09, TIMBER)
for i in range(16):
    wheel.box(0.6 * math.cos(i * math.tau / 16), 0.6 * math.sin(i * math.tau / 16) - 0.09, 0, 0.18, 0.18, 0.12, IRON)
building("AllianceMine", pole(mine, 1.4, -1.4, 1.9), 4, 2, [(1.4, 1.8, -1.43, 0.55)], [part("Wheel", wheel, (1, 1.7, 0), file="AllianceWheel")],
         Animation=clips("AllianceMine", idle=[track("Wheel", "Rotation", (0, (0, 0, 0)), (1, (0, 0, 0)))], gongzuo=turning("Wheel", 2)))

trap = Model().tower(12, 0, 0, 0, 0.14, 2.7, 2.6, DARK).tower(12, 0, 0, 0.14, 0.02, 1.9, 1.9, "1c1824")
for i in range(-3, 4):
    length = 2 * math.sqrt(1.9 ** 2 - (i * 0.5) ** 2)
    trap.box(i * 0.5, 0.16, 0, 0.08, 0.08, length, IRON).box(0, 0.16, i * 0.5, length, 0.08, 0.08, IRON)
for x, z in ((-1.7, -1.7), (1.7, -1.7), (-1.7, 1.7), (1.7, 1.7)):
    trap.tower(4, x, z, 0, 1.5, 0.42, 0.26, SLATE).tower(5, x, z, 1.5, 0.3, 0.1, 0.24, "70d0ff").tower(5, x, z, 1.8, 0.45, 0.24, 0, "c0ecff")
building("AllianceTrap", trap, 4.6, 1.6)

# A link is a unit long, along z.
bolt, bends = Model(1), [(0.05 * math.sin(i * 2.4), 0.05 * math.cos(i * 3.7), i / 8 - 0.5) for i in range(9)]
for a, b in zip(bends, bends[1:]):
    ends = [[(x + dx, y + dy, z) for dx, dy in ((0.018, 0), (0, 0.018), (-0.018, 0), (0, -0.018))] for x, y, z in (a, b)]
    bolt.piece([[ends[0][i], ends[0][i - 1], ends[1][i - 1], ends[1][i]] for i in range(4)], "ffffff")
bolt.save("map/AllianceBolt.gltf")
kit.write("map/AllianceBolt.mat", {"shader": "unlit", "values": {"_Color": [0.6, 0.9, 1, 1]}})
flicker = clips("AllianceBolt", flicker=[track("Bolt", "Rotation", *[(i * 0.08, (0, 0, i * 90)) for i in range(5)])])
kit.write("map/ecs_eff_dashijie_lightning.prefab", thing(
    Transform={}, children=[thing("Bolt", MeshFilter={"mesh": "AllianceBolt.gltf"}, MeshRenderer={"materials": ["AllianceBolt.mat"], "castShadows": "Off"})],
    Animation=flicker | {"clip": "AllianceBolt@flicker.asset", "playAutomatically": True}))

WALLS = [(5, 46), (5, 24), (9, 24), (9, 28), (13, 28), (13, 18), (20, 9), (27, 18), (27, 28), (31, 28), (31, 24), (35, 24), (35, 46), (24, 46), (24, 39),
         (20, 35), (16, 39), (16, 46)]
PENNANT = [(11, 46), (11, 16), (33, 16), (27, 24), (33, 32), (16, 32), (16, 46)]
JAWS = [(4, 24), (10, 32), (15, 24), (20, 32), (25, 24), (30, 32), (36, 24), (33, 40), (20, 46), (7, 40)]
for name, shape, color in (("icon_fortress_ally", WALLS, "#2f9ce0"), ("icon_fortress_other", WALLS, "#e04a3a"), ("icon_flag", PENNANT, "white"),
                           ("icon_trap", JAWS, "#c890ff")):
    picture = Image.new("RGBA", (320, 520), (24, 32, 46, 0))
    ImageDraw.Draw(picture).polygon([(x * 8, y * 8) for x, y in shape], color, "#18202e", 14)
    pictures.save(f"map/{name}.png", picture.resize((80, 130), Image.LANCZOS))
