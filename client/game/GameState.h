#pragma once
// What the game as a whole is doing. A change counts at once; every module hears of it in the next frame, once, however
// many changes there were. Main thread only.
#include <cstdint>
#include <string>

namespace SlgGame {

enum class EHomeState : int32_t { None, InHome, OutHome, EnteringHome, ExitingHome };
enum class ESceneState : int32_t { None = 0, Noraml = 1, KillSoldier = 3, BloodBattle = 4, LeagueDuel = 5, CSRoyalCity = 6 };

class GameState {
 public:
  static constexpr int NONE = 0, RESTART = 5, RESSYNC = 10, PreLOADING = 15, LOADING = 20, LOGIN = 30, CREATE_ROLE = 40,
                       ENTERING_MAP = 45, NORMAL = 50, RECONNECT = 60, QUIT = 90;

  static int CurrentState() { return currentState_; }
  static std::string CurrentStateName() { return GetStateName(currentState_); }
  static std::string GetStateName(int state);
  static bool EnterState(int state);
  static void OnStateChanged();  // tells the modules; EnterState schedules it

  static EHomeState HomeState() { return homeState_; }
  static void HomeState(EHomeState state);
  static ESceneState SceneState() { return sceneState_; }
  static void SceneState(ESceneState state) { sceneState_ = state; }

  // For the hot-update half.
  static void ClearAllModule(int clearMode);
  static void DisposeAllModule();

 private:
  static int currentState_;
  static EHomeState homeState_;
  static ESceneState sceneState_;
};

}  // namespace SlgGame
