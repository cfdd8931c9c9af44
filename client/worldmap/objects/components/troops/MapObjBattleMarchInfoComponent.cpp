/*
 * Keeps the counts of marches heading for a map object and hides them from a player they don't
 * concern. LoadData replaces both id lists each time, so an empty list clears them, but changes a
 * count only where the head has it. The raw counts are kept and IsCare filters them on reading, so
 * a change of alliance shows without a new record.
 */
#include "worldmap/objects/components/troops/MapObjBattleMarchInfoComponent.h"

#include <algorithm>

#include "messages/game/map_objects.h"
#include "worldmap/objects/model/ObjectDataBase.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {

void MapObjBattleMarchInfoComponent::SynAllianceId(std::span<const int64_t> ids) { alliances_.assign(ids.begin(), ids.end()); }

void MapObjBattleMarchInfoComponent::SynPlayerId(std::span<const int64_t> ids) {
  inPlayerList_ = std::ranges::count(ids, PlayerBaseDataMain::Inst().PlayerId);
}

bool MapObjBattleMarchInfoComponent::IsCare() const {
  const int64_t mine = PlayerBaseDataMain::Inst().AllianceId;
  // An id below 1 means no alliance and must not match an entry in the list.
  return inPlayerList_ || (mine >= 1 && std::ranges::count(alliances_, mine)) || Owner->IsMy() || Owner->IsMyAlliance();
}

void MapObjBattleMarchInfoComponent::LoadData(const Message::MapObjectHead& head) {
  SynAllianceId({head.GoingAllianceIdList().begin(), head.GoingAllianceIdList().size()});
  SynPlayerId({head.GoingPlayerIdList().begin(), head.GoingPlayerIdList().size()});
  if (head.HasGoingAttackMarhcNum()) AtkCount(head.GoingAttackMarhcNum());
  if (head.HasGoingDefendMarchNum()) DefCount(head.GoingDefendMarchNum());
  if (head.HasExpandBatGround()) ExpandBattle(head.ExpandBatGround());
  if (head.HasBatState()) InBattle(head.BatState());
}

void MapObjBattleMarchInfoComponent::Clear() {
  atkCount_ = defCount_ = goingAtkCount_ = 0;
  told_ = {};
  inBattle_ = expandBattle_ = inPlayerList_ = false;
  alliances_.clear();
  CanShowBoomEffect = true;
  _dirty &= ~Bit::GoingAtkCountChanged;
}

void MapObjBattleMarchInfoComponent::OnRefreshEvent(uint64_t& mask) {
  // Also where the player has joined an alliance, or left it.
  if (IsDirty() || IsBattleStateDirty()) mask |= Bit::MapBattleObjMarchInfoChanged;
  // Stored after the test, which would otherwise never see a difference. Three attackers read as 0
  // until the player joins their alliance; then {3, 0} differs from {0, 0}.
  told_ = {AtkCount(), DefCount()};
  IMapObjDataComponent::OnRefreshEvent(mask);
}

}  // namespace SlgGame
