#pragma once
#include <string>

#include "host/device/Device.h"

namespace SlgGame {

using GameLanguage = host::SystemLanguage;

// As logs show it: the name, or the number of a value that has none.
std::string LanguageName(GameLanguage language);

}  // namespace SlgGame
