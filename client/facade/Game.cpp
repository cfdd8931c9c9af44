/*
 * Holds the slots for the application's life: start, pause and resume, saving mode, launch screen,
 * downloads and the events that are recorded. These are bare storage that other modules fill or
 * listen to. Only the two functions at the end do work: they pass actions on to the engine's
 * next-frame queue, so that game code needn't include the engine's header for it.
 */
#include "facade/Game.h"

#include "engine/core/facade/Common.h"

namespace SlgGame::Facade {

Action<> Game::OnModuleMgrStart, Game::GameStartup;
Action<> Game::GameConfigInitComplete;
Action<> Game::QuiteGame2Rsync;
Action<> Game::QuiteGameClearData;
Action<> Game::OnLowMem, Game::OnApplicationFocusLost, Game::OnApplicationPause, Game::OnApplicationResume,
    Game::OnAndroidKeyEscape;
Action<host::Scene*, host::Scene*> Game::OnActiveSceneChanged;
Action<bool> Game::OnTouched;
Action<> Game::OnEnterSavingMode, Game::OnExitSavingMode;
Action<> Game::OnGameTargetFramerateChanged, Game::OnLowFps;
Action<> Game::OnSyncServerTime, Game::OnPingPong;
Action<> Game::ClientReconnect;
Action<int64_t> Game::OnGotPlayerId;
Action<bool> Game::EnterOrOutHome, Game::EnterOrOutCity;
Action<> Game::OnExitHomeEditor;
Action<> Game::OnViewPortChange;
Action<int64_t> Game::PathMoveComplete;
Action<const std::string&, bool> Game::SubSceneSetChildActive;
// All six are floats, so only their order tells them apart: a shake of half a second starts with
// 0.5, then come the three distances, the seconds a swing and the amplitude.
Action<float, float, float, float, float, float> Game::ShakeCamera;
Action<const std::string&, float, float> Game::ShowLaunch;
Func<float> Game::GetLaunchProgress;
Action<> Game::HideAllResSyncLoading, Game::OnResSyncLoadingComplete;
Action<VideoBgStatus> Game::OnVideoBgStateChange;
Action<> Game::OnVideoBgPlayed, Game::OnVideoBgPlayEnd;
Func<bool> Game::IsVideoBgPlayed;
Func<bool, const std::string&> Game::IsBundleDownloadOk;
Func<bool> Game::IsDownloadOk;
Action<> Game::OnAdditionalContentDownloaded;
// Hands over the retry as a callback, so a dialog can offer it without knowing the downloader.
Action<const std::string&, Velkin::Resources::Standard::NetErrorType, const Func<void>&> Game::OnAdditionalDownloadError;
Action<Analytics::LogEventKey> Game::TraceEventLog;
Action<const std::string&, const Utils::JsonTable&> Game::TraceEventLogWithString;
Action<const Analytics::TracePopUpData&> Game::OnTracePopUpEventLog;
Action<const Analytics::TracePopUpData&, const Utils::JsonTable&> Game::OnTracePopUpEventLogWithDic;
// The answer comes through the event below and not as a return value, so whoever asks must be
// listening there before raising this.
Action<> Game::TraceRecordEventCallBackIdentity;
Action<const std::string&> Game::OnTraceRecordEventCallBackIdentity;

// Adds to NextFrameExecute directly and not through NextFrameOnce, so an action asked for twice
// isn't merged here.
void Game::AddNextFrameExecute(const Func<void>& act) { VlkGame::Facade::Common::External::NextFrameExecute += act; }
// Goes through Withdraw because that also reaches an action whose frame is already running but
// whose turn hasn't come.
void Game::RemoveNextFrameExecute(const Func<void>& act) { VlkGame::Facade::Common::External::Withdraw(act); }

}  // namespace SlgGame::Facade
