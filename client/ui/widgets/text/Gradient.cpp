/*
 * Tints a mesh quad by quad: each vertex colour is multiplied by one of two set colours, chosen by
 * its corner, and the setters call Changed() once a new one is stored.
 */
#include "ui/widgets/text/Gradient.h"

namespace VkGUI {

REGISTER(Gradient);

void Gradient::TopColor(host::Color32 color) {
  top_ = host::ToColor(color);
  Changed();
}
void Gradient::BottomColor(host::Color32 color) {
  bottom_ = host::ToColor(color);
  Changed();
}

void Gradient::ModifyMesh(host::UIMesh& mesh) {
  for (size_t i = 0; i + 4 <= mesh.vertices.size(); i += 4)
    for (size_t corner = 0; corner < 4; ++corner) {  // from the lower left, clockwise
      // Corners 1 and 2 are the upper ones, 0 and 1 the left ones.
      bool first = topToBottom ? corner == 1 || corner == 2 : corner < 2;
      host::Color32& color = mesh.vertices[i + corner].color;
      host::Color own = host::ToColor(color), by = first ? top_ : bottom_;
      color = host::ToColor32({own.r * by.r, own.g * by.g, own.b * by.b, own.a * by.a});
    }
}

void Gradient::Fields(host::FieldList& f) {
  f("topToBottom", topToBottom);
  f("topColor", top_);
  f("bottomColor", bottom_);
}

}  // namespace VkGUI
