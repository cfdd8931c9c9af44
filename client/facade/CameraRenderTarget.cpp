/*
 * Storage for the one question whether cameras draw into an intermediate picture first.
 */
#include "facade/CameraRenderTarget.h"

namespace SlgGame::Facade {
Func<bool> CameraRenderTarget::UseIntermediateRT;
}  // namespace SlgGame::Facade
