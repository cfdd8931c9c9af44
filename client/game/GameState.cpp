/*
 * Keeps the state of the game and passes its changes on to the modules. EnterState stores the new
 * state and schedules OnStateChanged for the next frame, which reads the state as it is by then.
 * Clearing and disposing walk the modules in the same guarded way but at once.
 */
#include "game/GameState.h"

#include "engine/core/AtRestart.h"
#include "engine/core/D.h"
#include "engine/core/ModuleMgr.h"
#include "engine/core/facade/Common.h"
#include "facade/Game.h"
#include "platform/LogEventKey.h"
#include "render/quality/GraphicsSettingMod.h"
#include "util/D2.h"

using VlkGame::Facade::Common;

namespace SlgGame {
namespace {

// Each module by itself: one that throws takes nothing from the others.
template <class Call>
void ForEachModule(Call call) {
  auto& modules = VlkGame::ModuleMgr::Inst();
  auto& all = modules.AllMods();
  // The count is taken beforehand, so modules added during the walk are not called; the second
  // test covers a list that shrinks.
  for (size_t i = 0, count = all.size(); i < count && i < all.size();) {
    VlkGame::IModule* module = all[i];
    try {
      call(*module);
    } catch (...) {
      VlkGame::D::Error("[GameState] {0} , Exception:{1}", module->Name(), host::ExceptionText());
    }
    // If a module removes itself, the next one slides into its place, so the index stays. When b
    // leaves a, b, c, index 1 is c and is called next.
    if (modules.IsAt(i, module)) ++i;
  }
}

}  // namespace

int GameState::currentState_ = NONE;
EHomeState GameState::homeState_ = EHomeState::OutHome;
ESceneState GameState::sceneState_ = ESceneState::Noraml;
static const VlkGame::AtRestart renewState([] {
  GameState::HomeState(EHomeState::OutHome);
  GameState::SceneState(ESceneState::Noraml);
  GameState::EnterState(GameState::RESTART);  // however it came about: the new start's first state is a change
});

std::string GameState::GetStateName(int state) {
  switch (state) {
    case NONE: return "None";
    case RESTART: return "RESTART";
    case RESSYNC: return "RESSYNC";
    case PreLOADING: return "PreLOADING";
    case LOADING: return "LOADING";
    case LOGIN: return "LOGIN";
    case CREATE_ROLE: return "CREATE_ROLE";
    case ENTERING_MAP: return "ENTERING_MAP";
    case NORMAL: return "NORMAL";
    case RECONNECT: return "RECONNECT";
    case QUIT: return "QUIT";
    default: return "Unknown";
  }
}

bool GameState::EnterState(int state) {
  if (state == currentState_) return true;
  D2::LogImportant("GameState Changed: " + CurrentStateName() + " -> " + GetStateName(state));
  currentState_ = state;
  // LOADING followed by NORMAL within one frame is heard as NORMAL alone.
  Common::External::NextFrameOnce(&GameState::OnStateChanged);
  return true;
}

void GameState::OnStateChanged() {
  D2::LogImportant("OnStateChanged: " + CurrentStateName());
  // Read once, since a module may enter another state during the walk and the two log events must
  // stay a pair.
  bool login = currentState_ == LOGIN;
  if (login) Facade::Game::TraceEventLog(Analytics::LogEventKey::loginEnterLoginUI_Pre4);
  ForEachModule([](VlkGame::IModule& module) {
    // Modules of other kinds have no OnStateChange and are passed over.
    if (auto* follower = dynamic_cast<VlkGame::VlkModule*>(&module)) follower->OnStateChange();
  });
  if (login) Facade::Game::TraceEventLog(Analytics::LogEventKey::loginEnterLoginUI_Pre5);
}

void GameState::HomeState(EHomeState state) {
  // Spares the update of the shadow distance when nothing changes.
  if (state == homeState_) return;
  homeState_ = state;
  GraphicsSettingMod::Inst().UpdateShadowDistanceNextFrame();
}

void GameState::ClearAllModule(int clearMode) {
  D2::LogImportant("GameState.ClearAllModule");
  ForEachModule([=](VlkGame::IModule& module) { module.Clear(clearMode); });
}

void GameState::DisposeAllModule() {
  D2::LogImportant("GameState.DisposeAllModule");
  ForEachModule([](VlkGame::IModule& module) { module.Dispose(); });
}

}  // namespace SlgGame
