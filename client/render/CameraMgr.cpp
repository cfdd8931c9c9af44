#include "render/CameraMgr.h"

namespace SlgGame {

CameraMgr& CameraMgr::Inst() {
  static auto* inst = new CameraMgr;
  return *inst;
}

}  // namespace SlgGame
