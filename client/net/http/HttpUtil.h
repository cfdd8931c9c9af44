#pragma once
#include <string>

#include "net/http/HttpReqInfo.h"

namespace SlgGame {

// Requests to the game's web servers. Main thread only.
class HttpUtil {
 public:
  static HttpUtil& Inst();

  // Goes on until something worked or everything failed.
  void DoRequest(HttpReqInfo reqInfo);

  static bool IsNetRequest(const std::string& url) { return url.starts_with("http"); }
  // The host that an address names, or the text itself.
  static std::string GetHost(const std::string& url);
  // What the HTTP name service knows of a host; empty for nothing.
  static std::string GetRealIp(const std::string& host);
  // The same text with the host's number in place of its name, where the name service knows it.
  std::string GetRealIpUrl(const std::string& url);

  // The name service is asked when an attempt needs it, never ahead.
  void PreLoadDomains(const std::vector<std::string>& /*urls*/) {}
  void PreLoadDomain(const std::string& /*url*/) {}
  bool CheckPreload() const { return false; }

  int32_t LastIndex = -1;  // the address that worked, of every list; -1 while none is known
};

}  // namespace SlgGame
