/*
 * Turns a UnitInfo into the config that jobs read, with parsed skills and with timers sorted by
 * army state, and caches it by unit id. A config is not changed once it is handed out: a new march
 * skill goes into a copy that takes its place in the cache. Holders of the older one keep it, even
 * over a Clear.
 */
#include "army/data/UnitConfig.h"

#include <unordered_map>

#include "army/data/UnitInfo.h"
#include "engine/core/AtRestart.h"
#include "host/entities/Xorshift.h"

namespace ECS::Zarn {
namespace {

std::unordered_map<int64_t, Blob<BlobUnitConfig>> units;

// Half a second gives 500. Negative times and NaN give 0, and the cap at 4e9 keeps the result
// within 32 bits, as converting a larger float would be undefined.
uint32_t Milliseconds(float seconds) { return seconds > 0 ? uint32_t(std::min(seconds * 1000, 4e9f)) : 0; }

}  // namespace

void BlobTimingSkill::Build(std::span<const AIDriveData> datas) {
  Timers.clear();
  for (const AIDriveData& data : datas)
    Timers.push_back(
        {Milliseconds(data.firstTime), data.isLoop, {Milliseconds(data.minSpaceTime), Milliseconds(data.maxSpaceTime)}});
}

Blob<BlobUnitConfig> BlobUnitConfig::Create(const UnitInfo& info) {
  auto blob = std::make_shared<BlobUnitConfig>();
  blob->UnitId = info.unitId;
  for (const std::string& skill : info.Skills) blob->Skills.push_back(Skill::Parse(skill));
  if (!info.HMarchSkill.empty()) blob->MarchSkill = Skill::Parse(info.HMarchSkill);
  std::vector<AIDriveData> datas;
  for (size_t state = 0; state < blob->TimingSkills.size(); ++state) {
    datas.clear();
    // Null entries are skipped, and a state beyond the array matches no round of the loop.
    for (const auto& data : info.aIDriveDatas)
      if (data && size_t(data->state) == state) datas.push_back(*data);
    blob->TimingSkills[state].Build(datas);
  }
  return blob;
}

std::span<const BlobTimingSkill::Timer> BlobUnitConfig::Timers(EArmyState armyState, bool inFighting) const {
  // Fighting overrides the army's own state, so a moving army in a fight uses the timers of Fight.
  // The span points into this config and is valid only as long as it lives.
  auto state = size_t(inFighting ? EArmyState::Fight : armyState);
  if (state >= TimingSkills.size()) return {};
  return TimingSkills[state].Timers;
}

const BlobUnitConfig::Skill& BlobUnitConfig::RandomSkill(Xorshift& rand) const {
  return Skills.at(rand.NextInt(int(Skills.size())));
}

const BlobTimingSkill::Timer& BlobUnitConfig::RandomTimingSkill(Xorshift& rand, EArmyState armyState, bool inFighting) const {
  auto timers = Timers(armyState, inFighting);
  // The index into the span is unchecked, so HasTimingSkill must have been true for the same state
  // and fighting flag.
  return timers[rand.NextInt(int(timers.size()))];
}

EUSAnimation BlobUnitConfig::GetAnimationType(EArmyState armyState, bool inFighting) {
  switch (armyState) {
    // Death is the one state that looks the same in and out of a fight without being a fight
    // itself; Move and the default both depend on `inFighting`.
    case EArmyState::Move: return inFighting ? EUSAnimation::moveattack : EUSAnimation::run;
    case EArmyState::Fight: return EUSAnimation::skill;
    case EArmyState::Death: return EUSAnimation::die;
    default: return inFighting ? EUSAnimation::skill : EUSAnimation::idle;
  }
}

Blob<BlobUnitConfig> UnitConfigCache::GetOrAddUnitConfig(const UnitInfo& info) {
  auto& config = units[info.unitId];
  if (!config) config = BlobUnitConfig::Create(info);
  // An empty name keeps the march skill that is there, and the same name keeps the same blob. On
  // the first use Create has set it already, so no copy is made.
  if (const auto skill = BlobUnitConfig::Skill::Parse(info.HMarchSkill);
      !skill.Name.IsEmpty() && !(config->MarchSkill && config->MarchSkill->Name == skill.Name)) {
    auto marching = std::make_shared<BlobUnitConfig>(*config);
    marching->MarchSkill = skill;
    config = std::move(marching);
  }
  return config;
}

Blob<BlobUnitConfig> UnitConfigCache::GetUnitConfig(int32_t unitId) {
  auto found = units.find(unitId);
  return found == units.end() ? nullptr : found->second;
}

void UnitConfigCache::Clear() { units.clear(); }
static const VlkGame::AtRestart renewUnits(&UnitConfigCache::Clear);

}  // namespace ECS::Zarn
