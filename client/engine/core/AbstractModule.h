#pragma once
#include <string>

namespace VlkGame {

// A part of the game that lives as long as the program, reached through its own Inst(): started once, updated at its
// own pace, disposed at quit and restart.
class AbstractModule {
 public:
  virtual ~AbstractModule() = default;

  virtual void Start() {}
  virtual void Update() {}
  virtual void LateUpdate() {}   // only in frames in which Update ran
  virtual void FixedUpdate() {}  // only with EnableFixedUpdated
  virtual void Dispose() {}
  virtual void Clear(int /*mode*/) {}  // drops game data, for the reason given by SlgGame::ClearMode
  // Whether it takes part in the passes at all; asked when it is added.
  virtual bool NeedUpdate() const { return false; }

  // A disabled module gets no passes.
  virtual bool Enable() const { return enable_; }
  virtual void Enable(bool enable) {
    if (enable != enable_) SetEnable(enable);
  }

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
  void Name(std::string name) { name_ = std::move(name); }

 private:
  std::string name_;
  float updateInterval_ = 0, lastUpdateTime_ = 0;
  bool enable_ = true, currentFrameUpdated_ = false, enableFixedUpdated_ = false;
};

using IModule = AbstractModule;

}  // namespace VlkGame
