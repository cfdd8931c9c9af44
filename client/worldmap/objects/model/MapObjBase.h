#pragma once
#include <concepts>

#include "worldmap/objects/model/ObjectDataBase.h"
#include "worldmap/objects/model/eRelationType.h"

namespace SlgGame {

namespace Message {
class MapObject;
}

// A map object that the server describes. MapObjMgrMod owns it.
class MapObjBase : public ObjectDataBase {
 public:
  static bool IsNull(const MapObjBase* obj) { return !obj || obj->id < 1; }

  int32_t ControlQueueIndex = -1;  // in the node control queue
  bool EnableRefreshData = true;   // changes wait while it is off
  int32_t AscriptionServerID = 0;
  int64_t InstanceId = 0;  // 0 in the open world

  // The newest view in which it was seen.
  int32_t DataSerialNum() const { return _serialNum; }
  void DataSerialNum(int32_t serialNum);

  // Only for a new version, or when forced. The flag must be a bool: the base's RefreshData takes the two the other way round.
  void RefreshData(std::same_as<bool> auto forceRefresh, uint64_t initDirty = 0) {
    if (!EnableRefreshData || (version == _lastRefreshDataVersion && !forceRefresh)) return;
    _lastRefreshDataVersion = version;
    ObjectDataBase::RefreshData(initDirty, forceRefresh);
  }

  void Clear() override;
  void OnRefreshEventComplete(uint64_t mask) override;

  // Its full record is fetched though its version is the same.
  virtual bool ForceReqDetail() const { return false; }
  // False for a record that is of no use: the object is then removed. The record dies with its message.
  virtual bool LoadData(const Message::MapObject& record);
  virtual bool CanRelease() const { return ControlQueueIndex == -1 && node == 0 && !baseContent; }
  virtual int32_t Level() const { return 0; }
  // Other and white without the component.
  virtual eRelationType RelationType() const;
  virtual host::Color RelationColor() const;
  virtual std::string RelationColorStr() const;

 private:
  friend class MapObjMgrMod;
  int32_t _serialNum = 0, _lastRefreshDataVersion = -1;
  int32_t classIndex_ = -1;     // of its exact class, once the registry has seen it
  bool awaitsRefresh_ = false;  // it may stand in one of the registry's refresh lists
};

}  // namespace SlgGame
