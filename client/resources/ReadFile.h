#pragma once
#include <string>

#include "engine/core/STTask.h"

namespace Velkin::Resources {

// A whole file, among the packaged ones or anywhere else on the device. The task fails where it can't be read.
STTask<std::string> ReadBytes(std::string path);
STTask<std::string> ReadText(std::string path);  // without a byte-order mark
bool IsReadByWeb(const std::string& path);       // a phone keeps its packaged files in an archive

}  // namespace Velkin::Resources
