#include "render/QualityMod.h"

namespace SlgGame {

QualityMod& QualityMod::Inst() {
  static auto* inst = new QualityMod;
  return *inst;
}

}  // namespace SlgGame
