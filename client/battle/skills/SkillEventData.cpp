#include "battle/skills/SkillEventData.h"

#include "ecs/assets/EntityDataCache.h"
#include "host/objects/Fields.h"

namespace ECS::Zarn {
namespace {

template <class Result, class Data>
Result Baked(const Data& data) {
  Result blob;
  return data.BuildBlob(blob), blob;
}
BlobSkillPosition Bake(const SkillPositionData& data) { return Baked<BlobSkillPosition>(data); }
BlobSelectTarget Bake(const SelectTargetData& data) { return Baked<BlobSelectTarget>(data); }
BlobHitEffect Bake(const HitEffectData& data) { return Baked<BlobHitEffect>(data); }
BlobResDesc Bake(const ResDesc& data) { return data.CreateBlob(); }
Blob<BlobCurve> Bake(const std::optional<CurveData>& data) { return EntityDataCache::BuildCurve(data); }
Blob<BlobFloat4Curve> Bake(const std::optional<Float4CurveData>& data) { return EntityDataCache::BuildFloat4Curve(data); }
Blob<BlobMotionCurve> Bake(const std::optional<MotionCurveData>& data) { return EntityDataCache::BuildMotionCurve(data); }

}  // namespace

void SkillPositionData::Fields(host::FieldList& f) {
  f("PosType", PosType), f("BindPointName", BindPointName), f("Offset", Offset);
}
void SelectTargetData::Fields(host::FieldList& f) { f("Radius", Radius); }
void HittedMotionData::HitBackParams::Fields(host::FieldList& f) { f("Dist", Dist), f("Duration", Duration); }
void HittedMotionData::HitFlyParams::Fields(host::FieldList& f) { f("Dist", Dist), f("Duration", Duration), f("Gravity", Gravity); }
void HittedMotionData::Fields(host::FieldList& f) { f("MotionType", MotionType), f("HitBack", HitBack), f("HitFly", HitFly); }
void HitEffectData::Fields(host::FieldList& f) { f("Motion", Motion), f("MatEffect", MatEffect); }
void SkillEventBaseData::Fields(host::FieldList& f) { f("StartTime", StartTime), f("EndTime", EndTime); }

void HittedMotionData::BuildBlob(BlobHittedMotion& blob) const {
  blob = {MotionType};
  if (MotionType == EHittedMotion::HitBack) HitBack.BuildBlob(blob.HitBack);
  if (MotionType == EHittedMotion::HitFly) HitFly.BuildBlob(blob.HitFly);
}

void SEAnimationData::Fields(host::FieldList& f) {
  SkillEventBaseData::Fields(f);
  f("AnimationName", AnimationName), f("AnimationSpeed", AnimationSpeed), f("Loop", Loop);
}

void SEAnimationData::BuildBlob(BlobSkillEvent<BlobSEAnimation>& blob) const {
  SkillEventBaseData::BuildBlob(blob);
  blob.Params = {AnimationName, AnimationSpeed, Loop};
}

void SEBulletData::LineParams::Fields(host::FieldList& f) { f("LerpFunction", LerpFunction); }
void SEBulletData::BezierCurveParams::Fields(host::FieldList& f) {
  f("ControlPointPitchRange", ControlPointPitchRange), f("ControlPointRollRange", ControlPointRollRange);
  f("ControlPointPosition", ControlPointPosition), f("LerpFunction", LerpFunction);
}
void SEBulletData::ParabolaParams::Fields(host::FieldList& f) { f("Gravity", Gravity); }
void SEBulletData::AnimationCurveParams::Fields(host::FieldList& f) {
  f("LerpFunction", LerpFunction), f("TwoCurveRandom", TwoCurveRandom), f("CurveX", CurveX), f("CurveXX", CurveXX);
  f("CurveY", CurveY), f("CurveYY", CurveYY);
}

void SEBulletData::Fields(host::FieldList& f) {
  SkillEventBaseData::Fields(f);
  f("FlyEffectName", FlyEffectName), f("ExplodeEffectName", ExplodeEffectName), f("FlyEffectScale", FlyEffectScale);
  f("ExplodeEffectScale", ExplodeEffectScale), f("SrcPos", SrcPos), f("DstPos", DstPos), f("BigModelDstPos", BigModelDstPos);
  f("UseBigModelDstPosInfo", UseBigModelDstPosInfo), f("DstOffsetUseCasterDir", DstOffsetUseCasterDir);
  f("FollowTarget", FollowTarget), f("BounceTime", BounceTime), f("FlySpeed", FlySpeed), f("FireCount", FireCount);
  f("SrcPosRandRange", SrcPosRandRange), f("DstPosRandRange", DstPosRandRange), f("TrackType", TrackType), f("Line", Line);
  f("BezierCurve", BezierCurve), f("Parabola", Parabola), f("AnimationCurve", AnimationCurve), f("HitEffect", HitEffect);
  f("ExplodeSelectTarget", ExplodeSelectTarget);
}

void SEBulletData::BuildBlob(BlobSkillEvent<BlobSEBullet>& blob) const {
  SkillEventBaseData::BuildBlob(blob);
  if (!SrcPos) return;
  BlobSEBullet::AnimationCurveParams curves;
  if (const AnimationCurveParams& own = AnimationCurve; TrackType == EMotionTrack::AnimationCurve)
    curves = {own.LerpFunction, own.TwoCurveRandom, Bake(own.CurveX), Bake(own.CurveXX), Bake(own.CurveY), Bake(own.CurveYY)};
  blob.Params = {Bake(FlyEffectName),
                 Bake(ExplodeEffectName),
                 FlyEffectScale,
                 ExplodeEffectScale,
                 Bake(*SrcPos),
                 Bake(DstPos),
                 Bake(BigModelDstPos),
                 UseBigModelDstPosInfo,
                 DstOffsetUseCasterDir,
                 FollowTarget,
                 BounceTime,
                 FlySpeed,
                 FireCount,
                 SrcPosRandRange,
                 DstPosRandRange,
                 TrackType,
                 Line,
                 BezierCurve,
                 Parabola,
                 curves,
                 Bake(HitEffect),
                 Bake(ExplodeSelectTarget)};
}

void SESubSkillData::Fields(host::FieldList& f) {
  SkillEventBaseData::Fields(f);
  f("SubSkillName", SubSkillName), f("CasterType", CasterType), f("FormationPosition", FormationPosition);
  f("MaxCastCount", MaxCastCount), f("UnitCast", UnitCast), f("MaxDelayTime", MaxDelayTime);
}

void SESubSkillData::BuildBlob(BlobSkillEvent<BlobSESubSkill>& blob) const {
  SkillEventBaseData::BuildBlob(blob);
  blob.Params = {SubSkillName, CasterType, FormationPosition, MaxCastCount, UnitCast, MaxDelayTime};
}

void SEMotionAttackData::Fields(host::FieldList& f) {
  SkillEventBaseData::Fields(f);
  f("AttackMotionCurve", AttackMotionCurve), f("BackMotionCurve", BackMotionCurve), f("SelectTarget", SelectTarget);
  f("HitEffect", HitEffect);
}

void SEMotionAttackData::BuildBlob(BlobSkillEvent<BlobSEMotionAttack>& blob) const {
  SkillEventBaseData::BuildBlob(blob);
  blob.Params = {Bake(AttackMotionCurve), Bake(BackMotionCurve), Bake(SelectTarget), Bake(HitEffect)};
}

void SECustomMoveData::Fields(host::FieldList& f) {
  SkillEventBaseData::Fields(f);
  f("MoveType", MoveType), f("OffsetType", OffsetType), f("SpeedCurve", SpeedCurve), f("MinRadian", MinRadian);
  f("MaxRadian", MaxRadian), f("MoveTrack", MoveTrack), f("OffsetPoints", OffsetPoints), f("IsRandom", IsRandom);
  f("RotationType", RotationType), f("RotationAngle", RotationAngle), f("MinBizierCount", MinBizierCount);
  f("MaxBizierCount", MaxBizierCount);
}

void SECustomMoveData::BuildBlob(BlobSkillEvent<BlobSECustomMove>& blob) const {
  SkillEventBaseData::BuildBlob(blob);
  blob.Params = {MoveType,     OffsetType, Bake(SpeedCurve), MinRadian,     MaxRadian,      MoveTrack,
                 OffsetPoints, IsRandom,   RotationType,     RotationAngle, MinBizierCount, MaxBizierCount};
}

void SEEarlyWarningData::Fields(host::FieldList& f) {
  SkillEventBaseData::Fields(f);
  f("MaterialResName", MaterialResName), f("Pos", Pos), f("RangeType", RangeType), f("RangeParams", RangeParams);
  f("Color", Color), f("TextureST", TextureST);
}

void SEEarlyWarningData::BuildBlob(BlobSkillEvent<BlobSEEarlyWarning>& blob) const {
  SkillEventBaseData::BuildBlob(blob);
  blob.Params = {MaterialResName, Bake(Pos), RangeType, RangeParams, Color, TextureST};
}

void SEEffectData::Fields(host::FieldList& f) {
  SkillEventBaseData::Fields(f);
  f("ResName", ResName), f("BuffLayerIndex", BuffLayerIndex), f("Pos", Pos), f("BigModelPos", BigModelPos);
  f("UseBigModelInfo", UseBigModelInfo), f("LocalRotation", LocalRotation), f("Scale", Scale), f("Follow", Follow);
  f("ApplyRotation", ApplyRotation), f("IsChargeEffect", IsChargeEffect), f("UseArmyRotation", UseArmyRotation);
  f("HitEffect", HitEffect), f("SelectTarget", SelectTarget);
}

void SEEffectData::BuildBlob(BlobSkillEvent<BlobSEEffect>& blob) const {
  SkillEventBaseData::BuildBlob(blob);
  blob.Params = {Bake(ResName), BuffLayerIndex, Bake(Pos),      Bake(BigModelPos), UseBigModelInfo, LocalRotation,     Scale,
                 Follow,        ApplyRotation,  IsChargeEffect, UseArmyRotation,   Bake(HitEffect), Bake(SelectTarget)};
}

void SEConnectEffectData::Fields(host::FieldList& f) {
  SkillEventBaseData::Fields(f);
  f("ResName", ResName), f("SrcPos", SrcPos), f("DstPos", DstPos), f("ExtendShape", ExtendShape), f("ExtendCount", ExtendCount);
  f("LineWidth", LineWidth), f("MoveSpeed", MoveSpeed), f("ExtendExtraDuration", ExtendExtraDuration);
  f("ExtendLineWidth", ExtendLineWidth), f("ExtendMoveSpeed", ExtendMoveSpeed), f("HitEffect", HitEffect);
}

void SEConnectEffectData::BuildBlob(BlobSkillEvent<BlobSEConnectEffect>& blob) const {
  SkillEventBaseData::BuildBlob(blob);
  blob.Params = {ResName,   Bake(SrcPos),        Bake(DstPos),    ExtendShape,     ExtendCount,    LineWidth,
                 MoveSpeed, ExtendExtraDuration, ExtendLineWidth, ExtendMoveSpeed, Bake(HitEffect)};
}

void SEScaleData::Fields(host::FieldList& f) {
  SkillEventBaseData::Fields(f);
  f("ScaleCurve", ScaleCurve);
}

void SEScaleData::BuildBlob(BlobSkillEvent<BlobSEScale>& blob) const {
  SkillEventBaseData::BuildBlob(blob);
  blob.Params = {Bake(ScaleCurve)};
}

void SEMatEffectData::Fields(host::FieldList& f) {
  SkillEventBaseData::Fields(f);
  f("EffectId", EffectId), f("UseUnitColor", UseUnitColor), f("Color", Color), f("ParamCurve", ParamCurve);
}

void SEMatEffectData::BuildBlob(BlobSkillEvent<BlobSEMatEffect>& blob) const {
  SkillEventBaseData::BuildBlob(blob);
  blob.Params = {EffectId, UseUnitColor, Color, Bake(ParamCurve)};
}

void SESoundData::Fields(host::FieldList& f) {
  SkillEventBaseData::Fields(f);
  f("ResId", ResId);
}

void SESoundData::BuildBlob(BlobSkillEvent<BlobSESound>& blob) const {
  SkillEventBaseData::BuildBlob(blob);
  blob.Params = {ResId};
}

}  // namespace ECS::Zarn
