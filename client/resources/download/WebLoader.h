#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/STTask.h"
#include "host/base/Action.h"
#include "resources/download/DownloadHandler.h"

namespace Velkin::Resources::Standard {

enum class WebResDownloadMode : int32_t { MaxSpeed, LimitSpeed };
// Retry: an attempt failed and another may follow. Over: with or without an error. WaitRemove: nobody wants it any more.
enum class WebResLoaderState : int32_t { Wait, Downing, Retry, Over, WaitRemove };

struct DownloadFile {
  std::string name;
  std::string url, host;  // the host only where the address has a number instead of a name
  std::string path;
  int32_t size = 0;
  std::string md5;  // empty where there is none
  bool DiffersFrom(const DownloadFile& other) const {
    return size != other.size || (!md5.empty() && !other.md5.empty() && md5 != other.md5);
  }
};

// Brings one file to the device, in several attempts where it must. Each goes on where the last one ended. A file that isn't
// what it should be is deleted and fetched again.
class WebLoader : public host::Tracked {
 public:
  using Done = Func<void, const std::string& /* error, empty for none */>;

  explicit WebLoader(DownloadFile file);  // with the limits that are set now

  const DownloadFile& File() const { return file_; }
  const std::string& ResName() const { return file_.name; }
  WebResLoaderState State() const { return state_; }
  uint64_t DownloadedBytes() const;
  const std::string& DownError() const { return error_; }
  int32_t TimeOut() const { return timeOut_; }        // seconds for an attempt at full speed; 0 is no limit
  int32_t RetryCount() const { return retryCount_; }  // attempts in all

  void StartLoad(WebResDownloadMode mode, int32_t downloadSpeed);  // KB a second, where it is limited
  void RetryStartLoad();                                           // in the same way
  // Gives up an attempt that doesn't get on.
  void Update();
  void DisposeWebRequest() { transfer_.reset(); }
  void SetToWaitRemove();

  bool Prioritized = false;  // also while others are paused
  std::vector<Done> Waiting;

 private:
  void OnTransferred(DownloadHandler::Result result);
  STTask<> Check();
  void Fail(std::string error);

  const DownloadFile file_;
  const int32_t timeOut_, retryCount_;
  std::unique_ptr<DownloadHandler> transfer_;
  WebResLoaderState state_ = WebResLoaderState::Wait;
  WebResDownloadMode mode_ = WebResDownloadMode::MaxSpeed;
  int32_t speed_ = 0;
  std::string error_;
  int attempts_ = 0;
  // Since when so few bytes have come.
  uint64_t slowBytes_ = 0;
  double slowSince_ = 0;
};

}  // namespace Velkin::Resources::Standard
