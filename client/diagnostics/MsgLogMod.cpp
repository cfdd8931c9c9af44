/*
 * Hands out one module, made at first use and never deleted.
 */
#include "diagnostics/MsgLogMod.h"

namespace SlgGame {

MsgLogMod& MsgLogMod::Inst() {
  static auto* inst = new MsgLogMod;
  return *inst;
}

}  // namespace SlgGame
