#pragma once
#include <string>
#include <vector>

#include "protocol/worldmap/MessageBase.h"
#include "worldmap/objects/model/IMapObjDataComponent.h"

namespace SlgGame {

namespace Message {
class BattleState;
class MarchPlayerInfo;
class PUnitReport;
}  // namespace Message

// Whether an object fights, with which heroes and how many soldiers, and against whom.
class MapObjBattleStateComponent : public IMapObjDataComponent {
 public:
  using IMapObjDataComponent::IMapObjDataComponent;

  bool IsInBattle() const { return inBattle_; }
  void IsInBattle(bool inBattle) {
    if (Store(inBattle_, inBattle, Bit::BattleStateChanged)) IsLastInBattle = !inBattle;
  }
  bool IsLastInBattle = false;        // before the last change
  std::vector<int64_t> AttactMeList;  // who attacks it

  const std::string& MainHeroId() const { return mainHeroId_; }
  void MainHeroId(std::string_view id) { Store(mainHeroId_, id, Bit::BattleHeroChanged); }
  const std::string& AssHeroId() const { return assHeroId_; }
  void AssHeroId(std::string_view id) { Store(assHeroId_, id, Bit::BattleHeroChanged); }
  int32_t ChiefPower() const { return chiefPower_; }
  void ChiefPower(int32_t power) { Store(chiefPower_, power, Bit::HPChanged); }
  int32_t AssistantPower = 0, TotalMP = 0;
  void ClearPower() { chiefPower_ = AssistantPower = 0; }
  int32_t DragonId = -1, DragonStar = -1, DragonLittleStar = -1, DragonEvolution = -1, DragonSkillId = -1;

  int32_t HP() const { return hp_; }
  void HP(int32_t hp) { Store(hp_, hp, Bit::HPChanged); }
  void SetHpNoNotify(int32_t hp) { hp_ = hp; }
  int32_t TotalHP() const { return totalHp_; }
  void TotalHP(int32_t total) {
    if (Store(totalHp_, total, Bit::HPChanged) && hp_ == 0) hp_ = total;
  }

  // The other side.
  int64_t ObjId() const { return objId_; }
  void ObjId(int64_t id) { fullNameDirty_ |= Store(objId_, id, Bit::BattleStateChanged); }
  int32_t TabId() const { return tabId_; }
  void TabId(int32_t id) { fullNameDirty_ |= Store(tabId_, id); }
  const std::string& PlayerName() const { return playerName_; }
  void PlayerName(std::string_view name) { fullNameDirty_ |= Store(playerName_, name); }
  const std::string& AllianceNick() const { return allianceNick_; }
  void AllianceNick(std::string_view nick) { fullNameDirty_ |= Store(allianceNick_, nick); }
  int64_t PlayerId = 0, AllianceId = 0;
  std::string PlayerIcon, AllianceName;
  int32_t Race() const { return std::max(race_, 1); }
  void Race(int32_t race) { race_ = race; }
  const std::string& FullName();  // as of the last refresh, in the language of the moment

  void RcvPlayerInfo(const Message::MarchPlayerInfo& player);
  void RcvBattleData(const Message::BattleState& state);

  // For a battle that changes the object between records, and gathers the bits itself.
  void SetHp(int32_t hp, uint64_t& mask);
  void SetTotalHp(int32_t total, uint64_t& mask);
  void SetObjId(int64_t id, uint64_t& mask);
  void SetMp(Message::List<Message::PUnitReport*> units, uint64_t& mask) {}  // the map shows none

  void Clear() override;
  void OnRefreshEvent(uint64_t& mask) override;

 private:
  void NameParty();

  std::string mainHeroId_, assHeroId_, playerName_, allianceNick_, fullName_;
  std::string_view langName_;  // the key of that text, where it has one
  int64_t objId_ = 0;
  int32_t hp_ = 0, totalHp_ = 0, chiefPower_ = 0, tabId_ = 0, race_ = 0;
  bool inBattle_ = false, fullNameDirty_ = false;
};

}  // namespace SlgGame
