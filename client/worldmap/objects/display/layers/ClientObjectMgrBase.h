/*
 * Builds the managers in layers: a base free of types, a template that stores the objects, and two
 * variants, one for objects made at run time and one for objects whose details the server sends.
 * The handler's actions arrive in Entered and Left, which call the virtual viewport methods, so a
 * variant can change what coming into view means. _dataMap owns the objects, while _dataArray and
 * the request lists hold bare pointers into it and must let go of an object before it is freed.
 * Clear follows that order, and it must run before another LoadData.
 */
#pragma once
// The managers of the objects that the client makes itself, one a kind. They own the objects, make their nodes, and show them as
// those come into view. The kind's layer must be there before LoadData.
#include <map>
#include <memory>
#include <vector>

#include "worldmap/objects/display/layers/ClientObjBase.h"
#include "worldmap/objects/display/layers/ClientObjectLayerHandler.h"
#include "worldmap/scene/layers/Layer.h"

namespace SlgGame {

// What doesn't depend on the kind.
class ClientObjectMgr : public host::Tracked {
 public:
  virtual ~ClientObjectMgr() = default;

  bool NeedUpdate = false;
  // In the unit of the dt that CheckUpdate gets; it counts only while NeedUpdate is set.
  float UpdateInterval = 1;

  virtual bool HideInWarFog() const { return false; }
  virtual bool ForceVisible() const { return false; }
  virtual bool ForceInVisible() const { return false; }
  virtual uint32_t ViewLodMask() const { return 255; }
  virtual uint32_t Tag() const { return 0; }
  virtual int32_t instanceId() const { return -1; }
  // A lower bound for the culling radius of the kind's nodes, which use its x; an object's own
  // Radius can raise it.
  virtual host::Vec2 Radius() const { return {0, 0}; }

  virtual void Start() {}
  virtual void Dispose() {
    Clear();
    _ownerLayer = nullptr;
  }
  // After a load it ends the kind's layer too.
  virtual void Clear() = 0;
  void LoadData();
  // Fills _dataMap and _dataArray, and answers whether it did.
  virtual bool InitDataFromTable() = 0;
  // Called by LoadData after InitDataFromTable has answered true, while _dataInitialized is still
  // false.
  virtual void DataInitPostProcess() = 0;
  virtual void AfterDataLoad() {}

  virtual bool OnDataEnterViewport(int64_t cullingDataId);
  virtual bool OnDataLeaveViewport(int64_t cullingDataId);
  void CreateOrRefreshContent(ObjectDataBase* obj);
  void RemoveContent(Velkin::BigSceneFx::Content* content);
  virtual void OnLodChanged(int32_t lod) {}

  void CheckUpdate(float dt);
  virtual void Update() {}

 protected:
  virtual ClientLayerHandler* Handler() const = 0;
  virtual ClientObjBase* Find(int64_t id) const = 0;
  void CreateTableNode(ClientObjBase& obj) const;
  int64_t CreatePlainNode(ClientObjBase& obj) const;
  void RemoveTableNode(ClientObjBase& obj) const;
  void RemoveNodeAndContent(ClientObjBase& obj);
  // Only with the next frame: whoever is hearing of one of its events still reads it.
  static void Free(std::shared_ptr<ClientObjBase> removed);
  static void RequestStrongholds(const std::vector<int64_t>& ids);
  static float RealTime();

  Ref<Velkin::BigSceneFx::Layer> _ownerLayer;
  // True from a successful load until Clear; it tells Clear whether there are table nodes to
  // remove and a layer to end.
  bool _dataInitialized = false;
  float _updateTimer = 0;

 private:
  void Entered(int64_t id) { OnDataEnterViewport(id); }
  void Left(int64_t id) { OnDataLeaveViewport(id); }
};

template <class MAPOBJ, class CONTENT>
class ClientObjectMgrBase : public ClientObjectMgr {
 public:
  MAPOBJ* GetObject(int64_t id) const {
    auto found = _dataMap.find(id);
    return found == _dataMap.end() ? nullptr : found->second.get();
  }
  const std::vector<MAPOBJ*>& GetAllObjects() const { return _dataArray; }
  // A negative index turns into a huge size_t, so the one comparison rejects it as well.
  MAPOBJ* GetObjectByIndex(int32_t index) const { return size_t(index) < _dataArray.size() ? _dataArray[size_t(index)] : nullptr; }
  virtual MAPOBJ* FindObject(const host::Vec3& pos) const { return nullptr; }

  void DataInitPostProcess() override {
    for (MAPOBJ* obj : _dataArray) CreateTableNode(*obj);
  }
  void Clear() override {
    // The flag is taken down first, so a second Clear, such as the one in Dispose, skips the
    // block.
    if (std::exchange(_dataInitialized, false)) {
      for (auto& [id, obj] : _dataMap) RemoveTableNode(*obj);
      // Their contents still read them while the layer ends.
      auto objects = std::exchange(_dataMap, {});
      // The map is already empty here, so nothing can look up an object while the layer ends; the
      // local map keeps them alive until Free takes them.
      _dataArray.clear();
      if (_ownerLayer) _ownerLayer->Dispose();
      for (auto& [id, obj] : objects) Free(std::move(obj));
    }
    _ownerLayer = nullptr;
  }

 protected:
  // The handler is found by the same pair of types, so the layer must have been built with exactly
  // this MAPOBJ and CONTENT. Null while there is none.
  ClientLayerHandler* Handler() const final { return ClientObjectLayerHandler<MAPOBJ, CONTENT>::Inst; }
  ClientObjBase* Find(int64_t id) const final { return GetObject(id); }

  // The owner of the objects, by id; objects made at run time are in here without being in
  // _dataArray.
  std::map<int64_t, std::shared_ptr<MAPOBJ>> _dataMap;
  std::vector<MAPOBJ*> _dataArray;  // those of the tables, in their order
};

// Its objects come and go while the game runs.
template <class MAPOBJ, class CONTENT>
class ClientObjectMgr_Dynamic : public ClientObjectMgrBase<MAPOBJ, CONTENT> {
 public:
  MAPOBJ* GetOrCreateMapObj(int64_t id, bool& newObj) {
    // The lookup itself adds an empty entry for an unknown id, and that null is what marks the
    // object as new.
    auto& obj = this->_dataMap[id];
    newObj = !obj;
    if (newObj) {
      obj = std::make_shared<MAPOBJ>();
      // The object has its id now but no node; the caller sets its position and then calls
      // CreateNode, which reads it.
      obj->Init(id);
    }
    return obj.get();
  }
  virtual int64_t CreateNode(MAPOBJ* obj) { return this->CreatePlainNode(*obj); }
  // With removeFromDataMap false the object loses node and content but can still be found by its
  // id.
  void Remove(int64_t id, bool removeFromDataMap = true) {
    MAPOBJ* obj = this->GetObject(id);
    if (!obj) return;
    this->RemoveNodeAndContent(*obj);
    if (removeFromDataMap) {
      // The bare pointer goes before the map gives up its share.
      std::erase(this->_dataArray, obj);
      if (auto entry = this->_dataMap.extract(id)) this->Free(std::move(entry.mapped()));
    }
  }
  void Clear() override {
    ClientObjectMgrBase<MAPOBJ, CONTENT>::Clear();
    // After a table load the base has emptied the map and this loop finds nothing. Without one the
    // objects are still here, with nodes and contents to be taken back one by one.
    for (auto& [id, obj] : std::exchange(this->_dataMap, {})) {
      this->RemoveNodeAndContent(*obj);
      this->Free(std::move(obj));
    }
  }
};

// Asks the server about those that come into view, and shows them when it has answered.
template <class MAPOBJ, class CONTENT>
class ClientObjectMgr_ReqServer : public ClientObjectMgrBase<MAPOBJ, CONTENT> {
  using Base = ClientObjectMgrBase<MAPOBJ, CONTENT>;

 public:
  // Compared with differences of RealTime. An object past it leaves the wait list and is asked
  // about again when it next enters the view.
  static constexpr float kLongestWait = 8;

  ClientObjectMgr_ReqServer() { this->NeedUpdate = true; }

  // Doesn't call the base, which would make a content before the details are there. A content from
  // an earlier visit is shown at once, and fresh details are asked for behind it.
  bool OnDataEnterViewport(int64_t cullingDataId) override {
    MAPOBJ* obj = this->GetObject(cullingDataId);
    if (!obj) return false;
    obj->CullingVisible = true;
    if (obj->baseContent) obj->baseContent->OnVisible();
    // -1 in both means neither queued nor waiting, so an object is never listed twice.
    if (obj->ReqServerDataIndex == -1 && obj->WaitServerDataIndex == -1) {
      obj->ReqServerDataIndex = int32_t(_reqServerDataList.size());
      _reqServerDataList.push_back(obj);
    }
    return true;
  }
  bool OnDataLeaveViewport(int64_t cullingDataId) override {
    if (MAPOBJ* obj = this->GetObject(cullingDataId)) {
      // Out of both lists, so coming back into view asks anew, even if the first answer is still
      // on its way.
      RemoveFromReqServerList(obj);
      RemoveFromWaitServerList(obj);
    }
    return Base::OnDataLeaveViewport(cullingDataId);
  }
  void Update() override {
    float now = this->RealTime();
    // One request for the whole batch, sent before the objects move to the wait list and this list
    // is emptied.
    if (!_reqServerDataList.empty()) RequestServerData(_reqServerDataList);
    for (MAPOBJ* obj : _reqServerDataList) {
      obj->ReqServerDataIndex = -1;
      obj->WaitServerDataIndex = int32_t(_waitServerDataList.size());
      obj->WaitServerDataTime = now;
      _waitServerDataList.push_back(obj);
    }
    _reqServerDataList.clear();
    // Backwards, because a removal fills the gap with the last element, which this loop has
    // already checked.
    for (size_t i = _waitServerDataList.size(); i-- > 0;)
      if (now - _waitServerDataList[i]->WaitServerDataTime > kLongestWait) RemoveFromWaitServerList(_waitServerDataList[i]);
  }
  virtual void RequestServerData(const std::vector<MAPOBJ*>& reqObjIds) {
    std::vector<int64_t> ids;
    for (MAPOBJ* obj : reqObjIds) ids.push_back(obj->id);
    this->RequestStrongholds(ids);
  }
  void RecvObj(MAPOBJ* obj) {
    RemoveFromWaitServerList(obj);
    // An answer for an object that has left the view meanwhile makes no content.
    if (obj->CullingVisible) this->CreateOrRefreshContent(obj);
  }
  template <class Message>
  void OnRecvObjMsgExample(int64_t id, const Message& /*msg*/) {
    if (MAPOBJ* obj = this->GetObject(id)) RecvObj(obj);
  }
  void RemoveFromReqServerList(MAPOBJ* obj) { TakeOut(_reqServerDataList, obj, &MAPOBJ::ReqServerDataIndex); }
  void RemoveFromWaitServerList(MAPOBJ* obj) { TakeOut(_waitServerDataList, obj, &MAPOBJ::WaitServerDataIndex); }

  void Clear() override {
    // The lists are emptied before the base lets go of the objects they point to.
    for (MAPOBJ* obj : _reqServerDataList) obj->ReqServerDataIndex = -1;
    for (MAPOBJ* obj : _waitServerDataList) obj->WaitServerDataIndex = -1;
    _reqServerDataList.clear();
    _waitServerDataList.clear();
    Base::Clear();
  }

 protected:
  std::vector<MAPOBJ*> _reqServerDataList, _waitServerDataList;

 private:
  // Removes in constant time by moving the last element into the gap. Taking A out of A, B, C puts
  // C at 0, sets its index to 0 and leaves C, B. An index of -1 becomes a huge size_t and skips
  // the block.
  static void TakeOut(std::vector<MAPOBJ*>& list, MAPOBJ* obj, int32_t ClientObjBaseReqSever::* index) {
    if (auto at = size_t(obj->*index); at < list.size()) {
      list[at] = list.back();
      list[at]->*index = int32_t(at);
      list.pop_back();
    }
    // Set last: if obj was the last element, the block above has just written its old index back.
    obj->*index = -1;
  }
};

}  // namespace SlgGame
