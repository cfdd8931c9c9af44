#pragma once
#include "host/draw/Texture.h"

namespace host {

// A part of a texture, for SpriteRenderers and canvas images.
class Sprite : public Object {
  DESCRIBE(Sprite, Object)

 public:
  Sprite() = default;
  // `rect` in pixels from the lower left; `border` is left, bottom, right, top: the parts that a sliced image keeps.
  // `padding` is the empty margin that was trimmed off when it was packed: the sprite is so much larger than `rect`.
  Sprite(host::Texture* texture, const host::Rect& rect, Vec2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 100,
         const Vec4& border = Vec4(0), const Vec4& padding = Vec4(0));
  // The whole texture.
  explicit Sprite(host::Texture* texture) : Sprite(texture, {0, 0, float(texture->Width()), float(texture->Height())}) {}

  host::Texture* Texture() const { return texture_; }
  const host::Rect& Rect() const { return rect_; }
  Vec2 Pivot() const { return pivot_; }  // 0 to 1
  float PixelsPerUnit() const { return pixelsPerUnit_; }
  const Vec4& Border() const { return border_; }
  const Vec4& Padding() const { return padding_; }
  // Left, bottom, right, top in the texture, from 0 to 1: of the whole, and of what lies inside the border.
  const Vec4& OuterUv() const { return outerUv_; }
  const Vec4& InnerUv() const { return innerUv_; }
  // Its place around the pivot, in units.
  const host::Rect& Place() const { return place_; }

 private:
  Ref<host::Texture> texture_;
  host::Rect rect_, place_;
  Vec2 pivot_{0.5f};
  float pixelsPerUnit_ = 100;
  Vec4 border_{0}, padding_{0}, outerUv_{0, 0, 1, 1}, innerUv_{0, 0, 1, 1};
};

}  // namespace host
