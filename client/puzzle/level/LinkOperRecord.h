#pragma once
#include <condition_variable>
#include <fstream>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace Assets::AOTAssembly::Game::Link {

// A text file of what happened in a level, in "LinkOperRecord" among the game's files. A thread of its own writes it, so
// that the game never waits for the disk.
class LinkOperRecord {
 public:
  // Throws std::runtime_error where no file can be made.
  LinkOperRecord(const std::string& levelId, const std::string& randSeed);
  ~LinkOperRecord() { CloseWriteLog(); }

  void StartWriteLog();
  // From any thread. Nothing happens once the file is closed.
  void WriteLog(std::string log);
  // After all that is queued was written.
  void CloseWriteLog();
  void Dispose() { CloseWriteLog(); }

  const std::string& Path() const { return LOG_PATH; }

 private:
  void LogToFile();

  std::string LOG_PATH;
  std::ofstream logSW;
  std::thread writer_;
  std::mutex lock_;  // of the rest
  std::condition_variable wake_;
  std::vector<std::string> logQueue;
  bool open_ = false;
};

}  // namespace Assets::AOTAssembly::Game::Link
