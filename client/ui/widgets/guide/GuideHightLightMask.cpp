/*
 * Draws a dark cover with a textured hole, and forwards pointer events that begin in the hole to
 * one receiver. LateUpdate runs DoUpdate, which copies the arrow's place and size and marks the
 * graphic dirty, so OnPopulateMesh builds from the copies. The second class notes each pointer's
 * receiver in presses_ and drags_, and LetGo settles both maps when the mask is disabled.
 */
#include "ui/widgets/guide/GuideHightLightMask.h"

#include "host/assets/BuiltIn.h"
#include "host/base/Vectors.h"
#include "host/draw/Camera.h"
#include "ui/widgets/guide/Hole.h"

using host::Vec2;

namespace VkGUI {

REGISTER(GuideHightLightMask);
REGISTER(GuideHightPassEventLightMask);

void GuideHightLightMask::SetTexture(std::string_view name) { texture = host::BuiltIn::Load<host::Texture>(name); }

void GuideHightLightMask::DoUpdate() {
  // The mesh is rebuilt only when the arrow has moved or changed size. Without an arrow the hole
  // stays where it was.
  if (!arrow || (host::Same(arrow->AnchoredPosition(), center) && host::Same(arrow->SizeDelta(), size))) return;
  center = arrow->AnchoredPosition();
  size = arrow->SizeDelta();
  SetAllDirty();
}

void GuideHightLightMask::OnPopulateMesh(host::UIMesh& mesh) {
  // A center of (0, 0) and a size of (100, 100) give a hole from (-50, -50) to (50, 50).
  Vec2 low = center - size / 2.0f, high = center + size / 2.0f;
  AddStripsAroundHole(mesh, rectTransform()->Rect(), low, high, host::ToColor32(Color()), Vec2(0.05f));
  auto corner = [&](float u, float v) { return host::UIVertex{{u ? high.x : low.x, v ? high.y : low.y, 0}, {}, {u, v}}; };
  mesh.AddQuad(std::array{corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)});
}

void GuideHightLightMask::Fields(host::FieldList& f) {
  Graphic::Fields(f);
  f("texture", texture);
  f("arrow", arrow);
  f("center", center);
  f("size", size);
  f("isDragMode", mIsDragMode);
}

bool GuideHightPassEventLightMask::PressedInHole(const Data& data) const {
  return arrow && arrow->Contains(data.pressPosition, data.pressCamera);
}

void GuideHightPassEventLightMask::OnPointerDown(Data& data) {
  // PassEvent trusts a stored press over a new test, so the last press of this pointer must go
  // first.
  presses_.erase(data.pointerId);
  const Press press{PressedInHole(data), animUI};
  PassEvent(data, &IPointerDownHandler::OnPointerDown, false);
  // Stored only after the handler ran: if that disabled the mask, the LetGo in OnDisable missed
  // this press, hence the second call below.
  presses_[data.pointerId] = press;
  if (!ActiveAndEnabled()) LetGo();  // the press was all that the step asked for
}
void GuideHightPassEventLightMask::OnPointerUp(Data& data) {
  // Cleared before the event, so that a handler which disables the mask causes no second release.
  // The entry stays for the click.
  if (const auto press = presses_.find(data.pointerId); press != presses_.end()) press->second.down = false;
  PassEvent(data, &IPointerUpHandler::OnPointerUp, true);
  clickPointUp();
}
void GuideHightPassEventLightMask::OnDisable() {
  GuideHightLightMask::OnDisable();
  LetGo();
}
// A mask that is gone hears of no release and of no drag's end; what it has pressed or drags would stay so.
void GuideHightPassEventLightMask::LetGo() {
  auto* events = host::EventSystem::Current();
  auto dataOf = [&](int pointer) { return events ? events->Pointer(pointer) : nullptr; };
  const auto presses = presses_;
  // With inHole set and no receiver, a late release or click doesn't raise clickHandOut either.
  for (auto& [pointer, press] : presses_)
    press = {.inHole = true, .down = false};  // shown again, it passes nothing more of them on
  for (const auto& [pointer, press] : presses)
    if (Data* data = press.inHole && press.down ? dataOf(pointer) : nullptr)
      host::EventSystem::Execute(press.by.get(), *data, &IPointerUpHandler::OnPointerUp);
  // The map is emptied before the handlers run, so a nested call can't end a drag twice.
  for (const auto& [pointer, dragged] : std::exchange(drags_, {}))
    if (Data* data = dataOf(pointer)) host::EventSystem::Execute(dragged.get(), *data, &IEndDragHandler::OnEndDrag);
}
void GuideHightPassEventLightMask::OnBeginDrag(Data& data) {
  if (mIsDragMode) PassDragEvent(data, &IBeginDragHandler::OnBeginDrag, true);
  if (!ActiveAndEnabled()) LetGo();
}
void GuideHightPassEventLightMask::OnDrag(Data& data) {
  // Without the lookup, a drag begun beside the hole would fall back to animUI in PassDragEvent.
  if (mIsDragMode && drags_.contains(data.pointerId)) PassDragEvent(data, &IDragHandler::OnDrag, false);
}
void GuideHightPassEventLightMask::OnEndDrag(Data& data) {
  // First of all: the drag's end may end the step.
  if (const auto drag = drags_.extract(data.pointerId))
    host::EventSystem::Execute(drag.mapped().get(), data, &IEndDragHandler::OnEndDrag);
}

}  // namespace VkGUI
