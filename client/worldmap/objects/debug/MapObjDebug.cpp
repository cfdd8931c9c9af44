/*
 * Builds flat debug meshes, either a fan round a first vertex or a lone triangle, and keeps those
 * tied to a map object in a static cache under its id. Create makes a bare object with its own
 * mesh and material, Add hangs it under a root and caches it, and UpdateMesh fills the mesh.
 * Pieces given a record read it again in Update, so the record must outlive them or be dropped
 * through Clear. Skill areas bypass the cache and expire on a timer.
 */
#include "worldmap/objects/debug/MapObjDebug.h"

#include "army/data/BuildData.h"
#include "host/base/Format.h"
#include "host/base/Numbers.h"
#include "host/draw/Material.h"
#include "host/draw/Mesh.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "worldmap/objects/components/MapObjDebugComponent.h"

using host::GameObject;
using host::Vec3;

namespace SlgGame {

REGISTER(MapObjDebug);
decltype(MapObjDebug::_cacheGameObjects) MapObjDebug::_cacheGameObjects;

namespace {
host::Color Bytes(float r, float g, float b, float a) { return {r / 255, g / 255, b / 255, a / 255}; }
const host::Color clientColor = Bytes(80, 219, 231, 100), clientDirColor = Bytes(0, 255, 0, 180),
                  serDirColor = Bytes(0, 0, 255, 180), outOfBattleColor = Bytes(229, 209, 31, 100);
constexpr Vec3 kUnderFoot{0, 0.03f, 0};

// Around the first vertex, where there are no triangles yet.
void FinishFan(MapObjDebug::Lists& lists) {
  // Triangles set beforehand are kept, as for a three-point outline. Otherwise n vertices give n -
  // 2 triangles: four give (1, 0, 2) and (2, 0, 3).
  if (lists.triangles.empty())
    for (int i = 1; i + 1 < int(lists.vertices.size()); ++i) lists.triangles.insert(lists.triangles.end(), {i, 0, i + 1});
  lists.normals.assign(lists.vertices.size(), {0, 1, 0});
  for (const Vec3& vertex : lists.vertices) lists.uvs.emplace_back(vertex.x, vertex.z);
}

// The object must carry a MeshFilter that already has a mesh, as Create arranges. Empty lists
// leave that mesh cleared.
void Write(GameObject& go, const MapObjDebug::Lists& lists) {
  host::Mesh& mesh = *go.GetComponent<host::MeshFilter>()->SharedMesh();
  mesh.Clear();
  if (lists.vertices.empty()) return;
  mesh.Vertices(lists.vertices);
  mesh.Triangles(lists.triangles);
  mesh.Normals(lists.normals);
  mesh.Uvs(lists.uvs);
  mesh.RecalculateNormals();
}
}  // namespace

void MapObjDebug::CulSphere(float radius, float angle, Lists& lists, int32_t step) {
  lists = {.vertices = {Vec3(0)}};
  // Rounds the number of steps up, so step must be above zero. At 95 degrees and step 10 this is
  // (95 + 9) / 10 = 10 steps, and the last, which would land at 52.5, is cut to 47.5. At 360 the
  // first and last rim vertices coincide and close the disc.
  const int32_t count = (host::Truncate(angle) + step - 1) / step;
  for (int32_t m = 0; m <= count; ++m)
    lists.vertices.push_back(AboutUp(std::min(angle / 2, float(m * step) - angle / 2)) * Vec3(0, 0, radius));
  FinishFan(lists);
}

void MapObjDebug::CulCube(Points points, Lists& lists) {
  lists = {.vertices = {points.begin(), points.end()}};
  if (points.empty()) return;
  // Three points are a triangle already and need no centre.
  if (points.size() == 3) {
    lists.triangles = {0, 1, 2};
  } else {
    Vec3 centre(0);
    for (const Vec3& point : points) centre += point / float(points.size());
    // The fan's centre is the mean in x and z but takes its height from the first point. Repeating
    // that point at the end closes the ring, so four points become six vertices and four
    // triangles.
    lists.vertices.insert(lists.vertices.begin(), {centre.x, points[0].y, centre.z});
    lists.vertices.push_back(points[0]);
  }
  FinishFan(lists);
}

void MapObjDebug::UpdateMesh(GameObject* go, Points points) {
  Lists lists;
  CulCube(points, lists);
  Write(*go, lists);
}

void MapObjDebug::UpdateMesh(GameObject* go, float radius, float angle) {
  Lists lists;
  CulSphere(radius, angle, lists);
  Write(*go, lists);
}

MapObjDebug* MapObjDebug::Create(const std::string& name, const host::Color& color) {
  GameObject* go = GameObject::Create(name);
  go->transform()->Position({0, 0.01f, 0});
  auto* debug = go->AddComponent<MapObjDebug>();
  debug->mesh_ = new host::Mesh;
  debug->material_ = new host::Material("UI/ColorMask");
  debug->material_->SetColor("_Color", color);
  go->AddComponent<host::MeshFilter>()->SharedMesh(debug->mesh_.get());
  go->AddComponent<host::MeshRenderer>()->SharedMaterial(debug->material_.get());
  return debug;
}

// Create makes a mesh and a material for each object, so they have to go with it.
void MapObjDebug::OnDestroy() {
  host::Destroy(mesh_);
  host::Destroy(material_);
}

// Appends to the id's list, so one object can have several pieces. The place is relative to the
// root, and the returned pointer is only borrowed.
GameObject* MapObjDebug::Add(int64_t objId, GameObject* root, const char* name, const host::Color& color, const Vec3& place,
                             eMapObjDebugType type, const MapObjDebugComponent* record) {
  MapObjDebug* debug = Create(name, color);
  debug->objDebugType = type;
  debug->_marchDebugInfo = record;
  debug->transform()->Parent(root->transform(), false);
  debug->transform()->LocalPosition(place);
  return _cacheGameObjects[objId].emplace_back(debug->gameObject()).get();
}

void MapObjDebug::CreateArmy(int64_t objId, GameObject* root, const MapObjDebugComponent* debugInfo) {
  if (!debugInfo) return;
  using enum eMapObjDebugType;
  auto arrow = [](float length) { return std::array<Vec3, 3>{{{-0.2f, 0, 0}, {0, 0, length}, {0.2f, 0, 0}}}; };
  // Server shapes lie at 0.05, between the client's disc at 0.03 and its arrow at 0.07, so that
  // the client's and the server's shapes don't share a plane.
  const Vec3 rim{0, 0.05f, debugInfo->Radius()};
  // The disc is built with radius 1 because Update scales it by the record's radius; a new radius
  // then needs no new mesh.
  UpdateMesh(Add(objId, root, "Debug_Client", clientColor, kUnderFoot, Raduis, debugInfo), 1, 360);
  // Without a record, Update leaves this arrow as it was placed here.
  UpdateMesh(Add(objId, root, "Debug_ClientDirection", clientDirColor, {0, 0.07f, rim.z}, ResetPosition, nullptr), arrow(0.4f));
  GameObject* facing = Add(objId, root, "Debug_ServerDirection", serDirColor, rim, Direction, debugInfo);
  facing->transform()->Rotation(AboutUp(float(debugInfo->Direction())));
  UpdateMesh(facing, arrow(0.6f));
  UpdateMesh(Add(objId, root, "Debug_ServerOutOfBattleDis", outOfBattleColor, rim, OutOfBattle, debugInfo), 1, 360);
}

// Draws nothing if the build data isn't loaded or has no region with this id. The outline has no
// record, so it stays as built.
void MapObjDebug::CreateBuild(int64_t objId, GameObject* root, int32_t buildId) {
  using ECS::Zarn::BuildData;
  if (!BuildData::buildInst) return;
  const auto& regions = BuildData::buildInst->regions;
  if (auto region = std::ranges::find(regions, buildId, &BuildData::Region::Id); region != regions.end())
    UpdateMesh(Add(objId, root, "Debug_Client", clientColor, kUnderFoot, eMapObjDebugType::None, nullptr), region->Points);
}

void MapObjDebug::CreateSkill(int32_t type, float radius, float angle, Points points) {
  if (points.empty()) return;
  const host::Color color = type == 1 ? Bytes(204, 81, 28, 250) : type == 2 ? Bytes(203, 81, 93, 250) : Bytes(255, 22, 0, 250);
  GameObject* go = Create(host::Format("Debug_WarningMesh_{0}", type), color)->gameObject();
  // The timer alone removes this object: it isn't in the cache, so Clear and ClearAll don't reach
  // it.
  host::Destroy(go, 3);
  go->transform()->Position(points[0]);
  if (type != 2) return UpdateMesh(go, radius, type == 1 ? 360 : angle);
  std::vector<Vec3> outline;
  // The object stands at the first point, so the outline is made relative to it and flattened:
  // with a first point of (10, 2, 5), (13, 4, 9) becomes (3, 0, 4).
  for (const Vec3& point : points) outline.push_back((point - points[0]) * Vec3(1, 0, 1));
  UpdateMesh(go, outline);
}

void MapObjDebug::Clear(int64_t objId) {
  if (_cacheGameObjects.empty()) return;
  // Taking the entry out of the map is also what lets the loop in ClearAll end. An unknown id does
  // nothing.
  if (auto meshes = _cacheGameObjects.extract(objId))
    for (const auto& go : meshes.mapped()) {
      // The record may go before the frame ends.
      if (auto* debug = go ? go->GetComponent<MapObjDebug>() : nullptr) debug->_marchDebugInfo = nullptr;
      host::Destroy(go);
    }
}

void MapObjDebug::ClearAll() {
  while (!_cacheGameObjects.empty()) Clear(_cacheGameObjects.begin()->first);
}

void MapObjDebug::Update() {
  using enum eMapObjDebugType;
  if (!_marchDebugInfo || objDebugType == None) return;
  host::Transform& mine = *transform();
  if (objDebugType == Raduis) mine.LocalScale(Vec3(_marchDebugInfo->Radius()));
  if (objDebugType == Direction) mine.Rotation(AboutUp(float(_marchDebugInfo->Direction())));
  if (objDebugType == OutOfBattle) mine.LocalScale(Vec3(_marchDebugInfo->OutOfBattleDis()));
  if (mine.LocalPosition().x != 0)
    mine.LocalPosition(objDebugType == Raduis ? kUnderFoot : Vec3(0, 0.05f, _marchDebugInfo->Radius()));
}

}  // namespace SlgGame
