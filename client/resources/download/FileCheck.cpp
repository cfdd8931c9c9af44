/*
 * Compares files on disk with what a bundle map says. The cheap length comes first; only a file of
 * the right length is read for its MD5.
 */
#include "resources/download/FileCheck.h"

#include <strings.h>

#include <filesystem>
#include <fstream>

#include "host/base/Md5.h"
#include "resources/InBackground.h"

namespace Velkin::Resources::Standard {

uint64_t LengthOf(const std::string& path) {
  std::error_code none;
  uint64_t size = std::filesystem::file_size(path, none);
  return none ? 0 : size;
}

bool HasLength(const std::string& path, int64_t size) {
  std::error_code none;
  // On failure file_size gives the highest value, which is -1 as int64_t, so a size of -1 would
  // match without the look at `none`.
  return int64_t(std::filesystem::file_size(path, none)) == size && !none;
}

bool IsMd5(std::string_view text) {
  return text.size() == 32 && std::ranges::all_of(text, [](unsigned char digit) { return std::isxdigit(digit); });
}

STTask<bool> IsFile(std::string path, int64_t size, std::string md5) {
  if (!HasLength(path, size)) co_return false;
  // Without a well-formed MD5 the length alone decides.
  if (!IsMd5(md5)) co_return true;
  constexpr int kBehindAssets = -1000;
  // Shared, because the job works on copies of what it captures and has to hand its answer back.
  auto right = std::make_shared<bool>();
  co_await InBackground(
      [=] {
        std::ifstream file(path, std::ios::binary);
        *right = strcasecmp(host::Md5Text(file).c_str(), md5.c_str()) == 0;
      },
      kBehindAssets);
  co_return *right;
}

}  // namespace Velkin::Resources::Standard
