/*
 * Makes the single instance at the first call and never deletes it.
 */
#include "render/GraphicsSettingMod.h"

namespace SlgGame {

GraphicsSettingMod& GraphicsSettingMod::Inst() {
  static auto* inst = new GraphicsSettingMod;
  return *inst;
}

}  // namespace SlgGame
