/*
 * Writes messages to the console while isOutLog is on.
 */
#include "platform/desktop/BrevonLog.h"

#include "host/base/Log.h"

bool BrevonLog::isOutLog = true;

void BrevonLog::Log(std::string_view message, const host::Object*) {
  if (isOutLog) host::Console::Write(host::LogType::Log, message);
}
