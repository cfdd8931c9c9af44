#pragma once
#include "engine/core/STTask.h"

namespace SlgGame {

// Makes packaged files new by the patches that were downloaded for them; from then on they are loaded in place of the
// packaged ones. What is there from an earlier launch is used again. A patch that fails is logged, and its file stays old
// until the next launch.
STTask<> ApplyBundlePatches();

}  // namespace SlgGame
