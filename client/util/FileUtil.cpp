/*
 * Lists, copies and clears files through std::filesystem. Copying and clearing files start from
 * the finished list that GetFilesFunc returns, so they don't alter a folder while iterating over
 * it. Errors reach the caller as exceptions, except in ClearFolderOldFiles, which turns filesystem
 * errors into 0.
 */
#include "util/FileUtil.h"

#include <fnmatch.h>

#include <chrono>
#include <filesystem>
#include <stdexcept>

#include "host/base/Log.h"
#include "util/SysUtil.h"

namespace fs = std::filesystem;

namespace Utils {
namespace {

// "*.*" needs its own case because fnmatch would demand a dot and miss a name like "README". The
// pattern is held against the file name alone, not the folders before it.
bool Matches(const fs::path& file, const std::string& pattern) {
  return pattern == "*.*" || fnmatch(pattern.c_str(), file.filename().c_str(), 0) == 0;
}

template <class Iterator>
void Collect(const std::string& path, const std::string& pattern, std::vector<std::string>& files) {
  for (const auto& entry : Iterator(path))
    if (entry.is_regular_file() && Matches(entry.path(), pattern)) files.push_back(entry.path());
}

void Copy(const fs::path& file, const fs::path& target) {
  fs::create_directories(target.parent_path());
  fs::copy_file(file, target, fs::copy_options::overwrite_existing);
}

}  // namespace

// The paths begin with `path` just as it was given, which lets callers cut it off again with
// lexically_relative. Their order is unspecified.
std::vector<std::string> FileUtil::GetFilesFunc(const std::string& path, const std::string& pattern, bool includeSubDirectories) {
  std::vector<std::string> files;
  if (includeSubDirectories) Collect<fs::recursive_directory_iterator>(path, pattern, files);
  else Collect<fs::directory_iterator>(path, pattern, files);
  return files;
}

int64_t FileUtil::GetFileLength(const std::string& path) { return int64_t(fs::file_size(path)); }

void FileUtil::copyDirectory(const std::string& source, const std::string& destination) {
  // Without this a missing source would make the iterator below throw.
  fs::create_directories(source);
  // The lists are complete before anything is made, so a destination inside the source doesn't feed itself.
  std::vector<fs::path> folders{""};
  for (const auto& entry : fs::recursive_directory_iterator(source))
    if (entry.is_directory()) folders.push_back(entry.path().lexically_relative(source));
  copyFile(source, destination);
  // copyFile makes only folders that hold files; this adds the empty ones. The "" entry stands for
  // the destination itself.
  for (const fs::path& folder : folders) fs::create_directories(destination / folder);
}

void FileUtil::copyFile(const std::string& source, const std::string& destination) {
  CopyFileToSameRelativePath(source, destination, "*.*", "");
}

void FileUtil::CopyFileToSameRelativePath(const std::string& sourceRoot, const std::string& destinationRoot,
                                          const std::string& pattern, const std::string& appendExtension) {
  if (!fs::is_directory(sourceRoot)) return;
  // The extension is appended to the whole target: "src/a/b.txt" with ".bak" becomes
  // "dst/a/b.txt.bak".
  for (const std::string& file : GetFilesFunc(sourceRoot, pattern, true))
    Copy(file, fs::path(destinationRoot) / fs::path(file).lexically_relative(sourceRoot) += appendExtension);
}

// Looks anywhere in the path, not just at its end, and minds case: "data/config/a.bin" and
// "a.txt.old" are both kept.
bool FileUtil::ShouldIgnoreOnCleanup(std::string_view path) {
  for (std::string_view kept : {"config/", "pax/", ".mp4", "config.", "skip.png", ".txt", ".dll"})
    if (path.find(kept) != path.npos) return true;
  return false;
}

void FileUtil::ClearFolder(const std::string& directory) {
  for (const std::string& file : GetFilesFunc(directory, "*.*", false))
    if (!ShouldIgnoreOnCleanup(file)) fs::remove(file);
}

void FileUtil::ClearFolderAll(const std::string& directory) {
  for (const std::string& file : GetFilesFunc(directory, "*.*", false)) fs::remove(file);
}

int FileUtil::ClearFolderOldFiles(const std::string& root, int64_t secondsBefore, const std::string& pattern) {
  try {
    int count = 0;
    if (!fs::is_directory(root)) return 0;
    auto oldest = fs::file_time_type::clock::now() - std::chrono::seconds(secondsBefore);
    for (const std::string& file : GetFilesFunc(root, pattern, true))
      if (fs::last_write_time(file) < oldest) count += fs::remove(file);
    return count;
  } catch (const fs::filesystem_error&) {
    // Files removed before the error stay removed, though the count is lost.
    return 0;
  }
}

// Splits the path at the folder's name and takes the second part; at(1) throws std::out_of_range
// where there is none.
std::string FileUtil::GetFileRelativePath(std::string_view fullPath, std::string_view directoryName) {
  auto parts = SysUtil::SplitString(fullPath, directoryName);
  for (const std::string& part : parts) host::Console::Write(host::LogType::Log, part);
  return parts.at(1);
}

}  // namespace Utils
