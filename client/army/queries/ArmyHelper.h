#pragma once
// Where an army stands and who is in it. Its translation is its origin, about which the formation is laid out; its
// centre is that of the sphere of its state. Forms that take `entities` may be called from jobs; the others are for the
// main thread. An entity that is gone, or is no army, gives zero, nothing or -1.
#include <span>
#include <vector>

#include "army/layout/FormationLayout.h"

namespace ECS {
struct CAttachment;
}
namespace host {
class Transform;
}

namespace ECS::Zarn {

struct ArmyUnitInfo;
struct CArmy;

inline BoundingSphere InWorld(const BoundingSphere& sphere, const Vec3& position, const Quat& rotation) {
  return {position + rotation * sphere.Center, sphere.Radius};
}

class ArmyHelper : public FormationLayout {
 public:
  static Vec3 GetArmyCenter(Entity army);
  static Vec3 GetArmyCenter(Entity army, const Vec3& armyPos, const Quat& armyRot);
  // These two go by its matrix.
  static Vec3 GetArmyCenter(Entity army, const EntityManager& entities);
  static Vec3 GetArmyCenter(Entity army, const CArmy& a, const EntityManager& entities);
  static Vec3 GetArmyOrigin(Entity army, const Vec3& armyCenter);
  static Vec3 GetArmyOrigin(Entity army, const Vec3& armyCenter, const Quat& armyRot);
  static Vec3 GetArmyOrigin(const CArmy& a, const Vec3& armyCenter, const Quat& armyRot);
  // An offset from the centre, as one from the origin.
  static Vec3 GetArmyLocalOffset(Entity army, const EntityManager& entities, const Vec3& offset);
  static bool GetArmyTargetCenter(const CArmy& a, const EntityManager& entities, Vec3& p);

  // Those that live and are not disabled; a sub-unit also while it dies. The lists are filled anew.
  static void GetArmyUnits(Entity army, std::vector<Entity>& units);
  static std::vector<Entity> GetArmyUnits(Entity army);
  // All but the dying.
  static void GetArmyUnits(Entity army, const EntityManager& entities, std::vector<Entity>& units);
  // Those of the last two rows.
  static void GetArmyLastRowUnits(Entity army, const CArmy& a, const EntityManager& entities, std::vector<Entity>& units);
  // Appends one that lives, if there is any.
  static void GetArmyUnitsRandom(Entity army, std::vector<Entity>& arr);
  // The first, dead or alive.
  static Entity GetArmyUnit(Entity army, int64_t unitId);
  static Entity GetArmyUnit(Entity army, EFormationPosition fp);

  static int32_t GetUnitIndex(std::span<const ArmyUnitInfo> unitInfos, int64_t unitId);
  static int32_t GetUnitIndex(Entity army, int64_t unitId);
  static bool ContainsUnit(Entity army, int64_t unitId) { return GetUnitIndex(army, unitId) >= 0; }
  static bool SetUnitActiveByLayoutIndex(Entity army, int32_t layoutIndex);

  static constexpr int64_t GetCityArmyId(int64_t cityId) { return int64_t(uint64_t(cityId) + (uint64_t(1) << 62)); }

  // These change the world's structure, so `a` must be a copy, to be written back.
  static void PlayArmyMoveEffect(Entity army, CArmy& a);
  static void StopArmyMoveEffect(CArmy& a);
  static void PlayArmyReliveEffect(Entity army, const CArmy& a);
  // Has a scene object follow a bone of the attachment's target, for as long as that lasts.
  static void AttachTransform(const CAttachment& attachment, host::Transform* transform);
  // A disc that shows the bounds.
  static Entity CreateBoundingMesh(const Archetype* archetype, CommandBuffer& ecb, int jobIndex, Entity entity,
                                   const BoundingSphere& bounds, const host::Color& color);
};

}  // namespace ECS::Zarn
