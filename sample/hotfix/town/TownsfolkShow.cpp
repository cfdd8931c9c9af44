#include "host/objects/GameObject.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "sample/hotfix/town/TownLife.h"
#include "sample/hotfix/town/TownMod.h"

namespace SlgGame::Hotfix {
namespace {

// The town's people from nearby, before the gate.
class TownsfolkShow : public Showcase {
 public:
  bool KeepsTown() const override { return true; }

  void Open() override {
    Near(true);
    Say("Townsfolk walk, stop and work");
    Button("Swap", {this, [] { TownMod::Inst().Folk().Swap(); }});
  }
  void Close() override {
    Near(false);
    TownMod::Inst().Folk().Leave();  // they come back in their own clothes
  }

 private:
  static void Near(bool near) {
    host::GameObject* camera = host::GameObject::Find("/Camera");
    if (auto* life = camera ? camera->GetComponent<TownLife>() : nullptr) life->atGate = near;
  }
};
SHOWCASE("Townsfolk", TownsfolkShow);

}  // namespace
}  // namespace SlgGame::Hotfix
