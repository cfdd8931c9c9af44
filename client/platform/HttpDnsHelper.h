#pragma once
// A name service that is asked over HTTP, for networks whose own one can't be trusted. Without its SDK nothing happens, and
// no host is known. Main thread only.
#include <optional>
#include <string>
#include <vector>

namespace HttpDns {

namespace Android {

struct AndroidHttpDnsHelper {
  static void init(const std::string& accountId, const std::string& keyId, const std::string& keySecret);
  static void preLoadDomains(const std::vector<std::string>& domains);
  static std::string getIPV4ByHost(const std::string& hostName);

  // The SDK's Java class; kept once it is there.
  static const std::optional<std::string>& getHttpDnsWrapper();
  static std::optional<std::string> wrapper;
};

}  // namespace Android

struct HttpDnsHelper {
  // The settings HTTPDNS_ACCOUNT_ID, HTTPDNS_KEY_ID and HTTPDNS_KEY_SECRET.
  static std::string AccountId, KeyId, KeySecret;
  static bool inited;

  static void init();  // once, whatever comes of it
  static void preLoadDomains(const std::vector<std::string>& domains) { Android::AndroidHttpDnsHelper::preLoadDomains(domains); }
  // Empty, or "0", for a host that it doesn't know.
  static std::string getIPV4ByHost(const std::string& hostName) { return Android::AndroidHttpDnsHelper::getIPV4ByHost(hostName); }
};

}  // namespace HttpDns
