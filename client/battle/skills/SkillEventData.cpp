/*
 * Reads a skill's authored events field by field and bakes them into the form its casters share.
 * Both jobs walk a record's Each: Listed passes one record and hands its fields to a FieldList,
 * while Bake passes the authored and the baked record together and fills the second from the
 * first. An event adds its times to what its record lists.
 */
#include "battle/skills/SkillEventData.h"

#include "ecs/assets/EntityDataCache.h"
#include "host/objects/Fields.h"

namespace ECS::Zarn {
namespace {

template <class T>
concept HasEach = requires(T& record) { T::Each([](const char*, auto&) {}, record); };

// Shows a record's fields to whoever reads or copies them.
template <class Record>
struct Listed {
  void Fields(host::FieldList& f) {
    auto one = [&]<class T>(const char* name, T& field) {
      if constexpr (HasEach<T>) {
        Listed<T> inner{field};
        f(name, inner);
      } else {
        f(name, field);
      }
    };
    Record::Each(one, record);
  }

  Record& record;
};

void Bake(const std::optional<CurveData>& from, Blob<BlobCurve>& to) { to = EntityDataCache::BuildCurve(from); }
void Bake(const std::optional<Float4CurveData>& from, Blob<BlobFloat4Curve>& to) { to = EntityDataCache::BuildFloat4Curve(from); }
void Bake(const std::optional<MotionCurveData>& from, Blob<BlobMotionCurve>& to) { to = EntityDataCache::BuildMotionCurve(from); }
// An empty optional throws here, so the bullet's overload below looks at SrcPos before it bakes.
void Bake(const std::optional<SkillPositionData>& from, BlobSkillPosition& to) { from.value().BuildBlob(to); }

template <class From, class To>
void Bake(const From& from, To& to) {
  // Chooses by shape: a record with Each is walked, a type with its own BuildBlob writes itself,
  // and the rest, such as numbers, is assigned.
  if constexpr (HasEach<From>) From::Each([](const char*, const auto& field, auto& baked) { Bake(field, baked); }, from, to);
  else if constexpr (requires { from.BuildBlob(to); }) from.BuildBlob(to);
  else to = from;
}

// Taken by value, so that the curves of an unused track can be dropped from the copy. Without
// SrcPos the blob keeps its defaults, and a FireCount of 3 bakes to 0. The brackets in Bake<>
// choose the template; a plain call would come back here without end.
void Bake(SEBulletRecord<AuthoredForm> from, BlobSEBullet& to) {
  if (from.TrackType != EMotionTrack::AnimationCurve) from.AnimationCurve = {};
  if (from.SrcPos) Bake<>(from, to);
}

}  // namespace

void SkillPositionData::Fields(host::FieldList& f) {
  f("PosType", PosType);
  f("BindPointName", BindPointName);
  f("Offset", Offset);
}
void SelectTargetData::Fields(host::FieldList& f) { f("Radius", Radius); }
void HittedMotionData::HitBackParams::Fields(host::FieldList& f) {
  f("Dist", Dist);
  f("Duration", Duration);
}
void HittedMotionData::HitFlyParams::Fields(host::FieldList& f) {
  f("Dist", Dist);
  f("Duration", Duration);
  f("Gravity", Gravity);
}
void HittedMotionData::Fields(host::FieldList& f) {
  f("MotionType", MotionType);
  f("HitBack", HitBack);
  f("HitFly", HitFly);
}
void HitEffectData::Fields(host::FieldList& f) {
  f("Motion", Motion);
  f("MatEffect", MatEffect);
}
void SkillEventBaseData::Fields(host::FieldList& f) {
  f("StartTime", StartTime);
  f("EndTime", EndTime);
}

void HittedMotionData::BuildBlob(BlobHittedMotion& blob) const {
  // Resets both sets of parameters, then fills only the one in use: a HitFly with HitBack.Dist 1
  // and HitFly.Dist 2 bakes to 0 and 2.
  blob = {MotionType};
  if (MotionType == EHittedMotion::HitBack) HitBack.BuildBlob(blob.HitBack);
  if (MotionType == EHittedMotion::HitFly) HitFly.BuildBlob(blob.HitFly);
}

template <template <class> class Record, class Params>
void SkillEventData<Record, Params>::Fields(host::FieldList& f) {
  SkillEventBaseData::Fields(f);
  Listed<Record<AuthoredForm>>{*this}.Fields(f);
}

template <template <class> class Record, class Params>
void SkillEventData<Record, Params>::BuildBlob(BlobSkillEvent<Params>& blob) const {
  SkillEventBaseData::BuildBlob(blob);
  // The cast matters for bullets: given the derived type, the template would match better than the
  // bullet overload, whose rules would then be skipped.
  Bake(static_cast<const Record<AuthoredForm>&>(*this), blob.Params);
}

// The header only declares these members, so a new kind needs a line here or it will not link.
template struct SkillEventData<SEAnimationRecord>;
template struct SkillEventData<SEBulletRecord>;
template struct SkillEventData<SESubSkillRecord>;
template struct SkillEventData<SEMotionAttackRecord>;
template struct SkillEventData<SECustomMoveRecord>;
template struct SkillEventData<SEEarlyWarningRecord, BlobSEEarlyWarning>;
template struct SkillEventData<SEEffectRecord>;
template struct SkillEventData<SEConnectEffectRecord>;
template struct SkillEventData<SEScaleRecord>;
template struct SkillEventData<SEMatEffectRecord>;
template struct SkillEventData<SESoundRecord>;

}  // namespace ECS::Zarn
