#pragma once
// A monster's army that the hot-update half puts on the map, with no record of the server behind it.
#include <map>

#include "worldmap/objects/components/troops/MapObjArmySoldierComponent.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/constants/MapConst.h"
#include "worldmap/objects/constants/NodeTag.h"
#include "worldmap/objects/display/KindInfo.h"
#include "worldmap/objects/kinds/building/MapBuild.h"
#include "worldmap/objects/model/IFakeObj.h"

namespace SlgGame {

struct CreateSceneMonsterParam {
  int32_t MonsterDeployID = 0;
  host::Vec3 Position{0};
  host::Quat Rotation{1, 0, 0, 0};
  std::vector<int32_t> Size;                                             // of its formation: width and depth
  bool CareAllianceBuildCollider = false, CareMoveCityCollider = false;  // it shows its footprint while those are placed
  bool ForceVisible = false;
};

class MapSceneMonster : public MapBuild, public IFakeObj {
 public:
  static constexpr KindInfo Kind{.type = eMapObjType::MapModel_Monster,
                                 .clickType = MapConst::ClickType_Monster,
                                 .layer = 14,
                                 .colliders = true,
                                 .node = {.moving = true, .viewLodMask = MapConst::DefalutMapObjViewLodMask, .tag = NodeTag::Other},
                                 .states = KindInfo::ModelAt(2, 3)};

  MapSceneMonster() : MapBuild(Kind) {}

  const TableMain::TableMonster_Deploy* MonsterDeploy = nullptr;
  std::vector<int32_t> Size{1, 1};  // at least two
  bool CareAllianceBuildCollider = false, CareMoveCityCollider = false;

  host::Quat Rotation() const;
  const std::vector<::ECS::Zarn::UnitInfoEx>& UnitInfos() const { return _armySoldierData->UnitInfos(); }
  const auto& GetBindsInfo() const { return GameConst::AllianceTrapBindLinkPoint; }
  const auto& GetBindsOffsetInfo() const { return GameConst::AllianceTrapLinkEffectOffset; }

  using MapBuild::LoadData;
  bool LoadData(const CreateSceneMonsterParam& param);
  void SetPosition(const host::Vec3& pos, const host::Quat& rot);
  MapObjBase* MapObj() override { return this; }
  bool FakeInit(const std::any& param) override { return true; }
  void Clear() override;

 private:
  MapObjArmySoldierComponent* const _armySoldierData = AddComponent<MapObjArmySoldierComponent>();
};

class MapSceneMonsterMgr {
 public:
  static MapSceneMonsterMgr& GetInstance();

  int64_t IDStartIndex = (int64_t(1) << 52) - 1;  // the highest id that a node can have; the next ones are lower
  std::map<int64_t, MapSceneMonster*> MapSceneMonsterDic;

  // With an id below 1 it gets one.
  MapSceneMonster* UpdateOrCreateObj(int64_t id, const CreateSceneMonsterParam& param);
  MapSceneMonster* CreateObj(int64_t id);
  void AddObj(int64_t id, MapSceneMonster* obj) { MapSceneMonsterDic[id] = obj; }
  MapSceneMonster* GetArmyById(int64_t id) const;
  void RemoveObjById(int64_t id);
  void RemoveAllObj();
  // Its army alone.
  void SetObjPos(int64_t id, const host::Vec3& pos, const host::Quat& rot) { SetObjPos(GetArmyById(id), pos, rot); }
  void SetObjPos(MapSceneMonster* obj, const host::Vec3& pos, const host::Quat& rot);
  void FakeObjToInsObj(IFakeObj* obj, int64_t objId);
  void DebugError(std::string_view text) {}
};

}  // namespace SlgGame
