/*
 * Builds a skill's shared blob from its asset data and sets casters up to play it. BuildBlob fills
 * the blob's lists and, in step with them, the events that point into those lists by index.
 * AddComponentData then starts the caster's CSkill on the blob and copies the events into the
 * caster's buffers, less the kinds that the settings take away. The blob must have been made by
 * then, or the caster is left unchanged.
 */
#include "battle/skills/SkillData.h"

#include "army/components/CArmy.h"
#include "battle/Milliseconds.h"
#include "battle/skills/CSkill.h"
#include "ecs/world/BattleSettings.h"
#include "engine/core/D.h"

namespace ECS::Zarn {

using host::entities::IdOf, host::entities::TypeId;

REGISTER(SkillData);

namespace {

// The kinds of event that the settings take from a caster.
struct Thinning {
  Thinning(const EntityManager& entities, Entity caster) {
    // A unit's own flag decides for it; the army's is looked at only if the caster isn't a unit. A
    // caster that is neither never counts as foreign.
    const CArmyUnit* unit = entities.Find<CArmyUnit>(caster);
    const CArmy* army = unit ? nullptr : entities.Find<CArmy>(caster);
    bool foreign = unit ? !unit->IsSelfArmyUnit : army && !army->IsSelfArmy;
    plain = foreign && (BattleSettings::SimpleMode() || BattleSettings::IsLowMode());
    // Heroes have a switch of their own; whatever isn't a hero unit, an army included, goes by the
    // one for soldiers.
    effects =
        plain || (unit && unit->IsHero() ? BattleSettings::DisableHeroSkillEffect : BattleSettings::DisableSoldierSkillEffect);
  }

  template <class Kind>
  bool Drops() const {
    // `effects` takes away effects and bullets; `plain` takes early warnings and sounds as well.
    // Other kinds, such as motion attacks and sub-skills, are kept under all settings.
    if constexpr (std::is_same_v<Kind, SEEffect> || std::is_same_v<Kind, SEBullet>) return effects;
    else return plain && (std::is_same_v<Kind, SEEarlyWarning> || std::is_same_v<Kind, SESound>);
  }

  bool plain, effects;
};

// The caster gets all its buffers in one move, so that filling them moves it no more.
template <class... Kinds>
void SetEventBuffers(EntityManager& entities, Entity caster, std::span<const Kinds>... lists) {
  TypeId types[sizeof...(Kinds)];
  size_t present = 0, absent = sizeof...(Kinds);
  // Fills one array from both ends: kinds to add from the front, kinds to remove from the back. If
  // only the first and third of eleven lists have events, their types go to places 0 and 1, the
  // other nine to places 10 down to 2, and the array splits at 2.
  auto place = [&](TypeId type, bool isAbsent) { types[isAbsent ? --absent : present++] = type; };
  (place(IdOf<Kinds>(), lists.empty()), ...);
  entities.ChangeComponents(caster, std::span(types).first(present), std::span(types).subspan(present));
  auto fill = [&](auto list) {
    // Empty lists are skipped, as their buffers went in the change above.
    if (!list.empty()) SkillData::SetEventBuffer(entities, caster, list);
  };
  (fill(lists), ...);
}

}  // namespace

void SkillData::Fields(host::FieldList& f) {
  f("SkillName", SkillName);
  f("TotalTime", TotalTime);
  f("Continuous", Continuous);
  f("Animations", Animations);
  f("Bullets", Bullets);
  f("SubSkills", SubSkills);
  f("MotionAttacks", MotionAttacks);
  f("CustomMoves", CustomMoves);
  f("EarlyWarnings", EarlyWarnings);
  f("Effects", Effects);
  f("ConnectEffects", ConnectEffects);
  f("Scales", Scales);
  f("MatEffects", MatEffects);
  f("Sounds", Sounds);
}

// Uses the same conversion as CSkill's TotalTime, so events and clock can be compared in
// milliseconds.
SkillEvent SkillData::CreateSkillEvent(const SkillEventBaseData& baseData, int32_t index) {
  return {index, SkillMilliseconds(baseData.StartTime), SkillMilliseconds(baseData.EndTime)};
}

template <class Kind, class Data>
void SkillData::BuildList(const std::vector<Data>& list, BlobSkill& blob) {
  // Both lists are cleared, so building again doesn't double the events.
  std::vector<Kind>& events = std::get<std::vector<Kind>>(events_);
  events.clear();
  (blob.*Kind::kList).clear();
  for (const Data& data : list) {
    data.BuildBlob((blob.*Kind::kList).emplace_back());
    // The size before the push is the index of the element just added to the blob's list, starting
    // at 0. The two lists must grow together for this to hold.
    events.push_back({CreateSkillEvent(data, int32_t(events.size()))});
  }
}

void SkillData::BuildBlob(BlobSkill& blob) {
  blob.SkillName = SkillName;
  blob.TotalTime = TotalTime;
  blob.Continuous = Continuous;
  BuildList<SEAnimation>(Animations, blob);
  BuildList<SEBullet>(Bullets, blob);
  BuildList<SESubSkill>(SubSkills, blob);
  BuildList<SEMotionAttack>(MotionAttacks, blob);
  BuildList<SECustomMove>(CustomMoves, blob);
  BuildList<SEEarlyWarning>(EarlyWarnings, blob);
  BuildList<SEEffect>(Effects, blob);
  BuildList<SEConnectEffect>(ConnectEffects, blob);
  BuildList<SEScale>(Scales, blob);
  BuildList<SEMatEffect>(MatEffects, blob);
  BuildList<SESound>(Sounds, blob);
  // Only reports the empty name; the sub-skill stays in the blob and in the events.
  for (const SESubSkillData& sub : SubSkills)
    if (sub.SubSkillName.empty()) VlkGame::D::Error("{0} sub skill name is null", Name());
}

void SkillData::AddComponentData(EntityManager& dstManager, Entity entity, EntityAssetParam) {
  CSkill* skill = dstManager.FindWritable<CSkill>(entity);
  // The caster may have lost its skill while the asset was loading; then it gets no events either.
  if (!skill || !blob_) return;
  // Must come before the buffers are set: that changes the caster's components and can move them,
  // after which `skill` may no longer point to them.
  skill->InitWithData(blob_);
  Thinning thinning(dstManager, entity);
  std::apply(
      [&]<class... Kinds>(const std::vector<Kinds>&... lists) {
        // A kind that is dropped goes in as an empty list, which also removes the buffer that an
        // earlier skill left on the caster.
        SetEventBuffers(dstManager, entity, thinning.Drops<Kinds>() ? std::span<const Kinds>() : std::span(lists)...);
      },
      events_);
}

}  // namespace ECS::Zarn
