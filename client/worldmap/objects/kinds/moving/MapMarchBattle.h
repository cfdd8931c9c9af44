/*
 * Adds battle data to a moving object. Nearly everything is passed on to one battle component,
 * which the constructor adds. The setters with a mask report their change through it, and the
 * caller has to deliver those bits. Many members are virtual so that a kind may keep its battle
 * elsewhere.
 */
#pragma once
#include "worldmap/objects/components/troops/MapObjBattleStateComponent.h"
#include "worldmap/objects/kinds/moving/MapSingle.h"

namespace SlgGame {

class MapObjDebugComponent;

// A moving object that fights.
class MapMarchBattle : public MapSingle {
 public:
  using UnitReports = Message::List<Message::PUnitReport*>;
  // Once the state leaves these, OnRefreshEvent clears the power.
  static constexpr int64_t FightStates = MapObjConst::MSB_Fighting | MapObjConst::MSB_FightPrepare;
  MapMarchBattle();

  using MapSingle::LoadData;
  virtual bool LoadData(const Message::BattleState& state);
  bool LoadData(const Message::MarchDebugInfo& debug);  // only while the debug areas are shown
  void OnRefreshEvent(uint64_t& mask) override;

  // For a battle that changes it between records, and gathers the bits itself.
  virtual void SetInBattle(bool inBattle) { _battleStateData->IsInBattle(inBattle); }
  virtual void SetMp(UnitReports units, uint64_t& mask) { _battleStateData->SetMp(units, mask); }
  virtual void SetHp(int32_t hp, uint64_t& mask) { _battleStateData->SetHp(hp, mask); }
  virtual void SetTotalHp(int32_t total, uint64_t& mask) { _battleStateData->SetTotalHp(total, mask); }
  virtual void SetObjId(int64_t targetId, uint64_t& mask) { _battleStateData->SetObjId(targetId, mask); }
  // No mask, so the caller learns of no change.
  void SetHpNoNotify(int32_t hp) { _battleStateData->SetHpNoNotify(hp); }
  // Written apart from SetInBattle, which doesn't touch it.
  void SetLastInBattle(bool inBattle) { _battleStateData->IsLastInBattle = inBattle; }

  virtual bool GetInBattle() const { return _battleStateData->IsInBattle(); }
  virtual bool GetLastInBattle() const { return _battleStateData->IsLastInBattle; }
  // There is no default: each concrete kind must answer this.
  virtual bool IsInClientCulFightState() const = 0;
  bool IsContainsAttackList() const { return !_battleStateData->AttactMeList.empty(); }
  bool IsBeAttack() const;  // by another than the one that it attacks

  // The target in the battle record, which is held apart from the march target that IsBeAttack
  // compares with.
  virtual int64_t BattleTargetObjectId() const { return _battleStateData->ObjId(); }
  virtual int32_t BattleTargetTabId() const { return _battleStateData->TabId(); }
  virtual int64_t BattleTargetAllianceId() const { return _battleStateData->AllianceId; }
  const std::string& BattleFullName() const { return _battleStateData->FullName(); }
  // Death goes before the record, which may still hold health. TotalHp makes no such exception.
  virtual int32_t HP() const { return IsInDeath() ? 0 : _battleStateData->HP(); }
  int32_t TotalHp() const { return _battleStateData->TotalHP(); }
  int32_t TotalMp() const { return _battleStateData->TotalMP; }
  const std::string& ChiefId() const { return _battleStateData->MainHeroId(); }
  int32_t ChiefPower() const { return _battleStateData->ChiefPower(); }
  const std::string& AssistantId() const { return _battleStateData->AssHeroId(); }
  int32_t AssistantPower() const { return _battleStateData->AssistantPower; }
  int32_t DragonId() const { return _battleStateData->DragonId; }
  MapObjDebugComponent* DebugData() const { return debugData_; }  // none before its first record

 protected:
  // The pointer is fixed at construction and used without a test throughout the class.
  MapObjBattleStateComponent* const _battleStateData;

 private:
  // Stays null until a debug record arrives while the areas are shown, so users must test it.
  MapObjDebugComponent* debugData_ = nullptr;
};

}  // namespace SlgGame
