#pragma once
#include "host/canvas/Graphic.h"

enum class HorizontalAligmentType { Left, Center, Right };

// Widens the gaps between the characters of the text on its object. Lines end at line feeds, and stay aligned as they were.
class TextSpacing : public host::MeshEffect {
  DESCRIBE(TextSpacing, host::MeshEffect)

 public:
  // Counted as in a list of triangles: six vertices for each character, blanks too.
  struct Line {
    Line(int start, int characters)
        : StartVertexIndex(start), EndVertexIndex(start + 6 * characters - 1), VertexCount(6 * characters) {}
    int StartVertexIndex, EndVertexIndex, VertexCount;
  };

  float Spacing() const { return spacing_; }  // negative narrows
  void Spacing(float spacing) {
    spacing_ = spacing;
    Changed();
  }

  void ModifyMesh(host::UIMesh& mesh) override;
  void Fields(host::FieldList& f) override { f("Spacing", spacing_); }

 private:
  float spacing_ = 1;
};
