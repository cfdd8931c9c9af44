#pragma once
// An instance is a stretch of the world map that the player has to himself for one scenario. The hot-update half starts this
// component, enters and leaves, makes the objects with MapObjMgrMod::CreateFakeObj, and passes the server's records on.
//
//   outside (-1) -> EnterInstance(0): preview -> StartInstance(id) -> FinalInstance (0) -> ExitInstance
#include <array>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <typeindex>
#include <vector>

#include "config/RowKinds.h"
#include "host/base/Ref.h"
#include "worldmap/objects/MapComponent.h"
#include "worldmap/objects/model/IInsObj.h"

namespace host {
class GameObject;
class Object;
}  // namespace host

namespace SlgGame {

class CreateSeatMgr;
namespace Message {
class MapObject;
}
namespace TableMain {
struct TableMapPos_Instance;
struct TableMapPos_InstanceDeploy;
}  // namespace TableMain

enum class InstanceTypeDefine : int32_t { IPT_Mirror = 1, IPT_Prairie, IPT_MysterCave, IPT_BountyMecha };

class InstanceObjMod : public MapComponent {
 public:
  using Deploys = std::vector<const TableMain::TableMapPos_InstanceDeploy*>;
  using DeploysByType = std::map<eInstanceDeployType, Deploys>;

  static InstanceObjMod& Inst();

  int64_t InstanceId = -1;
  bool IsInInstance = false, IsInInstanceBySet = false;
  InstanceTypeDefine InstanceType{};
  std::shared_ptr<CreateSeatMgr> SeatMgr;  // from Start to Dispose
  bool ISInInstance() const { return IsInInstance || IsInInstanceBySet; }
  bool HideCityLine() const { return ISInInstance(); }
  // The row's decoration comes and goes with it.
  const TableMain::TableMapPos_Instance* InstanceCfg() const { return _instanceCfg; }
  void InstanceCfg(const TableMain::TableMapPos_Instance* row);

  void Start() override;
  void Dispose() override;
  void EnterInstance(int64_t instanceId, int64_t cfgId, InstanceTypeDefine type);
  void StartInstance(int64_t instanceId);  // from the preview of a prairie
  void FinalInstance();
  void ExitInstance();

  // The deployment rows. An instance without any is logged, and gives none.
  static constexpr std::array PlaceArmyTypeArr{eInstanceDeployType::OurCastle, eInstanceDeployType::RallyTroop,
                                               eInstanceDeployType::OurTroop};
  static const std::map<int64_t, DeploysByType>& DeployCfgDic();
  static const DeploysByType* GetInstanceDeploy(int64_t instanceCfgId);
  static std::optional<Deploys> GetInstanceDeployByType(int64_t instanceCfgId, std::span<const eInstanceDeployType> types);
  static std::optional<Deploys> GetPlaceArmyCfg(int64_t instanceCfgId) {
    return GetInstanceDeployByType(instanceCfgId, PlaceArmyTypeArr);
  }
  static int32_t GetPlaceArmyCnt(int64_t instanceCfgId) {
    return int32_t(GetPlaceArmyCfg(instanceCfgId).value_or(Deploys()).size());
  }

  // One that stands on its row already is removed.
  void AddInsObj(IInsObj* obj);
  void SwapFakeInsMyArmy(int64_t deployIdA, int64_t deployIdB);
  template <class T = IInsObj>
  T* GetInsObjByDeployId(int64_t deployId) const {
    return dynamic_cast<T*>(Find(_deployIdDic, deployId));
  }
  // Those that the server has reported.
  template <class T = IInsObj>
  T* GetInsObjByObjId(int64_t objId) const {
    return dynamic_cast<T*>(Find(_objIdDic, objId));
  }
  // Of exactly that class; none before the first.
  template <class T>
  const std::vector<IInsObj*>* GetAllInsObj() const {
    auto found = _objTypeDic.find(typeid(T));
    return found == _objTypeDic.end() ? nullptr : &found->second;
  }
  std::vector<IInsObj*> GetMonsterObj() const;  // reported, and not the player's
  IInsObj* RemoveInsObjByDeployId(int64_t deployId) { return Remove(GetInsObjByDeployId(deployId)); }
  IInsObj* RemoveInsObjByObjId(int64_t objId) { return Remove(GetInsObjByObjId(objId)); }
  void RemoveAllInsObj();
  void Forget(IInsObj& obj);  // it leaves the registry
  // It leaves the map, and stays known here.
  void OnInsObjServerRemove(int64_t objId);
  IInsObj* UpdateOrCreateInsObj(const Message::MapObject& record);
  void FakeObjToInsObj(IInsObj* obj, int64_t objId);
  // Gives a made-up object, its node, its content and its army the server's id. False, after a line in the log, where it can't.
  static bool TakeServerId(IFakeObj& obj, int64_t objId);
  // No type of deployment is made here: both only log.
  void CreateFakeEnemy();
  IInsObj* CreateInsObj(int64_t deployId);

 private:
  using Objs = std::map<int64_t, IInsObj*>;
  static IInsObj* Find(const Objs& objs, int64_t id) { return objs.contains(id) ? objs.at(id) : nullptr; }
  void OnSceneObjLoaded(const std::string& name, host::Object* loaded);
  void Unlist(IInsObj& obj);
  IInsObj* Remove(IInsObj* obj);

  const TableMain::TableMapPos_Instance* _instanceCfg = nullptr;
  Ref<host::GameObject> _sceneObj;
  Objs _deployIdDic, _objIdDic;
  std::map<std::type_index, std::vector<IInsObj*>> _objTypeDic;
};

}  // namespace SlgGame
