#include "host/phone/CrashReporter.h"

#include <dlfcn.h>
#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstring>
#include <exception>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <nlohmann/json.hpp>

#include "host/base/Action.h"
#include "host/base/Folders.h"

namespace host {
namespace {

constexpr int kMost = 100;         // an error in every frame must not fill the disk
constexpr size_t kLongest = 8192;  // nor one that quotes a whole page; bytes of a text

struct State {
  std::mutex lock;
  CrashReporter::Settings settings;
  std::string file;
  std::map<std::string, std::string> data;
  int scene = 0, count = 0;
  std::string about;  // all that a report tells of the game, ready for a crash: then nothing can be put together any more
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

nlohmann::ordered_json About(const State& state) {
  return {{"app", state.settings.appId},
          {"channel", state.settings.channel},
          {"version", state.settings.version},
          {"user", state.settings.user},
          {"scene", state.scene},
          {"data", state.data}};
}

std::string Text(const nlohmann::ordered_json& json) { return json.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace); }

void Change(auto change) {
  State& state = TheState();
  std::lock_guard guard(state.lock);
  change(state);
  state.about = Text(About(state));
}

// Signals that end the program, and who heard them before.
struct Fatal {
  int signal;
  struct sigaction former;
};
Fatal fatal[] = {{SIGSEGV, {}}, {SIGBUS, {}}, {SIGFPE, {}}, {SIGILL, {}}, {SIGABRT, {}}};

// Memory may be broken and any lock taken, so this only writes what is there.
void WriteCrash(int signal) {
  State& state = TheState();
  const int file = open(state.file.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0644);
  auto add = [&](const char* text) { return write(file, text, std::strlen(text)) >= 0; };
  add(R"({"name":"Crash","message":")");
  add(sigdescr_np(signal));
  add(R"(","stack":")");
  void* frames[48];
  const int count = backtrace(frames, 48);
  for (int i = 0; i < count; ++i) {
    Dl_info info{};
    dladdr(frames[i], &info);
    add(info.dli_sname ? info.dli_sname : info.dli_fname ? info.dli_fname : "?");
    add("\\n");
  }
  add("\",");
  const std::unique_lock guard(state.lock, std::try_to_lock);
  add(guard ? state.about.c_str() + 1 : "\"app\":\"\"}");
  add("\n");
  close(file);
}

void OnSignal(int signal, siginfo_t* info, void*) {
  for (const Fatal& one : fatal)
    if (one.signal == signal) sigaction(signal, &one.former, nullptr);
  WriteCrash(signal);
  // What the program did wrong, it does again on return; what somebody sent has to be sent again.
  if (info->si_code <= 0) raise(signal);
}

void HearSignals() {
  void* frame = nullptr;
  backtrace(&frame, 1);  // loads what it needs
  // The main thread's stack may be what has run out.
  static char room[1 << 16];
  stack_t stack{.ss_sp = room, .ss_flags = 0, .ss_size = sizeof room}, known{};
  if (sigaltstack(nullptr, &known) == 0 && known.ss_flags & SS_DISABLE) sigaltstack(&stack, nullptr);
  struct sigaction action{};
  action.sa_sigaction = &OnSignal;
  action.sa_flags = SA_SIGINFO | SA_ONSTACK;
  for (Fatal& one : fatal) sigaction(one.signal, &action, &one.former);
}

void LeaveSignals() {
  for (const Fatal& one : fatal) sigaction(one.signal, &one.former, nullptr);
}

std::terminate_handler former;
void OnTerminate() {
  CrashReporter::Report("Crash", ExceptionText(), StackText());
  LeaveSignals();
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
  state.about = Text(About(state));
  std::error_code none;
  if (std::filesystem::file_size(state.file, none) > 1 << 20 && !none) std::filesystem::remove(state.file, none);
  started = true;
  Console::Listen(&OnLog);
  former = std::set_terminate(&OnTerminate);
  HearSignals();
}

void CrashReporter::Stop() {
  if (!started.exchange(false)) return;
  Console::Unlisten(&OnLog);
  std::set_terminate(former);
  LeaveSignals();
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
  nlohmann::ordered_json report{{"name", name}, {"message", message.substr(0, kLongest)}, {"stack", stack.substr(0, kLongest)}};
  report.update(About(state));
  report["extras"] = extras;
  std::ofstream(state.file, std::ios::app) << Text(report) << '\n';
}

void CrashReporter::User(const std::string& id) {
  Change([&](State& state) { state.settings.user = id; });
}
void CrashReporter::Scene(int scene) {
  Change([&](State& state) { state.scene = scene; });
}
void CrashReporter::Data(const std::string& key, const std::string& value) {
  Change([&](State& state) { state.data[key] = value; });
}

}  // namespace host
