#include "app/facade/Game.h"

namespace SlgGame::Facade {

Action<> Game::OnApplicationPause, Game::OnApplicationResume;
Action<> Game::OnResSyncLoadingComplete, Game::OnAdditionalContentDownloaded;
Action<const std::string&, Velkin::Resources::Standard::NetErrorType, const Func<void>&> Game::OnAdditionalDownloadError;
Action<Analytics::LogEventKey> Game::TraceEventLog;
Action<const std::string&, const Utils::JsonTable&> Game::TraceEventLogWithString;
Action<const Analytics::TracePopUpData&> Game::OnTracePopUpEventLog;
Action<const Analytics::TracePopUpData&, const Utils::JsonTable&> Game::OnTracePopUpEventLogWithDic;

}  // namespace SlgGame::Facade
