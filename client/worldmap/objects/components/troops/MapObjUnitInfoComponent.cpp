/*
 * Looks up the units that stand for a march's vehicle and its mechas, and keeps them until Clear.
 * The setters compare with what is stored first, so that repeated records cost no lookup.
 */
#include "worldmap/objects/components/troops/MapObjUnitInfoComponent.h"

#include "army/data/UnitInfo.h"
#include "engine/core/D.h"

using ECS::Zarn::EFormationPosition;

namespace SlgGame {

bool MapObjUnitInfoComponent::SetUnitId(int32_t unitId, FightShared::EUnitType type) {
  if (!Store(unitId_, unitId)) return false;
  if (unitId > 0 && !(unitInfo_ = FightShared::AddOrGetUnitInfo(unitId, type, -1)))
    VlkGame::D::Error("UnitInfo is null. _unitId={0}", unitId_);
  return unitInfo_ != nullptr;
}

bool MapObjUnitInfoComponent::SetMechaId(const MechaInfo& mecha, size_t index) {
  // An index past the end appends, whatever its value, so mechas must be passed in rising order
  // from 0.
  if (index >= mechas_.size()) mechas_.push_back(mecha);
  else if (mechas_[index].MechaId == mecha.MechaId && mechas_[index].EquipList == mecha.EquipList) return false;
  else mechas_[index] = mecha;

  // A mecha without equipment is remembered but gets no unit.
  if (MechaUnit::IsEquipped(&mecha)) {
    auto [unitId, skill] = MechaUnit::Of(mecha, "SetMechaId");
    if (auto unit = FightShared::AddOrGetUnitInfo(unitId, FightShared::EUnitType::Mecha, -1, mecha.MechaId, mecha.EquipList,
                                                  mecha.SkinId)) {
      unit->HMarchSkill = std::move(skill);
      // The second mecha moves out of the first one's place in the formation.
      if (index == 1 && unit->formationPosition == EFormationPosition::Mecha_First)
        unit->formationPosition = EFormationPosition::Mecha_Second;
      (index < mechaUnits_.size() ? mechaUnits_[index] : mechaUnits_.emplace_back()) = std::move(unit);
    } else {
      VlkGame::D::Error("UnitInfo is null. _unitId={0}", unitId_);
    }
  }
  return unitInfo_ != nullptr;
}

}  // namespace SlgGame
