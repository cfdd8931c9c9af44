#pragma once
#include "host/objects/Component.h"
#include "puzzle/geometry/Position.h"

namespace Assets::AOTAssembly::Game::Link {

// On every chip's object: what a finger that hits it has hit.
class ChipData : public host::Component {
  DESCRIBE(ChipData, host::Component)

 public:
  bool CanBeLinked() const { return Type == CtColor || Type == CtBonus; }

  Position Pos;  // while it falls, where it will land
  int32_t ChipId = 0;
  EColor Color = ColorNone;
  EChipType Type = CtNone;
};

}  // namespace Assets::AOTAssembly::Game::Link
