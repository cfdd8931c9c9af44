#include "host/canvas/Mask.h"

#include "host/canvas/CanvasTree.h"
#include "host/canvas/RectTransform.h"

namespace host {

REGISTER(Mask);
REGISTER(RectMask2D);

void Mask::ShowMaskGraphic(bool show) {
  if (show == show_) return;
  show_ = show;
  if (rectTransform()) CanvasTree::StructureChanged(rectTransform());
}
void Mask::OnEnable() {
  UIBehaviour::OnEnable();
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
