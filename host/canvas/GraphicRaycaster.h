#pragma once
#include "host/canvas/UIBehaviour.h"

namespace host {

// Lets pointers reach the graphics of the canvas on its object, and of canvases inside that have none of their own.
class GraphicRaycaster : public UIBehaviour {
  DESCRIBE(GraphicRaycaster, UIBehaviour)
};

}  // namespace host
