#include "ui/framework/ColorMaskMeshModify.h"

#include "host/canvas/Image.h"
#include "host/draw/Material.h"
#include "host/draw/Sprite.h"
#include "host/objects/GameObject.h"

namespace VlkGame {

REGISTER(ColorMaskMeshModify);

void ColorMaskMeshModify::ModifyMesh(host::UIMesh& mesh) {
  bool byVertex = ImplType == EColorMaskImplType::ByVertexAttribute;
  auto* image = GetComponent<host::Image>();
  if (!image || !image->Sprite() || mesh.vertices.empty() || (byVertex && MaskProgress == 0)) return;
  outerUv_ = image->Sprite()->OuterUv();
  PixelHeight = mesh.vertices[0].position.y + (mesh.vertices.size() > 1 ? mesh.vertices[1].position.y : 0);

  auto& extra = mesh.Extra();
  for (size_t i = 0; i < extra.size(); ++i) {
    host::Vec2 beyond = Caluv1(mesh.vertices[i].uv.x, mesh.vertices[i].uv.y);
    if (byVertex) {
      extra[i].tangent = MaskColor.Vector();
      extra[i].uv1 = {MaskProgress, beyond.y, 0, 0};
      extra[i].uv2 = {PixelHeight, BaseSizeY, 0, 0};
      extra[i].uv3 = {SelfOffset, 0, 0, 0};
    } else {
      extra[i].uv1 = {beyond, 0, 0};
    }
  }
  if (!byVertex && ImgMat) ImgMat->SetFloat("_SelfSizeY", PixelHeight);
}

float ColorMaskMeshModify::GammaToLinear(float value) {
  if (value <= 0.04045f) return value / 12.92f;
  return value < 1 ? std::pow((value + 0.055f) / 1.055f, 2.4f) : std::pow(value, 2.2f);
}
float ColorMaskMeshModify::LinearToGamma(float value) {
  if (value <= 0) return 0;
  if (value <= 0.0031308f) return 12.92f * value;
  if (value < 1) return 1.055f * std::pow(value, 0.4166667f) - 0.055f;
  return value == 1 ? 1 : std::pow(value, 0.45454544f);
}

void ColorMaskMeshModify::Fields(host::FieldList& f) {
  f("implType", ImplType);
  f("maskColor", MaskColor);
  f("maskProgress", MaskProgress);
  f("baseSizeY", BaseSizeY);
  f("selfOffset", SelfOffset);
}

}  // namespace VlkGame
