#pragma once
#include "host/base/AnimationCurve.h"
#include "host/objects/GameObject.h"
#include "ui/widgets/tween/EaseType.h"
#include "ui/widgets/tween/EventDelegate.h"

namespace VkGUI {

namespace AnimationOrTween {
enum class Direction { Reverse = -1, Toggle = 0, Forward = 1 };
}

// Base of the motions on screens. While it is enabled, time moves a factor between 0 and 1; its kind makes a place, a
// colour or something else of it. TweenAlpha::Begin(object, 0.3f, 0) and the like start one on any object.
class UITweener : public host::Component {
  DESCRIBE(UITweener, host::Component)

 public:
  // Those from OnShow on run once; they say on which occasion the screen plays them. ListShow and ListHide go on until
  // somebody stops them.
  enum class Style {
    Once,
    Loop,
    PingPong,
    OnShow,
    OnHide,
    OnPress,
    ControlShow,
    ControlHide,
    ListShow,
    ListHide,
    ListItemRemove,
  };

  // The one whose finished callbacks are running.
  static UITweener* current;

  EaseType easeType = EaseType::linear;
  Style style = Style::Once;
  float AddSpeed = 1;
  // Shapes what the ease gives, and keeps it between its ends: without keys an ease may go beyond.
  host::AnimationCurve animationCurve = host::AnimationCurve::Line();
  bool ignoreTimeScale = false;
  float delay = 0, staticDelay = 0;  // before it moves, together
  float duration = 1;
  int tweenGroup = 0;          // 0 is for Begin
  bool steeperCurves = false;  // for the kinds
  bool isSkip = false;         // stopped
  EventDelegate::List onFinished;

  void Play(bool forward = true);
  void PlayForward() { Play(true); }
  void PlayReverse() { Play(false); }
  void Toggle();
  void ResetToBeginning();  // of its direction
  virtual void ResetToEnding();
  void ResetAndPlayForward();
  void ResetAndPlayReverse();
  // A stopped tween stands still, played or not, until it is reset.
  void Stop() { isSkip = true; }
  virtual void StopToEnd() { Stop(); }
  void ResetToEnd();  // shows the end and stops
  void Sample(float factor, bool isFinished);
  // Waits anew; one that moves already starts anew.
  void SetDelayTimeAdd();

  float amountPerDelta();  // a second
  float tweenFactor() const { return factor_; }
  void tweenFactor(float factor) { factor_ = std::clamp(factor, 0.0f, 1.0f); }
  AnimationOrTween::Direction direction() {
    return amountPerDelta() < 0 ? AnimationOrTween::Direction::Reverse : AnimationOrTween::Direction::Forward;
  }
  float delayTotal() const { return delay + staticDelay; }

  // Once a run, when the delay is over.
  void AddDelayStartEvent(Func<void> action) { onDelayStart_ += std::move(action); }
  void ClearDelayStartEvent() { onDelayStart_ = nullptr; }

  void SetOnFinished(EventDelegate callback);
  void SetOnFinished(EventDelegate::Callback callback) { SetOnFinished(EventDelegate(std::move(callback))); }
  void AddOnFinished(EventDelegate callback);
  void AddOnFinished(EventDelegate::Callback callback, bool removeAfterExecute = false) {
    AddOnFinished(EventDelegate(std::move(callback), removeAfterExecute));
  }
  void RemoveOnFinished(const EventDelegate& callback);
  void RemoveOnFinished(EventDelegate::Callback callback) { RemoveOnFinished(EventDelegate(std::move(callback))); }
  void ClearOnFinish();

  virtual void SetStartToCurrentValue() {}
  virtual void SetEndToCurrentValue() {}

  // Takes the object's tween of that kind, or adds one, and plays it forward from the start.
  template <class T>
  static T* Begin(host::GameObject* go, float duration, T* candidate = nullptr) {
    T* tween = candidate ? candidate : go->GetComponent<T>();
    if (tween && tween->tweenGroup != 0) {
      tween = nullptr;
      for (T* other : go->GetComponents<T>())
        if (!tween && other->tweenGroup == 0) tween = other;
    }
    if (!tween) tween = go->AddComponent<T>();
    tween->Restart(duration);
    return tween;
  }

  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override { Step(); }
  void Update() override { Step(); }
  void OnDisable() override { started_ = false; }
  void OnCopied(const host::Copies& copies) override;
  // Shows a shaped factor.
  virtual void OnUpdate(float factor, bool isFinished) = 0;
  // A tween without a duration is at its end at once. For those who set the values after Begin.
  void EndWithoutDuration();

 private:
  void Restart(float duration);
  void Step();
  void Finish();
  void RunFinished();

  EventDelegate::List running_;  // the finished callbacks, while they run
  Action<> onDelayStart_;
  double startTime_ = 0;
  float knownDuration_ = 0, amountPerDelta_ = 1000, factor_ = 0;
  bool started_ = false, delayOver_ = false;
};

}  // namespace VkGUI
