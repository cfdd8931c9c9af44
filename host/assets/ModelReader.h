#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "host/animation/AnimationClip.h"

namespace host {

// The triangles of a glTF file's scene in one piece, in the game's space: a submesh for each material.
struct Model {
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> uvs, lightmapUvs;
  std::vector<Color32> colors;
  std::vector<std::vector<int>> submeshes;

  struct Node {
    std::string name, path;
    int parent;  // comes before it; or -1
    Vec3 position;
    Quat rotation;
    Vec3 scale;
  };
  std::vector<Node> nodes;
  // Where the file has a skin or a motion: four bones a vertex, and for each bone its node and its bind pose.
  std::vector<Vec4> joints, weights;
  std::vector<int> bones;
  std::vector<Mat4> bindPoses;
  std::vector<ModelTakes::Take> takes;
};

// Any thread. The file must hold all its data. An empty model with a reason in `error` where it is broken.
Model ReadModel(std::string_view file, std::string& error);

}  // namespace host
