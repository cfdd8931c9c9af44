/*
 * Defines the one process-wide action that waits for the next frame.
 */
#include "engine/core/Common.h"

namespace VlkGame::Facade {

Action<> Common::External::NextFrameExecute;

}  // namespace VlkGame::Facade
