/*
 * Describes an alliance resource field, whose numbers mostly live in the building info component
 * and are read through it. It builds on AllianceBuilding over MapBuild rather than on the
 * territory base used by the flag and the fortress.
 */
#pragma once
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/alliance/shared/AllianceBuilding.h"

namespace SlgGame {

class MapAllianceResContent;

// A field at which the members of an alliance gather together.
class MapAllianceRes : public AllianceBuilding<MapBuild> {
 public:
  static constexpr KindInfo Kind{.type = eMapObjType::AllianceRes,
                                 .contentFlag = KindInfo::kBuildingFlags,
                                 .clickType = MapConst::ClickType_AllianceRes,
                                 .modelType = KindInfo::ModelType::AnimationGameObjectWithChangeColor,
                                 .colliders = true,
                                 .states = KindInfo::ModelAt(1, 3)};
  // Counts from 1 without gaps: Food is 2, Wood 3 and Crystal 4. ResWeight relies on this for its
  // range check and its table index.
  enum Currency : int32_t { Ore = 1, Food, Wood, Crystal };

  MapAllianceRes();
  MapAllianceResContent* Content() const;

  int32_t BuildId() const { return _buildingInfoComponent->AllianceBuildingId(); }
  bool IsBuilding() const { return false; }
  int32_t CurrencyType() const;  // -1 without its row
  float ResWeight() const;
  int32_t CollectingCount() const { return _buildingInfoComponent->CollectingCount(); }
  int32_t LastCalcTime() const { return _buildingInfoComponent->LastCalcTime; }
  float RemainRes() const;  // by now

  using AllianceBuilding::LoadData;
  bool LoadData(const Message::MapObject& msg) override;
  void Clear() override;
  std::string GetDebugString(bool isDetail) const override;

 private:
  // Below or equal to 0 means not computed. It is mutable because ResWeight is const and fills it
  // on the first call.
  mutable float _resWeight = -1;
};

}  // namespace SlgGame
