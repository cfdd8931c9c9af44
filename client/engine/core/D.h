#pragma once
#include <atomic>
#include <functional>
#include <string>
#include <unordered_map>

#include "host/base/Format.h"
#include "host/base/Log.h"

namespace host {
class FieldList;
}

namespace VlkGame {

// The common log. Error is the whole client's report of failures:
//
//   D::Error("[MapModMain.Load] no table {0}", name);      D::Error(host::ExceptionText());
//
// The text is only taken for a format when something follows it. Prints nothing before InitLogCallback.
class D {
 public:
  static std::atomic<bool> EnableLog, EnableWarn, EnableError;
  static std::atomic<bool> AppendTime;
  // Main thread only, as everything below that has to do with tags and watches.
  static std::unordered_map<std::string, bool> Tags;

  // With `logFile`, every line of the engine's console, whoever wrote it, also goes to the file of this day.
  static void InitLogCallback(bool logFile, bool enableLog, bool enableWarn, bool enableError);

  template <class... Args>
  static void Log(const host::FormatArg& format, const Args&... args) {
    if (EnableLog) Write(host::LogType::Log, format, {host::FormatArg(args)...});
  }
  template <class... Args>
  static void Warn(const host::FormatArg& format, const Args&... args) {
    if (EnableWarn) Write(host::LogType::Warning, format, {host::FormatArg(args)...});
  }
  template <class... Args>
  static void Error(const host::FormatArg& format, const Args&... args) {
    if (EnableError) Write(host::LogType::Error, format, {host::FormatArg(args)...});
  }

  // Only the last form reports; the short one marks what holds, and costs nothing.
  static void Assert(bool /*condition*/, std::string_view /*assertString*/ = {}) {}
  static void Assert(bool condition, std::string_view assertString, bool pauseOnFail);

  // Trace lines that are only printed while one of their tags ("net|ui") is open.
  template <class... Args>
  static void LogWithTag(std::string_view tag, std::string_view fmt, const Args&... args) {
    if (EnableLog && HasOpenTag(tag)) WriteTagged(tag, fmt, {host::FormatArg(args)...});
  }
  static void SetTag(const std::string& tag, bool open) { Tags[tag] = open; }
  static void RemoveTag(const std::string& tag) { Tags.erase(tag); }
  static void ClearTag() { Tags.clear(); }
  static std::string CombineTag(const std::vector<std::string>& tags);

  // One stopwatch; its time goes to the log.
  static void BeginWatch(std::string_view key, bool dontPrintifCostNone = true);
  static void EndWatch();

  // A value in one line: the items of a list, the fields of a thing that names them (host/objects/Fields.h).
  template <class T>
  static std::string PrintDetailInfo(const T& value) {
    if constexpr (std::is_constructible_v<host::FormatArg, const T&>) {
      return host::ToText(value);
    } else if constexpr (requires(T& thing, host::FieldList& fields) { thing.Fields(fields); }) {
      return FieldTexts([&](host::FieldList& fields) { const_cast<T&>(value).Fields(fields); });
    } else {
      std::string text;
      for (const auto& item : value) text += PrintDetailInfo(item) + " ";
      return text;
    }
  }

 private:
  using Args = std::initializer_list<host::FormatArg>;
  static void Write(host::LogType type, const host::FormatArg& format, Args args);
  static bool HasOpenTag(std::string_view tag);
  static void WriteTagged(std::string_view tag, std::string_view fmt, Args args);
  static std::string FieldTexts(const std::function<void(host::FieldList&)>& list);
};

}  // namespace VlkGame
