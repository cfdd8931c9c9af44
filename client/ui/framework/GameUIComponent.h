#pragma once
#include "host/canvas/RectTransform.h"
#include "host/objects/GameObject.h"

namespace VlkGame {

// A control of a window, bound to an object of its template.
class GameUIComponent {
 public:
  virtual ~GameUIComponent() = default;
  host::RectTransform* Widget() const { return gameObject ? gameObject->transform()->rectTransform() : nullptr; }
  host::Ref<host::GameObject> gameObject;
};

}  // namespace VlkGame
