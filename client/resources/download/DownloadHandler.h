#pragma once
#include <cstdint>
#include <limits>
#include <memory>
#include <string>

#include "host/base/Action.h"

namespace host {
class WebRequest;
}

namespace Velkin::Resources::Standard {

// One transfer into a file. It goes on where the file ends; who wants the file checks it afterwards. Main thread only.
class DownloadHandler : public host::Tracked {
 public:
  struct Result {
    std::string error;
    bool isHttpError() const { return !error.empty(); }
  };
  static constexpr int32_t DEFAULT_DOWNLOAD_SPEED = 1024;  // no limit is higher
  static constexpr int32_t DEFAULT_DOWNLOAD_TIMEOUT = 5;   // seconds that a limited one waits for the next byte

  // KB a second; 0 is no limit.
  DownloadHandler(std::string url, std::string file, int32_t speed) : url_(std::move(url)), file_(std::move(file)), speed_(speed) {}
  ~DownloadHandler() { Dispose(); }
  DownloadHandler(const DownloadHandler&) = delete;

  std::string Host;                                    // where the address has a number instead of a name
  int32_t TimeOut = 0;                                 // seconds for all of it; 0 is no limit
  int32_t Size = std::numeric_limits<int32_t>::max();  // the server may not send a longer file
  Action<Result> completed;

  void StartDownload();
  void Dispose();  // nothing more is written, and nobody hears of it
  bool IsDone() const { return done_; }
  uint64_t DownloadedBytes() const;  // with what was there before

 private:
  void OnAnswer(host::WebRequest& request);
  void End(std::string error);

  const std::string url_, file_;
  const int32_t speed_;
  std::shared_ptr<host::WebRequest> request_;
  bool done_ = false;
};

}  // namespace Velkin::Resources::Standard
