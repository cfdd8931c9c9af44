/*
 * Draws fog over the picture with one material per style and hands it the camera's corner rays.
 * The static IsActive and style are shared by all features and set by HeightFogRenderBehaviour.
 * CSHeightFog is separate and only fills a global shader vector.
 */
#include "render/passes/HeightFogRenderFeature.h"

#include "host/draw/Camera.h"
#include "host/objects/Transform.h"

using host::Vec3;
using host::Vec4;

namespace pingmuPost {

REGISTER(HeightFogRenderFeature);
REGISTER(HeightFogRenderBehaviour);

bool HeightFogRenderFeature::IsActive = false;
int HeightFogRenderFeature::style = 0;

// The pass keeps a reference to the feature's list, so later changes to the list reach it without
// another Create.
void HeightFogRenderFeature::Create() { renderPass = std::make_unique<HeightFogPass>(settings.renderPassEvent, material); }

host::Mat4 HeightFogPass::CornerVector(const host::Camera& camera) {
  const host::Transform& eye = *camera.transform();
  float half = std::tan(glm::radians(camera.FieldOfView()) / 2);
  Vec3 ahead = eye.Forward(), top = eye.Up() * half, right = eye.Right() * half * camera.Aspect();
  // glm builds a matrix from columns; the transpose makes the four rays its rows.
  return glm::transpose(host::Mat4(Vec4(ahead + top - right, 0), Vec4(ahead - top - right, 0), Vec4(ahead + top + right, 0),
                                   Vec4(ahead - top + right, 0)));
}

void HeightFogPass::Run(host::PassContext& context) {
  static const host::PropertyId corners = "_CornerVector";
  // A negative style becomes a huge index and fails the range check below.
  auto style = size_t(HeightFogRenderFeature::style);
  host::Material* material = style < materials.size() ? materials[style].get() : nullptr;
  if (material) material->SetMatrix(corners, CornerVector(context.Camera()));
  // Also called with null, so that Filter can report the missing material.
  Filter(context, material);
}

}  // namespace pingmuPost

REGISTER(CSHeightFog);

// Written at Start only: later changes to the three fields do not reach the shaders by themselves.
void CSHeightFog::Start() { host::Shader::Globals().SetVector("_heightFog", {heightFogStart, heightFogRange, heightFogExp, 0}); }

void CSHeightFog::Fields(host::FieldList& f) {
  f("heightFogStart", heightFogStart);
  f("heightFogRange", heightFogRange);
  f("heightFogExp", heightFogExp);
}
