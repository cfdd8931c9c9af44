"""The famous cities, their lands as three overlays and a grid of areas, the borders of alliances and their banners."""
import json
import math
import pathlib
import struct

import numpy

import kit
from kit import pictures
from kit.buildings import *
from kit.models import Model
from kit.screens import CENTRE, at, fill, label, plate, screen
from kit.templates import shown, thing

WORLD, GROUND, SLATE = 1400, 105, "5c6470"
ROWS = json.loads((pathlib.Path(__file__).parent / "../config/territory.json").read_text())["FamousCity_Main"]
SEATS = {row["id"]: numpy.divide(row["RealCityPos"], 100) for row in ROWS if row["buildingType"] != 3}


def put(model, other, x, z, size=1, turn=0, y=0):
    c, s = math.cos(turn), math.sin(turn)
    model.faces += [([((a * c + d * s) * size + x, b * size + y, (d * c - a * s) * size + z) for a, b, d in face],
                     [n[0] * c + n[2] * s, n[1], n[2] * c - n[0] * s], tints) for face, n, tints in other.faces]
    return model


def walled(half, roof, keep):
    """Walls with a gap for the gate, houses and a keep, in metres."""
    m = Model().box(0, 0, 0, 2 * half, 0.1, 2 * half, "b8a47c")
    for side in range(4):
        turn = side * math.pi / 2
        for along in numpy.arange(-half + 2, half, 4):
            if side or abs(along) > 1:
                put(m, wall(), along * math.cos(turn) - half * math.sin(turn), -along * math.sin(turn) - half * math.cos(turn), turn=turn)
        spire(m, half * (1 if side & 1 else -1), half * (1 if side & 2 else -1), 1.2, 3.6, roof)
    for i, (x, z) in enumerate(((-0.62, -0.55), (0.62, -0.55), (-0.7, -0.05), (0.7, -0.05), (-0.66, 0.5), (0.66, 0.5))):
        put(m, house((roof, "cf9a4c")[i % 3 == 1], CREAM), x * half, z * half, 1.1, 0.5 * x * (i // 2))
    return put(m, castle(), 0, half * 0.22, keep)


def stronghold(name, model, scale, width, top, lights, gate_at=None, keep_at=0):
    model.save(f"map/{name}.gltf"), lights.save(f"map/{name}_lights.gltf")
    size = {"scale": [scale] * 3}
    parts = [thing("Body", Transform=size, **shown(name + ".gltf", "CityStone.mat")),
             thing("Lights", Transform=size, MeshFilter={"mesh": name + "_lights.gltf"}, MeshRenderer={"materials": ["CityLight.mat"], "castShadows": "Off"},
                   TweenShaderFloatProperty={"enabled": False, "propertyName": "_Glow", "startValue": 0, "endValue": 1, "duration": 1.5}),
             thing("Keep", BoxCollider={"center": [0, top * 0.4, keep_at * scale], "size": [width * 0.46, top * 0.8, width * 0.46]}),
             thing("Top", Transform={"position": [0, top, 0.8]}), thing("Waist", Transform={"position": [0, top * 0.55, 0.8]})]
    if gate_at:
        parts.append(thing("Gate", Transform={"position": [0, 0, gate_at * scale]}, BoxCollider={"center": [0, 0.9, -0.2], "size": [2, 1.8, 1.4]},
                           children=[thing("Arch", Transform=size, **shown("CityGate.gltf", "CityStone.mat"))]))
    kit.write(f"map/{name}.prefab", thing(children=parts, BoxCollider={"center": [0, 0.6, 0], "size": [width + 1, 1.2, width + 1]}, **{
        "SlgGame.MapModelSetting": {"MeshRenderer": "Body", "CityMeshRenderer": [{"MeshRenderer": "Body"}], "AttackList": ["Gate"] if gate_at else []},
        "SlgGame.MapCityModelSetting": {"tween": ["Lights"], "FlyScoreBindPoint": ["Top"], "CustomBindPoint": ["Waist", "Top"]}}))


def lamps(model, half):
    m = panes(model)
    for along in numpy.arange(-half + 2, half, 2):
        for x, z in ((along, -half), (along, half), (-half, along), (half, along)):
            if z > -half or abs(x) > 3:
                m.tower(5, x, z, 2.1, 0.9, 0.34, 0, "ffffff")
    return m


kit.write("map/CityStone.mat", {"shader": "CityStone"})
kit.write("map/CityLight.mat", {"shader": "CityLight"})
gate().save("map/CityGate.gltf")
for level, roof in enumerate(("c0543a", "3f8f7a", "7a58b0"), 1):
    town = walled(10, roof, 1 + 0.15 * level)
    stronghold(f"FamousCity{level}", town, 0.36, 7.2, 3.9 + 0.5 * level, lamps(town, 10), -10, 2.2)
royal = put(walled(14, GOLD, 2.3).box(0, 0, -8, 3, 0.14, 12, "a8403a"), gate(), 0, -14)
stronghold("RoyalCity", royal, 0.38, 10.6, 8.6, lamps(royal, 14), keep_at=3.1)
pylon = Model().tower(8, 0, 0, 0, 0.5, 2, 1.8, SLATE).tower(8, 0, 0, 0.5, 2.4, 1.1, 0.7, STONE).tower(8, 0, 0, 2.9, 0.3, 0.7, 1.1, GOLD)
stronghold("RoyalTower", pylon, 0.9, 3, 3.9, Model(1).tower(6, 0, 0, 3.3, 0.7, 0, 0.6, "ffffff").tower(6, 0, 0, 4, 1, 0.6, 0, "ffffff"))


def plain(name, model, **more):
    model.save(f"map/{name}.gltf")
    kit.write(f"map/{name}.prefab", thing(**shown(name + ".gltf", "Stone.mat"), **more))


plain("CityPedestal", Model(0.9).tower(16, 0, 0, -0.2, 0.215, 6.6, 6.5, SLATE).tower(16, 0, 0, 0, 0.025, 6.1, 6.1, "9a9488"))
obelisk = Model().box(0, 0, 0, 4, 0.4, 4, DARK).box(0, 0.4, 0, 2.6, 0.6, 2.6, STONE).tower(4, 0, 0, 1, 7, 1.2, 0.7, CREAM).tower(4, 0, 0, 8, 1.2, 0.7, 0, GOLD)
plain("Landmark", obelisk)
granary = put(Model().tower(10, 0, 0, 0, 0.05, 2.1, 2, "9c8458"), house("d9b65a", "b98452"), -0.4, 0.2, 0.65)
for x, z in ((1.1, 0.6), (1.1, -0.6)):
    granary.tower(8, x, z, 0, 1.4, 0.5, 0.5, CREAM).tower(8, x, z, 1.4, 0.6, 0.62, 0, "b8503a")
plain("AlliancePoint", granary, BoxCollider={"center": [0, 0.8, 0], "size": [3.4, 1.6, 3]})


def sheet(*faces):
    m = Model(1)
    m.faces = [(face, [0, 1, 0], [[255] * 3] * len(face)) for face in faces]
    return m


sheet([(-0.7, 1.3, -0.1), (0.7, 1.3, -0.1), (0.7, 3.1, -0.1), (-0.7, 3.1, -0.1)]).save("map/LandFlagCloth.gltf", uvs=lambda p: (p[0] / 1.4 + 0.5, (3.1 - p[1]) / 1.8))
kit.write("map/Banner.mat", {"shader": "Banner"})
pole = Model().tower(6, 0, 0, 0, 0.3, 0.5, 0.4, DARK).box(0, 0, 0, 0.1, 3.4, 0.1, WOOD).box(0, 3.08, -0.08, 1.6, 0.08, 0.08, WOOD).tower(4, 0, 0, 3.4, 0.3, 0.12, 0, GOLD)
plain("LandFlag", pole, BoxCollider={"center": [0, 1.7, 0], "size": [1.7, 3.4, 1]}, **{"SlgGame.MapModelSetting": {"MeshRenderer": ""}}, children=[thing("flag", children=[thing("Cloth", MeshFilter={"mesh": "LandFlagCloth.gltf"},
                                                                MeshRenderer={"materials": ["Banner.mat"], "castShadows": "Off"})])])

# Each picture of a banner is there twice: for screens, and for models.
ROUND = [(2, 0), (22, 0), (22, 15), (20, 19), (16.5, 22), (12, 24), (7.5, 22), (4, 19), (2, 15)]
FORKED = [(2, 0), (22, 0), (22, 24), (12, 19), (2, 24)]
inset = lambda outline: [(12 + (x - 12) * 0.86, 11 + (y - 11) * 0.88) for x, y in outline]
STAR = [(12 + (6.5, 2.7)[i % 2] * math.sin(i * math.pi / 5), 10 - (5.5, 2.3)[i % 2] * math.cos(i * math.pi / 5)) for i in range(10)]
for name, shape in {"round": [ROUND], "round_frame": [ROUND, inset(ROUND)], "forked": [FORKED], "forked_frame": [FORKED, inset(FORKED)], "star": [STAR],
                    "crown": [[(6, 6), (9.5, 10), (12, 5), (14.5, 10), (18, 6), (17, 14), (7, 14)]],
                    "tower": [[(7, 5), (9, 5), (9, 7), (11, 7), (11, 5), (13, 5), (13, 7), (15, 7), (15, 5), (17, 5), (17, 9), (15.5, 10), (16, 16), (8, 16),
                               (8.5, 10), (7, 9)]]}.items():
    for prefix in ("", "Eff_"):
        pictures.save(f"map/{prefix}flag_{name}.png", pictures.icon([shape], 128), mips=True)
pictures.save("map/Alliance_default.png", pictures.icon([[ROUND]], 128))
pictures.save("map/lod_city.png", pictures.icon([[[(3, 21), (3, 6), (8, 6), (8, 11), (10, 11), (12, 3), (14, 11), (16, 11), (16, 6), (21, 6), (21, 21)]]]))


def land(seat):
    """The corners of all that is nearer to this seat than to any other."""
    corners = [numpy.array(corner, float) for corner in ((0, 0), (WORLD, 0), (WORLD, WORLD), (0, WORLD))]
    for other in SEATS.values():
        if other is seat:
            continue
        beyond, kept = lambda p: (p - (seat + other) / 2) @ (other - seat), []
        for a, b in zip(corners, corners[1:] + corners[:1]):
            kept += [a] * int(beyond(a) <= 0) + ([a + (b - a) * beyond(a) / (beyond(a) - beyond(b))] if beyond(a) * beyond(b) < 0 else [])
        corners = kept
    return corners


def overlay(name, material, rim=None):
    """The first texture coordinate tells how far it is to the border. With a rim, only so much is there."""
    for id, seat in SEATS.items():
        corners, faces, depths = land(seat), [], []
        for a, b in zip(corners, corners[1:] + corners[:1]):
            depth = abs(numpy.cross(b - a, seat - a)) / numpy.linalg.norm(b - a)
            share = min(rim / depth, 1) if rim else 0.999
            faces.append([(x, 0, z) for x, z in (a, b, b + (seat - b) * share, a + (seat - a) * share)])
            depths += [0, 0, depth * share, depth * share]
        sheet(*faces).save(f"map/{name}{id}.gltf", uvs=lambda p, left=iter(depths): (next(left), 0))
    kit.write(f"map/{name}.prefab", thing(
        Transform={"position": [0, GROUND + 0.04, 0]}, MiniMapBinding={"Bindings": [{"key": str(id), "renderer": str(id)} for id in SEATS]},
        children=[thing(str(id), MeshFilter={"mesh": f"{name}{id}.gltf"}, MeshRenderer={"materials": [material], "castShadows": "Off"}) for id in SEATS]))


kit.write("map/RegionNear.mat", {"shader": "Region", "values": {"_Rim": 2.5, "_Fill": 0}})
kit.write("map/RegionFar.mat", {"shader": "Region", "values": {"_Rim": 6, "_Fill": 0.16}})
kit.write("map/SpriteDefaultMat.mat", {"shader": "MiniMap"})
overlay("HMapRegionMesh", "RegionNear.mat", 2.5)
overlay("HLodMapRegionMesh", "RegionFar.mat")
overlay("HMapMiniMap", "SpriteDefaultMat.mat")

x, y = numpy.meshgrid(*[(numpy.arange(32) + 0.5) / 32] * 2)
grey = lambda values: numpy.dstack([values * 255] * 3)
for i, pattern in enumerate(((x + y) % 1 < 0.25, numpy.hypot(x - 0.5, y - 0.5) < 0.22, numpy.minimum((x + y) % 1, (x - y) % 1) < 0.14), 1):
    pictures.save(f"map/miniMap_mask{i}.png", grey(pattern), mips=True, wrap="repeat")

# The tiles of an alliance's border: how far inside each point is, from the four cells at its corners.
up, tiles = 1 - y, numpy.zeros((128, 128))
for kind, index in enumerate((8, 9, 0, 13, 6, 2, 14, 12, 1, 5, 15, 3, 11, 10), 1):
    inside = sum(weight for bit, weight in enumerate((x * up, (1 - x) * up, (1 - x) * y, x * y)) if kind >> bit & 1)
    tiles[96 - index // 4 * 32:][:32, index % 4 * 32:][:, :32] = inside
pictures.save("map/BorderTiles.png", grey(tiles))
kit.write("map/BorderTiles.mat", {"shader": "BorderTile", "values": {"_BaseMap": "BorderTiles.png"}})

# The same for border meshes: a cell glows from its open sides, or from one corner.
cells = numpy.zeros((160, 160))
ways = [x, y, 1 - x, up, numpy.hypot(x, y), numpy.hypot(x, up), numpy.hypot(1 - x, y), numpy.hypot(1 - x, up)]
for i, mask in enumerate((0, 1, 2, 4, 8, 3, 5, 9, 6, 10, 12, 7, 11, 13, 14, 15, 128, 64, 32, 16)):
    way = numpy.min([x * 0 + 1] + [ways[bit] for bit in range(8) if mask >> bit & 1], axis=0)
    cells[i // 4 * 32:][:32, i % 4 * 32:][:, :32] = numpy.maximum((0.26 - way) * 16, 0.55 * (1 - way)).clip(0, 1)
pictures.save("map/BorderCells.png", numpy.dstack([cells * 0 + 255] * 3 + [cells * 255]))
kit.write("map/BorderCells.mat", {"shader": "effect", "values": {"_BaseMap": "BorderCells.png"}})


def area_file(rows, tile):
    """MS-NRBF, with each object inside the one that holds it. A row is a list of (first tile, count, area)."""
    ints = lambda *values: struct.pack(f"<{len(values)}i", *values)
    text = lambda words: bytes([len(words)]) + words.encode()
    list_of = lambda element: f"System.Collections.Generic.List`1[[Ostrel.{element}, MapTool]]"
    ids, described = iter(range(1, 10 ** 6)), {}

    def begin(name, members, types):
        id, ours = next(ids), name.startswith("Ostrel")
        if described.setdefault(name, id) != id:
            return b"\1" + ints(id, described[name])
        return bytes([4 + ours]) + ints(id) + text(name) + ints(len(members)) + b"".join(map(text, members)) + types + ints(-1) * ours

    def items(element, values, write):
        return (begin(list_of(element), ("_items", "_size", "_version"), b"\4\0\0" + text(f"Ostrel.{element}[]") + ints(-1) + b"\10\10") +
                b"\7" + ints(next(ids)) + b"\0" + ints(1, len(values)) + b"\4" + text("Ostrel." + element) + ints(-1) +
                b"".join(map(write, values)) + ints(len(values), 0))

    run = lambda values: begin("Ostrel.TileSaveBase", ("BeginIndex", "count", "AreaID"), b"\0\0\0\7\7\7") + struct.pack("<3h", *values)
    row = lambda runs: begin("Ostrel.TileRowSaveBase", ["listSaveBase"], b"\3" + text(list_of("TileSaveBase"))) + items("TileSaveBase", runs, run)
    return (b"\0" + ints(1, -1, 1, 0) + b"\14" + ints(-1) + text("MapTool") +
            begin("Ostrel.TileVerticalSaveBase", ("listRowBase", "XTileSize", "ZTileSize", "XmapLength", "ZmapLength"),
                  b"\3\0\0\0\0" + text(list_of("TileRowSaveBase")) + b"\13\13\10\10") +
            items("TileRowSaveBase", rows, row) + struct.pack("<2f2i", tile, tile, len(rows), len(rows)) + b"\13")


TILE = 4
x, z = numpy.meshgrid(*[numpy.arange(TILE / 2, WORLD, TILE)] * 2)
areas = numpy.array(list(SEATS))[numpy.argmin([numpy.hypot(x - seat[0], z - seat[1]) for seat in SEATS.values()], axis=0)]
firsts = lambda line: [0, *numpy.flatnonzero(numpy.diff(line)) + 1, len(line)]
kit.write("map/mapArea.bytes", area_file([[(a, b - a, line[a]) for a, b in zip(firsts(line), firsts(line)[1:])] for line in areas], TILE))

kit.write("map/UI-Area.prefab", screen(plate("Plate", at((1, 1), -24, -128, 330, 52), label("Name", fill(), size=26, align=CENTRE)), order=9))

# The game makes their meshes.
kit.write("map/RangeRing.mat", {"shader": "effect"})
for name in ("BorderTiles", "BorderCells", "RangeRing"):
    kit.write(f"map/{name}.prefab", thing(MeshFilter={}, MeshRenderer={"materials": [name + ".mat"], "castShadows": "Off"}))
