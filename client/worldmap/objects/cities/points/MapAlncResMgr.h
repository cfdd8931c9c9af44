/*
 * Declares the manager that loads alliance resource points from their table and updates their
 * holders from server messages.
 */
#pragma once
#include <span>

#include "worldmap/objects/cities/points/MapAlncResContent.h"
#include "worldmap/objects/display/layers/ClientObjectMgrBase.h"

namespace SlgGame {

namespace Message {
class AllianceSimpleMsg;
}

class MapAlncResMgr : public ClientObjectMgrBase<MapAlncRes, MapAlncResContent> {
 public:
  bool HideInWarFog() const override { return true; }
  bool InitDataFromTable() override {
    InitObj();
    return true;
  }
  void InitObj();

  void RecvMapAlncResMsg(std::span<const int64_t> ids, std::span<const Message::AllianceSimpleMsg* const> infos);
  void RecvRemoveMapAlncResMsg(std::span<const int64_t> ids);

 private:
  // Null for an unknown id, with an error in the log, so callers must check the result.
  MapAlncRes* Named(int64_t id) const;
};

}  // namespace SlgGame
