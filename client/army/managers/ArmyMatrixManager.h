#pragma once
// Very large armies, shown as blocks of models: an army's children are its sub-matrices, and theirs its units. Main
// thread only. A change shows once the units were laid out anew.
#include <map>

#include "ecs/Ecs.h"
#include "util/Singletion.h"

namespace ECS::Zarn {

struct ArmyMatrixUnitCreateInfo;
struct ArmyMatrixUnitInfo;
class CreateArmyMatrixParams;

class ArmyMatrixManager : public Singletion<ArmyMatrixManager> {
 public:
  static ArmyMatrixManager& Inst();

  void Init();
  void Destroy();

  const Archetype* SubMatrixArchetype() const { return subMatrixArchetype_; }
  void SubMatrixArchetype(const Archetype* archetype) { subMatrixArchetype_ = archetype; }
  const Archetype* UnitArchetype() const { return unitArchetype_; }
  void UnitArchetype(const Archetype* archetype) { unitArchetype_ = archetype; }

  // One that is there is only shown.
  Entity CreateArmy(const CreateArmyMatrixParams& params);
  // One that is there takes only the counts.
  void RefreshArmy(const CreateArmyMatrixParams& params);
  Entity FindArmy(int64_t armyId) const;
  void DestroyArmy(int64_t armyId);

  // These log an army that isn't there.
  void SetArmyPosition(int64_t armyId, const Vec3& position);
  void SetArmyColor(int64_t armyId, const host::Color& color);
  void AddUnit(int64_t armyId, const ArmyMatrixUnitCreateInfo& info);
  void RemoveUnit(int64_t armyId, int32_t unitId, int32_t count);
  Entity RandomSubMatrix(int64_t armyId) const;

  static int32_t GetUnitInfoIndex(std::span<const ArmyMatrixUnitInfo> unitInfos, int32_t unitId);
  // Once, and then "idle".
  void PlaySubMatrixUnitAnimation(Entity subMatrix, const FixedString32& clip);
  // Matrices can't be picked.
  Entity RaycastArmySubMatrix(const Vec3& origin, const Vec3& direction) const { return {}; }
  int32_t TotalUnits() const;

  // For trying it out, with army 1.
  void TestCreate();
  void TestDestroy() { DestroyArmy(kTestArmy); }
  void TestAdd(int32_t index);
  void TestRemove(int32_t index);

 private:
  static constexpr int64_t kTestArmy = 1;

  Entity FindOrLog(int64_t armyId) const;
  const ArmyMatrixUnitInfo* TestUnit(int32_t index) const;

  std::map<int64_t, Entity> mArmyEntities;
  const Archetype *mArmyArchetype = nullptr, *subMatrixArchetype_ = nullptr, *unitArchetype_ = nullptr;
};

}  // namespace ECS::Zarn
