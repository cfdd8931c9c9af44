/*
 * Writes log lines to stderr and hands them to listeners, and turns exceptions and call stacks
 * into text for them. Write drops a line that is below the filter, then prints and delivers it
 * under one lock, so lines from several threads don't mix. The filter is a single atomic rank,
 * read without that lock.
 */
#include "host/base/Log.h"

#include <dlfcn.h>
#include <execinfo.h>

#include <atomic>
#include <csignal>
#include <cstdio>
#include <fstream>
#include <mutex>
#include <vector>

#include "host/base/Action.h"
#include "host/base/Type.h"

namespace host {
namespace {

struct Listeners {
  // Recursive, because a listener is called with the lock held and may log, listen or unlisten
  // itself.
  std::recursive_mutex lock;
  std::vector<Console::Listener> listeners;
};

Listeners& TheListeners() {
  // Never freed, so that code which logs while the program ends still finds it.
  static Listeners* state = new Listeners;
  return *state;
}

// From gravest to least grave.
int Rank(LogType type) {
  switch (type) {
    case LogType::Exception: return 0;
    case LogType::Assert: return 1;
    case LogType::Error: return 2;
    case LogType::Warning: return 3;
    case LogType::Log: return 4;
  }
  return 4;
}

const char* Prefix(LogType type) {
  switch (type) {
    case LogType::Exception: return "Exception: ";
    case LogType::Assert: return "Assert: ";
    case LogType::Error: return "Error: ";
    case LogType::Warning: return "Warning: ";
    case LogType::Log: return "";
  }
  return "";
}

// A rank as Rank gives it; 4 lets everything through.
std::atomic<int> leastRank{4};

}  // namespace

void Console::Write(LogType type, std::string_view text, std::string_view stack) {
  if (!Enabled(type)) return;
  Listeners& state = TheListeners();
  std::lock_guard guard(state.lock);
  std::fprintf(stderr, "%s%.*s\n", Prefix(type), int(text.size()), text.data());
  if (state.listeners.empty()) return;
  // A copy, since a listener may change the list while it is walked.
  auto listeners = state.listeners;
  std::string line(text), trace(stack);
  for (const Listener& listener : listeners)
    if (listener) listener(line, trace, type);
}

void Console::WriteException(std::exception_ptr exception) { Write(LogType::Exception, ExceptionText(exception)); }

void Console::Listen(Listener listener) {
  std::lock_guard guard(TheListeners().lock);
  TheListeners().listeners.push_back(std::move(listener));
}

void Console::Unlisten(const Listener& listener) {
  std::lock_guard guard(TheListeners().lock);
  std::erase(TheListeners().listeners, listener);
}

void Console::Filter(LogType least) { leastRank = Rank(least); }
bool Console::Enabled(LogType type) { return Rank(type) <= leastRank; }

std::string ExceptionText(std::exception_ptr exception) {
  if (!exception) return "";
  try {
    std::rethrow_exception(exception);
  } catch (const std::exception& e) {
    std::string text = Demangle(typeid(e).name()) + ": " + e.what();
    try {
      // Does nothing unless `e` carries another exception. If it does, that one is caught here and
      // its text, with any nested deeper, follows on a new line.
      std::rethrow_if_nested(e);
    } catch (...) {
      text += "\n" + ExceptionText(std::current_exception());
    }
    return text;
  } catch (...) {
    return "unknown exception";
  }
}

std::string StackText(int skip) {
  void* frames[48];
  int count = backtrace(frames, 48);
  std::string text;
  for (int i = skip; i < count; ++i) {
    // Zeroed, so a frame that dladdr can't resolve shows as "?".
    Dl_info info{};
    dladdr(frames[i], &info);
    text += info.dli_sname ? Demangle(info.dli_sname) : info.dli_fname ? info.dli_fname : "?";
    text += '\n';
  }
  return text;
}

void BreakIntoDebugger() {
  std::ifstream status("/proc/self/status");
  for (std::string word; status >> word;) {
    // Linux gives the process id of the tracer here, and 0 when there is none. Raising SIGTRAP
    // without one would by default end the process.
    if (word != "TracerPid:") continue;
    if (status >> word && word != "0") std::raise(SIGTRAP);
    return;
  }
}

}  // namespace host
