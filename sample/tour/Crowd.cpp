/*
 * Taps one button of the showcase after another and judges each scene by counting entities with
 * certain components, by listening, and by pictures for what can't be counted. All scenes share
 * one world, so a count also includes whatever an earlier scene has left there. The number of
 * entities is taken before the showcase opens and must be exactly the same after it closes.
 */
#include "ecs/ambient/Fish.h"
#include "ecs/ambient/Sounds.h"
#include "ecs/assets/SAssetManage.h"
#include "ecs/helper/EntityHelper.h"
#include "ecs/particles/ParticleComponents.h"
#include "ecs/rendering/MaterialEffect.h"
#include "ecs/world/SEntityStats.h"
#include "host/testing/Ear.h"
#include "sample/tour/frame/Tour.h"

using namespace ECS;
using host::Ear;

namespace {

// Counts the entities that have a T. Without a condition the function object is empty, which reads
// as false, so each entity adds 1 and nothing is called.
template <class T>
int CountOf(std::function<bool(const T&)> holds = {}) {
  int count = 0;
  WorldSystem::Inst()->CreateEntityQuery(QueryDesc().All<T>()).ForEach([&](const T& value) { count += !holds || holds(value); });
  return count;
}

// The index is asked from each entity's own clips, since the same name may stand at different
// places for soldiers and horses.
int Playing(const char* clip) {
  return CountOf<CAnimationState>(
      [&](const CAnimationState& state) { return state.AnimationIndex == state.AimationClips->GetClipIndex(clip); });
}
int Seen() {
  return CountOf<CCullingState>([](const CCullingState& state) { return state.Visible; });
}
// Levels count from 0, so with three of them the coarsest is 2.
int Coarsest() {
  return CountOf<CLodGroup>([](const CLodGroup& group) { return group.CurrentLod == group.LevelCount - 1; });
}

}  // namespace

STOP(crowd, "two thousand soldiers, paths, shots, marks, particles, a wall and fish, all as entities") {
  constexpr float kDrum = 555;
  auto act = [&](const char* title, float seconds) {
    tour.TapText(title);
    tour.Wait(seconds);
  };
  tour.ToServerList();
  const int entities = WorldSystem::Inst()->Entities().Count();
  const SEntityStats& stats = *SEntityStats::Inst();
  // Three kinds of effects are added up, so the sum is 0 only when none of them is left.
  auto effects = [&] {
    return stats.GetEntityEffectCount() + stats.GetGameObjectEffectCount() + stats.GetEntityParticleSystemCount();
  };

  tour.OpenShowcase("Crowd");
  tour.Wait(2.5f);
  // Two thousand soldiers and 50 horses make 2050.
  tour.Check(Playing("run") == 2050, "all soldiers and their horses run");
  // Both bounds matter: too many in view would mean that culling does nothing, too few that it
  // takes away what should be seen.
  tour.Check(Seen() > 500 && Seen() < 1900, "those off the screen are culled");
  tour.Picture("charge");
  tour.Until("all strike", [] { return Playing("attack") == 2050; }, 3);
  tour.Wait(0.3f);
  tour.Picture("strike");
  act("Zoom", 2);
  tour.Check(Playing("idle") == 2050, "all stand again");
  tour.Check(Coarsest() == 2000, "from afar all have their coarsest mesh");
  tour.Picture("armies");
  act("Hide", 0.1f);
  tour.Check(Seen() == 0, "a hidden parent hides them all");

  {
    Ear ear;
    act("Paths", 1.3f);
    // One side must be more than half as loud again as the other, so a slight difference doesn't
    // pass. The same measure with the sides swapped later proves that the sound has moved.
    tour.Check(ear.Level(kDrum, 0.5f, Ear::kLeft) > 1.5f * ear.Level(kDrum, 0.5f, Ear::kRight), "the drum sounds from the left");
    tour.Picture("paths");
    tour.Wait(5.5f);
    // 6.8 seconds have passed since the tap, time enough for all three to arrive, and a walker
    // that called back twice would spoil the count.
    tour.Check(tour.Shows("Arrived: 3 of 3"), "each walker has called back once");
    tour.Check(ear.Level(kDrum, 0.5f, Ear::kRight) > 1.5f * ear.Level(kDrum, 0.5f, Ear::kLeft), "the drum has moved to the right");
    act("Stop", 1);
    tour.Check(ear.Level(kDrum, 0.5f) < 0.003f, "the drum stops with its drummer");
  }

  act("Shots", 3.8f);
  tour.Picture("shots");
  tour.Until("the rider is hit", [] { return CountOf<CMaterialEffect>() == 1 && CountOf<CSound>() == 1; }, 1);
  tour.Until("the sound of it ends with its entity", [] { return CountOf<CFollow>() == 0; }, 1);

  act("Marks", 1.9f);
  tour.Picture("marks");
  tour.Until("the mark and the beam go", [] { return CountOf<CFadeInOut>() + CountOf<CConnectTo>() == 0; }, 2);

  act("Flashes", 2.1f);
  tour.Check(CountOf<CMaterialEffect>() == 2, "one flashes and one has a rim");
  tour.Picture("flashes");
  act("Lean", 0.1f);
  tour.Picture("lean");
  act("Stop", 0.6f);
  tour.Check(CountOf<CMaterialEffect>() == 0, "the flash has ended, and the rim is removed");

  act("Particles", 3);
  tour.Check(CountOf<CTrail>() > 10, "sparks have trails");
  tour.Picture("particles");

  act("Effects", 2);
  tour.Check(stats.GetGameObjectParticleSystemCount() == 3 && stats.GetEntityParticleSystemCount() == 3, "all effects play");
  tour.Picture("effects");
  // What is in view near by is measured and not assumed, so only the difference is checked: from
  // afar two fewer are visible, and two groups have their coarsest level.
  int near = Seen();
  act("Zoom", 2);
  tour.Check(Seen() == near - 2 && Coarsest() == 2, "from afar the fire is without smoke and embers, and the beacon without spray");
  tour.Picture("thinned");
  act("Stop", 3.3f);
  tour.Check(effects() == 0, "stopped effects vanish");

  act("Wall", 2);
  tour.Picture("wall");

  act("Fish", 5);
  tour.Check(CountOf<CFish>() == 70, "the pond is full");
  tour.Picture("fish");
  act("Stop", 0.2f);
  // Here the button thins the pond instead of emptying it: 14 of 70 is one fish in five.
  tour.Check(CountOf<CFish>() == 14, "a ratio thins the fish");

  tour.LeaveShowcase();
  tour.Wait(0.3f);
  // Leaving may need a few frames to clear up, hence the short wait before. Comparing for equality
  // finds even a single forgotten entity.
  tour.Check(WorldSystem::Inst()->Entities().Count() == entities && SAssetManage::Inst()->AssetCount() == 0,
             "nothing of the crowd is left");
}
