#include "LoginMod.h"
#include "WorldMod.h"
#include "app/HotUpdateHelper.h"
#include "engine/core/ModuleMgr.h"

namespace SlgGame::Hotfix {

class ZarnGameMain : public GameHotUpdate::HotUpdateEntry {
  DESCRIBE_AS("SlgGame.Hotfix.ZarnGameMain", ZarnGameMain, GameHotUpdate::HotUpdateEntry)

 public:
  void Init(VlkGame::ModuleMgr& modules) override {
    for (VlkGame::VlkModule* module : {static_cast<VlkGame::VlkModule*>(&LoginMod::Inst()), static_cast<VlkGame::VlkModule*>(&WorldMod::Inst())}) {
      modules.AddModule(module);
      module->Start();
    }
  }
};
REGISTER(ZarnGameMain);

}  // namespace SlgGame::Hotfix
