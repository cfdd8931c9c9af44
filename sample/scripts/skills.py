"""The skills of soldiers, heroes, mechas, monsters, cannons and towers. Their effects and sounds are those of skill_effects.py."""
import numpy

import kit

BLAST, ZAP, HOOVES, SWELL, CANNON, THUD = range(2101, 2107)
FLASH, RIM = 1, 2
steps = numpy.linspace(0, 1, 17)
arch = numpy.sin(steps * numpy.pi)


def skill(name, seconds, *events, continuous=False):
    lists = {}
    for kind, event in events:
        lists.setdefault(kind, []).append(event)
    kit.write(f"skills/{name}.asset", {"SkillData": {"SkillName": name, "TotalTime": seconds, "Continuous": continuous} | lists})


def event(kind, start, end=0, **fields):
    return kind, {"StartTime": start, "EndTime": end} | fields


def at(kind, bone="", offset=(0, 0, 0)):
    return {"PosType": kind, "BindPointName": bone, "Offset": offset}


def fx(name):
    return {"ResType": "NormalComponent", "ResName": f"fx_{name}.asset"} if name else {"ResType": "None"}


def curve(values):
    return {"Frames": [float(value) for value in values]}


def pulse(*values):
    return {"Frames": [[value, 0, 0, 0] for value in values]}


def hit(color="#ffffff", back=0, fly=0):
    """A knock-back goes three times as far as its distance says."""
    motion = {"MotionType": "HitFly", "HitFly": {"Dist": fly, "Duration": 0.5, "Gravity": 22}} if fly else \
        {"MotionType": "HitBack", "HitBack": {"Dist": back / 3, "Duration": 0.15}} if back else {}
    return {"Motion": motion, "MatEffect": {"EffectId": FLASH, "Color": color, "Duration": 0.3, "ParamCurve": pulse(0.85, 0.6, 0)}}


def clip(name="attack", start=0, speed=1, loop=False):
    return event("Animations", start, AnimationName=name, AnimationSpeed=speed, Loop=loop)


def sound(start, number):
    return event("Sounds", start, ResId=number)


def show(start, name, where, scale=1, end=0, strikes=None, radius=0, follow=False):
    return event("Effects", start, end, ResName=fx(name), Pos=where, Scale=scale, Follow=follow, ApplyRotation=follow, HitEffect=strikes or {},
                 SelectTarget={"Radius": radius})


def glow(start, end, color, *values, kind=RIM):
    return event("MatEffects", start, end, EffectId=kind, Color=color, ParamCurve=pulse(*values))


def swell(start, end, *sizes):
    return event("Scales", start, end, ScaleCurve=curve(sizes))


def warn(start, end, where, shape, *sizes):
    return event("EarlyWarnings", start, end, MaterialResName="early_warn.mat", Pos=where, RangeType=shape, RangeParams=sizes, Color="#ff4020",
                 TextureST=[0.5, 0.5, 0.5 * (shape == "Rect"), 0])


def shot(start, flies, lands, speed, track, strikes, radius=0.0, source=None, goal=None, size=1, blast=1, count=1, **more):
    """A march's soldiers aim at no unit: only a radius lets them hit."""
    goal = goal or at("TargetUnit", "chest")
    return event("Bullets", start, FlyEffectName=fx(flies), ExplodeEffectName=fx(lands), FlyEffectScale=size, ExplodeEffectScale=blast,
                 SrcPos=source or WEAPON, DstPos=goal, BigModelDstPos=goal, FollowTarget=True, FlySpeed=speed, FireCount=count, HitEffect=strikes,
                 ExplodeSelectTarget={"Radius": radius}, **track, **more)


def beam(start, shape, count, source=None):
    return event("ConnectEffects", start, start + 0.45, ResName="lightning.mat", SrcPos=source or WEAPON, DstPos=CHEST, ExtendShape=shape, ExtendCount=count,
                 LineWidth=0.5, MoveSpeed=30, ExtendExtraDuration=0.1, ExtendLineWidth=0.35, ExtendMoveSpeed=12, HitEffect=hit("#a0d8ff", back=0.15))


def thrown(gravity):
    return {"TrackType": "Parabola", "Parabola": {"Gravity": gravity}}


def bowed(pitch, roll):
    return {"TrackType": "BezierCurve", "BezierCurve": {"ControlPointPitchRange": pitch, "ControlPointRollRange": [-roll, roll], "ControlPointPosition": 0.55}}


STRAIGHT = {"TrackType": "Line"}
WEAVING = {"TrackType": "AnimationCurve", "AnimationCurve": {
    "TwoCurveRandom": True, "CurveX": curve(-0.9 * arch), "CurveXX": curve(0.9 * arch), "CurveY": curve(0.5 * arch), "CurveYY": curve(1.1 * arch)}}
SELF, WEAPON, CHEST, FEET = at("SelfUnit"), at("SelfUnit", "weapon"), at("TargetUnit", "chest"), at("TargetUnit")

# What units do each round, and marches against a monster.
skill("skill_spear", 0.9, clip(), show(0.4, "spark", at("SelfUnit", offset=(0, 0.6, 0.8)), 0.7), show(0.4, None, FEET, strikes=hit(back=0.2), radius=0.3))
skill("skill_arrow", 0.9, clip(), shot(0.4, "arrow", "spark", 8, thrown(22), hit(), radius=0.3, blast=0.6))
skill("skill_stone", 0.95, clip(), shot(0.4, "stone", "explosion", 6, thrown(20), hit("#ffb060", fly=0.7), radius=0.7, goal=FEET, blast=0.8))
skill("skill_hero", 0.9, clip(), shot(0.35, "bolt", "spark", 11, STRAIGHT, hit("#fff0a0", back=0.45), radius=0.4, blast=1.3))
skill("skill_mecha", 1.2, clip(), sound(0.35, CANNON), show(0.35, "muzzle", WEAPON),
      shot(0.35, "fireball", "explosion", 8, WEAVING, hit("#ffb060", back=0.4), radius=0.8, size=0.6, blast=0.7, count=3, DstPosRandRange=[0.5, 0.2, 0.5]))
skill("skill_monster", 1.2, clip(), sound(0.5, THUD), show(0.5, "dust", FEET, strikes=hit("#ff7060", fly=0.8), radius=1.3))
skill("skill_cannon", 1.6, clip(start=0.6), sound(1, CANNON), show(1, "muzzle", WEAPON, 1.4), swell(1, 1.3, 1, 1.18, 1),
      shot(1, "fireball", "explosion", 11, thrown(18), hit("#ffb060", fly=1), radius=1.3, goal=FEET, blast=1.5))
skill("skill_cannon_charge", 0.9, show(0, "charge", WEAPON, 1.2, end=0.85, follow=True), glow(0, 0.85, "#70c8ff", 0, 0.6, 1), sound(0, SWELL))
skill("skill_tower", 0.8, sound(0.1, ZAP), beam(0.1, "Round", 3, at("SelfUnit", offset=(0, 2.2, 0))), show(0.2, "spark", CHEST, 1.5))

# Now and then.
skill("skill_blast", 1.6, clip(start=0.4), warn(0, 1, at("TargetArmy"), "Circle", 2.4, 360, 0, 0), sound(0.9, BLAST),
      show(0.9, "explosion", at("TargetArmy"), 1.6, strikes=hit("#ffb060", fly=1.1), radius=1.6))
skill("skill_chain", 1.1, clip(), sound(0.35, ZAP), beam(0.35, "Chain", 4))
skill("skill_bounce", 0.9, clip(), shot(0.35, "wisp", "spark", 6, bowed([45, 65], 35), hit("#80ffb0"), radius=0.3, BounceTime=3))
skill("skill_sprint", 1.9, clip("run", speed=1.5, loop=True), sound(0, HOOVES), show(0, "gallop", SELF, end=1.6, follow=True),
      event("CustomMoves", 0, 1.7, MoveType="CavalrySprint", OffsetType="Fight", MinRadian=1.5, MaxRadian=2.5),
      show(0.8, "dust", at("TargetArmy"), strikes=hit(back=0.5), radius=1.2))
skill("skill_dash", 1.9, warn(0, 0.7, SELF, "Rect", 1, 4, 0.2, 0.8), clip("moveattack", 0.4, 1.5, loop=True), glow(0.3, 1.7, "#ffe060", 1, 1, 0),
      show(0.4, "gallop", SELF, end=1.7, follow=True),
      event("MotionAttacks", 0.4, 1.7, AttackMotionCurve={"Points": [[0.15 * a, 0, 0] for a in arch]}, BackMotionCurve={"Points": [[0.8 * a, 0, 0] for a in arch]},
            SelectTarget={"Radius": 0.5}, HitEffect=hit(fly=0.7)))
skill("skill_volley", 0.9, clip(), warn(0, 0.9, at("TargetArmy"), "Ring", 1.8, 360, 1.4, 0),
      event("SubSkills", 0.1, SubSkillName="skill_volley_shot.asset", CasterType="SelfArmyFirstRow", MaxCastCount=5, MaxDelayTime=0.3))
skill("skill_volley_shot", 0.4, shot(0.15, "bolt", "spark", 7, bowed([35, 60], 25), hit("#fff0a0", back=0.2), radius=0.3, size=0.7, count=3,
                                     source=at("SelfUnit", offset=(0, 0.7, 0)), DstPosRandRange=[0.5, 0, 0.5]))
skill("skill_grow", 1.9, sound(0, SWELL), swell(0, 1.8, 1, 1.35, 1.6, 1.6, 1.6, 1.6, 1), glow(0, 1.8, "#ff9030", 0, 1, 1, 0), clip(start=0.7), sound(1.1, THUD),
      show(1.1, "dust", FEET, 1.5, strikes=hit(fly=1), radius=1.4))
skill("skill_buff", 1, show(0, "buff", SELF, end=1, follow=True), glow(0, 0.95, "#ffd040", 0.3, 1, 0.3))

# The game asks for these by name: a mecha's drop from high and from low, and a garrison's coming and going.
for name, size in (("skill_67", 1.6), ("skill_87", 1.1)):
    skill(name, 0.7, clip("idle", loop=True), sound(0.15, THUD), swell(0.1, 0.5, 1, 1.12, 0.96, 1), show(0.15, "dust", SELF, size))
skill("city_character_appear", 0.5, swell(0, 0.35, 0.2, 1.15, 1), show(0, "appear", SELF))
skill("city_character_disappear", 0.5, show(0, "appear", SELF, 0.8))
