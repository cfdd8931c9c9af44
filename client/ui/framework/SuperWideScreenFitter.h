#pragma once
#include "host/device/Screen.h"
#include "host/objects/Component.h"

namespace VlkGame {

// Keeps a panel as wide as its parent clear of the notch of a long screen.
class SuperWideScreenFitter : public host::Component {
  DESCRIBE(SuperWideScreenFitter, host::Component)

 public:
  bool asymetricalSafeZone = false;  // only on the side where the notch is
  bool inverseExtend = false;        // grows into it instead
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kLateUpdate; }  // in time for the first frame of its screen
  void LateUpdate() override;

 private:
  float cutoutHeight_ = -1;  // pixels; not asked for yet
  float lastInset_ = 0;
  host::ScreenOrientation lastOrientation_ = host::ScreenOrientation::Unknown;
};

}  // namespace VlkGame
