/*
 * Keeps one list of fields for each kind of event and lets other code walk it. The static Each of
 * a record takes a visitor and any number of records, and calls the visitor once per listed field
 * with the field's name and that field of every record given. With one record the walk lists the
 * fields; with two it bakes the first into the second. Parameter groups inside a record have an
 * Each of their own, so a visitor can go down into them. A field that Each leaves out simply keeps
 * its default.
 */
#pragma once
// What each of the eleven kinds of skill event holds, written once for its two forms: as a skill's file has it
// (SkillEventData.h), and as its casters share it (BlobSkill.h). A `Form` says what a name, a curve or a place is in each.
//
// A new field goes into its record and into that record's Each, by which it is both read from the file and baked.
#include <vector>

#include "battle/skills/SkillEnums.h"
#include "ecs/world/Math.h"

namespace ECS::Zarn {

// Declared with their underlying type only, which is enough to store them by value here; that type
// must stay the same as in the full definitions.
enum class EActorOffset : int32_t;
enum class EFormationPosition : int32_t;

template <class Form>
struct SEAnimationRecord {
  Form::ShortName AnimationName;
  float AnimationSpeed = 0;
  bool Loop = false;

  // The pack expands field by field: Each(f, from, to) calls f("AnimationName",
  // from.AnimationName, to.AnimationName), then goes on to the speed. The records come as deduced
  // references, so a const source and a writable target fit in the same call.
  static void Each(auto f, auto&... r) {
    f("AnimationName", r.AnimationName...);
    f("AnimationSpeed", r.AnimationSpeed...);
    f("Loop", r.Loop...);
  }
};

template <class Form>
struct SEBulletRecord {
  // This group and the three after it stand side by side in every bullet, whatever its TrackType.
  // Baking drops only the AnimationCurve group for other tracks; the rest are copied even when
  // unused.
  struct LineParams {
    ELerpFunction LerpFunction{};

    static void Each(auto f, auto&... r) { f("LerpFunction", r.LerpFunction...); }
  };
  struct BezierCurveParams {
    Vec2 ControlPointPitchRange{0}, ControlPointRollRange{0};  // degrees
    float ControlPointPosition = 0;                            // a share of the distance
    ELerpFunction LerpFunction{};

    static void Each(auto f, auto&... r) {
      f("ControlPointPitchRange", r.ControlPointPitchRange...);
      f("ControlPointRollRange", r.ControlPointRollRange...);
      f("ControlPointPosition", r.ControlPointPosition...);
      f("LerpFunction", r.LerpFunction...);
    }
  };
  struct ParabolaParams {
    float Gravity = 0;

    static void Each(auto f, auto&... r) { f("Gravity", r.Gravity...); }
  };
  struct AnimationCurveParams {
    ELerpFunction LerpFunction{};
    bool TwoCurveRandom = false;
    // Each is optional in the authored form and baked on its own, so a file may give CurveX and
    // leave out the others.
    Form::Curve CurveX, CurveXX, CurveY, CurveYY;

    static void Each(auto f, auto&... r) {
      f("LerpFunction", r.LerpFunction...);
      f("TwoCurveRandom", r.TwoCurveRandom...);
      f("CurveX", r.CurveX...);
      f("CurveXX", r.CurveXX...);
      f("CurveY", r.CurveY...);
      f("CurveYY", r.CurveYY...);
    }
  };

  Form::Resource FlyEffectName, ExplodeEffectName;
  float FlyEffectScale = 0, ExplodeEffectScale = 0;
  Form::OptionalPosition SrcPos;  // without it the event fires nothing
  Form::Position DstPos, BigModelDstPos;
  bool UseBigModelDstPosInfo = false;  // unread: a big target always takes BigModelDstPos
  bool DstOffsetUseCasterDir = false;
  bool FollowTarget = false;  // without it, and without bounces, the bullet hits nobody
  int32_t BounceTime = 0;
  float FlySpeed = 0;
  // Stays 0 in the blob when SrcPos is missing, whatever the file says.
  int32_t FireCount = 0;
  Vec3 SrcPosRandRange{0}, DstPosRandRange{0};  // for all but the first bullet
  EMotionTrack TrackType{};
  LineParams Line;
  BezierCurveParams BezierCurve;
  ParabolaParams Parabola;
  AnimationCurveParams AnimationCurve;  // baked only for that track
  Form::Hit HitEffect;
  Form::Selection ExplodeSelectTarget;

  static void Each(auto f, auto&... r) {
    // The strings are the keys in the skill's file, so a member can be renamed freely, but its
    // string only together with the files.
    f("FlyEffectName", r.FlyEffectName...);
    f("ExplodeEffectName", r.ExplodeEffectName...);
    f("FlyEffectScale", r.FlyEffectScale...);
    f("ExplodeEffectScale", r.ExplodeEffectScale...);
    f("SrcPos", r.SrcPos...);
    f("DstPos", r.DstPos...);
    f("BigModelDstPos", r.BigModelDstPos...);
    f("UseBigModelDstPosInfo", r.UseBigModelDstPosInfo...);
    f("DstOffsetUseCasterDir", r.DstOffsetUseCasterDir...);
    f("FollowTarget", r.FollowTarget...);
    f("BounceTime", r.BounceTime...);
    f("FlySpeed", r.FlySpeed...);
    f("FireCount", r.FireCount...);
    f("SrcPosRandRange", r.SrcPosRandRange...);
    f("DstPosRandRange", r.DstPosRandRange...);
    f("TrackType", r.TrackType...);
    f("Line", r.Line...);
    f("BezierCurve", r.BezierCurve...);
    f("Parabola", r.Parabola...);
    f("AnimationCurve", r.AnimationCurve...);
    f("HitEffect", r.HitEffect...);
    f("ExplodeSelectTarget", r.ExplodeSelectTarget...);
  }
};

template <class Form>
struct SESubSkillRecord {
  // Baked into a name of bounded length: 70 letters are cut to 61.
  Form::Name SubSkillName;
  ESubSkillCaster CasterType{};
  EFormationPosition FormationPosition{};  // None: any
  int32_t MaxCastCount = 0;
  bool UnitCast = false;  // else an unseen caster stands in for the unit
  float MaxDelayTime = 0;

  static void Each(auto f, auto&... r) {
    f("SubSkillName", r.SubSkillName...);
    f("CasterType", r.CasterType...);
    f("FormationPosition", r.FormationPosition...);
    f("MaxCastCount", r.MaxCastCount...);
    f("UnitCast", r.UnitCast...);
    f("MaxDelayTime", r.MaxDelayTime...);
  }
};

template <class Form>
struct SEMotionAttackRecord {
  Form::MotionCurve AttackMotionCurve, BackMotionCurve;  // off the straight line; x in radii of the army
  // Selection and Hit are structs with a BuildBlob of their own, so baking hands them their part
  // of the blob to fill instead of walking their fields.
  Form::Selection SelectTarget;
  Form::Hit HitEffect;

  static void Each(auto f, auto&... r) {
    f("AttackMotionCurve", r.AttackMotionCurve...);
    f("BackMotionCurve", r.BackMotionCurve...);
    f("SelectTarget", r.SelectTarget...);
    f("HitEffect", r.HitEffect...);
  }
};

template <class Form>
struct SECustomMoveRecord {
  EActorMoveTrack MoveType{};
  EActorOffset OffsetType{};
  Form::Curve SpeedCurve;
  float MinRadian = 0, MaxRadian = 0;  // how far a sprint bows out, in world units
  EMoveTrack MoveTrack{};
  // A vector in both forms and not a type of Form, so baking assigns it, and the baked record owns
  // its own copy of the points.
  std::vector<Vec3> OffsetPoints;
  bool IsRandom = false;
  ERotationType RotationType{};
  float RotationAngle = 0;
  int32_t MinBizierCount = 0, MaxBizierCount = 0;

  static void Each(auto f, auto&... r) {
    f("MoveType", r.MoveType...);
    f("OffsetType", r.OffsetType...);
    f("SpeedCurve", r.SpeedCurve...);
    f("MinRadian", r.MinRadian...);
    f("MaxRadian", r.MaxRadian...);
    f("MoveTrack", r.MoveTrack...);
    f("OffsetPoints", r.OffsetPoints...);
    f("IsRandom", r.IsRandom...);
    f("RotationType", r.RotationType...);
    f("RotationAngle", r.RotationAngle...);
    f("MinBizierCount", r.MinBizierCount...);
    f("MaxBizierCount", r.MaxBizierCount...);
  }
};

// Its baked form is a type of its own, BlobSEEarlyWarning. Each reaches into that one too, so it
// must have a member for every name listed here.
template <class Form>
struct SEEarlyWarningRecord {
  Form::Name MaterialResName;
  Form::Position Pos;
  ESkillRange RangeType{};
  Vec4 RangeParams{0};
  host::Color Color{0, 0, 0, 0};
  Vec4 TextureST{0};

  static void Each(auto f, auto&... r) {
    f("MaterialResName", r.MaterialResName...);
    f("Pos", r.Pos...);
    f("RangeType", r.RangeType...);
    f("RangeParams", r.RangeParams...);
    f("Color", r.Color...);
    f("TextureST", r.TextureST...);
  }
};

template <class Form>
struct SEEffectRecord {
  Form::Resource ResName;
  int32_t BuffLayerIndex = 0;  // 0: on every unit
  Form::Position Pos, BigModelPos;
  bool UseBigModelInfo = false;
  // Not zero like its neighbours: a quaternion of four zeros is no valid rotation, so a file that
  // leaves this out gets one that turns nothing.
  Quat LocalRotation = kNoRotation;
  float Scale = 0;
  bool Follow = false, ApplyRotation = false, IsChargeEffect = false, UseArmyRotation = false;
  Form::Hit HitEffect;
  Form::Selection SelectTarget;

  static void Each(auto f, auto&... r) {
    f("ResName", r.ResName...);
    f("BuffLayerIndex", r.BuffLayerIndex...);
    f("Pos", r.Pos...);
    f("BigModelPos", r.BigModelPos...);
    f("UseBigModelInfo", r.UseBigModelInfo...);
    f("LocalRotation", r.LocalRotation...);
    f("Scale", r.Scale...);
    f("Follow", r.Follow...);
    f("ApplyRotation", r.ApplyRotation...);
    f("IsChargeEffect", r.IsChargeEffect...);
    f("UseArmyRotation", r.UseArmyRotation...);
    f("HitEffect", r.HitEffect...);
    f("SelectTarget", r.SelectTarget...);
  }
};

template <class Form>
struct SEConnectEffectRecord {
  // Authored as a plain string, where SEEffectRecord and the bullet's effects have a Resource.
  Form::Name ResName;  // a material
  Form::Position SrcPos, DstPos;
  EExtendShape ExtendShape{};
  int32_t ExtendCount = 0;
  float LineWidth = 0, MoveSpeed = 0;
  float ExtendExtraDuration = 0, ExtendLineWidth = 0, ExtendMoveSpeed = 0;
  Form::Hit HitEffect;

  static void Each(auto f, auto&... r) {
    f("ResName", r.ResName...);
    f("SrcPos", r.SrcPos...);
    f("DstPos", r.DstPos...);
    f("ExtendShape", r.ExtendShape...);
    f("ExtendCount", r.ExtendCount...);
    f("LineWidth", r.LineWidth...);
    f("MoveSpeed", r.MoveSpeed...);
    f("ExtendExtraDuration", r.ExtendExtraDuration...);
    f("ExtendLineWidth", r.ExtendLineWidth...);
    f("ExtendMoveSpeed", r.ExtendMoveSpeed...);
    f("HitEffect", r.HitEffect...);
  }
};

template <class Form>
struct SEScaleRecord {
  // Goes through the baking overload for optional curves, which takes it whether or not the file
  // gave one.
  Form::Curve ScaleCurve;

  static void Each(auto f, auto&... r) { f("ScaleCurve", r.ScaleCurve...); }
};

template <class Form>
struct SEMatEffectRecord {
  int32_t EffectId = 0;
  bool UseUnitColor = false;
  host::Color Color{0, 0, 0, 0};
  // Has its own authored type and so its own baking overload, apart from that for plain curves.
  Form::Float4Curve ParamCurve;

  static void Each(auto f, auto&... r) {
    f("EffectId", r.EffectId...);
    f("UseUnitColor", r.UseUnitColor...);
    f("Color", r.Color...);
    f("ParamCurve", r.ParamCurve...);
  }
};

// Nothing in it depends on Form, yet it has to be a template, because SkillEventData takes a
// template of one type as its Record.
template <class Form>
struct SESoundRecord {
  int32_t ResId = 0;

  static void Each(auto f, auto&... r) { f("ResId", r.ResId...); }
};

}  // namespace ECS::Zarn
