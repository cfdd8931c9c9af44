#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "host/base/Math.h"

namespace host {

// The triangles of a glTF file's scene in one piece, in the game's space: a submesh for each material.
struct Model {
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> uvs;
  std::vector<Color32> colors;
  std::vector<std::vector<int>> submeshes;
};

// Any thread. The file must hold all its data. An empty model with a reason in `error` where it is broken.
Model ReadModel(std::string_view file, std::string& error);

}  // namespace host
