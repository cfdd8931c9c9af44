#pragma once
#include "host/canvas/Graphic.h"

namespace VkGUI {

// Takes touches and shows nothing.
class EmptyGraphic : public host::Graphic {
  DESCRIBE(EmptyGraphic, host::Graphic)

 protected:
  void OnPopulateMesh(host::UIMesh& mesh) override { mesh.Clear(); }
};

}  // namespace VkGUI
