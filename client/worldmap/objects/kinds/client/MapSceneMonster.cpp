/*
 * Creates, updates, moves and removes the monsters' armies that have no server record. The
 * manager's dictionary finds them by id, while the registry owns the removal and knows them by
 * their fake id. The two must agree, so removal works from either side: the manager takes its
 * entry out and tells the registry, and a monster that the registry clears erases its own entry.
 */
#include "worldmap/objects/kinds/client/MapSceneMonster.h"

#include "army/StrategyCenter.h"
#include "config/tables/TableMonster_Deploy.h"
#include "engine/core/D.h"
#include "host/objects/GameObject.h"
#include "worldmap/objects/components/MapObjPositionComponent.h"
#include "worldmap/objects/kinds/client/InstanceObjMod.h"
#include "worldmap/objects/kinds/client/MapSceneMonsterContent.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace SlgGame {

using VlkGame::D;

host::Quat MapSceneMonster::Rotation() const { return _positionData->Rotation(); }

bool MapSceneMonster::LoadData(const CreateSceneMonsterParam& param) {
  ++version;
  SetPosition(param.Position, param.Rotation);
  if (param.Size.size() < 2) D::Error("[MapSceneMonster.LoadData] the size of {0} needs a width and a depth", id);
  // A copy, so it survives the assignments below. A shown monster that goes from {2, 2} to {3, 2}
  // gets a new node; with the same row and size it keeps the old one.
  const auto before = std::pair(MonsterDeploy, Size);
  // Too short a size is replaced after the log line, so Size has two entries at least.
  Size = param.Size.size() < 2 ? std::vector{1, 1} : param.Size;
  MonsterDeploy = TableMain::TableMonster_Deploy::Get(param.MonsterDeployID);
  if (ecsState == eObjECSState::Show && before != std::pair(MonsterDeploy, Size)) {
    RemoveNode(false);
    CreateNode();  // with the other army
  }
  _armySoldierData->SetUnitInfos(MonsterDeploy, Size);
  CareAllianceBuildCollider = param.CareAllianceBuildCollider;
  CareMoveCityCollider = param.CareMoveCityCollider;
  ForceVisible(param.ForceVisible);
  return true;
}

void MapSceneMonster::SetPosition(const host::Vec3& pos, const host::Quat& rot) {
  _positionData->SetPos(pos);
  _positionData->Rotation(rot);  // where it comes back into view
  if (host::GameObject* root = baseContent ? static_cast<MapSceneMonsterContent*>(baseContent)->MainGO() : nullptr)
    root->transform()->Position({pos.x, root->transform()->Position().y, pos.z});
  // Out of view there is no army to move; the stored position will do.
  if (!node) return;
  Velkin::BigSceneFx::NodeHelper::SetPosition(node, pos.x, pos.y, pos.z, false);
  StrategyCenter::SetPos(this, pos, rot);
}

// The registry may remove it by itself.
void MapSceneMonster::Clear() {
  // Searches by object, as the key may have changed to a server id. After RemoveObjById the entry
  // is already gone and this finds nothing.
  std::erase_if(MapSceneMonsterMgr::GetInstance().MapSceneMonsterDic, [this](const auto& entry) { return entry.second == this; });
  MapBuild::Clear();
}

MapSceneMonsterMgr& MapSceneMonsterMgr::GetInstance() {
  static auto* inst = new MapSceneMonsterMgr;
  return *inst;
}

MapSceneMonster* MapSceneMonsterMgr::UpdateOrCreateObj(int64_t id, const CreateSceneMonsterParam& param) {
  // The first one gets 2^52 - 1, the next 2^52 - 2.
  if (id < 1) id = IDStartIndex--;
  MapSceneMonster* monster = GetArmyById(id);
  if (!monster && !(monster = CreateObj(id))) return nullptr;
  // FakeInit ignores its parameter, so the id reaches the object here, before LoadData can make a
  // node with it.
  monster->id = id;
  // A derived class is refused too.
  if (typeid(*monster) != typeid(MapSceneMonster)) return D::Error("insObj.MapObj == null"), nullptr;
  monster->LoadData(param);
  monster->RefreshData(true);
  return monster;
}

MapSceneMonster* MapSceneMonsterMgr::CreateObj(int64_t id) {
  auto* monster = MapObjMgrMod::Inst().CreateFakeObj<MapSceneMonster>(id);
  if (monster) AddObj(id, monster);
  return monster;
}

MapSceneMonster* MapSceneMonsterMgr::GetArmyById(int64_t id) const {
  auto found = MapSceneMonsterDic.find(id);
  return found == MapSceneMonsterDic.end() ? nullptr : found->second;
}

void MapSceneMonsterMgr::RemoveObjById(int64_t id) {
  // The entry comes out first because the removal leads to Clear, which edits the same dictionary.
  // An unknown id does nothing.
  if (auto held = MapSceneMonsterDic.extract(id)) MapObjMgrMod::Inst().RemoveFakeObj(held.mapped()->FakeId());
}

void MapSceneMonsterMgr::RemoveAllObj() {
  while (!MapSceneMonsterDic.empty()) RemoveObjById(MapSceneMonsterDic.begin()->first);
}

void MapSceneMonsterMgr::SetObjPos(MapSceneMonster* obj, const host::Vec3& pos, const host::Quat& rot) {
  if (obj) StrategyCenter::SetPos(obj, pos, rot);
}

void MapSceneMonsterMgr::FakeObjToInsObj(IFakeObj* obj, int64_t objId) {
  const int64_t before = obj->MapObj()->id;
  // Whoever holds the new id has to go, or the insertion below would fail on the duplicate key.
  // With an unchanged id that would be the object itself, hence the check.
  if (before != objId) RemoveObjById(objId);
  // An object that can't take the id is removed, still under its old key.
  if (!InstanceObjMod::TakeServerId(*obj, objId)) return RemoveObjById(before);
  if (auto held = MapSceneMonsterDic.extract(before)) {
    held.key() = objId;
    MapSceneMonsterDic.insert(std::move(held));
  }
}

}  // namespace SlgGame
