/*
 * Names a module after its most derived class when first asked, unless a name was set.
 */
#include "engine/core/AbstractModule.h"

#include "host/base/Type.h"

namespace VlkGame {

const std::string& AbstractModule::Name() {
  if (name_.empty()) name_ = host::FullName(typeid(*this));
  return name_;
}

}  // namespace VlkGame
