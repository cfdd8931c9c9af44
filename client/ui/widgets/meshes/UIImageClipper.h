#pragma once
#include "host/canvas/Image.h"

namespace host {
class Mesh;
}

namespace SlgGame {

// Stretches a window of the sprite over the simple image on its object. Each vertex also gets its place across the
// rectangle, from 0 to 1, as uv1; a raw image gets only that.
class UIImageClipper : public host::MeshEffect {
  DESCRIBE(UIImageClipper, host::MeshEffect)

 public:
  // Left, bottom, right, top, in parts of the sprite with its padding.
  const host::Vec4& ClipUV() const { return _ClipUV; }
  void ClipUV(const host::Vec4& window);
  bool Clippable() const;
  void SetDirty();

  host::Image* _Image() const;  // none unless it is a simple one
  host::RawImage* _RawImage() const;
  bool TryGetImageSprite(host::Image*& image, host::Sprite*& sprite) const;
  bool TryGetRawImageTexture(host::RawImage*& rawImage, host::Texture*& texture) const;

  void ModifyMesh(host::UIMesh& mesh) override;
  [[noreturn]] void ModifyMesh(host::Mesh& mesh);  // it works on a canvas alone: std::logic_error
  void ModifyImageMesh(host::UIMesh& mesh, const host::Image& image, const host::Sprite& sprite) const;
  void ModifyRawImageMesh(host::UIMesh& mesh, const host::RawImage& rawImage, const host::Texture& texture) const;
  static void FillVertexHelper(host::UIMesh& mesh, const host::Vec3& position, const host::Color& color, const host::Vec2& uv0,
                               const host::Vec2& uv1);
  void Fields(host::FieldList& f) override { f("clipUV", _ClipUV); }

 protected:
  // Switching it leaves the mesh as it is.
  void OnEnable() override { UIBehaviour::OnEnable(); }
  void OnDisable() override { UIBehaviour::OnDisable(); }

 private:
  host::Vec4 _ClipUV{0, 0, 1, 1};
};

}  // namespace SlgGame
