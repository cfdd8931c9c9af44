#include "app/facade/ZDebug.h"

namespace SlgGame::Facade {

bool ZDebug::IsDebug = false;

}  // namespace SlgGame::Facade
