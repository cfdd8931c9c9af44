/*
 * Plays the Drill and Townsfolk showcases from a player's side and checks them mostly by counting
 * entities. The helpers run a fresh query or lookup at each call, so a check sees the frame it
 * stands in. The acts of the drill follow one another in one showcase that is opened once, so
 * their order and the waits between them are part of the test.
 */
#include "army/components/C3DUI.h"
#include "army/managers/ArmyManager.h"
#include "army/managers/ArmyMatrixManager.h"
#include "army/queries/ArmyEntities.h"
#include "army/queries/ArmyHelper.h"
#include "battle/combat/CDead.h"
#include "battle/skills/CTimingPlaySkill.h"
#include "ecs/ambient/Fish.h"
#include "ecs/rendering/MaterialEffect.h"
#include "sample/tour/frame/OnTheMap.h"

using namespace ECS;
using namespace ECS::Zarn;

namespace {

// The ids that the helpers below hand to ArmyManager: 1, 2 and 3.
enum : int64_t { kRed = 1, kBlue, kYellow };

template <class... T>
int CountOf() {
  // All asks for each listed component at once, so CountOf<CDead, CArmyUnit> leaves out the dead
  // that belong to no army.
  return MainEntities().CreateEntityQuery(QueryDesc().All<T...>()).Count();
}

int Playing(const char* clip) {
  int count = 0;
  MainEntities().CreateEntityQuery(QueryDesc().All<CAnimationState, CBattleUnit>()).ForEach([&](const CAnimationState& state) {
    // Adds 1 or 0. The index is looked up in the unit's own clips, as the same name may have
    // another place in another set.
    count += state.AnimationIndex == state.AimationClips->GetClipIndex(clip);
  });
  return count;
}

Entity Army(int64_t id) { return ArmyManager::Inst().FindEntity(id); }
Vec3 Center(int64_t id) { return ArmyHelper::GetArmyCenter(Army(id)); }
int Members(int64_t id) { return ArmyManager::Inst().GetArmyTotalMembers(id); }

}  // namespace

STOP(drill, "armies in row formation fight, join, march and besiege; a matrix parades; townsfolk work") {
  auto act = [&](const char* title, float seconds) {
    tour.TapText(title);
    tour.Wait(seconds);
  };
  tour.ToServerList();
  // Taken before the showcase opens; the last line of the stop waits until the count is back at
  // this number.
  const int entities = CountOf<LocalToWorld>();
  tour.OpenShowcase("Drill");
  sample::OnTheMap(tour).Settle();

  act("Duel", 0.5f);
  // The strength before the fight, against which the rims, the timers and the losses are measured.
  const int red = Members(kRed);
  tour.Tap(tour.PointOf(Center(kRed)));
  tour.UntilShown("An army of 900");
  tour.Wait(0.4f);
  // Equality also fails when a unit of another army gets a rim.
  tour.Check(CountOf<CMaterialEffect>() == red, "the picked army has a rim");
  tour.Picture("picked");
  tour.Wait(2.6f);
  tour.Check(CountOf<CTimingPlaySkill>() == red + Members(kBlue), "all have their timers");
  tour.Until("some strike", [] { return Playing("attack") > 3; });
  tour.Picture("duel");
  tour.Until("some fall", [] { return CountOf<CDead, CArmyUnit>() > 0; });
  tour.Wait(0.4f);
  tour.Check(Members(kRed) < red, "the surplus dies");
  tour.Picture("losses");

  act("Join", 2);
  tour.Picture("join");
  tour.Check(Members(kYellow) == 1 && Members(kRed) > 10, "all but the hero have come over");
  tour.Wait(3.5f);
  tour.Check(Members(kYellow) > 1, "the changed army has new units");

  act("Glue", 1);
  // The vector from one army to the other, not its length: after 1.2 s it must be the same to
  // within 0.1, so a turn around each other would fail as well.
  const Vec3 gap = Center(kRed) - Center(kBlue);
  tour.Wait(1.2f);
  tour.Check(glm::distance(Center(kRed) - Center(kBlue), gap) < 0.1f && Playing("moveattack") == Members(kRed),
             "the riders keep up, and fight");
  tour.Picture("glue");

  act("Retreat", 1.5f);
  tour.Check(CountOf<CEnterCity>() > 0, "they walk in");
  tour.Picture("retreat");
  tour.Wait(1.5f);
  tour.Check(CountOf<CEnterCity>() == 0 && Members(kBlue) == 0 && Members(kRed) == 0, "one army is inside, the other dead");
  tour.Wait(1);
  tour.Check(Members(kRed) == 1, "the hero lives again");
  tour.Picture("revived");

  act("Routes", 3);
  tour.Picture("routes");
  tour.Until("both arrive", [] { return CountOf<CArmyMove>() == 0; }, 5);
  // Red has to end 9 to the right of blue and 2.5 further on in z: with blue at (100, 0, 50), at
  // (109, 0, 52.5).
  tour.Check(glm::distance(Center(kRed), PositionOf(Army(kBlue)) + Vec3(9, 0, 2.5f)) < 0.05f, "both end where their routes do");

  act("Escort", 3);
  tour.Check(CountOf<CSubUnit, CTimingPlaySkill>() == 2 && CountOf<C3DUI>() == 2, "the guards fight under their tags");
  tour.Picture("escort");

  act("Siege", 2.4f);
  tour.Check(CountOf<CGarrison, CTimingPlaySkill>() > 0, "the garrison shoots");
  tour.Picture("siege");
  tour.UntilShown("The messenger has got through", 5);

  act("Parade", 2);
  tour.Check(CountOf<CArmyMatrixUnit>() == 72 && CountOf<CFish>() == 16, "the matrix stands, and the fish swim");
  tour.Picture("parade");

  act("Muster", 3.4f);
  tour.Picture("muster");
  tour.Until("a monster strikes at the air", [] { return Playing("attack") > 0; }, 6);
  tour.LeaveShowcase();

  tour.OpenShowcase("Townsfolk");
  tour.Wait(1.5f);
  tour.Until("most walk", [] { return Playing("run") > 4; });
  tour.Picture("townsfolk");
  tour.Until("some work", [] { return Playing("attack") > 1; }, 20);
  tour.Wait(0.2f);
  tour.Picture("townsfolk-work");
  act("Swap", 3);
  tour.Check(CountOf<CEntityGroupUnit>() == 16 && Playing("run") > 0, "they walk back in other clothes");
  tour.LeaveShowcase();
  // Waits for the exact number, so both an entity left behind and one removed too many keep it
  // from being reached.
  tour.Until("nothing is left", [&] { return CountOf<LocalToWorld>() == entities; }, 8);
}
