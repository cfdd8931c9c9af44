#pragma once
#include <string>

#include "host/animation/Tween.h"
#include "host/objects/Component.h"

namespace host {

// A tween of its own object as a template sets it up. An object may have several, told apart by their ids.
class TweenComponent : public Component {
  DESCRIBE(TweenComponent, Component)

 public:
  enum class Kind { Move, LocalMove, Rotate, LocalRotate, Scale, Bezier, LocalBezier };

  std::string id;
  Kind kind = Kind::LocalMove;
  EaseType ease = EaseType::easeOutQuad;
  float duration = 1;
  Vec3 endValue{0};
  Vec2 firstControl{0}, secondControl{0};  // of a curve

  // The first with that id on the object; none where there is none.
  static TweenComponent* Find(const GameObject& object, std::string_view id);

  // Starts anew from the settings above, in place of the one that runs.
  Tween Create();
  void Stop() { tween_.Kill(); }
  bool IsPlaying() const { return tween_.IsActive(); }

  void Fields(FieldList& f) override;

 protected:
  void OnDestroyed() override;

 private:
  Tween tween_;
};

}  // namespace host
