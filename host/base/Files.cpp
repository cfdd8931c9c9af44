#include "host/base/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <memory>
#include <stdexcept>

namespace host {

int OpenToRead(const std::string& path) {
  // Without O_NONBLOCK a pipe would hold its reader until somebody writes.
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK | O_NOCTTY);
  struct stat about{};
  if (file < 0 || (fstat(file, &about) == 0 && S_ISREG(about.st_mode))) return file;
  close(file);
  errno = EINVAL;
  return -1;
}

std::string ReadFile(const std::string& path) {
  const int opened = OpenToRead(path);
  const std::unique_ptr<FILE, int (*)(FILE*)> file(opened < 0 ? nullptr : fdopen(opened, "rb"), fclose);
  // As long as this very file is: another one may take its place meanwhile.
  struct stat about{};
  const bool isOpen = file && fstat(opened, &about) == 0;
  std::string content(isOpen ? size_t(about.st_size) : 0, 0);
  if (!isOpen || fread(content.data(), 1, content.size(), file.get()) != content.size())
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
