#pragma once
#include "host/canvas/TextMesh.h"
#include "ui/framework/GameUIComponent.h"

namespace VlkGame {

// Shows a plain text, or a text mesh.
class GameTextComponent : public GameUIComponent {
 public:
  bool isText = true;
  host::Ref<host::Text> label;
  host::Ref<host::TextMesh> textMesh;
  host::TextGraphic* Shown() const { return isText ? static_cast<host::TextGraphic*>(label.get()) : textMesh.get(); }
};

}  // namespace VlkGame
