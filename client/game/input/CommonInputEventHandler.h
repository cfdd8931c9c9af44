/*
 * Holds the state of the tap effect: pool entries that are reused from tap to tap, and flags that
 * follow the loading and the current touch.
 */
#pragma once
#include <array>
#include <string>

#include "engine/core/VlkModule.h"
#include "host/base/Action.h"
#include "host/base/Math.h"
#include "host/objects/GameObject.h"

namespace SlgGame {

// Shows a short effect where a finger taps.
class CommonInputEventHandler : public VlkGame::VlkModule, public host::Tracked {
 public:
  // Start loads by this name and Dispose releases by it, so it must not change in between.
  std::string EffectName = "ui_click_01.prefab";
  float EffectDuration = 1;  // seconds
  int EffectAudioId = 11;
  bool closeTouchEffect = false;
  static constexpr int MaxPoolCount = 5;  // as many at a time

  void PlayClickEffect(const host::Vec3& screenPos);
  void CloseTouchTipsEffect(bool close);

  void Start() override;
  void Update() override;
  void Dispose() override;
  bool NeedUpdate() const override { return !closeTouchEffect; }

 private:
  struct EffectInfo {
    Ref<host::GameObject> go;
    double startTime = 0;
    // Marks the entry as taken; a tap looks for one where this is false.
    bool isShow = false;
  };
  void OnLoaded(const std::string& name, host::Object* asset);

  std::array<EffectInfo, MaxPoolCount> _effectPool;
  bool waits_ = false, loaded_ = false, _isMoved = false;
};

}  // namespace SlgGame
