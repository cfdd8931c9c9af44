#include "diagnostics/tools/GrassDemo.h"

#include "host/assets/BuiltIn.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/base/Numbers.h"
#include "host/draw/Camera.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/Fields.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"
#include "host/window/Input.h"

using host::Input;
using host::Key;
using host::Material;
using host::Vec3;

namespace GrassDemoScript {
namespace {

constexpr float kGroundHeight = 105;

int Cell(float coordinate) { return host::Truncate(coordinate / RendererGrid::PER_BLOCK_SIZE); }

bool IsTree(std::string_view name) {
  return name == "leaf" || name == "branch" || name == "leaf_lod" || name == "leaf _lod" || name.ends_with("_imposter") ||
         name.ends_with("_shadow_caster");
}

bool IsGrass(const Material* material) {
  return material && (material->Name().starts_with("grassMat_group_") || material->Name().starts_with("GrassMat_"));
}

}  // namespace

void IPlayer::EndAndCallBack() {
  OnEnd();
  if (onCallBack) onCallBack(*this);
}

void RendererGrid::Add(host::Renderer* renderer) {
  if (!renderer) return;
  int x = Cell(renderer->transform()->Position().x), z = Cell(renderer->transform()->Position().z);
  if (std::min(x, z) >= 0 && std::max(x, z) < MAP_BLOCK_COUNT) cells_[{x, z}].emplace_back(renderer);
}

std::vector<std::pair<float, Ref<host::Renderer>>> RendererGrid::Take(const Vec3& target, float radius) {
  std::vector<std::pair<float, Ref<host::Renderer>>> taken;
  int64_t reach = host::Truncate(std::ceil(radius / PER_BLOCK_SIZE)), x = Cell(target.x), z = Cell(target.z);
  for (auto& [place, cell] : cells_) {
    if (std::abs(place.first - x) > reach || std::abs(place.second - z) > reach) continue;
    for (size_t i = cell.size(); i-- > 0;) {
      if (cell[i]) {
        Vec3 way = cell[i]->transform()->Position() - target;
        float distance = std::hypot(way.x, way.z);
        if (distance >= radius) continue;
        taken.emplace_back(distance, cell[i]);
      }
      cell.erase(cell.begin() + std::ptrdiff_t(i));
    }
  }
  return taken;
}

GrassCopies::~GrassCopies() {
  Restore();
  for (auto& [source, copy] : pairs_) host::Destroy(copy);
}

Material* GrassCopies::Add(host::Renderer& renderer) {
  Material* source = renderer.SharedMaterial();
  if (!source) return nullptr;
  auto pair = std::ranges::find_if(pairs_, [&](auto& known) { return known.first.get() == source; });
  Material* copy = pair != pairs_.end() ? pair->second : pairs_.emplace_back(source, source->Clone()).second;
  copy->EnableKeyword(keyword_);
  renderer.SharedMaterial(copy);
  renderers.emplace_back(&renderer);
  return copy;
}

void GrassCopies::Restore() {
  for (auto& renderer : renderers)
    for (auto& [source, copy] : pairs_)
      if (renderer && renderer->SharedMaterial() == copy.get()) renderer->SharedMaterial(source);
}

void GrassDemo::Fields(host::FieldList& f) {
  f("camera_move_speed", camera_move_speed);
  f("scrollSpeed", scrollSpeed);
  f("Grass_BurnArea", Grass_BurnArea);
}

void GrassDemo::Start() {
  for (host::Scene* scene : host::Scene::All()) {
    for (host::Transform* root : scene->Roots()) {
      for (auto* renderer : root->gameObject()->GetComponentsInChildren<host::MeshRenderer>()) {
        if (IsTree(renderer->Name())) meshTree.Add(renderer);
        if (IsGrass(renderer->SharedMaterial())) meshGrass.Add(renderer);
      }
    }
  }
}

void GrassDemo::Update() {
  if (auto* camera = Input::MouseButtonDown(1) ? GetComponent<host::Camera>() : nullptr) {
    host::Ray ray = camera->ScreenPointToRay(Input::MousePosition());
    if (float distance; host::Plane{{0, 1, 0}, -kGroundHeight}.Raycast(ray, distance)) Click(ray.Point(distance));
  }

  float seconds = host::Clock::DeltaTime();
  Vec3 way(Input::GetKey(Key::D) - Input::GetKey(Key::A), 0, Input::GetKey(Key::W) - Input::GetKey(Key::S));
  if (way != Vec3(0)) way = glm::normalize(way) * seconds * camera_move_speed;
  transform()->Position(transform()->Position() + way + transform()->Forward() * Input::ScrollDelta().y * scrollSpeed);

  // From the last, since callbacks append players.
  for (size_t i = animList.size(); i-- > 0;) {
    IPlayer& player = *animList[i];
    player.currentTime += seconds;
    player.Work();
    if (!player.IsDone()) continue;
    player.EndAndCallBack();
    animList.erase(animList.begin() + std::ptrdiff_t(i));
  }
}

host::GameObject* GrassDemo::PlaceEffect(std::string_view name, const Vec3& point, float scale) {
  auto* model = host::BuiltIn::Load<host::GameObject>(Format("Assets/Res/Effect/Prefab/scene/{0}", name));
  if (!model) return nullptr;
  host::GameObject* effect = host::GameObject::Instantiate(model);
  effect->transform()->Position(point + Vec3(0, 0.1f, 0));
  effect->transform()->LocalScale(Vec3(scale));
  return effect;
}

}  // namespace GrassDemoScript
