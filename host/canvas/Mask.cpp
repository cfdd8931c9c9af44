/*
 * Counts the stencil masks around an object and tells the canvas tree when masking changes.
 * Switching either component on or off is reported as a structure change, a new rectangle of a
 * RectMask2D only as a state change.
 */
#include "host/canvas/Mask.h"

#include "host/base/Log.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/CanvasTree.h"
#include "host/canvas/Graphic.h"
#include "host/canvas/RectTransform.h"
#include "host/objects/GameObject.h"

namespace host {

REGISTER(Mask);
REGISTER(RectMask2D);

int Mask::StencilDepth(const Transform* transform) {
  int depth = 0;
  // The canvas is looked for before the step up, so a mask on the object itself isn't counted, but
  // one on the object of a self-sorted canvas still is.
  for (const Transform* at = transform; at->Parent();) {
    if (auto* canvas = at->GetComponent<Canvas>(); canvas && canvas->OverrideSorting()) break;
    at = at->Parent();
    auto* mask = at->GetComponent<Mask>();
    auto* graphic = mask ? at->GetComponent<Graphic>() : nullptr;
    depth += graphic && graphic->Enabled() && mask->Enabled();
  }
  return depth;
}

void Mask::ShowMaskGraphic(bool show) {
  if (show == show_) return;
  show_ = show;
  if (rectTransform()) CanvasTree::StructureChanged(rectTransform());
}
void Mask::OnEnable() {
  UIBehaviour::OnEnable();
  // The depth leaves out this mask, so 8 means it would be the ninth.
  if (StencilDepth(transform()) >= kMostMasks)
    Console::Write(LogType::Warning, "Attempting to use a stencil mask with depth > 8: " + Name());
  if (rectTransform()) CanvasTree::StructureChanged(rectTransform());
}
void Mask::OnDisable() {
  UIBehaviour::OnDisable();
  if (rectTransform()) CanvasTree::StructureChanged(rectTransform());
}
void Mask::Fields(FieldList& f) { f("showMaskGraphic", show_); }

void RectMask2D::OnEnable() {
  UIBehaviour::OnEnable();
  if (rectTransform()) CanvasTree::StructureChanged(rectTransform());
}
void RectMask2D::OnDisable() {
  UIBehaviour::OnDisable();
  if (rectTransform()) CanvasTree::StructureChanged(rectTransform());
}
void RectMask2D::OnRectChanged() { CanvasTree::StateChanged(rectTransform()); }

}  // namespace host
