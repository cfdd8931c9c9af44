#pragma once
#include "host/animation/Ease.h"

namespace VkGUI {

using host::Ease;
using host::EaseType;

}  // namespace VkGUI
