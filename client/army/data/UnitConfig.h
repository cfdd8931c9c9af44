#pragma once
// The skills of a kind of unit, in the form in which jobs read them.
#include <array>
#include <optional>
#include <span>
#include <vector>

#include "army/data/ArmyEnums.h"

namespace ECS::Zarn {

struct AIDriveData;
struct UnitInfo;

enum class EUSAnimation : int32_t { idle, run, moveattack, skill, die };

struct BlobTimingSkill {
  // In milliseconds.
  struct Timer {
    uint32_t FirstTimeDelay = 0;
    bool Loop = false;
    glm::uvec2 IntervalRange{0};
  };
  void Build(std::span<const AIDriveData> datas);

  std::vector<Timer> Timers;
};

struct BlobUnitConfig {
  struct Skill {
    // A name that doesn't end in ".asset" is that of a clip.
    static Skill Parse(std::string_view skillName) { return {skillName, !skillName.ends_with(".asset")}; }

    FixedString64 Name;
    bool IsAnimation = false;
  };

  // A behaviour for none of the five states is left out.
  static Blob<BlobUnitConfig> Create(const UnitInfo& info);

  bool HasSkill() const { return !Skills.empty(); }
  bool HasTimingSkill(EArmyState armyState, bool inFighting) const { return !Timers(armyState, inFighting).empty(); }
  // Only where it has one.
  const Skill& RandomSkill(Xorshift& rand) const;
  const BlobTimingSkill::Timer& RandomTimingSkill(Xorshift& rand, EArmyState armyState, bool inFighting) const;
  static EUSAnimation GetAnimationType(EArmyState armyState, bool inFighting);

  int64_t UnitId = 0;
  std::vector<Skill> Skills;
  std::array<BlobTimingSkill, size_t(EArmyState::End)> TimingSkills;
  std::optional<Skill> MarchSkill;

 private:
  std::span<const BlobTimingSkill::Timer> Timers(EArmyState armyState, bool inFighting) const;
};

// The first use of an id fixes its skills: later changes of the UnitInfo don't reach them. Only the march skill may come later,
// since battles and monsters show the same units without one. Main thread only.
struct UnitConfigCache {
  static Blob<BlobUnitConfig> GetOrAddUnitConfig(const UnitInfo& info);
  static Blob<BlobUnitConfig> GetUnitConfig(int32_t unitId);
  static void Clear();
};

}  // namespace ECS::Zarn
