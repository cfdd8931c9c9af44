#pragma once
// The objects of the world map that the client knows: it asks the server what is in view, makes, changes and removes them on
// its word, and pools them. It owns them for the whole run, so a pointer never dangles; but a removed object soon stands
// for another, so keep ids. README.md tells which file holds which members.
#include <any>
#include <atomic>
#include <limits>
#include <map>
#include <span>

#include "facade/Message.h"
#include "worldmap/objects/MapComponent.h"
#include "worldmap/objects/model/DelayedSteps.h"
#include "worldmap/objects/model/IFakeObj.h"
#include "worldmap/objects/model/MapObjClass.h"
#include "worldmap/objects/model/MapObjGroup.h"
#include "worldmap/objects/sync/ObjectNodeControlQueue.h"
#include "worldmap/objects/sync/ViewportSerial.h"

namespace Velkin::BigSceneFx {
class Layer;
}

namespace SlgGame {

class CityBuildingBase;
class MapArmy;
class MapCastle;
class MapCity;
class MapCityBuilding;
class MapCityMapObj;
class MapMarchline;
class MapResMine;
namespace Message {
class AlncSimpleCastle;
class CSReqFullMapData;
class CSReqSimpleMapData;
class MarchInfo;
class PBattleBuff;
class SCAlncCastleUpdate;
class SCMapObjChanged;
}  // namespace Message

class MapObjMgrMod : public MapComponent {
 public:
  using Msg = Facade::Message::Object;
  template <class T>
  using IdMap = Velkin::BigSceneFx::IdMap<T>;

  enum class RefreshListType : int32_t { None, Batch, FrameEnd };
  struct stRefreshViewportRequest {
    bool Valid = false;
    host::Vec2 CenterPos{0};
    int32_t Lod = 0;
    int64_t InstanceId = 0;
    void CopyTo(stRefreshViewportRequest& target) const { target = {target.Valid, CenterPos, Lod, InstanceId}; }
    bool Different(const stRefreshViewportRequest& other) const;
  };
  struct ReqSimpleObjDataRequestInfo {
    bool Valid = false;
    host::Vec2 CenterPos{0};
    int32_t Lod = 0, ViewLod = 0;
  };

  static constexpr int32_t kForever = std::numeric_limits<int32_t>::max();  // the serial of what never grows stale
  static constexpr float GCInterval = 25;
  static int32_t MaxTypeDataCacheSize, MarchLineMaxTypeDataCacheSize, MaxSerialNumChg, MarchLineMaxSerialNumChg;

  static MapObjMgrMod& Inst();
  static int64_t IdOf(const Message::MapObject* record);  // 0 where it has none

  void Start() override;
  void Dispose() override;
  void Clear(int mode) override;
  void Update() override;
  void OnEnterBigScene() override { HandleCachedMsg(); }
  void OnExitBigScene() override;
  // Reconnecting keeps the player's castle, the one that he visits, and the cities.
  void ClearAllData(int clearMode);
  std::string GetDebugString() const;

  MapObjBase* GetMapObj(int64_t id) const { return _mapObjMap.Find(id); }
  template <class T>
  T* GetMapObj(int64_t id) const {
    return dynamic_cast<T*>(GetMapObj(id));
  }
  // Of exactly that class; none before the first. The next call fills the same list anew.
  template <class T>
  const std::vector<MapObjBase*>* GetAllMapObjByType() {
    auto* group = GroupOf(ClassIndex<MapObjBase, T>());
    return group ? &group->ToList() : nullptr;
  }
  template <class T>
  int32_t GetAllMapObjCountByType() {
    auto* group = GroupOf(ClassIndex<MapObjBase, T>());
    return group ? group->Count() : 0;
  }
  const MapObjGroup<MapObjBase>& AllMapObjs() const { return _mapObjMap; }
  // Also among the strongholds and what is explored.
  ObjectDataBase* GetObject(int64_t objId) const;
  IdMap<MapMarchline*> _mapMarchLineObjMap;  // whoever wants its lines found enters them
  MapMarchline* GetMarchLineObj(int64_t id) const;
  static bool IsMarchLineObj(int64_t id) {
    return MapObjRule::ToServerObjTypeDefine(id) == MapObjRule::Server_ObjectType_MarchLine;
  }

  // From its pool, and not yet registered.
  template <class T>
  T* Create() {
    return static_cast<T*>(Create(MapObjClass::Of<T>()));
  }
  // None where Init fails, and (logged) where the id is taken.
  template <class T>
  T* CreateMapObj(int64_t id) {
    return static_cast<T*>(CreateMapObj(MapObjClass::Of<T>(), id));
  }
  // The registered one, or a new one; none (logged) where another class holds the id.
  template <class T>
  T* GetOrCreateMapObj(int64_t id) {
    MapObjBase* held = GetMapObj(id);
    T* obj = held ? dynamic_cast<T*>(held) : CreateMapObj<T>(id);
    if (held && !obj) ReportTaken(*held, typeid(T));
    return obj;
  }
  // One that came from Create. Throws std::invalid_argument where its id is taken.
  void AddMapObj(MapObjBase* obj);
  // It also leaves the alliance's castles and the player's marches. Answers it, cleared. From within an event that its own
  // content hears, it goes in the next frame.
  MapObjBase* RemoveMapObj(int64_t id);
  void RemoveAllMapObj();
  // It lies there for a while; its way and its plates go at once.
  void Fall(MapObjBase& obj);
  // Out of sight, what lies there or takes its leave goes at once: it would stand there again for who looks back.
  void RemoveIfLeaving(int64_t id);
  void Release(MapObjBase* obj);
  // Whoever holds the id is removed.
  MapCityBuilding* CreateCityBuilding(CityBuildingBase* cityBuilding);
  MapCityMapObj* CreateCity(MapCity* mapCity);
  MapArmy* GetOrCreateMapArmy(const Message::MarchInfo& marchInfo);
  // Whoever holds the new id is removed.
  bool ChangeObjId(int64_t oldId, int64_t newId);
  // Gives node, content and army the id that the object has now.
  static void RekeyShown(ObjectDataBase& obj, int64_t oldId, Velkin::BigSceneFx::Layer* layer);

  // None for a record of another server or map, and (logged) for one that lacks something.
  MapObjBase* GetOrCreateMapObj(const Message::MapObject& record, bool checkMap);
  MapObjBase* UpdateOrCreateMapObject(const Message::MapObject& record, int32_t serial, RefreshListType listType,
                                      bool /*forceCreateNode*/ = false, bool checkMap = true);
  void SerializeMapObject(MapObjBase* obj, RefreshListType listType, int32_t serial, bool /*forceCreateNode*/ = false);
  void Bury(int64_t id);  // one that lies dead doesn't rise: whoever comes under its id begins anew
  void OnSCMapObjChanged(const Msg& message);

  // True where the map isn't loaded: the message then comes again when it is. `msgType` 0 is for our handlers, any other
  // for those of the hot-update half.
  bool CheckMapMsgNeedCached(uint32_t msgId, const Msg& message, int32_t msgType = 0);
  void AddCachedMsg(uint32_t msgId, const Msg& message, int32_t msgType = 0);
  void HandleCachedMsg();
  void ClearCachedMsg() { _cachedMsg.clear(); }

  // Objects that the client makes up; GetMapObj doesn't know them. Battle armies and scene monsters take their id from
  // `param`, the others get -1, -2 and so on. All but battle armies get their node at once.
  int32_t FakeIndex = 0;
  template <class T>
  T* CreateFakeObj(const std::any& param = {}) {
    T* obj = Create<T>();
    return InitFakeObj(*obj, param) ? obj : nullptr;
  }
  void AddFakeObj(IFakeObj* obj) { _fakeObjGroup.Add(obj->FakeId(), obj); }
  IFakeObj* GetFakeObj(int64_t id) const { return _fakeObjGroup.Find(id); }
  template <class T>
  T* GetFakeObj(int64_t id) const {
    return dynamic_cast<T*>(GetFakeObj(id));
  }
  IFakeObj* RemoveFakeObj(int64_t fakeId);
  void RemoveAllFakeObj();

  ObjectNodeControlQueue HotQueue;
  bool ForceCullingNextFrame = false;  // changes nothing: the scene has one that does
  bool EnableSerialProcess() const { return HotQueue.EnableSerialProcess; }
  void EnableSerialProcess(bool enable) { HotQueue.EnableSerialProcess = enable; }
  // Of the classes that hold too many, it removes what has long been out of view.
  void DoGC();

  // The view. Camera and fingers ask for it only once the hot-update half allows it.
  bool EnableViewportRequest = false;
  // The latest request: its number and its centre in whole units. The connection's thread reads them, to put the answer in order.
  std::atomic<int32_t> _requestingSerialNum{1}, RequestXPos{0}, RequestYPos{0};
  int64_t MsgRecvedInstancedId = 0;
  int32_t RequestingSerialNum() const { return _requestingSerialNum; }
  int32_t CompleteSerialNum() const { return _serialMgr.MaxCompleteSerialNum; }
  int32_t LastCompleteSerialNumInLod2() const { return _serialMgr.MaxCompleteSerialNumInLod2; }
  // The map hides objects that only an older one confirmed. It is the last complete one, but rises only while no newer answer is
  // to come: a late one knows nothing of the place where the player has gone meanwhile.
  int32_t OldestShownSerial() const { return oldestShownSerial_; }
  void OnViewPosChanged(const host::Vec3& viewPos, const host::Vec3& targetPos) override;
  void OnViewDistChanged(float dist) override { OnLodChanged(MapLod()); }
  void OnLodChanged(int lod) override;
  void OnTouchBegin(int x, int y);
  void OnTouchMoved(int x, int y);
  void OnTouchEnd(int x, int y, bool isMoving);
  // Unless forced, it goes out when the camera rests, and only if that is far enough from the last.
  void ReqRefreshViewport(float x, float z, int32_t lod, bool force = false);
  // With `careHaveSerial` these wait until the open requests are answered.
  void RefreshViewPort(bool careHaveSerial = false);
  void TryRefreshViewPort(bool careHaveSerial = false);  // not within half a second of the last
  bool ReqSimpleObjData(float x, float z, int32_t lod, int32_t viewLod, int32_t fullData = 0, bool /*forceSend*/ = false,
                        bool careHaveSerial = false);
  void ReqDetailObjData(std::span<const int64_t> ids, int32_t serial);
  void ReqDetailObjData(int64_t id, int32_t serial);
  void OnPlayerReconnected();
  void OnSCRetSimpleMapData(const Msg& message);
  void OnSCRetFullMapData(const Msg& message);

  // The player's castle. The hot-update half sends the request itself.
  void ReqPlayerCastleData(bool isLoading);
  void OnSCRetPlayerCastle(const Msg& message);
  void OnSCSyncPlayerOriginServerCastle(const Msg& message);

  // The castles of the other members of his alliance, which are known wherever they stand.
  void ReqAllianceMemberCastleData();  // once for each alliance
  void ClearAlncCacheId() { _lastReqAllianceMemberCastleDataId = 0; }
  void OnSCRetAlncCastleList(const Msg& message);
  void OnSCAlncCastleUpdate(const Msg& message);
  void OnSCLeaderChange(const Msg& message);
  MapCastle* GetOrCreateCastle(const Message::AlncSimpleCastle& record, int64_t allianceId);
  void AddMyAllianceCastle(MapCastle* castle);
  void RemoveMyAllianceCastle(int64_t id);
  const std::vector<MapCastle*>& GetMyAllianceCastle();
  MapCastle* GetCastle(int64_t id) const;
  MapCastle* GetMyAllianceCastleIdByPlayerId(int64_t playerId);
  void ClearAllianceCastleInfo() {
    _myAllianceCastleList.clear();
    _myAllianceCastleMap.clear();
  }
  void AllianceMemberPosChange(int64_t id);
  void GetAlncCityList(const std::vector<int64_t>& list) {}
  void AllianceLeaderChange(int64_t previous);
  void AllianceFlagChange(const std::string& banner);
  void OnJoinAlliance();
  void OnQuitAlliance();
  void OnAllianceEnemyChange();

  // Where marches gather.
  void AddArmyToAlncRes(int64_t armyId, int64_t alncResId) { _armyToAlncResDic[armyId] = alncResId; }
  void RemoveArmyToAlncRes(int64_t armyId) { _armyToAlncResDic.erase(armyId); }
  void AddOrRemoveResMine(int64_t oldId, int64_t newId, MapResMine* mine);
  MapResMine* GetResMineByArmyId(int64_t marchId) const;

  void OnMyMarchUpdate(int64_t marchId);
  void OnBuildObjRefresh(int64_t objId, uint64_t dirty);
  void OnTeamObjRefresh(int64_t objId);
  // An event for each buff, then one for the sum of each skill that hurts.
  void OnBattleObjBuff(ObjectDataBase* obj, std::span<Message::PBattleBuff* const> buffs);
  void OnSCBattleResult(const Msg& message);
  void OnSCCityDropScore(const Msg& message);
  void OnSCDebugArea(const Msg& message) {}

 private:
  struct ObjClass {
    const std::type_info* type = nullptr;
    bool grouped = false;  // it has had registered objects
    MapObjGroup<MapObjBase> group;
    std::vector<MapObjBase*> pool;
  };
  struct CachedMsg {
    uint32_t id;
    Msg message;
    int32_t type;
  };
  struct SkillHurt {
    int32_t skillId, buffId, sum;
  };

  MapObjMgrMod();
  void Wire(bool on);
  MapObjBase* TakeFromPool(size_t classIndex);
  MapObjBase* Create(const MapObjClass& objClass);
  template <class T, class Stronghold>
  T* AddStandIn(Stronghold* stronghold);
  MapObjBase* CreateMapObj(const MapObjClass& objClass, int64_t id);
  ObjClass& ClassOf(MapObjBase& obj);
  MapObjGroup<MapObjBase>* GroupOf(size_t classIndex);
  static void ReportTaken(const MapObjBase& holder, const std::type_info& wanted);
  void Unregister(MapObjBase& obj);
  bool InitFakeObj(IFakeObj& fake, const std::any& param);
  void CheckGC_Common(MapObjGroup<MapObjBase>& group, int32_t keep, int32_t lag);
  void RefreshAll(uint64_t mask);

  static bool IgnoresChanges();  // at home, while a report plays, and until a lost connection is whole again
  void OnObjAdded(const Message::SCMapObjChanged& change);
  void OnObjUpdated(const Message::SCMapObjChanged& change);
  void OnObjDeleted(const Message::SCMapObjChanged& change);
  void RemoveAfter(float seconds, int64_t id);
  MapCastle* AddMember(const Message::AlncSimpleCastle& entry, int64_t allianceId);
  void HandleSCAlncCastleUpdate(const Message::SCAlncCastleUpdate& update);
  static MapObjBase* OwnCastle();
  static MapObjBase* CurrentViewOtherCastle();

  void AskAtViewPos(int32_t lod) { ReqRefreshViewport(ViewPos().x, ViewPos().z, lod); }
  bool CanRefreshView() const;
  void CheckingDraggingMoveFinished();
  void SendViewportRefreshOnTouchEnd();
  void SendPendingRequest(double now);
  bool LeavesLastView(const stRefreshViewportRequest& pending) const;
  void OnMapObjDataBatchAllRecved(int32_t serial);
  void DataHandleUpdate();
  void DataHandleClear();

  std::vector<std::unique_ptr<MapObjBase>> owned_;
  std::vector<std::unique_ptr<ObjClass>> classes_;  // by ClassIndex
  std::vector<MapObjBase*> dropped_;                // by ClearAllData, yet still read by others
  MapObjGroup<MapObjBase> _mapObjMap{1024};
  MapObjGroup<IFakeObj> _fakeObjGroup;
  std::vector<MapObjBase*> _batchRefreshList, _frameRefreshList;
  std::vector<int64_t> _frameDeleteList, leaving_;  // the latter go with their time in lateRemovals_
  bool missedChanges_ = false;
  Msg missedOwnCastle_;        // the last of them that is about his castle
  DelayedSteps lateRemovals_;  // they end with a clear: the next map may use the same ids
  std::vector<CachedMsg> _cachedMsg;
  double _lastGCTime = 0;

  ViewportSerialMgr _serialMgr;
  int32_t oldestShownSerial_ = 0;
  Message::Held<Message::CSReqSimpleMapData> _msgRequestSimple;
  Message::Held<Message::CSReqFullMapData> _msgRequestDetail;
  stRefreshViewportRequest _recentlyRefreshViewPortInfo, _lastRefreshViewPortInfo;  // pending, and sent
  ReqSimpleObjDataRequestInfo _cacheRequestInfo;                                    // until a serial completes
  double _lastSyncViewPosTime = 0, _syncPosOnTouchMovedTime = 0;
  bool _isTouch = false, _checkingDraggingMoveFinished = false;
  host::Vec3 _lastCheckingViewPos{0};
  int32_t _lastCheckMoveCounter = 0;

  std::map<int64_t, MapCastle*> _myAllianceCastleMap;
  std::vector<MapCastle*> _myAllianceCastleList;
  bool _myAllianceCastleListDirty = false;
  bool _recordPoint1 = false, _recordPoint2 = false;  // steps of the login that are still to be traced
  int64_t _lastReqAllianceMemberCastleDataId = 0;
  bool awaitsMembers_ = false;
  IdMap<int64_t> _armyToAlncResDic;
  IdMap<MapResMine*> _resMineByArmyIdDic;
  std::vector<SkillHurt> skillHurts_;
};

}  // namespace SlgGame
