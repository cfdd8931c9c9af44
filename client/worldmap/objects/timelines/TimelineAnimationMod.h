#pragma once
#include <memory>

#include "engine/core/VlkModule.h"
#include "host/base/Action.h"
#include "host/base/Math.h"
#include "worldmap/scene/pools/IndexedList.h"

namespace SlgGame {

// Plays timelines on the world map, and hides them while that is seen from far. It also tells the story and the map the player's
// race and colour.
class TimelineAnimationMod : public VlkGame::VlkModule {
 public:
  static constexpr const char* IntelligenceRescueTrackName = "IntelligenceRescueTimeMachine";
  static TimelineAnimationMod& Inst();

  // Of a template with a director. Calls back once with the handle, at the end or when it can't be played; it stays on the map
  // until it is stopped. Handles are used again.
  int32_t Play(const std::string& assetName, Action<int32_t> finishCallBack, const host::Vec3& pos, const host::Quat& rot);
  void Stop(int32_t& handle);  // without calling back; the handle becomes 0
  // Lets the first clip of that track go on, now or once it has loaded.
  void ResumeIntelligenceRescue(int32_t handle);

  void Start() override;
  bool NeedUpdate() const override { return true; }
  void Update() override;
  void Clear(int mode) override;
  void Dispose() override;

 private:
  class TimelineAnimation;
  void Wire(bool on);
  void OnLodChanged(int lod);

  Velkin::BigSceneFx::IndexedList<std::shared_ptr<TimelineAnimation>> _animList{32};
};

}  // namespace SlgGame
