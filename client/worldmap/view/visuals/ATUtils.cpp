/*
 * Turns a mask of component bits into the archetype that lists those components. GetArchetype
 * builds each one on first request, in the order of ComponentTypeArray, and answers later requests
 * from a map.
 */
#include "worldmap/view/visuals/ATUtils.h"

#include <map>

#include "engine/core/D.h"
#include "worldmap/view/batching/BatchingObjectRender.h"
#include "worldmap/view/visuals/IGameObj.h"
#include "worldmap/view/visuals/components/Animation.h"
#include "worldmap/view/visuals/components/ClickInfo.h"
#include "worldmap/view/visuals/components/GameObjectMaterialEffect.h"
#include "worldmap/view/visuals/components/GameObjectRender.h"
#include "worldmap/view/visuals/components/Line.h"
#include "worldmap/view/visuals/components/MapLodFSM.h"
#include "worldmap/view/visuals/components/Particle.h"
#include "worldmap/view/visuals/components/TweenAlpha.h"

namespace Velkin::BigSceneFx::View {

// The position in this array is the bit number, so the order must match the COM_ constants:
// Animation, at index 3, belongs to 8.
const std::array<const Type*, 9>& ATUtils::ComponentTypeArray() {
  static const std::array<const Type*, 9> types = {&TypeOf<MapLodFSM>(),
                                                   &TypeOf<GameObjectRender>(),
                                                   &TypeOf<ClickInfo>(),
                                                   &TypeOf<Animation>(),
                                                   &TypeOf<Particle>(),
                                                   &TypeOf<Line>(),
                                                   &TypeOf<BatchingObjectRender>(),
                                                   &TypeOf<TweenAlpha>(),
                                                   &TypeOf<GameObjectMaterialEffect>()};
  return types;
}

const IGameObjectArchetype* ATUtils::GetArchetype(uint32_t componentsMask) {
  // A std::map doesn't move its entries when it grows, so the pointers handed out stay valid. It
  // is never deleted.
  static auto& _maskTypeMap = *new std::map<uint32_t, IGameObjectArchetype>;
  if (componentsMask == 0) return nullptr;
  if (auto found = _maskTypeMap.find(componentsMask); found != _maskTypeMap.end()) return &found->second;

  IGameObjectArchetype::Types types;
  // Mask 10 has bits 1 and 3 set and gives GameObjectRender, then Animation.
  for (size_t bit = 0; bit < ComponentTypeArray().size(); ++bit)
    if (componentsMask >> bit & 1) types.push_back(ComponentTypeArray()[bit]);
  if (!types.empty()) return &_maskTypeMap.try_emplace(componentsMask, types).first->second;
  // Reached with a mask such as 512, whose only bit lies beyond the array. Nothing is stored, so
  // each such request logs again, while mask 0 returns null silently.
  VlkGame::D::Error("AtUTils.GetArchetype  typelist is emtpy!");
  return nullptr;
}

}  // namespace Velkin::BigSceneFx::View
