/*
 * Turns a sprite into the four corners of a rectangle and hands them to the draw list. Shape
 * carries the sprite's place from its object into the world, and both Bounds and Collect build on
 * it, so the box and the drawn corners agree.
 */
#include "host/draw/SpriteRenderer.h"

#include "host/draw/BuiltIn.h"
#include "host/draw/DrawList.h"
#include "host/objects/GameObject.h"

namespace host {

REGISTER(SpriteRenderer);

struct SpriteRenderer::Shape {
  Vec3 corner, right, up;  // the lower left corner and the sides from there

  Shape(const Mat4& world, const Rect& place)
      : corner(Vec3(world[0]) * place.x + Vec3(world[1]) * place.y + Vec3(world[3])),
        right(Vec3(world[0]) * place.width),
        up(Vec3(world[1]) * place.height) {}
  // Abs keeps the extents positive when the object is turned or mirrored: a side of (-2, 0, 0)
  // still adds 1.
  host::Bounds Box() const { return {corner + (right + up) * 0.5f, (Abs(right) + Abs(up)) * 0.5f}; }
};

Bounds SpriteRenderer::Bounds() const {
  host::Sprite* sprite = Sprite();
  return sprite ? Shape(transform()->World(), sprite->Place()).Box() : host::Bounds{transform()->Position()};
}

void SpriteRenderer::Collect(DrawList& list) {
  host::Sprite* sprite = Sprite();
  if (!sprite) return;
  Shape shape(transform()->World(), sprite->Place());
  if (!list.Begin(*this, shape.Box())) return;
  Vec4 uv = sprite->OuterUv();
  // Flipping swaps texture coordinates and leaves the corners where they are, so the box stays the
  // same.
  if (flipX_) std::swap(uv.x, uv.z);
  if (flipY_) std::swap(uv.y, uv.w);
  host::Material* material = SharedMaterial();
  static Ref<host::Material> plain;
  if (!material) {
    if (!plain) plain = BuiltInMaterial("sprite");
    material = plain;
  }
  SpriteVertex* corners = list.AddSprite(sprite->Texture(), *material);
  corners[0] = {shape.corner, bytes_, {uv.x, uv.y}};
  corners[1] = {shape.corner + shape.up, bytes_, {uv.x, uv.w}};
  corners[2] = {shape.corner + shape.up + shape.right, bytes_, {uv.z, uv.w}};
  corners[3] = {shape.corner + shape.right, bytes_, {uv.z, uv.y}};
}

void SpriteRenderer::Fields(FieldList& f) {
  Renderer::Fields(f);
  f("sprite", sprite_);
  f("color", color_);
  // Goes through the setter so that bytes_, which Collect writes into the vertices, follows a
  // color that f has changed.
  Color(color_);
  f("flipX", flipX_);
  f("flipY", flipY_);
}

}  // namespace host
