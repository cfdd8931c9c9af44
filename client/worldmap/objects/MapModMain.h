#pragma once
#include "engine/core/VlkModule.h"
#include "host/base/Action.h"
#include "worldmap/scene/layers/Layer.h"

namespace SlgGame {

// Puts the game's objects on the world map.
class MapModMain : public VlkGame::VlkModule {
 public:
  static MapModMain& Inst();

  int MapLod = 0;  // 1 to 4; from 3 on march lines stay as they are
  int ViewLod = 0;
  float ViewDist = 0;
  Action<int> Event_OnLodChanged, Event_OnViewLodChanged;
  // The camera's profile calls it with the new level.
  void OnLodChanged(int lod);

  // Of the loaded map. The layers of the kinds of objects go below the second.
  Ref<Velkin::BigSceneFx::Layer> LayerDynamic, LayerMapObject;
  int LayerIDDynamic = 0, LayerIDMapObject = 0;
  // The map calls it once those of the land are there.
  void InitLayers();

  void Start() override;
  void Dispose() override;
};

}  // namespace SlgGame
