/*
 * Makes the shared instance at the first call and never deletes it.
 */
#include "worldmap/view/AmbientMgr.h"

namespace Velkin::BigSceneFx {

AmbientMgr& AmbientMgr::Inst() {
  static auto* inst = new AmbientMgr;
  return *inst;
}

}  // namespace Velkin::BigSceneFx
