/*
 * Works out a sprite's full rectangle, its place in units around the pivot and its texture
 * coordinates; without a texture the coordinates are left alone.
 */
#include "host/draw/Sprite.h"

namespace host {

REGISTER(Sprite);

Sprite::Sprite(host::Texture* texture, const host::Rect& rect, Vec2 pivot, float pixelsPerUnit, const Vec4& border,
               const Vec4& padding)
    : texture_(texture), pivot_(pivot), pixelsPerUnit_(pixelsPerUnit), border_(border), padding_(padding) {
  rect_ = {rect.x - padding.x, rect.y - padding.y, rect.width + padding.x + padding.z, rect.height + padding.y + padding.w};
  float unit = 1 / pixelsPerUnit;
  place_ = {(padding.x - pivot.x * rect_.width) * unit, (padding.y - pivot.y * rect_.height) * unit, rect.width * unit,
            rect.height * unit};
  if (!texture) return;
  Vec4 size(texture->Width(), texture->Height(), texture->Width(), texture->Height());
  outerUv_ = Vec4(rect.x, rect.y, rect.xMax(), rect.yMax()) / size;
  // Borders count from the padded edge, so padding comes off first: border 5 with padding 2 leaves
  // 3 pixels.
  innerUv_ = outerUv_ + glm::max(border - padding, Vec4(0)) * Vec4(1, 1, -1, -1) / size;
}

}  // namespace host
