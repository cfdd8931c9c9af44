#pragma once
#include <string>

#include "host/base/Action.h"
#include "util/codecs/JsonTable.h"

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
  static Action<> GameConfigInitComplete;  // tables and profiles are loaded
  // Raised by the hot-update half to update the content again.
  static Action<> QuiteGame2Rsync;
  static Action<> QuiteGameClearData;  // the player leaves his game: forget it

  static Action<> OnLowMem, OnApplicationFocusLost, OnApplicationPause, OnApplicationResume, OnAndroidKeyEscape;
  static Action<host::Scene*, host::Scene*> OnActiveSceneChanged;
  static Action<bool> OnTouched;  // fingers came, or went
  static Action<> OnEnterSavingMode, OnExitSavingMode;
  static Action<> OnGameTargetFramerateChanged, OnLowFps;

  static Action<> OnSyncServerTime, OnPingPong;
  static Action<> ClientReconnect;
  static Action<int64_t> OnGotPlayerId;

  static Action<bool> EnterOrOutHome, EnterOrOutCity;  // the player's base; the camera's view of the inner city
  static Action<> OnExitHomeEditor;
  static Action<> OnViewPortChange;         // before the map asks for what is in view
  static Action<int64_t> PathMoveComplete;  // an army got to the end of its path
  static Action<const std::string&, bool> SubSceneSetChildActive;
  static Action<float, float, float, float, float, float>
      ShakeCamera;  // seconds, how far in x, y and z, seconds a swing, amplitude

  // The launch screen fills these while it is there: (text, seconds, part of the bar).
  static Action<const std::string&, float, float> ShowLaunch;
  static Func<float> GetLaunchProgress;
  static Action<> HideAllResSyncLoading, OnResSyncLoadingComplete;
  // The launch video.
  static Action<VideoBgStatus> OnVideoBgStateChange;
  static Action<> OnVideoBgPlayed, OnVideoBgPlayEnd;
  static Func<bool> IsVideoBgPlayed;

  static Func<bool, const std::string&> IsBundleDownloadOk;
  static Func<bool> IsDownloadOk;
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
  // Who an event was recorded for: the question, and the answer.
  static Action<> TraceRecordEventCallBackIdentity;
  static Action<const std::string&> OnTraceRecordEventCallBackIdentity;

  // Once, at the start of the next frame.
  static void AddNextFrameExecute(const Func<void>& act);
  static void RemoveNextFrameExecute(const Func<void>& act);
};

}  // namespace SlgGame::Facade
