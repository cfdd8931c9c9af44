#pragma once
// Marches that the server pushes to this player alone. No view lists them, so each goes when its route has ended.
#include <map>

#include "engine/core/VlkModule.h"
#include "facade/Message.h"

namespace SlgGame {

class MapObjBase;
class MapSingle;
namespace Message {
class FakeMapObj;
class MapObject;
}  // namespace Message

class FakeMapObjMod : public VlkGame::VlkModule {
 public:
  static FakeMapObjMod& Inst();

  void Start() override { Wire(true); }
  void Dispose() override {
    Wire(false);
    cacheMapObjDic.clear();
  }
  void Update() override;
  void Clear(int mode) override;
  bool NeedUpdate() const override { return true; }

  void OnSCFakeMapObj(const Facade::Message::Object& msg);
  void OnSCFakeMapObjChg(const Facade::Message::Object& msg);
  // None for a new id whose record is no march.
  MapObjBase* CreateOrUpdateArmyEntity(const Message::MapObject* mapObjMsg, bool /*refreshState*/ = true, uint64_t /*flag*/ = 0);
  MapSingle* CreateCommonMarch(int64_t objId, int32_t /*MarchType*/);
  MapObjBase* Get(int64_t id) const;

 private:
  FakeMapObjMod() { UpdateInterval(0.5f); }
  void Wire(bool on);
  void File(const Message::FakeMapObj* record);
  void Remove(int64_t id);

  std::map<int64_t, MapObjBase*> cacheMapObjDic;
  std::vector<int64_t> deleteObjSet;
};

}  // namespace SlgGame
