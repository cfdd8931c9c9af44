"""What tasks and activities put on the map: bounties, the worm's buildings, the duel's arsenal and its drops."""
import math

import kit
from kit.buildings import *
from kit.clips import save_clip, track
from kit.models import Model
from kit.templates import shown, thing

EARTH, IRON, RED, CHITIN, VENOM = "9c8458", "4a505c", "c0483a", "5a3f78", "9cf05a"


def around(count, radius, start=0):
    return [(radius * math.cos(start + math.tau * i / count), radius * math.sin(start + math.tau * i / count)) for i in range(count)]


def ground(radius, color=EARTH):
    return Model().tower(10, 0, 0, 0, 0.06, radius, radius * 0.96, color)


def part(name, model, file, **pose):
    model.save(f"map/{file}.gltf")
    return thing(name, Transform=pose, **shown(file + ".gltf", "Stone.mat"))


def clip(owner, name, path, wrap, *turns):
    return {"name": name, "clip": save_clip("map", f"{owner}@{name}", track(path, "Rotation", *turns), wrap=wrap)}


def playing(clip):
    return {"clips": [clip], "clip": clip["clip"], "playAutomatically": True}


def building(name, model, width, height, *parts, **components):
    kit.write(f"map/{name}.prefab", thing(
        children=[part("Root", model, name), *parts], BoxCollider={"center": [0, height / 2, 0], "size": [width, height, width]},
        **{"SlgGame.MapModelSetting": {"MeshRenderer": "Root"}}, **components))


def chest():
    m = ground(1.5).box(0, 0.06, 0, 1.5, 0.7, 1, "8a5230").box(0, 0.76, 0, 1.3, 0.02, 0.8, GOLD).tower(6, 0, 0, 0.77, 0.2, 0.4, 0.1, "ffe080")
    lid = Model(1).box(0, 0, -0.5, 1.56, 0.22, 1.04, "a0623a").roof(0, 0.22, -0.5, 1.56, 0.22, 1.04, "a0623a")
    for x in (-0.55, 0.55):
        m.box(x, 0.06, 0, 0.16, 0.7, 1.05, GOLD)
        lid.box(x, 0, -0.5, 0.16, 0.26, 1.09, GOLD)
    for x, z in ((-1.1, -0.5), (1.05, 0.6), (0.9, -0.8)):
        m.tower(6, x, z, 0, 0.3, 0.4, 0.12, "7a6240")
    return m.box(0, 0.4, -0.52, 0.24, 0.3, 0.06, GOLD), lid


box, lid = chest()
building("MapBountyChest", box, 2.4, 1.4, part("Lid", lid, "MapBountyLid", position=[0, 0.76, 0.5]),
         Animation={"clips": [clip("MapBountyChest", "open", "Lid", "ClampForever", (0, [0, 0, 0]), (0.3, [80, 0, 0]), (0.45, [70, 0, 0]))],
                    "playAutomatically": False})

camp = ground(1.7)
for x, z, color in ((-0.6, 0.4, RED), (0.75, 0.55, CREAM)):
    camp.tower(6, x, z, 0, 0.45, 0.62, 0.6, CREAM).tower(6, x, z, 0.45, 0.85, 0.75, 0, color).box(x, 0, z - 0.53, 0.28, 0.42, 0.05, "3a2a20")
for x, z in around(6, 0.28):
    camp.tower(4, x + 0.2, z - 0.8, 0.05, 0.12, 0.12, 0.08, DARK)
building("MapBountyCamp", camp.tower(4, 0.2, -0.8, 0.06, 0.45, 0.17, 0, "ff9030"), 3, 1.4)

for name, rings, glow in (("MapWormTower1", 3, VENOM), ("MapWormTower2", 5, "ff70c0")):
    tower = ground(1.6, "6c5a70")
    for i in range(rings):
        radius = 1.0 - 0.12 * i
        tower.tower(7, 0, 0, i * 0.7, 0.55, radius * 0.8, radius, CHITIN).tower(7, 0, 0, i * 0.7 + 0.55, 0.15, radius * 0.75, radius * 0.7, glow)
    for x, z in around(5, 1.15):
        tower.tower(4, x, z, 0, 1.1, 0.25, 0, "e8dcc0", tilt=(x * 0.4, z * 0.4))
    building(name, tower.tower(5, 0, 0, rings * 0.7, 0.4, 0.15, 0.45, glow).tower(5, 0, 0, rings * 0.7 + 0.4, 0.7, 0.45, 0, glow), 3, rings * 0.7 + 1)

pit = ground(2.1, "b8a070").tower(12, 0, 0, 0.06, 0.03, 1.6, 1.6, CHITIN).tower(10, 0, 0, 0.09, 0.03, 0.6, 0.6, "14101c")
for x, z in around(9, 1.85):
    pit.tower(4, x, z, 0, 0.9, 0.26, 0, "e8dcc0", tilt=(-x * 0.22, -z * 0.22))
swirl = Model(1)
for step in range(6):
    for x, z in around(3, 0.45 + step * 0.19, step * 0.42):
        swirl.tower(5, x, z, 0.12, 0.08, 0.1 + step * 0.025, 0.08, VENOM)
building("MapWormVortex", pit, 4, 1, part("Swirl", swirl, "MapWormSwirl"),
         Animation=playing(clip("MapWormVortex", "idle", "Swirl", "Loop", *[(i * 0.6, [0, i * 90, 0]) for i in range(5)])))

arsenal = ground(2.5, "8f8a7c").box(0, 0, 0.3, 2.8, 1.2, 1.8, STONE).roof(0, 1.2, 0.3, 3.1, 0.9, 2.1, IRON)
arsenal.box(0, 0, -0.62, 0.9, 0.9, 0.06, "3a2a20").box(0, 0.95, -0.64, 0.4, 0.22, 0.06, GOLD).box(0.6, 1.3, 0.8, 0.4, 1.2, 0.4, DARK)
for x in (-1.6, 1.6):
    arsenal.tower(8, x, -0.5, 0, 1.6, 0.45, 0.4, STONE).tower(8, x, -0.5, 1.6, 0.8, 0.55, 0, RED)
for x, y in ((-0.9, 0), (-0.55, 0), (-0.72, 0.3), (0.8, 0)):
    arsenal.box(x, y + 0.06, -1.5, 0.3, 0.3, 0.5, "a0623a")
building("MapArsenal", arsenal, 4, 2.4)

crate = Model(0.9).box(0, 0, 0, 0.9, 0.7, 0.9, "a0623a").box(0, 0, 0, 0.94, 0.72, 0.18, GOLD).box(0, 0, 0, 0.18, 0.73, 0.94, GOLD)
building("MapDuelDrop", crate.tower(6, 0.7, -0.3, 0, 0.3, 0.35, 0.1, "ffe080"), 1.6, 1)
