#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "host/base/Format.h"
#include "host/base/Log.h"

namespace Velkin::Resources::Standard {

class VlkBundleInfo;

// The names of one kind that nobody has.
struct RecordMissingResource {
  enum class MissingType { None, Texture, Prefab, Asset };
  explicit RecordMissingResource(MissingType type) : Type(type) {}
  void WriteTo(std::string& text) const;

  MissingType Type;
  std::vector<std::string> Assets;  // each once
};

// What happens to resources. Main thread only.
class ResLogger {
 public:
  static void InitDebugSettings();  // as the last run left it
  static bool EnableLog() { return mEnableLog; }
  static void EnableLog(bool enable);

  // The text is only taken for a format when something follows it.
  template <class... Args>
  static std::string Text(std::string_view format, const Args&... args) {
    if constexpr (sizeof...(Args) == 0) return std::string(format);
    else return host::Format(format, args...);
  }
  template <class... Args>
  static void Info(std::string_view format, const Args&... args) {
    if (mEnableLog) Write(false, Text(format, args...));
  }
  template <class... Args>
  static void Error(std::string_view format, const Args&... args) {
    Write(true, Text(format, args...));
  }

  // Logs what the call throws, so that the next in a row gets its turn.
  template <class Call>
  static void Guard(Call&& call) {
    try {
      call();
    } catch (...) {
      Error(host::ExceptionText());
    }
  }

  // A line in this run's own file, while logging is on.
  static void WriteLog(std::string_view line);
  static void Append(const std::string& path, std::string_view text);  // throws where that fails
  static std::string GetLogPath(std::string_view subPath);
  static std::string GetTimeStamp();  // "20260131235959"

  // Names that nobody has, by their kind, each once.
  static void AddMissingResource(const std::string& asset);
  static void PrintMissingInfo(std::string& text);
  static void LogBundleInfo(const VlkBundleInfo& info);  // with what it needs, while logging is on

 private:
  static void Write(bool error, const std::string& text);
  static bool mEnableLog;
};

}  // namespace Velkin::Resources::Standard
