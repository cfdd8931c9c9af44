/*
 * Replaces the mesh of a simple image or a raw image with one quad. ClipUV stores the window and
 * marks the graphic dirty; when the mesh is next built, ModifyMesh looks for an image with a
 * sprite first, then for a raw image with a texture. Both ways end in Fill, which writes the
 * corners with two sets of texture coordinates. Where neither is found, the mesh stays as the
 * graphic made it.
 */
#include "ui/widgets/meshes/UIImageClipper.h"

#include "host/base/Vectors.h"
#include "host/canvas/RectTransform.h"
#include "host/draw/Sprite.h"
#include "host/objects/GameObject.h"

using host::Vec2;
using host::Vec4;

namespace SlgGame {

REGISTER(UIImageClipper);

namespace {

struct Box {
  Vec2 low, high;
  Vec2 At(const Vec2& part) const { return glm::mix(low, high, part); }
};

void Fill(host::UIMesh& mesh, const host::Color& color, const Box& place, const Box& uv0, const Box& uv1) {
  mesh.Clear();
  for (Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)})
    UIImageClipper::FillVertexHelper(mesh, {place.At(corner), 0}, color, uv0.At(corner), uv1.At(corner));
  mesh.AddQuadTriangles(0);
}

}  // namespace

void UIImageClipper::ClipUV(const Vec4& window) {
  Vec4 clamped = glm::clamp(window, 0.0f, 1.0f);
  // Compared after clamping, so windows that differ only outside the sprite cause no rebuild:
  // {-0.5, 0, 2, 1} equals {0, 0, 1, 1}.
  if (host::Same(clamped, _ClipUV)) return;
  _ClipUV = clamped;
  SetDirty();
}
void UIImageClipper::SetDirty() {
  if (_Image()) _Image()->SetVerticesDirty();
  else if (_RawImage()) _RawImage()->SetVerticesDirty();
}

host::Image* UIImageClipper::_Image() const {
  auto* image = GetComponent<host::Image>();
  return image && image->Type() == host::ImageType::Simple ? image : nullptr;
}
host::RawImage* UIImageClipper::_RawImage() const { return GetComponent<host::RawImage>(); }

bool UIImageClipper::TryGetImageSprite(host::Image*& image, host::Sprite*& sprite) const {
  image = _Image();
  return (sprite = image ? image->Drawn() : nullptr);
}
bool UIImageClipper::TryGetRawImageTexture(host::RawImage*& rawImage, host::Texture*& texture) const {
  rawImage = _RawImage();
  return (texture = rawImage ? rawImage->MainTexture() : nullptr);
}
bool UIImageClipper::Clippable() const { return (_Image() && _Image()->Drawn()) || (_RawImage() && _RawImage()->MainTexture()); }

void UIImageClipper::ModifyMesh(host::UIMesh& mesh) {
  // These need no initial values, because each TryGet sets both of its outputs even when it
  // returns false.
  host::Image* image;
  host::Sprite* sprite;
  host::RawImage* rawImage;
  host::Texture* texture;
  if (TryGetImageSprite(image, sprite)) ModifyImageMesh(mesh, *image, *sprite);
  else if (TryGetRawImageTexture(rawImage, texture)) ModifyRawImageMesh(mesh, *rawImage, *texture);
}
void UIImageClipper::ModifyMesh(host::Mesh&) { throw std::logic_error("UIImageClipper changes only the meshes of graphics"); }

void UIImageClipper::ModifyImageMesh(host::UIMesh& mesh, const host::Image& image, const host::Sprite& sprite) const {
  Vec2 size = image.rectTransform()->Size(), pivot = image.rectTransform()->Pivot(),
       whole(sprite.Rect().width, sprite.Rect().height);
  // The sizes of the sprite are divisors below. An empty rectangle or sprite keeps the mesh it
  // has.
  if (size.x <= 0 || size.y <= 0 || whole.x <= 0 || whole.y <= 0) return;
  // A sprite of 100 by 100 in a rectangle of 200 by 100 gets 100 by 100. The corners are measured
  // from the pivot, so the smaller quad stays around it.
  if (image.PreserveAspect()) size = whole * std::min(size.x / whole.x, size.y / whole.y);

  const Vec4 &padding = sprite.Padding(), &outer = sprite.OuterUv();
  // Padding of {10, 0, 0, 20} on a sprite of 100 by 100 gives content from (0.1, 0) to (1, 0.8).
  Box content{Vec2(padding) / whole, 1.0f - Vec2(padding.z, padding.w) / whole}, window{Vec2(_ClipUV), {_ClipUV.z, _ClipUV.w}};
  // Where the window reaches into the padding the quad is pulled in; elsewhere the texture coordinates are.
  Vec2 overLow = content.low - window.low, overHigh = window.high - content.high;
  // With that content, a window from 0.05 on the left makes overLow 0.05, and the quad starts at
  // 0.05 of the width.
  Box across{glm::max(overLow, 0.0f), 1.0f - glm::max(overHigh, 0.0f)};
  Vec2 uvLow(outer), uvHigh(outer.z, outer.w), uvPerPart = (uvHigh - uvLow) / (content.high - content.low);
  // A window from 0.4 in height makes overLow -0.4. At 1 / 0.8 = 1.25 texture units a part, the
  // lower coordinate moves from 0 to 0.5.
  Box uv{uvLow - uvPerPart * glm::min(overLow, 0.0f), uvHigh + uvPerPart * glm::min(overHigh, 0.0f)};
  Fill(mesh, image.Color(), {(across.low - pivot) * size, (across.high - pivot) * size}, uv, across);
}

void UIImageClipper::ModifyRawImageMesh(host::UIMesh& mesh, const host::RawImage& rawImage, const host::Texture&) const {
  auto box = [](const host::Rect& rect) { return Box{{rect.x, rect.y}, {rect.xMax(), rect.yMax()}}; };
  Fill(mesh, rawImage.Color(), box(rawImage.rectTransform()->Rect()), box(rawImage.UvRect()), {Vec2(0), Vec2(1)});
}

void UIImageClipper::FillVertexHelper(host::UIMesh& mesh, const host::Vec3& position, const host::Color& color, const Vec2& uv0,
                                      const Vec2& uv1) {
  mesh.vertices.push_back({position, host::ToColor32(color), uv0});
  // Follows the push, so that the last extra entry belongs to this vertex.
  mesh.Extra().back().uv1 = Vec4(uv1, 0, 0);
}

}  // namespace SlgGame
