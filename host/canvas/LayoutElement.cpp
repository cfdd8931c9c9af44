/*
 * Keeps the layout up to date with hand-set wishes and fits objects to their content. Switching
 * either component on or off marks the layout, since the wishes on the object change with it.
 */
#include "host/canvas/LayoutElement.h"

#include "host/canvas/RectTransform.h"

namespace host {

REGISTER(LayoutElement);
REGISTER(ContentSizeFitter);

void LayoutElement::OnEnable() {
  UIBehaviour::OnEnable();
  Layout::Mark(rectTransform());
}
void LayoutElement::OnDisable() {
  UIBehaviour::OnDisable();
  Layout::Mark(rectTransform());
}

void LayoutElement::Fields(FieldList& f) {
  f("ignoreLayout", ignore_);
  f("minWidth", min_.x);
  f("minHeight", min_.y);
  f("preferredWidth", preferred_.x);
  f("preferredHeight", preferred_.y);
  f("flexibleWidth", flexible_.x);
  f("flexibleHeight", flexible_.y);
  f("layoutPriority", priority_);
}

void ContentSizeFitter::OnEnable() {
  UIBehaviour::OnEnable();
  Layout::Mark(rectTransform());
}
void ContentSizeFitter::OnDisable() {
  UIBehaviour::OnDisable();
  Layout::Mark(rectTransform());
}

void ContentSizeFitter::Set(int axis, FitMode fit) {
  if (fit_[axis] == fit) return;
  fit_[axis] = fit;
  Layout::Mark(rectTransform());
}

void ContentSizeFitter::Fit(int axis) {
  if (fit_[axis] == FitMode::Unconstrained) return;
  RectTransform* rect = rectTransform();
  const float size = Fitted(axis, fit_[axis] == FitMode::MinSize ? Layout::Min(rect, axis) : Layout::Preferred(rect, axis));
  rect->SetSize(axis, size);
  // Ends the repetition: a change from 20 to 50 marks the layout once more, and that rebuild finds
  // 50 here and stops. The size is set before this check, so it's restored even if something else
  // has changed it.
  if (fitted_[axis] == size) return;
  fitted_[axis] = size;
  Layout::Mark(rect);  // a group above has placed it by its old size
}

void ContentSizeFitter::Fields(FieldList& f) {
  f("horizontalFit", fit_[0]);
  f("verticalFit", fit_[1]);
}

}  // namespace host
