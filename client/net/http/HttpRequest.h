#pragma once
#include <memory>

#include "engine/core/STTask.h"
#include "net/http/HttpReqInfo.h"

namespace SlgGame {

// One request on its way through the addresses: all as they are, then all through the HTTP name service, and both once
// more. It lives until it is done.
class HttpRequest : public std::enable_shared_from_this<HttpRequest> {
 public:
  // Takes the description, and begins with its first address.
  void SetReqInfo(HttpReqInfo reqInfo);
  // Without a network, tells the player and answers false.
  bool CheckNetWork();

 private:
  void Try();
  size_t Address() const;
  bool IsMedium() const { return info_.MReqType == EReqType::Texture || info_.MReqType == EReqType::Audio; }
  void OnDone(host::WebRequest& request);
  STTask<> Read(std::shared_ptr<host::WebRequest> request);
  void Succeed(host::WebRequest& request);
  void OnFailed(const std::string& error, const std::string& url);
  void Next(bool wanted);
  void GiveUp();

  HttpReqInfo info_;
  size_t index_ = 0;
  bool retryingIp_ = false;
  int32_t rounds_ = 0, retries_ = 0;
};

}  // namespace SlgGame
