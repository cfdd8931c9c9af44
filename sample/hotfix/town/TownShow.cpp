#include "host/base/Format.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "sample/hotfix/town/TownLight.h"
#include "sample/hotfix/town/TownMod.h"

namespace SlgGame::Hotfix {
namespace {

class TownShow : public Showcase {
 public:
  bool KeepsTown() const override { return true; }
  void Open() override {
    Button("March", {this, &TownShow::March});
    Button("Noon", [] { TownLight::Dusk(false); });
    Button("Dusk", [] { TownLight::Dusk(true); });
  }
  void Close() override { TownLight::Dusk(false); }

 private:
  void March() {
    TownMod::Inst().March();
    Say(host::Format("Marches sent: {0}", TownMod::Inst().Marches()));
  }
};
SHOWCASE("Town", TownShow);

}  // namespace
}  // namespace SlgGame::Hotfix
