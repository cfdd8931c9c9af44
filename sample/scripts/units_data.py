"""The tuning of armies, their formations and matrices, the outlines of buildings, and the dust that they raise."""
import math

import kit

POSITIONS = ("None Near1 Near2 Middle1 Middle2 Flank1 Flank2 Far1 Far2 Far3 MainHero SecondHero StandardBearer "
             "Mecha_First Mecha_Second BattleMecha Cannon").split()
UNUSED = {"ResType": "None"}


def effect(name):
    return {"ResType": "NormalComponent", "ResName": name}


kit.write("armies/battle_data.asset", {"BattleData": {
    "FrameRateDetection": {"SampleInterval": 1, "LowFPS": 15, "LowFPSCheckTime": 3}, "SimpleModeMinArmyCount": 10,
    "LodMinDistance2Levels": 30, "LodMinDistance3Levels": [20, 50], "LodMinDistance4Levels": [16, 35, 60], "LodMinDistance5Levels": [15, 30, 45, 60],
    "LodBaseRadius": 0.6, "LodDistanceScaleRange": [0.1, 3],
    "MatEffectKeywords": ["_FLASH", "_RIM"], "DefaultGravity": 10, "RotateDuration": 0.2,
    "FakeShadowMaterialResName": "unit_shadow.mat", "FakeShadowColor": [0, 0, 0, 0.45], "FakeShadowColorInHome": [0, 0, 0, 0.4],
    "FakeShadowHeight": 0.02, "FakeShadowHeightInHome": 0.02, "FakeShadowSize": 0.6, "FakeShadowSizeInHome": 0.6,
    "FollowArmySpeed": 7, "FollowArmyRotationSpeed": 9, "ArmyTurnMinAngle": 20, "ArmyTurnSmallAngleDist": 1, "FightFollowAngle": 10,
    "ArmyMoveEffect": UNUSED, "BurnedEffect": UNUSED, "BlowEffect": UNUSED,
    "UnitDeadEffect": effect("fx_death.asset"), "UnitDeadEffectTimeLong": 1.5,
    "HeroReliveEffect": effect("fx_relive.asset"), "HeroReliveEffectTime": 1.5, "HeroHaloEffectScale": 1,
    "FightingEffect": {"SelfEffectName": effect("fx_clash_self.asset"), "TargetEffectName": effect("fx_clash_foe.asset"), "StartDelayRange": [500, 900],
                       "IntervalRange": [700, 1400], "CountRatio": 0.3, "MaxAngle": 30, "CityArmyEffectNumRange": [2, 4]},
    "FightingSoundResId": 5,
    "HitFlyDistRange": [0.8, 1.6], "HitFlySpeedXZRange": [1.6, 2.4], "HitFlyGravity": 12, "HitFlyProb": 40,
    "DeadDropDelay": 1, "DeadDropDuration": 0.5, "DeadDropGravity": 1, "EarlyWarningFadeInTime": 0.2, "EarlyWarningFadeOutTime": 0.2,
    "EffectCountCut": {"ArmyCount": [20, 120], "EffectProb": [30, 100]}, "MaxArmyCommandPreFrame": 40, "MaxArmyCommandBlockFrameCount": 3,
    "TrailArray": [effect("fx_wheel_dust.asset")], "MechaMarchPlaneResName": "MechaPlane.asset"}})


def slot(name, fighting):
    """Heroes lead. Riders flank the infantry, and engines bring up the rear."""
    kind = name.rstrip("123")
    order, group, size = {"MainHero": (0, 0, (0.6, 1.1)), "SecondHero": (1, 0, (0.6, 1.1)), "StandardBearer": (1, 0, (0.5, 0.5)),
                          "Near": (2, 1, (0.4, 0.45)), "Flank": (3, 1, (0.55, 0.9)), "Middle": (4, 2, (0.4, 0.45))}.get(kind, (5, 3, (0.8, 1)))
    return {"SortPriority": order, "RowMutexId": group, "ModelSize": size, "ShowCountRatio": 1, "ModelScaleCoef": 1,
            "PosRandomRange": [0.07 if fighting else 0.02] * 2, "RowMixType": "TwoSide" if kind == "Flank" else "Append"}


kit.write("armies/army_formation.asset", {"ArmyFormationData": {
    "CountCutRatio": 0.6, "MaxModelCount": 24, "RallyMaxModelCount": 40, "Space": [0.1, 0.1], "MinColumnRatio": 0.6, "MinRadius": 0.6, "RadiusExpand": 0.2,
    "Layouts": [{"Positions": [slot(name, fighting) for name in POSITIONS]} for fighting in (False, True)]}})


def grid(columns, rows, step):
    return [{"Position": [(x - (columns - 1) / 2) * step, 0, ((rows - 1) / 2 - z) * step]} for z in range(rows) for x in range(columns)]


kit.write("armies/army_matrix.asset", {"ArmyMatrixData": {"RealArmyCountPerPoint": 1000, "Points": grid(3, 3, 2.3), "SubMatrixs": [
    {"FormationPosition": name, "Bounds": {"Radius": 1.2}, "Points": grid(4, 4, 0.48) if name.startswith(("Near", "Middle")) else grid(2, 2, 1)} for name in POSITIONS]}})

# By FightShapeId: a mine, a castle, a fortress. Clockwise from above.
kit.write("units/build_data.asset", {"BuildData": {"regions": [
    {"Id": shape, "Points": [[radius * math.sin((i + 0.5) * math.tau / 8), 0, radius * math.cos((i + 0.5) * math.tau / 8)] for i in range(8)]}
    for shape, radius in ((1, 1.5), (2, 2.6), (3, 3.6))]}})


def puffs(name, colors, life, size, rate, rise):
    constant = lambda *frames: {"Min": {"Frames": frames}} | ({"mode": "Curve"} if len(frames) > 1 else {})
    system = {module: {} for module in "Shape LimitVelocityOverLifeTime RotationOverLifeTime TextureSheetAnimation Trail Custom".split()} | {
        "StopDelay": 1, "Renderer": {"Material": "puff.mat", "ApplyActiveColorSpace": True}, "Emission": {"RateOverTime": constant(rate)},
        "Main": {"Duration": 1, "Loop": True, "SimulationSpace": "World", "StartLifeTime": constant(life), "StartSpeed": constant(0), "StartSizeX": constant(size),
                 "StartColor": constant([1, 1, 1, 1]), "MaxParticles": 16},
        "ColorOverLifeTime": {"Enabled": True, "Color": {"Min": {"Frames": colors}}}, "SizeOverLifeTime": {"Enabled": True, "SizeX": constant(0.6, 1.5)},
        "VelocityOverLifeTime": {"Enabled": True, "SpeedModifier": constant(1), "SpeedY": constant(rise)}}
    kit.write(f"units/{name}.asset", {"EffectEntityData": {"ChildrenData": [{"ParticleSystem": system}], "Children": [0]}})


puffs("fx_wheel_dust", [[0.8, 0.72, 0.55, alpha] for alpha in (0, 0.3, 0.15, 0)], 0.9, 0.6, 6, 0.25)
puffs("fx_relive", [[1, 0.9, 0.4, alpha] for alpha in (0.7, 0.5, 0)], 0.7, 0.14, 14, 0.25)
