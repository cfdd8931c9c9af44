/*
 * Finds an id for the device and the version of the bundle, each with a fallback.
 */
#include "platform/Unuidgetter.h"

#include "host/base/Text.h"
#include "host/device/Device.h"
#include "host/phone/Java.h"

namespace ZarnThird {

std::string Unuidgetter::GetUID() {
  std::string id;
  try {
    id = host::Trim(host::Java::Call("zarnlibs.tessaly.bridge.UniversalID", "getUniversalID"));
  } catch (const host::JavaException&) {
    // Some devices have no universal id.
  }
  // A blank answer is empty after trimming, so it falls back to the device's uniqueId just as an
  // exception does.
  if (id.empty()) id = host::Device::Current().uniqueId;
  std::erase(id, '-');
  return id;
}

std::string Unuidgetter::GetBundleVersion() {
  const std::string& version = host::Device::Current().bundleVersion;
  return version.empty() ? "0" : version;
}

}  // namespace ZarnThird
