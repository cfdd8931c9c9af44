"""What the land of tools/land is dressed in: grain, water, plants and rocks; and the profiles of light and camera."""
import math
import random

import numpy

import kit
from kit import pictures
from kit.buildings import DARK, STONE, WOOD
from kit.models import Model
from kit.templates import shown, thing


def grain(seed, *octaves):
    """Grey around the middle, of (bumps across, strength) pairs."""
    return 128 + sum(pictures.noise(seed + i, cells, 512) * strength for i, (cells, strength) in enumerate(octaves))


cracks = sum((0.25 - abs(pictures.noise(40 + cells, cells, 512))).clip(0) * depth for cells, depth in ((9, 130), (22, 90)))
detail = [grain(1, (9, 7), (24, 15), (90, 13), (220, 17)), grain(11, (7, 14), (20, 20), (70, 12), (200, 14)),
          grain(21, (7, 12), (40, 7), (256, 12)), grain(31, (7, 8), (18, 20), (60, 20), (170, 12)) + 14 - cracks]
pictures.save("map/grain.png", numpy.dstack(detail), mips=True, wrap="repeat")
ripples = [grain(51, (10, 44), (26, 34), (60, 16)), grain(61, (7, 50), (30, 44), (90, 26))]
pictures.save("map/ripples.png", numpy.dstack(ripples + ripples[:1]), mips=True, wrap="repeat")

kit.write("land/Ground.mat", {"shader": "Ground", "values": {"_Land": "land.png", "_Detail": "grain.png"}})
kit.write("land/Water.mat", {"shader": "Water", "values": {"_Land": "land.png", "_Ripples": "ripples.png"}})
kit.write("map/Road.mat", {"shader": "Road", "values": {"_Detail": "grain.png"}})
kit.write("map/Plant.mat", {"shader": "Plant"})
kit.write("map/Stone.mat", {"shader": "Lit"})
kit.write("profiles/Sky.mat", {"shader": "skybox", "values": {"_GroundColor": "#a9c8e0"}})


def sheets(*rectangles):
    model = Model(1)
    model.faces = [([(x0, 0, z0), (x1, 0, z0), (x1, 0, z1), (x0, 0, z1)], [0, 1, 0], [[255] * 3] * 4) for x0, z0, x1, z1 in rectangles]
    return model


def water(name, model, height):
    model.save(f"land/{name}.gltf")
    parts = shown(name + ".gltf", "Water.mat")
    parts["MeshRenderer"]["castShadows"] = "Off"
    kit.write(f"land/{name}.prefab", thing(children=[thing("Water", Transform={"position": [0, height, 0]}, **parts)]))


water("Water", sheets((0, 0, 100, 100)), 0)
water("OceanEdge", sheets((-900, -900, 2300, 0), (-900, 1400, 2300, 2300), (-900, 0, 0, 1400), (1400, 0, 2300, 1400)), 104.75)


def lathe(model, sides, rings, colors, turn=0.0, x=0.0, z=0.0):
    """Faces between rings of (height, radius), and nothing that isn't seen from above."""
    for ((y0, r0), (y1, r1)), color in zip(zip(rings, rings[1:]), colors):
        ring = lambda y, r: [(x + r * math.cos(turn + i * math.tau / sides), y, z + r * math.sin(turn + i * math.tau / sides)) for i in range(sides)]
        low, high = ring(y0, r0), ring(y1, r1)
        model.piece([[low[i - 1], low[i], high[i]] + ([high[i - 1]] if r1 else []) for i in range(sides)], color)
    return model


def trunk():
    return lathe(Model(0.7), 3, [(-0.1, 0.09), (0.55, 0)], [WOOD])


def pine(tiers, sides):
    model = trunk() if tiers > 1 else Model(0.7)
    for i in range(tiers):
        lathe(model, sides, [(0.22 + i * 0.38, 0.54 - i * 0.12), (1.6 - (tiers - 1 - i) * 0.3, 0)], [("35704a", "3d7e50", "4a8d58")[i + (tiers == 1)]], i * 0.5)
    return model


def leafy(colors, near):
    if near:
        return lathe(trunk(), 6, [(0.36, 0.26), (0.62, 0.56), (0.96, 0.58), (1.26, 0.36), (1.42, 0)], colors[:1] + colors)
    return lathe(Model(0.7), 4, [(0.3, 0.5), (0.95, 0.66), (1.42, 0)], colors[1:])


def tuft(blades, petals=()):
    model, chance = Model(1), random.Random(3)
    for i in range(blades):
        x, z, high = chance.uniform(-0.16, 0.16), chance.uniform(-0.14, 0.14), chance.uniform(0.13, 0.26)
        lathe(model, 3, [(0, 0.05), (high, 0)], [("86bd4c", "a3cf5c", "78b048")[i % 3]], i, x, z)
        if petals:
            lathe(model, 4, [(high * 0.75, 0.05), (high * 0.9, 0)], [petals[i % len(petals)]], i, x, z)
    return model


def plant(name, levels, distances, casts):
    for i, model in enumerate(levels):
        model.save(f"map/{name}{i}.gltf")
    half = [0.65, 0.8, 0.65] if casts else [0.35, 0.12, 0.35]
    kit.write(f"map/{name}.asset", {"BatchingAsset": {
        # The camera's narrow view scales distances by 0.35.
        "LodMeshIndexOffset": [1, 2], "LodDistanceSqr": [(far * 0.35) ** 2 for far in distances],
        "LocalBounds": {"center": [0, half[1], 0], "extents": half},
        "Meshes": [{"mesh": f"{name}{i}.gltf", "material": "Plant.mat", "shadowCasting": "On" if casts else "Off", "receiveShadows": True}
                   for i in range(2)]}})


plant("MapPine", [pine(3, 6), pine(1, 5)], (125, 1100), True)
for name, colors in (("MapOak", ("3d7530", "4a8838", "5a9a42")), ("MapMaple", ("b8762c", "d6952f", "e8b944"))):
    plant(name, [leafy(colors, True), leafy(colors, False)], (125, 1100), True)
plant("MapGrass", [tuft(6), tuft(3)], (40, 100), False)
plant("MapFlowers", [tuft(4, ("fff6e0", "ffd84a", "f08aa8")), tuft(2, ("fff6e0", "ffd84a"))], (40, 100), False)


def rocks(*stones):
    model = Model(0.85)
    for x, z, size in stones:
        model.tower(5, x, z, -0.2, 0.2 + size * 0.55, size, size * 0.8, "9a968c", turn=x * 7, tilt=(0.1 * size, 0))
        model.tower(5, x + 0.1 * size, z, size * 0.55, size * 0.4, size * 0.8, size * 0.35, "aaa69c", turn=x * 7, tilt=(-0.15 * size, 0.1 * size))
    return model


def ruin():
    model = Model(0.85).box(0, 0, 0, 2.6, 0.1, 2, DARK).box(-0.3, 0, 0.85, 1.9, 0.7, 0.22, STONE).box(-0.85, 0, 0.85, 0.8, 1.15, 0.24, STONE)
    for x, z, high in ((-1.05, -0.75, 1.2), (-0.1, -0.75, 1.2), (1.05, -0.75, 0.5), (1.05, 0.3, 0.8)):
        model.tower(6, x, z, 0.1, high, 0.15, 0.13, STONE)
    return model.box(-0.57, 1.3, -0.75, 1.35, 0.16, 0.34, DARK).box(0.3, 0.1, 0.05, 0.5, 0.2, 0.3, STONE)


for name, model in (("Rocks", rocks((0, 0, 0.42), (0.6, 0.2, 0.25), (-0.3, -0.55, 0.18))), ("Boulder", rocks((0, 0, 0.8), (0.9, -0.4, 0.3))), ("Ruin", ruin())):
    model.save(f"map/{name}.gltf")
    kit.write(f"map/{name}.prefab", thing(**shown(name + ".gltf", "Stone.mat")))


def line(*points):
    """A curve that runs straight from point to point."""
    slopes = [(b[1] - a[1]) / (b[0] - a[0]) for a, b in zip(points, points[1:])]
    return [[x, y, before, after] for (x, y), before, after in zip(points, slopes[:1] + slopes, slopes + slopes[-1:])]


kit.write("profiles/MapLodProfiles.asset", {"MapLodProfiles": {
    "Lod2_RelativeDist": 100, "Lod3_RelativeDist": 420, "Lod4_RelativeDist": 520, "InitViewDistance": 45, "Lod2SplitRatio": 0.85,
    "TreeReduceStartDistance": 220, "TreeReduceEndDistance": 900, "GrassReduceStartDistance": 45, "GrassReduceEndDistance": 110,
    "ZoomingSpeedCurve": line((8, 2), (520, 130)), "CameraFOVCurve": line((8, 20), (520, 20)),
    "LinearFogStartCurve": line((8, 30), (520, 480)), "LinearFogEndCurve": line((8, 220), (520, 1500)),
    "CameraNearClipMultiplierParam": 0.3,
    "CameraNearClipClampValuePerLod": [[0.2, 1], [1, 30], [20, 130], [100, 200]],
    "CameraFarClipClampValuePerLod": [[60, 200], [80, 300], [200, 900], [700, 1200]]}})

NEAREST_FIRST, AFTER_DELAY, WHEN_FAR, AT_ONCE = 2, 0, 1, 2
kit.write("profiles/LayerProfiles.asset", {"LayerProfiles": {"ConfigList": [
    {"name": name, "needCreateContentQueue": True, "loadPriority": priority, "sortType": NEAREST_FIRST, "releaseMode": mode, "delayReleaseTime": delay}
    for name, priority, mode, delay in (
        ("LayerTile", 20, WHEN_FAR, 30), ("LayerTerrain", 20, WHEN_FAR, 30), ("LayerLowTerrain", 15, WHEN_FAR, 30),
        ("LayerDecorations", 0, WHEN_FAR, 10), ("LayerDecorations_road", 10, WHEN_FAR, 10), ("LayerBloodDecorations", 0, AT_ONCE, 0),
        ("LayerLeagueDuelDecorations", 0, AT_ONCE, 0), ("LayerDynamic", 10, AFTER_DELAY, 5), ("LayerMapObject", 10, AFTER_DELAY, 5),
        ("LayerClientObject", 10, AFTER_DELAY, 5))]}})

for tier, trees, grass in (("Low", 50, 0), ("Medium", 75, 50), ("High", 100, 100), ("VeryHigh", 100, 100)):
    kit.write(f"profiles/BigSceneQualityProfiles_{tier}.asset", {"BigSceneQualityProfiles": {
        "TreeDensity": trees, "GrassDensity": grass, "Lod3Distance": 150 if trees == 100 else 60, "Lod4Distance": 100,
        "DisableTerrainLOD0": tier == "Low"}})


def ambient(name, sun, strength, angles, sky, equator, ground, fog, post):
    kit.write(f"profiles/{name}Post.asset", {"VolumeProfile": post})
    kit.write(f"profiles/{name}.asset", {"AmbientProfiles": {
        "DirLightColor": sun, "DirLightIntensity": strength, "DirLightRotation": angles, "DirLightShadowStrength": 0.85,
        "SetShadow": True, "DirLightShadowBias": 1, "AmbientMode": "Trilight", "AmbientSkyColor": sky, "AmbientEquatorColor": equator,
        "AmbientGroundColor": ground, "RoleAmbientColor": sky, "SkyBoxMaterial": "Sky.mat", "SetFog": True, "FogColor": fog,
        "FogStartDistance": 60, "FogEndDistance": 400, "postFile": f"{name}Post.asset"}})


ambient("AmbientProfiles_Grass", "#fff0d2", 0.78, [43, 52, 0], "#7d8aa3", "#80858f", "#57524a", "#bcd6e8", {})
ambient("AmbientProfiles_Night", "#93b2ff", 0.5, [52, 20, 0], "#424e96", "#40487e", "#20222e", "#16203c", {})
ambient("AmbientProfiles_Home", "#ffdfae", 0.86, [36, 40, 0], "#8a8ca0", "#8c8584", "#5c5044", "#d8dcd8", {})
kit.write("profiles/TimeOfDayProfile.asset", {"TimeOfDayProfile": {"Days": [
    {"Name": "Home", "TimeScale": 1 / 240, "TimeFrames": [{"Hours": 16, "TransitionTime": 12, "Profile": "AmbientProfiles_Home.asset"},
                                                         {"Hours": 8, "TransitionTime": 12, "Profile": "AmbientProfiles_Night.asset"}]},
    {"Name": "Summer", "TimeFrames": [{"Hours": 24, "Profile": "AmbientProfiles_Grass.asset"}]},
    # Four minutes of day and two of night.
    {"Name": "World", "TimeScale": 1 / 240, "TimeFrames": [{"Hours": 16, "TransitionTime": 12, "Profile": "AmbientProfiles_Grass.asset"},
                                                          {"Hours": 8, "TransitionTime": 12, "Profile": "AmbientProfiles_Night.asset"}]}]}})
kit.write("profiles/GlobalAmbientProfiles.asset", {"GlobalAmbientProfiles": {"OceanWave_Height": 104.85, "OceanWave_StartHeight": 175, "OceanWave_EndHeight": 145}})
kit.write("builtin/PostProcessing/MainPost.asset", {"VolumeProfile": {}})
