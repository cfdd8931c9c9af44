#include "resources/download/WebLoader.h"

#include <filesystem>

#include "host/base/Clock.h"
#include "resources/download/DownLoaderInfoConfig.h"
#include "resources/download/FileCheck.h"

using Config = Velkin::Resources::Standard::DownLoaderInfoConfig;

namespace Velkin::Resources::Standard {

int32_t Config::MaxDownLoadCount = 4, Config::ReTryMaxCount = 3, Config::MinDownLoadSpeed = 10, Config::MaxTimeOut = -1;
int32_t Config::DownMinSizeCheckTime = 10;
uint64_t Config::DownMinSpeed = 5120;
bool Config::OpenLimitDownSpeed = false;
int32_t Config::LimitDownLoadSpeed = 128;

using enum WebResLoaderState;

namespace {
int32_t TimeFor(int32_t size) {
  constexpr int32_t kUsual = 20;
  int32_t seconds = Config::MinDownLoadSpeed > 0 ? size / Config::MinDownLoadSpeed : kUsual;
  if (Config::MaxTimeOut <= 0) return seconds;
  return seconds > 0 ? std::min(seconds, Config::MaxTimeOut) : Config::MaxTimeOut;
}
}  // namespace

WebLoader::WebLoader(DownloadFile file)
    : file_(std::move(file)), timeOut_(TimeFor(file_.size)), retryCount_(Config::ReTryMaxCount) {}

uint64_t WebLoader::DownloadedBytes() const { return LengthOf(file_.path); }

void WebLoader::StartLoad(WebResDownloadMode mode, int32_t downloadSpeed) {
  if (file_.name.empty()) return;
  mode_ = mode;
  speed_ = downloadSpeed;
  state_ = Downing;
  ++attempts_;
  DisposeWebRequest();
  slowBytes_ = DownloadedBytes();
  slowSince_ = host::Clock::RealTime();
  bool limited = mode == WebResDownloadMode::LimitSpeed;
  transfer_ = std::make_unique<DownloadHandler>(file_.url, file_.path, limited ? downloadSpeed : 0);
  transfer_->Host = file_.host;
  transfer_->Size = file_.size;
  transfer_->TimeOut = limited ? 0 : timeOut_;
  transfer_->completed += {this, &WebLoader::OnTransferred};
  transfer_->StartDownload();
}

void WebLoader::RetryStartLoad() {
  if (attempts_ < retryCount_) StartLoad(mode_, speed_);
  else state_ = Over;
}

void WebLoader::SetToWaitRemove() {
  DisposeWebRequest();
  state_ = WaitRemove;
}

void WebLoader::OnTransferred(DownloadHandler::Result result) {
  if (result.isHttpError()) Fail(std::move(result.error));
  else Check();
}

STTask<> WebLoader::Check() {
  Ref<DownloadHandler> attempt = transfer_.get();
  bool right = co_await IsFile(file_.path, file_.size, file_.md5);
  if (!attempt) co_return;
  if (right) {
    state_ = Over;
    error_.clear();
  } else {
    std::error_code none;
    std::filesystem::remove(file_.path, none);
    Fail("The file isn't the one in the bundle map");
  }
}

void WebLoader::Fail(std::string error) {
  error_ = std::move(error);
  state_ = attempts_ < retryCount_ ? Retry : Over;
}

void WebLoader::Update() {
  if (state_ != Downing || (transfer_ && transfer_->IsDone())) return;
  uint64_t bytes = DownloadedBytes();
  double now = host::Clock::RealTime();
  if (bytes < slowBytes_ || bytes > slowBytes_ + Config::DownMinSpeed) {
    slowBytes_ = bytes;
    slowSince_ = now;
  } else if (now - slowSince_ > float(Config::DownMinSizeCheckTime)) {
    DisposeWebRequest();
    Fail("Logic TimeOut!");
  }
}

}  // namespace Velkin::Resources::Standard
