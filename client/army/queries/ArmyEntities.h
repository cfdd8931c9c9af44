#pragma once
// Short words for what commands and managers do to the default world. Main thread only.
#include "army/components/ArmyMoves.h"
#include "army/components/ArmyParts.h"
#include "army/components/ArmyUnitInfo.h"
#include "army/components/CArmy.h"
#include "army/components/CBattleUnit.h"
#include "ecs/helper/EntityHelper.h"

namespace ECS::Zarn {

inline EntityManager& MainEntities() { return WorldSystem::Inst()->Entities(); }

inline Vec3 PositionOf(Entity entity) { return MainEntities().Read<Translation>(entity).Value; }
// Buildings have none.
inline Quat RotationOf(Entity entity) {
  const Rotation* rotation = MainEntities().Find<Rotation>(entity);
  return rotation ? rotation->Value : kNoRotation;
}
inline void Place(Entity entity, const Vec3& position, const Quat& rotation) {
  MainEntities().SetComponentData(entity, Translation{position});
  MainEntities().SetComponentData(entity, Rotation{rotation});
}

inline bool IsVisible(Entity entity) {
  const CVisible* visible = MainEntities().Find<CVisible>(entity);
  return visible && visible->Value;
}
// Writes only a change, for which systems look. An entity that is gone is passed over.
inline void SetVisible(Entity entity, bool visible) {
  const CVisible* now = MainEntities().Find<CVisible>(entity);
  if (now && now->Value != visible) MainEntities().Write<CVisible>(entity).Value = visible;
}

template <class... T>
void Remove(Entity entity) {
  (MainEntities().RemoveComponent<T>(entity), ...);
}

inline void RequestUnits(Entity army, const CCreateArmyUnits& request) { MainEntities().AddComponentData(army, request); }

}  // namespace ECS::Zarn
