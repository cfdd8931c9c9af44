#pragma once
#include <string>

namespace host {

// Makes the folder that a content server gives for an update, from a folder of content (see PackFolder). Bundles and raw
// files that the application has in an older version, in its folder `packaged`, are published as patches where those are
// smaller. Gives the name of the bundle map, without ".txt".
std::string PublishContent(const std::string& from, const std::string& packaged, const std::string& to,
                           const std::string& cache = {});

}  // namespace host
