/*
 * Defines the debug switch as off and both test counts as zero.
 */
#include "app/facade/ZDebug.h"

namespace SlgGame::Facade {

bool ZDebug::IsDebug = false;
int ZDebug::TestvmsAccessDealError = 0, ZDebug::TestremoteServerMapError = 0;

}  // namespace SlgGame::Facade
