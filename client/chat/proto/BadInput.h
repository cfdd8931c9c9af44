#pragma once
#include "util/Logger.h"

namespace Tessaly::IM {

inline constexpr char LogTag[] = "Tessaly.IM.Logic";

// One line on something wrong that the service sent.
inline void LogBadInput(const std::string& what) { Utils::Logger::Error(std::string(LogTag) + " - " + what); }

}  // namespace Tessaly::IM
