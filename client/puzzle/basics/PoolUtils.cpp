/*
 * Defines the list of pooled classes and a counter that gives ids from 1 upwards.
 */
#include "puzzle/basics/PoolUtils.h"

namespace Assets::AOTAssembly::Game::Link {

std::vector<std::type_index> PoolUtilsTypes::list;

uint32_t IdGenerator::GenNewId() {
  static uint32_t _curId = 0;
  return ++_curId;
}

}  // namespace Assets::AOTAssembly::Game::Link
