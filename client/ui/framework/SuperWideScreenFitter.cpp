/*
 * Each late update turns the cutout height from pixels into the parent's units and moves the
 * panel's left and right offsets by it. Nothing is written while inset and orientation stay the
 * same.
 */
#include "ui/framework/SuperWideScreenFitter.h"

#include "host/canvas/Canvas.h"
#include "host/canvas/RectTransform.h"
#include "ui/framework/facade/UI.h"

namespace VlkGame {

REGISTER(SuperWideScreenFitter);

void SuperWideScreenFitter::LateUpdate() {
  host::RectTransform* rect = transform()->rectTransform();
  host::RectTransform* parent = rect && rect->Parent() ? rect->Parent()->rectTransform() : nullptr;
  host::Canvas* canvas = parent ? parent->Canvas() : nullptr;
  if (!canvas) return;
  auto& notch = Facade::UI::Externals::GetScreenCutoutHeight;
  // Asked for once and then kept; a negative value means not yet.
  if (cutoutHeight_ < 0) cutoutHeight_ = notch ? notch() : 0;

  // Reckoned without the camera, before which a screen that opens isn't placed yet.
  const float scale = parent->LossyScale().x / canvas->RootCanvas()->rectTransform()->LossyScale().x * canvas->ScaleFactor();
  if (!(scale > 0)) return;
  // 80 pixels at a scale of 2 make an inset of 40.
  const float inset = cutoutHeight_ / scale;
  auto orientation = host::Screen::Orientation();
  if (std::abs(inset - lastInset_) <= 0.001f && orientation == lastOrientation_) return;
  lastInset_ = inset;
  lastOrientation_ = orientation;

  const float left = inverseExtend ? -inset : inset;
  bool onLeft = !asymetricalSafeZone || orientation == host::ScreenOrientation::LandscapeLeft;
  // When only one side is wanted, any orientation but LandscapeLeft counts as the right.
  bool onRight = !asymetricalSafeZone || !onLeft;
  rect->OffsetMin({onLeft ? left : 0, rect->OffsetMin().y});
  rect->OffsetMax({onRight ? -left : 0, rect->OffsetMax().y});
}

void SuperWideScreenFitter::Fields(host::FieldList& f) {
  f("asymetricalSafeZone", asymetricalSafeZone);
  f("inverseExtend", inverseExtend);
}

}  // namespace VlkGame
