#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/showcase/Showcase.h"

namespace SlgGame::Hotfix {
namespace {

// The land alone, without a server.
class LandShow : public Showcase {
 public:
  void Open() override { MapMod::Inst().Load({685, 432}); }
  void Close() override { MapMod::Inst().Unload(); }
};
SHOWCASE("Land", LandShow);

}  // namespace
}  // namespace SlgGame::Hotfix
