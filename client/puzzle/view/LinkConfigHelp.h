#pragma once
#include "puzzle/basics/Vocabulary.h"

namespace Assets::AOTAssembly::Game::Link {

struct LinkConfigHelp {
  // Reads the config, once until it is forgotten.
  static void InitConfig();
  static void Forget();
  // The kind of equipment that a colour feeds; 0 for none.
  static int32_t ChipFromColorGetId(EColor color);
};

}  // namespace Assets::AOTAssembly::Game::Link
