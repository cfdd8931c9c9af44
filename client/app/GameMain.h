#pragma once
// Drives the game: once a frame the engine's root and through it all else. Turns what the phone tells into the hooks of
// SlgGame::Facade::Game, and ends the game in order. Lives from the first scene to the end of the program.
#include <memory>
#include <set>
#include <string>

#include "engine/core/STTask.h"
#include "host/device/Device.h"
#include "host/device/Screen.h"
#include "host/objects/Component.h"

namespace host {
class Scene;
}
namespace Velkin {
class IApplication;
class VlkRoot;
}  // namespace Velkin

namespace SlgGame {

class AdditionalResourceLogic;
class ResSyncLogic;

class GameMain : public host::Component {
  DESCRIBE_AS("SlgGame.GameMain", GameMain, host::Component)

 public:
  GameMain();
  ~GameMain() override;
  static GameMain* Inst();  // none before the start-up object wakes

  Velkin::VlkRoot* root = nullptr;
  std::unique_ptr<Velkin::IApplication> app;
  std::unique_ptr<ResSyncLogic> resSync;
  std::unique_ptr<AdditionalResourceLogic> additionalSync;
  std::set<std::string> components;  // class names that the hot-update half wants listed in components.txt at the end
  bool ApplicationPaused = false;
  Ref<host::GameObject> IngameConsole, InspectorRoot;  // in debug mode, where the package has them

  Velkin::VlkRoot* Root() const { return root; }
  void Root(Velkin::VlkRoot* value) { root = value; }
  Velkin::IApplication* App() const { return app.get(); }
  void App(std::unique_ptr<Velkin::IApplication> value);
  ResSyncLogic* ResSync() const { return resSync.get(); }
  void ResSync(std::unique_ptr<ResSyncLogic> value);
  AdditionalResourceLogic* AdditionalSync() const { return additionalSync.get(); }
  void AdditionalSync(std::unique_ptr<AdditionalResourceLogic> value);

  int FPS() const;

  // For any thread: all but the main one get what held when the frame began.
  static int SafeFrameCount();
  static float SafeRealTimeSinceStartup();
  static float SafeTime();
  static host::SystemLanguage SafeSystemLanguage();

  // A packaged or local file, wherever the device keeps it. The task fails where it can't be read.
  static STTask<std::string> GetBytes(std::string url);
  static STTask<std::string> GetText(std::string url);

  static void GameQuit();
  // Only from the login on; anywhere else the application starts anew instead.
  static void RestartGame();

  void OnActiveSceneChanged(host::Scene* before, host::Scene* now);
  void OnLowMemory();

 protected:
  unsigned Passes() const override { return host::kUpdate | host::kLateUpdate | host::kFixedUpdate; }
  void Awake() override;
  void Update() override;
  void LateUpdate() override;
  void FixedUpdate() override;
  void OnDestroy() override;

 private:
  void OnApplicationFocus(bool focus);
  void OnApplicationPause(bool pause);
  void OnApplicationQuit();
  void WriteComponents() const;

  int screenWidth_ = -1, screenHeight_ = -1, lastTouchCount_ = 0;
  host::ScreenOrientation orientation_ = host::ScreenOrientation::Unknown;
};

}  // namespace SlgGame
