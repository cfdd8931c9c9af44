#pragma once
#include <string>

namespace VlkGame {

// A part of the game that lives as long as the program, reached through its own Inst(): started once, updated at its
// own pace, disposed at quit and restart.
class VlkModule {
 public:
  virtual ~VlkModule() = default;

  virtual void Start() {}
  virtual void Update() {}
  virtual void LateUpdate() {}   // only in frames in which Update ran
  virtual void FixedUpdate() {}  // only with EnableFixedUpdated
  virtual void Dispose() {}
  virtual void Clear(int /*mode*/) {}  // drops game data, for the reason given by SlgGame::ClearMode
  // Whether it takes part in the passes at all; asked when it is added.
  virtual bool NeedUpdate() const { return false; }

  // A disabled module gets no passes. Switching on fails in game states that the module doesn't accept.
  bool Enable() const { return enable_; }
  void Enable(bool enable);
  // The game entered another state: the module is on from now on where that state accepts it.
  virtual void OnStateChange() { Enable(true); }
  void NoticeStateChange() { stateChange_ = true; }

  // The class's full name unless a name was set.
  const std::string& Name();

  float UpdateInterval() const { return updateInterval_; }  // least seconds of real time between two updates
  void UpdateInterval(float seconds) { updateInterval_ = seconds; }
  float LastUpdateTime() const { return lastUpdateTime_; }
  void LastUpdateTime(float time) { lastUpdateTime_ = time; }
  bool CurrentFrameUpdated() const { return currentFrameUpdated_; }
  void CurrentFrameUpdated(bool updated) { currentFrameUpdated_ = updated; }
  bool EnableFixedUpdated() const { return enableFixedUpdated_; }
  void EnableFixedUpdated(bool enable) { enableFixedUpdated_ = enable; }

 protected:
  virtual void SetEnable(bool enable) { enable_ = enable; }
  virtual bool EnableInCurrentState() const { return true; }
  void Name(std::string name) { name_ = std::move(name); }

 private:
  std::string name_;
  float updateInterval_ = 0, lastUpdateTime_ = 0;
  bool enable_ = true, currentFrameUpdated_ = false, enableFixedUpdated_ = false, stateChange_ = false;
};

using IModule = VlkModule;

}  // namespace VlkGame
