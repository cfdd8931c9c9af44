#pragma once
// The words that the whole puzzle shares: the level file's records and enumerations, and its own classes by name.
#include <memory>
#include <string>

#include "messages/puzzle.h"
#include "util/EnumValues.h"

namespace SlgGame::TableMain {
struct TableLink_Chip;
struct TableLink_SkillEffect;
}  // namespace SlgGame::TableMain

namespace Assets::AOTAssembly::Game::Link {

using namespace SlgGame::LinkConfig;
using SlgGame::TableMain::TableLink_Chip;
using SlgGame::TableMain::TableLink_SkillEffect;

class Cell;
class ChessBoard;
class ICellChip;
class ICellDestroyParam;
class ICellFallingProcess;
class Level;
class MatchResult;

// A chip is kept by the cell that it lies in, and by the steps and views that still deal with it.
using ChipPtr = std::shared_ptr<ICellChip>;

// The number, where the value has no name.
template <class Enum>
std::string NameText(Enum value) {
  std::string_view name = ::Utils::EnumName(value);
  return name.empty() ? std::to_string(int32_t(value)) : std::string(name);
}

}  // namespace Assets::AOTAssembly::Game::Link
