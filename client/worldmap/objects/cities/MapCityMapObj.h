#pragma once
#include "util/pools/SafeHandler.h"
#include "worldmap/objects/model/MapObjBase.h"

namespace SlgGame {

class MapCity;
class MapObjPositionComponent;

// Stands in the registry for something of a table, under its id. Nothing draws it.
class StrongholdMapObj : public MapObjBase {
 public:
  virtual SlgGame::MapCity* MapCity() const = 0;

  // The city's.
  int32_t ModelWidth() const override;
  int32_t ModelHeight() const override;
  int64_t AllianceId() const override;
  bool IsMyAlliance() const override;

  bool LoadData(const Message::MapObject& record) override;
  void OnRemove() override {
    RemoveNode(true);
    id = -1;
  }
  std::string GetDebugString(bool isDetail) const override;

 protected:
  explicit StrongholdMapObj(int64_t objId);

 private:
  MapObjPositionComponent* _positionData;
};

// Takes the server's records for a city.
class MapCityMapObj : public StrongholdMapObj {
 public:
  explicit MapCityMapObj(SlgGame::MapCity* city);

  SlgGame::MapCity* MapCity() const override;
  eMapObjType ObjType() const override;
  host::Vec3 Position() const override;
  bool ForceReqDetail() const override;
  bool CanRelease() const override { return false; }
  bool LoadData(const Message::MapObject& record) override;
  void OnRemove() override;

  void ShowBeAttackedEffect(bool show);  // it shows only from near
  static float GetEffectScale();

 private:
  Ref<SlgGame::MapCity> city_;
  std::shared_ptr<Utils::SafeHandler> _beAttackedEffect;
};

}  // namespace SlgGame
