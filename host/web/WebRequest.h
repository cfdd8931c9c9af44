#pragma once
// One request to a web server, or to a packaged or local file ("file://" + path). Transfers run on a worker thread of
// their own; the answer comes on the main thread, at the start of a frame.
//
//   auto request = WebRequest::Get(url);
//   request->Timeout(10);
//   request->Send([](WebRequest& r) { if (r.Result() == WebResult::Success) Use(r.Text()); });
//
// A sent request lives until it has answered, whether or not somebody holds it. Dispose ends it without an answer.
// Main thread only, but for the byte counts.
#include <any>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "host/base/Action.h"

namespace host {

struct WebTransfer;

enum class WebResult : uint8_t {
  Running,  // also before Send
  Success,
  ConnectionError,  // no answer, or only part of one: no network, no such host, time-out, bad certificate
  ProtocolError,    // the server answered with a status of 400 or more; a missing file counts as 404
  DataError,        // the answer could not be stored, or is longer than 64 MB in memory, or all together than 256 MB
};

class WebRequest : public std::enable_shared_from_this<WebRequest> {
 public:
  using Headers = std::vector<std::pair<std::string, std::string>>;
  using Done = Func<void, WebRequest&>;
  static constexpr uint64_t kLongestFile = 0x7fffffff;

  static std::shared_ptr<WebRequest> Get(std::string_view url);
  // Reads no files. For addresses that others choose: theirs could name any file of the player.
  static std::shared_ptr<WebRequest> GetFromWeb(std::string_view url);
  static std::shared_ptr<WebRequest> Head(std::string_view url);
  static std::shared_ptr<WebRequest> Post(std::string_view url, std::string body,
                                          std::string_view contentType = "application/x-www-form-urlencoded");
  ~WebRequest();

  // Before Send. A later header of the same name replaces the earlier one. With a "Host" header, an address that names
  // its server by number is asked as that host: its certificate is checked against the name, not the number.
  void Header(std::string_view name, std::string_view value);
  // Connects to this IP address, whatever the name service says about the host.
  void ConnectTo(std::string_view address);
  // For the whole request, in seconds; 0 waits for ever.
  void Timeout(double seconds);
  // Fails once nothing arrived for so many seconds; 0 waits for ever.
  void StallTimeout(int seconds);
  // Bytes a second at most; 0 has no limit.
  void SpeedLimit(int64_t bytes);
  // Asks for a part of the body, from byte `first` to the end, or up to and including `last`.
  void Range(uint64_t first, int64_t last = -1);
  // Writes the body into a file instead of memory, and asks only for what the file lacks: an answer that goes on where
  // the file ends is appended, a whole one starts the file over, and any other is a DataError. Status 416 says that the
  // file is complete already, or longer. The body of an error stays in memory and the file stays as it was.
  // An answer with which it would get longer than `longest` is a DataError, too.
  void ResumeFile(std::string_view path, uint64_t longest = kLongestFile);

  void Send(Done done = {});
  // Instead of Send, for a local file: reads it here and now. Any thread, while no other uses the request.
  void ReadNow();
  // No answer comes any more, and no byte is written to the file once this returns.
  void Dispose();

  WebResult Result() const { return result_; }
  bool IsDone() const { return result_ != WebResult::Running; }
  // Empty after success, else what went wrong, for logs.
  const std::string& Error() const { return error_; }
  const std::string& Url() const { return url_; }
  int Status() const { return status_; }
  // Of the reply, whatever the case of the name; empty where it has none.
  std::string_view ReplyHeader(std::string_view name) const;
  // The body, where it was not written to a file.
  const std::string& Text() const { return body_; }
  std::string TakeText() { return std::move(body_); }
  // What somebody has already read from the body, such as a Picture, for whoever comes next.
  std::any content;

  // Body bytes that have arrived up to now. Any thread.
  uint64_t DownloadedBytes() const;
  // What the server announced, 0 while unknown. Any thread.
  uint64_t TotalBytes() const;

  // Requests trust the certificates in this file instead of the system's. Empty: the system's again.
  static void CertificateAuthority(std::string_view file);

 private:
  friend class WebWorker;
  explicit WebRequest(std::string_view url);
  void Finish();

  std::string url_, error_, body_;
  Headers replyHeaders_;
  std::shared_ptr<WebTransfer> transfer_;  // the worker's side
  Done done_;
  int status_ = 0;
  bool sent_ = false;
  WebResult result_ = WebResult::Running;
};

}  // namespace host
