/*
 * Draws the scene as mirrored in a plane into a temporary texture just before a camera renders,
 * and publishes it to all shaders. While enabled it listens to the pipeline's camera event and to
 * quality changes, and the latter decide whether the former has an effect. Each pass borrows the
 * mirror camera, then gives back its mask, target, projection and pose. The texture outlives the
 * pass, so that the camera's shaders can read it, until the next pass, a low tier or disabling
 * releases it.
 */
#include "render/camera/ReflectCamera.h"

#include "facade/Quality.h"
#include "host/base/Numbers.h"
#include "host/draw/Graphics.h"
#include "host/draw/RenderQuality.h"
#include "host/draw/Shader.h"
#include "host/draw/pipeline/PipelineAsset.h"

using namespace host;

namespace SlgGame {

REGISTER(ReflectCamera);

static void Publish(Texture* reflection) {
  static const PropertyId _RTPropId = "_ReflectCamTex";
  Shader::Globals().SetTexture(_RTPropId, reflection);
}

// Moves a point p to p - 2(n·p + d)n for a plane (n, d), whose normal must have length 1. With n =
// (0, 1, 0) and d = -2, a height of 5 becomes 5 - 2 * 3 = -1.
Mat4 ReflectCamera::CalReflectMat(const Vec4& plane) { return Mat4(1) - 2.0f * glm::outerProduct(Vec4(Vec3(plane), 0), plane); }

void ReflectCamera::OnEnable() {
  PipelineAsset::BeginCameraRendering() += {this, &ReflectCamera::OnBeginCameraRendering};
  Facade::Quality::OnQualitySettingChanged += {this, &ReflectCamera::OnQualitySettingChanged};
  // The event tells only of later changes, so the present tier is read here.
  OnQualitySettingChanged();
}

void ReflectCamera::OnDisable() {
  ReleaseRT();
  PipelineAsset::BeginCameraRendering() -= {this, &ReflectCamera::OnBeginCameraRendering};
  Facade::Quality::OnQualitySettingChanged -= {this, &ReflectCamera::OnQualitySettingChanged};
}

void ReflectCamera::OnQualitySettingChanged() {
  _GlobalEnabled = RenderQuality::Current().maximumShaderLod >= 300;
  if (!_GlobalEnabled) ReleaseRT();
}

void ReflectCamera::ReleaseRT() {
  if (!_RT) return;
  // Withdrawn before it is released, or shaders would go on reading a texture that the pool may
  // hand to somebody else.
  Publish(nullptr);
  RenderTexture::Release(std::exchange(_RT, nullptr));
}

void ReflectCamera::OnBeginCameraRendering(Camera& camera) {
  // The mirror camera itself is passed over, so that drawing it can't start a reflection within
  // the reflection.
  if (!_GlobalEnabled || !ReflectCam || &camera == ReflectCam || camera.Orthographic() || camera.IsOverlay()) return;
  Camera& mirror = *ReflectCam;
  Transform& place = *mirror.transform();
  const auto before = std::tuple(mirror.CullingMask(), Ref(mirror.TargetTexture()), mirror.Projection(), place.LocalPosition(),
                                 place.LocalRotation());

  ReleaseRT();
  Rect pixels = camera.PixelRect();
  // A width of 1920 at render scale 1 and RTScale 2 gives 960. A render scale above 2 counts as 2,
  // an RTScale below 1 as 1, and a side never falls below one pixel.
  auto side = [scale = std::min(PipelineAsset::Current().renderScale, 2.0f) / float(std::max(RTScale, 1))](float whole) {
    return std::max(Truncate(whole * scale), 1);
  };
  _RT = RenderTexture::Temporary({side(pixels.width), side(pixels.height), RenderTexture::kHdr, RTDepth != RTDepthType::_0});
  mirror.TargetTexture(_RT);
  mirror.CullingMask(ReflectCamCullingMask);
  Mirror(camera);
  // A reflection reverses the winding of triangles, so without this the front faces would be
  // culled. It is flipped, not set, so that the second flip brings back whatever held before.
  Graphics::InvertCulling(!Graphics::InvertCulling());
  mirror.RenderAlone();
  Graphics::InvertCulling(!Graphics::InvertCulling());
  Publish(_RT);

  const auto& [mask, target, projection, position, rotation] = before;
  mirror.CullingMask(mask);
  mirror.TargetTexture(target);
  mirror.Projection(projection);
  place.LocalPose(position, rotation, place.LocalScale());
}

void ReflectCamera::Mirror(const Camera& camera) {
  // The picture is cut off a little below the mirror, so that no gap shows along a shore.
  constexpr Vec3 kBelow(0, 0.1f, 0);
  Vec3 point = PlaneTrans ? PlaneTrans->Position() : Vec3(0), normal = PlaneTrans ? PlaneTrans->Up() : Vec3(0, 1, 0);
  Mat4 reflect = CalReflectMat({normal, -glm::dot(normal, point)}), view = camera.View() * reflect;
  ReflectCam->transform()->Position(reflect * Vec4(camera.transform()->Position(), 1));
  ReflectCam->transform()->Rotation(LookRotation(camera.transform()->Forward() * Vec3(1, -1, 1)));
  ReflectCam->View(view);
  // The clipping plane is needed in the mirrored view's space. The normal goes through with w = 0,
  // as a direction, and the point with w = 1, as a place.
  Vec3 up = glm::normalize(Vec3(view * Vec4(normal, 0)));
  ReflectCam->Projection(camera.ObliqueProjection({up, -glm::dot(up, Vec3(view * Vec4(point - kBelow, 1)))}));
}

void ReflectCamera::Fields(FieldList& f) {
  f("PlaneTrans", PlaneTrans);
  f("ReflectCam", ReflectCam);
  f("ReflectCamCullingMask", ReflectCamCullingMask);
  f("RTScale", RTScale);
  f("RTDepth", RTDepth);
}

}  // namespace SlgGame
