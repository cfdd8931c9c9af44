#include "host/base/Files.h"

#include <fcntl.h>
#include <unistd.h>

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

static void Write(const std::string& path, std::string_view content, bool forGood) {
  std::string aside = path + ".new";
  std::ofstream file(aside, std::ios::binary);
  file << content;
  file.close();
  bool written = !file.fail();
  // A disk may carry out the renaming first, and the writing half a minute later.
  if (int kept = written && forGood ? open(aside.c_str(), O_RDONLY | O_CLOEXEC) : -1; kept >= 0) {
    written = fsync(kept) == 0;
    close(kept);
  }
  std::error_code error;
  if (written) std::filesystem::rename(aside, path, error);
  if (written && !error) return;
  std::filesystem::remove(aside, error);
  throw std::runtime_error("Cannot write " + path);
}

void WriteFile(const std::string& path, std::string_view content) { Write(path, content, false); }
void WriteFileForGood(const std::string& path, std::string_view content) { Write(path, content, true); }

}  // namespace host
