/*
 * Makes the single instance at the first call and never deletes it.
 */
#include "render/ShaderMod.h"

namespace SlgGame {

ShaderMod& ShaderMod::Inst() {
  static auto* inst = new ShaderMod;
  return *inst;
}

}  // namespace SlgGame
