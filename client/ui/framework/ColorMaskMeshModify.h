#pragma once
#include "host/canvas/Graphic.h"

namespace host {
class Image;
}

namespace VlkGame {

// How the mask reaches the shader: with the vertices, so that all masked images share a material, or by each image's own.
enum class EColorMaskImplType { ByMaterial, ByVertexAttribute };

// Covers an image with a colour, as far as its progress says. The shader of the image reads of each vertex:
//   tangent  the colour
//   uv1      progress; 1 above the sprite's lower edge        by material: 1 right of its left edge; 1 above the lower
//   uv2      height of the image, reference height
//   uv3      offset
// Whoever changes a value marks the image's vertices dirty.
class ColorMaskMeshModify : public host::MeshEffect {
  DESCRIBE(ColorMaskMeshModify, host::MeshEffect)

 public:
  EColorMaskImplType ImplType = EColorMaskImplType::ByVertexAttribute;
  host::Color MaskColor;
  float MaskProgress = 0, BaseSizeY = 0, SelfOffset = 0;
  float PixelHeight = 0;  // of the mesh built last
  Ref<host::Material> ImgMat;

  // Each 1 where it lies beyond the left, and the lower, edge of the sprite as last built.
  host::Vec2 Caluv1(float u, float v) const { return {u > outerUv_.x, v > outerUv_.y}; }
  static float GammaToLinear(float value);
  static float LinearToGamma(float value);

  void ModifyMesh(host::UIMesh& mesh) override;
  void Fields(host::FieldList& f) override;

 private:
  host::Vec4 outerUv_{0};
};

}  // namespace VlkGame
