/*
 * Fights one battle live, then plays it again from its stored report and compares how both ended.
 * The report's round number serves as the clock: the pause, the far camera and the speeds are
 * judged by how far it gets in a given time. The steps build on each other: each press starts from
 * the state that the last one left, and the last live battle needs the stage that Leave has
 * cleared.
 */
#include "battle/FightConst.h"
#include "battle/frames/HBattleMod.h"
#include "ecs/world/SWorldTime.h"
#include "facade/Battle.h"
#include "host/canvas/Text.h"
#include "localization/LocalizationMod.h"
#include "sample/tour/frame/AtTheBattle.h"
#include "worldmap/objects/kinds/army/MapBattleArmy.h"

using namespace SlgGame;
using Report = Facade::BattleReportAOT;

STOP(replay, "a stored battle plays, pauses, hurries, skips and starts again; a live one follows") {
  sample::AtTheBattle at(tour);
  const int64_t id = at.Begin();
  auto press = [&](const std::string& button) { tour.Tap(at.kPage, "Page/" + button); };
  // It waits itself, so each call also moves the game on by that time.
  auto roundsIn = [&](float seconds) {
    const int before = Report::GetCurrentRoundId();
    tour.Wait(seconds);
    return Report::GetCurrentRoundId() - before;
  };
  auto names = [&](const std::string& side, const char* lord) {
    return tour.Node(at.kPage, "Page/" + side + "/Name")->GetComponent<host::Text>()->text() == lord;
  };
  auto totals = [&] { return std::pair(at.Group(id)->AtkHp(), at.Group(id)->DefHp()); };

  tour.TapText("Rowan  ⚔  Morgana");
  tour.UntilShown("It is over", 45);
  // Taken before Replay is pressed, since the replay runs under the same id and changes these
  // totals.
  const auto liveEnd = totals();
  press("Replay");
  tour.Until("its first round shows", [&] {
    tour.Check(names("Attackers", "Rowan") && names("Defenders", "Morgana"), "the page names both sides while the replay loads");
    return tour.Shows("Round 1");
  });
  tour.Until("the replay runs", [&] { return Report::GetCurrentRoundId() >= 5; });
  tour.Check(glm::distance(at.Group(id)->ScenePos, FightConst::BattleWorldPosition) < 1, "it plays on the stage");
  tour.Wait(0.5f);
  tour.Picture("plays");

  press("Pause");
  tour.Check(roundsIn(2) == 0, "a pause holds the rounds");
  tour.Check(at.SoldiersAgree(*at.Group(id)), "as many stand as the report says");
  tour.Picture("paused");
  LocalizationMod::Inst().SetLang(GameLanguage::ChineseSimplified, false);
  tour.UntilShown("尚存", 1);  // though no round comes
  LocalizationMod::Inst().SetLang(GameLanguage::English, false);
  // This ends the pause, so that the next standstill can come from the camera's distance alone.
  press("Pause");
  at.map.WheelTo(130);
  tour.Check(roundsIn(2) == 0, "it waits while nobody sees it");
  at.map.WheelTo(60);
  tour.Check(roundsIn(2) > 0, "and then goes on");
  press("Speed");
  tour.Wait(0.3f);
  // Two seconds at two rounds each make 4, and 3 to 5 pass, as the wait may begin in the middle of
  // a round.
  tour.Check(std::abs(roundsIn(2) - 4) <= 1, "2× plays two rounds a second");
  press("Speed");
  tour.Check(std::abs(roundsIn(1) - 3) <= 1 && ECS::SWorldTime::Inst()->BattleTimeScale() == 3,
             "3× plays three, and its soldiers keep up");
  tour.Picture("fast");

  press("Replay");
  // The group may be missing for some frames, so it is tested before its strength is read.
  tour.Until("it starts again", [&] { return at.Group(id) && at.Group(id)->AtkHp() == at.Group(id)->AtkTotalHp(); }, 1);
  tour.Wait(0.25f);
  tour.Picture("again");
  press("Skip");
  tour.UntilShown("It is over", 3);
  tour.Check(totals() == liveEnd, "it ends as the live battle did");
  tour.Wait(1);
  tour.Picture("over");

  press("Leave");
  tour.Check(!at.Group(id) && ECS::SWorldTime::Inst()->BattleTimeScale() == 1, "leaving clears the stage, and time runs at 1×");
  at.LookFrom(24);
  const int64_t next = at.Begin();
  const MapBattleArmy& spearmen = *at.Group(next)->GetArmy(1);
  // Turning the forward axis gives the way they look; an x above 0.9 is less than 26 degrees off
  // the x axis.
  tour.Check((spearmen.Rotation() * host::Vec3(0, 0, 1)).x > 0.9f, "the attackers of a live battle face the castle");
  tour.Wait(0.4f);
  tour.Picture("live");
}
