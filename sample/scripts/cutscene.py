"""Three timelines on the map: a raid on an outpost, a rescue that waits for the player, and a skill."""
import numpy

import kit
from kit.models import Model
from kit.screens import *
from kit.sounds import rush, sheet, times
from kit.templates import shown, thing


def asset(name, kind, **fields):
    kit.write(f"cutscene/{name}.asset", {kind: fields})
    return name + ".asset"


def track(kind, name, *clips):
    return {kind + "Track": {"name": name, "clips": list(clips)}}


def group(name, *tracks):
    return {"GroupTrack": {"name": name, "tracks": list(tracks)}}


def clip(kind, start, end, more={}, **template):
    if kind in ("Event", "TimelineEvent", "BattleEvent", "EquipEvent", "CameraControl", "LoopControl", "MotionControl", "TimeMachine", "TransformBinding"):
        template["isInit"] = True
    return {"start": start, "duration": end - start, "asset": {kind + "Clip": {"template": template} | more}}


def single(kind, *times, **template):
    return track(kind, kind, clip(kind, *times, **template))


def take(name, start, end, **more):
    return {"start": start, "duration": end - start, "asset": {"AnimationPlayableAsset": {"clip": name}}} | more


def motion(name, *moves, **more):
    """A track with one clip. A move is (path, kind, {time: value})."""
    moves = [{"path": path, "kind": kind, "keys": [{"time": t, "value": value} for t, value in keys.items()]} for path, kind, keys in moves]
    end = max(move["keys"][-1]["time"] for move in moves)
    motion.count += 1
    return track("Animation", name, take(asset(f"Motion{motion.count}", "AnimationClip", tracks=moves), 0, end, post="Hold") | more)


motion.count = 0


def signal(key, start):
    return clip("TimelineEvent", start, start + 0.5, EventType="Interaction", EventKey=key)


def flat(*keys):
    return [[time, value, 0, 0] for time, value in keys]


def place(x, y, z, turn=0):
    return {"position": [x, y, z], "rotation": [0, turn, 0]}


# The crane is moved; the lens follows it, shaken, and the map's camera looks through that.
CAMERA = [thing("Crane", Animator={}, VirtualCamera={}), thing("Lens", Camera={"enabled": False, "fieldOfView": 42, "nearClip": 0.5, "farClip": 400}, RigBrain={})]


def crane(way):
    return motion("Crane", ("", "Position", {t: at for t, (at, _) in way.items()}), ("", "Rotation", {t: turn for t, (_, turn) in way.items()}))


def staged(name, tracks, children, bindings, references={}, **components):
    named = lambda pairs: [{"name": key, "object": value} for key, value in pairs.items()]
    director = {"asset": asset(name + "Timeline", "TimelineAsset", tracks=tracks), "playOnAwake": False,
                "bindings": named({"Crane": "Crane"} | bindings), "references": named(references)}
    kit.write(f"cutscene/{name}.prefab", thing(children=CAMERA + children, PlayableDirector=director, **components))


def sparks(name, **more):
    return thing(name, active=False, ParticleSystemRenderer={"materials": ["firefly.mat"]}, ParticleSystem={
        "main": {"startLifetime": [0.5, 1.1], "startSpeed": [0.5, 1.6], "startSize": [0.15, 0.3], "startColor": "#ffb040", "force": [0, 1.5, 0]},
        "emission": {"rateOverTime": 70}, "shape": {"kind": "Sphere", "radius": 0.15},
        "colorOverLife": [{"time": 0, "color": "#ffffffff"}, {"time": 1, "color": "#ff400000"}]} | more)


def soldier(name, x, z, turn=0, model="Soldier"):
    return thing(name, model + ".prefab", Transform=place(x, 0, z, turn), Animator={"culling": "AlwaysAnimate"})


bars = Model(1)
for i in range(9):
    bars.box(-1 + i / 4, 0, 0, 0.2, 2.1 + i % 2 * 0.12, 0.14, "8a5c36" if i % 2 else "7a4e2c")
bars.box(0, 0.45, -0.09, 2.2, 0.14, 0.06, "3a3430").box(0, 1.5, -0.09, 2.2, 0.14, 0.06, "3a3430").save("cutscene/outpost_door.gltf")
Model(1).box(0, -0.1, 0, 0.05, 0.2, 0.05, "4a3a30").box(0, 0.1, 0, 0.26, 0.04, 0.07, "f0c050").box(0, 0.14, 0, 0.09, 0.62, 0.025, "e8ecf4").save("cutscene/duel_sword.gltf")
kit.write("cutscene/DuelSword.prefab", thing(Animator={}, children=[thing("Blade", Transform={"position": [0.02, -0.28, 0.05], "rotation": [100, 0, 0]},
                                                                      **shown("duel_sword.gltf", "painted.mat"))]))

# At rest the sword hangs from his belt.
kit.write("cutscene/Duellist.prefab", thing(template="Soldier.prefab", children=[thing("Belt", Transform={"position": [-0.22, 0.45, 0.38], "rotation": [110, 0, 0]})]))

# A sentry who paces for as long as the outpost stands.
pace = motion("Beat", ("", "Position", {0: [3.2, 0, 2], 3: [6.2, 0, 2], 3.4: [6.2, 0, 2], 6.4: [3.2, 0, 2], 6.8: [3.2, 0, 2]}),
              ("", "Rotation", {0: [0, 90, 0], 3: [0, 90, 0], 3.4: [0, 270, 0], 6.4: [0, 270, 0], 6.8: [0, 450, 0]}))
sentry = asset("SentryTimeline", "TimelineAsset", tracks=[pace, track("Animation", "Legs", take("TownSoldierWalk.asset", 0, 6.8)), single("LoopControl", 0, 6.8)])
OUTPOST = [thing("Door", Transform=place(0, 0, 0), Animator={}, **shown("outpost_door.gltf", "painted.mat")),
           *[thing(template="Tower.prefab", Transform=place(x, 0, 0)) for x in (-1.9, 1.9)],
           *[thing(template=name + ".prefab", Transform=place(x, 0, z, 180)) for name, x, z in (("House", -5, 4.5), ("Cottage", 4, 6), ("Well", -1.5, 5.5))],
           *[thing(Transform=place(x, 0, 0), **shown("outpost_door.gltf", "painted.mat")) for x in (-5.9, -3.7, 3.7, 5.9)],
           thing("Sentry", Transform=place(0, 0, -3.4), children=[thing("Beat", Animator={}, children=[soldier("Legs", 0, 0)])],
                 PlayableDirector={"asset": sentry, "bindings": [{"name": "Beat", "object": "Sentry/Beat"}, {"name": "Legs", "object": "Sentry/Beat/Legs"}]})]

t = times(2.5)
horn = sum(share * numpy.sin(2 * numpy.pi * 233 * (i + 1) * t) for i, share in enumerate((1, 0.7, 0.5, 0.3, 0.15))) * (t / 0.15).clip(0, 1) * ((2.5 - t) / 0.5).clip(0, 1)
sheet("Story", Horn=(horn, {"category": "Effects", "bus": "World", "release": 200, "volume": 0.4}),
      Crash=(rush(1.6, 60, 3), {"category": "Effects", "bus": "World", "release": 200, "volume": 0.7}))

column = [soldier("Banner", 0, 0, model="Banner")] + [soldier(f"Man{i}", i % 2 - 0.5, -1 - i // 2 * 0.9) for i in range(6)]
sound = lambda cue, start, end: clip("AudioControl", start, end, {"cueName": cue})
staged("Raid", [
    track("TimelineEvent", "Signals", signal("Camera", 0)),
    crane({0: ([7, 4.5, -15], [14, -28, 0]), 4.5: ([4, 2.2, -9], [7, -26, 0]), 9: ([-2.5, 2.4, -8], [8, 18, 0])}),
    motion("Column", ("", "Position", {0: [0, 0, -8], 4.6: [0, 0, -2]})),
    *[track("Animation", man["name"], take("TownSoldierWalk.asset", 0, 4.8, easeOut=0.4)) for man in column],
    track("AudioControl", "Sounds", sound("Horn", 0.5, 3), sound("Crash", 5, 6.6)),
    track("LightControl", "Sun", clip("LightControl", 2, 9, color="#ff9860", intensity=0.25) | {"easeIn": 2.5}),
    track("SkyBoxMateriaControl", "Sky", clip("SkyBoxMaterialControl", 2, 8.95, Property="_Exposure", animationCurve=flat((0, 1), (0.36, 0.5), (1, 0.5)))),
    track("TransformBinding", "Fire", clip("TransformBinding", 3, 8, InTimeLineObjectName="Leader", BindTransformPath="Head")),
    single("CameraControl", 5, 5.6, define={"amplitude": [0.12, 0.12, 0], "frequency": 9, "duration": 0.4}),
    track("MaterialControl", "Door", clip("MaterialControl", 5, 6.5, Property="_HidePercent")),
    track("Activation", "Shut", {"start": 0, "duration": 6.4, "asset": {"ActivationPlayableAsset": {}}}),
    single("Event", 5, 5.5, EventKey="DoorFalls"),
    track("PostEffectControl", "Wipe", clip("PostEffectControl_BlankScreen", 0, 1, animationCurve=flat((0, 0), (1, 1.1))),
          clip("PostEffectControl_BlankScreen", 8, 9, animationCurve=flat((0, 1.1), (1, 0))))],
    OUTPOST + [thing("Column", Animator={}, children=column), sparks("Fire")],
    {"Column": "Column", "Sounds": "", "Fire": "Fire", "Door": "Door", "Shut": "Door"} | {man["name"]: "Column/" + man["name"] for man in column},
    CueSource={"cueSheet": "Story", "use3dPositioning": False}, TimelineBindInfo={"BindGameobjectNames": ["Leader"], "BindGameobjects": ["Column/Banner"]})

staged("Rescue", [
    track("TimelineEvent", "Signals", signal("Camera", 0), signal("Waiting", 5.5)),
    crane({0: ([2.6, 2, -7.5], [8, -20, 0]), 8: ([-1.5, 1.9, -7], [8, 12, 0])}),
    track("Dialogue", "Words", clip("Dialogue", 0.3, 1, DialogueId=1, HasToPause=True, DialogueEndAction=1),
          clip("Dialogue", 1.5, 3.5, {"QTETargetTransform": "Door"}, DialogueShowType="QTE", DialogueEndAction=4,
               AddSpeedValue=0.34, PlayBackInterval=0.6, PlayBackSpeed=-0.8)),
    motion("Door", ("", "Position", {0: [0, 0, 0], 1.5: [0, 0, 0], 3.5: [0, 1.7, 0]})),
    track("TimeMachine", "Pace", clip("TimeMachine", 3.5, 3.8, actionType="Resume")),
    single("MotionControl", 4, 4.6, speed=0.3),
    motion("Way", ("", "Position", {0: [0, 0, 1.6], 3.5: [0, 0, 1.6], 5.5: [0, 0, -1.2], 6.6: [0, 0, -1.2], 8: [0, 0, -3]})),
    track("Animation", "Captive", take("TownSoldierWalk.asset", 3.5, 5.5, easeIn=0.2, easeOut=0.2), take("TownSoldierWalk.asset", 6.6, 8, easeIn=0.2)),
    motion("Rescuer", ("Hips/Chest/ArmL", "Rotation", {0: [0, 0, 0], 5.2: [0, 0, 0], 5.5: [0, 0, -150], 5.9: [0, 0, -100], 6.3: [0, 0, -150], 6.8: [0, 0, 0]})),
    track("TimeMachine", "IntelligenceRescueTimeMachine", clip("TimeMachine", 6.3, 6.6, actionType="JumpToTime", targetTime=5.5, isLoop=True))],
    OUTPOST + [thing("Way", Animator={}, children=[soldier("Captive", 0, 0, 180, "Banner")]), soldier("Rescuer", -1.2, -2.2, 40)],
    {"Door": "Door", "Way": "Way", "Captive": "Way/Captive", "Rescuer": "Rescuer"}, {"Door": "Door"})

HIPS = [0, 0.46, 0]
staged("Cleave", [
    track("TimelineEvent", "Signals", signal("Camera", 0)),
    crane({0: ([1, 1.7, -4.6], [12, 0, 0]), 2.6: ([1, 1.5, -3.8], [12, 0, 0])}),
    group("Caster", motion("Swing", ("Hips", "Position", {0: HIPS, 0.7: HIPS, 1.1: [0, 0.6, 0.6], 1.3: [0, 0.42, 0.9], 2: [0, 0.42, 0.9], 2.6: HIPS}),
                           ("Hips/Chest/ArmL", "Rotation", {0: [0, 0, 0], 0.9: [-150, 0, 0], 1.1: [-150, 0, 0], 1.3: [-20, 0, 0], 2: [-20, 0, 0], 2.6: [0, 0, 0]}))),
    group("Target", motion("Reel", ("Hips", "Rotation", {0: [0, 0, 0], 1.25: [0, 0, 0], 1.5: [-35, 0, 0], 2: [-30, 0, 0], 2.6: [0, 0, 0]}))),
    group("Equip_RHand", motion("Grow", ("Blade", "Scale", {0: [1] * 3, 0.5: [1] * 3, 1.1: [1.9] * 3, 2: [1.9] * 3, 2.4: [1] * 3}))),
    group("Bind", track("EquipEvent", "Draw", clip("EquipEvent", 0.2, 0.6, EquipSolt="RHand", Param="ArmL"),
                        clip("EquipEvent", 2.3, 2.6, EquipSolt="RHand", OperType="RevertToDefault"))),
    single("BattleEvent", 1.2, 1.6, EventKey="ScreenEffect_Blur"),
    track("AudioControl", "Clash", clip("AudioControl", 1.25, 2.4, {"zarnAudioId": 5})),
    single("CameraControl", 1.25, 1.45, define={"amplitude": [0.05, 0.05, 0]})],
    [], {}, GameTimelineConfig={"TargetPosition": [2, 0, 0], "CasterRotation": [0, 90, 0], "TargetRotation": [0, 270, 0],
                                "EReplaceTypes": ["Caster", "Target", "Bind", "Equip_RHand"]})

kit.write("screens/UI-Story.prefab", screen(
    panel("Box", at((0.5, 0), 0, 120, 1300, 190), label("Who", at((0, 1), 40, -16, 600, 52), "Sergeant", 34, GOLD),
          label("Words", fill(40, 16, 240, 64), size=36), label("Hint", at((1, 0), -32, 16, 300, 44), "Tap to go on", 24, PALE, RIGHT), Button={}),
    button("Heave", at((0.5, 0.5), 420, -120, 260, 140), "Heave!", 48, GREEN), order=42))
