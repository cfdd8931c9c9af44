#pragma once
// The firing loop of all eleven kinds of event. A kind's system supplies what happens:
//
//   class SSEScale : public SkillEventSystem<SSEScale, SEScale, CBattleUnit, Scale> {   the casters have these too
//    public:
//     struct SkillJob : SkillEventJob {
//       void Start(const Cast& cast, const BlobSEScale& data);
//       void End(const Cast& cast);                                                     where the end does anything
//     };
//   };
//   REGISTER_SYSTEM(SSEScale, .group = "SkillEventSystemGroup");
#include "army/components/CBattleUnit.h"
#include "battle/BattleJob.h"
#include "battle/skills/SkillHelper.h"

namespace ECS::Zarn {

// An event at the moment when it fires.
struct Cast {
  Entity caster;
  const CSkill& skill;
  const SkillEvent& event;
};

struct SkillEventJob : BattleJob {
  // Whether the skill's events of this kind aren't even looked at.
  static bool Skips(const CSkill&) { return false; }
  void End(const Cast&) {}

  const CBattleUnit& UnitOf(const Cast& cast) const { return entities.Read<CBattleUnit>(cast.caster); }

  bool postponeRest = false;  // a start leaves its caster's further events to the next update
};

template <class Self, class Kind, class... Needs>
class SkillEventSystem : public System {
 protected:
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CSkill, Kind, Needs...>()); }
  // Most casters cost two comparisons.
  void OnUpdate() override { RunJob<Walk>(query_, Entities(), Query::kParallelFrom * 8); }

 private:
  struct Walk {
    void Execute(Chunk& chunk) {
      typename Self::SkillJob job{{batch}};
      const CSkill* skills = chunk.Read<CSkill>();
      auto buffers = chunk.WriteBuffers<Kind>();
      for (int row = 0, count = chunk.Count(); row < count; ++row) {
        const CSkill& skill = skills[row];
        if (job.Skips(skill)) continue;
        for (Kind& element : buffers[row]) {
          bool start, end;
          SkillHelper::CheckSkillEvent(skill, element.Event, start, end);
          if (!start && !end) [[likely]]
            continue;
          Cast cast{chunk.Entities()[row], skill, element.Event};
          if (start) job.Start(cast, ((*skill.Data).*Kind::kList).at(element.Event.EventIndex).Params);
          else job.End(cast);
          if (std::exchange(job.postponeRest, false)) break;
        }
      }
    }

    BattleJob batch;
  };

  Query query_;
};

}  // namespace ECS::Zarn
