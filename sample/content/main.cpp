// The sample world's content server, for one machine: version service, bundle maps, bundles and patches of an update,
// and pictures that are asked for by address.
//   content_server [PORT [SPEED]]      0, or none, takes any free port; bytes a second, as fast as it goes by default
// The game finds it by two settings (GameConfig::ReadSettings):
//   { "ServerPatchInfoUrl": "http://127.0.0.1:PORT/version", "RemoteCatalogUrl": "http://127.0.0.1:PORT/content/" }
#include <cstdio>
#include <filesystem>

#include "host/base/Text.h"
#include "host/testing/TestServer.h"
#include "sample/server/ServerLife.h"

int main(int count, char** words) {
  auto port = host::ParseNumber<int32_t>(count > 1 ? words[1] : "0");
  auto speed = host::ParseNumber<int64_t>(count > 2 ? words[2] : "0");
  if (count > 3 || !port || !speed) {
    std::fprintf(stderr, "content_server [PORT [SPEED]]\n");
    return 2;
  }
  try {
    auto build = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
    std::string published = build / "published";
    host::TestServer server({}, *port);
    server.ServeFolder("/version/", published + "/version");
    server.ServeFolder("/content/", published + "/content", *speed);
    server.ServeFolder("/pictures/", build.parent_path() / "made/widgets_images/web", *speed);
    sample::ServerLife::Listens("content server", server.Port());
    sample::ServerLife::Follow([] {});
  } catch (const std::exception& error) {
    std::fprintf(stderr, "content server: %s\n", error.what());
    return 1;
  }
}
