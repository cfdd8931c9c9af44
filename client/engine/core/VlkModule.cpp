/*
 * Takes a module's name from its dynamic class on first use, and forwards only real changes to
 * SetEnable.
 */
#include "engine/core/VlkModule.h"

#include "host/base/Type.h"

namespace VlkGame {

const std::string& VlkModule::Name() {
  if (name_.empty()) name_ = host::FullName(typeid(*this));
  return name_;
}

void VlkModule::Enable(bool enable) {
  enable = enable && EnableInCurrentState();
  if (enable != enable_) SetEnable(enable);
}

}  // namespace VlkGame
