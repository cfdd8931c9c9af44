#pragma once
#include "host/draw/Renderer.h"
#include "host/draw/Sprite.h"

namespace host {

// Shows a sprite in the x-y plane of its object. Sprites of one texture and material are drawn in one go.
class SpriteRenderer : public Renderer {
  DESCRIBE(SpriteRenderer, Renderer)

 public:
  SpriteRenderer() { CastShadows(ShadowCastingMode::Off); }

  host::Sprite* Sprite() const { return sprite_; }
  void Sprite(host::Sprite* sprite) { sprite_ = sprite; }
  const host::Color& Color() const { return color_; }
  void Color(const host::Color& color) {
    color_ = color;
    bytes_ = ToColor32(color);
  }
  bool FlipX() const { return flipX_; }
  void FlipX(bool flip) { flipX_ = flip; }

  host::Bounds Bounds() const override;
  void Collect(DrawList& list) override;
  void Fields(FieldList& f) override;

 private:
  struct Shape;
  Ref<host::Sprite> sprite_;
  host::Color color_;
  Color32 bytes_;  // the same
  bool flipX_ = false, flipY_ = false;
};

}  // namespace host
