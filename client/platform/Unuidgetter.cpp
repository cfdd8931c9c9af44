#include "platform/Unuidgetter.h"

#include "host/device/Device.h"

namespace ZarnThird {

std::string Unuidgetter::GetUID() {
  std::string id = host::Device::Current().uniqueId;
  std::erase(id, '-');
  return id;
}

std::string Unuidgetter::GetBundleVersion() {
  const std::string& version = host::Device::Current().bundleVersion;
  return version.empty() ? "0" : version;
}

}  // namespace ZarnThird
