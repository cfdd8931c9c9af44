#include <libdeflate.h>

#include "host/assets/BundleFile.h"
#include "host/base/Base64.h"
#include "resources/bundles/BundleMap.h"

// The first byte chooses between the manifest of a bundle and a bundle map, whose lines end with a 0 before its names.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size == 0) return 0;
  std::string_view input(reinterpret_cast<const char*>(data) + 1, size - 1);
  std::string error;
  if (data[0] & 1) {
    size_t lines = std::min(input.find('\0'), input.size());
    Velkin::Resources::Standard::BundleMap map;
    try {
      map.ReadFrom(std::string(input.substr(0, lines)) +
                   "\n&BundleInfo%:" + host::ToBase64(input.substr(std::min(lines + 1, input.size()))));
      map.ReadFrom(input);
    } catch (const std::exception&) {
    }
    return 0;
  }
  // A manifest whose checksum is right.
  uint32_t numbers[] = {1, uint32_t(input.size()), libdeflate_crc32(0, input.data(), input.size())};
  std::string bytes = "BNDL" + std::string(reinterpret_cast<char*>(numbers), sizeof numbers) + std::string(input);
  if (auto bundle = host::BundleFile::FromMemory(bytes, error)) {
    for (auto& entry : bundle->Entries()) bundle->Read(entry, error);
  }
  return 0;
}
