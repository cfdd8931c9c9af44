#pragma once
#include "worldmap/objects/display/KindInfo.h"
#include "worldmap/objects/model/MapObjBase.h"

namespace SlgGame {

class MapObjModelInfoComponent;
class MapObjPositionComponent;
class MapSingle;
namespace TableMain {
struct TableModel_Map;
}

// An object of the server that stands at one place, with a model. Its type and its node are those of its kind.
class MapBuild : public MapObjBase {
 public:
  eMapObjType ObjType() const override { return kind_.type; }
  host::Vec3 Position() const override;
  int32_t ModelWidth() const override;
  int32_t ModelHeight() const override;
  MapObjModelInfoComponent* ModelInfo() const { return _modelInfoData; }
  const TableMain::TableModel_Map* ModelMapCfg() const;

  // The player's march that works inside.
  virtual MapSingle* MineMarchInBuild() const { return nullptr; }
  virtual int32_t MaxReinforceCount() const { return 0; }

  bool LoadData(const Message::MapObject& msg) override;
  void CreateNode() override;
  void RemoveNode(bool destroyed) override;

 protected:
  explicit MapBuild(const KindInfo& kind);
  void TakeModel(const TableMain::TableModel_Map* row);  // with another than before it shows anew
  float HalfModelWidth() const;                          // the bounding radius of most kinds; 2 without a model

  MapObjPositionComponent* const _positionData;
  MapObjModelInfoComponent* const _modelInfoData;

 private:
  const KindInfo& kind_;
};

}  // namespace SlgGame
