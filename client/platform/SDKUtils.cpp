#include "platform/SDKUtils.h"

namespace ZarnThird {
Func<bool> SDKUtils::SDKIsSimulator;
}  // namespace ZarnThird
