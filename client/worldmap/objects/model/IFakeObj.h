#pragma once
#include <any>
#include <cstdint>

namespace SlgGame {

class MapObjBase;

// An object that the client makes up. See MapObjMgrMod::CreateFakeObj.
class IFakeObj {
 public:
  virtual MapObjBase* MapObj() = 0;
  int64_t FakeId() const { return fakeId_; }
  void FakeId(int64_t id) { fakeId_ = id; }
  // After Init. For battle armies and scene monsters `param` is their id, an int64_t.
  virtual bool FakeInit(const std::any& param) = 0;

 protected:
  ~IFakeObj() = default;

 private:
  int64_t fakeId_ = 0;
};

}  // namespace SlgGame
