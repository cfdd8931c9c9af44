#pragma once
#include <map>
#include <memory>
#include <string>

#include "host/base/Log.h"

namespace SlgGame {

class CrashExtraData;

// The game's way to its crash reports.
class CrashUtil {
 public:
  static CrashUtil& Inst();

  void Init();  // once is enough
  bool IsInitialized() const;

  void SetUserId(const std::string& id);
  void SetScene(int scene);
  void AddSceneData(const std::string& key, const std::string& value);
  void ReportException(const std::string& name, const std::string& message, const std::string& stackTrace);
  // The reporter hears the log's errors by itself.
  void RegisterLogCallback(const std::string& /*condition*/, const std::string& /*stackTrace*/, host::LogType /*type*/) {}

  // What every report also tells; empty before Init.
  std::map<std::string, std::string> LogCallbackExtrasHandler();
  std::string GetExtraMessage();

 private:
  CrashUtil();
  std::unique_ptr<CrashExtraData> extraData_;
};

}  // namespace SlgGame
