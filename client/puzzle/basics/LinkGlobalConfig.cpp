/*
 * Defines the process-wide runtime mode and the two report handlers; until OnInitialize sets all
 * three, the mode is None and reports go nowhere.
 */
#include "puzzle/basics/LinkGlobalConfig.h"

namespace Assets::AOTAssembly::Game::Link {

ERuntimeMode LinkGlobalConfig::_RuntimeMode = ERuntimeMode::None;
LinkGlobalConfig::Handler LinkGlobalConfig::OnErrorHandler, LinkGlobalConfig::OnLogHandler;

void LinkGlobalConfig::OnInitialize(ERuntimeMode mode, Handler errorHandler, Handler logHandler) {
  _RuntimeMode = mode;
  OnErrorHandler = std::move(errorHandler);
  OnLogHandler = std::move(logHandler);
}

}  // namespace Assets::AOTAssembly::Game::Link
