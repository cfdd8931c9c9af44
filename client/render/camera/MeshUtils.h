#pragma once

namespace host {
class Mesh;
}

struct MeshUtils {
  // One for all: from (0, 0, 0) to (1, 0, 1), facing up.
  static host::Mesh* QuadMesh();
};
