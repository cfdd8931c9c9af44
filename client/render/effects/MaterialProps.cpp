/*
 * Gives materials the place of the castle's ground or other render queues, and works out values
 * between two ends. The first two write to shared materials, so whatever else uses these changes
 * too. The last one writes nothing itself: it returns a value for its caller to apply.
 */
#include "render/effects/MaterialProps.h"

#include "engine/core/D.h"
#include "facade/Game.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"
#include "ui/widgets/tween/TweenTo.h"

namespace SlgGame {

REGISTER(CSGrassPropsCtrl);
REGISTER(CSRenderQueueCtrl);
REGISTER(MatPropCarrier);

void CSGrassPropsCtrl::Start() {
  RefreshGrassMaterial();
  Facade::Game::OnExitHomeEditor += {this, &CSGrassPropsCtrl::OnExitHomeEditor};
}

void CSGrassPropsCtrl::OnDestroy() { Facade::Game::OnExitHomeEditor -= {this, &CSGrassPropsCtrl::OnExitHomeEditor}; }

void CSGrassPropsCtrl::OnExitHomeEditor() {
  // The handler stays subscribed from Start to OnDestroy, so the event also reaches an inactive
  // object. That one catches up in OnEnable.
  if (gameObject()->ActiveInHierarchy()) RefreshGrassMaterial();
}

void CSGrassPropsCtrl::RefreshGrassMaterial() {
  auto* renderer = GetComponent<host::MeshRenderer>();
  if (!renderer || !renderer->SharedMaterial() || !CastleTerrain) return;
  host::Vec3 at = CastleTerrain->Position();
  // A ground at (10, 5, 20) that is 30 wide and 40 high gives (10, 20, 30, 40); the height of its
  // place, y, is left out.
  renderer->SharedMaterial()->SetVector("_PosAndSize", {at.x, at.z, CastleTerrainWidth, CastleTerrainHeight});
}

void CSGrassPropsCtrl::Fields(host::FieldList& f) {
  f("CastleTerrain", CastleTerrain);
  f("CastleTerrainWidth", CastleTerrainWidth);
  f("CastleTerrainHeight", CastleTerrainHeight);
}

void CSRenderQueueCtrl::Apply(bool custom) {
  auto* renderer = GetComponent<host::Renderer>();
  if (!renderer) return VlkGame::D::Error("[RenderQueueCtrl.OnEnable] ::: RenderQueueCtrl require Renderer Component!");
  const auto& materials = renderer->SharedMaterials();
  // Queues and materials are paired by index, and an empty slot counts too. With two materials and
  // three queues nothing is set. The way back needs no queues, so it skips this check.
  if (custom && materials.size() != CustomQueues.size()) return;
  for (size_t i = 0; i < materials.size(); ++i)
    if (materials[i]) materials[i]->RenderQueue(custom ? CustomQueues[i] : -1);
}

auto MatPropCarrier::PropInfo::Lerp(float percent) const -> PropValue {
  using VkGUI::Between;
  // A percent of 1.5 counts as 1. The caller must read the field that belongs to `_propType`, as
  // the others keep their zeros.
  float t = std::clamp(percent, 0.0f, 1.0f);
  PropValue value;
  switch (_propType) {
    case PropType::Float: value.FloatVal = Between(_fromVal.FloatVal, _toVal.FloatVal, t); break;
    case PropType::Color: value.ColorVal = Between(_fromVal.ColorVal, _toVal.ColorVal, t); break;
    case PropType::ColorHDR: value.HdrColorVal = Between(_fromVal.HdrColorVal, _toVal.HdrColorVal, t); break;
  }
  return value;
}

}  // namespace SlgGame
