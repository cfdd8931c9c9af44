#pragma once
// The worker's side of a web request. Used by host/web alone.
#include <atomic>
#include <cstdio>
#include <mutex>

#include "host/web/WebRequest.h"

namespace host {

bool SameHeader(std::string_view a, std::string_view b);
std::string_view FindHeader(const WebRequest::Headers& headers, std::string_view name);

struct WebTransfer {
  ~WebTransfer();

  // Set before it is sent.
  std::string url, address, path, upload;
  WebRequest::Headers headers;
  double timeout = 0;
  int stallTimeout = 0;
  int64_t speedLimit = 0;
  uint64_t first = 0;  // of the body
  int64_t last = -1;
  bool head = false, post = false, fromWebOnly = false;
  uint64_t longestFile = 0;

  // Main thread: keeps the request until it has answered.
  std::shared_ptr<WebRequest> request;

  // The answer: the worker's until it is posted.
  std::string body, error;
  WebRequest::Headers replyHeaders;
  int status = 0;
  WebResult result = WebResult::Running;
  std::atomic<uint64_t> downloaded{0}, total{0};

  // True when it was still running.
  bool Cancel();
  bool Cancelled() const { return cancelled_; }
  // Whether a server may send so much more; false, with the reason in `error`, where the answer gets too long.
  bool HasRoom(size_t size);
  // Takes a piece of the body; false, with the reason in `error`, where it can't be kept.
  bool Take(const char* data, size_t size);
  void TakeHeader(std::string_view line);
  // Where a resumed file goes on becomes the first byte to ask for.
  void FindStart();
  // Closes the file, decides on the result and hands over to the main thread.
  void End(WebResult failure, std::string_view reason);

 private:
  bool IsForFile() const { return !path.empty() && status < 400; }  // an error's text stays in memory
  bool OpenFile();
  bool CloseFile();

  std::mutex lock_;  // the file, against Cancel
  std::atomic<bool> cancelled_{false}, ended_{false};
  std::FILE* file_ = nullptr;
  bool unkept_ = false;
  uint64_t inMemory_ = 0;  // of the body
};

// One thread for all transfers from servers. It starts with the first of them and ends with the program.
class WebWorker {
 public:
  static void Add(std::shared_ptr<WebTransfer> transfer);
  static void Wake();
  static void CertificateAuthority(std::string_view file);
  static std::string CertificateAuthority();  // any thread
  // Any thread. The request hears of it on the main thread.
  static void Answer(const std::shared_ptr<WebTransfer>& transfer, WebResult result, std::string_view reason = {});

 private:
  WebWorker();
  ~WebWorker();
  static void Finish(WebTransfer& transfer);
  static WebWorker& The();
  void Run();
  void Begin(std::shared_ptr<WebTransfer> transfer);

  struct Job;
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace host
