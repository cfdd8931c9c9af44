#pragma once
// One block of soldiers in a battle. The battle's module makes it, and gives it:
//
//   at first     LoadData, IsAtk and ArmyColor, SetBattlePosition, CreateNode
//   each round   LoadData, SetRoutePath where it moves, SetDead when nobody is left
#include "worldmap/objects/components/troops/MapObjBattleUnitInfoComponent.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/army/ArmyTeam.h"
#include "worldmap/objects/model/IFakeObj.h"

namespace SlgGame {

class MapBattleArmyContent;
struct SkillEffectInfo;
namespace Message {
class HBattleUnit;
}

class MapBattleArmy : public ArmyTeam, public IFakeObj {
 public:
  static constexpr KindInfo Kind = RouteKind(eMapObjType::BattleArmy, MapConst::ClickType_OtherArmy);

  MapBattleArmy();
  MapBattleArmyContent* Content() const;

  eMapObjType ObjType() const override { return Kind.type; }
  MapObjBase* MapObj() override { return this; }
  bool FakeInit(const std::any& param) override { return true; }
  using MapTeam::LoadData;
  bool LoadData(const Message::HBattleUnit& msg);  // false for a unit without a row
  void OnRefreshEvent(uint64_t& mask) override;
  void CreateNode() override { CreateRouteNode(Kind); }
  void RemoveNode(bool destroyed) override;
  void Clear() override;
  std::string GetDebugString(bool isDetail) const override { return DescribeFight() + "\n" + DescribeSoldiers(); }

  // The field: its corner, how it is scaled, and by how many degrees it is turned about its centre.
  void SetBattlePosition(ServerPos battlePosition, float scale, float rotateAngle);
  float BattleRotateAngle() const { return _routePathData->BattleRotateAngle; }
  // Places on the field, from its corner.
  void UpdatePosition(ServerPos pos);
  void SetRoutePath(MapObjRoutePathComponent::Points path);
  host::Vec3 ReadPosition() const { return _routePathData->Position(); }
  host::Vec3 HeadUIInfoUIOffset() const;

  const TableMain::TableUnit_General* GetUnitGeneral() const { return battleunitInfo->GetUnitGeneral(); }
  bool IsMecha() const;
  bool IsMonster() const;
  bool IsCannon() const;
  bool IsAtk() const { return battleunitInfo->IsAtk; }
  void IsAtk(bool attacks) { battleunitInfo->IsAtk = attacks; }
  EColorIndex ArmyColor() const { return battleunitInfo->ArmyColor; }
  void ArmyColor(EColorIndex color) { battleunitInfo->ArmyColor = color; }
  bool IsMyJoinArmy = false, HaveMove = false;
  int32_t DamageRoundId = 0, LastRoundDamageCount = 0;
  std::vector<SkillEffectInfo*> CurrentBuffEffect;  // they hang on the content's main object, and end with it
  void EndBuffEffects();

  int32_t AliveCount() const { return battleunitInfo->AliveCount(); }
  int32_t TotalCount() const { return battleunitInfo->TotalCount(); }
  void SetDead() { battleunitInfo->AliveCount(0); }
  int32_t AddUnitCount() const { return battleunitInfo->AddUnitCount; }
  void AddUnitCount(int32_t count) { battleunitInfo->AddUnitCount = count; }
  int32_t UnitChgCount() const { return battleunitInfo->ModelChangeCount; }  // models to take away; below 0, to bring back
  void UnitChgCount(int32_t count) { battleunitInfo->ModelChangeCount = count; }
  void DeadArmyRandomUnitPos(int32_t count, std::vector<int32_t>& slots) { battleunitInfo->DeadArmyRandomUnitPos(count, slots); }
  void ADDArmyRandomUnitPos(int32_t count, std::vector<int32_t>& slots) { battleunitInfo->ADDArmyRandomUnitPos(count, slots); }
  const std::vector<int32_t>& SettleFallen() { return battleunitInfo->SettleFallen(); }
  const MapObjBattleUnitInfoComponent::Details& DetailedUnitInfo() const { return battleunitInfo->MyUnitInfoDic(); }
  void GenDetailedUnitInfo(const Message::HBattleUnit* msg, int64_t ownerPlayerId);

  const GiantInfo* MainCannonInfo() const { return battleunitInfo->HBatGiant(); }
  ECannonState CannonState() const { return battleunitInfo->CannonState(); }
  const MapObjBattleUnitInfoComponent::CannonSkills& CannonSkillList() const { return battleunitInfo->CannonSkillList(); }
  CannonSkillItem* CannonCurrentSkillItem() const { return battleunitInfo->CannonCurrentSkillItem(); }
  void UpdateCannonSkillInfo(Message::List<Message::HCannonSkill*> skills) { battleunitInfo->UpdateCannonSkillInfo(skills); }
  bool IsCannonSkillChg() const { return battleunitInfo->CannonSkillInfoChg; }
  void IsCannonSkillChg(bool) { battleunitInfo->CannonSkillInfoChg = false; }  // whatever is written: it has been seen

  static float FieldScale(float onTheMap);  // 1 while a report plays

 private:
  void Place(const host::Vec3& onField);

  MapObjBattleUnitInfoComponent* const battleunitInfo;
};

}  // namespace SlgGame
