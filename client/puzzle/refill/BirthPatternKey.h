/*
 * Joins an id and a chip type into one value whose comparison, hash and printed form all rest on
 * the same two fields.
 */
#pragma once
#include "host/base/Format.h"
#include "puzzle/basics/Vocabulary.h"

namespace Assets::AOTAssembly::Game::Link {

struct BirthPatternKey {
  uint32_t ID = 0;
  EChipType Type = CtNone;

  bool operator==(const BirthPatternKey&) const = default;
  bool Equals(const BirthPatternKey& other) const { return *this == other; }
  int32_t GetHashCode() const { return int32_t(ID * 397 ^ uint32_t(Type)); }
  std::string ToString() const { return Format("[{0},{1}]", ID, NameText(Type)); }
};

}  // namespace Assets::AOTAssembly::Game::Link
