#pragma once
#include <optional>

#include "worldmap/objects/cities/banner/AllianceFlagData.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/display/KindInfo.h"
#include "worldmap/objects/display/layers/ClientObjBase.h"
#include "worldmap/objects/model/ContentFlags.h"

namespace SlgGame {

namespace TableMain {
struct TableAlliance_map_resource;
struct TableMapPos_AllianceResource;
struct TableResource_Icon;
}  // namespace TableMain

// A fixed place that yields a resource to the alliance which holds it.
class MapAlncRes : public ClientObjBase {
 public:
  static constexpr KindInfo Kind{.type = eMapObjType::AllianceMapRes,
                                 .contentFlag = ContentFlags::FocusMoveCityCollider | ContentFlags::FocusLod |
                                                ContentFlags::FocusAllianceBuildingCollider | ContentFlags::FocusLOD3UIToggle,
                                 .clickType = MapConst::ClickType_AllianceMapRes,
                                 .colliders = true,
                                 .states = KindInfo::ModelAt(1, 4)};

  MapAlncRes();
  // False, with a log line, where its kind, its model or its place is missing.
  bool InitData(const TableMain::TableMapPos_AllianceResource* row);

  const TableMain::TableMapPos_AllianceResource* MapPosCfg = nullptr;
  const TableMain::TableAlliance_map_resource* AlncConfig = nullptr;
  const TableMain::TableResource_Icon* ResourceConfig = nullptr;
  float GatherSpeed = 0;
  std::string ResourceName() const;  // in the language of the moment

  // Its holder; below 1 for none.
  int64_t AlncID = 0;
  std::string AlncName, NickName;
  const std::string& AllianceBanner() const { return _AllianceBanner; }
  void AllianceBanner(std::string_view banner);
  const SlgGame::AllianceFlagData* AllianceFlagData() const { return _allianceFlagData ? &*_allianceFlagData : nullptr; }

  eMapObjType ObjType() const override { return Kind.type; }
  host::Vec3 Position() const override { return _position; }
  host::Vec2 Radius() const override { return _radius; }
  int32_t ModelWidth() const override;
  int32_t ModelHeight() const override;

 private:
  MapObjModelInfoComponent* _modelInfoComponent;
  host::Vec3 _position{0};
  host::Vec2 _radius{0};
  std::string _AllianceBanner;
  std::optional<SlgGame::AllianceFlagData> _allianceFlagData;
};

}  // namespace SlgGame
