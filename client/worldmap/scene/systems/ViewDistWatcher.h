#pragma once
#include <vector>

#include "host/base/Action.h"
#include "worldmap/scene/systems/SystemBase.h"

namespace Velkin::BigSceneFx {

// Tells when the view distance crosses a threshold. Thresholds that agree up to their tenths are one, the first given.
class ViewDistWatcher : public SystemBase {
 public:
  // 1 above the threshold, else 0; the threshold; whether this is the call that was asked for when registering.
  using Callback = Func<void, int, float, bool>;

  static ViewDistWatcher& Inst();

  // `callbackNow` calls at once, if a frame has passed since the threshold was first registered.
  void RegisterEventHandler(float threshold, Callback callback, bool callbackNow);
  void UnRegisterEventHandler(float threshold, const Callback& callback);
  int TotalHandlerCount() const;
  // Changes when a map goes, and with it all that was registered.
  int Round() const { return round_; }
  float CurrentViewDist() const;

  void Initialize(class Scene* scene, const SceneInitParam& para) override;
  void Update() override;
  bool CheckNeedUpdata(float lastUpdateTime) override { return !_eventGroups.empty(); }
  void Clear() override {
    _eventGroups.clear();
    ++round_;
  }
  void Dispose() override {
    Clear();
    SystemBase::Dispose();
  }

 private:
  struct EventGroup {
    int groupKey;
    float threshold;
    int currentState = -1;
    Action<int, float, bool> callbacks;
  };
  ViewDistWatcher() = default;
  EventGroup* Find(float threshold);

  std::vector<EventGroup> _eventGroups;
  int round_ = 1;
};

}  // namespace Velkin::BigSceneFx
