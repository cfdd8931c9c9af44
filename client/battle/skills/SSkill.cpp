/*
 * Advances the clock of each caster's skill and ends the skill when its loops are done. A skill
 * leaves Loading when its data or duration is set, waits out its delay, and then runs; once a loop
 * is over, EndLoop starts the next one or marks the skill as ended. Chunks are handled in
 * parallel, so entities are destroyed and components removed through commands, not on the spot.
 * The group for event systems comes after SSkill, so they see the clock as this frame has moved
 * it.
 */
#include "army/components/ArmyMoves.h"
#include "army/components/CArmy.h"
#include "battle/Milliseconds.h"
#include "battle/combat/CDead.h"
#include "battle/skills/Casting.h"
#include "ecs/animation/BattleDefine.h"
#include "ecs/helper/EntityHelper.h"
#include "ecs/world/Systems.h"

namespace ECS::Zarn {
namespace {

// A new skill may be started between the end and the playback, and must stay.
void RemoveIfEnded(EntityManager& entities, Entity caster) {
  // Looks at the skill afresh: one started in the meantime has Ended false, and is left alone.
  const CSkill* skill = entities.Find<CSkill>(caster);
  if (!skill || !skill->Ended) return;
  if (!skill->ChangeAnim) return RemoveSkill(entities, caster);
  host::entities::TypeId request = host::entities::IdOf<CPlayAnimation>();
  // Removes the skill and adds the animation request in one change; the request's contents are set
  // below.
  RemoveSkill(entities, caster, {}, {&request, 1});
  // If the army is gone, the caster falls back to the idle clip.
  const CArmy* army = entities.Find<CArmy>(entities.Read<CBattleUnit>(caster).Army);
  entities.SetComponentData(caster, CPlayAnimation::Create(army ? army->GetDefaultClipName() : BattleDefine::ClipNameIdle, false,
                                                           ELoopType::Loop, 0, BattleDefine::ClipNameNone));
}

// The last loop's end leaves the clock as it was, so that no event fires anew.
void EndLoop(CommandBuffer& commands, int key, Entity caster, CSkill& skill, Buffer<SkillEntity> spawned, uint32_t step) {
  // What was spawned without an owner's id ends with each loop; the rest stays in the buffer. The
  // index stands still after a removal, because the next element has moved into its place.
  for (int i = 0; i < spawned.Length();) {
    if (spawned[i].CustomId < 1) {
      commands.Writer(key).DestroyEntity(spawned[i].Entity);
      spawned.RemoveAt(i);
    } else {
      ++i;
    }
  }
  // With LoopTimes 3, the loops counted 0 and 1 lead to another, and 2 is the last. With LoopTimes
  // 0 this is never true. The sum is made in 64 bits, so adding 1 can't overflow.
  if (skill.LoopTimes >= 1 && int64_t(skill.CurrentLoopTimes) + 1 >= skill.LoopTimes) {
    skill.Ended = true;
    commands.Writer(key).Call(caster, RemoveIfEnded);
    EntityHelper::ExecuteAction(commands, key, caster, skill.CompleteAction);
    return;
  }
  // The overshoot carries into the next loop: at 990 of 1000 with a step of 30, it starts at 20.
  // The lower bound of 1 avoids a division by zero when the total time is 0.
  skill.ElapsedTime = (skill.ElapsedTime + step) % std::max(skill.TotalTime, 1u);
  ++skill.CurrentLoopTimes;
}

}  // namespace

// The clock of all skills. That of a caster who dies, or enters a city, stands still.
class SSkill : public System {
  // The SkillEntity buffer is required too: without one, a caster's skill never advances.
  void OnCreate() override { query_ = WakeFor(QueryDesc().All<CBattleUnit, CSkill, SkillEntity>().None<CDead, CEnterCity>()); }

  void OnUpdate() override {
    query_.ParallelForEachChunk(
        [&commands = NextFrameCommands(), clock = MillisecondStep(WorldDeltaTime())](Chunk& chunk, int key) {
          CSkill* skills = chunk.Write<CSkill>();
          // CPlaySpeed is not part of the query, so a chunk may have none and this may be null.
          const CPlaySpeed* speeds = chunk.Read<CPlaySpeed>();
          const bool loads = chunk.Has<LoadingAsset>();
          const auto requests = chunk.ReadBuffers<AssetRequest>();
          for (int row = 0; row < chunk.Count(); ++row) {
            CSkill& skill = skills[row];
            if (skill.State == CSkill::EState::Loading) {
              // Who is there for this skill alone goes if its asset can't be had.
              if (skill.CompleteAction == EAction::DestroyEntity && !loads && requests[row].IsEmpty())
                commands.Writer(key).DestroyEntity(chunk.Entities()[row]);
              continue;
            }
            uint32_t step = clock.At(speeds ? speeds + row : nullptr);
            if (skill.State == CSkill::EState::Waiting) {
              // The overshoot is dropped here: at 90 of a delay of 100, a step of 30 starts the
              // run at 0, not at 20. A delay of 0 is over in the first update.
              if ((skill.ElapsedTime += step) >= skill.DelayTime) {
                skill.ElapsedTime = 0;
                skill.State = CSkill::EState::Running;
              }
            } else if (skill.Continuous || skill.ElapsedTime + step <= skill.TotalTime) {
              // Reaching the total time exactly is still within the loop: 990 and a step of 10
              // stay at 1000, and a later step ends it. A continuous skill just counts on past its
              // total time.
              skill.ElapsedTime += step;
            } else {
              EndLoop(commands, key, chunk.Entities()[row], skill, chunk.WriteBuffers<SkillEntity>()[row], step);
            }
          }
        },
        Query::kParallelFrom * 8);
  }

  Query query_;
};
REGISTER_SYSTEM(SSkill, .group = "LateSimulateSystemGroup");

class SkillEventSystemGroup : public SystemGroup {};
REGISTER_SYSTEM(SkillEventSystemGroup, .group = "LateSimulateSystemGroup", .after = {"SSkill"});

}  // namespace ECS::Zarn
