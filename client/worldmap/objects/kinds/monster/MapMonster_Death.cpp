/*
 * Ends a monster whose battle was only played for show. SetFakeBattleDeadInfo notes the reason and
 * starts the wait; then DeadPlayAndRemove either removes the monster at once or lets it fall. For
 * a city keeper a score effect also flies to the nearest city. The waits run on the monster's
 * Steps, while the flying score holds only copies of its two ends.
 */
#include "army/StrategyCenter.h"
#include "battle/FightConst.h"
#include "battle/combat/CDead.h"
#include "battle/frames/HBattleMod.h"
#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "host/base/Clock.h"
#include "render/effects/EffectMgr.h"
#include "resources/handles/ModelSettings.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/cities/MapCity.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/display/parts/ArcFlight.h"
#include "worldmap/objects/display/parts/EffectSlot.h"
#include "worldmap/objects/kinds/monster/MapMonsterContent.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {

using host::Vec3;
using Velkin::BigSceneFx::NodeHelper;

namespace {
MapCity* NearestCity(const Vec3& from) {
  // A mask with one bit set for the layer of cities: layer 3 would give 8.
  const uint64_t cities = uint64_t(1) << MapModMain::Inst().LayerIDCity;
  std::vector<int64_t> ids;
  NodeHelper::HQueryObject(from, MapConst::MonsterCityKeeperBirthRadius, 0, cities, 0, true, ids, false);
  // The second query has the same place, radius and layer, and is made only if the first found
  // nothing.
  if (ids.empty()) NodeHelper::QueryObjects(from, MapConst::MonsterCityKeeperBirthRadius, cities, 0, true, ids, false);
  if (ids.empty()) VlkGame::D::Error("Find MapCity Error!!!!!");

  auto distance = [&](const MapCity* city) { return glm::distance(city->Position(), from); };
  MapCity* nearest = nullptr;
  // Ids that don't lead to a city are passed over. Of two equally near the first stays, and with
  // none left the result is null.
  for (int64_t id : ids)
    if (auto* city = dynamic_cast<MapCity*>(MapObjMgrMod::Inst().GetObject(id));
        city && (!nearest || distance(city) < distance(nearest)))
      nearest = city;
  return nearest;
}
}  // namespace

void MapMonster::SetFakeBattleDeadInfo(float time, Message::SyncMapObjReasonType deadType) {
  InFakeBattleDeadType = deadType;
  InFakeBattleDead = true;
  // A second call starts the wait anew; without the cancel the earlier step could still fire.
  Steps.Cancel({this, &MapMonster::DeadPlayAndRemove});
  Steps.After(time, {this, &MapMonster::DeadPlayAndRemove});
}

// The fight may be on, or about to begin; but nobody waits for one that is over, or that he doesn't see.
float MapMonster::TimeToFall() const {
  const bool isOver = host::Clock::RealTime() - FoughtUntil <= FightConst::PVEFakeBattleTime;
  // An attacker known to HBattleMod is enough, even if the monster isn't shown. Without a wait the
  // result is -1.
  const bool waits = HBattleMod::Inst().AttackerOf(id) || (!isOver && ecsState == eObjECSState::Show);
  return waits ? FightConst::PVEFakeBattleTime : -1;
}

void MapMonster::Remove() { MapObjMgrMod::Inst().RemoveMapObj(id); }

void MapMonster::DeadPlayAndRemove() {
  // Only these two reasons earn a fall. With any other the monster goes without effects.
  if (InFakeBattleDeadType != Message::eSMORT_PVEDie && InFakeBattleDeadType != Message::eSMORT_None) return Remove();
  Steps.After(ecsState == eObjECSState::Show ? 0.5f : 0, {this, &MapMonster::PlayCityKeeperAddScore});  // unseen, it goes at once
  MapObjMgrMod::Inst().Fall(*this);
}

void MapMonster::PlayCityKeeperAddScore() {
  // The flag is touched only for a city keeper, since the kind is tested first. It is set before
  // the city is looked for, so a failed search isn't repeated.
  if (!Is(eMonsterType::Type_CityKeeper) || std::exchange(InPlayFlySorce, true)) return;
  MapCity* city = NearestCity(Position());
  const MapCityModelSetting* setting = city ? city->MapCityModelSetting() : nullptr;
  // The score needs a city with a first bind point and is shown at level 2 only.
  if (!setting || MapModMain::Inst().ViewLod != 2 || setting->FlyScoreBindPoint.empty() || !setting->FlyScoreBindPoint[0]) return;

  // The score flies on when the monster is gone.
  const Vec3 from = Position(), to = setting->FlyScoreBindPoint[0]->transform()->Position();
  // Both points are captured by value, so neither the monster nor the city is read when the effect
  // arrives.
  auto fly = [from, to](host::GameObject* trail) {
    if (!trail) return;
    FlyInArc(*trail, from, to, 0.7f, 2, 1);
    VlkGame::TimerMod::SetTimeout([to] { EffectSlot::PlayAt(GameConst::EFFECT_City_MONSTER_FlyScoreBloom, to, 2); }, 1);
  };
  Zarn::Effect::EffectMgr::Inst().PlayEffect(GameConst::EFFECT_City_MONSTER_FlyScore, nullptr, 0, fly, 0, from, {1, 0, 0, 0}, 1, 1);
}

}  // namespace SlgGame
