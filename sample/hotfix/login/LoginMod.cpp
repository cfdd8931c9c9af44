/*
 * Brings the game from its start to the list of servers and from there into the world.
 * OnStateChange leads through the states: PreLOADING opens the configuration database and goes on
 * to LOADING, that goes on to LOGIN, and LOGIN shows the list and builds the town. Enter then
 * closes the screens and hands the chosen server's name to WorldMod. Dispose takes back the error
 * handler that Start has added and closes the database.
 */
#include "sample/hotfix/login/LoginMod.h"

#include "config/TableManager.h"
#include "data/SQLiteHelper.h"
#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "facade/Game.h"
#include "facade/Localize.h"
#include "game/GameState.h"
#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "resources/TheResources.h"
#include "resources/update/AdditionalResourceLogic.h"
#include "sample/hotfix/login/ConfirmUI.h"
#include "sample/hotfix/showcase/Showcase.h"
#include "sample/hotfix/town/TownMod.h"
#include "sample/hotfix/world/WorldMod.h"
#include "ui/framework/facade/UI.h"
#include "util/D2.h"

using Velkin::Resources::Standard::NetErrorType;
using VlkGame::D;
using VlkGame::Facade::UI;
using ZSqlite::SQLiteHelper;

namespace SlgGame::Hotfix {

LoginMod& LoginMod::Inst() {
  static LoginMod inst;
  return inst;
}

void LoginMod::Start() {
  entersByItself = true;
  servers_ = MakeServers(3'000);
  Facade::Game::OnAdditionalDownloadError += {this, &LoginMod::TryOptionalContentAgain};
  if (auto* optional = AdditionalResourceLogic::Instance)
    optional->OnReadyToDownload = [optional](bool fits) {
      if (fits) optional->BeginDownload(nullptr, false);
    };
}

void LoginMod::Dispose() {
  Facade::Game::OnAdditionalDownloadError -= {this, &LoginMod::TryOptionalContentAgain};
  TableMain::TableUtil::TableManager::Clear();
  if (SQLiteHelper::Instance()) SQLiteHelper::Instance()->CloseSql();
  servers_.clear();
}

// The map's rocks and ruins wait for it, so it isn't given up.
void LoginMod::TryOptionalContentAgain(const std::string&, NetErrorType, const Func<void>& retry) {
  constexpr float kPause = 10;
  // The timer fires after this call has returned, so retry is captured by value. Instance is
  // looked up again then, since it may have gone in the meantime.
  VlkGame::TimerMod::SetTimeout(
      [retry] {
        if (auto* optional = AdditionalResourceLogic::Instance) optional->Pause(false);
        retry();
      },
      kPause);
}

void LoginMod::OnStateChange() {
  VlkModule::OnStateChange();
  // One chain of else, so a call takes one step only, though the first two branches change the
  // very state that is tested.
  if (GameState::CurrentState() == GameState::PreLOADING) {
    LoadData();
    GameState::EnterState(GameState::LOADING);
  } else if (GameState::CurrentState() == GameState::LOADING) {
    D2::LaunchOverTime = host::Clock::Coarse(host::Clock::RealTime());
    GameState::EnterState(GameState::LOGIN);
  } else if (GameState::CurrentState() == GameState::LOGIN) {
    Facade::Game::OnResSyncLoadingComplete();
    Facade::Game::HideAllResSyncLoading();
    UI::ShowUI(ServerListName);
    TownMod::Inst().Build();
  }
}

void LoginMod::LoadData() {
  // What an update has brought, or else what the game was shipped with. A copy in memory: neither is ever written to.
  SQLiteHelper::Initialize(
      host::Folders::FilePath(Velkin::Resources::TheResources()->GetRawFilePath("config.db")), nullptr,
      [](const std::string& text) { D::Error("[Config] {0}", text); }, true);
  // Whatever tables were kept from an earlier database are dropped once the new one is open, and
  // before the language is set up.
  TableMain::TableUtil::TableManager::Clear();
  Facade::Localize::OnLangInited();
}

void LoginMod::Enter(const ServerInfo& server) {
  // Who taps with two fingers has the dialog over a show-case, or the menu beside it.
  if (ShowcaseMod::Inst().IsOpen()) ShowcaseMod::Inst().Leave();
  // All three are hidden without asking which of them are open, and the world is entered only
  // after that.
  for (const char* screen : {ShowcaseMod::MenuName, Question::ScreenName, ServerListName}) UI::HideUI(screen);
  WorldMod::Inst().Enter(server.name);
}

}  // namespace SlgGame::Hotfix
