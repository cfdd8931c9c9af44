/*
 * Runs a background thread that calls SafeFrameCount about every three seconds, and appends dated
 * lines to a log file on request. Start has to be called on the main thread, as it records its
 * caller as MainThread.
 */
#include "diagnostics/debug/MainThreadWatchdog.h"

#include <pthread.h>

#include "app/GameMain.h"
#include "diagnostics/DatedLogFile.h"
#include "host/base/Folders.h"
#include "host/base/Format.h"

REGISTER(MainThreadWatchdog);

namespace {
SlgGame::DatedLogFile file;
}

std::thread::id MainThreadWatchdog::MainThread;

std::string MainThreadWatchdog::logFilePath() { return file.Path(); }

void MainThreadWatchdog::Start() {
  file.Start(host::Folders::PersistentData() + "/Plog", "Tlog");
  MainThread = std::this_thread::get_id();
  thread_ = std::jthread(&CheckMainThread);
  pthread_setname_np(thread_.native_handle(), "Watchdog");
}

void MainThreadWatchdog::CheckMainThread(std::stop_token stop) {
  std::mutex lock;
  std::unique_lock hold(lock);
  std::condition_variable_any pause;
  while (!stop.stop_requested()) {
    SlgGame::GameMain::SafeFrameCount();
    // The condition is always false, so only the timeout or a stop request ends the wait;
    // destroying the jthread needn't sit out the three seconds.
    pause.wait_for(hold, stop, std::chrono::seconds(3), [] { return false; });
  }
}

void MainThreadWatchdog::LogToFile(const std::string& prefix, const std::string& content, const std::string& callstack) {
  file.AppendLine(Format("{0} [{1} ]{2} ---- {3}", SlgGame::DateAndTimeText(), prefix, content, callstack));
}
