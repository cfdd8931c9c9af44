/*
 * Draws a skeleton in the world, as sprites in the plane of its object. Player() starts the player
 * anew when the data has changed, Update moves it on, and Collect turns its quads into world
 * vertices. The named animation is started when it is set or when the object is switched on, and
 * own_ remembers that play to tell it from one the caller started.
 */
#include "host/skeleton/SkeletonRenderer.h"

#include "host/base/Clock.h"
#include "host/draw/BuiltIn.h"
#include "host/draw/DrawList.h"
#include "host/draw/Texture.h"
#include "host/objects/Fields.h"
#include "host/objects/Transform.h"

namespace host {

REGISTER(SkeletonRenderer);

SkeletonPlayer& SkeletonRenderer::Player() {
  if (player_.Data() != data_) {
    player_.Reset(data_);
    player_.Skin(initialSkin_);
  }
  return player_;
}

std::string_view SkeletonRenderer::AnimationName() {
  SkeletonPlayer::Entry entry = Player().Current(0);
  return entry ? std::string_view(entry->Animation().name) : "";
}

void SkeletonRenderer::AnimationName(std::string_view name) {
  // Without data the name is merely kept, for OnEnable to start once there is some.
  animation_ = std::string(name);
  if (name.empty()) Player().ClearTrack(0);
  else if (data_) own_ = Player().SetAnimation(0, data_->FindAnimation(name), Loop);
}

void SkeletonRenderer::OnEnable() {
  Renderer::OnEnable();
  if (!SharedMaterial()) SharedMaterial(BuiltInMaterial("skeleton"));
  if (const auto playing = Player().Current(0); animation_.empty() || (playing && playing != own_)) return;
  // An idle track gets no fade, so the animation starts sharply. The step of 0 then poses it at
  // once, and may call handlers for events at time 0.
  Player().ClearTrack(0);
  AnimationName(animation_);
  player_.Advance(0);
}

void SkeletonRenderer::Update() { Player().Advance(Clock::DeltaTime()); }

void SkeletonRenderer::OnDestroyed() {
  player_.ClearTracks();
  Renderer::OnDestroyed();
}

Bounds SkeletonRenderer::Bounds() const { return BoundsOf(player_.Quads()); }

Bounds SkeletonRenderer::BoundsOf(const std::vector<SkeletonPlayer::Quad>& quads) const {
  Vec2 min = quads.empty() ? Vec2(0) : quads[0].corners[0], max = min;
  for (const auto& quad : quads)
    for (Vec2 corner : quad.corners) {
      min = glm::min(min, corner);
      max = glm::max(max, corner);
    }
  return host::Bounds::Between({min, 0}, {max, 0}).Transformed(transform()->World());
}

void SkeletonRenderer::Collect(DrawList& list) {
  // The list is shared by all players, so nothing here may ask for quads again before the loop is
  // done.
  const auto& quads = Player().Quads();
  if (quads.empty() || !SharedMaterial() || !list.Begin(*this, BoundsOf(quads))) return;
  auto placed = [&](Vec2 corner) { return transform()->TransformPoint({corner, 0}); };
  SpriteVertex* to = list.AddSprites(data_->texture, *SharedMaterial(), quads.size());
  for (const auto& [corners, uvMin, uvMax, color] : quads) {
    *to++ = {placed(corners[0]), color, uvMin};
    *to++ = {placed(corners[1]), color, {uvMin.x, uvMax.y}};
    *to++ = {placed(corners[2]), color, uvMax};
    *to++ = {placed(corners[3]), color, {uvMax.x, uvMin.y}};
  }
}

void SkeletonRenderer::Fields(FieldList& f) {
  Renderer::Fields(f);
  f("data", data_);
  f("initialSkin", initialSkin_);
  f("animation", animation_);
  f("loop", Loop);
}

}  // namespace host
