/*
 * Defines the tower and the vortex as flagged buildings, along with the contents that display
 * them. Each building keeps its own values in a component added at construction and reads them
 * back through its getters. Each content supplies a single model state, and a refresh runs from
 * that state to the shared FlaggedResProxy and on to its UI proxy.
 */
#pragma once
// The two buildings of the worm activity. Their models are those of the activity's row.
#include "worldmap/objects/components/buildings/WormComponents.h"
#include "worldmap/objects/kinds/building/BuildingContent.h"
#include "worldmap/objects/kinds/cityflag/FlaggedBuild.h"
#include "worldmap/objects/kinds/cityflag/FlaggedResProxy.h"

namespace SlgGame {

class MapWormTower : public FlaggedBuild {
 public:
  static constexpr KindInfo Kind = KindOf(eMapObjType::MapWormTower);

  // The base is constructed first, so AddComponent can be called in the initializer. The pointer
  // is const and stays the same for the building's life.
  MapWormTower() : FlaggedBuild(Kind), _infoData(AddComponent<MapObjectWormTowerInfoComponent>()) {}

  int32_t ActID() const { return _infoData->ActID(); }
  int64_t NextMarchSec() const { return _infoData->NextMarchSec(); }

  using FlaggedBuild::LoadData;
  bool LoadData(const Message::MapObject& msg) override;

 private:
  MapObjectWormTowerInfoComponent* const _infoData;
};

class MapWormVortex : public FlaggedBuild {
 public:
  static constexpr KindInfo Kind = KindOf(eMapObjType::MapWormVortex);

  MapWormVortex() : FlaggedBuild(Kind), _infoData(AddComponent<MapObjectWormVortexInfoComponent>()) {}

  int32_t ActID() const { return _infoData->ActID(); }
  int64_t VortexEndTick() const { return _infoData->VortexEndTick(); }

  using FlaggedBuild::LoadData;
  bool LoadData(const Message::MapObject& msg) override;

 private:
  MapObjectWormVortexInfoComponent* const _infoData;
};

// The name widget is a template argument, which leaves the constructor without parameters, as the
// make_shared calls of the contents need.
template <class MAPOBJ, EHeadUIType NameWidget>
class WormViewState : public BuildingModelState<MAPOBJ, FlaggedResProxy> {
 public:
  using Content = BuildingContent<MAPOBJ, FlaggedResProxy>;
  WormViewState() : BuildingModelState<MAPOBJ, FlaggedResProxy>(NameWidget) {}

  void OnRefresh(Content* owner, uint64_t mask) override {
    // A mask equal to All does not rebuild the model; a partial mask with the model bit does.
    if (mask != DataRefreshedBitFlag::All && mask & DataRefreshedBitFlag::ModelInfoChanged) {
      owner->ResProxy->DestroyModel();  // with the effect that hangs on it
      owner->ResProxy->ShowModel();
    }
    // Follows the model swap, so a mask with both bits does not refresh the flag on a model about
    // to be destroyed.
    if (mask & DataRefreshedBitFlag::AllianceChanged) owner->ResProxy->RefreshAllianceFlagEffect();
    owner->ResProxy->UIProxy->OnRefresh(mask);
  }
};

using MapWormTowerContentResProxy = FlaggedResProxy;
using MapWormTowerViewState_Model = WormViewState<MapWormTower, EHeadUIType::MapSimpleObjName>;
class MapWormTowerContent : public BuildingContent<MapWormTower, FlaggedResProxy> {
 public:
  MapWormTowerContent() : BuildingContent(std::make_shared<MapWormTowerViewState_Model>()) {}
};
using MapWormTowerViewFSM = MapWormTowerContent::FSM;

using MapWormVortexContentResProxy = FlaggedResProxy;
using MapWormVortexViewState_Model = WormViewState<MapWormVortex, EHeadUIType::WormVortexName>;
class MapWormVortexContent : public BuildingContent<MapWormVortex, FlaggedResProxy> {
 public:
  MapWormVortexContent() : BuildingContent(std::make_shared<MapWormVortexViewState_Model>()) {}
};
using MapWormVortexViewFSM = MapWormVortexContent::FSM;

}  // namespace SlgGame
