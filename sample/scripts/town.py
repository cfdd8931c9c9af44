"""The town: its models, the painted ground and the scene; then the same town at harvest, which
comes as an update."""
import math
import random

import numpy

import kit
from kit import pictures, rgb
from kit.buildings import *
from kit.models import Model
from kit.templates import shown, thing

GROUND, SIZE = 90, 1024  # metres across, and pixels


def horizon(grass, hills):
    """What lies around the painted ground, to the hills."""
    m, place = Model(1), random.Random(5)
    half = GROUND / 2
    inner = [(-half, 0, -half), (half, 0, -half), (half, 0, half), (-half, 0, half)]
    outer = [(x * 6, 0, z * 6) for x, _, z in inner]
    for i in range(4):
        m.faces.append(([inner[i], inner[(i + 1) % 4], outer[(i + 1) % 4], outer[i]], [0, 1, 0], [grass] * 4))
    for far, high, color in ((95, 4, hills[0]), (140, 8, hills[1]), (200, 15, hills[2])):
        for i in range(26):
            angle = math.radians(-20 + i * 220 / 25) + place.uniform(-0.03, 0.03)
            height = high * place.uniform(0.6, 1.25)
            m.tower(7, far * math.cos(angle), far * math.sin(angle), -1, height, far * 0.2, far * 0.03, color, turn=place.uniform(0, 1))
    return m


def lantern():
    post = Model().tower(6, 0, 0, 0, 0.25, 0.16, 0.1, DARK).box(0, 0, 0, 0.08, 1.6, 0.08, "3a3028")
    return post.tower(4, 0, 0, 1.92, 0.2, 0.3, 0.02, "3a3028"), Model(1).tower(4, 0, 0, -0.16, 0.34, 0.15, 0.22, "f0d8a0")


LANTERNS = [(-2.2, -14.2), (2.2, -14.2), (-1.9, -7.4), (2.0, -4.4), (-3.6, 0.4), (6.6, -0.4), (-11.4, -12.6), (11.6, -11.8)]
RING = 13  # from the middle to the corners of the wall
WAY = [(0, 1), (0, -14.2), (-1.6, -16.6), (-5.5, -18.2), (-13, -18.6), (-27, -17.8)]  # from the castle to the fields


def near_way(x, z):
    def line(a, b):
        dx, dz = b[0] - a[0], b[1] - a[1]
        t = numpy.clip(((x - a[0]) * dx + (z - a[1]) * dz) / (dx * dx + dz * dz), 0, 1)
        return numpy.hypot(x - a[0] - t * dx, z - a[1] - t * dz)
    return numpy.min([line(a, b) for a, b in zip(WAY, WAY[1:])], axis=0)


FIELDS = [(-20, -13, 8, 7), (-20.5, -4, 7, 8), (19.5, -13, 8, 7), (21, -3, 7, 9)]  # middle and size


def places(harvest):
    """Template, x, z, turn, scale."""
    place = random.Random(11)
    town = [("Castle", 0, 5.2, 0, 1), ("Gate", 0, -RING * math.cos(math.pi / 8), 0, 1), ("Well", -1.9, -1.6, 20, 1), ("Mill", -17.5, 6, -25, 1.1)]
    for i in range(8):
        angle = math.pi / 8 + i * math.pi / 4
        town.append(("Tower", RING * math.cos(angle), RING * math.sin(angle), 0, 1))
        middle, side = angle + math.pi / 8, RING * math.cos(math.pi / 8)
        for along in ((-3.4, 3.4) if i == 5 else (-2.45, 2.45)):
            x, z = side * math.cos(middle) - along * math.sin(middle), side * math.sin(middle) + along * math.cos(middle)
            town.append(("Wall", x, z, -math.degrees(middle) - 90, 1))
    for name, x, z, turn in (("House", -4.3, -7.2, 12), ("Cottage", 4.4, -7.4, -14), ("Cottage", -7.6, -4.6, 48), ("House", 7.8, -4.4, -42),
                             ("House", -5.2, -2.6, 80), ("House", 5.0, -2.2, -75), ("Cottage", -9.2, -0.6, 80), ("Cottage", 9.0, 0.2, -85),
                             ("House", -6.2, 1.8, 55), ("House", 6.4, 2.4, -60), ("House", -8.8, 4.6, 60), ("Cottage", 8.6, 5.2, -50),
                             ("Cottage", -5.8, 8.2, 25), ("House", 5.6, 8.8, -20), ("House", 17.2, 5.0, -30)):
        town.append((name, x, z, turn, place.uniform(0.94, 1.06)))
    if harvest:
        town += [("Tent", 3.0, -4.9, 0, 0.95), ("Tent", -2.9, -5.0, 20, 0.85), ("Tent", -7.4, -15.4, 10, 1.15), ("Tent", 7.2, -15.6, 0, 1.15),
                 ("Table", 2.0, 0.2, 80, 1), ("Table", 2.2, -2.6, 95, 1), ("Table", 3.6, -17.2, -12, 1.2), ("Table", 10.8, -15.2, -10, 1.2)]
        town += [("Hay", x + dx, z + dz, place.uniform(0, 180), 1.25) for x, z, _, _ in FIELDS for dx, dz in ((-2, -1.8), (1.8, 1.2), (-1, 2.2), (2, -2.2))]
        town += [("Hay", -3.8, -14.2, 20, 1.1), ("Hay", 3.6, -14.4, -25, 1.1)]
    trees = 0
    while trees < 90:
        angle, far = place.uniform(0, math.tau), place.uniform(15.5, 42)
        x, z = far * math.cos(angle), far * math.sin(angle)
        free = near_way(x, z) > 2.2 and all(abs(x - fx) > w / 2 + 1 or abs(z - fz) > d / 2 + 1 for fx, fz, w, d in FIELDS)
        if z > -13 and free and all(math.hypot(x - t[1], z - t[2]) > 1.9 for t in town):
            town.append(("Pine" if place.random() < 0.45 else "Tree", x, z, place.uniform(0, 360), place.uniform(0.9, 1.7)))
            trees += 1
    for x, z in ((-2.6, 0.8), (2.9, 1.4), (-7.2, -8.2), (7.4, -7.8), (10.2, -2.6), (-10.6, 2.2), (3.6, 10.4), (-3.4, 10.6)):
        town.append(("Tree", x, z, x * 50, place.uniform(0.7, 0.95)))
    return town


def ground(grass, crops):
    along = (numpy.arange(SIZE) + 0.5) * GROUND / SIZE - GROUND / 2
    x, z = numpy.meshgrid(along, -along)
    broad, rough, earth = pictures.noise(1, 14, SIZE), pictures.noise(2, 90, SIZE), rgb("c9a676")
    edge = numpy.clip((GROUND / 2 - numpy.maximum(abs(x), abs(z))) / 8, 0, 1)
    light, color = 1 + edge * (0.09 * broad + 0.05 * rough), grass
    for k, (fx, fz, w, d) in enumerate(FIELDS):
        field = (abs(x - fx) < w / 2 + 0.1 * rough) & (abs(z - fz) < d / 2 + 0.1 * rough)
        color = pictures.mix(color, crops[k % len(crops)], field)
        light *= numpy.where(field, numpy.where((x if k % 2 else z) * 2.4 % 2 > 1, 1.06, 0.9), 1)
    inside = numpy.hypot(x, z * 1.15)
    way = numpy.minimum(near_way(x, z) - 1, numpy.hypot(x, z + 1.6) - 4.2) + 0.3 * rough
    color = pictures.mix(color, earth, (0.35 + 0.5 * broad.T).clip(0) * ((17 - inside) / 5).clip(0, 1))  # trodden between the houses
    color = pictures.mix(color, pictures.mix(earth, rgb("cbbb9c"), inside < 15), (0.3 - way) / 0.5)
    return color * light[..., None]


def scene(town):
    place = lambda x, z, y=0, **more: {"position": [round(x, 2), y, round(z, 2)]} | more
    flat = lambda mesh, material: shown(mesh) | {"MeshRenderer": {"materials": [material], "castShadows": "Off"}}
    objects = [
        thing("Camera", Transform={"position": [0, 14, -37], "rotation": [18, 0, 0]},
              Camera={"fieldOfView": 38, "cullingMask": 1, "clear": "Skybox", "postProcessing": True}) | {"tag": "MainCamera"},
        thing("Sun", Transform={"rotation": [48, 52, 0]}, Light={"shadows": "Soft"}, Volume={"profile": "TownDusk.asset", "weight": 0}),
        thing("Ground", Transform={"scale": [GROUND, 1, GROUND]}, **flat("plane.gltf", "ground.mat")),
        thing("Horizon", **flat("horizon.gltf", "painted.mat")),
        thing("Lanterns", children=[thing(template="Lantern.prefab", Transform=place(x, z)) for x, z in LANTERNS]),
        thing("Road", Transform={}, children=[thing(str(i), Transform=place(x, z)) for i, (x, z) in enumerate(WAY)]),
        thing("March", Transform={}, children=[thing(template="Banner.prefab", Transform=place(0, 0))] + [
            thing(template="Soldier.prefab", Transform=place(x, z)) for z in (-0.9, -1.7, -2.5, -3.3, -4.1) for x in (-0.4, 0.4)]) | {"active": False},
    ]
    for name, x, z, turn, size in town:
        objects.append(thing(template=name + ".prefab", Transform=place(x, z, rotation=[0, round(turn), 0]) | ({"scale": [round(size, 2)] * 3} if size != 1 else {})))
    return objects


def save(models, update):
    for name, model in models.items():
        model.save(f"town/{name.lower()}.gltf", update)
        below = [thing("Sails", Transform={"position": [0, 2.98, -1.4]}, **shown("sails.gltf", "painted.mat"))] if name == "Mill" else None
        kit.write(f"town/{name}.prefab", thing(children=below, **shown(name.lower() + ".gltf", "painted.mat")), update)


summer = {"Castle": castle(), "House": house("c0543a", CREAM), "Cottage": house("cf9a4c", "e2cfa6", 2.3), "Wall": wall(), "Gate": gate(),
          "Tower": spire(Model(), 0, 0, 0.85, 2.7, "b8503a", BLUE), "Tree": tree("5f9c3c", "7db848"), "Pine": pine("3f7d4c"), "Mill": mill(),
          "Well": well(), "Soldier": soldier(False), "Banner": soldier(True)}
feast = {"Tree": tree("d0692a", "eb9a34"), "Tent": tent(), "Table": table()}
save(summer, False)
save(feast, True)
sails().save("town/sails.gltf")
plane = Model(1)
plane.faces = [([(-0.5, 0, -0.5), (0.5, 0, -0.5), (0.5, 0, 0.5), (-0.5, 0, 0.5)], [0, 1, 0], [[255] * 3] * 4)]
plane.save("town/plane.gltf", uvs=lambda p: (p[0] + 0.5, 0.5 - p[2]))
for model, name in zip(lantern(), ("lantern", "flame")):
    model.save(f"town/{name}.gltf")
kit.write("town/Lantern.prefab", thing(**shown("lantern.gltf", "painted.mat"), children=[thing(
    "Flame", Transform={"position": [0, 1.76, 0]}, Light={"kind": "Point", "color": "#ffa850", "range": 5.5, "intensity": 0},
    **shown("flame.gltf", "flame.mat"))]))
for harvest, grass, hills, crops in ((False, "86b256", ("78a562", "86a98c", "98b4b4"), ("9cc25a", "7a5c3e", "b8c860", "6f9c48")),
                                     (True, "b3ad55", ("b3954c", "b79a70", "bca897"), ("e8c050", "dcae44"))):
    horizon(rgb(grass), hills).save("town/horizon.gltf", harvest)
    town = places(harvest)
    kit.write("town/Town.scene", scene(town), harvest)
    pictures.save("town/ground.png", ground(rgb(grass), [rgb(color) for color in crops]), harvest)
