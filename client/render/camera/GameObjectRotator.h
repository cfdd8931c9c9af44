#pragma once
#include "host/base/Action.h"
#include "host/objects/Component.h"

// A finger, or the mouse, spins its object, which runs on a little; a tap is reported.
class GameObjectRotator : public host::Component {
  DESCRIBE(GameObjectRotator, host::Component)

 public:
  bool IsCanRotate = false, IsCanClick = false;
  float CanRotateLeft = 0, CanRotateRight = 0;  // in pixels: where a drag or a tap counts
  float CanRotateBottom = 0;                    // for taps alone
  bool IsRevUIEvent = false;                    // they count on widgets too
  Action<> ClickAction;

  void ResetAngle() { _angle = 0; }
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;

 private:
  bool IsTap(host::Vec2 point, float moved, bool ended);

  host::Vec2 mouse_{0};
  float _angle = 0;
  bool _isCanRotate = false, _isCanInovkeClick = true, _isDown = false;
};
