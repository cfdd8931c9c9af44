/*
 * Ties a city flag's data to its display. The getters read through one info component, which the
 * constructor adds to the object and which both LoadData overloads are declared to serve. The
 * content gives its base a model state made for this kind, and that state's OnRefresh receives the
 * content together with a mask of changes.
 */
#pragma once
#include "worldmap/objects/components/buildings/CityComponents.h"
#include "worldmap/objects/kinds/building/BuildingContent.h"
#include "worldmap/objects/kinds/cityflag/FlaggedBuild.h"
#include "worldmap/objects/kinds/cityflag/FlaggedResProxy.h"

namespace SlgGame {

namespace Message {
class MapObjectFamousCityFlag;
}

// The flag that an alliance plants at a famous city. Until it stands, only that alliance sees it.
class MapFamousCityFlag : public FlaggedBuild {
 public:
  static constexpr KindInfo Kind = KindOf(eMapObjType::CityFlag);

  // The base is built before _flagData, so AddComponent already has a complete base to add to. The
  // pointer is const and is never reseated.
  MapFamousCityFlag() : FlaggedBuild(Kind), _flagData(AddComponent<MapObjFamousCityFlagInfoComponent>()) {}

  int32_t State() const { return _flagData->State(); }  // 0 and 1 while it is planted, then 2
  int32_t EndTime() const { return _flagData->StateEndTime(); }
  int64_t CityObjId() const { return _flagData->CityObjId(); }

  using FlaggedBuild::LoadData;
  // Without the using-declaration above, the overloads declared here would hide the base's other
  // LoadData.
  bool LoadData(const Message::MapObject& msg) override;
  void LoadData(const Message::MapObjectFamousCityFlag& flag);
  void OnRefreshEvent(uint64_t& mask) override;
  void RefreshForceInVisible();

 private:
  MapObjFamousCityFlagInfoComponent* const _flagData;
};

using MapFamousCityFlagContentResProxy = FlaggedResProxy;

class MapFamousCityFlagViewState_Model : public BuildingModelState<MapFamousCityFlag, FlaggedResProxy> {
 public:
  MapFamousCityFlagViewState_Model() : BuildingModelState(EHeadUIType::CityFlagName, EHeadUIType::SelectCityFlag) {}
  void OnRefresh(Content* owner, uint64_t mask) override;
};

class MapFamousCityFlagContent : public BuildingContent<MapFamousCityFlag, FlaggedResProxy> {
 public:
  MapFamousCityFlagContent() : BuildingContent(std::make_shared<MapFamousCityFlagViewState_Model>()) {}
};

using MapFamousCityFlagViewFSM = MapFamousCityFlagContent::FSM;

}  // namespace SlgGame
