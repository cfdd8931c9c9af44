#pragma once
#include <memory>

#include "net/http/HttpReqInfo.h"

namespace SlgGame {

// One request on its way through the addresses: all as they are, then all through the HTTP name service, and both once
// more. It lives until it is done.
class HttpRequest : public std::enable_shared_from_this<HttpRequest> {
 public:
  explicit HttpRequest(HttpReqInfo reqInfo) : info_(std::move(reqInfo)), urls_(info_.UrlArray()) {}

  void Try();
  // Without a network, tells the player and answers false.
  bool CheckNetWork();

 private:
  size_t Address() const;
  void OnDone(host::WebRequest& request);
  void OnFailed(const std::string& error, const std::string& url);
  void Next();
  void GiveUp();

  const HttpReqInfo info_;
  const std::vector<std::string> urls_;
  size_t index_ = 0;
  bool retryingIp_ = false;
  int32_t rounds_ = 0, retries_ = 0;
};

}  // namespace SlgGame
