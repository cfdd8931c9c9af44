/*
 * Enabled behaviours of one object form a linked list that starts at its RectTransform's
 * behaviours_, in component order. OnEnable inserts into it and OnDisable takes out; without a
 * RectTransform both do nothing. LayoutRoles keeps the results of its casts.
 */
#include "host/canvas/UIBehaviour.h"

#include "host/canvas/Layout.h"
#include "host/canvas/RectTransform.h"
#include "host/objects/GameObject.h"

namespace host {

RectTransform* UIBehaviour::rectTransform() const {
  Transform* own = transform();
  return own ? own->rectTransform() : nullptr;
}

void UIBehaviour::OnEnable() {
  RectTransform* rect = rectTransform();
  if (!rect) return;
  // The running ones are some of the object's components, in the same order.
  UIBehaviour** at = &rect->behaviours_;
  // `at` moves past only those components already linked. With A, B, C on the object and A and C
  // running, enabling B stops at A's next_.
  for (Component* one : gameObject()->Components()) {
    if (one == this) break;
    if (*at == one) at = &(*at)->next_;
  }
  next_ = *at;
  *at = this;
}

void UIBehaviour::OnDisable() {
  RectTransform* rect = rectTransform();
  if (!rect) return;
  UIBehaviour** at = &rect->behaviours_;
  while (*at && *at != this) at = &(*at)->next_;
  if (*at) *at = next_;
  // Harmless when this one wasn't linked.
  next_ = nullptr;
}

const UIBehaviour::Roles& UIBehaviour::LayoutRoles() {
  if (!roles_.known) {
    roles_.known = true;
    roles_.element = dynamic_cast<ILayoutElement*>(this);
    roles_.controller = dynamic_cast<ILayoutController*>(this);
    roles_.ignorer = dynamic_cast<ILayoutIgnorer*>(this);
    roles_.group = dynamic_cast<ILayoutGroup*>(this) != nullptr;
    roles_.self = dynamic_cast<ILayoutSelfController*>(this) != nullptr;
  }
  return roles_;
}

}  // namespace host
