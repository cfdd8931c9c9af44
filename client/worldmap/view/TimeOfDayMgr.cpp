/*
 * Makes the shared instance at the first call and never deletes it.
 */
#include "worldmap/view/TimeOfDayMgr.h"

namespace Velkin::BigSceneFx {

TimeOfDayMgr& TimeOfDayMgr::Inst() {
  static auto* inst = new TimeOfDayMgr;
  return *inst;
}

}  // namespace Velkin::BigSceneFx
