#include "app/facade/Game.h"

namespace SlgGame::Facade {

Action<> Game::OnApplicationPause, Game::OnApplicationResume;
Action<Analytics::LogEventKey> Game::TraceEventLog;
Action<const std::string&, const Utils::JsonTable&> Game::TraceEventLogWithString;
Action<const Analytics::TracePopUpData&> Game::OnTracePopUpEventLog;
Action<const Analytics::TracePopUpData&, const Utils::JsonTable&> Game::OnTracePopUpEventLogWithDic;

}  // namespace SlgGame::Facade
