#include "host/base/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <memory>
#include <stdexcept>

namespace host {

std::string ReadFile(const std::string& path) {
  const std::unique_ptr<FILE, int (*)(FILE*)> file(fopen(path.c_str(), "rbe"), fclose);
  // As long as this very file is: another one may take its place meanwhile.
  struct stat about{};
  const bool isFile = file && fstat(fileno(file.get()), &about) == 0 && S_ISREG(about.st_mode);
  std::string content(isFile ? size_t(about.st_size) : 0, 0);
  if (!isFile || fread(content.data(), 1, content.size(), file.get()) != content.size())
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
