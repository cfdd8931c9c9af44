#include "ui/framework/SuperWideScreenFitter.h"

#include "host/canvas/RectTransform.h"
#include "ui/framework/FrameMgr.h"

namespace VlkGame {

REGISTER(SuperWideScreenFitter);

void SuperWideScreenFitter::LateUpdate() {
  host::RectTransform* rect = transform()->rectTransform();
  host::RectTransform* parent = rect && rect->Parent() ? rect->Parent()->rectTransform() : nullptr;
  if (!parent) return;
  auto& notch = Facade::UI::Externals::GetScreenCutoutHeight;
  if (cutoutHeight_ < 0) cutoutHeight_ = notch ? notch() : 0;

  host::Camera* camera = FrameMgr::Inst().uiCamera;
  host::Vec2 edge, inside;
  if (!parent->ScreenToLocal({0, 0}, camera, edge) || !parent->ScreenToLocal({cutoutHeight_, 0}, camera, inside)) return;
  float inset = inside.x - edge.x;
  auto orientation = host::Screen::Orientation();
  if (std::abs(inset - lastInset_) <= 0.001f && orientation == lastOrientation_) return;
  lastInset_ = inset;
  lastOrientation_ = orientation;

  if (inverseExtend) inset = -inset;
  bool onLeft = !asymetricalSafeZone || orientation == host::ScreenOrientation::LandscapeLeft;
  bool onRight = !asymetricalSafeZone || !onLeft;
  rect->OffsetMin({onLeft ? inset : 0, rect->OffsetMin().y});
  rect->OffsetMax({onRight ? -inset : 0, rect->OffsetMax().y});
}

void SuperWideScreenFitter::Fields(host::FieldList& f) {
  f("asymetricalSafeZone", asymetricalSafeZone);
  f("inverseExtend", inverseExtend);
}

}  // namespace VlkGame
