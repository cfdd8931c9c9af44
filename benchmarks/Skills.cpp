/*
 * Measures what skills cost in a world of entities. The first ratio sets the systems that advance
 * running skills against a loop that does the same arithmetic on plain structs; the second sets
 * starting and stopping skills against adding and removing a small component. Both start their
 * casters through the same world, which hands the skill's data over directly instead of waiting
 * for an asset to load.
 */
#include "army/managers/ArmyManager.h"
#include "battle/skills/SkillData.h"
#include "battle/skills/SkillHelper.h"
#include "benchmarks/Bench.h"
#include "benchmarks/EntityWorld.h"
#include "render/quality/QualityMod.h"

using namespace ECS;
using namespace ECS::Zarn;

namespace {

// Soldiers, and a skill of six events in three kinds that come too late to fire: what is measured is keeping the time.
struct Casters : bench::EntityWorld {
  // The skill and the quality settings already exist here, as member initialisers run before this
  // body. The vector gets its size first, and CreateEntities then fills it.
  explicit Casters(int count) : all(count) {
    host::entities::Jobs::ThreadCount(1);
    SlgGame::QualityMod::Inst().qualityConfig = quality;  // a skill asks how the device is rated
    ArmyManager::Inst().Init();
    entities.CreateEntities(ArmyManager::Inst().UnitArchetype(), all);
    // As far off as the events, so that no cast comes to its end while it is being measured.
    skill->TotalTime = 1e6f;
    auto fill = [](auto& list) {
      list.resize(2);
      for (SkillEventBaseData& event : list) event.StartTime = event.EndTime = 1e6f;
    };
    fill(skill->Animations);
    fill(skill->Effects);
    fill(skill->Bullets);
    skill->Init();
  }
  ~Casters() {
    host::DestroyNow(skill);
    host::DestroyNow(quality);
  }

  // With its asset at hand, as it is from the second cast on.
  void Start(Entity caster) {
    SkillHelper::PlaySkill(caster, "skill.asset", 1);
    // The request that a cast leaves is dropped and the data converted on the spot, so no load is
    // part of the measurement.
    entities.GetBuffer<AssetRequest>(caster).Clear();
    skill->Convert(entities, caster, {});
  }

  std::vector<Entity> all;
  Ref<SkillData> skill = new SkillData;
  Ref<SlgGame::QualityConfig> quality = new SlgGame::QualityConfig;
};

struct Marked {
  int value = 0;
};

}  // namespace

RATIO("skills: 5,000 casters with six events / plain loop", 3) {
  Casters world(5000);
  for (Entity caster : world.all) world.Start(caster);
  world.Frames(2);
  System &clock = world.Named("SSkill"), &events = world.Named("SkillEventSystemGroup");
  System& playback = world.Named("BeginSimulationCommands");
  // Only these systems are updated, not a whole frame, so the rest of the world stays out of the
  // time.
  bench.Ours([&] {
    clock.Update();
    events.Update();
    playback.Update();
  });

  struct Plain {
    CSkill skill;
    float speed = 1;
    SkillEvent events[6];
  };
  // Each copy begins with the state of the first caster's skill, so this must come after the casts
  // and the two frames.
  std::vector<Plain> plain(world.all.size(), {world.entities.Read<CSkill>(world.all[0])});
  for (Plain& one : plain) std::ranges::fill(one.events, SkillEvent{0, 1'000'000'000, 1'000'000'000});
  bench.Theirs([&] {
    int fired = 0;
    for (Plain& one : plain) {
      // With a speed of 1 this adds 33 a pass, so an event at 1,000,000,000 is some 30 million
      // passes away.
      one.skill.ElapsedTime += uint32_t(std::max(one.speed, 1.f) * 33);
      if (one.skill.ElapsedTime > one.skill.TotalTime) {
        one.skill.ElapsedTime = 0;
        ++one.skill.CurrentLoopTimes;
      }
      for (SkillEvent& event : one.events) {
        bool start, end;
        SkillHelper::CheckSkillEvent(one.skill, event, start, end);
        fired += start || end;
      }
    }
    // Using the count keeps the compiler from dropping the loop as dead work.
    bench::Keep(fired);
  });
}

RATIO("skills: start and end one / add and remove a component", 4) {
  Casters world(1000);
  bench.Ours([&] {
    // All are started before the first is stopped, and the other side has the same two passes.
    for (Entity caster : world.all) world.Start(caster);
    for (Entity caster : world.all) SkillHelper::StopSkill(caster, 0);
  });
  bench.Theirs([&] {
    for (Entity caster : world.all) world.entities.AddComponentData(caster, Marked{1});
    for (Entity caster : world.all) world.entities.RemoveComponent<Marked>(caster);
  });
}
