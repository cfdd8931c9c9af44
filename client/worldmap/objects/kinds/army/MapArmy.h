#pragma once
#include "worldmap/objects/components/moving/MapObjCollectionComponent.h"
#include "worldmap/objects/components/moving/MapObjCostPhyComponent.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/army/ArmyTeam.h"

namespace SlgGame {

class MapArmyContent;

// A player's soldiers who roam the map, gather, garrison and fight. Only the hot-update half asks for one.
class MapArmy : public ArmyTeam {
 public:
  static constexpr KindInfo Kind = RouteKind(eMapObjType::Army, MapConst::ClickType_OtherArmy);

  MapArmy();
  MapArmyContent* Content() const;

  eMapObjType ObjType() const override { return Kind.type; }
  using MapTeam::LoadData;
  bool LoadData(const Message::MapObject& msg) override;
  bool LoadData(const Message::MarchInfo& info);
  bool LoadData(const Message::MarchBaseInfoMsg& info) override;
  bool LoadData(const Message::MarchPublicInfo& info);
  bool LoadData(const Message::MarchCollectInfoMsg& info);
  void OnRefreshEvent(uint64_t& mask) override;
  void CreateNode() override;
  void RemoveNode(bool destroyed) override;
  void Clear() override {
    ArmyTeam::Clear();
    InOutBuildingState = {};
  }
  bool CanOpState() const override;
  std::string GetDebugString(bool isDetail) const override;

  ::ECS::Zarn::EArmyInOutBuildingState InOutBuildingState{};  // its next move uses it up
  const std::vector<SoldierCount>& ArmyList() const { return _armySoldierData->ArmyList(); }
  const std::vector<SoldierCount>& InjuredArmyList() const { return _armySoldierData->InjuredArmyList(); }
  bool IsRallyArmy() const { return MarchType() == MapObjConst::MOT_RALLY; }
  bool IsJoinRally() const { return IsRallyArmy() && IsState(MapObjConst::MSB_Rallying); }
  bool IsMarchChange() const { return UnitId() > 0; }  // it travels as another unit

  int64_t CurCostPhyObjId() const { return _costPhyData->CostPhyObjId; }
  int32_t CurCostPhyCnt() const { return _costPhyData->CostPhyCnt; }
  int32_t CurCostTili(int32_t monsterDeployId) const;  // the stamina for its next attack

  // Gathering, counted on from the last record. Times are seconds.
  MapObjCollectionComponent* CollectionData() const { return _collectionData; }
  float GatherSpeed() const { return _collectionData->Speed; }
  int32_t LoadCapacity() const { return _collectionData->TotalLoad(); }
  int32_t CurTakeLoad() const { return _collectionData->TakeLoad(); }
  int32_t CurCollectTakeLoad() const;
  // What it has gathered, what the mine had, what it can carry, and the less of those two.
  void GetCollectCount(int64_t& collect, int64_t& total, int64_t& capacity, int64_t& max) const;
  void GetCollectCount(float& collect, int64_t& total, int64_t& capacity, int64_t& max) const;
  float GetCollectLeftTime() const { return LeftTime<int64_t>(); }
  float GetCollectLeftTimeFloat() const { return LeftTime<float>(); }
  // Answers the share that it has. The text counts resources, or else the time left.
  float CalcCollect(float& remain, std::string& text, bool showCount) const;
  float Progress() const override;
  float ProgressReachTime() const override { return Gathers() ? GetCollectLeftTimeFloat() : MapTeam::ProgressReachTime(); }

 protected:
  virtual bool BelongsToPlayer() const { return true; }  // its records must name him

 private:
  template <class Record>
  void LoadTroops(const Record& info);
  template <class Count>
  float LeftTime() const;
  bool Gathers() const { return IsState(MapObjConst::MSB_Collecting); }
  float GatheredSinceSync() const;
  float Weight() const;

  MapObjCostPhyComponent* const _costPhyData;
  MapObjPlayerInfoComponent* const _playerInfoData;
  MapObjCollectionComponent* const _collectionData;
  MapObjRelationComponent* const _relationData;
};

}  // namespace SlgGame
