/*
 * Takes over an escort's load and losses from a march record. LoadData is the way in: it compares
 * the single values through Store under one shared bit and replaces both goods lists whole.
 */
#pragma once
#include <vector>

#include "messages/game/marches.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// What an escort carries, and what it was robbed of.
class MapEscortComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int32_t Rare = 0;  // a row of Escort_Rare
  std::vector<int32_t> GoodsId, PlunderedGoodsId;
  int32_t ResourceId = 0, PlunderedCnt = 0;
  int64_t SoldierPower = 0;
  int32_t ReachTime = 0, ServerId = 0;

  // A record without its rarity is none.
  void LoadData(const Message::DHMarchEscort* escort) {
    // Such a record leaves the former values standing; it does not clear them.
    if (!escort || !escort->HasRare()) return;
    constexpr uint64_t changed = Bit::MapMarchEscortChanged;
    Store(Rare, escort->Rare(), changed);
    // From here on nothing is tested for presence: once the rarity is there, the record is taken
    // as complete and each value overwrites the old one.
    Store(ResourceId, escort->ResourceId(), changed);
    Store(PlunderedCnt, escort->PlunderedCnt(), changed);
    Store(SoldierPower, escort->SoldierPower(), changed);
    Store(ReachTime, escort->ReachTime(), changed);
    Store(ServerId, escort->ServerId(), changed);
    // Assigning replaces the former goods, so loading a record twice does not double them.
    GoodsId.assign(escort->GoodsIdList().begin(), escort->GoodsIdList().end());
    PlunderedGoodsId.assign(escort->PlunderedGoodsIdList().begin(), escort->PlunderedGoodsIdList().end());
  }
  void Clear() override {
    Rare = ResourceId = PlunderedCnt = ReachTime = ServerId = 0;
    SoldierPower = 0;
    GoodsId.clear();
    PlunderedGoodsId.clear();
  }
};

}  // namespace SlgGame
