#pragma once
#include "worldmap/objects/cities/models/MapModel.h"
#include "worldmap/objects/display/layers/ClientObjectMgrBase.h"

namespace SlgGame {

// No table lists the landmarks: the hot-update half adds them to each map that has loaded.
class MapModelMgr : public ClientObjectMgrBase<MapModel, MapModelContent> {
 public:
  bool HideInWarFog() const override { return true; }
  bool InitDataFromTable() override { return true; }

  // False without a map, and where the id is taken.
  bool Add(std::shared_ptr<MapModel> model) {
    if (!_dataInitialized || !_dataMap.try_emplace(model->id, model).second) return false;
    model->IndexInMgr = int32_t(_dataArray.size());
    CreateTableNode(*_dataArray.emplace_back(model.get()));
    return true;
  }
};

}  // namespace SlgGame
