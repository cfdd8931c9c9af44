#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace Utils {

// Files and folders. Patterns take * and ?; "*.*" is every file. What the system refuses is thrown.
class FileUtil {
 public:
  static std::vector<std::string> GetFilesFunc(const std::string& path, const std::string& pattern, bool includeSubDirectories);
  static int64_t GetFileLength(const std::string& path);

  // The whole tree, over what is there. Folders that are missing are made, the source too.
  static void copyDirectory(const std::string& source, const std::string& destination);
  static void copyFile(const std::string& source, const std::string& destination);
  // Every file of the tree that matches, with `appendExtension` behind its name. No source, nothing done.
  static void CopyFileToSameRelativePath(const std::string& sourceRoot, const std::string& destinationRoot,
                                         const std::string& pattern, const std::string& appendExtension);

  // The files directly in the folder, but for settings, videos, texts and code.
  static void ClearFolder(const std::string& directory);
  static bool ShouldIgnoreOnCleanup(std::string_view path);
  static void ClearFolderAll(const std::string& directory);
  // Files of the tree that were last written so long ago. Tells how many; 0 when anything went wrong.
  static int ClearFolderOldFiles(const std::string& root, int64_t secondsBefore, const std::string& pattern);

  // What stands behind the folder's name; throws where the path doesn't go through it.
  static std::string GetFileRelativePath(std::string_view fullPath, std::string_view directoryName);
};

}  // namespace Utils
