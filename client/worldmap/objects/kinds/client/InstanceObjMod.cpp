/*
 * Keeps the state of the current instance, its scene decoration and the objects deployed in it.
 * EnterInstance sets the state, StartInstance gives a previewed prairie its real id, FinalInstance
 * takes that id back and ExitInstance clears everything. The objects are indexed by deployment id,
 * by server id and by C++ type; these indexes hold plain pointers and must be changed together.
 * UpdateOrCreateInsObj finds an object by the deployment id in a server record and, when the
 * object was only a local fake, moves it to its server id.
 */
#include "worldmap/objects/kinds/client/InstanceObjMod.h"

#include "army/managers/ArmyManager.h"
#include "config/tables/TableMapPos_Instance.h"
#include "config/tables/TableMapPos_InstanceDeploy.h"
#include "facade/Assets.h"
#include "facade/MapObjects.h"
#include "host/objects/GameObject.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/components/InsObjComponent.h"
#include "worldmap/objects/kinds/client/CreateSeat.h"
#include "worldmap/objects/kinds/client/InsObjExtension.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"
#include "worldmap/scene/layers/LayerSystem.h"

namespace SlgGame {

using TableMain::TableMapPos_Instance;
using TableMain::TableMapPos_InstanceDeploy;
using VlkGame::D;

namespace {

// Empty until first asked for, which is not the same as built without rows. It holds pointers into
// the table.
std::optional<std::map<int64_t, InstanceObjMod::DeploysByType>> deployIndex;

}  // namespace

InstanceObjMod& InstanceObjMod::Inst() {
  static auto* inst = new InstanceObjMod;
  return *inst;
}

void InstanceObjMod::Start() { SeatMgr = std::make_shared<CreateSeatMgr>(); }

void InstanceObjMod::Dispose() {
  // This returns at once outside an instance, which is why the flag below is reset separately.
  ExitInstance();
  IsInInstanceBySet = false;
  if (auto seats = std::move(SeatMgr)) seats->Dispose();
  deployIndex.reset();  // a restart brings other rows
}

void InstanceObjMod::EnterInstance(int64_t instanceId, int64_t cfgId, InstanceTypeDefine type) {
  // Both checks come before the first assignment, so a bad call leaves the current instance as it
  // was. An id of 0 passes: it is the preview that StartInstance expects.
  if (instanceId < 0) return D::Error("instanceId:{0} 异常", instanceId);
  const auto* row = TableMapPos_Instance::Get(cfgId, false);
  if (!row) return D::Error("TableMapPos_Instance 找不到 id:{0} 的数据", cfgId);
  InstanceId = instanceId;
  IsInInstance = true;
  InstanceType = type;
  // IsInInstance is already true here, because OnSceneObjLoaded gives a decoration back when it is
  // false.
  InstanceCfg(row);
  MapObjMgrMod::Inst().RefreshViewPort();
}

void InstanceObjMod::StartInstance(int64_t instanceId) {
  if (instanceId < 0) return D::Error("instanceId:{0} 异常", instanceId);
  // A preview is a prairie entered with id 0. Starting it twice fails here, because the first
  // start has replaced the 0.
  if (InstanceId != 0 || InstanceType != InstanceTypeDefine::IPT_Prairie) return D::Error("当前没有处于副本预览状态");
  InstanceId = instanceId;
  MapObjMgrMod::Inst().RefreshViewPort();
}

void InstanceObjMod::FinalInstance() {
  // Back to 0 and not to -1 as on exit. The row and IsInInstance stay, so a prairie can be started
  // again.
  InstanceId = 0;
  RemoveAllInsObj();
}

void InstanceObjMod::ExitInstance() {
  if (!IsInInstance) return;
  InstanceId = -1;
  // Cleared before the rest, so that a nested call returns at the top and a decoration that
  // arrives now is given back.
  IsInInstance = false;
  InstanceCfg(nullptr);
  RemoveAllInsObj();
  ::ECS::Zarn::ArmyManager::Inst().ClearDeadUnits();
  MapObjMgrMod::Inst().RefreshViewPort();
}

void InstanceObjMod::InstanceCfg(const TableMapPos_Instance* row) {
  // The same row, or another with the same id, changes nothing, so the decoration isn't loaded
  // again.
  if (row == _instanceCfg || (row && _instanceCfg && row->id == _instanceCfg->id)) return;
  // A decoration is only held while its row is the current one.
  if (host::GameObject* held = std::exchange(_sceneObj, nullptr))
    Facade::Assets::ReleaseInstanceAsset(std::string(_instanceCfg->SceneObj), held);
  // The release above needs the old row's asset name, and the callback of the request below
  // compares with the new one, so the row changes exactly between them.
  _instanceCfg = row;
  if (row && !std::string_view(row->SceneObj).empty())
    Facade::Assets::GetInstanceAsset(std::string(row->SceneObj), {this, &InstanceObjMod::OnSceneObjLoaded},
                                     Facade::Assets::Priority::Default);
}

void InstanceObjMod::OnSceneObjLoaded(const std::string& name, host::Object* loaded) {
  auto* decoration = dynamic_cast<host::GameObject*>(loaded);
  if (!decoration) return;
  const auto* row = _instanceCfg;
  // The load may end after the player has left or the row has changed, or when a decoration is
  // already held. The asset then goes straight back under the name it was requested by.
  if (!IsInInstance || _sceneObj || !row || name != std::string_view(row->SceneObj))
    return Facade::Assets::ReleaseInstanceAsset(name, decoration);
  _sceneObj = decoration;
  decoration->SetActive(true);
  const auto &at = row->Position, &offset = row->SceneObjPosition;
  // The place is the sum of the two lists: {100, 0, 200} and {5, 1, -3} give {105, 1, 197}. If
  // either doesn't have three numbers, the decoration stays active where it was loaded.
  if (at.size() != 3) D::Error("TableMapPos_Instance id:{0} Position 格式错误", row->id);
  else if (offset.size() != 3) D::Error("TableMapPos_Instance id:{0} SceneObjPosition 格式错误", row->id);
  else decoration->transform()->Position({at[0] + offset[0], at[1] + offset[1], at[2] + offset[2]});
}

const std::map<int64_t, InstanceObjMod::DeploysByType>& InstanceObjMod::DeployCfgDic() {
  if (deployIndex) return *deployIndex;
  // The index exists from here on even if the table has no rows, so the error below is logged once
  // per build and not at every lookup.
  auto& index = deployIndex.emplace();
  for (const auto* row : TableMapPos_InstanceDeploy::array())
    if (row) index[row->InstanceId][eInstanceDeployType(row->ObjType)].push_back(row);
  if (index.empty()) D::Error("TableMapPos_InstanceDeploy 数据为空请检查");
  return index;
}

// The result points into the index and is valid until Dispose resets it.
const InstanceObjMod::DeploysByType* InstanceObjMod::GetInstanceDeploy(int64_t instanceCfgId) {
  auto found = DeployCfgDic().find(instanceCfgId);
  if (found != DeployCfgDic().end()) return &found->second;
  D::Error("_deployCfgDic 中找不到 instanceId:{0} 的配置", instanceCfgId);
  return nullptr;
}

std::optional<InstanceObjMod::Deploys> InstanceObjMod::GetInstanceDeployByType(int64_t instanceCfgId,
                                                                               std::span<const eInstanceDeployType> types) {
  // An unknown instance gives nullopt, a known one without these types an empty list. Rows come in
  // the order of the requested types and, within a type, in table order: asking for EnemyTroop and
  // then OurTroop puts all the enemy rows first.
  const DeploysByType* byType = GetInstanceDeploy(instanceCfgId);
  if (!byType) return std::nullopt;
  Deploys rows;
  for (eInstanceDeployType type : types)
    if (auto found = byType->find(type); found != byType->end())
      rows.insert(rows.end(), found->second.begin(), found->second.end());
  return rows;
}

void InstanceObjMod::AddInsObj(IInsObj* obj) {
  if (!obj) return;
  const int64_t deployId = obj->InsObjComponent()->DeployCfgId();
  // Adding an object again under its own id does nothing, so it isn't listed or announced twice.
  if (GetInsObjByDeployId(deployId) == obj) return;
  // One deployment id holds one object, so another one found there is removed first.
  RemoveInsObjByDeployId(deployId);
  _deployIdDic[deployId] = obj;
  _objTypeDic[typeid(*obj)].push_back(obj);
  Facade::Instance::OnInstanceObjAdd(deployId);
}

void InstanceObjMod::Unlist(IInsObj& obj) {
  // The search is by pointer and not by key, so the entry goes whatever id the object carries now.
  // The index by server id is left alone; Forget clears that as well.
  std::erase_if(_deployIdDic, [&](const auto& entry) { return entry.second == &obj; });
  std::erase(_objTypeDic[typeid(obj)], &obj);
}

void InstanceObjMod::Forget(IInsObj& obj) {
  Unlist(obj);
  std::erase_if(_objIdDic, [&](const auto& entry) { return entry.second == &obj; });
}

// Both objects leave the lists before either goes back. With a on 11 and b on 12, adding a under
// 12 while b was still listed there would remove b. If only one exists, it just moves to the other
// id, as AddInsObj ignores null.
void InstanceObjMod::SwapFakeInsMyArmy(int64_t deployIdA, int64_t deployIdB) {
  IInsObj *a = GetInsObjByDeployId(deployIdA), *b = GetInsObjByDeployId(deployIdB);
  if (a) {
    Unlist(*a);
    a->FakeInit(deployIdB);
  }
  if (b) {
    Unlist(*b);
    b->FakeInit(deployIdA);
  }
  AddInsObj(a);
  AddInsObj(b);
}

std::vector<IInsObj*> InstanceObjMod::GetMonsterObj() const {
  std::vector<IInsObj*> others;
  // Only objects that have a server id are in this index, so fakes are left out. Whatever isn't
  // the player's counts, not just monsters.
  for (auto [id, obj] : _objIdDic)
    if (!obj->MapObj()->IsMy()) others.push_back(obj);
  return others;
}

IInsObj* InstanceObjMod::Remove(IInsObj* obj) {
  if (!obj) return nullptr;
  // Read before the removal, so the notice below needn't ask the object for it.
  const int64_t deployId = obj->InsObjComponent()->DeployCfgId();
  // The lists let go of the object first, so nothing that the removal sets off can find it there.
  Forget(*obj);
  MapObjMgrMod::Inst().RemoveFakeObj(obj->FakeId());
  Facade::Instance::OnInstanceObjDel(deployId);
  return obj;
}

void InstanceObjMod::RemoveAllInsObj() {
  // The index is emptied before the loop, which therefore runs over a copy that no removal can
  // disturb. Unlike Remove, this announces no single deletions.
  for (auto [deployId, obj] : std::exchange(_deployIdDic, {})) MapObjMgrMod::Inst().RemoveFakeObj(obj->FakeId());
  PlayerMarchData::Inst().ClearInsArmys();
  _objIdDic.clear();
  _objTypeDic.clear();
}

void InstanceObjMod::OnInsObjServerRemove(int64_t objId) {
  if (!IsInInstance) return D::Error("当前不在副本中");
  IInsObj* obj = GetInsObjByObjId(objId);
  if (!obj) return;
  obj->MapObj()->OnRemove();
  Facade::Instance::OnInstanceObjDel(obj->InsObjComponent()->DeployCfgId());
}

IInsObj* InstanceObjMod::UpdateOrCreateInsObj(const Message::MapObject& record) {
  if (!IsInInstance) return D::Error("当前不在副本中"), nullptr;
  if (!record.ObjHeader()) return D::Error("消息格式错误 没有 ObjHeader"), nullptr;
  const auto* place = record.ObjHeader()->InstanceData();
  if (!place || !place->HasInstanceDeployId()) return D::Error("消息格式错误 没有 InstanceDeployId"), nullptr;
  IInsObj* obj = GetInsObjByDeployId(place->InstanceDeployId());
  if (!obj) return CreateInsObj(place->InstanceDeployId());
  MapObjBase* mapObj = obj->MapObj();
  if (!mapObj) return D::Error("insObj.MapObj == null"), nullptr;
  // A record that the object can't load costs it its place: it is removed and the caller gets
  // null.
  if (!mapObj->LoadData(record)) {
    Remove(obj);
    return nullptr;
  }
  // An id below 1 marks an object that is still a fake, so only its first record with a real id
  // takes this step.
  if (const int64_t objId = MapObjMgrMod::IdOf(&record); mapObj->id < 1 && objId > 0) {
    FakeObjToInsObj(obj, objId);
    // The step above removes the object when it fails. Only the pointer is compared here, so the
    // object itself isn't touched.
    if (GetInsObjByObjId(objId) != obj) return nullptr;
  }
  mapObj->RefreshData(true);
  return obj;
}

void InstanceObjMod::FakeObjToInsObj(IInsObj* obj, int64_t objId) {
  // Another object that already holds this server id has to make way.
  if (GetInsObjByObjId(objId) != obj) RemoveInsObjByObjId(objId);
  // Listed before the id is taken; if that fails, Remove drops this entry along with the others.
  _objIdDic[objId] = obj;
  if (!TakeServerId(*obj, objId)) Remove(obj);
}

bool InstanceObjMod::TakeServerId(IFakeObj& obj, int64_t objId) {
  MapObjBase& mapObj = *obj.MapObj();
  // Init runs with the new id already in place. The old one is kept for RekeyShown, which needs it
  // to move what is shown, and for undoing the change.
  const int64_t fakeId = std::exchange(mapObj.id, objId);
  const bool fits = mapObj.Init(objId);
  auto* layer = Velkin::BigSceneFx::LayerSystem::Inst().GetLayer(mapObj.ObjType());
  // Both are needed: without a layer there is nothing on which to move the object to its new key.
  if (fits && layer) {
    MapObjMgrMod::RekeyShown(mapObj, fakeId, layer);
    return true;
  }
  if (!fits) D::Error("fakeId:{0} 的 FakeObj Init objId:{1} 失败", fakeId, objId);
  else D::Error("{0} 找不到对应的 Velkin.BigSceneFx.Layer", NameOf(mapObj.ObjType()));
  mapObj.id = fakeId;  // under which its army is taken away
  return false;
}

void InstanceObjMod::CreateFakeEnemy() {
  if (!_instanceCfg) return;
  // Only rows of stage 1 or below are used: of stages 0, 1 and 2 the last is skipped. An instance
  // without rows gives an empty list, and the loop does nothing.
  for (const auto* row : GetInstanceDeployByType(_instanceCfg->id, std::array{eInstanceDeployType::EnemyTroop}).value_or(Deploys()))
    if (row->Stage <= 1) CreateInsObj(row->id);
}

IInsObj* InstanceObjMod::CreateInsObj(int64_t deployId) {
  if (const auto* row = TableMapPos_InstanceDeploy::Get(deployId, false))
    D::Error("未处理的 eInstanceDeployType:{0}", NameOf(eInstanceDeployType(row->ObjType)));
  else D::Error("TableMapPos_InstanceDeploy 中找不到 id:{0} 的数据", deployId);
  return nullptr;
}

}  // namespace SlgGame
