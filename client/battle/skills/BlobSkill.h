#pragma once
// A skill as all its casters share it: eleven lists of events. Times are seconds from the start of a loop.
#include <string>
#include <vector>

#include "battle/skills/SkillEnums.h"
#include "ecs/assets/AssetRequest.h"
#include "ecs/rendering/MaterialEffect.h"
#include "ecs/world/Math.h"

namespace ECS::Zarn {

enum class EActorOffset : int32_t;
enum class EFormationPosition : int32_t;

struct BlobSkillPosition {
  ESkillPosition PosType{};
  FixedString32 BindPointName;  // a bone
  Vec3 Offset{0};
};

// The radius of an area hit.
struct BlobSelectTarget {
  bool Valid() const { return Radius > 0.001f; }

  float Radius = 0;
};

struct BlobHittedMotion {
  struct HitBackParams {
    float Dist = 0, Duration = 0;  // the unit ends three times as far
  };
  struct HitFlyParams {
    float Dist = 0, Duration = 0, Gravity = 0;
  };
  bool Valid() const { return MotionType != EHittedMotion::None; }

  EHittedMotion MotionType{};
  HitBackParams HitBack;
  HitFlyParams HitFly;
};

struct BlobHitEffect {
  bool Valid() const { return Motion.Valid() || MatEffect.Valid(); }

  BlobHittedMotion Motion;
  BlobMatEffect MatEffect;
};

struct BlobSEAnimation {
  FixedString32 AnimationName;
  float AnimationSpeed = 0;
  bool Loop = false;
};

struct BlobSEBullet {
  struct LineParams {
    ELerpFunction LerpFunction{};
  };
  struct BezierCurveParams {
    Vec2 ControlPointPitchRange{0}, ControlPointRollRange{0};  // degrees
    float ControlPointPosition = 0;                            // a share of the distance
    ELerpFunction LerpFunction{};
  };
  struct ParabolaParams {
    float Gravity = 0;
  };
  struct AnimationCurveParams {
    ELerpFunction LerpFunction{};
    bool TwoCurveRandom = false;
    Blob<BlobCurve> CurveX, CurveXX, CurveY, CurveYY;
  };

  BlobResDesc FlyEffectName, ExplodeEffectName;
  float FlyEffectScale = 0, ExplodeEffectScale = 0;
  BlobSkillPosition SrcPos, DstPos, BigModelDstPos;
  bool UseBigModelDstPosInfo = false;  // unread: a big target always takes BigModelDstPos
  bool DstOffsetUseCasterDir = false;
  bool FollowTarget = false;  // without it, and without bounces, the bullet hits nobody
  int32_t BounceTime = 0;
  float FlySpeed = 0;
  int32_t FireCount = 0;
  Vec3 SrcPosRandRange{0}, DstPosRandRange{0};  // for all but the first bullet
  EMotionTrack TrackType{};
  LineParams Line;
  BezierCurveParams BezierCurve;
  ParabolaParams Parabola;
  AnimationCurveParams AnimationCurve;
  BlobHitEffect HitEffect;
  BlobSelectTarget ExplodeSelectTarget;
};

struct BlobSESubSkill {
  FixedString64 SubSkillName;
  ESubSkillCaster CasterType{};
  EFormationPosition FormationPosition{};  // None: any
  int32_t MaxCastCount = 0;
  bool UnitCast = false;  // else an unseen caster stands in for the unit
  float MaxDelayTime = 0;
};

struct BlobSEMotionAttack {
  Blob<BlobMotionCurve> AttackMotionCurve, BackMotionCurve;  // off the straight line; x in radii of the army
  BlobSelectTarget SelectTarget;
  BlobHitEffect HitEffect;
};

struct BlobSECustomMove {
  EActorMoveTrack MoveType{};
  EActorOffset OffsetType{};
  Blob<BlobCurve> SpeedCurve;
  float MinRadian = 0, MaxRadian = 0;  // how far a sprint bows out, in world units
  EMoveTrack MoveTrack{};
  std::vector<Vec3> OffsetPoints;
  bool IsRandom = false;
  ERotationType RotationType{};
  float RotationAngle = 0;
  int32_t MinBizierCount = 0, MaxBizierCount = 0;
};

struct BlobSEEarlyWarning {
  // A CCreateMesh::EMeshType.
  int32_t GetMeshType() const;
  // Lengths are scaled; angles and texture bands are not.
  Vec4 GetRangeParams(float scale) const;

  FixedString64 MaterialResName;
  BlobSkillPosition Pos;
  ESkillRange RangeType{};
  Vec4 RangeParams{0};
  host::Color Color{0, 0, 0, 0};
  Vec4 TextureST{0};
};

struct BlobSEEffect {
  BlobResDesc ResName;
  int32_t BuffLayerIndex = 0;  // 0: on every unit
  BlobSkillPosition Pos, BigModelPos;
  bool UseBigModelInfo = false;
  Quat LocalRotation = kNoRotation;
  float Scale = 0;
  bool Follow = false, ApplyRotation = false, IsChargeEffect = false, UseArmyRotation = false;
  BlobHitEffect HitEffect;
  BlobSelectTarget SelectTarget;
};

struct BlobSEConnectEffect {
  FixedString64 ResName;  // a material
  BlobSkillPosition SrcPos, DstPos;
  EExtendShape ExtendShape{};
  int32_t ExtendCount = 0;
  float LineWidth = 0, MoveSpeed = 0;
  float ExtendExtraDuration = 0, ExtendLineWidth = 0, ExtendMoveSpeed = 0;
  BlobHitEffect HitEffect;
};

struct BlobSEScale {
  Blob<BlobCurve> ScaleCurve;
};

struct BlobSEMatEffect {
  int32_t EffectId = 0;
  bool UseUnitColor = false;
  host::Color Color{0, 0, 0, 0};
  Blob<BlobFloat4Curve> ParamCurve;
};

struct BlobSESound {
  int32_t ResId = 0;
};

template <class T>
struct BlobSkillEvent {
  float StartTime = 0, EndTime = 0;
  T Params;
};

struct BlobSkill {
  template <class T>
  using List = std::vector<BlobSkillEvent<T>>;

  std::string SkillName;
  float TotalTime = 0;
  bool Continuous = false;
  List<BlobSEAnimation> Animations;
  List<BlobSEBullet> Bullets;
  List<BlobSESubSkill> SubSkills;
  List<BlobSEMotionAttack> MotionAttacks;
  List<BlobSECustomMove> CustomMoves;
  List<BlobSEEarlyWarning> EarlyWarnings;
  List<BlobSEEffect> Effects;
  List<BlobSEConnectEffect> ConnectEffects;
  List<BlobSEScale> Scales;
  List<BlobSEMatEffect> MatEffects;
  List<BlobSESound> Sounds;
};

}  // namespace ECS::Zarn
