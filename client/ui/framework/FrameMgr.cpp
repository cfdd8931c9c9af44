#include "ui/framework/FrameMgr.h"

namespace VlkGame {

FrameMgr& FrameMgr::Inst() {
  static FrameMgr manager;
  return manager;
}

}  // namespace VlkGame
