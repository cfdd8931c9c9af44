/*
 * Keeps controls in a shared vector that is copied on writing. Reading goes through All and
 * changing through Own, so whoever holds a share of the vector keeps an unchanged list while
 * controls come and go.
 */
#include "ui/framework/ControlList.h"

#include "ui/framework/GameUIComponent.h"

namespace VlkGame {

const ControlList::Controls& ControlList::All() const {
  static const Controls none;
  return controls_ ? *controls_ : none;
}
// The reference is for use at once: a later call may move the list to a new vector if somebody
// shares it by then.
ControlList::Controls& ControlList::Own() {
  if (!controls_) controls_ = std::make_shared<Controls>();
  else if (controls_.use_count() > 1) controls_ = std::make_shared<Controls>(*controls_);
  return *controls_;
}

bool ControlList::Contains(const GameUIComponent* control) const {
  return std::ranges::find(All(), control, &std::shared_ptr<GameUIComponent>::get) != All().end();
}
// Asks first, so that a miss copies nothing, and searches again after Own, which may have made a
// new vector. The caller gets the control and decides how long it lives.
std::shared_ptr<GameUIComponent> ControlList::Remove(const GameUIComponent* control) {
  if (!Contains(control)) return nullptr;
  Controls& own = Own();
  auto found = std::ranges::find(own, control, &std::shared_ptr<GameUIComponent>::get);
  auto removed = std::move(*found);
  own.erase(found);
  return removed;
}

int ControlList::CountAll() const {
  int count = int(All().size());
  for (const auto& control : All()) count += control->ChildComponentCount();
  return count;
}
// Depth first, a control before its children. A control on the right node that `isMeant` rejects
// does not end the search.
std::shared_ptr<GameUIComponent> ControlList::Find(const host::GameObject* node, bool (*isMeant)(const GameUIComponent*)) const {
  for (const auto& control : All()) {
    if (control->gameObject == node && isMeant(control.get())) return control;
    if (auto inside = control->children_.Find(node, isMeant)) return inside;
  }
  return nullptr;
}

void ControlList::Show(const std::any& param) const {
  Each([&](GameUIComponent& control) {
    if (control.IsOnShow || !control.VisibleInScreen()) return;
    // Set before the call, so that a Show from within OnShow passes this control over.
    control.IsOnShow = true;
    control.OnShow(param);
  });
}
void ControlList::Hide() const {
  Each([](GameUIComponent& control) {
    // The mark is cleared before OnHide for the same reason. A control whose node is gone keeps
    // its mark and is not called.
    if (control.gameObject && std::exchange(control.IsOnShow, false)) control.OnHide();
  });
}

}  // namespace VlkGame
