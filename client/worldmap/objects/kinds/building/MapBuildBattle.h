#pragma once
#include "worldmap/objects/components/troops/MapObjBattleMarchInfoComponent.h"
#include "worldmap/objects/components/troops/MapObjBattleStateComponent.h"
#include "worldmap/objects/kinds/building/IMapBattleMarch.h"
#include "worldmap/objects/kinds/building/MapBuild.h"

namespace SlgGame {

// A building that can be attacked: it knows its garrison's fight, and the marches on their way to it.
class MapBuildBattle : public MapBuild, public IMapBattleMarch {
 public:
  bool IsInFightingState() const { return _battleData->IsInBattle(); }
  const std::string& MainHeroId() const { return _battleData->MainHeroId(); }
  const std::string& AssHeroId() const { return _battleData->AssHeroId(); }
  int32_t CurSoldierCount() const { return HP(); }
  int32_t TotalSoldierCount() const { return TotalHp(); }
  int32_t HP() const { return _battleData->HP(); }
  int32_t TotalHp() const { return _battleData->TotalHP(); }
  int32_t MP() const { return _battleData->ChiefPower(); }
  int32_t TotalMp() const { return _battleData->TotalMP; }
  int32_t AssistantPower() const { return _battleData->AssistantPower; }
  int64_t BattleTargetObjectId() const { return _battleData->ObjId(); }

  // By the record's header, not by the garrison.
  virtual bool GetInBattle() const { return _battleMarchData->InBattle(); }
  bool InBattle() const override { return _battleMarchData->InBattle(); }
  int32_t AtkCount() const override { return _battleMarchData->AtkCount(); }
  int32_t DefCount() const override { return _battleMarchData->DefCount(); }
  bool IsExpandBattle() const { return _battleMarchData->ExpandBattle(); }

  // For a battle that changes it between records, and gathers the bits itself.
  virtual void SetInBattle(bool inBattle) { _battleData->IsInBattle(inBattle); }
  void SetInNoBattle() {
    _battleData->IsInBattle(false);
    _battleMarchData->InBattle(false);
  }
  virtual void SetMp(Message::List<Message::PUnitReport*> units, uint64_t& mask) { _battleData->SetMp(units, mask); }
  virtual void SetHp(int32_t hp, uint64_t& mask) { _battleData->SetHp(hp, mask); }
  virtual void SetTotalHp(int32_t total, uint64_t& mask) { _battleData->SetTotalHp(total, mask); }
  virtual void SetObjId(int64_t target, uint64_t& mask) { _battleData->SetObjId(target, mask); }

  bool LoadData(const Message::MapObject& msg) override;
  virtual void LoadData(const Message::BattleState& state);
  // A kind calls it last, when it knows its owner.
  bool LoadDataBattleMarch(const Message::MapObject& msg);
  void OnRefreshEvent(uint64_t& mask) override;

 protected:
  explicit MapBuildBattle(const KindInfo& kind);
  // The blast with which a battle on its ground begins, for the kinds that have one.
  virtual void ShowBoomEffect(bool show) {}

  MapObjBattleStateComponent* const _battleData;
  MapObjBattleMarchInfoComponent* const _battleMarchData;

 private:
  void HideBoomEffect() { ShowBoomEffect(false); }
  void SpareTrees();
};

}  // namespace SlgGame
