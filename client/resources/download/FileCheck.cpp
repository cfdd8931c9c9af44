#include "resources/download/FileCheck.h"

#include <strings.h>

#include <filesystem>
#include <fstream>

#include "util/codecs/Md5.h"

namespace Velkin::Resources::Standard {

bool HasLength(const std::string& path, int64_t size) {
  std::error_code none;
  return int64_t(std::filesystem::file_size(path, none)) == size && !none;
}

bool IsMd5(std::string_view text) {
  return text.size() == 32 && std::ranges::all_of(text, [](unsigned char digit) { return std::isxdigit(digit); });
}

std::shared_ptr<FileCheck> FileCheck::Begin(std::string path, int64_t size, std::string md5) {
  auto check = std::make_shared<FileCheck>(std::move(path), size, std::move(md5));
  constexpr int kBehindAssets = -1000;
  check->Begin(kBehindAssets);
  return check;
}

void FileCheck::Prepare() {
  if (!HasLength(path_, size_)) return;
  std::ifstream file(path_, std::ios::binary);
  right_ = !IsMd5(md5_) || strcasecmp(Utils::Md5Text(file).c_str(), md5_.c_str()) == 0;
}

}  // namespace Velkin::Resources::Standard
