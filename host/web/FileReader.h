#pragma once
// Answers web requests for packaged and local files, one after the other, on a thread of its own: a slow disk must not hold up
// what comes from servers. Used by host/web alone.
#include <atomic>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <thread>

namespace host {

struct WebTransfer;

class FileReader {
 public:
  FileReader();
  ~FileReader();
  void Add(std::shared_ptr<WebTransfer> transfer);

 private:
  void Run();
  void Read(const std::shared_ptr<WebTransfer>& transfer) const;

  std::mutex lock_;
  std::condition_variable changed_;
  std::deque<std::shared_ptr<WebTransfer>> waiting_;  // the first one is being read
  std::atomic<bool> ending_{false};
  std::thread thread_;  // last: it uses all others
};

}  // namespace host
