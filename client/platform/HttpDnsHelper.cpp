#include "platform/HttpDnsHelper.h"

namespace HttpDns {

Func<std::string, const std::string&> HttpDnsHelper::Service;

}  // namespace HttpDns
