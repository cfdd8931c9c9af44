#pragma once
#include <string>
#include <string_view>

#include "engine/core/STTask.h"

namespace Velkin::Resources::Standard {

// Whether a file is the one that a bundle map describes: by its length, and by its MD5 where the map has one, which is
// looked at in the background.
STTask<bool> IsFile(std::string path, int64_t size, std::string md5);

uint64_t LengthOf(const std::string& path);  // 0 where there is no such file
bool HasLength(const std::string& path, int64_t size);
bool IsMd5(std::string_view text);

}  // namespace Velkin::Resources::Standard
