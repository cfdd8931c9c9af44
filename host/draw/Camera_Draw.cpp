#include <cmath>
#include <memory>

#include "host/base/Log.h"
#include "host/draw/Camera.h"
#include "host/draw/DrawList.h"
#include "host/draw/DrawSteps.h"
#include "host/draw/Graphics.h"
#include "host/draw/RenderPass.h"
#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"

namespace host {
namespace {

// The six sides of what a camera sees, pointing inwards, laid out so that four are tested at once (the last two twice).
struct Sight {
  struct Sides {
    float x[4], y[4], z[4], distance[4];
    float sizeX[4], sizeY[4], sizeZ[4];  // without signs
  } sides[2];

  explicit Sight(const Mat4& viewProjection) {
    Mat4 rows = glm::transpose(viewProjection);
    for (int i = 0; i < 8; ++i) {
      int row = i < 6 ? i / 2 : 2, at = i % 4;
      Vec4 side = i % 2 ? rows[3] - rows[row] : rows[3] + rows[row];
      Sides& to = sides[i / 4];
      to.x[at] = side.x, to.y[at] = side.y, to.z[at] = side.z, to.distance[at] = side.w;
      to.sizeX[at] = std::fabs(side.x), to.sizeY[at] = std::fabs(side.y), to.sizeZ[at] = std::fabs(side.z);
    }
  }
  bool Sees(const Bounds& box) const {
    Vec3 c = box.center, e = box.extents;
    for (const Sides& side : sides) {
      float inside[4];
      for (int i = 0; i < 4; ++i)
        inside[i] = side.x[i] * c.x + side.y[i] * c.y + side.z[i] * c.z + side.distance[i] + side.sizeX[i] * e.x +
                    side.sizeY[i] * e.y + side.sizeZ[i] * e.z;
      if (inside[0] < 0 || inside[1] < 0 || inside[2] < 0 || inside[3] < 0) return false;
    }
    return true;
  }
};

// Scene objects lie scattered in memory: asked for ahead of time, they are there when their turn comes.
constexpr size_t kAhead = 6;
void FetchAhead(const Renderer::Listed& one) {
  auto fetch = [](const void* thing, int lines) {
    for (int line = 0; line < lines; ++line) __builtin_prefetch(static_cast<const char*>(thing) + line * 64);
  };
  if (!one.renderer) return;
  fetch(one.renderer, 4);
  fetch(one.object, 3);
  fetch(&one.transform->LocalPosition(), 2);
}

}  // namespace

void Camera::Render() {
  if (!Gpu::Current()) return;
  Draw(false);
  for (size_t i = 0; i < overlays_.size(); ++i) {
    Camera* overlay = overlays_[i];
    if (!overlay || overlay == this || !overlay->ActiveAndEnabled()) continue;
    // Into this camera's picture, as long as it draws.
    struct Lent {
      Values &to, kept = to;
      ~Lent() { to.target = kept.target, to.viewport = kept.viewport; }
    } lent{overlay->v_};
    overlay->v_.target = v_.target, overlay->v_.viewport = v_.viewport;
    overlay->Draw(true);
  }
}

void Camera::Draw(bool overlay) {
  // One for each camera that is drawing: a pass may draw another camera.
  static std::vector<std::unique_ptr<DrawList>> lists;
  static size_t drawing = 0;
  struct Level {
    Level() { ++drawing; }
    ~Level() { --drawing; }
  } level;
  if (lists.size() < drawing) lists.push_back(std::make_unique<DrawList>());
  DrawList& list = *lists[drawing - 1];
  list.Clear();

  Mat4 view = View();
  Sight sight(Projection() * view);
  Vec4 depth = glm::transpose(view)[2];
  const std::vector<Renderer::Listed>& renderers = Renderer::All();
  for (size_t i = 0; i < renderers.size(); ++i) {
    if (i + kAhead < renderers.size()) FetchAhead(renderers[i + kAhead]);
    Renderer* renderer = renderers[i].renderer;
    if (!renderer) continue;
    int layer = renderers[i].object->Layer();
    if (!(v_.cullingMask >> layer & 1)) continue;
    Bounds bounds = renderer->Bounds();
    if (!sight.Sees(bounds)) continue;
    list.Begin(*renderer, layer, glm::dot(depth, Vec4(bounds.center, 1)));
    renderer->Collect(list);
  }
  CollectInstances(*this, depth, list);
  Graphics::Collecting()(*this, list);
  list.Sort();

  PassContext context(*this, *Gpu::Current(), list);
  context.Aim();
  if (v_.clear == ClearFlags::Color && !overlay) context.gpu_.Clear(&v_.background, true);
  else if (v_.clear != ClearFlags::Nothing) context.gpu_.Clear(nullptr, true);
  // By their place, since a pass may add others.
  for (size_t i = 0; i < passes_.size(); ++i) {
    std::shared_ptr<RenderPass> pass = passes_[i];
    if (!pass->enabled) continue;
    try {
      pass->Run(context);
    } catch (...) {
      Console::WriteException(std::current_exception());
    }
    context.target_ = nullptr;
  }
}

}  // namespace host
