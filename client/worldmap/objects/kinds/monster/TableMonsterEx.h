#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "army/data/UnitInfo.h"
#include "config/TableText.h"
#include "protocol/worldmap/MessageBase.h"

namespace SlgGame {

namespace Message {
class ArmyInfo;
}
namespace TableMain {
struct TableMonster_Deploy;
}

// A monster of the map with its soldiers. Made once for each row; whoever holds one keeps it over a Clear.
class TableMonsterEx {
 public:
  static std::shared_ptr<const TableMonsterEx> Get(const TableMain::TableMonster_Deploy* monsterDeployCfg);
  static void Clear();

  explicit TableMonsterEx(const TableMain::TableMonster_Deploy* row);
  ~TableMonsterEx();
  void Init(const TableMain::TableMonster_Deploy* row);  // without a row it is empty

  int32_t MonsterDeployId() const;
  TableMain::TableText ChiefId() const;
  TableMain::TableText AssistantId() const;
  int32_t ArmyCnt() const { return armyCnt_; }  // all soldiers
  const std::vector<Message::Held<Message::ArmyInfo>>& GetArmyInfos() const { return armyInfos_; }
  // What is shown of them, by unit id.
  const std::vector<ECS::Zarn::UnitInfoEx>& GetUnitInfoExs() const { return unitInfos_; }

  const TableMain::TableMonster_Deploy* MonsterDeployCfg = nullptr;

 private:
  std::vector<Message::Held<Message::ArmyInfo>> armyInfos_;
  std::vector<ECS::Zarn::UnitInfoEx> unitInfos_;
  int32_t armyCnt_ = 0;
};

}  // namespace SlgGame
