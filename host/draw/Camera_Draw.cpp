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

  Sight sight(View(), Projection());
  list.Clear(sight);
  const std::vector<Renderer::Listed>& renderers = Renderer::All();
  for (size_t i = 0; i < renderers.size(); ++i) {
    if (i + kAhead < renderers.size()) FetchAhead(renderers[i + kAhead]);
    if (renderers[i].renderer && (v_.cullingMask >> renderers[i].object->Layer() & 1)) renderers[i].renderer->Collect(list);
  }
  CollectInstances(*this, sight, list);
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
