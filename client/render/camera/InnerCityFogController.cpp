/*
 * Keeps a control picture of the fog over a grid of blocks and draws brushes into it where fog is
 * to go. InitAndClear makes the picture and sets the grid's scale, which the other calls need;
 * DetectArea and ClearAllFog only queue areas. Update then widens them and draws them until they
 * reach their radius. The player hands the same picture to its material, so it has to come after
 * InitAndClear.
 */
#include "render/camera/InnerCityFogController.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/base/Numbers.h"
#include "host/draw/Graphics.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"

using namespace host;
using VlkGame::D;

REGISTER(InnerCityFogController);
REGISTER(InnerCityFogPlayer);

static Ref<InnerCityFogController> controller;

InnerCityFogController* InnerCityFogController::GetInst() { return controller; }
void InnerCityFogController::ForceAwake() { controller = this; }

void InnerCityFogController::Awake() {
  if (controller && controller != this) D::Error("InnerCityFogController只能存在一个");
  else controller = this;
}

void InnerCityFogController::InitAndClear(int width, int height, std::span<const Vec2> points, int pixelPerBlock) {
  constexpr int kLargest = 8192;
  // Multiplied as 64 bits, so that an overflow cannot slip past the check of the size.
  int64_t across = int64_t(width) * pixelPerBlock, up = int64_t(height) * pixelPerBlock;
  if (std::min({width, height, pixelPerBlock}) < 1 || std::max(across, up) > kLargest)
    return D::Error("[InnerCityFogController] there is no picture of {0} x {1} pixels", across, up);
  if (!controlTex) {
    TextureFormat format = RenderTexture::Supports(TextureFormat::R8) ? TextureFormat::R8 : RenderTexture::kHdr;
    controlTex = new RenderTexture({.width = int(across), .height = int(up), .format = format, .mips = true});
    controlTex->WrapMode(Wrap::Clamp);
  } else if (controlTex->Width() != across || controlTex->Height() != up) {
    D::Error("控制图尺寸{0}{1} {2}{3}对不上 各内城控制图尺寸应该一致", controlTex->Width(), controlTex->Height(), across, up);
  }
  blocks_ = {width, height};
  // The picture spans -1 to 1, so with 4 blocks each takes 0.5. This must be set before
  // DetectArea, which converts points with it.
  perBlock_ = 2.0f / blocks_;
  list.clear();
  Graphics::Clear(*controlTex, {1, 1, 1, 1});
  DetectArea({0, 0}, points, false);
}

void InnerCityFogController::DetectArea(Vec2 center, std::span<const Vec2> points, bool needAnim) {
  float radius = 0;
  std::vector<Mat4> brushes;
  for (Vec2 point : points) {
    if (float distance = glm::distance(point, center); distance > radius) radius = distance + quadSize;
    // Neighbours are turned differently, so that the brush leaves no pattern.
    auto quarters = float((int64_t(Truncate(point.x)) * 5 + int64_t(Truncate(point.y)) * 3) % 4);
    Mat4 place = Compose({ConvertPointToProjectUV(point), 0}, Quat(1, 0, 0, 0), {perBlock_ * quadSize, 1});
    brushes.push_back(place * glm::mat4_cast(FromEuler({0, 0, quarters * 90})));
  }
  // Without points, or with one at the centre, the radius would be 0; one brush size is the least.
  Add(center, std::move(brushes), std::max(radius, quadSize), needAnim);
}

void InnerCityFogController::ClearAllFog(Vec2 center, bool needAnim) {
  // The distance to the farthest corner: on 4 x 4 blocks from (1, 1) it is the length of (3, 3),
  // about 4.24.
  float radius = glm::length(glm::max(glm::abs(center), glm::abs(blocks_ - center)));
  Add(center, {Compose(Vec3(0), Quat(1, 0, 0, 0), Vec3(2))}, radius, needAnim);
}

void InnerCityFogController::Add(Vec2 center, std::vector<Mat4> brushes, float radius, bool needAnim) {
  if (!controlTex || !mesh || !mat) return D::Error("[InnerCityFogController] {0} lacks its picture, mesh or material", Name());
  if (needAnim && dissolveSpeed <= 0) D::Error("[InnerCityFogController] {0} has no dissolveSpeed", Name());
  // An area without animation starts at its full radius, so the next Update draws it once and
  // drops it. One without speed is treated alike, as it would never arrive.
  list.push_back({ConvertPointToProjectUV(center), std::move(brushes), radius, needAnim && dissolveSpeed > 0 ? 0 : radius});
}

void InnerCityFogController::Update() {
  // From the back, so that erasing an area does not shift those still to come.
  for (size_t i = list.size(); i-- > 0;) {
    DissolveArea& area = list[i];
    area.reached = std::min(area.reached + Clock::DeltaTime() * std::max(dissolveSpeed, 0.0f), area.radius);
    // Drawn before the check below, so that the full radius also reaches the picture.
    if (controlTex && mesh && mat) Draw(area);
    if (area.reached >= area.radius) list.erase(list.begin() + std::ptrdiff_t(i));
  }
}

void InnerCityFogController::Draw(const DissolveArea& area) {
  static const PropertyId params = "_InnerCityDissolveParams";
  float block = std::max(perBlock_.x, perBlock_.y);
  Shader::Globals().SetVector(params, {area.center, block * (area.reached + fadeRadius), block * area.reached});
  // One draw takes at most MAX_INSTANCTING_COUNT brushes; larger areas go in several parts with
  // the same parameters.
  for (std::span rest(area.matrixList); !rest.empty();) {
    size_t count = std::min(rest.size(), MAX_INSTANCTING_COUNT);
    Graphics::DrawInto(*controlTex, *mesh, *mat, rest.first(count));
    rest = rest.subspan(count);
  }
}

void InnerCityFogController::Fields(FieldList& f) {
  f("dissolveSpeed", dissolveSpeed);
  f("mesh", mesh);
  f("mat", mat);
  f("fadeRadius", fadeRadius);
  f("quadSize", quadSize);
}

void InnerCityFogPlayer::ForceAwake() {
  auto* renderer = GetComponent<MeshRenderer>();
  if (!renderer || !renderer->SharedMaterial() || !controller || !controller->GetControlTex())
    return D::Error("[InnerCityFogPlayer] {0} lacks its material, or a controller that has a picture", Name());
  renderer->SharedMaterial()->SetTexture("_FogControlTex", controller->GetControlTex());
}
