/*
 * Hands each important message to the host console under its given type.
 */
#include "app/D2.h"

namespace SlgGame {

void D2::LogImportant(const std::string& content, host::LogType consoleLogType) {
  host::Console::Write(consoleLogType, content);
}

}  // namespace SlgGame
