/*
 * Fills an object's model fields from a row of Model_Map. A skin id leads through TableDressUp to
 * a model id, a model id leads to its row, and the SetModel that takes a row writes the fields.
 */
#include "worldmap/objects/components/MapObjModelInfoComponent.h"

#include "config/tables/TableDressUp.h"
#include "config/tables/TableLodUIControl.h"
#include "config/tables/TableModel_Map.h"
#include "engine/core/D.h"
#include "host/base/Text.h"
#include "host/base/Type.h"
#include "worldmap/objects/components/Conversions.h"
#include "worldmap/objects/model/ObjectDataBase.h"

using namespace SlgGame::TableMain;

namespace SlgGame {

void MapObjModelInfoComponent::SetModel(int32_t modelId) {
  // Ids below 1 are refused, so -1 comes back through Clear and not through here.
  if (modelId < 1 || modelId == modelId_) return;
  if (auto* row = TableModel_Map::Get(modelId, false)) SetModel(row);
  else VlkGame::D::Error("{0} SetModel not found TableModel_Map, id={1}", host::FullName(typeid(*Owner)), modelId);
}

void MapObjModelInfoComponent::SetModel(const TableModel_Map* row) {
  // The id is stored first and gates the rest: when Store returns false, the fields below keep
  // their values.
  if (!row || !Store(modelId_, row->id, Bit::ModelInfoChanged)) return;
  if (row->LodUI_id > 0) LodUIControl = TableLodUIControl::Get(row->LodUI_id);
  ModelCfg = row;
  ResName = std::string_view(row->ResName);
  Rotation = AboutUp(float(row->Rotation));
  Scale = host::Vec3(row->ModelScale);
  if (row->ModelSize.size() >= 2) {
    ModelWidth = row->ModelSize[0];
    ModelHeight = row->ModelSize[1];
  } else {
    VlkGame::D::Error("[MapObjModelInfoComponent.SetModel] the ModelSize of Model_Map {0} needs two numbers", row->id);
    ModelWidth = ModelHeight = 1;
  }
}

void MapObjModelInfoComponent::SetSkinModel(std::string_view skinId) {
  auto* dress = skinId.empty() ? nullptr : TableDressUp::Get(skinId);
  if (!dress) return;
  // showResource holds a model id as text, so "12" ends in SetModel(12), which logs an error if
  // Model_Map lacks that row.
  if (auto model = host::ParseNumber<int32_t>(dress->showResource)) SetModel(*model);
  else host::Console::Write(host::LogType::Error, host::Format("SetSkinModel {0} ", skinId));
}

}  // namespace SlgGame
