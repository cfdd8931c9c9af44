// pack FROM TO [CACHE]: packs a folder of readable assets into the bundles that the game opens. See host/assets/Pack.h.
#include "host/assets/Pack.h"

#include <cstdio>
#include <exception>

int main(int count, char** arguments) {
  if (count < 3) {
    std::puts("pack FROM TO [CACHE]");
    return 2;
  }
  try {
    host::PackFolder(arguments[1], arguments[2], "bundlemap.map.txt", count > 3 ? arguments[3] : "");
  } catch (const std::exception& e) {
    std::fprintf(stderr, "pack: %s\n", e.what());
    return 1;
  }
}
