/*
 * Passes log entries from the callers to a writer thread. WriteLog queues them under `lock_`, and
 * LogToFile takes the whole queue at once and writes it with the lock released. Closing lets the
 * writer finish and then joins it.
 */
#include "puzzle/level/LinkOperRecord.h"

#include <pthread.h>
#include <unistd.h>

#include "host/base/Date.h"
#include "host/base/Folders.h"
#include "host/base/Log.h"
#include "puzzle/basics/LinkGlobalConfig.h"

namespace Assets::AOTAssembly::Game::Link {

LinkOperRecord::LinkOperRecord(const std::string& levelId, const std::string& randSeed) {
  std::string folder = host::Folders::PersistentData() + "/LinkOperRecord";
  std::filesystem::create_directories(folder);
  host::Date now = host::Date::Now();
  LOG_PATH = Format("{0}/LinkOperRecord-{1:D4}{2:D2}{3:D2}-{4:D2}{5:D2}{6:D2}-{7}.txt", folder, now.year, now.month, now.day,
                    now.hour, now.minute, now.second, LinkGlobalConfig::IsClient() ? "client" : "server");
  StartWriteLog();
  WriteLog("levelId = " + levelId + ", randSeed = " + randSeed);
}

void LinkOperRecord::StartWriteLog() {
  CloseWriteLog();
  logSW.open(LOG_PATH);
  // The process id goes into LOG_PATH itself, so Path names the file really used.
  if (!logSW.is_open()) logSW.open(LOG_PATH += "-" + std::to_string(getpid()));
  if (!logSW.is_open()) throw std::runtime_error("Cannot write " + LOG_PATH);
  std::lock_guard hold(lock_);
  open_ = true;
  writer_ = std::thread(&LinkOperRecord::LogToFile, this);
}

void LinkOperRecord::WriteLog(std::string log) {
  std::lock_guard hold(lock_);
  if (!open_) return;
  logQueue.push_back(std::move(log));
  wake_.notify_one();
}

void LinkOperRecord::CloseWriteLog() {
  {
    // Released before the join, since the writer needs it to end.
    std::lock_guard hold(lock_);
    open_ = false;
    wake_.notify_one();
  }
  // A second close finds nothing to join.
  if (writer_.joinable()) writer_.join();
}

void LinkOperRecord::LogToFile() {
  pthread_setname_np(pthread_self(), "puzzle record");
  for (bool open = true; open;) {
    std::vector<std::string> entries;
    {
      std::unique_lock hold(lock_);
      wake_.wait(hold, [&] { return !open_ || !logQueue.empty(); });
      // Queue and flag are taken under one lock. Nothing is queued after `open_` is false, so the
      // last round holds all that remained.
      entries.swap(logQueue);
      open = open_;
    }
    for (const std::string& entry : entries) logSW << entry << std::endl;
  }
  // A failed stream stays failed, so one look at the end reports it once.
  if (!logSW) host::Console::Write(host::LogType::Error, "Cannot write " + LOG_PATH);
  logSW.close();
}

}  // namespace Assets::AOTAssembly::Game::Link
