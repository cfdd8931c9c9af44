#pragma once
#include <tsl/ordered_map.h>

#include <optional>

#include "battle/FightShared.h"
#include "protocol/worldmap/MessageBase.h"
#include "worldmap/objects/components/troops/CannonSkillItem.h"
#include "worldmap/objects/components/troops/Troops.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

namespace Message {
class HBatGiant;
class HBatMecha;
class HBatMinorUnit;
}  // namespace Message
namespace TableMain {
struct TableUnit_General;
}

enum class EColorIndex : int32_t { Red, Blue };

// One player's soldiers of one kind within an army.
struct DetailedUnitInfo {
  int32_t Alive = 0, Total = 0, configId = 0;
  const TableMain::TableUnit_General* Config = nullptr;
  int32_t SortKey = 0;
  bool operator==(const DetailedUnitInfo& other) const { return configId == other.configId; }
};

// An army in a battle: its soldiers, how many models still stand for them, and its cannon. Each round set the unit, then
// the total, then those alive.
class MapObjBattleUnitInfoComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;
  using CannonSkills = std::vector<std::unique_ptr<CannonSkillItem>>;
  using Details = tsl::ordered_map<int32_t, DetailedUnitInfo>;

  bool IsAtk = false;
  EColorIndex ArmyColor = EColorIndex::Red;

  // Forgets what changed in the round before. The first unit's row stays. Always false.
  bool SetUnitId(int32_t dataId, FightShared::EUnitType type);
  int32_t UnitId() const { return unitId_; }
  const TableMain::TableUnit_General* GetUnitGeneral() const { return unit_; }
  int32_t TotalCount() const { return total_; }
  void TotalCount(int32_t total);
  int32_t AliveCount() const { return alive_; }
  void AliveCount(int32_t alive);
  int32_t OriginalCount = 0;     // the first total
  int32_t AddUnitCount = 0;      // by which the total changed last
  int32_t ModelChangeCount = 0;  // models to take away since it was last set to 0; below 0, to bring back

  // Both pick slots of the block by chance, while there are any: living ones to die, and dead ones to be filled again.
  void DeadArmyRandomUnitPos(int32_t count, std::vector<int32_t>& result);
  void ADDArmyRandomUnitPos(int32_t addCount, std::vector<int32_t>& result);
  // Which slots are empty in a block that is shown anew: drawn afresh, since rounds may have passed unseen. Nothing is left to change.
  const std::vector<int32_t>& SettleFallen();

  void SetDetailedUnitInfo(Message::List<Message::HBatMinorUnit*> minors, int64_t ownerPlayerId);
  const Details& MyUnitInfoDic() const { return details_; }

  void SetHBatMecha(const Message::HBatMecha* record);
  const MechaInfo* HBattleMechaInfo() const { return mecha_ ? &*mecha_ : nullptr; }
  void SetHBatGiant(const Message::HBatGiant* record);
  const GiantInfo* HBatGiant() const { return giant_ ? &*giant_ : nullptr; }

  void UpdateCannonSkillInfo(Message::List<Message::HCannonSkill*> cannonSkills);
  const CannonSkills& CannonSkillList() const { return cannonSkills_; }
  ECannonState CannonState() const { return cannonState_; }
  CannonSkillItem* CannonCurrentSkillItem() const { return currentSkill_; }  // the last that charged or was cast
  bool CannonSkillInfoChg = false;                                           // it has other skills now

  void Clear() override;

 private:
  int32_t ModelSlots() const;
  CannonSkillItem* FindSkill(int32_t skillId) const;
  void DropSkills();

  int32_t unitId_ = 0, alive_ = 0, total_ = 0;
  int32_t reference_ = 0;  // so many soldiers fill the block: the largest total
  int32_t models_ = 0;
  const TableMain::TableUnit_General* unit_ = nullptr;
  std::vector<int32_t> deadSlots_;
  Details details_;
  std::optional<MechaInfo> mecha_;
  std::optional<GiantInfo> giant_;
  CannonSkills cannonSkills_;
  CannonSkillItem* currentSkill_ = nullptr;
  ECannonState cannonState_ = ECannonState::Hide;
};

}  // namespace SlgGame

template <>
struct std::hash<SlgGame::DetailedUnitInfo> {
  size_t operator()(const SlgGame::DetailedUnitInfo& info) const { return size_t(info.configId); }
};
