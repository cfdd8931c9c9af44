#pragma once
#include <string>
#include <string_view>

#include "host/base/Action.h"
#include "host/base/Format.h"

namespace Assets::AOTAssembly::Game::Link {

enum class ERuntimeMode : int32_t { None = 0, Client = 1, Server = 2 };

// For the whole process; set before a level starts.
class LinkGlobalConfig {
 public:
  using Handler = Func<void, const std::string&>;

  static void OnInitialize(ERuntimeMode mode, Handler errorHandler, Handler logHandler);
  static ERuntimeMode RuntimeMode() { return _RuntimeMode; }
  // The client plays a move over many frames. In every other mode it is over when the call returns.
  static bool IsClient() { return _RuntimeMode == ERuntimeMode::Client; }

  static Handler OnErrorHandler, OnLogHandler;

 private:
  static ERuntimeMode _RuntimeMode;
};

// The puzzle's reports. A text without parameters goes out as it stands.
class D {
 public:
  template <class... Params>
  static void Log(std::string_view format, const Params&... params) {
    Report(LinkGlobalConfig::OnLogHandler, format, params...);
  }
  template <class... Params>
  static void Error(std::string_view format, const Params&... params) {
    Report(LinkGlobalConfig::OnErrorHandler, format, params...);
  }

 private:
  template <class... Params>
  static void Report(const LinkGlobalConfig::Handler& handler, std::string_view format, const Params&... params) {
    if (!handler) return;
    std::string text = sizeof...(Params) ? Format(format, params...) : std::string(format);
    handler((LinkGlobalConfig::IsClient() ? "[Client] " : "[Server] ") + text);
  }
};

}  // namespace Assets::AOTAssembly::Game::Link
