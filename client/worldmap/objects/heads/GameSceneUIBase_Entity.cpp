// A widget that the army's systems place.
#include "army/components/C3DUI.h"
#include "army/managers/ArmyManager.h"
#include "ecs/world/WorldSystem.h"
#include "worldmap/objects/heads/GameSceneUIBase.h"

using ECS::Zarn::C3DUI;

namespace SlgGame {
namespace {

// None before the army's commands have made its entity.
C3DUI* AnchorOf(int64_t entityId) {
  ECS::WorldSystem* world = entityId != 0 ? ECS::WorldSystem::Inst() : nullptr;
  if (!world) return nullptr;
  auto entity = ECS::Zarn::ArmyManager::Inst().FindEntity(entityId);
  // The pointer leads into the entity's own component; callers fetch it anew each time and don't
  // keep it.
  return entity && world->Entities().HasComponent<C3DUI>(entity) ? &world->Entities().Write<C3DUI>(entity) : nullptr;
}

}  // namespace

void GameSceneUIBase::SetEntityParams(float minDis, float maxDis, int lod) {
  C3DUI* anchor = AnchorOf(EntityId);
  if (!anchor) return;
  // Levels count from 1, the lists from 0. Level 0 gives index -1, which as a size_t lies past any
  // list, so PairAt answers the fallback: size 1, height 0.
  Vec2 size = PairAt(Lod_Sizes, lod - 1, 1), height = PairAt(Lod_Height_Offsets, lod - 1, 0), offset = PairAt(Offsets, lod - 1, 0);
  anchor->MinDistance = minDis;
  anchor->MaxDistance = maxDis;
  anchor->MinLHOffsetY = height.x;
  anchor->MaxLHOffsetY = height.y;
  anchor->MinLodSize = size.x;
  anchor->MaxLodSize = size.y;
  anchor->OffsetX = offset.x;
  anchor->OffsetZ = offset.y;
}

void GameSceneUIBase::HideMethod() {
  if (gameObject) gameObject->transform()->LocalPosition(HidePosition);
  // The anchor is found through EntityId, so this has to run before ClearFollow sets that to 0.
  if (C3DUI* anchor = AnchorOf(EntityId)) anchor->IsRelease = true;
}

}  // namespace SlgGame
