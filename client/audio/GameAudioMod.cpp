/*
 * Creates the single GameAudioMod on first use and never deletes it.
 */
#include "audio/GameAudioMod.h"

namespace SlgGame {

GameAudioMod& GameAudioMod::Inst() {
  static auto* inst = new GameAudioMod;
  return *inst;
}

}  // namespace SlgGame
