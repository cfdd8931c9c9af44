#include "host/phone/CrashReporter.h"

#include <atomic>
#include <exception>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <nlohmann/json.hpp>

#include "host/base/Action.h"
#include "host/base/Folders.h"

namespace host {
namespace {

constexpr int kMost = 100;  // an error in every frame must not fill the disk

struct State {
  std::mutex lock;
  CrashReporter::Settings settings;
  std::string file;
  std::map<std::string, std::string> data;
  int scene = 0, count = 0;
};
State& TheState() {
  static State* state = new State;
  return *state;
}
std::atomic<bool> started{false};
thread_local bool reporting = false;  // what the extras log is no report of its own

void OnLog(const std::string& text, const std::string& stack, LogType type) {
  if (type != LogType::Log && type != LogType::Warning && !reporting)
    CrashReporter::Report(type == LogType::Exception ? "Exception" : "Error", text, stack);
}

std::terminate_handler former;
void OnTerminate() {
  CrashReporter::Report("Crash", ExceptionText(), StackText());
  former();
}

}  // namespace

bool CrashReporter::Started() { return started; }

void CrashReporter::Start(Settings settings) {
  State& state = TheState();
  if (started) return;
  state.settings = std::move(settings);
  state.file = Folders::PersistentData() + "/crashes.jsonl";
  state.count = 0;
  std::error_code none;
  if (std::filesystem::file_size(state.file, none) > 1 << 20 && !none) std::filesystem::remove(state.file, none);
  started = true;
  Console::Listen(&OnLog);
  former = std::set_terminate(&OnTerminate);
}

void CrashReporter::Stop() {
  if (!started.exchange(false)) return;
  Console::Unlisten(&OnLog);
  std::set_terminate(former);
}

void CrashReporter::Report(const std::string& name, const std::string& message, const std::string& stack) {
  if (!started) return;
  State& state = TheState();
  std::map<std::string, std::string> extras;
  reporting = true;
  try {
    if (state.settings.extras) extras = state.settings.extras();
  } catch (...) {
    extras["extras"] = ExceptionText();  // the report itself matters more
  }
  reporting = false;
  std::lock_guard guard(state.lock);
  if (++state.count > kMost) return;
  nlohmann::ordered_json report{{"name", name},
                                {"message", message},
                                {"stack", stack},
                                {"app", state.settings.appId},
                                {"channel", state.settings.channel},
                                {"version", state.settings.version},
                                {"user", state.settings.user},
                                {"scene", state.scene},
                                {"data", state.data},
                                {"extras", extras}};
  std::ofstream(state.file, std::ios::app) << report.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace) << '\n';
}

void CrashReporter::User(const std::string& id) {
  std::lock_guard guard(TheState().lock);
  TheState().settings.user = id;
}
void CrashReporter::Scene(int scene) {
  std::lock_guard guard(TheState().lock);
  TheState().scene = scene;
}
void CrashReporter::Data(const std::string& key, const std::string& value) {
  std::lock_guard guard(TheState().lock);
  TheState().data[key] = value;
}

}  // namespace host
