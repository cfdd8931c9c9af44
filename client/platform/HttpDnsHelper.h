#pragma once
#include <string>

#include "host/base/Action.h"

namespace HttpDns {

// A name service that is asked over HTTP, for networks whose own one can't be trusted.
struct HttpDnsHelper {
  static Func<std::string, const std::string&> Service;  // the phone's; none elsewhere
  // Empty, or "0", for a host that it doesn't know.
  static std::string getIPV4ByHost(const std::string& hostName) { return Service ? Service(hostName) : ""; }
};

}  // namespace HttpDns
