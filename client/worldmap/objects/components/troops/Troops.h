#pragma once
// Who marches and fights, copied out of the server's records.
#include <cstdint>
#include <string>
#include <vector>

namespace SlgGame {

struct SoldierCount {
  int32_t SoldierId = 0, SoldierCnt = 0;
};

struct MechaInfo {
  std::string MechaId;
  std::vector<std::string> EquipList;
  std::string SkinId;
  int64_t Power = 0;

  // From an HMarchMecha or an HBatMecha.
  template <class Record>
  void Read(const Record& record) {
    MechaId = record.MechaId();
    SkinId = record.SkinId();
    EquipList.resize(record.EquipIdList().size());
    for (size_t i = 0; i < EquipList.size(); ++i) EquipList[i] = record.EquipIdList()[i];
    if constexpr (requires { record.Power(); }) Power = record.Power();
  }
};

struct GiantInfo {
  std::string GiantId;  // a row of Giants_Main
  int64_t GiantPower = 0;
};

// The unit that shows a mecha with its equipment: three digits of the id for each piece.
struct MechaUnit {
  int64_t unitId = 0;
  std::string marchSkill;

  static bool IsEquipped(const MechaInfo* mecha) { return mecha && !mecha->MechaId.empty() && !mecha->EquipList.empty(); }
  // `caller` opens the line in the log about a piece that doesn't fit into its digits.
  static MechaUnit Of(const MechaInfo& mecha, const char* caller);
};

}  // namespace SlgGame
