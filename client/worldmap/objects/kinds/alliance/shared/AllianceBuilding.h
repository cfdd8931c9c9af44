#pragma once
#include "worldmap/objects/components/buildings/MapObjAllianceBuildingInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjAllianceInfoComponent.h"
#include "worldmap/objects/kinds/building/MapBuildBattle.h"

namespace SlgGame {

// What an alliance's flags, fortresses and fields have in common. The kind adds the two components.
template <class Base>
class AllianceBuilding : public Base {
 public:
  MapObjAllianceBuildingInfoComponent* BuildingInfoComponent() const { return _buildingInfoComponent; }
  const TableMain::TableModel_Map* ModelMapCfg() const { return _buildingInfoComponent->ModelMapConfig; }
  const TableMain::TableAlliance_Build* AllianceBuildingCfg() const { return _buildingInfoComponent->AllianceBuildingConfig; }
  const TableMain::TableAlliance_Build_Show* AllianceBuildingShowCfg() const {
    return _buildingInfoComponent->AllianceBuildShowConfig;
  }
  int32_t ModelId() const;  // -1 without its row
  Message::AllianceBuildingState AlncBuildState() const { return _buildingInfoComponent->AlncBuildState(); }
  float Speed() const { return _buildingInfoComponent->Speed(); }
  int32_t ExpiredTime() const { return _buildingInfoComponent->ExpiredTime; }
  int32_t MaxReinforceCount() const override;
  MapSingle* MineMarchInBuild() const override;

  const AllianceFlagData& FlagData() const { return _allianceInfoData->AllianceFlagData(); }
  bool IsMyAlliance() const override { return _allianceInfoData->IsMyAlliance(); }
  eRelationType RelationType() const override { return IsMyAlliance() ? eRelationType::Ally : eRelationType::Enemy; }

  using Base::LoadData;
  void LoadData(const Message::AllianceSimpleMsg& alliance) { _allianceInfoData->LoadIdentity(alliance); }
  void CreateNode() override;
  void RemoveNode(bool destroyed) override;

 protected:
  // `overrideFilter`: what of the scenery makes room for it.
  AllianceBuilding(const KindInfo& kind, uint32_t overrideFilter) : Base(kind), overrideFilter_(overrideFilter) {}
  void LoadBuilding(const Message::MapObjectAllianceBuilding& building);

  MapObjAllianceInfoComponent* _allianceInfoData = nullptr;
  MapObjAllianceBuildingInfoComponent* _buildingInfoComponent = nullptr;

 private:
  const uint32_t overrideFilter_;
};

// A flag or a fortress: once it stands it holds the land around it, and it can be attacked and burn.
class TerritoryBuilding : public AllianceBuilding<MapBuildBattle> {
 public:
  static constexpr int32_t kCellSize = 4;  // of the territory's grid

  int32_t Durability() const { return _buildingInfoComponent->Durability(); }
  bool IsEffectValid() const;
  // In cells: along x, and along z.
  int32_t TerritoryRange(size_t axis) const;
  int32_t FlagEffectRadius() const { return TerritoryRange(0) * kCellSize; }
  float BoundRadius() const override { return float(FlagEffectRadius()); }
  bool IsMy() const override { return IsMyAlliance(); }

  using AllianceBuilding::LoadData;
  // The header's marches count only in a record without the building's own part.
  bool LoadData(const Message::MapObject& msg) override;
  std::string GetDebugString(bool isDetail) const override;

 protected:
  explicit TerritoryBuilding(const KindInfo& kind);
  virtual void OnBuildingLoaded(const Message::MapObjectAllianceBuilding& building) = 0;
};

extern template class AllianceBuilding<MapBuild>;
extern template class AllianceBuilding<MapBuildBattle>;

}  // namespace SlgGame
