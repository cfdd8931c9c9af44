#pragma once
#include <tsl/robin_map.h>

#include <cstdint>

namespace Velkin::BigSceneFx {

// Ids of tiles and handles of nodes differ mostly in their high digits and bits, which a plain hash would drop.
struct IdHash {
  size_t operator()(int64_t id) const {
    uint64_t mixed = uint64_t(id) * 0x9e3779b97f4a7c15;
    return size_t(mixed ^ mixed >> 32 ^ mixed >> 52);
  }
};

template <class T>
using IdMap = tsl::robin_map<int64_t, T, IdHash>;

}  // namespace Velkin::BigSceneFx
