#pragma once
// Which screen opened which. An opener is hidden, and kept in memory, while the screen that it opened is up; it is shown
// again with its parameter when that closes.
#include <any>
#include <optional>
#include <string>
#include <vector>

#include "host/base/Ref.h"

namespace VlkGame {

struct UIModalContextElement {
  UIModalContextElement() = default;
  UIModalContextElement(const char* name) : OpenByName(name) {}
  UIModalContextElement(std::string name, std::any param = {}, bool /*hasBack*/ = false)
      : OpenByName(std::move(name)), OpenByParam(std::move(param)) {}
  // The opener may be destroyed again.
  void Clear(bool abort = false);

  std::string OpenByName;
  std::any OpenByParam;
};

// The openers of one screen, the latest on top.
class UIModalContext : public host::Tracked {
 public:
  Ref<UIModalContext> Parent;                 // of the screen that was opened from this one, while that is up
  std::vector<Ref<UIModalContext>> Children;  // of the openers

  void Push(std::string name, std::any param, bool hasBack = false) {
    stack_.emplace_back(std::move(name), std::move(param), hasBack);
  }
  std::optional<UIModalContextElement> Pop();
  const UIModalContextElement* Peek() const { return stack_.empty() ? nullptr : &stack_.back(); }
  int Count() const { return int(stack_.size()); }
  auto begin() const { return stack_.rbegin(); }
  auto end() const { return stack_.rend(); }

 private:
  std::vector<UIModalContextElement> stack_;
};

}  // namespace VlkGame
