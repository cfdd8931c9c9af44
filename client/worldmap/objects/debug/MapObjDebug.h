#pragma once
// Flat coloured meshes that show how the server sees an object, beside how the client does: an army's radius and facing,
// a building's outline, a skill's area. Objects get theirs while MapMainFix::DebugConditionShowSCDebugArea is on.
#include <span>
#include <unordered_map>
#include <vector>

#include "host/base/Math.h"
#include "host/objects/Component.h"

namespace host {
class Material;
class Mesh;
}  // namespace host

namespace SlgGame {

class MapObjDebugComponent;

enum class eMapObjDebugType : int32_t { None, Raduis, Direction, ResetPosition, OutOfBattle };

class MapObjDebug : public host::Component {
  DESCRIBE(MapObjDebug, host::Component)

 public:
  using Points = std::span<const host::Vec3>;
  struct Lists {
    std::vector<host::Vec3> vertices;
    std::vector<int> triangles;
    std::vector<host::Vec3> normals;
    std::vector<host::Vec2> uvs;
  };

  eMapObjDebugType objDebugType = eMapObjDebugType::None;

  // Each adds to what the object has. The record must last until Clear.
  static void CreateArmy(int64_t objId, host::GameObject* root, const MapObjDebugComponent* debugInfo);
  static void CreateBuild(int64_t objId, host::GameObject* root, int32_t buildId);
  // For three seconds, at the first point: 1 a disc, 2 the polygon, any other a sector.
  static void CreateSkill(int32_t type, float radius, float angle, Points points);
  static void Clear(int64_t objId);
  static void ClearAll();

  static MapObjDebug* Create(const std::string& name, const host::Color& color);
  static void UpdateMesh(host::GameObject* go, Points points);
  static void UpdateMesh(host::GameObject* go, float radius, float angle);  // degrees, around +z
  static void CulSphere(float radius, float angle, Lists& lists, int32_t step = 10);
  static void CulCube(Points points, Lists& lists);

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
  void OnDestroy() override;

 private:
  static std::unordered_map<int64_t, std::vector<Ref<host::GameObject>>> _cacheGameObjects;
  static host::GameObject* Add(int64_t objId, host::GameObject* root, const char* name, const host::Color& color,
                               const host::Vec3& place, eMapObjDebugType type, const MapObjDebugComponent* record);

  const MapObjDebugComponent* _marchDebugInfo = nullptr;
  Ref<host::Mesh> mesh_;
  Ref<host::Material> material_;
};

}  // namespace SlgGame
