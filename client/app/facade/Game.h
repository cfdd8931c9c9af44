#pragma once
#include <string>

#include "host/base/Action.h"
#include "util/JsonTable.h"

namespace Analytics {
enum class LogEventKey;
struct TracePopUpData;
}  // namespace Analytics

namespace Velkin::Resources::Standard {
enum class NetErrorType : int32_t;
}

namespace SlgGame::Facade {

// What happens to the application as a whole.
struct Game {
  static Action<> OnApplicationPause, OnApplicationResume;
  // The content of this launch is in place.
  static Action<> OnResSyncLoadingComplete;
  // The optional content is complete; or some of it can't be had: what is wrong, and how to try again.
  static Action<> OnAdditionalContentDownloaded;
  static Action<const std::string&, Velkin::Resources::Standard::NetErrorType, const Func<void>&> OnAdditionalDownloadError;
  // A step for those who watch how far players get.
  static Action<Analytics::LogEventKey> TraceEventLog;
  // An event for those who watch how the game is used, with its fields.
  static Action<const std::string&, const Utils::JsonTable&> TraceEventLogWithString;
  // A dialog that the player got to see.
  static Action<const Analytics::TracePopUpData&> OnTracePopUpEventLog;
  static Action<const Analytics::TracePopUpData&, const Utils::JsonTable&> OnTracePopUpEventLogWithDic;
};

}  // namespace SlgGame::Facade
