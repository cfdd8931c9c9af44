#include "host/draw/Sprite.h"

namespace host {

REGISTER(Sprite);

Vec4 Sprite::OuterUv() const {
  if (!texture_) return {0, 0, 1, 1};
  Vec2 size(texture_->Width(), texture_->Height());
  return {rect_.x / size.x, rect_.y / size.y, rect_.xMax() / size.x, rect_.yMax() / size.y};
}

Vec4 Sprite::InnerUv() const {
  if (!texture_) return {0, 0, 1, 1};
  Vec2 size(texture_->Width(), texture_->Height());
  return OuterUv() + Vec4(border_.x / size.x, border_.y / size.y, -border_.z / size.x, -border_.w / size.y);
}

}  // namespace host
