#pragma once
// The entities that show armies, buildings and the anchors of head widgets, by the id of their map object. Main thread
// only. An id that it doesn't know gives false, 0 or no entity.
#include <map>
#include <vector>

#include "ecs/Ecs.h"
#include "engine/core/Blocks.h"
#include "host/entities/Query.h"
#include "util/Singletion.h"

namespace host {
class Transform;
}

namespace ECS::Zarn {

struct Cmd3DUICreate;
struct CmdArmyCreate;
struct CmdBuildCreate;

class ArmyManager : public Singletion<ArmyManager> {
 public:
  static ArmyManager& Inst();

  void Init();
  void Destroy();

  const Archetype* UnitArchetype() const { return unitArchetype_; }
  void UnitArchetype(const Archetype* archetype) { unitArchetype_ = archetype; }
  const Archetype* SkillCasterArchetype() const { return skillCasterArchetype_; }
  void SkillCasterArchetype(const Archetype* archetype) { skillCasterArchetype_ = archetype; }
  const Archetype* ArmyIconArchetype() const { return armyIconArchetype_; }
  void ArmyIconArchetype(const Archetype* archetype) { armyIconArchetype_ = archetype; }

  // One that is there stays as it is; with another city it starts anew, in the same entity.
  Entity CreateArmy(const CmdArmyCreate& cmd);
  Entity CreateArmyIcon(Entity army, const CmdArmyCreate& cmd);
  Entity CreateBuild(const CmdBuildCreate& cmd, int64_t armyId);
  Entity CreateBuildArmy(int64_t armyId, int64_t buildId, const Vec3& position, const host::Color& campColor, Entity buildEntity);
  Entity Create3DUI(const Cmd3DUICreate& cmd);

  Entity FindEntity(int64_t id) const;
  bool ContainsArmy(int64_t id) const { return mGameEntities.contains(id); }

  void DestroyArmy(int64_t id);
  // Only while it belongs to that city, and never the player's own.
  void DestroyCityArmy(int64_t id, int64_t cityId);
  void DestroyBuild(int64_t id);
  void Destroy3DUI(int64_t id, float delay, host::Transform* trans);
  // Also armies of which nobody is left.
  void ClearDeadUnits();

  // An army that aims at an id without an entity gets its target when that is made, or takes the id.
  void AddNullTarget(int64_t id, Entity army);
  void SetNullTarget(int64_t id, Entity target);
  void RemoveNullTarget(Entity army);

  // Refuses an id that is taken.
  bool SetArmyId(int64_t id, int64_t newId);
  bool SwapArmyId(int64_t id0, int64_t id1);
  // Has the units built anew. The mask's bits are numbered by EArmy.
  void RefreshArmies(int32_t armyTypeMask);

  bool GetArmyPos(int64_t id, Vec3& position) const;
  bool GetArmyPos(int64_t id, Vec3& position, Quat& rotation) const;
  // False while it is hidden.
  bool GetArmyCenter(int64_t id, Vec3& center) const;
  // Also while it is hidden.
  bool GetArmyCenter(int64_t id, Vec3& center, Quat& rotation) const;
  bool GetBloodPos(int64_t id, Vec3& position) const;
  bool GetBuildBattlePos(int64_t id, Vec3& position) const;
  bool GetArmyRadius(int64_t armyId, float& radius) const;
  // These two count living models.
  int32_t GetArmyTotalMembers(int64_t id) const;
  int32_t TotalUnits() const;
  // Of type Army, and in no city.
  int32_t GetArmyCount(int32_t& fightingCount) const;
  // The soldiers that it stands for.
  int32_t GetArmyUnitCount(int64_t id) const;
  // The units of that kind, and the entity that has it for its id.
  void GetUnits(int64_t unitId, std::vector<Entity>& list) const;
  // The units of the entity that has it for its id.
  void GetChildUnits(int64_t unitId, std::vector<Entity>& list) const;
  Entity GetSubUnit(int64_t armyId, int64_t unitId) const;
  bool GetMainHeroBonePos(int64_t armyId, const FixedString32& boneName, Vec3& position) const;
  bool AttachTargetBone(int64_t targetArmyId, int64_t targetArmyUnitId, const FixedString32& boneName,
                        host::Transform* attachTransform);

  // `hitPoint` is where the ray meets the ground. The lists are appended to.
  int64_t RaycastArmy(const Vec3& origin, const Vec3& direction, const Vec3& hitPoint) const;
  void RaycastArmys(const Vec3& origin, const Vec3& direction, const Vec3& hitPoint, std::vector<int64_t>& armyIds,
                    float radiusExpand) const;
  void RaycastArmyTransforms(const Vec3& origin, const Vec3& direction, const Vec3& hitPoint, std::vector<int64_t>& armyIds,
                             std::vector<host::Transform*>& armys) const;

 private:
  static constexpr Vec3 cachePos{0, 3000, 0};

  Entity Unregister(int64_t id);
  void LetFoesWait(int64_t id, Entity army);

  std::map<int64_t, Entity, std::less<>, Velkin::Tasks::BlockAllocator<std::pair<const int64_t, Entity>>> mGameEntities;
  std::map<int64_t, std::vector<Entity>> mGameNullTargetEntities;
  const Archetype *mArmyArchetype = nullptr, *unitArchetype_ = nullptr, *skillCasterArchetype_ = nullptr,
                  *mBuildingArchetype = nullptr, *armyIconArchetype_ = nullptr;
  Query mRaycastEntityQuery, DeadUnitsEntityQuery;
};

}  // namespace ECS::Zarn
