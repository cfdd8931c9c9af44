"""The castles of three peoples in four sizes, their guns, the mines, and the icons that stand for them from afar."""
import math

from PIL import Image, ImageDraw

import kit
from kit import pictures
from kit.buildings import *
from kit.clips import save_clip, track
from kit.models import Model
from kit.templates import shown, thing

EARTH, DOOR, STRAW, IRON = "9c8458", "55341f", "d9b65a", "4a505c"


def placed(model, other, x, z, size, y=0):
    model.faces += [([(a * size + x, b * size + y, c * size + z) for a, b, c in face], n, tints) for face, n, tints in other.faces]
    return model


def ground(radius, color=EARTH):
    return Model().tower(10, 0, 0, 0, 0.08, radius, radius * 0.96, color)


def turret(m, x, z, radius, height, roof, stone):
    m.tower(8, x, z, 0, height, radius, radius * 0.92, stone).tower(8, x, z, height, 0.28, radius * 1.15, radius * 1.15, DARK)
    m.tower(8, x, z, height + 0.28, radius * 2.2, radius * 1.3, 0, roof)
    return m.box(x, height * 0.6, z - radius * 0.9, 0.2, 0.46, 0.14, GLASS)


def ring_wall(m, half, height, roof, stone):
    for side in (-1, 1):
        m.box(side * half, 0, 0, 0.5, height, 2 * half, stone).box(0, 0, side * half, 2 * half, height, 0.5, stone)
        m.battlement(-half, half, height, side * half - 0.14, stone)
        for i in range(9):
            m.box(side * half, height, (i - 4) * half / 4.6, 0.3, 0.3, 0.32, stone)
    m.box(0, 0, -half, 2.0, height + 0.7, 0.9, stone).battlement(-1, 1, height + 0.7, -half - 0.34, stone, 0.5)
    m.box(0, 0, -half - 0.44, 0.95, height * 0.85, 0.08, DOOR).box(0, 0.02, -half - 0.9, 1.1, 0.1, 1, WOOD)
    return m.box(0, height + 0.05, -half - 0.47, 0.5, 0.5, 0.05, roof)


def keep(m, width, height, roof, stone, z=0.4):
    m.box(0, 0, z, width, height, width * 0.85, stone).box(0, height, z, width + 0.3, 0.2, width * 0.85 + 0.3, DARK)
    for x in (-0.28, 0, 0.28):
        m.box(x * width, height * 0.66, z - width * 0.425, 0.3, 0.55, 0.08, GLASS)
    for x in (-1, 1):
        m.box(x * width / 2, height * 0.66, z, 0.08, 0.55, 0.3, GLASS)
    return m.roof(0, height + 0.2, z, width + 0.3, width * 0.55, width * 0.85 + 0.3, roof)


def fort(roof, stone):
    m = ground(3.9)
    for i in range(38):
        angle = math.tau * i / 38
        x, z = 3.2 * math.sin(angle), -3.2 * math.cos(angle)
        if abs(x) > 0.7 or z > 0:
            m.tower(4, x, z, 0, 1.05, 0.3, 0.27, "94683c").tower(4, x, z, 1.05, 0.3, 0.27, 0, "c09a62")
    for x in (-1, 1):
        m.box(x, 0, -3.05, 0.6, 1.9, 0.6, WOOD).tower(4, x, -3.05, 1.9, 0.7, 0.62, 0, roof)
    placed(m, house(roof, CREAM), -0.5, 0.7, 1.15)
    m.box(1.8, 0, 0.9, 0.95, 3.1, 0.95, "94683c").tower(4, 1.8, 0.9, 3.1, 1.1, 0.95, 0, roof)
    return m.tower(6, -1.6, -1.5, 0, 0.7, 0.5, 0.1, STRAW), (1.8, 4.1, 0.9), (1.3, 0.1, -1.4)


def stronghold(roof, stone):
    m = keep(ring_wall(ground(4.5), 2.7, 1.3, roof, stone), 2.7, 3.0, roof, stone, 0.7)
    for x, z in ((-2.7, -2.7), (2.7, -2.7), (-2.7, 2.7), (2.7, 2.7)):
        turret(m, x, z, 0.62, 2.0, roof, stone)
    return turret(m, -1.2, 1.5, 0.6, 4.6, roof, stone), (-1.2, 6.1, 1.5), (0, 2.0, -2.7)


def stately(roof, stone):
    m = keep(ring_wall(ground(4.9), 3.0, 1.6, roof, stone), 3.2, 3.7, roof, stone, 0.8)
    for x, z in ((-3, -3), (3, -3), (-3, 3), (3, 3)):
        turret(m, x, z, 0.75, 2.6, roof, stone)
    for x in (-1.7, 1.7):
        turret(m, x, -0.5, 0.55, 4.2, roof, stone).box(x, 0.5, -3.27, 0.5, 0.95, 0.05, roof)
    return turret(m, 0, 1.7, 0.8, 6.0, roof, stone), (0, 7.9, 1.7), (0, 2.3, -3)


def citadel(roof, stone):
    m = ring_wall(ground(5.2), 3.3, 1.9, roof, stone).box(0, 0, 0.6, 4.8, 2.6, 4, stone).battlement(-2.4, 2.4, 2.6, -1.3, stone)
    keep(m, 3.0, 5.0, roof, stone, 0.9)
    for x, z in ((-3.3, -3.3), (3.3, -3.3), (-3.3, 3.3), (3.3, 3.3)):
        turret(m, x, z, 0.85, 3.0, roof, stone).tower(4, x, z, 5.0, 0.5, 0.14, 0, GOLD)
    for x, z, height in ((-2.1, -0.9, 4.3), (2.1, -0.9, 4.3), (-1.9, 2, 5.6), (1.9, 2, 5.6)):
        turret(m, x, z, 0.58, height, roof, stone)
    for x in (-1.9, 1.9):
        m.box(x, 0.5, -3.57, 0.6, 1.2, 0.05, roof).box(x, 0.95, -3.61, 0.28, 0.3, 0.04, GOLD)
    return turret(m, 0, 1.4, 0.8, 7.4, GOLD, stone), (0, 9.3, 1.4), (0, 2.6, -3.3)


def clip(name, path, *turns):
    return {"name": name, "clip": save_clip("map", name, track(path, "Rotation", *turns))}


def building(name, model, scale, width, height, below=(), beside=(), **components):
    model.save(f"map/{name}.gltf")
    kit.write(f"map/{name}.prefab", thing(
        children=[thing("Root", children=list(below) or None, Transform={"scale": [scale] * 3}, **shown(name + ".gltf", "Stone.mat")),
                  thing("effect", Transform={}), *beside],
        BoxCollider={"center": [0, height / 2, 0], "size": [width, height, width]},
        **{"SlgGame.MapModelSetting": {"MeshRenderer": "Root", "AttackList": ["Root/" + part["name"] for part in below]}}, **components))


kit.write("map/CastlePanes.mat", {"shader": "unlit", "values": {"_Color": [1, 0.8, 0.4, 1]}})
Model(1).box(0, 0, 0, 0.07, 1.3, 0.07, WOOD).box(0.55, 0.65, 0, 1.1, 0.6, 0.05, "e8c040").save("map/CastlePennant.gltf")
WAVE = clip("CastlePennant@wave", "Root/flag", (0, [0, -22, 0]), (0.7, [0, 22, 0]), (1.4, [0, -22, 0]))


def castle_of(name, build, roof, stone):
    model, pole, gun = build(roof, stone)
    panes(model).save(f"map/{name}_panes.gltf")
    building(name, model, 0.46, 3.6, pole[1] * 0.4,
             below=[thing("flag", Transform={"position": pole}, **shown("CastlePennant.gltf", "Stone.mat")),
                    thing("Gun", Transform={"position": gun}),
                    thing("Night", children=[thing("Windows", active=False, **shown(name + "_panes.gltf", "CastlePanes.mat"))])],
             beside=[thing("Lamp", Transform={"position": [0, 1.1, -2.3]},
                           Light={"kind": "Point", "color": "#ff9450", "intensity": 0.95, "range": 5})],
             Animation={"clips": [WAVE], "clip": WAVE["clip"], "playAutomatically": True},
             CSTimeOfDayPrefab={"TimeFrames": [{}, {"Objects": ["Root/Night/Windows"], "Lights": ["Lamp"]}]})


for race, (roof, stone) in enumerate((("3f78c8", "d6cdb8"), ("2f9a78", "e0dcc4"), ("c0483a", "b4a898")), 1):
    for size, build in enumerate((fort, stronghold, stately, citadel), 1):
        castle_of(f"MapCastle{race}_{size}", build, roof, stone)
castle_of("MapCastleFrost", citadel, "8a6ee0", "e4f2fa")

for level, (metal, barrels) in enumerate(((IRON, (0,)), ("c8963c", (-0.36, 0.36))), 1):
    gun = Model(1).tower(8, 0, 0, 0, 0.3, 0.85, 0.8, WOOD).box(0, 0.3, 0.1, 1.1, 0.6, 1.0, "6a4a30")
    for x in barrels:
        rings = [[(x + r * math.cos(math.tau * i / 8), y + r * math.sin(math.tau * i / 8), z) for i in range(8)]
                 for r, y, z in ((0.4, 0.9, 0.6), (0.3, 1.5, -1.7))]
        gun.piece([[rings[0][i], rings[0][i - 1], rings[1][i - 1], rings[1][i]] for i in range(8)] + rings, metal)
        gun.box(x, 1.33, -1.72, 0.34, 0.34, 0.04, "14161a")
    gun.save(f"map/CastleGun{level}.gltf")
    kit.write(f"map/CastleGun{level}.prefab", thing(children=[thing("Muzzle", Transform={"position": [0, 1.6, -1.8]})],
                                                     **shown(f"CastleGun{level}.gltf", "Stone.mat")))


def farm():
    m = Model(0.85).box(0, 0, 0, 5.4, 0.06, 4.6, "87653f")
    for row in range(6):
        for column in range(4):
            m.tower(4, column * 0.7 - 2.15, row * 0.7 - 1.75, 0.06, 0.45, 0.3, 0.42, "ecc94e" if row % 3 else "8fba48")
    for i in range(8):
        m.box(i * 0.75 - 2.65, 0, -2.3, 0.1, 0.5, 0.1, CREAM)
    m.box(0, 0.3, -2.3, 5.4, 0.07, 0.06, CREAM).tower(6, 2.1, -1.4, 0, 0.8, 0.5, 0.1, STRAW).tower(6, 1.2, -1.5, 0, 0.6, 0.4, 0.1, STRAW)
    return placed(m, mill(), 1.6, 0.9, 0.85)


def sawmill():
    m = ground(3).box(0.8, 0, 0.6, 2.3, 1.2, 1.7, "b98452").roof(0.8, 1.15, 0.6, 2.8, 1.0, 2.2, "a5503a")
    m.box(0.8, 0, -0.27, 0.7, 0.9, 0.06, DOOR)
    for x, y in ((-1.9, 0), (-1.5, 0), (-1.1, 0), (-1.7, 0.36), (-1.3, 0.36), (-1.5, 0.72)):
        m.box(x, y + 0.08, -0.8, 0.36, 0.36, 1.9, "8a5a34").box(x, y + 0.12, -1.76, 0.28, 0.28, 0.03, "ecc88a")
    for x, z in ((0.6, -1.6), (1.7, -1.2)):
        m.tower(6, x, z, 0, 0.4, 0.36, 0.32, "8a5a34").tower(6, x, z, 0.4, 0.02, 0.29, 0.29, "ecc88a")
    return placed(placed(m, pine("3c7a4a"), -1.5, 1.5, 1.2), pine("468a4e"), -0.3, 2.2, 1.0)


def rocks(low, high):
    m = ground(3, "8f8a7c").tower(6, -0.5, 0.7, 0, 1.3, 2.0, 1.4, low).tower(5, -0.7, 0.8, 1.3, 1.0, 1.2, 0.4, high)
    return m.tower(5, 1.3, 1.1, 0, 1.3, 1.1, 0.5, high)


def quarry():
    m = rocks("8e8c8a", "b0aeaa").box(-0.5, 0, -0.95, 0.95, 1.0, 0.3, "221c18").box(-0.5, 1.0, -1.05, 1.4, 0.18, 0.3, WOOD)
    for x in (-1.05, 0.05):
        m.box(x, 0, -1.05, 0.18, 1.0, 0.24, WOOD).box(x * 0.45 - 0.28, 0.08, -1.9, 0.07, 0.05, 1.7, IRON)
    m.box(-0.5, 0.2, -2.1, 0.75, 0.42, 0.9, "7a5234").tower(5, -0.5, -2.1, 0.62, 0.3, 0.38, 0.1, "e09a50")
    for x, y, z in ((1.3, 0, -1.2), (2.0, 0, -0.8), (1.6, 0.5, -1.0)):
        m.box(x, y + 0.08, z, 0.62, 0.5, 0.62, "d8d2c2")
    return m.box(2.1, 0, 0.3, 0.16, 2.6, 0.16, WOOD).box(2.0, 2.5, -0.3, 0.14, 0.14, 1.7, WOOD).box(2.0, 1.5, -1.05, 0.04, 1, 0.04, IRON)


def crystals():
    m = rocks("6a6880", "84829a")
    for x, z, y, height, tilt in ((-0.7, 0.6, 1.6, 1.7, (0, 0)), (0.3, -0.7, 0, 2.0, (0.5, -0.3)), (-1.5, -0.9, 0, 1.5, (-0.5, -0.3)),
                                  (1.6, -0.9, 0, 1.1, (0.3, -0.2)), (1.3, 1.0, 1.0, 1.2, (0.4, 0)), (-0.5, -1.7, 0, 0.8, (0, -0.2))):
        m.tower(5, x, z, y, height, 0.26, 0.42, "b070f0", tilt=tilt).tower(5, x + tilt[0], z + tilt[1], y + height, 0.6, 0.42, 0, "e0b8ff")
    return m


sails().save("map/MapMineSails.gltf")
TURN = clip("MapMineFarm@idle", "Root/Sails", *[(i * 2, [0, 0, i * 90]) for i in range(5)])
building("MapMineFarm", farm(), 0.5, 2.8, 1.5, Animation={"clips": [TURN], "clip": TURN["clip"], "playAutomatically": True},
         below=[thing("Sails", Transform={"position": [1.6, 2.53, -0.2], "scale": [0.8] * 3}, **shown("MapMineSails.gltf", "Stone.mat"))])
for name, model in (("Sawmill", sawmill()), ("Quarry", quarry()), ("Crystals", crystals())):
    building("MapMine" + name, model, 0.5, 2.8, 1.4)

# Icons are drawn four times as large, and shrunk.
OUTLINE = "#18202e"
TOWER = [(6, 20), (6, 5), (10, 5), (10, 8), (14, 8), (14, 5), (18, 5), (18, 8), (22, 8), (22, 5), (26, 5), (26, 20), (26, 25),
         (19, 25), (19, 18), (16, 15), (13, 18), (13, 25), (6, 25)]


def icon(name, size, draw):
    picture = Image.new("RGBA", (size[0] * 8, size[1] * 8), (24, 32, 46, 0))
    draw(ImageDraw.Draw(picture), lambda points, x=0, y=0, scale=1: [((a * scale + x) * 8, (b * scale + y) * 8) for a, b in points])
    pictures.save(f"map/{name}.png", picture.resize((size[0] * 2, size[1] * 2), Image.LANCZOS))


def castle_icons(name, dot, color, crowned=False):
    def shield(pen, at):
        pen.polygon(at([(2, 13), (38, 13), (38, 40), (20, 56), (2, 40)]), OUTLINE)
        pen.polygon(at([(4.5, 15.5), (35.5, 15.5), (35.5, 39), (20, 52.6), (4.5, 39)]), color)
        pen.polygon(at(TOWER, 4, 16), OUTLINE if color == "#e8e8e0" else "white")
        if crowned:
            pen.polygon(at([(9, 13), (7, 2), (14.5, 7), (20, 0.5), (25.5, 7), (33, 2), (31, 13)]), "#f0c050", OUTLINE, 10)

    def badge(pen, at):
        pen.ellipse(at([(3, 15.5), (37, 49.5)]), color, OUTLINE, 20)
        pen.polygon(at(TOWER, 6.4, 19.7, 0.85), OUTLINE if color == "#e8e8e0" else "white")

    icon(name, (40, 65), shield)
    icon(dot, (40, 65), badge)


for name, color in (("own", "#4cc23c"), ("leader", "#2f9ce0"), ("ally", "#2f9ce0"), ("other", "#e8e8e0"), ("enemy", "#e04a3a")):
    castle_icons("icon_castle_" + name, "dot_" + name, color, name == "leader")
castle_icons("main_worldicon_Alliance_5", "map_icon_maincity_05", "#a860d8")

for name, color, shapes in (
        ("food", "#f0cc50", [[(15.3, 8), (16.7, 8), (16.7, 26), (15.3, 26)]] +
         [[(16, y + 5), (16 + side * 6, y + 2), (16 + side * 6, y - 2), (16, y + 1)] for side in (-1, 1) for y in (9, 14, 19)]),
        ("wood", "#62b85a", [[(16, 5), (23, 15), (20, 15), (25, 22), (17.5, 22), (17.5, 26), (14.5, 26), (14.5, 22), (7, 22), (12, 15), (9, 15)]]),
        ("ore", "#c8ccd4", [[(6, 23), (9, 14), (15, 8), (21, 11), (26, 23)]]),
        ("crystal", "#c890ff", [[(16, 5), (24, 13), (16, 27), (8, 13)]])):
    def badge(pen, at):
        pen.ellipse(at([(0.5, 0.5), (31.5, 31.5)]), OUTLINE, color, 12)
        for shape in shapes:
            pen.polygon(at(shape), color)

    icon("lod_" + name, (32, 32), badge)
