#pragma once
#include "ui/widgets/tween/TweenTo.h"

namespace host {
class RectTransform;
}

namespace VkGUI {

// The place that the position tweens move: of a canvas object the anchored one, or that in the world; of others the
// local one.
class TweenedPlace {
 public:
  bool worldSpace = false;
  host::Vec3 PlaceOf(const host::Component& tween) const;
  void MoveTo(const host::Component& tween, const host::Vec3& position) const;
};

class TweenPosition : public TweenTo<TweenPosition, host::Vec3>, public TweenedPlace {
  DESCRIBE(TweenPosition, UITweener)

 public:
  host::Vec3 value() override { return PlaceOf(*this); }
  void value(const host::Vec3& position) override { MoveTo(*this, position); }
  void Fields(host::FieldList& f) override;
};

// One axis alone.
class TweenPositionX : public TweenTo<TweenPositionX, float>, public TweenedPlace {
  DESCRIBE(TweenPositionX, UITweener)

 public:
  float value() override { return PlaceOf(*this).x; }
  void value(const float& x) override;
  void Fields(host::FieldList& f) override;
};
class TweenPositionY : public TweenTo<TweenPositionY, float>, public TweenedPlace {
  DESCRIBE(TweenPositionY, UITweener)

 public:
  float value() override { return PlaceOf(*this).y; }
  void value(const float& y) override;
  void Fields(host::FieldList& f) override;
};

// By angles in degrees, as numbers: from 350 to 10 it goes the long way.
class TweenRotation : public TweenTo<TweenRotation, host::Vec3> {
  DESCRIBE(TweenRotation, UITweener)

 public:
  host::Vec3 value() override { return transform()->LocalEulerAngles(); }
  void value(const host::Vec3& angles) override { transform()->LocalEulerAngles(angles); }
  using TweenTo::Begin;
  static TweenRotation* Begin(host::GameObject* go, float duration, const host::Quat& rotation) {
    return Begin(go, duration, host::ToEuler(rotation));
  }

 protected:
  void OnUpdate(float factor, bool isFinished) override { TweenTo::OnUpdate(std::clamp(factor, 0.0f, 1.0f), isFinished); }
};

class TweenScale : public TweenTo<TweenScale, host::Vec3> {
  DESCRIBE(TweenScale, UITweener)

 public:
  TweenScale() { from = to = host::Vec3(1); }
  bool updateTable = false;  // for the owner
  host::Vec3 value() override { return transform()->LocalScale(); }
  void value(const host::Vec3& scale) override { transform()->LocalScale(scale); }
};

// Place, rotation and scale towards those of another object.
class TweenTransform : public UITweener {
  DESCRIBE(TweenTransform, UITweener)

 public:
  Ref<host::Transform> from, to;  // where `from` is none it begins where the object was at the run's first step
  bool parentWhenFinished = false;

  static TweenTransform* Begin(host::GameObject* go, float duration, host::Transform* to) {
    return Begin(go, duration, nullptr, to);
  }
  static TweenTransform* Begin(host::GameObject* go, float duration, host::Transform* from, host::Transform* to);
  void Fields(host::FieldList& f) override;

 protected:
  void OnUpdate(float factor, bool isFinished) override;

 private:
  host::Vec3 position_{0}, scale_{1};
  host::Quat rotation_{1, 0, 0, 0};
  bool known_ = false;
};

}  // namespace VkGUI
