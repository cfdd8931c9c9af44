/*
 * Holds the delegates through which parts of the program reach each other without including one
 * another. The Action members announce something, while the Func members ask for an answer.
 */
#include "app/facade/Game.h"

namespace SlgGame::Facade {

// Raised in this order: the first by LaunchModules, the second by InitResource after it.
Action<> Game::OnModuleMgrStart, Game::GameStartup;
// ZarnApplication listens from OnEngineReady on and answers with a restart.
Action<> Game::QuiteGame2Rsync;
Action<> Game::OnLowMem, Game::OnApplicationFocusLost, Game::OnApplicationPause, Game::OnApplicationResume, Game::OnAndroidKeyEscape;
Action<host::Scene*, host::Scene*> Game::OnActiveSceneChanged;
Action<bool> Game::OnTouched;
Action<> Game::OnEnterSavingMode, Game::OnExitSavingMode;
Action<> Game::OnSyncServerTime;
Action<const std::string&, float, float> Game::ShowLaunch;
Func<float> Game::GetLaunchProgress;
Action<> Game::HideAllResSyncLoading, Game::OnResSyncLoadingComplete;
Action<VideoBgStatus> Game::OnVideoBgStateChange;
Action<> Game::OnVideoBgPlayed, Game::OnVideoBgPlayEnd;
// May have no handler, so ZarnApplication tests it before the call, as it does with
// IsBundleDownloadOk.
Func<bool> Game::IsVideoBgPlayed;
Func<bool, const std::string&> Game::IsBundleDownloadOk;
Action<> Game::OnAdditionalContentDownloaded;
Action<const std::string&, Velkin::Resources::Standard::NetErrorType, const Func<void>&> Game::OnAdditionalDownloadError;
Action<Analytics::LogEventKey> Game::TraceEventLog;
Action<const std::string&, const Utils::JsonTable&> Game::TraceEventLogWithString;
Action<const Analytics::TracePopUpData&> Game::OnTracePopUpEventLog;
Action<const Analytics::TracePopUpData&, const Utils::JsonTable&> Game::OnTracePopUpEventLogWithDic;

}  // namespace SlgGame::Facade
