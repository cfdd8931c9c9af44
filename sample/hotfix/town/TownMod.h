#pragma once
#include <vector>

#include "engine/core/VlkModule.h"
#include "host/base/Ref.h"
#include "sample/hotfix/town/Townsfolk.h"

namespace host {
class GameObject;
class Scene;
}  // namespace host

namespace SlgGame::Hotfix {

// The player's town. It stands behind the screens while a server is chosen; on the map, the castle opens into it (HomeMod).
class TownMod : public VlkGame::VlkModule, public host::Tracked {
 public:
  static TownMod& Inst();

  // Takes the place of the launch picture, as soon as it has loaded.
  void Build();
  // Makes room for another scene, until Build. Who comes back must find it at once, or he would look into the dark.
  void Hide();
  Townsfolk& Folk() { return folk_; }

  void Update() override;
  void Dispose() override;
  bool NeedUpdate() const override { return true; }

 private:
  void Stands();

  Ref<host::Scene> scene_;
  std::vector<Ref<host::GameObject>> hidden_;
  bool wanted_ = false, loading_ = false;
  Townsfolk folk_;
};

}  // namespace SlgGame::Hotfix
