/*
 * Creates the single TimelineAnimationMod on first use and never deletes it.
 */
#include "audio/TimelineAnimationMod.h"

namespace SlgGame {

TimelineAnimationMod& TimelineAnimationMod::Inst() {
  static auto* inst = new TimelineAnimationMod;
  return *inst;
}

}  // namespace SlgGame
