#include "diagnostics/tools/DebugTextLog.h"

std::shared_ptr<ClientTools::Log::IDebugTextLog> DebugTextLog::DebugLog;

void DebugTextLog::LogException(std::exception_ptr exception) {
  if (DebugLog) DebugLog->LogException(exception);
}
