#pragma once
#include <variant>
#include <vector>

#include "host/base/Action.h"
#include "puzzle/basics/Vocabulary.h"

namespace Assets::AOTAssembly::Game::Link {

struct AttackBrokenChipParam {
  std::vector<std::pair<Cell*, int32_t>> dic;  // the damage for each stone
  int32_t skillEffect = 0;
  Func<void> skillEnd;
};

struct ClearColorChipParam {
  EColor color = ColorNone;
  int32_t num = 0, skillEffect = 0;
  Func<void> skillEnd;
};

struct CommonEffectParam {
  int32_t id = 0;
  Func<void> skillEnd;
};

// What the board hands to the step of a card skill.
using SkillParam = std::variant<std::monostate, AttackBrokenChipParam, ClearColorChipParam, CommonEffectParam>;

}  // namespace Assets::AOTAssembly::Game::Link
