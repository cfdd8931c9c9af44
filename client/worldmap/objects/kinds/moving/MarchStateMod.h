#pragma once
#include <array>
#include <map>
#include <string>

#include "host/base/Math.h"
#include "host/base/Ref.h"
#include "worldmap/objects/MapComponent.h"

namespace host {
class GameObject;
class Transform;
}  // namespace host

namespace SlgGame {

class MapSingle;
class ObjectDataBase;
namespace TableMain {
struct TableMarch_StatusNew;
}

// Puts marches and their targets into words, and watches the one that the camera follows. The map doesn't run it.
class MarchStateMod : public MapComponent {
 public:
  using StatusRow = const TableMain::TableMarch_StatusNew*;
  static MarchStateMod& Inst();
  static float ZoruvMoveSpeedSqrt;  // squared distance a second from which a move is quick

  void SetFollowSceneObject(host::GameObject* object);
  void ClearFollowSceneObject();
  bool InFollowMapObject() const;
  bool InZoruvMove();  // it has moved quickly since this was last asked

  // The row that fits best, down to the one with id 0.
  StatusRow GetStatusNewTable(const MapSingle* march);
  StatusRow GetTable(int32_t troopType, int32_t marchType, int32_t status, int32_t destination);
  void ClearStateCache() { rows_.clear(); }
  // Hundreds say what kind of object the target is, the rest which sort of those.
  int32_t GetHMarchDestination(const MapSingle* march) const;

  std::string GetMarchDescParam(const MapSingle* march, int32_t paramType) const;
  std::string GetMarchName(ObjectDataBase* obj) const;
  host::Color GetColorByRing(int32_t ring) const;

 private:
  Ref<host::Transform> followed_;
  host::Vec3 lastPosition_{0};
  double lastCheckTime_ = 0;
  std::map<std::array<int32_t, 4>, StatusRow> rows_;
};

}  // namespace SlgGame
