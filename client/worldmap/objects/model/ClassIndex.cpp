/*
 * Gives a class its family's size at the first request, and try_emplace keeps that number from
 * then on.
 */
#include "worldmap/objects/model/ClassIndex.h"

#include <map>
#include <typeindex>

namespace SlgGame {

size_t ClassIndex(const std::type_info& base, const std::type_info& type) {
  static std::map<std::type_index, std::map<std::type_index, size_t>> families;
  auto& family = families[base];
  return family.try_emplace(type, family.size()).first->second;
}

}  // namespace SlgGame
