// What the debug module draws into the world.
#include "diagnostics/debug/DebugMod.h"
#include "host/draw/Material.h"
#include "host/draw/MeshRenderer.h"
#include "host/gui/Gizmos.h"
#include "host/objects/GameObject.h"
#include "resources/handles/GameObjectRes.h"

using host::Gizmos;

namespace SlgGame {
namespace {

// Only OnDrawGizmos empties the lists of temporary shapes. These limits keep them from growing
// without end while no drawing pass comes; what is beyond them is dropped.
constexpr size_t kMostSpheres = 2'000, kMostBoxes = 10'000;

// The ground is the plane of x and z, so the y of a rectangle becomes z.
host::Vec3 Middle(const host::Rect& rect, float height) { return {rect.Center().x, height, rect.Center().y}; }

}  // namespace

void DebugMod::GizmosRect::Draw() { Gizmos::WireCube(center, size, color); }
void DebugMod::GizmosSphere::Draw() { Gizmos::WireSphere(center, radius, color); }
void DebugMod::GizmosRay::Draw() { Gizmos::Line(ray.origin, ray.Point(length), color); }
void DebugMod::GizmosLine::Draw() { Gizmos::Line(pointA, pointB, color); }

DebugMod::GameObjectRectDrawer::GameObjectRectDrawer(Text name, host::Rect rect, float height, Color color, Text templateName,
                                                     host::Transform* parent)
    : IDrawDebugArea(name), parent(parent), color(color), rect(rect), templateName(templateName), height(height) {}

// Defined here, where GameObjectRes is a complete type; the header only declares it, and
// unique_ptr can't delete it there.
DebugMod::GameObjectRectDrawer::~GameObjectRectDrawer() = default;

void DebugMod::GameObjectRectDrawer::Draw() {
  // The handle is kept, so drawing again moves the same one to the present values.
  if (!res_) res_ = std::make_unique<GameObjectRes>();
  res_->Name(templateName);
  res_->parent(parent);
  res_->position(Middle(rect, height));
  // The template measures 10 by 10, so a rectangle of 40 by 10 needs a scale of 4 and 1.
  res_->localScale({rect.width * 0.1f, 1, rect.height * 0.1f});
  // Set before Load, so that even a load that ends at once would find its listener.
  res_->OnResLoaded = {this, &GameObjectRectDrawer::OnLoaded};
  res_->Active(true);
  res_->Load();
}

void DebugMod::GameObjectRectDrawer::OnLoaded() {
  host::GameObject* marker = res_->GameObject();
  if (!marker) return;
  marker->Name(name);
  auto* renderer = marker->GetComponent<host::MeshRenderer>();
  // A template without a renderer or material keeps its look.
  if (host::Material* material = renderer ? renderer->Material() : nullptr) material->SetColor("_BaseColor", color);
}

// The marker leaves the scene with its handle; another Draw would make a new one.
void DebugMod::GameObjectRectDrawer::Destroy() { res_.reset(); }

// Stores a shape under its name and kind. A match is overwritten in place, so calling this every
// frame with one name doesn't lengthen the list. The search is linear.
template <class Shape>
void DebugMod::Keep(Shape shape) {
  for (auto& kept : _gizmosDrawList) {
    // The cast tells the kinds apart: a sphere and a line may both be called "a".
    if (auto* same = kept->name == shape.name ? dynamic_cast<Shape*>(kept.get()) : nullptr) {
      *same = std::move(shape);
      return;
    }
  }
  _gizmosDrawList.push_back(std::make_unique<Shape>(std::move(shape)));
}

void DebugMod::DrawGizmos(Text name, const host::Rect& rect, Color color, float height) {
  // A flat box 0.5 thick stands for the rectangle; its height becomes the depth along z.
  Keep(GizmosRect(name, color, Middle(rect, height), {rect.width, 0.5f, rect.height}));
}
void DebugMod::DrawGizmos(Text name, Vec3 center, float radius, Color color) { Keep(GizmosSphere(name, color, center, radius)); }
void DebugMod::DrawGizmos(Text name, Color color, const host::Ray& ray, float length) { Keep(GizmosRay(name, color, ray, length)); }
void DebugMod::DrawGizmos(Text name, Color color, Vec3 lineStart, Vec3 lineEnd) {
  Keep(GizmosLine(name, color, lineStart, lineEnd));
}

void DebugMod::ClearGizmos(Text name) {
  // Takes the shapes of every kind that bear the name.
  std::erase_if(_gizmosDrawList, [&](const auto& shape) { return shape->name == name; });
}

void DebugMod::DrawSphereTemp(Color color, Vec3 position, float radius) {
  if (_tempDrawSphereList.size() <= kMostSpheres) _tempDrawSphereList.push_back({color, position, radius});
}

void DebugMod::DrawAABBTemp(Vec3 center, Vec3 size, Color color) {
  if (_tempDrawAABBList.size() <= kMostBoxes) _tempDrawAABBList.push_back({color, center, size});
}

void DebugMod::OnDrawGizmos() {
  for (auto& shape : _gizmosDrawList) shape->Draw();
  for (auto& sphere : _tempDrawSphereList) Gizmos::WireSphere(sphere.position, sphere.radius, sphere.color);
  for (auto& box : _tempDrawAABBList) Gizmos::WireCube(box.center, box.size, box.color);
  // Temporary shapes last for one pass, so whoever wants to see them longer must add them again
  // each frame.
  _tempDrawSphereList.clear();
  _tempDrawAABBList.clear();
}

void DebugMod::DrawGameObjectRect(Text name, const host::Rect& rect, float height, Color color) {
  if (!_debugAreaParent) _debugAreaParent = host::GameObject::Create("DebugAreaRoot");
  // The drawer lives on the heap because its load callback holds its address, which must survive
  // growth of the list.
  auto marker =
      std::make_unique<GameObjectRectDrawer>(name, rect, height, color, "DebugArea.prefab", _debugAreaParent->transform());
  marker->Draw();
  // Names aren't compared here: two calls with "farm" leave two markers until all are cleared.
  _debugGameObjectList.push_back(std::move(marker));
}

void DebugMod::ClearGameObjectRect() {
  for (auto& marker : _debugGameObjectList) marker->Destroy();
  _debugGameObjectList.clear();
}

}  // namespace SlgGame
