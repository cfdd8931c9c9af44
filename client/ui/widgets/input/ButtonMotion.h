#pragma once
#include "host/base/Action.h"
#include "host/canvas/PointerEvents.h"
#include "host/objects/GameObject.h"

namespace VkGUI {

class UITweener;

// A click switches another object on or off.
class UIButtonActivate : public host::Component, public host::IPointerClickHandler {
  DESCRIBE(UIButtonActivate, host::Component)

 public:
  Ref<host::GameObject> target;
  bool state = true;
  void OnPointerClick(host::PointerEventData& data) override;
  void Fields(host::FieldList& f) override;
};

// Base of those that move something while the pointer is over the object, and while it is pressed.
class ButtonMotion : public host::Component,
                     public host::IPointerEnterHandler,
                     public host::IPointerExitHandler,
                     public host::IPointerDownHandler,
                     public host::IPointerUpHandler {
 public:
  Ref<host::Transform> tweenTarget;  // its own unless set
  host::Vec3 hover{0}, pressed{0};
  float duration = 0.2f;

  void OnPointerEnter(host::PointerEventData&) override { Move(hover); }
  void OnPointerExit(host::PointerEventData&) override { Move(host::Vec3(0)); }
  void OnPointerDown(host::PointerEventData&) override { Move(pressed); }
  void OnPointerUp(host::PointerEventData&) override { Move(host::Vec3(0)); }
  void Fields(host::FieldList& f) override;

 protected:
  void Start() override;
  void OnDisable() override;
  void OnCopied(const host::Copies& copies) override;
  // By so much from where the target rests.
  virtual void Move(const host::Vec3& by) = 0;
  virtual void PutBack(host::Transform& target) const = 0;  // to where it rests
  virtual bool HasMoved() const { return bool(tween_); }

  Ref<UITweener> tween_;  // that of the last move
};

class UIButtonOffset : public ButtonMotion {
  DESCRIBE(UIButtonOffset, host::Component)

 public:
  UIButtonOffset() { pressed = {2, -2, 0}; }
  void Offset(const host::Vec3& to);

 protected:
  void Move(const host::Vec3& by) override;
  void PutBack(host::Transform& target) const override;
  bool HasMoved() const override;

 private:
  bool IsCarried() const;
  host::Vec3 rest_{0}, from_{0}, to_{0};  // where the last move began and ends
};

// By angles in degrees.
class UIButtonRotation : public ButtonMotion {
  DESCRIBE(UIButtonRotation, host::Component)

 public:
  void Rotation(const host::Quat& to);

 protected:
  void Start() override;
  void Move(const host::Vec3& by) override { Rotation(rest_ * host::FromEuler(by)); }
  void PutBack(host::Transform& target) const override { target.LocalRotation(rest_); }

 private:
  host::Quat rest_{1, 0, 0, 0};
};

}  // namespace VkGUI
