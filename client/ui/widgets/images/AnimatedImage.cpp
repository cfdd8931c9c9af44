/*
 * Each update adds the frame's time to a store, and Advance spends it in steps of tpf_ to move the
 * index, whose sprite is then shown. No time counts until the sprites are complete. Enabling the
 * component starts it again from the first frame, at the rate in fps_.
 */
#include "ui/widgets/images/AnimatedImage.h"

#include "host/base/Clock.h"

namespace VkGUI {

REGISTER(AnimatedImage);

void AnimatedImage::Sprites(std::vector<Ref<host::Sprite>> sprites) {
  sprites_ = std::move(sprites);
  spritesLoaded_ = false;
}

void AnimatedImage::SetFPS(int fps) {
  fps_ = fps;
  // A rate of zero or less gives a step that time can't reach, so the picture stands still.
  tpf_ = fps > 0 ? 1.0f / float(std::min(fps, 1000)) : INFINITY;
  ResetSelf();
}

void AnimatedImage::ResetSelf() {
  idx_ = 0;
  accumulatedTime_ = 0;
  playedOnce_ = delayStarted_ = false;
}

bool AnimatedImage::IsSpriteResValid() {
  if (!spritesLoaded_ && sprites_.size() >= animationNames.size())
    spritesLoaded_ =
        std::ranges::all_of(std::span(sprites_).first(animationNames.size()), [](const auto& one) { return bool(one); });
  return spritesLoaded_;
}

void AnimatedImage::OnEnable() {
  Image::OnEnable();
  SetFPS(fps_);
}

void AnimatedImage::Update() {
  if (!IsSpriteResValid() || sprites_.empty()) return;
  if (m_isPlayOnce && playedOnce_) Enabled(false);
  accumulatedTime_ += host::Clock::DeltaTime();
  if (!Advance()) return;
  // A shorter list may have come since, and idx_ isn't reset with it.
  if (host::Sprite* frame = sprites_[size_t(idx_) % sprites_.size()]) Sprite(frame);
}

bool AnimatedImage::Advance() {
  int count = int(sprites_.size());
  // At 4 fps with a delay of 0.5, the last of three sprites shows for 0.25 + 0.5 seconds: the step
  // past it wraps the index to 0 and starts the delay, which holds the new picture back.
  while (!delayStarted_ && accumulatedTime_ >= tpf_ && !(m_isPlayOnce && playedOnce_)) {
    accumulatedTime_ -= tpf_;
    playedOnce_ |= ++idx_ >= count - 1;
    if (idx_ >= count) {
      idx_ = 0;
      delayStarted_ = delay_ > 0;
    }
  }
  if (!delayStarted_) return true;
  if (accumulatedTime_ < delay_) return false;
  accumulatedTime_ -= delay_;
  delayStarted_ = false;
  return true;
}

void AnimatedImage::Fields(host::FieldList& f) {
  Image::Fields(f);
  f("fps", fps_);
  f("sprites", sprites_);
  f("delay", delay_);
  f("isPlayOnce", m_isPlayOnce);
  f("animationNames", animationNames);
}

}  // namespace VkGUI
