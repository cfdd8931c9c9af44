#pragma once
#include <cstdint>
#include <span>
#include <vector>

namespace Utils {

// What was packed into a zlib stream. Throws where that is broken or cut short.
std::vector<uint8_t> Inflate(std::span<const uint8_t> packed);

}  // namespace Utils
