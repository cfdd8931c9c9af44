"""What happens around buildings and monsters: rings, fire, shields, blasts and births."""
import math

import numpy

import kit
from kit import pictures
from kit.models import Model
from kit.templates import fades, shown, thing

x, y = numpy.meshgrid(*[numpy.linspace(-1, 1, 128)] * 2)
r, edge = numpy.hypot(x, y), numpy.maximum(abs(x), abs(y))
band = lambda values, at, width: ((width - abs(values - at)) * 64 + 0.5).clip(0, 1)
ADDED = {"_DstBlend": 1}


def material(name, alpha=None, picture=None, **values):
    if alpha is not None:
        pictures.save(f"map/{name}.png", numpy.dstack([x * 0 + 255] * 3 + [alpha.clip(0, 1) * 255]), mips=True)
    kit.write(f"map/{name}.mat", {"shader": "effect", "values": {"_BaseMap": (picture or name) + ".png", **values}})


corners = (numpy.minimum(abs(x), abs(y)) > 0.5) * band(edge, 0.93, 0.06)
material("collider_moveCity", numpy.maximum(corners, band(edge, 0.95, 0.02) * 0.7) + (edge < 0.95) * 0.2)
material("collider_rect", band(edge, 0.985, 0.006) * 0.9 + (edge < 0.985) * (0.06 + 0.2 * edge ** 8))
material("collider_city", picture="collider_rect", _Color=[1, 1, 1, 0.6])
material("ObjectPuff", (1 - r).clip(0) * 1.5)
material("ObjectGlow", (1 - r).clip(0) ** 1.5 * 1.3, **ADDED)
material("ObjectSpark", (1 - abs(x) ** 0.6 - abs(y) ** 0.6).clip(0) * 3, **ADDED)
material("ObjectRing", band(r, 0.9, 0.035) + (r < 0.9) * r ** 6 * 0.6)
material("ObjectTarget", band(r, 0.86, 0.03) * (abs(numpy.sin(numpy.arctan2(x, y) * 2)) > 0.25) +
         (numpy.minimum(abs(x), abs(y)) < (r - 0.7) * 0.35) * (r < 0.99))


def emitter(mat, life, size, color="#ffffff", speed=0, at=(0, 0, 0), rate=0, burst=0, shape=None, grow=(1, 1), flat=False, colors=None,
            lift=0, drift=0, trail=False):
    """With a rate it goes on; a burst comes once. A trail lasts a second: nobody holds its handle, so a loop would end at once."""
    main = {"loop": rate > 0 and not trail, "duration": 1 if rate else 0.1, "startLifetime": life, "startSize": size, "startSpeed": speed,
            "startColor": color, "force": [drift, lift, 0], "worldSpace": trail}
    return thing(mat, Transform={"position": list(at)}, ParticleSystem={
        "main": main, "emission": {"rateOverTime": rate, "bursts": [{"time": 0, "count": burst}] if burst else []},
        "shape": shape or {"kind": "Point"}, "sizeOverLife": [[0, grow[0]], [1, grow[1]]],
        "colorOverLife": colors or fades((0, 0), (0.12, 1), (0.6, 0.8), (1, 0))},
        ParticleSystemRenderer={"materials": [f"Object{mat}.mat"], "mode": "Horizontal" if flat else "Billboard"})


def effect(name, *parts):
    kit.write(f"map/{name}.prefab", thing(Transform={}, children=list(parts)))


def in_two_qualities(name, make):
    effect(name, *make(1))
    effect(name + "_low", *make(0.4))


cone = lambda radius, angle=8: {"kind": "Cone", "radius": radius, "angle": angle}
dome = lambda radius: {"kind": "Hemisphere", "radius": radius}
wave = lambda size, color, life=0.7: emitter("Ring", life, size, color, at=(0, 0.12, 0), burst=1, grow=(0.2, 1), flat=True)
# Above the ground, which would cut off what is below it.
dust = lambda radius, count, color="#d8c8a8": emitter("Puff", [0.9, 1.5], [radius * 0.7, radius * 1.1], color, [0.5, 1.4], (0, radius * 0.6, 0),
                                                     burst=count, shape=dome(radius), grow=(0.6, 1.5))
sparks = lambda radius, count, color: emitter("Spark", [0.8, 1.4], [0.4, 0.8], color, [2, 5], burst=count, shape=cone(radius, 14), grow=(1, 0.3))
FLAME = [{"time": time, "color": color} for time, color in ((0, "#fff0a000"), (0.12, "#ffd040ff"), (0.5, "#ff6a10e8"), (1, "#a0200000"))]


def smoke(share, place, color):
    return emitter("Puff", [2, 3], [0.8, 1.2], color, [0.8, 1.2], place, 7 * share, shape=cone(0.25), grow=(0.6, 2.2), drift=0.25)


def fire(share):
    hearths = ((-1.1, 0.9, -1.0), (1.1, 1.0, -0.6), (0, 1.9, -0.2))
    return [smoke(share, (0, 2.6, 0.3), "#302824c0"),
            *[emitter("Puff", [0.6, 1.0], [0.8, 1.2], speed=[1.1, 1.9], at=at, rate=22 * share, shape=cone(0.3), grow=(1, 0.3), colors=FLAME)
              for at in hearths],
            emitter("Spark", [1, 1.8], [0.15, 0.3], "#ffb040", [1.5, 2.5], (0, 1.2, 0), 10 * share, shape=cone(1.2, 20))]


in_two_qualities("Eff_burn", fire)
in_two_qualities("Eff_smoke", lambda share: [smoke(share, (-0.8, 1.2, -0.6), "#4a4644d0"), smoke(share, (0.7, 1.8, 0.2), "#5c5854c0")])
in_two_qualities("Eff_hit", lambda share: [
    wave(8, "#ffd080"), dust(1.6, int(14 * share), "#6a5a4a"), sparks(1, int(24 * share), "#ffb040"),
    emitter("Puff", [0.4, 0.8], [0.7, 1.4], speed=[1.5, 4], at=(0, 0.8, 0), burst=int(26 * share), shape=dome(1.3), grow=(1, 0.4), colors=FLAME)])
effect("Eff_fog", emitter("Puff", [2.5, 3.5], [1.8, 2.6], "#dce4f0a0", 0.15, (0, 0.4, 0), 9, shape=dome(1.9)))

# Its picture runs from the ground to the top, and is densest at the ground.
bubble, RADIUS, HEIGHT = Model(1), 2.9, 4.1
point = lambda i, k: (RADIUS * math.cos(k * math.pi / 16) * math.cos(i * math.tau / 24), HEIGHT * math.sin(k * math.pi / 16),
                      RADIUS * math.cos(k * math.pi / 16) * math.sin(i * math.tau / 24))
for i in range(24):
    for k in range(8):
        face = [point(i, k), point(i + 1, k), point(i + 1, k + 1), point(i, k + 1)]
        bubble.faces.append((face, list(face[0] / numpy.linalg.norm(face[0])), [[255] * 3] * 4))
bubble.save("map/ObjectShield.gltf", uvs=lambda p: (0.5, 0.01 + 0.98 * p[1] / HEIGHT))
material("ObjectShield", 0.13 + 0.5 * ((1 - y) / 2) ** 7 + 0.08 * (numpy.sin(y * 14) > 0.8))


def shield(name, color):
    material(name, picture="ObjectShield", _Color=color)
    return lambda share: [
        thing("Dome", MeshFilter={"mesh": "ObjectShield.gltf"}, MeshRenderer={"materials": [name + ".mat"], "castShadows": "Off"}),
        emitter("Ring", 2, 6.5, color, at=(0, 0.12, 0), rate=1, flat=True),
        emitter("Spark", [1, 2], [0.25, 0.5], color, 0.3, rate=10 * share, shape=dome(2.8))]


in_two_qualities("Eff_shield", shield("ShieldBlue", "#58c8ff"))
in_two_qualities("Eff_shield_gold", shield("ShieldGold", "#ffd050"))
effect("ecs_eff_guaiwuchaoxue_baohuzhao", *shield("ShieldRed", "#ff5a78")(1))


def pillar(color):
    return [wave(8, color, 1), sparks(1.8, 40, color),
            emitter("Glow", [0.7, 1.1], [1.6, 2.4], color, [1, 7], burst=26, shape=cone(1.2, 0), grow=(1, 0.4))]


effect("Eff_move_out", dust(1.8, 14), *pillar("#70c8ff"))
effect("Eff_move_in", dust(2.0, 18), *pillar("#70c8ff"))
for name, color in (("Eff_dig_1", "#70e070"), ("Eff_dig_2", "#60a8ff"), ("Eff_dig_3", "#d080ff"), ("eff_mc_bossbirth", "#ff5030"),
                    ("eff_scene_gn_guaiwuchuxian_01", "#b070ff")):
    effect(name, dust(1.2, 10), *pillar(color))
for name in ("Eff_birth", "Eff_sence_birthsmoke_03"):
    effect(name, wave(6, "#c0a0e0"), dust(1.4, 20, "#6a5878"))

# A city keeper's score on its way to the city, and there.
# Nobody holds it on its flight, and a loop would end at once.
comet = emitter("Glow", 0.45, [0.7, 1], "#ffd060", rate=70, grow=(1, 0.2), trail=True)
comet["components"]["ParticleSystem"]["main"]["loop"] = False
effect("eff_mc_trail", comet)
effect("eff_mc_glitter", emitter("Spark", [0.7, 1.3], [0.6, 1.1], "#ffe080", [1, 2.5], burst=26, shape={"kind": "Sphere", "radius": 0.3}))
effect("eff_mc_tiaozhan", emitter("Target", 1, 5, "#ff4a37", at=(0, 0.12, 0), rate=1.5, grow=(1.2, 0.8), flat=True))

# A bounty's box, the flags of the player's alliance and of others, the duel's arsenal and its drops.
effect("Eff_dashijie_baoxiangshanguang", emitter("Glow", 1, 2.2, "#ffc840a0", at=(0, 1, 0), rate=2),
       emitter("Spark", [0.8, 1.3], [0.3, 0.6], "#ffe080", [1.5, 3], (0, 0.8, 0), 22, shape=cone(0.4, 22)))
for name, color in (("eff_cj_xzdzq11_qizi01", "#48b8ff"), ("eff_cj_xzdzq11_qizi02", "#ff5a40")):
    effect(name, emitter("Ring", 1.6, 5, color, at=(0, 0.12, 0), rate=1.5, grow=(0.75, 1), flat=True))
effect("Eff_arsenal_forge", smoke(1, (0.6, 2.6, 0.8), "#5c5854a0"))
effect("eff_lianmeng_trail", emitter("Glow", 0.45, [0.8, 1.2], "#ffa040", rate=70, grow=(1, 0.2), trail=True))
effect("eff_lianmeng_trailbloom", wave(5, "#ffc060"), sparks(0.4, 16, "#ffe080"))

# What the table of extra effects adds to a battle. The game stretches the beam along its z.
effect("Eff_battle_beam", *(emitter("Glow", 0.45, 0.35, "#90d0ff", at=(0, 0, z), burst=1, grow=(1, 0.3)) for z in numpy.linspace(0, 1, 9).tolist()))
effect("Eff_battle_burst", emitter("Spark", [0.4, 0.7], [0.2, 0.4], "#ffe080", [0.8, 1.8], burst=14, shape=dome(0.2)))
effect("Eff_battle_wave", wave(8, "#ffb060"))
effect("Eff_battle_cheer", wave(2.6, "#80ff90"))
effect("Eff_battle_fury", emitter("Ring", 0.9, 1.7, "#ffd040", at=(0, 0.1, 0), rate=2.5, grow=(0.7, 1), flat=True),
       emitter("Spark", [0.6, 0.9], [0.15, 0.3], "#ffd040", [0.6, 1], rate=9, shape=cone(0.55)))

# Around the target of a march: the game tints them, and scales them by three times its width.
target = lambda mat, life, grow, **how: emitter(mat, life, 0.5, grow=grow, flat=True, **how)
effect("ep_public_anniu_begin", target("Target", 0.4, (2, 1), burst=1))
effect("ep_public_anniu_loop", target("Target", 1, (1.04, 0.96), rate=3), target("Ring", 1, (1.5, 0.95), rate=1.5))
effect("ep_public_anniu_end", target("Target", 0.4, (1, 1.7), burst=1))
effect("ep_public_anniu_xuanzhong", target("Ring", 0.7, (0.2, 1.4), burst=2))

effect("Eff_crystals", emitter("Spark", [0.8, 1.4], [0.25, 0.5], "#e8c8ff", 0.1, (0, 0.5, 0), 5, shape=dome(1)))
effect("Eff_muzzle", emitter("Glow", [0.5, 0.8], [1, 1.4], "#ff9030", 0.3, rate=8, shape=cone(0.2)))

# The famous cities and the royal one.
in_two_qualities("eff_mc_baohuzhao01", shield("ShieldPale", "#bfe6ffc0"))
in_two_qualities("eff_mc_baohuzhao", shield("ShieldGreen", "#70f0a0c0"))
effect("Eff_shield_royal", *shield("ShieldRoyal", "#ffd050a0")(1))
effect("Eff_city_contest", wave(26, "#ffd060", 1.4), wave(16, "#ff7030", 1),
       emitter("Spark", [1, 1.8], [0.7, 1.3], "#ffe080", [3, 7], burst=70, shape={"kind": "Sphere", "radius": 0.4}))
effect("Eff_city_beacon", emitter("Puff", [0.7, 1.1], [1, 1.5], speed=[1.4, 2.2], rate=26, shape=cone(0.3), grow=(1, 0.3), colors=FLAME))
effect("Eff_city_alarm", emitter("Ring", 1.2, 18, "#ff5040", at=(0, 0.6, 0), rate=2.5, grow=(0.4, 1), flat=True))
effect("Eff_treasure", emitter("Target", 1, 3, "#ffd040", at=(0, 6, 0), rate=2, grow=(1.2, 0.8)))
for i, color in enumerate(("#ffd060", "#70d0ff", "#ff80d0")):
    effect(f"Eff_royal_belt{i + 1}", emitter("Ring", 2, 8.5 - 1.8 * i, color, at=(0, 1.1 * i, 0), rate=1.5, flat=True))
effect("Eff_royal_crown", emitter("Glow", 1.2, 2, "#ffe080", rate=3), emitter("Spark", [1, 1.6], [0.4, 0.8], "#fff0b0", 0.7, rate=12, shape=dome(0.8)))
for i, color in ((1, "#60c8ff"), (2, "#ff60b0")):
    effect(f"eff_mc_attacktrail0{i}", emitter("Glow", 0.5, [1.2, 1.7], color, rate=90, grow=(1, 0.2), trail=True))
    effect(f"eff_mc_attackhit0{i}", wave(9, color), emitter("Glow", [0.5, 0.9], [1.5, 2.5], color, [2, 5], burst=24, shape={"kind": "Sphere", "radius": 0.3}))
effect("eff_sj_baohuzhao", *shield("ShieldKernel", "#b090ffa0")(1))
effect("Eff_scene_nongchang_on", emitter("Puff", [1.2, 2], [0.5, 0.9], "#f0dc90c0", [0.3, 0.7], (-0.8, 0.3, 0), 9, shape=cone(1.1), grow=(0.6, 1.5), drift=0.3),
       emitter("Spark", [0.8, 1.4], [0.3, 0.5], "#ffe070", [0.8, 1.6], (-0.8, 0.3, 0), 12, shape=cone(1.2)))
