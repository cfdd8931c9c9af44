/*
 * Counts down timers on units and casts one of a unit's skills whenever its timer runs out. In
 * each update the job takes the timer from units whose config has no timed skill for the army's
 * present state, passes over busy units, arms timers that aren't running, and counts the others
 * on. Fire casts the skill, may turn the unit to its target, and either draws the next interval or
 * leaves the timer to be armed anew. The job runs only out of home or while RTS is being played.
 */
#include "army/components/ArmyMoves.h"
#include "army/components/CArmy.h"
#include "army/components/CBattleUnit.h"
#include "battle/BattleJob.h"
#include "battle/Milliseconds.h"
#include "battle/combat/CDead.h"
#include "battle/skills/CTimingPlaySkill.h"
#include "battle/skills/SkillHelper.h"
#include "ecs/world/BattleSettings.h"

namespace ECS::Zarn {

// Units cast of their own accord, on the timers that their kind has for their army's state.
class STimingPlaySkill : public System {
  struct TimingJob : BattleJob {
    // Milliseconds. Apart from the first cast after arming, which may come after as little as
    // MinFirstPlay, no interval is shorter than MinInterval.
    static constexpr uint32_t MinInterval = 500, MinFirstPlay = 100;
    static constexpr float kTurnTime = 0.2f;

    void Execute(Chunk& chunk) {
      CTimingPlaySkill* timers = chunk.Write<CTimingPlaySkill>();
      const CArmyUnit* units = chunk.Read<CArmyUnit>();
      const CBattleUnit* battleUnits = chunk.Read<CBattleUnit>();
      const CPlaySpeed* speeds = chunk.Read<CPlaySpeed>();
      // All entities of a chunk have the same components, so one look serves every row.
      bool busy = chunk.Has<CSkill>() || chunk.Has<CPlaySkillAnimation>();
      MillisecondStep clock(WorldDeltaTime());
      for (int row = 0; row < chunk.Count(); ++row) {
        const CArmy* army = entities.Find<CArmy>(battleUnits[row].Army);
        // Without its army the unit's state is unknown, so the timer is neither counted nor
        // removed.
        if (!army) continue;
        Entity unit = chunk.Entities()[row];
        const BlobUnitConfig* config = units[row].Config.get();
        // Tested before `busy`, so a unit loses its timer even in the middle of a skill once the
        // army's state no longer allows it.
        if (!config || !config->HasTimingSkill(army->State, army->InFighting) || !config->HasSkill()) {
          Stop(unit);
          continue;
        }
        if (busy) continue;
        CTimingPlaySkill& timer = timers[row];
        const CPlaySpeed* speed = speeds ? speeds + row : nullptr;
        // A timer armed here also counts this update's step, on the line below.
        if (!timer.Running) Arm(timer, config->RandomTimingSkill(rand, army->State, army->InFighting));
        if ((timer.ElapsedTime += clock.At(speed)) > timer.Interval)
          Fire(unit, timer, units[row], battleUnits[row].TargetUnit, *army, PaceOf(speed));
      }
    }

    void Stop(Entity unit) const { Out().RemoveComponent<CTimingPlaySkill>(unit); }

    void Arm(CTimingPlaySkill& timer, const BlobTimingSkill::Timer& data) {
      uint32_t first = DrawBetween(rand, 0, data.FirstTimeDelay);
      // Two draws spread the first casts of units that are armed together. With a FirstTimeDelay
      // of 2000, a first draw of 1200 gives an interval between 100 and 1200, while a first draw
      // of 300 is raised to 500 and gives one between 100 and 500.
      timer.Interval = DrawBetween(rand, MinFirstPlay, std::max(first, MinInterval));
      timer.Loop = data.Loop;
      timer.ElapsedTime = 0;
      timer.IntervalRange = data.IntervalRange;
      timer.Running = true;
    }

    void Fire(Entity entity, CTimingPlaySkill& timer, const CArmyUnit& unit, Entity targetUnit, const CArmy& army, float pace) {
      // Keeps the overshoot for a looping timer: 520 against an interval of 500 leaves 20. For
      // others it doesn't matter, as Arm sets the time to 0.
      timer.ElapsedTime -= timer.Interval;
      const Translation* target = entities.Find<Translation>(targetUnit);
      // A garrison unit whose target has no position loses its timer and doesn't cast; other units
      // cast without a target, but don't turn.
      if (timer.IsGarrison && !target) return Stop(entity);
      SkillHelper::PlaySkill(commands, jobIndex, entity, unit, rand, true, pace);
      if (timer.FaceToTarget && target && !army.IgnoreRotation) {
        Quat facing =
            Math::CalcRotation(target->Value - entities.Read<Translation>(entity).Value, entities.Read<Rotation>(entity).Value);
        Out().AddComponentData(entity, CRotateTo::Create(facing, kTurnTime));
      }
      // Not the end of the timer: the next update that finds the unit free arms it again, perhaps
      // with other data. A looping timer keeps its data and draws from its range, so with (300,
      // 900) a draw of 400 becomes 500 and a draw of 800 stays.
      if (!timer.Loop) timer.Running = false;
      else
        timer.Interval =
            timer.IsGarrison ? MinInterval : std::max(DrawBetween(rand, timer.IntervalRange.x, timer.IntervalRange.y), MinInterval);
    }
  };

  void OnCreate() override {
    // Fire reads the position and rotation without a check, so the query has to ask for both.
    query_ = WakeFor(QueryDesc().All<CTimingPlaySkill, CArmyUnit, CBattleUnit, Translation, Rotation>().None<CDead, CEnterCity>());
  }

  void OnUpdate() override {
    if (BattleSettings::IsOutHome() || BattleSettings::IsPlayingRTS()) RunJob<TimingJob>(query_, Entities());
  }

  Query query_;
};
REGISTER_SYSTEM(STimingPlaySkill, .group = "SimulateSystemGroup");

}  // namespace ECS::Zarn
