#pragma once
#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "resources/preload/PreloadItems.h"

namespace SlgGame::Preload {

// Things to load ahead of need: set limits and callbacks, add the items, and hand the pack to PreLoadMod. What it loaded
// stays for a while after the last item came.
class PreloadPack {
 public:
  enum class State { None, Loading, LoadComplete, Pause };
  static constexpr int MaxSyncItemTime = 30;  // milliseconds a frame

  explicit PreloadPack(std::string name = {}) : PackName(std::move(name)) {}

  std::string PackName;
  float MaxTime = std::numeric_limits<float>::max();  // seconds for loading
  float LifeTime = 300;                               // seconds from then on
  Func<void> OnComplete, OnTimeout;
  Func<void, float> OnProgress;

  void AddItem(std::shared_ptr<IPreloadItem> item);
  // Once a frame; true when everything was released.
  bool Update();
  // Its steps.
  void StartLoad();
  bool CheckTimeout();  // tells OnTimeout
  bool CheckRelease();  // releases
  float GetProgress() const { return _progress; }
  void Release();
  void Pause();  // its time runs on
  void Resume();

 private:
  void UpdateLoading();
  void Complete();

  State state = State::None;
  std::vector<std::shared_ptr<IPreloadItem>> _asyncList, _syncList;
  float _progress = 0;
  double _startTime = 0, _completeTime = 0;
};

}  // namespace SlgGame::Preload
