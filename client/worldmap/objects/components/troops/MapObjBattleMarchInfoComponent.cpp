#include "worldmap/objects/components/troops/MapObjBattleMarchInfoComponent.h"

#include <algorithm>

#include "messages/game/map_objects.h"
#include "worldmap/objects/model/ObjectDataBase.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {

void MapObjBattleMarchInfoComponent::SynAllianceId(std::span<const int64_t> ids) {
  int64_t mine = PlayerBaseDataMain::Inst().AllianceId;
  inAlliance_ = mine >= 1 && std::ranges::count(ids, mine);
}

void MapObjBattleMarchInfoComponent::SynPlayerId(std::span<const int64_t> ids) {
  inPlayerList_ = std::ranges::count(ids, PlayerBaseDataMain::Inst().PlayerId);
}

bool MapObjBattleMarchInfoComponent::IsCare() const {
  return inAlliance_ || inPlayerList_ || Owner->IsMy() || Owner->IsMyAlliance();
}

void MapObjBattleMarchInfoComponent::StoreCount(int32_t& field, int32_t count) {
  if (IsCare()) {
    Store(field, count, Bit::MapBattleObjMarchInfoChanged);
  } else if (field >= 1) {
    atkCount_ = defCount_ = 0;
    _dirty |= Bit::MapBattleObjMarchInfoChanged;
  }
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
  inBattle_ = expandBattle_ = inAlliance_ = inPlayerList_ = false;
  CanShowBoomEffect = true;
  _dirty &= ~Bit::GoingAtkCountChanged;
}

void MapObjBattleMarchInfoComponent::OnRefreshEvent(uint64_t& mask) {
  if (IsBattleStateDirty()) mask |= Bit::MapBattleObjMarchInfoChanged;
  IMapObjDataComponent::OnRefreshEvent(mask);
}

}  // namespace SlgGame
