#pragma once
// A skill's events as its file holds them. What the file leaves out is 0, which mostly means that nothing shows; only a
// rotation is then none. BlobSkill.h tells what the fields mean.
#include <optional>

#include "army/data/ArmyEnums.h"
#include "battle/skills/BlobSkill.h"
#include "ecs/assets/Records.h"

namespace ECS::Zarn {

struct SkillPositionData {
  SkillPositionData Clone() const { return *this; }
  void BuildBlob(BlobSkillPosition& blob) const { blob = {PosType, BindPointName, Offset}; }
  void Fields(host::FieldList& f);

  ESkillPosition PosType{};
  std::string BindPointName;
  Vec3 Offset{0};
};

struct SelectTargetData {
  void BuildBlob(BlobSelectTarget& blob) const { blob = {Radius}; }
  void Fields(host::FieldList& f);

  float Radius = 0;
};

struct HittedMotionData {
  struct HitBackParams {
    void BuildBlob(BlobHittedMotion::HitBackParams& blob) const { blob = {Dist, Duration}; }
    void Fields(host::FieldList& f);
    float Dist = 0, Duration = 0;
  };
  struct HitFlyParams {
    void BuildBlob(BlobHittedMotion::HitFlyParams& blob) const { blob = {Dist, Duration, Gravity}; }
    void Fields(host::FieldList& f);
    float Dist = 0, Duration = 0, Gravity = 0;
  };
  void BuildBlob(BlobHittedMotion& blob) const;
  void Fields(host::FieldList& f);

  EHittedMotion MotionType{};
  HitBackParams HitBack;
  HitFlyParams HitFly;
};

struct HitEffectData {
  void BuildBlob(BlobHitEffect& blob) const { Motion.BuildBlob(blob.Motion), MatEffect.BuildBlob(blob.MatEffect); }
  void Fields(host::FieldList& f);

  HittedMotionData Motion;
  MatEffectData MatEffect;
};

struct SkillEventBaseData {
  template <class T>
  void BuildBlob(BlobSkillEvent<T>& blob) const {
    blob.StartTime = StartTime, blob.EndTime = EndTime;
  }
  void Fields(host::FieldList& f);

  float StartTime = 0, EndTime = 0;  // seconds
};

struct SEAnimationData : SkillEventBaseData {
  void BuildBlob(BlobSkillEvent<BlobSEAnimation>& blob) const;
  void Fields(host::FieldList& f);

  std::string AnimationName;
  float AnimationSpeed = 0;
  bool Loop = false;
};

struct SEBulletData : SkillEventBaseData {
  struct LineParams : BlobSEBullet::LineParams {
    void Fields(host::FieldList& f);
  };
  struct BezierCurveParams : BlobSEBullet::BezierCurveParams {
    void Fields(host::FieldList& f);
  };
  struct ParabolaParams : BlobSEBullet::ParabolaParams {
    void Fields(host::FieldList& f);
  };
  struct AnimationCurveParams {
    void Fields(host::FieldList& f);
    ELerpFunction LerpFunction{};
    bool TwoCurveRandom = false;
    std::optional<CurveData> CurveX, CurveXX, CurveY, CurveYY;
  };
  void BuildBlob(BlobSkillEvent<BlobSEBullet>& blob) const;
  void Fields(host::FieldList& f);

  ResDesc FlyEffectName, ExplodeEffectName;
  float FlyEffectScale = 0, ExplodeEffectScale = 0;
  std::optional<SkillPositionData> SrcPos;  // without it the event fires nothing
  SkillPositionData DstPos, BigModelDstPos;
  bool UseBigModelDstPosInfo = false, DstOffsetUseCasterDir = false, FollowTarget = false;
  int32_t BounceTime = 0;
  float FlySpeed = 0;
  int32_t FireCount = 0;
  Vec3 SrcPosRandRange{0}, DstPosRandRange{0};
  EMotionTrack TrackType{};
  LineParams Line;
  BezierCurveParams BezierCurve;
  ParabolaParams Parabola;
  AnimationCurveParams AnimationCurve;
  HitEffectData HitEffect;
  SelectTargetData ExplodeSelectTarget;
};

struct SESubSkillData : SkillEventBaseData {
  void BuildBlob(BlobSkillEvent<BlobSESubSkill>& blob) const;
  void Fields(host::FieldList& f);

  std::string SubSkillName;
  ESubSkillCaster CasterType{};
  EFormationPosition FormationPosition{};
  int32_t MaxCastCount = 0;
  bool UnitCast = false;
  float MaxDelayTime = 0;
};

struct SEMotionAttackData : SkillEventBaseData {
  void BuildBlob(BlobSkillEvent<BlobSEMotionAttack>& blob) const;
  void Fields(host::FieldList& f);

  std::optional<MotionCurveData> AttackMotionCurve, BackMotionCurve;
  SelectTargetData SelectTarget;
  HitEffectData HitEffect;
};

struct SECustomMoveData : SkillEventBaseData {
  void BuildBlob(BlobSkillEvent<BlobSECustomMove>& blob) const;
  void Fields(host::FieldList& f);

  EActorMoveTrack MoveType{};
  EActorOffset OffsetType{};
  std::optional<CurveData> SpeedCurve;
  float MinRadian = 0, MaxRadian = 0;
  EMoveTrack MoveTrack{};
  std::vector<Vec3> OffsetPoints;
  bool IsRandom = false;
  ERotationType RotationType{};
  float RotationAngle = 0;
  int32_t MinBizierCount = 0, MaxBizierCount = 0;
};

struct SEEarlyWarningData : SkillEventBaseData {
  void BuildBlob(BlobSkillEvent<BlobSEEarlyWarning>& blob) const;
  void Fields(host::FieldList& f);

  std::string MaterialResName;
  SkillPositionData Pos;
  ESkillRange RangeType{};
  Vec4 RangeParams{0};
  host::Color Color{0, 0, 0, 0};
  Vec4 TextureST{0};
};

struct SEEffectData : SkillEventBaseData {
  void BuildBlob(BlobSkillEvent<BlobSEEffect>& blob) const;
  void Fields(host::FieldList& f);

  ResDesc ResName;
  int32_t BuffLayerIndex = 0;
  SkillPositionData Pos, BigModelPos;
  bool UseBigModelInfo = false;
  Quat LocalRotation = kNoRotation;
  float Scale = 0;
  bool Follow = false, ApplyRotation = false, IsChargeEffect = false, UseArmyRotation = false;
  HitEffectData HitEffect;
  SelectTargetData SelectTarget;
};

struct SEConnectEffectData : SkillEventBaseData {
  void BuildBlob(BlobSkillEvent<BlobSEConnectEffect>& blob) const;
  void Fields(host::FieldList& f);

  std::string ResName;
  SkillPositionData SrcPos, DstPos;
  EExtendShape ExtendShape{};
  int32_t ExtendCount = 0;
  float LineWidth = 0, MoveSpeed = 0;
  float ExtendExtraDuration = 0, ExtendLineWidth = 0, ExtendMoveSpeed = 0;
  HitEffectData HitEffect;
};

struct SEScaleData : SkillEventBaseData {
  void BuildBlob(BlobSkillEvent<BlobSEScale>& blob) const;
  void Fields(host::FieldList& f);

  std::optional<CurveData> ScaleCurve;
};

struct SEMatEffectData : SkillEventBaseData {
  void BuildBlob(BlobSkillEvent<BlobSEMatEffect>& blob) const;
  void Fields(host::FieldList& f);

  int32_t EffectId = 0;
  bool UseUnitColor = false;
  host::Color Color{0, 0, 0, 0};
  std::optional<Float4CurveData> ParamCurve;
};

struct SESoundData : SkillEventBaseData {
  void BuildBlob(BlobSkillEvent<BlobSESound>& blob) const;
  void Fields(host::FieldList& f);

  int32_t ResId = 0;
};

}  // namespace ECS::Zarn
