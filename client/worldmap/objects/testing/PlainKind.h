#pragma once
#include "messages/game/map_objects.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {

// An object with a place and a node, and nothing to show. It refuses a record without a place.
class PlainObj : public MapObjBase {
 public:
  using NodeHelper = Velkin::BigSceneFx::NodeHelper;

  eMapObjType ObjType() const override { return eMapObjType::MapWormTower; }
  host::Vec3 Position() const override { return position_; }
  bool LoadData(const Message::MapObject& record) override {
    position_ = MapUtils::MsgMapPosToClientPosV3(record.ObjHeader()->Pos());
    return MapObjBase::LoadData(record) && record.ObjHeader()->HasPos();
  }
  void CreateNode() override {
    node = NodeHelper::CreateNode(id, MapModMain::Inst().LayerIDMapObject, true, 255, 0, false, DataSerialNum(), false, position_.x,
                                  position_.y, position_.z, 1, false);
  }
  void RemoveNode(bool destroyed) override {
    if (node) {
      NodeHelper::RemoveNode(std::exchange(node, 0));
      MapObjBase::RemoveNode(destroyed);
    }
  }

 private:
  host::Vec3 position_{0};
};

// While it lives, ids from kPlain on are PlainObjs.
struct PlainKind {
  static constexpr int64_t kPlain = 3'000'000;

  ~PlainKind() { MapKinds::Get(eMapObjType::MapWormTower).objClass = real; }
  std::optional<MapObjClass> real = std::exchange(MapKinds::Get(eMapObjType::MapWormTower).objClass, MapObjClass::Of<PlainObj>());
};

}  // namespace SlgGame
