/*
 * Turns a camera's settings and the place of its object into matrices, and converts points between
 * world, viewport and screen. Results are computed anew from v_, the transform and the target's
 * size, so a changed setting counts at the next call. Screen conversions are viewport conversions
 * followed or preceded by a mapping through PixelRect. Enabled cameras stand in one shared list,
 * which All sorts by depth when asked.
 */
#include "host/draw/Camera.h"

#include <algorithm>

#include "host/device/Screen.h"
#include "host/draw/RenderPass.h"
#include "host/draw/Sight.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/objects/GameObject.h"

namespace host {

REGISTER(Camera);

namespace {
std::vector<Camera*> cameras;
}  // namespace

Camera* Camera::Main() {
  // Searches the list as it stands: in the order of enabling, or as All last sorted it.
  for (Camera* camera : cameras)
    if (camera->gameObject()->Tag() == "MainCamera") return camera;
  return nullptr;
}

const std::vector<Camera*>& Camera::All() {
  auto deeper = [](const Camera* a, const Camera* b) { return a->Depth() < b->Depth(); };
  // An insertion sort in place: each camera is rotated to just behind those before it that are no
  // deeper, so equal depths keep their order. Depths 1, 0, 0 become 0, 1, 0 and then 0, 0, 1.
  for (auto at = cameras.begin(); at != cameras.end(); ++at)
    std::rotate(std::upper_bound(cameras.begin(), at, *at, deeper), at, at + 1);
  return cameras;
}

void Camera::OnEnable() { cameras.push_back(this); }
void Camera::OnDisable() { std::erase(cameras, this); }

Rect Camera::PixelRect() const {
  float width = float(v_.target ? v_.target->Width() : Screen::Width());
  float height = float(v_.target ? v_.target->Height() : Screen::Height());
  const Rect& part = v_.viewport;
  // On a screen of 1280 by 720, the viewport {0.5, 0, 0.5, 1} gives {640, 0, 640, 720}.
  return {part.x * width, part.y * height, part.width * width, part.height * height};
}

float Camera::Aspect() const {
  Rect pixels = PixelRect();
  return pixels.height > 0 ? pixels.width / pixels.height : 1;
}

bool Camera::RequiresDepthTexture() const {
  if (v_.depthTexture != CameraOption::UsePipelineSettings) return v_.depthTexture == CameraOption::On;
  return ClearsColor() && PipelineAsset::Current().supportsCameraDepthTexture;
}
bool Camera::RequiresColorTexture() const {
  if (v_.opaqueTexture != CameraOption::UsePipelineSettings) return v_.opaqueTexture == CameraOption::On;
  return ClearsColor() && PipelineAsset::Current().supportsCameraOpaqueTexture;
}

Mat4 Camera::View() const {
  // The scale is fixed at 1, since that of the object would otherwise stretch the picture.
  return v_.freeView ? v_.view : glm::inverse(Compose(transform()->Position(), transform()->Rotation(), Vec3(1)));
}

Mat4 Camera::Projection() const {
  if (v_.freeProjection) return v_.projection;
  float aspect = Aspect();
  // Left-handed, as the camera looks along +z, and with depths from -1 to 1; the oblique
  // projection and the rays below rely on that range.
  if (!v_.orthographic) return glm::perspectiveLH_NO(glm::radians(v_.fieldOfView), aspect, v_.nearClip, v_.farClip);
  return glm::orthoLH_NO(-v_.size * aspect, v_.size * aspect, -v_.size, v_.size, v_.nearClip, v_.farClip);
}

Mat4 Camera::ObliqueProjection(const Vec4& plane) const {
  Mat4 projection = Projection();
  // The far plane tilts with it, through the corner of the view that is farthest from the new near plane.
  Vec4 corner = glm::inverse(projection) * Vec4(glm::sign(plane.x), glm::sign(plane.y), 1, 1);
  float reach = glm::dot(plane, corner);
  // The corner lies on the plane itself, and the next step would divide by zero.
  if (reach == 0) return projection;
  // Replaces the row that gives clip z, by plane * 2 / reach - w. On the plane the first term is
  // 0, so z = -w, the near side. At the corner, where w is 1, it is 2 - 1 = 1, the far side.
  for (int column = 0; column < 4; ++column) projection[column].z = plane[column] * 2 / reach - projection[column].w;
  return projection;
}

std::array<Plane, 6> Camera::FrustumPlanes() const { return Sight(View(), Projection()).Planes(); }

Vec3 Camera::WorldToViewportPoint(const Vec3& world) const {
  Vec4 view = View() * Vec4(world, 1), clip = Projection() * view;
  // On the plane of the camera itself there is no such point.
  float w = std::abs(clip.w) > 1e-7f ? clip.w : 1e-7f;
  // x and y go from -1..1 to 0..1, while z is taken before the division and stays a distance. It
  // is negative behind the camera, where a perspective view also mirrors x and y.
  return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, view.z};
}

Vec3 Camera::ViewportToWorldPoint(const Vec3& viewport) const {
  Ray ray = ViewportPointToRay(viewport);
  Mat4 view = View();
  // How much depth one unit along the ray gains, and the depth it starts from. At the top edge of
  // a 60 degree view, along is cos 30 = 0.866; from 0.3 to a depth of 10 takes 9.7 / 0.866 = 11.2
  // units.
  float along = (view * Vec4(ray.direction, 0)).z, start = (view * Vec4(ray.origin, 1)).z;
  return ray.Point((viewport.z - start) / along);
}

Ray Camera::ViewportPointToRay(const Vec2& viewport) const {
  // The direction is found in the camera's own space: far from the world's origin two points so near each other are too coarse.
  Mat4 back = glm::inverse(Projection()), toWorld = glm::inverse(View());
  auto unproject = [&](float z) {
    Vec4 point = back * Vec4(viewport * 2.0f - 1.0f, z, 1);
    return Vec3(point) / point.w;
  };
  Vec3 origin = unproject(-1);
  // The ray starts on the near plane, at depth -1, and goes through the point at depth 0. With
  // clip planes at 0.3 and 1000 that one is only about 0.6 away. A fourth component of 1 lets the
  // origin be moved, 0 keeps the direction free of it.
  return {Vec3(toWorld * Vec4(origin, 1)), glm::normalize(Vec3(toWorld * Vec4(unproject(0) - origin, 0)))};
}

Vec3 Camera::ViewportToScreenPoint(const Vec3& viewport) const {
  Rect pixels = PixelRect();
  return {pixels.x + viewport.x * pixels.width, pixels.y + viewport.y * pixels.height, viewport.z};
}
Vec3 Camera::ScreenToViewportPoint(const Vec3& screen) const {
  Rect pixels = PixelRect();
  return {(screen.x - pixels.x) / pixels.width, (screen.y - pixels.y) / pixels.height, screen.z};
}
Vec3 Camera::WorldToScreenPoint(const Vec3& world) const { return ViewportToScreenPoint(WorldToViewportPoint(world)); }
Vec3 Camera::ScreenToWorldPoint(const Vec3& screen) const { return ViewportToWorldPoint(ScreenToViewportPoint(screen)); }
Ray Camera::ScreenPointToRay(const Vec2& screen) const { return ViewportPointToRay(ScreenToViewportPoint(Vec3(screen, 0))); }

// The target, the viewport and matrices set by hand come along in v_; overlays and passes are
// outside it and stay this camera's own.
void Camera::CopyFrom(const Camera& other) {
  v_ = other.v_;
  transform()->Position(other.transform()->Position());
  transform()->Rotation(other.transform()->Rotation());
}

void Camera::AddPass(std::shared_ptr<RenderPass> pass) {
  // The upper bound puts a pass behind those with the same event, so equals run in the order they
  // were added.
  auto at = std::ranges::upper_bound(passes_, pass->event, {}, [](const auto& other) { return other->event; });
  passes_.insert(at, std::move(pass));
}
void Camera::RemovePass(std::string_view name) {
  std::erase_if(passes_, [&](const auto& pass) { return pass->name == name; });
}

// A view or projection set by hand is not among these fields.
void Camera::Fields(FieldList& f) {
  f("orthographic", v_.orthographic);
  f("orthographicSize", v_.size);
  f("fieldOfView", v_.fieldOfView);
  f("nearClip", v_.nearClip);
  f("farClip", v_.farClip);
  f("depth", v_.depth);
  f("cullingMask", v_.cullingMask);
  f("clear", v_.clear);
  f("backgroundColor", v_.background);
  f("viewport", v_.viewport);
  f("targetTexture", v_.target);
  f("overlay", v_.overlay);
  f("overlays", overlays_);
  f("rendererIndex", v_.renderer);
  f("ignoreRenderScale", v_.ignoreRenderScale);
  f("allowHdr", v_.hdr);
  f("postProcessing", v_.post);
  f("antialiasing", v_.antialiasing);
  f("volumeLayerMask", v_.volumeLayers);
  f("depthTexture", v_.depthTexture);
  f("opaqueTexture", v_.opaqueTexture);
}

}  // namespace host
