#pragma once
// The game as the engine's root sees it. From engine-ready on it brings the content up to date, loads patches, starts the
// game's modules in their fixed order and hands over to the game's start-up; a restart within the process runs all of that
// again. Main thread only.
#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/core/STTask.h"
#include "engine/core/VlkRoot.h"
#include "host/base/Action.h"
#include "host/base/Ref.h"

namespace VlkGame {
class VlkModule;
}

namespace SlgGame {

class ZarnApplication : public Velkin::IApplication, public host::Tracked {
 public:
  ZarnApplication();
  ~ZarnApplication() override;

  Velkin::IVlkRoot* Start() override;  // none, with an entry in the important log, where the engine can't start
  void OnEngineReady() override;       // waits for the launch video, which calls it again
  void Update() override;
  void LateUpdate() override;
  void FixedUpdate() override;
  void OnApplicationQuit() override;

  int LastFPS() const override { return lastFPS; }
  void LastFPS(int fps) override { lastFPS = fps; }

  // Only errors are worth a line.
  void DoLog(const std::string&, const Texts&) override {}
  void DoLogWarning(const std::string&, const Texts&) override {}
  void DoLogError(const std::string& format, const Texts& param) override;

  // The steps from engine-ready on, in their order.
  void DecompressPatch();
  STTask<> InitResource();
  static void UnloadPatch();
  static void LoadPatch();
  void InitializeEngine();  // frames reach the modules from now on
  void LaunchModules();

  // True when all these bundles of sounds or films are on the device; fetches those that aren't.
  static bool CheckAudioResDownload(const std::unordered_set<std::string>& bundleNames);

 private:
  void UpdateAgain();
  STTask<> UpdateContent();
  void InitAudio();
  void CountFrame();

  Velkin::IVlkRoot* root = nullptr;
  std::vector<std::unique_ptr<VlkGame::VlkModule>> ownModules_;  // those made anew for each launch
  int frameCount = 0, lastFPS = 0;
  double lastFrameTime = 0;
  bool _engineReady = false, starting_ = false;
};

}  // namespace SlgGame
