#pragma once
#include <string>

#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

namespace Message {
class MapObjectAllianceTrap;
}
namespace TableMain {
struct TableAlliance_Boss_Main;
}

// The boss that an alliance has lured: each of its states has a row.
class MapObjAllianceTrapComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int64_t AllianceId = 0;
  std::string allianceNick, allianceName;
  int32_t State = 0;
  int64_t StateStartTime = 0, StateEndTime = 0;
  bool IsPlayAttackAction = false;
  int64_t TargetId = 0;  // of the attack
  const TableMain::TableAlliance_Boss_Main* BossMainConfig() const { return _BossMainConfig; }
  bool isDirty() const { return Pending(Bit::MapAllianceTrapChanged); }
  bool isPlaySkillStateDirty() const { return Pending(Bit::MapAllianceTrapPlaySkill); }

  bool LoadData(const Message::MapObjectAllianceTrap* record);  // false for none
  void Clear() override;

 private:
  const TableMain::TableAlliance_Boss_Main* _BossMainConfig = nullptr;
};

}  // namespace SlgGame
