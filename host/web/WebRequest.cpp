/*
 * Gives the main thread its side of a web request: it fills a WebTransfer, hands that to the
 * worker and takes the answer over in Finish. From Send on, request and transfer hold each other,
 * which keeps the request alive without an owner. Finish and Dispose both break that circle by
 * moving the pointer out, so whichever comes second finds nothing to do.
 */
#include "host/web/WebRequest.h"

#include <stdexcept>

#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/MainThread.h"
#include "host/web/Transfer.h"

namespace host {

std::shared_ptr<WebRequest> WebRequest::Get(std::string_view url) { return std::shared_ptr<WebRequest>(new WebRequest(url)); }

std::shared_ptr<WebRequest> WebRequest::GetFromWeb(std::string_view url) {
  auto request = Get(url);
  request->transfer_->fromWebOnly = true;
  return request;
}

std::shared_ptr<WebRequest> WebRequest::Head(std::string_view url) {
  auto request = Get(url);
  request->transfer_->head = true;
  return request;
}

std::shared_ptr<WebRequest> WebRequest::Post(std::string_view url, std::string body, std::string_view contentType) {
  auto request = Get(url);
  request->transfer_->post = true;
  request->transfer_->upload = std::move(body);
  // Goes through Header, so a line end in the type throws, and a later "Content-Type" replaces
  // this one.
  request->Header("Content-Type", contentType);
  return request;
}

WebRequest::WebRequest(std::string_view url) : url_(url), transfer_(std::make_shared<WebTransfer>()) { transfer_->url = url; }

// The worker may share the transfer and outlive this request, so it must be told to stop.
WebRequest::~WebRequest() { Dispose(); }

void WebRequest::Header(std::string_view name, std::string_view value) {
  // Line ends would let a value add headers of its own.
  auto plain = [](std::string_view text) { return text.find_first_of("\r\n") == std::string_view::npos; };
  if (!plain(name) || !plain(value)) throw std::invalid_argument("A header holds a line end");
  auto& headers = transfer_->headers;
  std::erase_if(headers, [&](auto& header) { return SameHeader(header.first, name); });
  headers.emplace_back(name, value);
}

void WebRequest::ConnectTo(std::string_view address) { transfer_->address = address; }
void WebRequest::Timeout(double seconds) { transfer_->timeout = seconds; }
void WebRequest::StallTimeout(int seconds) { transfer_->stallTimeout = seconds; }
void WebRequest::SpeedLimit(int64_t bytes) { transfer_->speedLimit = bytes; }
void WebRequest::Range(uint64_t first, int64_t last) {
  transfer_->first = first;
  transfer_->last = last;
}
void WebRequest::ResumeFile(std::string_view path, uint64_t longest) {
  transfer_->path = path;
  transfer_->longestFile = longest;
}

void WebRequest::Send(Done done) {
  // The mark is never taken back: a request can't be sent again after its answer or after Dispose
  // either.
  if (std::exchange(sent_, true)) throw std::logic_error("A web request is sent once: " + url_);
  done_ = std::move(done);
  transfer_->request = shared_from_this();
  WebWorker::Add(transfer_);
}

// Fills the result directly, past worker and transfer: no callback is called and the byte counts
// stay 0. Whatever goes wrong while reading counts as a missing file.
void WebRequest::ReadNow() {
  try {
    body_ = ReadFile(Folders::FilePath(url_));
    status_ = 200;
    result_ = WebResult::Success;
  } catch (const std::exception& failure) {
    error_ = failure.what();
    status_ = 404;
    result_ = WebResult::ProtocolError;
  }
}

// The callback goes first, along with all it holds. The worker is woken only for a transfer that
// hasn't ended.
void WebRequest::Dispose() {
  done_ = nullptr;
  if (transfer_->Cancel()) WebWorker::Wake();
  // Held in a local until the end, since letting go may destroy this object. The destructor then
  // comes through here again and finds the pointer empty.
  auto self = std::move(transfer_->request);  // may be the last to hold this
}

void WebRequest::Finish() {
  WebTransfer& transfer = *transfer_;
  // Keeps this object alive through the callback, which may drop the last other owner.
  auto self = std::move(transfer.request);
  if (!self) return;  // disposed meanwhile
  result_ = transfer.result;
  status_ = transfer.status;
  error_ = std::move(transfer.error);
  replyHeaders_ = std::move(transfer.replyHeaders);
  body_ = std::move(transfer.body);
  // Moved out before the call: a callback that calls Dispose clears `done_`, and must not destroy
  // itself while it runs.
  if (Done done = std::move(done_)) done(*this);
}

std::string_view WebRequest::ReplyHeader(std::string_view name) const { return FindHeader(replyHeaders_, name); }
uint64_t WebRequest::DownloadedBytes() const { return transfer_->downloaded; }
uint64_t WebRequest::TotalBytes() const { return transfer_->total; }
void WebRequest::CertificateAuthority(std::string_view file) { WebWorker::CertificateAuthority(file); }

}  // namespace host
