#pragma once
#include <cstdint>

namespace SlgGame {

// An object that the hot-update half can tell how it stands in a battle.
class IMapBattle {
 public:
  virtual void SetInBattle(bool inBattle) = 0;
  virtual bool GetInBattle() const = 0;
  virtual void SetMp(int64_t mp) = 0;
  virtual void SetHp(int64_t hp) = 0;
  virtual void SetTotalHp(int64_t totalHp) = 0;
  virtual void SetObjId(int64_t objId) = 0;

 protected:
  ~IMapBattle() = default;
};

}  // namespace SlgGame
