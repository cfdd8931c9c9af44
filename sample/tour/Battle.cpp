/*
 * Follows one battle from the approach to the empty field by waiting for states of its group,
 * armies and effects, with a picture at each. The battle itself runs on its own clock, so the
 * order of the waits has to match the order in which the rounds and skills come. In between the
 * camera goes far off and returns, and the battle's page is opened, left and opened again before
 * the end.
 */
#include "battle/frames/HBattleMod.h"
#include "battle/frames/HBattleSkillEffect.h"
#include "sample/tour/frame/AtTheBattle.h"
#include "worldmap/objects/heads/popups/BattleUIMod.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"

using namespace SlgGame;

STOP(battle, "a battle that the server fights out: rounds, skills, buffs, a cannon, a tower, and the page that watches it") {
  sample::AtTheBattle at(tour);
  HBattleMod& battles = HBattleMod::Inst();
  const int64_t id = at.Begin();
  // Group and army are looked up at each call, since they go away with the battle and a reference
  // kept from an earlier step could outlive them.
  auto battle = [&]() -> ArmyGroup& {
    tour.Check(at.Group(id), "the battle is shown");
    return *at.Group(id);
  };
  auto army = [&](int unit) -> MapBattleArmy& {
    tour.Check(battle().GetArmy(unit), "the army stands");
    return *battle().GetArmy(unit);
  };
  auto shows = [](int effect) {
    return std::ranges::any_of(HBattleSkillEffect::Inst().Running(),
                               [&](auto& one) { return one->TableId() == effect && one->isShow; });
  };
  // Waits for the state first and then a little longer, so that the picture catches an effect in
  // full swing and not at its first frame.
  auto then = [&](const std::string& name, const std::function<bool()>& holds, float seconds = 0) {
    tour.Until(name, holds, 8);
    tour.Wait(seconds);
    tour.Picture(name);
  };

  tour.UntilShown("Morgana");
  then("approach", [&] { return army(1).HaveMove; }, 0.3f);
  at.map.Camera().ResetPos(at.field + host::Vec3(0, 0, -0.3f), 19);
  at.map.Cue("battle.other");
  then("chain", [&] { return shows(1); }, 0.2f);
  tour.Check(battle().AtkHp() < battle().AtkTotalHp() && !BattleUIMod::Inst().UIList.empty(),
             "blows cost soldiers, and numbers rise");
  for (const char* name : {"round-1", "round-2", "round-3"}) {
    tour.Wait(0.2f);
    tour.Picture(name);
  }
  then("cannon", [&] { return army(7).CannonState() == ECannonState::Cast; }, 1.1f);
  then("blast", [&] { return shows(3); }, 0.15f);
  then("fury", [&] { return shows(4); }, 0.9f);
  then("relief", [&] { return army(1).TotalCount() > 1200; }, 0.45f);
  tour.Check(at.SoldiersAgree(battle()), "as many stand as the server says");
  tour.Until("the fury ends", [&] { return !shows(4); }, 4);

  at.map.Camera().ResetPos(at.field + host::Vec3(0, 0, 3), 110);
  tour.Wait(1.5f);
  tour.Picture("afar");
  at.map.Camera().ResetPos(at.field + host::Vec3(0, 0, 3), 42);
  // The total counts battles, not single armies: this one and the one cued as battle.other make 2,
  // and opening the page brings it down to 1.
  then("back", [&] { return battles.GetTotalArmyCount() == 2 && at.SoldiersAgree(battle()); }, 0.7f);

  tour.TapText("Rowan  ⚔  Morgana");
  tour.Check(battles.GetCurrentWatchBattleArmyInfo() == &battle() && battles.GetTotalArmyCount() == 1,
             "only the watched one is left");
  then("watch", [&] { return tour.Shows("soldiers stand"); }, 0.6f);
  tour.Tap(at.kPage, "Page/Leave");
  // Leaving the page must not end the battle, so the group is still there and the same entry opens
  // the page again.
  tour.Check(at.Group(id), "it goes on before whoever leaves its page");
  tour.TapText("Rowan  ⚔  Morgana");
  tour.UntilShown("It is over", 40);
  tour.Check(tour.Shows("Rowan has won"), "the page tells who has won");
  tour.Picture("over");
  tour.Until("the field is empty", [&] { return !at.Group(id); }, 3);
  tour.Wait(1.5f);
  // The group can be gone while parts of its armies remain, so they get a wait of their own.
  tour.Until("nothing is left of its armies", [&] { return at.LeftNothing(id); }, 5);
  tour.Picture("empty");
  // The finished battle's page is still open here, which is what lets the next battle push it
  // away.
  at.map.Cue("battle.own");
  tour.Until("its page makes way for the next battle there", [&] { return !tour.Node(at.kPage, "Page"); }, 20);
  tour.UntilShown("Rowan  ⚔  Morgana", 2);
}
