#pragma once
#include <functional>
#include <map>
#include <vector>

#include "engine/core/facade/TimerHooks.h"
#include "host/base/Action.h"
#include "host/base/AnimationCurve.h"
#include "host/base/Math.h"
#include "host/objects/GameObject.h"

namespace host {
class Camera;
}  // namespace host

namespace VkGUI {

class UITweener;

// Time as it passes on the wall, in seconds.
struct RealTime {
  static float time();
  static float deltaTime();
};

// Tweens that play together.
struct TweenGroup {
  std::vector<Ref<UITweener>> Tweens;
  void ResetAndPlayForward();
  void Stop();
};

struct VkGUITools : TimerHooks {
  static Ref<host::Camera> UICamera;  // sees the screens; set by the frame manager

  // Those on the object, by their group ids. `onProcessTweener` sees each first.
  static std::map<int, TweenGroup> GetTweenGroup(host::GameObject* go,
                                                 const std::function<void(int, UITweener*)>& onProcessTweener = {});
  static void ToStart(UITweener& tween);  // also when it was played back last
  // Takes a tween to the point of its way at which its object is already, so that nothing jumps when it plays on from there.
  static void JoinIn(UITweener& tween);
  // "Class/method".
  static std::string GetFuncName(const host::Object* obj, std::string_view method);
  // A copy in the middle of the parent, as large as the template.
  static host::GameObject* AddChild(host::GameObject* parent, const host::GameObject* prefab);

  // An editor's hooks, without effect in the game.
  static void RegisterUndo(host::Object*, std::string_view name) {}
  static void SetDirty(host::Object*) {}

  template <class T>
  static T* AddMissingComponent(host::GameObject* go) {
    return go->GetOrAddComponent<T>();
  }

  // A smooth way through all points, at least two of them. Where the last is the first, it closes smoothly.
  class CRSpline {
   public:
    explicit CRSpline(const std::vector<host::Vec3>& path);
    host::Vec3 Interp(float t) const;  // from 0 to 1

   private:
    std::vector<host::Vec3> points_;  // with one more at each end
  };

  struct AnimationCurveUtil {
    static const host::AnimationCurve PingPong, Line, FastSlow, SlowFast, Spring;
    // Four numbers a key: time, value, in- and out-tangent. No curve, and an error in the log, for other counts.
    static host::AnimationCurve GenerateCurve(const std::vector<float>& keyFrameInfo);
    static std::vector<float> CurveToFloatArray(const host::AnimationCurve& curve);
  };
};

}  // namespace VkGUI
