#pragma once
#include <string>

#include "host/base/Math.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

namespace TableMain {
struct TableMonster_Deploy;
struct TableMonster_Template;
}  // namespace TableMain

// Who summoned a monster for his alliance.
struct GVEData {
  bool IsValid = false;
  int64_t OwnerPlayerId = 0, OwnerCastleId = 0, OwnerAllianceId = 0;
  host::Vec3 OwnerPlayerPos{0};
  std::string OwnerAllianceName, OwnerAllianceNick;

  void MegreFrom(const Message::DMonsterGVE* msg);
  void Clear() { *this = {.OwnerPlayerPos = OwnerPlayerPos}; }
};

// Of the boss of a famous city.
struct FamouseCityMonsterData {
  bool IsValid = false;
  int64_t CityObjId = 0;
  int32_t NextRestoreTime = 0, MarchCnt = 0;

  void MegreFrom(const Message::DMonsterMapCity* msg);
  void Clear() { *this = {}; }
};

struct WormP2MonsterData {
  bool IsValid = false;
  int32_t OwnerActivityId = 0;
  int64_t OwnerAllianceId = 0;
  std::string OwnerAllianceName, OwnerAllianceNick;

  void MegreFrom(const Message::DWormActP2Monster* msg);
  void Clear() { *this = {}; }
};

// A monster's rows and health. The loader sets the template and the levels, then calls SetMonsterDeploy. A skin puts copies of
// the rows in their place.
class MapMonsterBasicesComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  int64_t BirthTime = 0;
  int32_t Level = 0, DieTime = 0;
  Message::Held<Message::DOwnerPlayerData> OwnerPlayerData;
  Message::EHMonsterState LastMonsterState = Message::EMGS_Normal;
  GVEData GveData;
  FamouseCityMonsterData FCMonsterData;
  SlgGame::WormP2MonsterData WormP2MonsterData;

  int32_t MonsterTabId() const { return _monsterTabId; }
  void MonsterTabId(int32_t id);
  int32_t MinLevel() const { return _minLevel; }
  void MinLevel(int32_t level) { derive_ |= std::exchange(_minLevel, level) != level; }
  int32_t MaxLevel() const { return _maxLevel; }
  void MaxLevel(int32_t level) { derive_ |= std::exchange(_maxLevel, level) != level; }
  int32_t CalcLevel() const;  // as near to that of the player's castle as the range allows

  // Level, name and deploy row. False while there is no template.
  bool SetMonsterDeploy();
  const TableMain::TableMonster_Template* MonsterTemplateCfg() const { return _monsterTemplateCfg; }
  const TableMain::TableMonster_Deploy* MonsterDeployCfg() const { return _monsterDeployCfg; }
  int32_t MonsterDeployId() const { return _monsterDeployId; }
  std::string_view Name() const { return _name; }  // the key of its text
  void ChangeSkinMonsterTemplate();
  void ChangeSkinMonsterDeployCfg();
  void RevertMonsterCfg();

  int32_t Hp() const { return hp; }
  void Hp(int32_t value) { Store(hp, value, Bit::MapMonsterHpCountChanged); }
  int32_t MaxHp() const { return maxhp; }
  void MaxHp(int32_t value) { Store(maxhp, value, Bit::MapMonsterHpCountChanged); }
  bool FullHpState() const { return fullHpState; }
  void FullHpState(bool full) { Store(fullHpState, full, full ? Bit::MapMonsterFullHpStateChanged : 0); }
  Message::EHMonsterState MonsterState() const { return monsterState; }
  void MonsterState(Message::EHMonsterState state);

  int32_t IntelligenceId() const { return _intelligenceId; }
  void SetIntelligenceDef(int32_t taskId) { _intelligenceId = taskId; }

  void Clear() override;

 private:
  bool derive_ = false;  // once raised it stays so: every record derives the level anew
  bool fullHpState = false;
  int32_t _monsterTabId = 0, _minLevel = 0, _maxLevel = 0, _monsterDeployId = 0, _intelligenceId = 0, hp = 0, maxhp = 0;
  const TableMain::TableMonster_Template* _monsterTemplateCfg = nullptr;
  const TableMain::TableMonster_Deploy* _monsterDeployCfg = nullptr;
  std::string_view _name;
  Message::EHMonsterState monsterState = Message::EMGS_Normal;
};

}  // namespace SlgGame
