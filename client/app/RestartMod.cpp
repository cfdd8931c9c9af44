/*
 * Takes the running game down and starts it again, spread over several frames. Entering the state
 * RESTART shows the launch screen and queues RestartGame, which picks the way. The way within the
 * process goes from TryInGameRestart through WaitFrame to Finish, which hands over to the
 * application's OnEngineReady. An exception in either half ends in the native restart, so a
 * half-dismantled game is not played on.
 */
#include "app/RestartMod.h"

#include "app/GameMain.h"
#include "army/managers/BattleSystem.h"
#include "audio/manager/CriwareAudioManager.h"
#include "config/CommonParam.h"
#include "config/TableManager.h"
#include "engine/core/AtRestart.h"
#include "engine/core/D.h"
#include "engine/core/ModuleMgr.h"
#include "engine/core/VlkRoot.h"
#include "engine/core/facade/Common.h"
#include "facade/Game.h"
#include "game/GameState.h"
#include "game/launch/ResSyncLoading.h"
#include "host/entities/BufferHeap.h"
#include "localization/LocalizationMod.h"
#include "platform/SDKUtils.h"
#include "resources/GameConfig.h"
#include "resources/ResourceManagerExtensions.h"
#include "resources/update/ResSyncLogic.h"
#include "ui/framework/UILogicFact.h"
#include "ui/widgets/images/UIAtlasManager.h"
#include "util/pools/AllObjectPool.h"
#include "worldmap/objects/kinds/monster/TableMonsterEx.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/view/visuals/GameObjectPool.h"

using VlkGame::D;
using VlkGame::Facade::Common;

namespace SlgGame {

RestartMod& RestartMod::Inst() {
  static auto* inst = new RestartMod;
  return *inst;
}

// The restart waits for the next frame because this runs inside a module, and the modules are
// about to be disposed.
void RestartMod::OnStateChange() {
  if (GameState::CurrentState() != GameState::RESTART) return;
  ShowLaunchScreen();
  Common::External::NextFrameOnce(&RestartMod::RestartGame);
}

void RestartMod::ShowLaunchScreen() {
  ResSyncLoading::PreloadUI();
  if (GameMain* main = GameMain::Inst(); main && main->resSync) main->resSync->Begin();  // or it would stay without a word
}

void RestartMod::RestartGame() {
  // A frame has passed since the request, and the state may have changed in it.
  if (GameState::CurrentState() != GameState::RESTART) {
    D::Error("[RestartMod.RestartGame] invalid state: " + GameState::CurrentStateName());
    return;
  }
  Facade::Game::ShowLaunch(LocalizationMod::Inst().GetStaticText("tips_loading"), 0, 1);
  if (GameConfig::INGAME_RESTART) TryInGameRestart();
  else TryNativeRestart();
}

void RestartMod::TryNativeRestart() { ZarnThird::SDKUtils::Inst().ExitGame(true); }

void RestartMod::TryInGameRestart() {
  try {
    VlkGame::ModuleMgr::Inst().Dispose();
    VlkGame::UILogicFact::Dispose();
    if (auto* audio = Velkin::Criware::CriwareAudioManager::Instance()) audio->Dispose();
    TableMain::TableUtil::TableManager::Clear();
    TableMonsterEx::Clear();
    if (auto* armies = ECS::Zarn::BattleSystem::Inst()) armies->Release();
    if (auto* map = Velkin::BigSceneFx::BigSceneFxExtensions::GetBigSceneFx(Velkin::Vlk::Root())) map->Dispose();
    Utils::AllObjectPool::Clear();
    CommonParamUtil::Clear();
    // Queued last: if a step above throws, Finish never comes and the native restart takes over.
    Common::External::NextFrameOnce(&RestartMod::WaitFrame);
  } catch (...) {
    D::Error("[RestartMod.TryInGameRestart] ex: " + host::ExceptionText());
    TryNativeRestart();
  }
}

// What the modules let go is destroyed at the end of this frame.
void RestartMod::WaitFrame() { Common::External::NextFrameOnce(&RestartMod::Finish); }

// Runs after the destroyed objects are gone, and gives back the content they used before the new
// start loads its own.
void RestartMod::Finish() {
  try {
    // Nothing is left that uses the old content.
    Velkin::BigSceneFx::View::GameObjectPool::Dispose();
    UIAtlasManager::GetInstance().OnEnterScene();
    VlkGame::AtRestart::RenewAll();
    host::entities::BufferHeap::FreeSpare();
    GameMain* main = GameMain::Inst();
    if (auto* resources = Velkin::Resources::ResourceManagerExtensions::GetResourceManager(main ? main->root : nullptr))
      resources->ClearAll();
    // Drops what is still queued for the next frame from the old game. This must come before
    // OnEngineReady, which may queue steps of the new one.
    Common::External::NextFrameExecute = nullptr;
    // The application object is kept and only told to begin again.
    if (main && main->app) main->app->OnEngineReady();
  } catch (...) {
    D::Error("[RestartMod.TryInGameRestart.finalStep] ex: " + host::ExceptionText());
    TryNativeRestart();
  }
}

}  // namespace SlgGame
