#include "platform/SDKUtils.h"

namespace ZarnThird {
Func<bool> SDKUtils::SDKIsSimulator;
Func<std::string> SDKUtils::SDKGetServiceId, SDKUtils::SDKGetLocaleId;
}  // namespace ZarnThird
