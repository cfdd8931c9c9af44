/*
 * Lets go of the openers of a screen: Pop hands over the latest, or nothing when the stack is
 * empty, and Clear ends the hold on one.
 */
#include "ui/framework/UIModalContext.h"

#include "ui/framework/FrameMgr.h"

namespace VlkGame {

void UIModalContextElement::Clear(bool) {
  // Needs the name, so the element is reset only after it.
  FrameMgr::Inst().RemoveModalNoDestroy(OpenByName);
  *this = {};
}

std::optional<UIModalContextElement> UIModalContext::Pop() {
  if (stack_.empty()) return std::nullopt;
  UIModalContextElement top = std::move(stack_.back());
  stack_.pop_back();
  return top;
}

}  // namespace VlkGame
