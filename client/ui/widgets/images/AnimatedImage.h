#pragma once
#include "host/canvas/Image.h"
#include "host/draw/Sprite.h"

namespace VkGUI {

// Flips through its sprites, from the moment at which there is one for each of `animationNames`.
class AnimatedImage : public host::Image {
  DESCRIBE(AnimatedImage, host::Image)

 public:
  std::vector<std::string> animationNames;
  bool m_isPlayOnce = false;  // it disables itself after its last frame

  int FPS() const { return fps_; }
  void FPS(int fps) { fps_ = fps; }       // counts once it is enabled again
  void SetFPS(int fps);                   // at once, from the first frame
  float Delay() const { return delay_; }  // seconds more for the last frame
  void Delay(float seconds) { delay_ = seconds; }
  std::vector<Ref<host::Sprite>>& Sprites() { return sprites_; }
  void Sprites(std::vector<Ref<host::Sprite>> sprites);

  void ResetSelf();
  bool IsSpriteResValid();
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void OnEnable() override;
  void Update() override;

 private:
  bool Advance();  // false while the last frame stays

  std::vector<Ref<host::Sprite>> sprites_;
  int fps_ = 25, idx_ = 0;
  float delay_ = 0, tpf_ = 0, accumulatedTime_ = 0;
  bool delayStarted_ = false, spritesLoaded_ = false, playedOnce_ = false;
};

}  // namespace VkGUI
