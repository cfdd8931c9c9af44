"""A hall by a pond, for the show-cases of quality and effects; the effects themselves, and what rides on the map's camera."""
import json
import math

import numpy

import kit
from kit import pictures, rgb
from kit.buildings import *
from kit.figures import footman
from kit.models import Model
from kit.screens import *
from kit.templates import thing

LAND, POND = 0.15, (0, -4.5)  # the water stands at 0
OUTLINED, MAP_EFFECT, BRIGHT, WATER = 18, 23, 17, 4


def material(name, shader, *keywords, queue=None, **values):
    kit.write(f"looks/{name}.mat", {"shader": shader, "keywords": keywords, "values": values} | ({"queue": queue} if queue else {}))
    return name + ".mat"


def mesh(name, model, **more):
    model.save(f"looks/looks_{name}.gltf", **more)
    return f"looks_{name}.gltf"


def sheet(corners, normal=(0, 1, 0)):
    m = Model(1)
    m.faces = [(corners, normal, [[255] * 3] * len(corners))]
    return m


def stands(name, model, x, z, mat="Plaster.mat", y=LAND, turn=0, size=1, shadows="On", **more):
    place = {"position": [x, y, z], "rotation": [0, turn, 0], "scale": size if isinstance(size, list) else [size] * 3}
    return thing(name, Transform=place, MeshFilter={"mesh": model}, MeshRenderer={"materials": [mat], "castShadows": shadows}, **more)


def around(radius, count, y=0):
    return [(radius * math.cos(i * math.tau / count), y, radius * math.sin(i * math.tau / count)) for i in range(count)]


def ground():
    m = Model(1)
    rings = [(0.01, -0.9, "8c8468"), (3.6, -0.8, "a89c78"), (5.2, LAND, "d8c898"), (6.1, LAND, "d0bc90"), (6.7, LAND, "8cb85a"),
             (30, LAND, "80ac54"), (300, LAND, "90b078")]
    points = [[(x * 1.25 + POND[0], y, z * 0.85 + POND[1]) for x, y, z in around(radius, 36, y)] for radius, y, _ in rings]
    for k in range(len(rings) - 1):
        for i in range(36):
            j = (i + 1) % 36
            m.faces.append(([points[k][i], points[k + 1][i], points[k + 1][j], points[k][j]], [0, 1, 0],
                            [rgb(rings[r][2]) for r in (k, k + 1, k + 1, k)]))
    return m


grey = lambda values: numpy.dstack([values] * 3)
white = lambda alpha: numpy.dstack([numpy.full(alpha.shape + (3,), 255), alpha.clip(0, 1) * 255])
x, y = numpy.meshgrid(*[numpy.linspace(-1, 1, 64)] * 2)
far = numpy.hypot(x, y)
pictures.save("looks/looks_turf.png", grey(228 + 14 * pictures.noise(1, 6, 256) + 22 * pictures.noise(2, 64, 256)), mips=True, wrap="repeat", anisotropy=4)
pictures.save("looks/looks_noise.png", grey(128 + 85 * pictures.noise(3, 6, 128) + 42 * pictures.noise(4, 16, 128)), mips=True, wrap="repeat")
pictures.save("looks/looks_glow.png", white((1 - far).clip(0) ** 2 * 1.8), mips=True)
pictures.save("looks/looks_puff.png", white((1 - far).clip(0) * (1.5 + 0.5 * pictures.noise(5, 5, 64))), mips=True)
pictures.save("looks/looks_rim.png", grey(((far - 0.65) * 1.8).clip(0, 1) * 255))
pictures.save("looks/looks_dash.png", white((0.7 - abs(x) - abs(y) * 0.3) * 12), wrap="repeat")
pictures.save("looks/looks_coin.png", numpy.dstack([pictures.mix(rgb("ffd84a"), rgb("d8921c"), (abs(far - 0.75) < 0.12) * 1.0), ((0.95 - far) * 20).clip(0, 1) * 255]))
sides = [pictures.mix(rgb("ffe8b0"), rgb("a06020"), y * 0.8 + 0.4 + 0.25 * numpy.sin(x * 6))] * 2
pictures.save("looks/looks_cube.png", numpy.vstack(sides + [numpy.full((64, 64, 3), rgb("fff4d0")), numpy.full((64, 64, 3), rgb("603810"))] + sides), cube=True)
cells = numpy.full((80, 80, 4), 255)
cells[..., 3] = 220
pictures.save("looks/looks_border.png", cells)

material("Plaster", "Lit")
material("Figure", "Lit", "_ROLE")
material("Spark", "effect", _BaseMap="looks_glow.png", _DstBlend=1)
material("Dust", "effect", _BaseMap="looks_puff.png")
material("Border", "unlit", _MainTex="looks_border.png", _Cull=0)
PLANE = mesh("plane", sheet([(-0.5, 0, -0.5), (0.5, 0, -0.5), (0.5, 0, 0.5), (-0.5, 0, 0.5)]), uvs=lambda p: (p[0] + 0.5, 0.5 - p[2]))
DISC = mesh("disc", sheet([(x * 6.4, 0, z * 4.4) for x, _, z in around(1, 36)]))
BRUSH = mesh("brush", sheet([(-0.5, -0.5, 0), (0.5, -0.5, 0), (0.5, 0.5, 0), (-0.5, 0.5, 0)], (0, 0, -1)))
HALL, TREE, PINE, TENT = mesh("hall", castle()), mesh("tree", tree("5f9c3c", "7db848")), mesh("pine", pine("3f7d4c")), mesh("tent", tent())
footman("c03a34", "e8c050", banner=True).save("looks/looks_hero.gltf")


def figure(name, mat, order=0, **more):
    return thing(name, "looks_hero.gltf", SkinnedMeshRenderer={"materials": [mat], "sortingOrder": order}, **more)


# Its lightmap is a view from the front: light falls from one side, and fades towards the ground.
HOUSE = mesh("house", house("c0543a", CREAM), uvs=lambda p: (p[0] / 4 + 0.5, 1 - p[1] / 3))
model = json.loads(kit.path("looks/" + HOUSE).read_text())
parts = model["meshes"][0]["primitives"][0]["attributes"]
parts["TEXCOORD_1"] = parts["TEXCOORD_0"]
kit.write("looks/" + HOUSE, model)


def baked(name, color, *place, **more):
    pictures.save(f"looks/looks_{name}.png", pictures.mix(rgb(color), rgb("403850"), (x + y) * 0.3 + 0.25))
    kit.write(f"looks/{name}Light.asset", {"CustomLightMapDataMap": {"LightMapDatas": [{"LightmapData": {"LightmapColor": f"looks_{name}.png"}}]}})
    return stands(name, HOUSE, *place, size=1.3, LightMapDataLoader={"asset": f"{name}Light.asset", "renders": [name]}, **more)


def grass():
    m, place = Model(1), numpy.random.RandomState(2)
    for x, z in place.uniform(-1.6, 1.6, (140, 2)):
        m.faces.append(([(x - 0.06, 0, z), (x + 0.06, 0, z), (x + place.uniform(-0.15, 0.15), 0.55, z)], [0, 0, -1], [[170] * 3] * 2 + [[255] * 3]))
    return m


def statue():
    m = Model(1).tower(8, 0, 0, 0, 0.5, 0.9, 0.8, "ffffff").tower(8, 0, 0, 0.5, 1.2, 0.3, 0.55, "ffffff").tower(8, 0, 0, 1.7, 0.35, 0.55, 0.2, "ffffff")
    return m.tower(8, 0, 0, 2.05, 0.25, 0.16, 0.3, "ffffff").tower(8, 0, 0, 2.3, 0.45, 0.3, 0.05, "ffffff")


kit.write("looks/VillagePost.asset", {"VolumeProfile": {
    "Bloom": {"intensity": 1.2, "threshold": 0.9, "scatter": 0.7}, "DepthOfField": {"radius": 1, "start": 38, "end": 70},
    "MaskBlurAndDesaturate": {"Mask": "looks_rim.png", "BlurStrength": 0.6, "DesaturateStrength": 0.5}}})
kit.write("looks/VillageAmbient.asset", {"AmbientProfiles": {
    "AmbientMode": "Trilight", "AmbientSkyColor": "#8898b8", "AmbientEquatorColor": "#787c88", "AmbientGroundColor": "#585448",
    "RoleAmbientColor": "#808088", "SkyBoxMaterial": material("VillageSky", "skybox", _GroundColor="#c0d8f0"),
    "SetFog": True, "FogColor": "#c0d8f0", "FogStartDistance": 40, "FogEndDistance": 170}})

place = numpy.random.RandomState(4)
woods = [stands("Tree", PINE if i % 2 else TREE, math.cos(a) * r * 1.3, math.sin(a) * r + 2, turn=i * 50, size=place.uniform(1.2, 2))
         for i, (a, r) in enumerate(zip(place.uniform(-0.1, math.pi + 0.1, 70), place.uniform(12.5, 34, 70)))]
tier = lambda name, level, children: thing(name, children=children, Transform={}, VkQualitySetting={"ShowInQualityLevel": level})
crystal = mesh("crystal", Model(1).tower(5, 0, 0, 0.01, 0.4, 0.01, 0.28, "ffffff").tower(5, 0, 0, 0.41, 0.6, 0.28, 0, "ffffff"))
post = mesh("post", Model(1).tower(6, 0, 0, 0, 2.1, 0.22, 0.2, "e8dcc0"))
column = mesh("column", Model(1).tower(10, 0, 0, 0, 3.4, 0.9, 0.7, "ffffff"), uvs=lambda p: (p[0] * 0.4, p[1] * 0.15))
rock = Model().tower(7, 0, 0, 0, 1.7, 1.7, 0.7, "8c8478").box(0, 0, -1.25, 0.9, 1, 0.5, "30261c").tower(5, 1.2, -1.5, 0, 0.4, 0.4, 0.1, "ffd84a")
kit.write("looks/Village.prefab", thing(Transform={}, AmbientApplyer={"mDstProfile": "VillageAmbient.asset"}, children=[
    thing("Camera", Transform={"position": [0, 9, -25], "rotation": [18, 0, 0]}, Volume={"profile": "VillagePost.asset", "isGlobal": False},
          Camera={"fieldOfView": 38, "cullingMask": ~32 & 0x7FFFFFFF, "clear": "Skybox", "depthTexture": 1, "farClip": 400}, CameraShake={}),
    thing("Sun", Transform={"rotation": [42, 55, 0]}, Light={"shadows": "Soft", "intensity": 0.68, "color": "#fff0d8"}),
    stands("Ground", mesh("ground", ground(), uvs=lambda p: (p[0] / 7, p[2] / 7)), 0, 0, material("Turf", "Lit", _BaseMap="looks_turf.png"), 0, shadows="Off"),
    stands("Hall", HALL, 0, 4.2),
    stands("Pond", DISC, *POND, material("Pond", "Pond"), 0, shadows="Off", layer=WATER,
           ReflectCamera={"PlaneTrans": "Pond", "ReflectCam": "Mirror", "ReflectCamCullingMask": 1 | 1 << OUTLINED}),
    thing("Mirror", Transform={}, Camera={"enabled": False, "clear": "Skybox", "rendererIndex": 1}),
    thing("Posts", Transform={}, children=[stands("Post", post, x, z, y=-0.9) for x, z in ((-3.2, -5), (-2.2, -6.2), (3, -5.6))]),
    baked("Warm", "ffd890", -8.6, 1.5, turn=20), baked("Cool", "a0c8ff", -11.5, -3, turn=35),
    stands("Statue", mesh("statue", statue()), 9, -4.5, material("Gilt", "Lit", "_REFLECTION", _Reflectivity=0.8), size=1.2, layer=OUTLINED,
           CSVirtualReflectionProbe={"virtualRefectionCube": "looks_cube.png", "virtualProbeIntensity": 1}),
    stands("Mine", mesh("mine", rock), 9.5, 2, material("Rock", "Scenery"), size=1.3, CSMatColorIndensity={}),
    stands("Grass", mesh("grass", grass()), -8.6, -8.6, material("Meadow", "Grass"), shadows="Off",
           CSGrassPropsCtrl={"CastleTerrain": "Ground", "CastleTerrainWidth": 18, "CastleTerrainHeight": 30}),
    stands("Crystal", crystal, -5.4, -0.2, material("Crystal", "Lit", "_EMISSION", _EmissionColor=[0.1, 0.6, 1.4, 1]), 1.2, size=1.3, RotateGameObject={}),
    thing("Guards", layer=BRIGHT, Transform={}, children=[
        figure("Guard", "Figure.mat", layer=BRIGHT, Transform={"position": [x, LAND, -10.4], "rotation": [0, 180, 0], "scale": [1.5] * 3}) for x in (5.2, 6.6)]),
    thing("Woods", Transform={}, children=woods[:25]), tier("MoreWoods", "Medium", woods[25:]),
    tier("Tents", "High", [stands("Tent", TENT, 13.5, -1.5, size=1.3), stands("Tent", TENT, -14.5, 3, size=1.3)]),
    tier("Spires", "VeryHigh", [stands("Spire", mesh("spire", spire(Model(), 0, 0, 0.85, 3.6)), x, 8) for x in (-7.5, 7.5)]),
    thing("RoleLight", active=False, RoleLight={"colorType": "ACTOR_TRIANGLE", "roleAmbientSkyColor": "#ff9040", "roleAmbientEquatorColor": "#ffc080",
                                                "roleAmbientGroundColor": "#ffe0a0"}),
    thing("Dusk", active=False, HeightFogRenderBehaviour={"style": "Huanghun"}),
    thing("FogBrush", InnerCityFogController={"mesh": BRUSH, "mat": material("FogBrush", "FogBrush"), "dissolveSpeed": 5, "fadeRadius": 2}),
    stands("Fog", PLANE, 0, 2, material("CityFog", "CityFog", _Noise="looks_noise.png"), 2.2, size=[64, 1, 64], shadows="Off", active=False, InnerCityFogPlayer={}),
    stands("Heat", column, 5.2, -0.2, material("Heat", "Spell", _MainTex="looks_noise.png", _TintColor="#ff701860"), shadows="Off", layer=MAP_EFFECT,
           active=False, AnimatedUVs={"speedY": 0.4}),
    stands("Ring", PLANE, 9, -4.5, material("Ring", "Decal"), 0.2, size=[5.5, 1, 5.5], shadows="Off", active=False, CSSSDecal={}),
    thing("Regions", active=False, Transform={"position": [-12, 0.3, -11], "scale": [0.25, 1, 0.25]},
          RegionTest={"CellMaterial": "Border.mat", "GenRange": [0, 0, 80, 30], "RegionSize": 16}),
]))


def fades(*colors):
    return [{"time": i / (len(colors) - 1), "color": color} for i, color in enumerate(colors)]


def emitter(name, mat, main, colors, burst=0, rate=0, **more):
    return thing(name, Transform={}, ParticleSystemRenderer={"materials": [mat]},
                 ParticleSystem={"main": {"loop": False, "duration": 1} | main, "colorOverLife": fades(*colors),
                                 "emission": {"rateOverTime": rate, "bursts": [{"time": 0, "count": burst}]}, **more})


FLAMES = ("#ffe080ff", "#ff7020e0", "#80200000")
kit.write("looks/Burst.prefab", thing(Transform={}, EffectShakeCamera={"amplitude": 110, "durationTime": 0.6}, children=[
    emitter("Flash", "Spark.mat", {"startLifetime": [0.5, 0.8], "startSpeed": [0.5, 3], "startSize": [2, 3.5]}, FLAMES, 16, shape={"kind": "Sphere", "radius": 0.5}),
    emitter("Sparks", "Spark.mat", {"startLifetime": [0.8, 1.4], "startSpeed": [5, 11], "startSize": [0.2, 0.45], "force": [0, -9, 0]}, FLAMES, 90,
            shape={"kind": "Hemisphere", "radius": 0.4}),
    thing("Whirl", Transform={}, RotateGameObject={"speed": 420}, children=[thing("Trail", Transform={"position": [3.4, 0, 0]}, TrailRenderer={
        "materials": [material("Streak", "effect", _DstBlend=1)], "time": 0.5, "startWidth": 0.3, "endWidth": 0, "startColor": "#ffd070", "endColor": "#ff401000"})])]))
kit.write("looks/Blast.prefab", thing(Transform={}, BlowEffectController={"smokeParticle": "Smoke"}, children=[
    emitter("Smoke", "Dust.mat", {"duration": 0.7, "startLifetime": [0.6, 1], "startSpeed": 0.5, "startSize": [1, 1.8]}, ("#d8c8a8a0", "#d8c8a800"), rate=160,
            shape={"kind": "Circle", "thickness": 0})]))
kit.write("looks/Burn.prefab", thing(Transform={}, BurnEffectController={"burnedGroundRender": "Mark", "fireParticle": "Fire"}, children=[
    stands("Mark", PLANE, 0, 0, material("Scorch", "Scorch", _Noise="looks_noise.png"), 0.03, size=[9, 1, 9], shadows="Off"),
    emitter("Fire", "Spark.mat", {"duration": 4, "startLifetime": [0.5, 1], "startSpeed": 0.1, "startSize": [0.7, 1.5], "force": [0, 4, 0]}, FLAMES, rate=70,
            shape={"kind": "Circle", "radius": 3}),
    emitter("Embers", "Spark.mat", {"duration": 13, "startLifetime": 1, "startSpeed": 0.1, "startSize": 0.2, "force": [0, 3, 0]}, FLAMES, rate=8,
            shape={"kind": "Circle", "radius": 2.5})]))

coins = emitter("Coins", material("Coin", "effect", _BaseMap="looks_coin.png", _ZTest=8), {"playOnAwake": False, "startLifetime": 12, "startSpeed": [5, 20], "startSize": 64},
                ("#ffffff", "#ffffff"), shape={"kind": "Sphere", "radius": 90})["components"]
kit.write("looks/LooksScreen.prefab", screen(
    panel("Counter", at((0, 1), 24, -110, 260, 72), image("Icon", at((0, 0.5), 12, 0, 52, 52), "looks_coin.png"), label("Gold", fill(80, 0, 12, 0), "0", 40, GOLD)),
    node("Coins", at((0.5, 0.5), 0, 0, 0, 0), ParticleSystem=coins["ParticleSystem"], CSPlayResourceCollect={},
         ParticleSystemRenderer=coins["ParticleSystemRenderer"] | {"sortingOrder": 31}),
    node("Glass", at((0.5, 0.5), 0, 40, 760, 420), label("Text", fill(), "The scene goes on behind this glass", 40, align=CENTRE),
         RawImage={"material": material("Glass", "Frosted", "_LIVE", _TintColor="#a8b4d0")}) | {"active": False},
    node("Window", fill(),
         node("Backdrop", fill(), RawImage={"material": material("Backdrop", "Frosted", _TintColor="#8088a0")}) | {"active": False},
         label("Title", at((0.5, 1), 0, -110, 900, 80), "The standard-bearer", 56, GOLD, CENTRE) | {"active": False}, BlendToRTAndBlur={}),
    order=30))
# It stands before the screens' camera.
kit.write("looks/Hero.prefab", thing(
    layer=5, Transform={"position": [0, -3.2, -95]}, CameraGyroRotation={"RotateTransform": ""},
    RoleLight={"colorType": "UI_TRIANGLE", "roleAmbientSkyColor": "#808090", "roleAmbientEquatorColor": "#b0a8a0", "roleAmbientGroundColor": "#d0c8c0"},
    children=[figure("Figure", material("HeroFigure", "Lit", "_ROLE_IN_UI", queue=3000), 32, layer=5, Transform={"rotation": [0, 180, 0], "scale": [2.8] * 3},
                     GameObjectRotator={"IsCanRotate": True, "CanRotateRight": 10000, "IsRevUIEvent": True})]))

kit.write("looks/WarmUpScreen.prefab", screen(
    node("Shade", fill(), Image={"color": "#0e1728"}), label("Text", at((0.5, 0.5), 0, 60, 1000, 60), size=36, align=CENTRE),
    panel("Bar", at((0.5, 0.5), 0, 0, 1000, 28), panel("Done", fill(), color=GOLD), color=BUTTON), order=30))

place = numpy.random.RandomState(8)
cloud = material("Cloud", "effect", _BaseMap="looks_puff.png", _BaseColor="#ffffff90")
kit.write("looks/MapLooks.prefab", thing(Transform={}, children=[
    stands("Waves", PLANE, 0, 0, material("Waves", "Waves", _Noise="looks_noise.png"), size=[200, 1, 200], shadows="Off", CSOceanTraceCamera={"oceanMeshSize": 1}),
    thing("Clouds", Transform={}, CSBigMapCloud={"Height": 135}, children=[
        stands("Cloud", PLANE, x, z, cloud, 0, x * 9, [size * 1.6, 1, size], "Off") for x, z, size in zip(*place.uniform(-130, 130, (2, 26)), place.uniform(14, 32, 26))]),
    thing("Camp", Transform={}, CSViewLodSimple={"Near": ["Camp/Near"], "Far": ["Camp/Far"], "SwitchViewDist": 100}, children=[
        stands("Near", HALL, 0, 0, y=0, size=0.5),
        stands("Far", crystal, 0, 0, material("Marker", "unlit", _Color="#ffd040"), 0, CSMapObjectScale={"startLocalScale": [4] * 3, "endLocalScale": [16] * 3}),
        thing("March", Transform={}, CSMarchlineScale={"LineWidthRange": [0.35, 2.2]}, LineRenderer={
            "materials": [material("March", "effect", _BaseMap="looks_dash.png", _USpeed=-1, _BaseColor="#70e0ff", _ZTest=8)], "useWorldSpace": False,
            "textureMode": "Tile", "positions": [[2.5, 0.3, 0], [60, 0.3, 25]]})])]))
