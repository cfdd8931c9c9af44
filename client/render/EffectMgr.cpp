/*
 * Makes the single instance at the first call and never deletes it.
 */
#include "render/EffectMgr.h"

namespace Zarn::Effect {

EffectMgr& EffectMgr::Inst() {
  static auto* inst = new EffectMgr;
  return *inst;
}

}  // namespace Zarn::Effect
