/*
 * Turns log calls into text and hands them to the engine's console, and copies the console's lines
 * to a file when asked. Write and WriteTagged build the text; LogCallback listens to the console
 * and so also gets lines that didn't come from here. InitLogCallback sets the switches and the
 * file, and connects the listener. The rest keeps the open tags, runs the single stopwatch and
 * writes the fields of a thing as one line.
 */
#include "engine/core/D.h"

#include <chrono>
#include <filesystem>
#include <fstream>
#include <mutex>

#include "host/base/Action.h"
#include "host/base/Date.h"
#include "host/base/Folders.h"
#include "host/objects/Fields.h"

using host::Console;
using host::LogType;

namespace VlkGame {
namespace {

// Guards the two variables below and keeps the lines of one record together in the file.
std::mutex fileLock;
bool logToFile = false;
std::string logFilePath;

std::chrono::steady_clock::time_point watchStart;
// Empty while no watch runs.
std::string currentKey;
bool dontPrintIfCost0 = false;

const char* NameOf(LogType type) {
  switch (type) {
    case LogType::Error: return "Error";
    case LogType::Assert: return "Assert";
    case LogType::Warning: return "Warning";
    case LogType::Log: return "Log";
    case LogType::Exception: return "Exception";
  }
  return "";
}

// Opened anew for each record, so that a crash loses nothing.
void LogCallback(const std::string& log, const std::string& stackTrace, LogType type) {
  std::lock_guard guard(fileLock);
  // The listener stays connected without a file, so the switch is checked here, under the lock.
  if (!logToFile) return;
  std::ofstream(logFilePath, std::ios::app) << host::Date::Now().Stamp() << " [" << NameOf(type) << " ]" << log << '\n'
                                            << stackTrace << '\n';
}

std::string Text(const host::FormatArg& format, std::initializer_list<host::FormatArg> args) {
  // With nothing to fill in, the text goes out as it is, so braces in it do no harm. A format that
  // isn't text, such as a number, is printed alone and the arguments are dropped.
  if (format.kind != host::FormatArg::Kind::Text || args.size() == 0) return host::ToText(format);
  try {
    return host::FormatList(format.text, args);
  } catch (const std::invalid_argument&) {
    return std::string(format.text);  // a report with a slip in its format is still a report
  }
}

// Writes the fields as "name=value ", those of a nested thing by themselves.
class FieldWriter : public host::FieldList {
 public:
  std::string text;

 private:
  void Add(const char* name, const host::FormatArg& value) {
    // A value without a name is written without the equals sign.
    if (name) text += std::string(name) + "=";
    text += host::ToText(value) + " ";
  }
  void Bool(const char* name, bool& value) override { Add(name, value); }
  void Whole(const char* name, int64_t& value, size_t) override { Add(name, value); }
  void Double(const char* name, double& value) override { Add(name, value); }
  void Text(const char* name, std::string& value) override { Add(name, value); }
  // Several numbers become one value, as in "pos=(1.5, 2.5) "; a single one gets no brackets.
  void Floats(const char* name, float* values, size_t count) override {
    std::string all = count > 1 ? "(" : "";
    for (size_t i = 0; i < count; ++i) all += (i ? ", " : "") + host::ToText(values[i]);
    Add(name, count > 1 ? all + ")" : all);
  }
  void Thing(const char* name, host::Object*& value, const host::Type&) override { Add(name, value ? value->Name() : ""); }
  // Nothing marks the end of a nested thing: its fields simply follow, as in "pos=x=1 y=2 ".
  bool Enter(const char* name) override {
    if (name) text += std::string(name) + "=";
    return true;
  }
  bool EnterList(const char* name, size_t&) override { return Enter(name); }
  void Leave() override {}
};

}  // namespace

std::atomic<bool> D::EnableLog, D::EnableWarn, D::EnableError, D::AppendTime;
std::unordered_map<std::string, bool> D::Tags;

void D::InitLogCallback(bool logFile, bool enableLog, bool enableWarn, bool enableError) {
  EnableLog = enableLog;
  EnableWarn = enableWarn;
  EnableError = enableError;
  {
    // Path and switch change together, so that no record meets the one without the other.
    std::lock_guard guard(fileLock);
    logToFile = logFile;
    if (logFile) {
      std::string folder = host::Folders::PersistentData() + "/log";
      std::filesystem::create_directories(folder);
      // The date is read only here, so a run past midnight goes on in the same file until the next
      // call.
      host::Date today = host::Date::Now();
      logFilePath = Format("{0}/log_{1}_{2}_{3}.log", folder, today.year, today.month, today.day);
    }
  }
  // Taken out first, so that a second call doesn't write each line twice.
  Console::Unlisten(&LogCallback);
  Console::Listen(&LogCallback);
}

void D::Write(LogType type, const host::FormatArg& format, Args args) {
  std::string text = Text(format, args);
  if (AppendTime) text += " (" + host::Date::Now().Stamp() + ")";
  Console::Write(type, text);
}

void D::Assert(bool condition, std::string_view assertString, bool pauseOnFail) {
  if (condition) return;
  // Goes straight to the console, so it is reported even while EnableError is off.
  Console::Write(LogType::Error, "assert failed! " + std::string(assertString));
  if (pauseOnFail) host::BreakIntoDebugger();
}

bool D::HasOpenTag(std::string_view tag) {
  for (size_t begin = 0; begin <= tag.size();) {
    // For "net|ui" the first round ends at 3 and looks up "net"; the next begins at 4, finds no
    // more bars, takes the end of the text and looks up "ui". One open tag is enough.
    size_t end = std::min(tag.find('|', begin), tag.size());
    // Looked up with find, since the index operator would add an entry for each unknown tag.
    auto found = Tags.find(std::string(tag.substr(begin, end - begin)));
    if (found != Tags.end() && found->second) return true;
    begin = end + 1;
  }
  return false;
}

void D::WriteTagged(std::string_view tag, std::string_view fmt, Args args) {
  Console::Write(LogType::Log, "[" + std::string(tag) + "] " + Text(fmt, args));
}

std::string D::CombineTag(const std::vector<std::string>& tags) {
  std::string all;
  // The first is known by its address, not its text, so equal tags still get a bar between them.
  for (const std::string& tag : tags) all += (&tag == tags.data() ? "" : "|") + tag;
  return all;
}

void D::BeginWatch(std::string_view key, bool dontPrintifCostNone) {
  // There is one stopwatch: a watch that still runs is reported and then replaced, and its time is
  // lost.
  if (!currentKey.empty()) Error("[D.BeginWatch] watch {0} not end!", currentKey);
  currentKey = key;
  dontPrintIfCost0 = dontPrintifCostNone;
  watchStart = std::chrono::steady_clock::now();
}

void D::EndWatch() {
  auto cost = std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - watchStart).count();
  // Whole milliseconds, cut off: 0.4 ms counts as 0 and is left out if BeginWatch was told so.
  // Without a running watch nothing is printed.
  if (!currentKey.empty() && (cost > 0 || !dontPrintIfCost0)) Log("[D.EndWatch] {0}: {1} ms", currentKey, cost);
  currentKey.clear();
}

std::string D::FieldTexts(const std::function<void(host::FieldList&)>& list) {
  FieldWriter writer;
  list(writer);
  return writer.text;
}

}  // namespace VlkGame
