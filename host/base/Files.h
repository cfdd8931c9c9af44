#pragma once
#include <string>
#include <string_view>

namespace host {

// Opens a regular file for reading. -1 for anything else, such as a pipe or a device that may never answer.
int OpenToRead(const std::string& path);
// Whole files. What can't be read or written throws std::runtime_error with its path.
std::string ReadFile(const std::string& path);
// Into a file beside it, which then takes its place: it is as it was or as it shall be, whatever happens to the game meanwhile.
void WriteFile(const std::string& path, std::string_view content);
// The same where the device may lose its power, too. Takes some time.
void WriteFileForGood(const std::string& path, std::string_view content);

}  // namespace host
