#pragma once
#include "host/canvas/Graphic.h"

namespace host {
class Mesh;
}

// On a canvas it is a plain shadow. A mesh that is handed to it gets an outline, which is kept for the next mesh with as
// many vertices and the same first one.
class FastOutline : public host::Shadow {
  DESCRIBE(FastOutline, host::Shadow)

 public:
  using Shadow::ModifyMesh;
  void ModifyMesh(host::Mesh& mesh);

 private:
  void Outline(const host::Mesh& mesh);

  host::Vec3 lastVector{0};
  int lastCount = 0;
  host::UIMesh verts;  // three vertices a triangle
};
