#include "host/draw/SpriteRenderer.h"

#include "host/draw/BuiltIn.h"
#include "host/draw/DrawList.h"
#include "host/objects/GameObject.h"

namespace host {

REGISTER(SpriteRenderer);

Bounds SpriteRenderer::Bounds() const {
  host::Sprite* sprite = Sprite();
  if (!sprite) return {transform()->Position()};
  const Rect& place = sprite->Place();
  const Mat4& world = transform()->World();
  Vec3 right = Vec3(world[0]) * place.width, up = Vec3(world[1]) * place.height;
  Vec2 center = place.Center();
  return {Vec3(world[0]) * center.x + Vec3(world[1]) * center.y + Vec3(world[3]), (Abs(right) + Abs(up)) * 0.5f};
}

void SpriteRenderer::Collect(DrawList& list) {
  host::Sprite* sprite = Sprite();
  if (!sprite) return;
  const Rect& place = sprite->Place();
  const Mat4& world = transform()->World();
  Vec3 right = Vec3(world[0]) * place.width, up = Vec3(world[1]) * place.height;
  Vec3 corner = Vec3(world[0]) * place.x + Vec3(world[1]) * place.y + Vec3(world[3]);
  Vec4 uv = sprite->OuterUv();
  if (flipX_) std::swap(uv.x, uv.z);
  if (flipY_) std::swap(uv.y, uv.w);
  host::Material* material = SharedMaterial();
  static Ref<host::Material> plain;
  if (!material && !(material = plain)) plain = material = BuiltInMaterial("sprite");
  SpriteVertex* corners = list.AddSprite(sprite->Texture(), *material);
  corners[0] = {corner, bytes_, {uv.x, uv.y}};
  corners[1] = {corner + up, bytes_, {uv.x, uv.w}};
  corners[2] = {corner + up + right, bytes_, {uv.z, uv.w}};
  corners[3] = {corner + right, bytes_, {uv.z, uv.y}};
}

void SpriteRenderer::Fields(FieldList& f) {
  Renderer::Fields(f);
  f("sprite", sprite_);
  f("color", color_);
  Color(color_);
  f("flipX", flipX_);
  f("flipY", flipY_);
}

}  // namespace host
