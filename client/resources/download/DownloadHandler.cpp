/*
 * Runs one web request that appends to a file, and reports its end through `completed`.
 * StartDownload may be called again: it drops the running request first, and what the file holds
 * already is kept.
 */
#include "resources/download/DownloadHandler.h"

#include <algorithm>
#include <filesystem>

#include "host/base/Log.h"
#include "host/web/WebRequest.h"
#include "resources/download/FileCheck.h"

namespace Velkin::Resources::Standard {

void DownloadHandler::StartDownload() {
  Dispose();
  done_ = false;
  if (speed_ > 0 && url_.starts_with("file://")) {
    constexpr char kLocal[] = "该接口不应访问本地文件！！！！！";
    host::Console::Write(host::LogType::Error, kLocal);
    return End(kLocal);
  }
  request_ = host::WebRequest::Get(url_);
  if (!Host.empty()) request_->Header("Host", Host);
  if (speed_ > 0) {
    // KB become bytes: 2000 is cut to 1024, which gives 1,048,576 bytes a second.
    request_->SpeedLimit(int64_t(std::min(speed_, DEFAULT_DOWNLOAD_SPEED)) * 1024);
    request_->StallTimeout(DEFAULT_DOWNLOAD_TIMEOUT);
  }
  request_->Timeout(std::max(TimeOut, 0));
  request_->ResumeFile(file_, uint64_t(std::max(Size, 0)));
  request_->Send({this, &DownloadHandler::OnAnswer});
}

void DownloadHandler::OnAnswer(host::WebRequest& request) {
  // 416: the file is as long as the server's already, or longer.
  if (request.Result() == host::WebResult::Success || request.Status() == 416) return End("");
  std::error_code none;
  // After a DataError the file goes, so that the next start doesn't build on it.
  if (request.Result() == host::WebResult::DataError) std::filesystem::remove(file_, none);
  End(request.Error());
}

void DownloadHandler::End(std::string error) {
  // Set before the callback, which may already ask IsDone.
  done_ = true;
  completed({std::move(error)});
}

void DownloadHandler::Dispose() {
  // The member is emptied first; the local pointer keeps the request alive until its Dispose
  // returns.
  if (auto request = std::exchange(request_, nullptr)) request->Dispose();
}

uint64_t DownloadHandler::DownloadedBytes() const { return LengthOf(file_); }

}  // namespace Velkin::Resources::Standard
