#include "host/base/Files.h"

#include <filesystem>
#include <fstream>
#include <stdexcept>

namespace host {

std::string ReadFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  std::error_code error;
  std::string content(file ? std::filesystem::file_size(path, error) : 0, 0);
  if (!file || error || !file.read(content.data(), std::streamsize(content.size())))
    throw std::runtime_error("Cannot read " + path);
  return content;
}

void WriteFile(const std::string& path, std::string_view content) {
  std::string aside = path + ".new";
  std::ofstream file(aside, std::ios::binary);
  file << content;
  file.close();
  std::error_code error;
  if (file) std::filesystem::rename(aside, path, error);
  if (file && !error) return;
  std::filesystem::remove(aside, error);
  throw std::runtime_error("Cannot write " + path);
}

}  // namespace host
