#pragma once
#include "host/canvas/UIMesh.h"

namespace VkGUI {

// Covers `all` but for the hole, with four strips of one texel: left, top, right, bottom. A hole that reaches over an edge
// folds the strip there.
inline void AddStripsAroundHole(host::UIMesh& mesh, const host::Rect& all, const host::Vec2& low, const host::Vec2& high,
                                host::Color32 color, const host::Vec2& texel) {
  mesh.AddQuad({all.x, all.y}, {low.x, all.yMax()}, color, texel, texel);
  mesh.AddQuad({low.x, high.y}, {high.x, all.yMax()}, color, texel, texel);
  mesh.AddQuad({high.x, all.y}, {all.xMax(), all.yMax()}, color, texel, texel);
  mesh.AddQuad({low.x, all.y}, {high.x, low.y}, color, texel, texel);
}

}  // namespace VkGUI
