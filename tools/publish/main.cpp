// publish PACKAGED UPDATE OPTIONAL TO VERSION: brings the newest content to the players of an application of that version
// ("1_0_0"): what its package PACKAGED hasn't of the folder UPDATE, and optional content. See Publish.h.
#include <cstdio>
#include <exception>

#include "tools/publish/Publish.h"

int main(int count, char** words) {
  if (count != 6) {
    std::fprintf(stderr, "publish PACKAGED UPDATE OPTIONAL TO VERSION\n");
    return 2;
  }
  try {
    host::Publish(words[1], words[2], words[3], words[4], words[5]);
  } catch (const std::exception& e) {
    std::fprintf(stderr, "publish: %s\n", e.what());
    return 1;
  }
}
