/*
 * Adds to an image's finished mesh what the mask's shader reads of each vertex. By vertex
 * attribute everything travels in the mesh; by material only the edge marks do, and the height
 * goes to ImgMat.
 */
#include "ui/framework/ColorMaskMeshModify.h"

#include "host/canvas/Image.h"
#include "host/draw/ColorSpace.h"
#include "host/draw/Material.h"
#include "host/draw/Sprite.h"
#include "host/objects/GameObject.h"

namespace VlkGame {

REGISTER(ColorMaskMeshModify);

void ColorMaskMeshModify::ModifyMesh(host::UIMesh& mesh) {
  bool byVertex = ImplType == EColorMaskImplType::ByVertexAttribute;
  auto* image = GetComponent<host::Image>();
  // Without progress there is nothing to cover, but that can be told here only in the vertex mode;
  // otherwise the material holds the progress.
  if (!image || !image->Sprite() || mesh.vertices.empty() || (byVertex && MaskProgress == 0)) return;
  // Must be set before the loop, because Caluv1 compares against it.
  outerUv_ = image->Sprite()->OuterUv();
  // With the lower edge at 0 and the upper at 40, the sum is the height, 40.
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

float ColorMaskMeshModify::GammaToLinear(float value) { return host::GammaToLinear(value); }
float ColorMaskMeshModify::LinearToGamma(float value) { return host::LinearToGamma(value); }

void ColorMaskMeshModify::Fields(host::FieldList& f) {
  f("implType", ImplType);
  f("maskColor", MaskColor);
  f("maskProgress", MaskProgress);
  f("baseSizeY", BaseSizeY);
  f("selfOffset", SelfOffset);
}

}  // namespace VlkGame
