"""The arena's skills: their acts, effects, sounds and camera, and the screen that names them."""
import math

import numpy

import kit
from kit import pictures
from kit.screens import *
from kit.sounds import pluck, rush, sequence, sheet, times


def particles(color, size, life, speed, rate=0, burst=0, shape=None, soft=False, grows=(1, 0.2), **main):
    return thing(ParticleSystemRenderer={"materials": ["ArenaPuff.mat" if soft else "ArenaSpark.mat"]}, ParticleSystem={
        "main": {"startColor": color, "startSize": size, "startLifetime": life, "startSpeed": speed, "loop": rate > 0, "worldSpace": True} | main,
        "emission": {"rateOverTime": rate, "bursts": [{"time": 0, "count": burst}]}, "shape": shape or {"kind": "Sphere", "radius": 0.08},
        "colorOverLife": [{"time": time, "color": [1, 1, 1, alpha]} for time, alpha in ((0, 1), (0.5, 0.9), (1, 0))],
        "sizeOverLife": [[0, grows[0]], [1, grows[1]]]})


def effects():
    far = numpy.hypot(*numpy.meshgrid(*[numpy.linspace(-1, 1, 64)] * 2))
    pictures.save("arena/arena_dot.png", numpy.dstack([numpy.full((64, 64, 3), 255), ((1 - far).clip(0) ** 1.5 * 1.7).clip(0, 1) * 255]), mips=True)
    kit.write("arena/ArenaSpark.mat", {"shader": "effect", "values": {"_BaseMap": "arena_dot.png", "_DstBlend": 1}})
    kit.write("arena/ArenaPuff.mat", {"shader": "effect", "values": {"_BaseMap": "arena_dot.png"}})
    kit.write("arena/ArenaTrail.mat", {"shader": "effect"})
    circle = lambda radius: {"kind": "Circle", "radius": radius, "thickness": 0}
    blast = lambda count: [particles("#f05818", [0.6, 1.1], [0.3, 0.55], [0.8, 2.6], burst=count, soft=True),
                           particles("#ffc050", [0.12, 0.5], [0.3, 0.7], [2, 5], burst=count, force=[0, -7, 0])]
    trail = thing(TrailRenderer={"materials": ["ArenaTrail.mat"], "time": 0.5, "startWidth": 0.3, "endWidth": 0.04, "startColor": "#ffc040", "endColor": "#f0401890"})
    for name, parts in {
            "Fireball": [trail, particles("#f06018", [0.3, 0.5], 0.12, 0.5, rate=110, soft=True), particles("#ffe080", 0.55, 0.1, 0, rate=60, worldSpace=False)],
            "Blast": blast(26), "l_Blast": blast(6),
            "Glint": [particles("#ffb040", [0.12, 0.3], 0.3, 0.5, rate=90, soft=True)],
            "Dust": [particles("#ead8b0c0", [0.4, 0.7], [0.5, 0.8], [1, 1.8], burst=22, shape=circle(0.3), soft=True, grows=(0.6, 1.5))],
            "Aura": [particles("#50b0ff", [0.08, 0.24], 0.9, 0, rate=130, shape=circle(0.75), force=[0, 4, 0])],
            "Pillar": [particles("#70b8ff", [0.3, 0.8], 0.5, [3, 8], rate=60, shape={"kind": "Cone", "angle": 3, "radius": 0.3}),
                       particles("#b0e0ff", [0.15, 0.3], 0.5, [2, 4], burst=40, shape=circle(0.3))]}.items():
        kit.write(f"arena/Arena{name}.prefab".replace("Arenal_", "l_Arena"), thing(children=parts))


def camera():
    """It stands in the middle of the ring, between the knight's mark and the raiders."""
    def flight(*stations):
        places, turns = [], []
        for time, eye, seen in stations:
            x, y, z = (s - e for s, e in zip(seen, eye))
            places.append({"time": time, "value": eye})
            turns.append({"time": time, "value": [-math.degrees(math.atan2(y, math.hypot(x, z))), math.degrees(math.atan2(x, z)), 0]})
        return {"AnimationClip": {"wrap": "ClampForever", "tracks": [{"path": "Arm", "keys": places}, {"path": "Arm", "kind": "Rotation", "keys": turns}]}}
    for name, start in (("low", [-1.2, 0.7, -3.4]), ("high", [0.8, 2.2, -3.8])):
        kit.write(f"arena/SkillCamera_{name}.asset", flight((0, start, [-2.5, 1.1, 0]), (1.2, [-0.2, 1.1, -4.4], [-2.4, 1.1, 0]),
                                                            (1.6, [-1, 2, -8.6], [0.5, 1.1, 0]), (3, [0.5, 2.2, -9.2], [0.7, 1.2, 0])))
    kit.write("arena/SkillCamera.prefab", thing(children=[thing("Arm", children=[thing("ActVirtualCamera")])], Animator={},
                                                VlkAnimator={"states": [{"name": name, "clip": f"SkillCamera_{name}.asset"} for name in ("low", "high")]}))


def act(name, seconds, *steps):
    kit.write(f"arena/Act{name}.asset", {"EntityActData": {"mLifeTime": seconds, "components": [
        {"EntityAct" + kind: {"triggerTime": time} | fields} for time, kind, fields in steps]}})


def acts():
    act("Fireball", 1.9,
        (0, "TurnToTarget", {}),
        (0, "Animation", {"animationName": "attack", "crossfadeTime": 0.1}),
        (0, "CardBattleAudio", {"cueName": "Cast"}),
        (0, "CameraZoom", {"zoomTarget": 1.3, "inTime": 0.9, "outTime": 0.4, "maxTime": 1.4}),
        (0.1, "CardBattleEventPoint", {"eventId": 1, "eventParam": "ActWeaponFlash.asset"}),
        (0.1, "EquipEffect", {"effectName": "ArenaGlint.prefab", "solt": "RHand", "bindPoint": "Tip", "maxTime": 0.6}),
        (0.44, "VirtualProjectile", {"effectPrefab": "ArenaFireball.prefab", "startBindingPoint": "Hand", "startOffset": [0, 0.2, 0.6], "tarBindingPoint": "Chest",
                                     "endOffset": [0, 0.9, 0], "time": 0.6, "effectType": "Parabola", "parabolaEffect": {"MaxHeight": 2},
                                     "impactEffect": "ArenaDust.prefab", "impactCue": "Impact"}),
        (1.05, "ActorEffect", {"effectName": "ArenaBlast.prefab", "isTargetActor": True, "bindPoint": "Chest", "distanceTowardsCamera": 0.4}),
        (1.05, "CardBattleTargetAnimation", {"hitName": "hit"}),
        (1.05, "CardBattleSkillEffect", {"showType": "Damage", "showParam": "-240"}),
        (1.05, "CameraShake", {"force": 160, "lifeTime": 0.6}))
    act("WeaponFlash", 0.7,
        (0, "CardBattleMaterialEffect", {"Property": "_Glow", "TransformPath": "Blade", "DurationTime": 0.6, "CurveData": [0, 0, 0, 6, 0.4, 1, 0, 0, 1, 0, 0, 0]}))
    act("Ultimate", 3,
        (0, "CardBattleSceneSkillGray", {}),
        (0, "VirtualPosition", {}),
        (0, "CardBattleCameraFull", {}),
        (0, "CardBattleUIPlayAnimation", {}),
        (0, "CardBattleSkillCamera", {"cameraPrefabName": "SkillCamera.prefab"}),
        (0, "CardBattleShowName", {"showName": "Wrath of the Skies", "durationTime": 1.4, "uipos": [480, -420]}),
        (0, "CardBattleAudio", {"cueName": "Wrath"}),
        (0, "TurnToTarget", {"continuous": True}),
        (0, "Animation", {"animationName": "channel", "crossfadeTime": 0.2}),
        (0, "CardBattleEquipAnimator", {"solt": "RHand", "animatorName": "swell"}),
        (0, "ActorEffect", {"effectName": "ArenaAura.prefab", "attachToActor": True}),
        (1.3, "Animation", {"animationName": "attack", "crossfadeTime": 0.1}),
        (1.75, "ActorEffect", {"effectName": "ArenaPillar.prefab", "isTargetActor": True}),
        (1.75, "CardBattleTargetAnimation", {"hitName": "hitfly"}),
        (1.75, "CardBattleSkillEffect", {"showType": "Damage", "showParam": "-1200"}),
        (1.75, "CardBattleCameraShake", {"durationTime": 0.5, "amplitude": 40}),
        (1.8, "PauseAnimation", {"lifeTime": 0.5}))
    act("Blink", 1,
        (0, "SceneEffect", {"effectName": "ArenaDust.prefab", "worldOffset": [0, 0.5, 0]}),
        (0, "Audio", {"mSoundName": "Blink", "mPitchRand": 0.2, "mSpatialBlend": 1, "isSceneAudio": True}),
        (0, "CardBattleScreenEffect", {"eventId": "ScreenEffect_Blur", "maxTime": 0.8}),
        (0, "CardBattleSceneCamera", {"cameraAnimation": "sway"}),
        (0, "CardBattleAttacheAnimator", {"attacheName": "weapon", "animatorName": "swell", "destoryAniName": "standy"}),
        (0.1, "ActorVisible", {"destoryRevert": True}),
        (0.1, "CardHideEntity", {}),
        (0.5, "TurnDegree", {"degree": 180}))


def sounds():
    swell = lambda seconds: (times(seconds) / seconds) ** 2
    boom = rush(0.9, 50, 5) + pluck(70, 0.9, 5)
    entry = {"category": "Effects", "bus": "World", "volume": 0.5, "near": 20, "far": 80}
    sheet("Battle_KP", Cast=(sequence(1, (0, rush(0.45, 8) * swell(0.45)), (0.44, rush(0.5, 20, 5))), entry), Impact=(boom, entry),
          Wrath=(sequence(2.8, *[(i * 0.2, 0.3 * pluck(220 * 2 ** (i / 4), 0.6)) for i in range(8)], (1.75, boom)), entry),
          Blink=(pluck(880, 0.5, 8) + 0.4 * rush(0.5, 4, 9), entry))


bar = lambda name, low, high: node(name, fill(low=(0, low), high=(1, high)), Image={"color": "#000000", "raycastTarget": False})
kit.write("screens/UI-Arena.prefab", screen(
    node("Bars", fill(), bar("Top", 0.89, 1), bar("Bottom", 0, 0.11)) | {"active": False},
    label("Name", at((0.5, 0.86), 0, 0, 1400, 120), size=84, color=GOLD, align=CENTRE),
    label("Damage", at((0.74, 0.7), 0, 0, 400, 100), size=84, color="#fff4a0", align=CENTRE), order=38))
effects()
camera()
acts()
sounds()
