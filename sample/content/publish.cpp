// publish PACKAGED UPDATE OPTIONAL TO VERSION: makes what the content server gives to an application of that version
// ("1_0_0") with its packaged content: the bundles and patches of an update, and optional content. What needn't be packed
// again the next time lies in `cache` beside TO.
#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>

#include "host/assets/Pack.h"
#include "host/base/Files.h"
#include "host/base/Md5.h"
#include "host/testing/PublishContent.h"

namespace fs = std::filesystem;

int main(int count, char** words) {
  if (count != 6) {
    std::fprintf(stderr, "publish PACKAGED UPDATE OPTIONAL TO VERSION\n");
    return 2;
  }
  try {
    fs::path to = words[4], content = to / "content/android", optional = content / words[5];
    fs::remove_all(to);
    fs::create_directories(to / "version/alpha");
    std::string map = host::PublishContent(words[2], words[1], content, to.parent_path() / "cache");
    host::PackFolder(words[3], optional, "list.txt");
    // Named by its MD5, as the bundle map is: the game then takes no other from the content server.
    const std::string list = host::Md5Text(host::ReadFile(optional / "list.txt"));
    fs::rename(optional / "list.txt", optional / (list + ".txt"));
    std::ofstream(to / "version/alpha" / ("android_" + std::string(words[5]) + ".txt"))
        << "# optional content:bundle map:version\n"
        << list << ":" << map << ":" << words[5] << "\n";
    fs::copy(to / "version/alpha", to / "version/test");  // where a game asks that was forced into debug mode
  } catch (const std::exception& e) {
    std::fprintf(stderr, "publish: %s\n", e.what());
    return 1;
  }
}
