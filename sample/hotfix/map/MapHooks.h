#pragma once
#include "facade/Wiring.h"

namespace SlgGame::Hotfix {

// Answers what the map's objects ask of this half; HeadsMod those about widgets.
void WireMapHooks(const Wiring& wire);

}  // namespace SlgGame::Hotfix
