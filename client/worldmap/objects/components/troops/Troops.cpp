/*
 * Builds the id and march skill of the unit that shows a mecha, going through its equipment in
 * order. The order matters, as each piece appends three digits.
 */
#include "worldmap/objects/components/troops/Troops.h"

#include "config/tables/TableKPMecha_Equip.h"
#include "engine/core/D.h"
#include "host/base/Numbers.h"
#include "host/base/Text.h"
#include "worldmap/objects/hooks/MapMainFix.h"

namespace SlgGame {

MechaUnit MechaUnit::Of(const MechaInfo& mecha, const char* caller) {
  constexpr int32_t Weapon = 1, SkinSkill = 2, SkinPart = 3;
  const bool skinned = !mecha.SkinId.empty() && MapMainFix::GetBigSceneSkinData;
  MechaUnit unit;
  for (const auto& id : mecha.EquipList) {
    auto* piece = TableMain::TableKPMecha_Equip::Get(id);
    // An unknown piece adds no digits.
    if (!piece) continue;
    if (piece->type == Weapon) {
      unit.marchSkill = skinned ? MapMainFix::GetBigSceneSkinData(mecha.SkinId, piece->type, SkinSkill) : "";
      // Used without a skin, or where the skin names no skill of its own.
      if (unit.marchSkill.empty()) unit.marchSkill = std::string_view(piece->BigMapFakeBattleAnim);
    }
    int32_t part = piece->bigmap_id;
    if (skinned)
      part = host::ParseNumber<int32_t>(MapMainFix::GetBigSceneSkinData(mecha.SkinId, piece->type, SkinPart)).value_or(0);
    // Parts 12 and 7 give 12, then 12 * 1000 + 7 = 12007. Too many pieces can wrap below 0, which
    // the next test logs.
    unit.unitId = host::WrapAdd<int64_t>(host::WrapMul<int64_t>(unit.unitId, 1000), part);
    if (part > 1000 || unit.unitId < 0)
      VlkGame::D::Error("{0} id = {1} TableKPMecha_Equip {2} bigmap_id({3}) > 99!!!", caller, mecha.MechaId, id, piece->bigmap_id);
  }
  return unit;
}

}  // namespace SlgGame
