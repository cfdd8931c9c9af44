#pragma once
#include "engine/core/STTask.h"

namespace SlgGame {

// Makes packaged files new by the patches that were downloaded for them; from then on they are loaded in place of the
// packaged ones. What is there from an earlier launch is used again. A patch that is broken is logged, and its file stays old
// until the next launch. False where files stay old because the device is full.
STTask<bool> ApplyBundlePatches();

}  // namespace SlgGame
