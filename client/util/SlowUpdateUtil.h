#pragma once

namespace SlgGame {

// For logic that needs to run only every so often. Ask once a frame.
class SlowUpdateUtil {
 public:
  static constexpr float DEFAULT_FRAME_TIME = 0.066f;

  static void InitFrameTime(float frameTime = DEFAULT_FRAME_TIME) { frameTime_ = frameTime; }  // seconds
  static void SetFrameTimeScale(float scale = 1) { frameTimeScale_ = scale; }
  // True when it is time again.
  static bool CheckNeedUpdateLogic();
  // What that said last.
  static bool IsUpdateFrame() { return isUpdateFrame_; }

 private:
  static float frameTime_, frameTimeScale_;
  static double lastUpdateTime_;
  static bool isUpdateFrame_;
};

}  // namespace SlgGame
