#pragma once
#include <vector>

#include "host/canvas/Image.h"

namespace VkGUI {

// Draws a polygon in the colour and texture of its image: an outline around the object, or triangles.
class PolygonUI : public host::Image {
  DESCRIBE(PolygonUI, host::Image)

 public:
  void SetPositions(const std::vector<host::Vec3>& positions);
  // Three indices a triangle. Texture coordinates count where there is one for each vertex.
  void SetVertices(const std::vector<host::Vec2>& vertList, const std::vector<uint32_t>& triangleList,
                   const std::vector<host::Vec2>& uvList = {});

 protected:
  void OnPopulateMesh(host::UIMesh& mesh) override;

 private:
  std::vector<host::UIVertex> vertices_;
  std::vector<uint32_t> triangles_;
  bool outline_ = false;  // needs a sprite
};

}  // namespace VkGUI
