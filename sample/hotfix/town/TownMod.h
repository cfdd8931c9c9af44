#pragma once
#include "engine/core/VlkModule.h"
#include "host/base/Ref.h"

namespace host {
class Scene;
}

namespace SlgGame::Hotfix {

// The player's town. It stands behind the screens while a server is chosen; on the map, the castle opens into it (HomeMod).
class TownMod : public VlkGame::VlkModule, public host::Tracked {
 public:
  static TownMod& Inst();

  // Takes the place of the launch picture, as soon as it has loaded.
  void Build();
  // Makes room for another scene; Build brings it back.
  void TakeDown();

  void Dispose() override { TakeDown(), loading_ = false; }

 private:
  void Stands();

  Ref<host::Scene> scene_;
  bool wanted_ = false, loading_ = false;
};

}  // namespace SlgGame::Hotfix
