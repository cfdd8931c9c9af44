/*
 * Keeps one circle per id on a component that is created at first use. Adding asks for the ground
 * height and then replaces or appends; removing doesn't keep the order of the list.
 */
#include "worldmap/scene/DebugUtils.h"

#include <algorithm>

#include "facade/BigScene.h"
#include "host/objects/GameObject.h"
#include "host/objects/Scene.h"

namespace Velkin::BigSceneFx {

REGISTER(DebugUtils);
REGISTER(LayerDebuger);

DebugUtils& DebugUtils::Inst() {
  static Ref<DebugUtils> inst;
  if (!inst) {
    auto* root = host::GameObject::Create("ZarnDebuggerRoot");
    host::Scene::DontDestroyOnLoad(root);
    inst = root->AddComponent<DebugUtils>();
    host::GameObject::Create("Module", root->transform());
  }
  return *inst;
}

void DebugUtils::AddCircleRange(int id, const CircleRange& range, const host::Color& color) {
  CircleRangeDrawInfo circle{id, {range.center.x, BigMapConst::TerrainFlat, range.center.y}, range.radius, color};
  // A query that fails leaves y alone, so TerrainFlat stays as the height where no map is loaded.
  Facade::Common::GetHeight(circle.pos.x, circle.pos.z, circle.pos.y);
  auto known = std::ranges::find(_circleRanges, id, &CircleRangeDrawInfo::id);
  if (known == _circleRanges.end()) _circleRanges.push_back(circle);
  else *known = circle;
}

void DebugUtils::RemoveCircleRange(int id) {
  auto known = std::ranges::find(_circleRanges, id, &CircleRangeDrawInfo::id);
  // An unknown id is ignored. Otherwise the last circle moves into the freed place, so an index
  // into CircleRanges() may mean another circle after a removal.
  if (known == _circleRanges.end()) return;
  *known = _circleRanges.back();
  _circleRanges.pop_back();
}

}  // namespace Velkin::BigSceneFx
