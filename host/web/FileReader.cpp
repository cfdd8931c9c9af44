/*
 * Answers web requests for local files on one thread, in the order they were added. Add queues a
 * transfer and wakes Run, which has Read deliver it piece by piece; the destructor ends the thread
 * before it lets go of the requests still queued.
 */
#include "host/web/FileReader.h"

#include <pthread.h>
#include <sys/stat.h>
#include <unistd.h>

#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/web/Transfer.h"

namespace host {

FileReader::FileReader() : thread_([this] { Run(); }) { pthread_setname_np(thread_.native_handle(), "web-files"); }

FileReader::~FileReader() {
  {
    std::lock_guard guard(lock_);
    ending_ = true;
  }
  changed_.notify_all();
  thread_.join();
  for (auto& transfer : waiting_) transfer->request.reset();
}

void FileReader::Add(std::shared_ptr<WebTransfer> transfer) {
  std::lock_guard guard(lock_);
  waiting_.push_back(std::move(transfer));
  changed_.notify_all();
}

void FileReader::Run() {
  std::unique_lock guard(lock_);
  for (;;) {
    changed_.wait(guard, [this] { return ending_ || !waiting_.empty(); });
    if (ending_) return;
    // It stays in the queue while it is read, so that the destructor still finds it if the end
    // comes meanwhile.
    auto transfer = waiting_.front();
    guard.unlock();
    Read(transfer);
    guard.lock();
    if (ending_) return;
    waiting_.pop_front();
  }
}

void FileReader::Read(const std::shared_ptr<WebTransfer>& transfer) const {
  if (transfer->Cancelled()) return;
  const std::string path = Folders::FilePath(transfer->url);
  const int file = OpenToRead(path);
  struct stat about{};
  if (file < 0 || fstat(file, &about) != 0) {
    transfer->status = 404;
    transfer->error = "No such file: " + path;
    return WebWorker::Answer(transfer, WebResult::Success);
  }
  transfer->status = 200;
  uint64_t end = uint64_t(about.st_size);
  // The last byte is included: first 100 and last 199 give an end of 200 and, with an empty path,
  // a total of 100.
  if (transfer->last >= 0) end = std::min(end, uint64_t(transfer->last) + 1);
  uint64_t at = transfer->path.empty() ? std::min(transfer->first, end) : 0;
  transfer->total = end - at;
  // Pieces of 256 KiB, so that cancelling and ending are noticed between them.
  std::vector<char> piece(1 << 18);
  while (at < end && !transfer->Cancelled() && !ending_) {
    const ssize_t got = pread(file, piece.data(), std::min<uint64_t>(piece.size(), end - at), off_t(at));
    if (got <= 0 || !transfer->Take(piece.data(), size_t(got))) break;
    at += uint64_t(got);
  }
  close(file);
  if (!ending_) WebWorker::Answer(transfer, at == end ? WebResult::Success : WebResult::ConnectionError, "Cannot read " + path);
}

}  // namespace host
