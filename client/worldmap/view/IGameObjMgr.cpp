/*
 * Makes the shared instance at the first call and never deletes it.
 */
#include "worldmap/view/IGameObjMgr.h"

namespace Velkin::BigSceneFx::View {

IGameObjMgr& IGameObjMgr::Inst() {
  static auto* inst = new IGameObjMgr;
  return *inst;
}

}  // namespace Velkin::BigSceneFx::View
