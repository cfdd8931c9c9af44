#pragma once
// The order for a matrix of troops.
#include <span>
#include <string>
#include <vector>

#include "army/data/ArmyEnums.h"
#include "ecs/world/ReferencePool.h"

namespace ECS::Zarn {

struct ArmyMatrixUnitCreateInfo : IReference {
  // Scale and Layer stay.
  void Clear() override;
  void ToDebug(std::string& sb) const;

  int32_t UnitId = 0, Count = 0, FormationPositionId = 0;
  std::string ResName;
  float Scale = 0;
  int32_t Layer = 0;
  float UnitOffsetY = 0;
};

class CreateArmyMatrixParams : public IReference {
 public:
  CreateArmyMatrixParams() = default;
  CreateArmyMatrixParams(const CreateArmyMatrixParams&) = delete;
  ~CreateArmyMatrixParams() override { ClearUnits(); }

  // From the pool, for the caller to fill.
  ArmyMatrixUnitCreateInfo* AddUnit();
  void ClearUnits();
  // All but the Id.
  void Clear() override;
  std::span<ArmyMatrixUnitCreateInfo* const> UnitInfos() const { return mUnitInfos; }
  std::string ToDebug() const;

  int64_t Id = 0;
  Vec3 Position{0};
  Quat Rotation = kNoRotation;
  host::Color Color = kNoColor;

 private:
  std::vector<ArmyMatrixUnitCreateInfo*> mUnitInfos;
};

}  // namespace ECS::Zarn
