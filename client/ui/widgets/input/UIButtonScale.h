#pragma once
#include "host/base/Action.h"
#include "host/base/AnimationCurve.h"
#include "host/canvas/PointerEvents.h"
#include "host/objects/Component.h"

namespace host {
class Button;
class Material;
}  // namespace host

namespace VkGUI {

class TweenScale;

// A pressed button grows, and lights up where that is wanted.
class UIButtonScale : public host::Component, public host::IPointerDownHandler, public host::IPointerUpHandler {
  DESCRIBE(UIButtonScale, host::Component)

 public:
  static int clickSound, clickGraySound;

  Ref<host::Transform> tweenTarget;  // its own unless set
  // Times the object's own scale.
  host::Vec3 normalState{1}, pressedState{1.1f};
  float NormalToPressedDuration = 0.05f, PressedToNormalDuration = 0.05f;
  host::AnimationCurve NormalToPressedCurve = host::AnimationCurve::Line(), PressedToNormalCurve = host::AnimationCurve::Line();
  bool CanChangeColor = false;
  bool ChangeAllBtnImgs = false;  // lights up every image below, too
  host::Color ChangeColor;
  float ChangeColorIndentity = 2;
  float NormalToPressedColorSpeed = 10, PressedToNormalColorSpeed = 10;  // fades a second
  bool IsGray = false;                                                   // which of the two sounds
  bool IsDisableSound = true;
  bool HavePressed = false;  // and not let go

  // Takes the image's material anew, after somebody gave it another one.
  void ChangeBtnColor();
  void Scale(const host::Vec3& to);  // as at a press
  void PlayOnPointUpEffect();
  void CrossFade(const host::Color& from, const host::Color& to, float speed);

  void OnPointerDown(host::PointerEventData& data) override;
  void OnPointerUp(host::PointerEventData& data) override;
  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override;
  void Start() override;
  void OnDisable() override;
  void OnDestroy() override;
  void OnCopied(const host::Copies& copies) override;

 private:
  void Scale(const host::Vec3& to, float duration, const host::AnimationCurve& curve);
  void FadeTo(const host::Color& to, float speed);
  host::Routine Fade(host::Color from, host::Color to, float speed);

  bool fitted_ = false;  // the states hold the object's scale, also in its clones
  Ref<host::Button> button_;
  Ref<TweenScale> tween_;
  Ref<host::Material> light_, ownLight_;  // what is lit, and the copy made for it
  host::Color pressedColor_;
  host::RoutineHandle fade_;
  std::optional<host::Color> fadesTo_;  // while it fades
};

}  // namespace VkGUI
