#pragma once
#include "worldmap/objects/components/buildings/MapObjMineInfoComponent.h"
#include "worldmap/objects/components/owner/MapBountyBasicesComponent.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/kinds/building/MapBuildBattle.h"

namespace SlgGame {

class MapResMineContent;

// A place where marches gather a resource.
class MapResMine : public MapBuildBattle {
 public:
  static constexpr KindInfo Kind{.type = eMapObjType::ResMine,
                                 .contentFlag = KindInfo::kBuildingFlags,
                                 .clickType = MapConst::ClickType_ResMine,
                                 .modelType = KindInfo::ModelType::AnimationGameObject,
                                 .colliders = true,
                                 .node = {.vertexInfogHide = true, .perframeCull = true, .overrideRadius = 1},
                                 .states = KindInfo::ModelAt(1, 2)};

  MapResMine();
  MapResMineContent* Content() const;

  int32_t ResId() const { return _mineInfoData->ResId(); }
  int32_t ConfTypeId() const { return _mineInfoData->ConfTypeId(); }
  const TableMain::TableMap_Resource* MapResTb() const { return _mineInfoData->MapResTb(); }
  const TableMain::TableArsenal_Gather* MapConfTb() const { return _mineInfoData->MapConfTb(); }
  std::string ResourceIcon() const;
  int32_t Level() const override;
  int32_t ExpireTime() const { return _mineInfoData->ExpireTime; }
  // Of the city in whose land it lies.
  int64_t OwnerAlliance() const { return _mineInfoData->OwnerAllianceId; }
  const std::string& OwnerNickName() const { return _mineInfoData->OwnerAllianceNick; }

  int64_t BountyOwnerId() const { return _bountyBasices->OwnerId; }
  void BountyOwnerId(int64_t id) { _bountyBasices->OwnerId = id; }
  int64_t BountyId() const { return _bountyBasices->BountyId; }
  void BountyId(int64_t id) { _bountyBasices->BountyId = id; }
  const std::string& BountyOwnerName() const { return _bountyBasices->OwnerName; }
  void BountyOwnerName(std::string_view name) { _bountyBasices->OwnerName = name; }
  bool BountyIsMy() const;

  int64_t MarchObjId() const { return _mineInfoData->MarchObjId(); }
  bool IsCollectingState() const { return MarchObjId() > 0; }
  MapSingle* MineMarchInBuild() const override;
  const auto& SimpleMarchInfoList() const { return _mineInfoData->SimpleMarchInfoList; }
  float GatherSpeed() const { return _mineInfoData->GatherSpeed; }
  int32_t RemainCount() const { return _mineInfoData->RemainCount(); }  // at the last record
  // These three count on from there. The last answers the share of its load that the march has; `time` is in seconds. Without a
  // `loadCapacity` a unit weighs what the resource does.
  int32_t CalcRemainCount() const;
  int32_t GetCurrentCollectCount() const;
  float CalcCollect(int32_t& remain, float& time, std::string& text, bool showCount, float loadCapacity = 0) const;

  float BoundRadius() const override { return HalfModelWidth(); }
  bool LoadData(const Message::MapObject& msg) override;
  void OnRemove() override;
  std::string GetDebugString(bool isDetail) const override;

 protected:
  void ShowBoomEffect(bool show) override;

 private:
  bool LoadMine(const Message::MapObjectMine& mine);
  int64_t MarchStillHere() const;    // 0 where its march is known to gather at another mine by now
  double GatheredSinceSync() const;  // in whole seconds

  MapObjPlayerInfoComponent* const _playerInfoData;
  MapObjMineInfoComponent* const _mineInfoData;
  MapBountyBasicesComponent* const _bountyBasices;
};

}  // namespace SlgGame
