/*
 * Builds each kind's authored event from two bases: the times that all kinds have, and the kind's
 * record with AuthoredForm filled in. Fields has to run first to take the values in; BuildBlob
 * then writes them to the blob and leaves the authored event as it was. The smaller structs are
 * parts of those records and bake themselves in the same way.
 */
#pragma once
// A skill's events as its file holds them. What the file leaves out is 0, which mostly means that nothing shows; only a
// rotation is then none. SkillEventRecords.h lists the fields of each kind.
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
  void BuildBlob(BlobHitEffect& blob) const {
    Motion.BuildBlob(blob.Motion);
    MatEffect.BuildBlob(blob.MatEffect);
  }
  void Fields(host::FieldList& f);

  HittedMotionData Motion;
  MatEffectData MatEffect;
};

struct SkillEventBaseData {
  template <class T>
  void BuildBlob(BlobSkillEvent<T>& blob) const {
    // Still seconds in the blob, where a StartTime of 1 stays 1; the caster's SkillEvent is what
    // counts in milliseconds.
    blob.StartTime = StartTime;
    blob.EndTime = EndTime;
  }
  void Fields(host::FieldList& f);

  float StartTime = 0, EndTime = 0;  // seconds
};

// Supplies the type names that the records ask of a Form. The optionals keep a curve or place that
// was left out apart from one that is all zeros; for a bullet's SrcPos that decides whether its
// parameters are baked.
struct AuthoredForm {
  using ShortName = std::string;
  using Name = std::string;
  using Resource = ResDesc;
  using Position = SkillPositionData;
  using OptionalPosition = std::optional<SkillPositionData>;
  using Selection = SelectTargetData;
  using Hit = HitEffectData;
  using Curve = std::optional<CurveData>;
  using Float4Curve = std::optional<Float4CurveData>;
  using MotionCurve = std::optional<MotionCurveData>;
};

// Params is the type the blob holds, by default the same record in BakedForm. A kind baked to
// another type must name it, here and in its instantiation, as SEEarlyWarningData does.
template <template <class> class Record, class Params = Record<BakedForm>>
struct SkillEventData : SkillEventBaseData, Record<AuthoredForm> {
  void BuildBlob(BlobSkillEvent<Params>& blob) const;
  void Fields(host::FieldList& f);
};

using SEAnimationData = SkillEventData<SEAnimationRecord>;
using SEBulletData = SkillEventData<SEBulletRecord>;
using SESubSkillData = SkillEventData<SESubSkillRecord>;
using SEMotionAttackData = SkillEventData<SEMotionAttackRecord>;
using SECustomMoveData = SkillEventData<SECustomMoveRecord>;
using SEEarlyWarningData = SkillEventData<SEEarlyWarningRecord, BlobSEEarlyWarning>;
using SEEffectData = SkillEventData<SEEffectRecord>;
using SEConnectEffectData = SkillEventData<SEConnectEffectRecord>;
using SEScaleData = SkillEventData<SEScaleRecord>;
using SEMatEffectData = SkillEventData<SEMatEffectRecord>;
using SESoundData = SkillEventData<SESoundRecord>;

}  // namespace ECS::Zarn
