"""The town: its models, its painted ground, its smoke and lamps, and the scene; then the same town at harvest, which comes as an
update."""
import math
import random

import numpy

import kit
from kit import pictures, rgb
from kit.buildings import *
from kit.figures import footman
from kit.models import Model
from kit.templates import fades, particles, shown, thing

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


RING = 13  # from the middle to the corners of the wall
WAY = [(0, 1), (0, -14.2), (-1.6, -16.6), (-5.5, -18.2), (-13, -18.6), (-27, -17.8)]  # from the castle to the fields


def near_way(x, z):
    def line(a, b):
        dx, dz = b[0] - a[0], b[1] - a[1]
        t = numpy.clip(((x - a[0]) * dx + (z - a[1]) * dz) / (dx * dx + dz * dz), 0, 1)
        return numpy.hypot(x - a[0] - t * dx, z - a[1] - t * dz)
    return numpy.min([line(a, b) for a, b in zip(WAY, WAY[1:])], axis=0)


FIELDS = [(-20, -13, 8, 7), (-20.5, -4, 7, 8), (19.5, -13, 8, 7), (21, -3, 7, 9)]  # middle and size


LAMPS = [(-1.7, -13.6), (1.7, -13.6), (-1.5, -6.2), (-2.2, 0.9), (2.2, 1.2), (6.4, -0.6), (-7.2, -1.6), (-10.5, -16.8)]


def places(harvest):
    """Template, x, z, turn, scale."""
    place = random.Random(11)
    town = [("Castle", 0, 5.2, 0, 1), ("Gate", 0, -RING * math.cos(math.pi / 8), 0, 1), ("Well", -1.9, -1.6, 20, 1), ("Mill", -17.5, 6, -25, 1.1)]
    for i in range(8):
        angle = math.pi / 8 + i * math.pi / 4
        town.append(("Tower", RING * math.cos(angle), RING * math.sin(angle), 0, 1))
        middle, side = angle + math.pi / 8, RING * math.cos(math.pi / 8)
        for along in ((-3.4, 3.4) if i == 5 else (-WALL / 2, WALL / 2)):  # the gate's side has room for it
            x, z = side * math.cos(middle) - along * math.sin(middle), side * math.sin(middle) + along * math.cos(middle)
            town.append(("Wall", x, z, -math.degrees(middle) - 90, 1))
    for name, x, z, turn in (("House", -4.3, -7.2, 12), ("Cottage", 4.4, -7.4, -14), ("Cottage", -7.6, -4.6, 48), ("House", 7.8, -4.4, -42),
                             ("House", -5.2, -2.6, 80), ("House", 5.0, -2.2, -75), ("Cottage", -9.2, -0.6, 80), ("Cottage", 9.0, 0.2, -85),
                             ("House", -6.2, 1.8, 55), ("House", 6.4, 2.4, -60), ("House", -8.8, 4.6, 60), ("Cottage", 8.6, 5.2, -50),
                             ("Cottage", -5.8, 8.2, 25), ("House", 5.6, 8.8, -20), ("House", 17.2, 5.0, -30)):
        town.append((name, x, z, turn, place.uniform(0.94, 1.06)))
    town += [("Lamp", x, z, 0, 1) for x, z in LAMPS]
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


def lamp():
    m = Model(1).tower(6, 0, 0, 0, 0.15, 0.13, 0.09, DARK).box(0, 0, 0, 0.07, 1.6, 0.07, "3a3430").box(0, 1.56, 0, 0.22, 0.04, 0.22, "3a3430")
    return m.box(0, 1.6, 0, 0.17, 0.24, 0.17, GLASS).tower(4, 0, 0, 1.84, 0.16, 0.2, 0, "3a3430")


SMOKE = particles("Smoke", [0.75, 2.65, 0.45], "smoke.mat",
                  {"startLifetime": [3.2, 4.6], "startSpeed": [0.55, 0.8], "startSize": [0.9, 1.3], "force": [0.16, -0.02, 0.04], "worldSpace": True},
                  emission={"rateOverTime": 4}, shape={"kind": "Cone", "radius": 0.08, "angle": 10},
                  colorOverLife=fades((0, 0), (0.08, 0.55), (0.45, 0.26), (1, 0)), sizeOverLife=[[0, 0.35, 1.6, 1.6], [1, 1.5, 0.7, 0.7]])
FIREFLIES = particles("Fireflies", [0, 0.6, -17], "firefly.mat",
                      {"startLifetime": [2, 4], "startSpeed": [0.1, 0.35], "startSize": [0.14, 0.26], "startColor": "#e8ff90"},
                      emission={"rateOverTime": 22}, shape={"kind": "Box", "size": [40, 1, 7]}, colorOverLife=fades((0, 0), (0.3, 1), (0.6, 1), (1, 0)))


def effects():
    x, y = numpy.meshgrid(*[numpy.linspace(-1, 1, 64)] * 2)
    far = numpy.hypot(x, y)
    white = lambda alpha: numpy.dstack([numpy.full((64, 64, 3), 255), alpha.clip(0, 1) * 255])
    pictures.save("town/town_puff.png", white((1 - far).clip(0) * (1.5 + 0.5 * pictures.noise(3, 5, 64))), mips=True)
    pictures.save("town/town_spark.png", white((1 - far).clip(0) ** 2 * 1.6), mips=True)
    pictures.save("town/town_dash.png", white((0.75 - abs(x)) * 12), wrap="repeat")
    for name, material in {"smoke": {"shader": "effect", "values": {"_BaseMap": "town_puff.png"}},
                           "firefly": {"shader": "effect", "values": {"_BaseMap": "town_spark.png", "_DstBlend": 1}},
                           "chosen": {"shader": "effect", "values": {"_BaseMap": "town_dash.png", "_BaseMap_ST": [1.6, 1, 0, 0], "_USpeed": -1, "_ZTest": 8}},
                           "panes": {"shader": "unlit", "values": {"_Color": [1, 0.76, 0.36, 1]}}}.items():
        kit.write(f"town/{name}.mat", material)


def soldiers():
    for name, figure in (("Soldier", footman()), ("Banner", footman("c03a34", "c03a34", banner=True))):
        figure.save(f"town/{name.lower()}.gltf")
        kit.write(f"town/{name}.prefab", thing(template=name.lower() + ".gltf", SkinnedMeshRenderer={"materials": ["painted.mat"]},
                                               Animator={"controller": "TownSoldier.asset", "culling": "CullUpdateTransforms"}))
    for take in ("Stand", "Walk"):
        kit.write(f"town/TownSoldier{take}.asset", {"AnimationClip": {"model": "soldier.gltf", "take": take.lower(), "wrap": "Loop"}})
    kit.write("town/TownSoldier.asset", {"AnimatorController": {"states": [{"name": take, "clip": f"TownSoldier{take}.asset"} for take in ("Stand", "Walk")]}})


def scene(town):
    place = lambda x, z, y=0, **more: {"position": [round(x, 2), y, round(z, 2)]} | more
    flat = lambda mesh, material: {"MeshFilter": {"mesh": mesh}, "MeshRenderer": {"materials": [material], "castShadows": "Off"}}
    ring = [[math.cos(i * math.tau / 40), 0.5, math.sin(i * math.tau / 40)] for i in range(41)]
    objects = [
        thing("Camera", Transform={"position": [0, 14, -37], "rotation": [18, 0, 0]},
              Camera={"fieldOfView": 38, "cullingMask": 1, "clear": "Skybox", "postProcessing": True}) | {"tag": "MainCamera"},
        thing("Sun", Transform={"rotation": [42, 48, 0]}, Light={"shadows": "Soft"}, Volume={"profile": "TownDusk.asset", "weight": 0}),
        thing("Ground", Transform={"scale": [GROUND, 1, GROUND]}, **flat("plane.gltf", "ground.mat")),
        thing("Horizon", **flat("horizon.gltf", "painted.mat")),
        thing("Night", children=[FIREFLIES], active=False),
        thing("Chosen", active=False, LineRenderer={"materials": ["chosen.mat"], "positions": ring, "useWorldSpace": False, "textureMode": "Tile",
                                                    "startWidth": 0.16, "endWidth": 0.16, "startColor": "#ffe060", "endColor": "#ffe060"}),
        thing("Guard", "Soldier.prefab", Transform=place(1.05, -13.2, rotation=[0, 180, 0])),
    ]
    for name, x, z, turn, size in town:
        objects.append(thing(template=name + ".prefab", Transform=place(x, z, rotation=[0, round(turn), 0]) | ({"scale": [round(size, 2)] * 3} if size != 1 else {})))
    return objects


def save(models, update):
    for name, model in models.items():
        model.save(f"town/{name.lower()}.gltf", update)
        below, parts = [], shown(name.lower() + ".gltf", "painted.mat")
        if name == "Mill":
            below.append(thing("Sails", Transform={"position": [0, 2.98, -1.4]}, **shown("sails.gltf", "painted.mat")))
        if name in ("House", "Cottage"):
            below.append(thing("Common_effect", children=[SMOKE]))  # by this name it hides with the house on the map
        if name in ("House", "Cottage", "Manor", "Castle", "Mill", "Gate", "Tower", "Wall"):
            parts["MeshCollider"] = {"mesh": name.lower() + ".gltf"}
        if (glass := panes(model)).faces:
            glass.save(f"town/{name.lower()}_panes.gltf", update)
            below.append(thing("Night", active=False, MeshFilter={"mesh": name.lower() + "_panes.gltf"},
                               MeshRenderer={"materials": ["panes.mat"], "castShadows": "Off"}))
            parts["CSTimeOfDayPrefab"] = {"TimeFrames": [{}, {"Objects": ["Night"]}]}
        if name == "Lamp":
            below.append(thing("Light", active=False, Transform={"position": [0, 1.7, 0]},
                               Light={"kind": "Point", "color": "#ffb060", "intensity": 0.85, "range": 6.5}))
        kit.write(f"town/{name}.prefab", thing(children=below or None, **parts), update)


HOME, HOME_RADIUS = 0.14, 29  # map units a metre where the castle opens into the town, and metres of it that show there


def home_parts():
    """Hall, wall and floor are sized by the castle's morph, so they have their scale inside."""
    Model(1).box(0, 0, 0, 0.6, 1, 0.04, GOLD).box(0, 0.3, -0.03, 0.3, 0.4, 0.03, "c03a34").save("town/LordsBanner.gltf")
    banner = thing("LordsBanner", Transform={"position": [0, 1.6, -0.65]}, VkSwitchHomeSetting={"VisableHomeState": "InHome"},
                   **shown("LordsBanner.gltf", "painted.mat"))
    lamp = thing("Lamp", Transform={"position": [0, 3, -3]}, Light={"kind": "Point", "color": "#ff9450", "intensity": 0.55, "range": 5})
    kit.write("town/HomeHall.prefab", thing(BoxCollider={"center": [0, 1.5, 0], "size": [3.4, 3, 3.4]},
                                            children=[thing("Castle", "Castle.prefab", Transform={"scale": [0.55] * 3}), banner, lamp],
                                            CSTimeOfDayPrefab={"TimeFrames": [{}, {"Lights": ["Lamp"]}]}))
    groups = []
    for part in ("Wall", "Tower", "Gate"):
        turned = [(x, z, math.sin(math.radians(turn)), math.cos(math.radians(turn))) for name, x, z, turn, _ in places(False) if name == part]
        groups.append({"SharedMesh": part.lower() + ".gltf", "SharedMaterials": ["painted.mat"], "CastShadows": "On", "ReceiveShadows": True,
                       "Instances": [{"LocalToRoot": [v * HOME for v in (c, 0, -s, 0, 0, 1, 0, 0, s, 0, c, 0, x, 0, z)] + [1]} for x, z, s, c in turned],
                       "Bounds": {"center": [0, 0.3, 0], "extents": [2.2, 0.4, 2.2]}, "MeshBounds": {"center": [0, 2, 0], "extents": [2.5, 2, 1]}})
    kit.write("town/HomeWall.prefab", thing(ScenePrefabInfo={"enabled": False, "TotalBatch": 3, "BatchGroups": groups,
                                                             "TotalInstance": sum(len(group["Instances"]) for group in groups)}))
    floor, circle = Model(1), lambda r: [(r * math.cos(i * math.tau / 48), 0, r * math.sin(i * math.tau / 48)) for i in range(49)]
    inner, rim = circle(HOME_RADIUS * 0.85), circle(HOME_RADIUS)
    for i in range(48):  # it fades into the meadow around
        floor.faces += [([(0, 0, 0), inner[i], inner[i + 1]], [0, 1, 0], [[255] * 3] * 3),
                        ([inner[i], rim[i], rim[i + 1], inner[i + 1]], [0, 1, 0], [[255] * 4, [255] * 3 + [0], [255] * 3 + [0], [255] * 4])]
    floor.save("town/HomeFloor.gltf", uvs=lambda p: (p[0] / GROUND + 0.5, 0.5 - p[2] / GROUND))
    kit.write("town/HomeFloor.prefab", thing(MeshFilter={"mesh": "HomeFloor.gltf"}, MeshRenderer={"materials": ["HomeFloor.mat"], "castShadows": "Off"}))
    kit.write("town/HomeFloor.mat", {"shader": "lit", "queue": 2955, "values": {"_MainTex": "ground.png", "_SrcBlend": 5, "_DstBlend": 10, "_ZWrite": 0}})  # above the roads

    storey = Model()
    for side in (-1, 1):
        storey.box(side * 1.6, 1.1, 0, 0.45, 0.09, 3.4, "d8b070").box(0, 1.1, side * 1.5, 3.4, 0.09, 0.45, "d8b070")
        for x, z in ((side * 1.7, -1.6), (side * 1.7, 1.6), (0, side * 1.6)):
            storey.box(x, 0, z, 0.13, 1.3, 0.13, WOOD)
    storey.save("town/Scaffold.gltf")
    for i in range(3):
        keys = [{"time": 0, "value": [0, max(i - 1, -1) * 1.2, 0]}, {"time": 0.6, "value": [0, i * 1.2, 0]}]
        kit.write(f"town/Scaffold{i}.asset", {"AnimationClip": {"tracks": [{"path": f"Storey{i}", "keys": keys}]}})
    kit.write("town/Scaffold.prefab", thing(
        Animation={"clips": [{"name": f"stage{i}", "clip": f"Scaffold{i}.asset"} for i in range(3)]},
        children=[thing(f"Storey{i}", Transform={"position": [0, -2, 0]}, **shown("Scaffold.gltf", "painted.mat")) for i in range(3)]))


def home_plan(town):
    """A line for each model: the tag of its node, template, x, z, turn, scale."""
    parts = [(2, "HomeHall", 0, 5.2, 0, 1 / 0.55), (3, "HomeWall", 0, 0, 0, 1 / HOME), (4, "HomeFloor", 0, 0, 0, 1)]
    parts += [(6, *part) for part in town if part[0] not in ("Castle", "Wall", "Tower", "Gate") and math.hypot(*part[1:3]) < HOME_RADIUS - 2]
    return "".join(f"{tag} {name}.prefab {x * HOME:.3f} {z * HOME:.3f} {turn:.0f} {size * HOME:.4f}\n" for tag, name, x, z, turn, size in parts)


summer = {"Manor": spire(house(BLUE, CREAM, 2.6), -1.1, -1, 0.6, 3, BLUE),
          "Castle": castle(), "House": house("c0543a", CREAM), "Cottage": house("cf9a4c", "e2cfa6", 2.3), "Wall": wall(), "Gate": gate(),
          "Tower": spire(Model(), 0, 0, 0.85, 2.7, "b8503a", BLUE), "Tree": tree("5f9c3c", "7db848"), "Pine": pine("3f7d4c"), "Mill": mill(),
          "Well": well(), "Lamp": lamp()}
feast = {"Tree": tree("d0692a", "eb9a34"), "Tent": tent(), "Table": table()}
save(summer, False)
save(feast, True)
sails().save("town/sails.gltf")
plane = Model(1)
plane.faces = [([(-0.5, 0, -0.5), (0.5, 0, -0.5), (0.5, 0, 0.5), (-0.5, 0, 0.5)], [0, 1, 0], [[255] * 3] * 4)]
plane.save("town/plane.gltf", uvs=lambda p: (p[0] + 0.5, 0.5 - p[2]))
effects()
soldiers()
home_parts()
for harvest, grass, hills, crops in ((False, "86b256", ("78a562", "86a98c", "98b4b4"), ("9cc25a", "7a5c3e", "b8c860", "6f9c48")),
                                     (True, "b3ad55", ("b3954c", "b79a70", "bca897"), ("e8c050", "dcae44"))):
    horizon(rgb(grass), hills).save("town/horizon.gltf", harvest)
    town = places(harvest)
    kit.write("town/Town.scene", scene(town), harvest)
    kit.write("town/HomePlan.txt", home_plan(town), harvest)
    pictures.save("town/ground.png", ground(rgb(grass), [rgb(color) for color in crops]), harvest)
