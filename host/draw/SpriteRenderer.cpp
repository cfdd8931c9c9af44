#include "host/draw/SpriteRenderer.h"

#include "host/draw/BuiltIn.h"
#include "host/objects/GameObject.h"

namespace host {

REGISTER(SpriteRenderer);

Bounds SpriteRenderer::Bounds() const {
  host::Sprite* sprite = Sprite();
  if (!sprite) return {transform()->Position()};
  Vec2 size = Vec2(sprite->Rect().width, sprite->Rect().height) / sprite->PixelsPerUnit();
  return host::Bounds{Vec3((Vec2(0.5f) - sprite->Pivot()) * size, 0), Vec3(size * 0.5f, 0)}.Transformed(transform()->World());
}

void SpriteRenderer::Collect(DrawList& list) {
  host::Sprite* sprite = Sprite();
  if (!sprite) return;
  const Mat4& world = transform()->World();
  Vec2 size = Vec2(sprite->Rect().width, sprite->Rect().height) / sprite->PixelsPerUnit();
  Vec3 right = Vec3(world[0]) * size.x, up = Vec3(world[1]) * size.y;
  Vec3 corner = Vec3(world[3]) - right * sprite->Pivot().x - up * sprite->Pivot().y;
  Vec4 uv = sprite->OuterUv();
  if (flipX_) std::swap(uv.x, uv.z);
  if (flipY_) std::swap(uv.y, uv.w);
  Color32 color = ToColor32(color_);
  corners_[0] = {corner, color, {uv.x, uv.y}};
  corners_[1] = {corner + up, color, {uv.x, uv.w}};
  corners_[2] = {corner + up + right, color, {uv.z, uv.w}};
  corners_[3] = {corner + right, color, {uv.z, uv.y}};
  host::Material* material = SharedMaterial();
  list.AddSprite(corners_, sprite->Texture(), material ? *material : *BuiltInMaterial("sprite"));
}

void SpriteRenderer::Fields(FieldList& f) {
  Renderer::Fields(f);
  f("sprite", sprite_);
  f("color", color_);
  f("flipX", flipX_);
  f("flipY", flipY_);
}

}  // namespace host
