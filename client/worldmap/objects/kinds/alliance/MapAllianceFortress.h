/*
 * Describes an alliance fortress on the world map: its Kind record, its building test and the
 * garrison numbers it keeps beside the common building data. The base calls the protected hooks,
 * and these reach the view through Content().
 */
#pragma once
#include "worldmap/objects/components/SmallComponents.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/alliance/shared/AllianceBuilding.h"

namespace SlgGame {

class MapAllianceFortressContent;
namespace Message {
class Garrison;
}

// The heart of an alliance's land, seen from any height.
class MapAllianceFortress : public TerritoryBuilding {
 public:
  // The fortress shares its click type with the flag, so code that branches on clickType alone
  // cannot tell the two apart.
  static constexpr KindInfo Kind{.type = eMapObjType::AllianceFortress,
                                 .contentFlag = KindInfo::kBuildingFlags,
                                 .clickType = MapConst::ClickType_AllianceFlag,
                                 .modelType = KindInfo::ModelType::NormalGameObjectWithChangeColor,
                                 .colliders = true,
                                 .node = {.tag = 0},
                                 .states = KindInfo::ModelAt(1, 4)};

  MapAllianceFortress();
  MapAllianceFortressContent* Content() const;
  bool IsBuilding() const;  // not while the work rests
  void LoadDurabilityNpcData(const Message::Garrison& garrison);

 protected:
  void OnBuildingLoaded(const Message::MapObjectAllianceBuilding& building) override;
  void ShowBoomEffect(bool show) override;

 private:
  // Set in the constructor by AddComponent, and used without a null check afterwards.
  MapObjDurabilityNpcComponent* _durabilityNpc;
};

}  // namespace SlgGame
