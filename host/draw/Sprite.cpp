#include "host/draw/Sprite.h"

namespace host {

REGISTER(Sprite);

Sprite::Sprite(host::Texture* texture, const host::Rect& rect, Vec2 pivot, float pixelsPerUnit, const Vec4& border)
    : texture_(texture), rect_(rect), pivot_(pivot), pixelsPerUnit_(pixelsPerUnit), border_(border) {
  float unit = 1 / pixelsPerUnit;
  place_ = {-pivot.x * rect.width * unit, -pivot.y * rect.height * unit, rect.width * unit, rect.height * unit};
  if (!texture) return;
  Vec4 size(texture->Width(), texture->Height(), texture->Width(), texture->Height());
  outerUv_ = Vec4(rect.x, rect.y, rect.xMax(), rect.yMax()) / size;
  innerUv_ = outerUv_ + Vec4(border.x, border.y, -border.z, -border.w) / size;
}

}  // namespace host
