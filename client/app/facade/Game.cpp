#include "app/facade/Game.h"

namespace SlgGame::Facade {

Action<> Game::OnApplicationPause, Game::OnApplicationResume;
Action<Analytics::LogEventKey> Game::TraceEventLog;
Action<const std::string&, const std::map<std::string, std::string>&> Game::TraceEventLogWithString;

}  // namespace SlgGame::Facade
