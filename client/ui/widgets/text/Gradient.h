#pragma once
#include "host/canvas/Graphic.h"

namespace VkGUI {

// Runs each quad of the graphic on its object from one colour into another.
class Gradient : public host::MeshEffect {
  DESCRIBE(Gradient, host::MeshEffect)

 public:
  bool topToBottom = true;  // else from left to right
  host::Color32 TopColor() const { return host::ToColor32(top_); }
  void TopColor(host::Color32 color);
  host::Color32 BottomColor() const { return host::ToColor32(bottom_); }
  void BottomColor(host::Color32 color);

  void ModifyMesh(host::UIMesh& mesh) override;
  void Fields(host::FieldList& f) override;

 private:
  host::Color top_, bottom_{0, 0, 0, 1};
};

}  // namespace VkGUI
