#pragma once
#include <string>

#include "host/base/Math.h"
#include "resources/IResourceManager.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

namespace TableMain {
struct TableLodUIControl;
struct TableModel_Map;
}  // namespace TableMain

// The model of a building, by its row of Model_Map.
class MapObjModelInfoComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  std::string ResName;
  int32_t Layer = 13;
  Velkin::Resources::LoadPriority LoadPriority{};
  host::Quat Rotation{0, 0, 0, 0};
  host::Vec3 Scale{0};
  int32_t ModelWidth = 1, ModelHeight = 1;
  const TableMain::TableModel_Map* ModelCfg = nullptr;
  const TableMain::TableLodUIControl* LodUIControl = nullptr;  // its icon from afar

  int32_t ModelId() const { return modelId_; }  // -1 for none
  // Without a row the model stays as it was.
  void SetModel(int32_t modelId);
  void SetModel(const TableMain::TableModel_Map* row);
  void SetSkinModel(std::string_view skinId);

  void Clear() override {
    modelId_ = -1;
    ModelCfg = nullptr;
    LodUIControl = nullptr;
    ResName.clear();
  }

 private:
  int32_t modelId_ = -1;
};

}  // namespace SlgGame
