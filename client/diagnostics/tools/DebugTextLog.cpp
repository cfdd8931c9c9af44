#include "diagnostics/tools/DebugTextLog.h"

std::shared_ptr<ClientTools::Log::IDebugTextLog> DebugTextLog::DebugLog;

void DebugTextLog::LogException(std::exception_ptr exception) {
  auto log = DebugLog;  // it may take itself out
  if (log) log->LogException(exception);
}
