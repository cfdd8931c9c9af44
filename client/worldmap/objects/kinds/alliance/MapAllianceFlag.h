/*
 * Describes an alliance flag on the world map through a compile-time Kind record, which the
 * constructor hands to the base, and through hooks that carry building events to the flag's
 * content.
 */
#pragma once
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/alliance/shared/AllianceBuilding.h"

namespace SlgGame {

class MapAllianceFlagContent;

// With flags an alliance widens its land.
class MapAllianceFlag : public TerritoryBuilding {
 public:
  // The mask takes FocusLOD3UIToggle out of the common building flags; the flag's view state has
  // no handler of its own for it.
  static constexpr KindInfo Kind{.type = eMapObjType::AllianceFlag,
                                 .contentFlag = KindInfo::kBuildingFlags & ~ContentFlags::FocusLOD3UIToggle,
                                 .clickType = MapConst::ClickType_AllianceFlag,
                                 .modelType = KindInfo::ModelType::NormalGameObjectWithChangeColor,
                                 .colliders = true,
                                 .states = KindInfo::ModelAt(1, 2)};

  MapAllianceFlag();
  MapAllianceFlagContent* Content() const;
  bool IsBuilding() const;  // also while the work rests

 protected:
  void OnBuildingLoaded(const Message::MapObjectAllianceBuilding& building) override;
  void ShowBoomEffect(bool show) override;
};

}  // namespace SlgGame
