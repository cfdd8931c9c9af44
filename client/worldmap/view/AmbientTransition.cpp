/*
 * Makes the shared instance at the first call and never deletes it.
 */
#include "worldmap/view/AmbientTransition.h"

namespace Velkin::BigSceneFx {

AmbientTransition& AmbientTransition::Inst() {
  static auto* inst = new AmbientTransition;
  return *inst;
}

}  // namespace Velkin::BigSceneFx
