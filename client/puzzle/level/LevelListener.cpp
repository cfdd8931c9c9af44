/*
 * Adds a listener to its level on construction, and removes it on destruction if the level still
 * exists.
 */
#include "puzzle/level/LevelListener.h"

#include "puzzle/level/Level.h"

namespace Assets::AOTAssembly::Game::Link {

LevelListener::LevelListener(Level* level) : level_(level) { level->Add(this); }

LevelListener::~LevelListener() {
  if (level_) level_->Remove(this);
}

}  // namespace Assets::AOTAssembly::Game::Link
