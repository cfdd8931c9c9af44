#pragma once
// The page of one battle: it watches it live, and plays it again on the stage.
#include <array>
#include <map>
#include <string>

#include "engine/core/VlkModule.h"
#include "facade/Message.h"
#include "host/base/Math.h"

namespace SlgGame {
class ArmyGroup;
}

namespace SlgGame::Hotfix {

class BattleWatch : public VlkGame::VlkModule {
 public:
  static constexpr char ScreenName[] = "UI-Battle.prefab";
  // Where the camera stands. From farther out than view level 2, frames are dropped.
  static constexpr float kOverField = 22, kOverStage = 54;
  static BattleWatch& Inst();
  float Share(const ArmyGroup& battle, bool attackers);  // of that side, that still stands

  struct Page {
    struct Side {
      std::string name;
      int32_t hp = 0;
      float share = 1;
    } attackers, defenders;
    int32_t round = 0, standing = 0, soldiers = 0, tower = 0;  // 0 where there is nothing to tell
    bool replays = false, paused = false, over = false;
    bool waits = false;  // paused until he looks again
  };
  const Page& Shown() const { return page_; }
  bool IsOpen() const { return battleId_ != 0; }

  void Watch(int64_t battleId);
  void Replay();  // from the first round
  void TogglePause();
  void Skip();  // the last rounds play on, also from a pause
  void Leave();

  void Start() override { Wire(true); }
  void Update() override;
  bool NeedUpdate() const override { return true; }
  void Dispose() override {
    Wire(false);
    ClearAll();
    battleId_ = 0;
  }
  void OnStateChange() override;
  void Clear(int mode) override;

 private:
  void Wire(bool on);
  void OnFrame(const Facade::Message::Object& message);
  void OnRound(int32_t cannonFlags);
  void OnTowers(bool rebuilt);
  void OnLiveEnd(int32_t kind);
  void OnReplayEnd() { page_.over = true; }
  void BeginsAnew();
  void OnReport(int32_t kind);
  void EndWatch();
  void ShowAsAnyOther();
  void ClearAll();

  int64_t battleId_ = 0;
  host::Vec3 field_{0};
  int32_t told_ = 0;                                // the server's latest round
  std::map<int64_t, std::array<int32_t, 2>> most_;  // each side's, by battle: a fallen army leaves the total
  Page page_;
};

}  // namespace SlgGame::Hotfix
