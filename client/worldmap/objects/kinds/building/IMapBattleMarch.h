#pragma once
#include <cstdint>

namespace SlgGame {

// An object that marches are sent against.
class IMapBattleMarch {
 public:
  virtual int32_t AtkCount() const = 0;
  virtual int32_t DefCount() const = 0;
  virtual bool InBattle() const = 0;

 protected:
  ~IMapBattleMarch() = default;
};

}  // namespace SlgGame
