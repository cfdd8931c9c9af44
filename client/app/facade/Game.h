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
namespace host {
class Scene;
}

namespace SlgGame {
enum class VideoBgStatus : int32_t;
}

namespace SlgGame::Facade {

// What happens to the application as a whole.
struct Game {
  // The start: when the modules stand, then when the game shall begin.
  static Action<> OnModuleMgrStart, GameStartup;
  // Raised by the hot-update half to update the content again.
  static Action<> QuiteGame2Rsync;

  static Action<> OnLowMem, OnApplicationFocusLost, OnApplicationPause, OnApplicationResume, OnAndroidKeyEscape;
  static Action<host::Scene*, host::Scene*> OnActiveSceneChanged;
  static Action<bool> OnTouched;  // fingers came, or went
  static Action<> OnEnterSavingMode, OnExitSavingMode;
  static Action<> OnSyncServerTime;

  // The launch screen fills these while it is there: (text, seconds, part of the bar).
  static Action<const std::string&, float, float> ShowLaunch;
  static Func<float> GetLaunchProgress;
  static Action<> HideAllResSyncLoading, OnResSyncLoadingComplete;
  // The launch video.
  static Action<VideoBgStatus> OnVideoBgStateChange;
  static Action<> OnVideoBgPlayed, OnVideoBgPlayEnd;
  static Func<bool> IsVideoBgPlayed;

  static Func<bool, const std::string&> IsBundleDownloadOk;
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
