#pragma once
// The controls of a screen's logic, or those inside a control, in the order in which they were made. Hooks may add and remove
// some: a pass leaves out who has come or gone since it began.
#include <algorithm>
#include <any>
#include <memory>
#include <vector>

namespace host {
class GameObject;
}

namespace VlkGame {

class GameUIComponent;

class ControlList {
 public:
  using Controls = std::vector<std::shared_ptr<GameUIComponent>>;

  const Controls& All() const;
  bool Contains(const GameUIComponent* control) const;
  int CountAll() const;  // with those inside them
  // The control of a node, at any depth, and of that class.
  template <class T>
  std::shared_ptr<T> Find(const host::GameObject* node) const {
    return std::dynamic_pointer_cast<T>(
        Find(node, [](const GameUIComponent* control) { return dynamic_cast<const T*>(control) != nullptr; }));
  }

  void Add(std::shared_ptr<GameUIComponent> control) { Own().push_back(std::move(control)); }
  std::shared_ptr<GameUIComponent> Remove(const GameUIComponent* control);  // answers it, if it was there
  void Clear() { controls_ = nullptr; }

  void Show(const std::any& param) const;  // those that show on the screen, and don't know it yet
  void Hide() const;
  template <class Pass>
  void Each(Pass pass) const {
    const auto began = controls_;
    if (!began) return;
    for (const auto& control : *began)
      if (began == controls_ || Contains(control.get())) pass(*control);
  }

 private:
  Controls& Own();
  std::shared_ptr<GameUIComponent> Find(const host::GameObject* node, bool (*isMeant)(const GameUIComponent*)) const;

  std::shared_ptr<Controls> controls_;  // a pass shares it; who changes it meanwhile takes a copy
};

}  // namespace VlkGame
