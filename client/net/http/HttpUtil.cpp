/*
 * Starts requests and swaps the host name in an address for the number that the name service
 * gives. GetRealIpUrl joins GetHost and GetRealIp, and answers the address unchanged where no
 * number is found. Inst sets the name service up in its first call, before anyone holds the
 * instance.
 */
#include "net/http/HttpUtil.h"

#include <curl/curl.h>

#include "engine/core/D.h"
#include "host/base/Log.h"
#include "net/http/HttpRequest.h"
#include "platform/HttpDnsHelper.h"

namespace SlgGame {

HttpUtil& HttpUtil::Inst() {
  static HttpUtil inst = [] {
    HttpDns::HttpDnsHelper::init();
    return HttpUtil();
  }();
  return inst;
}

// The pointer made here ends with the statement, so the request has to keep itself alive through
// shared_from_this.
void HttpUtil::DoRequest(HttpReqInfo reqInfo) { std::make_shared<HttpRequest>()->SetReqInfo(std::move(reqInfo)); }

std::string HttpUtil::GetHost(const std::string& url) {
  std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
  char* host = nullptr;
  std::string whole = IsNetRequest(url) ? url : "https://" + url;
  if (curl_url_set(parts.get(), CURLUPART_URL, whole.c_str(), 0) || curl_url_get(parts.get(), CURLUPART_HOST, &host, 0)) return url;
  std::string found = host;
  curl_free(host);
  return found;
}

std::string HttpUtil::GetRealIp(const std::string& host) {
  try {
    std::string address = HttpDns::HttpDnsHelper::getIPV4ByHost(host);
    return address == "0" ? "" : address;
  } catch (...) {
    VlkGame::D::Error("[HttpUtil] GetRealIpUrl Error, url : {0}, Exception : {1}", host, host::ExceptionText());
    return "";
  }
}

std::string HttpUtil::GetRealIpUrl(const std::string& url) {
  std::string host = GetHost(url), address = GetRealIp(host);
  if (address.empty() || host.empty()) return url;
  std::string changed = url;
  // Goes on behind the inserted number, so that this is not searched again. A host that recurs in
  // the path or query is replaced there too.
  for (size_t at = 0; (at = changed.find(host, at)) != std::string::npos; at += address.size())
    changed.replace(at, host.size(), address);
  return changed;
}

}  // namespace SlgGame
