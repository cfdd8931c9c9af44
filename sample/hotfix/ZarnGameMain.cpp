/*
 * Gives the module manager the modules of the hot-updated game when its Init is called. One loop
 * over a fixed list both adds and starts them, so the list is the order of starting as well as of
 * ending. LooksMod starts first and LoginMod last: no module's Start can count on the login having
 * been started here.
 */
#include "app/HotUpdateHelper.h"
#include "engine/core/ModuleMgr.h"
#include "sample/hotfix/battle/BattleWatch.h"
#include "sample/hotfix/chat/ChatMod.h"
#include "sample/hotfix/cities/CitiesMod.h"
#include "sample/hotfix/debug/GmMod.h"
#include "sample/hotfix/heads/HeadsMod.h"
#include "sample/hotfix/home/HomeMod.h"
#include "sample/hotfix/login/LoginMod.h"
#include "sample/hotfix/looks/LooksMod.h"
#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/settings/SettingsMod.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "sample/hotfix/sound/SoundMod.h"
#include "sample/hotfix/touch/SecondTap.h"
#include "sample/hotfix/town/TownMod.h"
#include "sample/hotfix/world/WorldMod.h"

namespace SlgGame::Hotfix {

class ZarnGameMain : public GameHotUpdate::HotUpdateEntry {
  DESCRIBE_AS("SlgGame.Hotfix.ZarnGameMain", ZarnGameMain, GameHotUpdate::HotUpdateEntry)

 public:
  void Init(VlkGame::ModuleMgr& modules) override {
    // A restart ends them in this order: the login goes last, as its tables serve the others to their end.
    for (VlkGame::VlkModule* module : std::initializer_list<VlkGame::VlkModule*>{
             &LooksMod::Inst(), &WorldMod::Inst(), &TownMod::Inst(), &ShowcaseMod::Inst(), &SoundMod::Inst(), &MapMod::Inst(),
             &GmMod::Inst(), &HeadsMod::Inst(), &CitiesMod::Inst(), &HomeMod::Inst(), &BattleWatch::Inst(), &ChatMod::Inst(),
             &SettingsMod::Inst(), &SecondTap::Inst(), &LoginMod::Inst()}) {
      // Added before it starts, so the manager already has the module when its Start runs. The
      // next module is added after that.
      modules.AddModule(module);
      module->Start();
    }
  }
};
REGISTER(ZarnGameMain);

}  // namespace SlgGame::Hotfix
