#pragma once
#include "battle/FightShared.h"
#include "worldmap/objects/components/troops/Troops.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

// The vehicle of a march that is one unit, and the mechas of any march.
class MapObjUnitInfoComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int32_t UnitId() const { return unitId_; }
  const FightShared::Unit& UnitInfo() const { return unitInfo_; }
  const std::vector<FightShared::Unit>& MechaUnitList() const { return mechaUnits_; }

  // Both answer false where nothing changed, and else whether there is a vehicle.
  bool SetUnitId(int32_t unitId, FightShared::EUnitType type);
  bool SetMechaId(const MechaInfo& mecha, size_t index);
  void KeepMechas(size_t most) {  // the others have fallen
    mechas_.resize(std::min(mechas_.size(), most));
    mechaUnits_.resize(std::min(mechaUnits_.size(), most));
  }

  void Clear() override {
    unitId_ = 0;
    unitInfo_ = nullptr;
    mechas_.clear();
    mechaUnits_.clear();
  }

 private:
  int32_t unitId_ = 0;
  FightShared::Unit unitInfo_;
  std::vector<MechaInfo> mechas_;
  std::vector<FightShared::Unit> mechaUnits_;
};

}  // namespace SlgGame
