#include "resources/download/WebLoader.h"

#include <filesystem>

#include "host/base/Clock.h"
#include "host/web/WebRequest.h"
#include "resources/download/DownLoaderInfoConfig.h"
#include "resources/download/FileCheck.h"

using Config = Velkin::Resources::Standard::DownLoaderInfoConfig;

namespace Velkin::Resources::Standard {

int32_t Config::MaxDownLoadCount = 4, Config::ReTryMaxCount = 3, Config::MinDownLoadSpeed = 10, Config::MaxTimeOut = -1;
int32_t Config::DownMinSizeCheckTime = 10;
uint64_t Config::DownMinSpeed = 5120;
bool Config::OpenLimitDownSpeed = false;
int32_t Config::LimitDownLoadSpeed = 128;

namespace {
void Remove(const std::string& path) {
  std::error_code none;
  std::filesystem::remove(path, none);
}
}  // namespace

WebLoader::WebLoader(DownloadFile file) : file_(std::move(file)) {}
WebLoader::~WebLoader() {
  if (request_) request_->Dispose();
}

uint64_t WebLoader::DownloadedBytes() const {
  std::error_code none;
  uint64_t size = std::filesystem::file_size(file_.path, none);
  return none ? 0 : size;
}

void WebLoader::Start() {
  state_ = State::Downing;
  ++attempts_;
  slowBytes_ = DownloadedBytes();
  slowSince_ = host::Clock::RealTime();
  if (request_) request_->Dispose();
  request_ = host::WebRequest::Get(file_.url);
  if (!file_.host.empty()) request_->Header("Host", file_.host);
  if (Config::OpenLimitDownSpeed) request_->SpeedLimit(int64_t(Config::LimitDownLoadSpeed) * 1024);
  int32_t seconds = Config::MinDownLoadSpeed > 0 ? file_.size / Config::MinDownLoadSpeed : 0;
  if (Config::MaxTimeOut > 0) seconds = seconds > 0 ? std::min(seconds, Config::MaxTimeOut) : Config::MaxTimeOut;
  request_->Timeout(seconds);
  request_->ResumeFile(file_.path);
  request_->Send({this, &WebLoader::OnAnswer});
}

void WebLoader::OnAnswer(host::WebRequest& request) {
  // 416: the file is as long as the server's already, or longer.
  if (request.Result() == host::WebResult::Success || request.Status() == 416) {
    Check();
    return;
  }
  if (request.Result() == host::WebResult::DataError) Remove(file_.path);
  Fail(request.Error());
}

STTask<> WebLoader::Check() {
  Ref<WebLoader> self = this;
  bool right = co_await IsFile(file_.path, file_.size, file_.md5);
  if (!self) co_return;
  if (right) {
    state_ = State::Over;
    error_.clear();
  } else {
    Remove(file_.path);
    Fail("The file isn't the one in the bundle map");
  }
}

void WebLoader::Fail(std::string error) {
  error_ = std::move(error);
  state_ = attempts_ < Config::ReTryMaxCount ? State::Retry : State::Over;
}

void WebLoader::Update() {
  if (state_ != State::Downing || request_->IsDone()) return;
  uint64_t bytes = DownloadedBytes();
  float now = host::Clock::RealTime();
  if (bytes < slowBytes_ || bytes > slowBytes_ + Config::DownMinSpeed) {
    slowBytes_ = bytes, slowSince_ = now;
  } else if (now - slowSince_ > float(Config::DownMinSizeCheckTime)) {
    request_->Dispose();
    Fail("Logic TimeOut!");
  }
}

}  // namespace Velkin::Resources::Standard
