/*
 * Creates the single StoryMod on first use and never deletes it.
 */
#include "audio/StoryMod.h"

namespace SlgGame {

StoryMod& StoryMod::Inst() {
  static auto* inst = new StoryMod;
  return *inst;
}

}  // namespace SlgGame
