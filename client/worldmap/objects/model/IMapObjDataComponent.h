#pragma once
#include <cstdint>
#include <utility>

#include "worldmap/objects/model/DataRefreshedBitFlag.h"

namespace SlgGame {

class ObjectDataBase;

// One slice of a map object's data. It remembers what has changed until its object's next refresh.
class IMapObjDataComponent {
 public:
  explicit IMapObjDataComponent(ObjectDataBase* owner) : Owner(owner) {}
  IMapObjDataComponent(const IMapObjDataComponent&) = delete;
  virtual ~IMapObjDataComponent() = default;

  ObjectDataBase* Owner;

  // Its object goes back to the pool.
  virtual void Clear() = 0;
  // Adds the bits of what has changed, and forgets them.
  virtual void OnRefreshEvent(uint64_t& mask) { mask |= std::exchange(_dirty, 0); }

 protected:
  using Bit = DataRefreshedBitFlag;

  // Stores a value that differs and raises `bits`; true when it did.
  template <class Field, class Value>
  bool Store(Field& field, Value&& value, uint64_t bits = 0) {
    if (field == value) return false;
    field = std::forward<Value>(value);
    _dirty |= bits;
    return true;
  }
  bool Pending(uint64_t bits) const { return _dirty & bits; }

  uint64_t _dirty = 0;  // DataRefreshedBitFlag
};

}  // namespace SlgGame
