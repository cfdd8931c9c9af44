#pragma once
#include "worldmap/objects/heads/MapHeadWidget.h"

namespace SlgGame {

class MapResMine;

// The level of a mine, or the name of an arsenal's gathering spot.
class UI3DBuildingResName : public MapHeadWidget {
 public:
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnRefresh(uint64_t dataDirtyMask) override;

 private:
  Label _txtLevel;
  Ref<MapResMine> _objData;
};

}  // namespace SlgGame
