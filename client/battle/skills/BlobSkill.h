/*
 * Defines the form of a skill that casters hold through a Blob: its length and, for each kind of
 * event, a list of time spans with their parameters. The record templates take their field types
 * from BakedForm. SkillData fills a BlobSkill, and CSkill points to it while it plays. An event in
 * a caster's buffer carries an index into the list of its kind here, so the order of a list must
 * not change once events have been made from it.
 */
#pragma once
// A skill as all its casters share it: eleven lists of events (SkillEventRecords.h). Times are seconds from the start of a loop.
#include <string>
#include <vector>

#include "battle/skills/SkillEventRecords.h"
#include "ecs/assets/AssetRequest.h"
#include "ecs/rendering/MaterialEffect.h"

namespace ECS::Zarn {

struct BlobSkillPosition {
  ESkillPosition PosType{};
  FixedString32 BindPointName;  // a bone
  Vec3 Offset{0};
};

// The radius of an area hit.
struct BlobSelectTarget {
  // A radius of 0.001 or less counts as no area at all.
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
  // A default motion is not valid, because None is the zero value that MotionType starts with.
  bool Valid() const { return MotionType != EHittedMotion::None; }

  EHittedMotion MotionType{};
  HitBackParams HitBack;
  HitFlyParams HitFly;
};

struct BlobHitEffect {
  // Either half is enough: a hit may change only the material and leave the unit where it is.
  bool Valid() const { return Motion.Valid() || MatEffect.Valid(); }

  BlobHittedMotion Motion;
  BlobMatEffect MatEffect;
};

// Names the concrete type for each kind of field in the records. Curves are held through Blob,
// while positions, selections and hits lie in the record itself.
struct BakedForm {
  using ShortName = FixedString32;
  using Name = FixedString64;
  using Resource = BlobResDesc;
  using Position = BlobSkillPosition;
  using OptionalPosition = BlobSkillPosition;
  using Selection = BlobSelectTarget;
  using Hit = BlobHitEffect;
  using Curve = Blob<BlobCurve>;
  using Float4Curve = Blob<BlobFloat4Curve>;
  using MotionCurve = Blob<BlobMotionCurve>;
};

using BlobSEAnimation = SEAnimationRecord<BakedForm>;
using BlobSEBullet = SEBulletRecord<BakedForm>;
using BlobSESubSkill = SESubSkillRecord<BakedForm>;
using BlobSEMotionAttack = SEMotionAttackRecord<BakedForm>;
using BlobSECustomMove = SECustomMoveRecord<BakedForm>;
using BlobSEEffect = SEEffectRecord<BakedForm>;
using BlobSEConnectEffect = SEConnectEffectRecord<BakedForm>;
using BlobSEScale = SEScaleRecord<BakedForm>;
using BlobSEMatEffect = SEMatEffectRecord<BakedForm>;
using BlobSESound = SESoundRecord<BakedForm>;

struct BlobSEEarlyWarning : SEEarlyWarningRecord<BakedForm> {
  // A CCreateMesh::EMeshType.
  int32_t GetMeshType() const;
  // Lengths are scaled; angles and texture bands are not.
  Vec4 GetRangeParams(float scale) const;
};

template <class T>
struct BlobSkillEvent {
  // In seconds; the matching SkillEvent holds the same span in milliseconds.
  float StartTime = 0, EndTime = 0;
  T Params;
};

struct BlobSkill {
  template <class T>
  using List = std::vector<BlobSkillEvent<T>>;

  std::string SkillName;
  float TotalTime = 0;
  bool Continuous = false;
  // Each list runs in step with the events that SkillData builds for that kind: the event with
  // index 3 takes its parameters from element 3.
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
