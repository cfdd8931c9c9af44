#pragma once
#include <cstdint>

namespace SlgGame {

class CommonContent;
class MapObjAllianceBuildingInfoComponent;

// The scaffold around an alliance's building while it rises. It plays one of three clips, by the durability reached.
class ConstructionModel {
 public:
  void ShowBuildingAnimation();
  void OnBuildingModelLoaded(int32_t handle);
  void UpdateBuildingPhaseEffect(int32_t lod = -1);  // -1: the map's present level
  void DestroyBuildingAnimation();
  int32_t BuildingPhase() const { return _buildingPhase; }  // 0 while no clip plays

 protected:
  // `keyIndex` tells it from the object's other visuals.
  ConstructionModel(CommonContent* content, uint32_t keyIndex) : content_(*content), keyIndex_(keyIndex) {}
  ~ConstructionModel() = default;

  void UpdateConstruction(bool isBuilding);
  virtual bool ConstructionInSight(int32_t lod) const { return lod <= 2; }

 private:
  const MapObjAllianceBuildingInfoComponent* Building() const;
  void PlayPhase(const MapObjAllianceBuildingInfoComponent& building);
  void Pause(bool pause);

  CommonContent& content_;
  const uint32_t keyIndex_;
  int32_t _buildingModelHandle = 0, _buildingPhase = 0;
  bool _buildingModelVisible = false, _buildingPause = false;
};

}  // namespace SlgGame
