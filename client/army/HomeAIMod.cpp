/*
 * Hands out the shared HomeAIMod, built on first use and never destroyed.
 */
#include "army/HomeAIMod.h"

namespace SlgGame {

HomeAIMod& HomeAIMod::Inst() {
  static auto* inst = new HomeAIMod;
  return *inst;
}

}  // namespace SlgGame
