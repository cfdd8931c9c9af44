#include "host/draw/RenderPass.h"

#include "host/device/Screen.h"
#include "host/draw/Camera.h"
#include "host/draw/DrawList.h"
#include "host/draw/DrawSteps.h"
#include "host/draw/Shader.h"
#include "host/objects/Transform.h"

namespace host {

PassContext::~PassContext() {
  for (auto [name, texture] : temporaries_) {
    Shader::Globals().SetTexture(name, nullptr);
    RenderTexture::Release(texture);
  }
}

void PassContext::Aim() {
  static const PropertyId view = "_ViewProjection", position = "_CameraPosition";
  Shader::Globals().SetMatrix(view, camera_.Projection() * camera_.View());
  Shader::Globals().SetVector(position, Vec4(camera_.transform()->Position(), 1));
  if (target_) return host::Aim(gpu_, target_);
  Rect pixels = camera_.PixelRect();
  RenderTexture* target = Picture();
  float scale = target && !camera_.TargetTexture() ? float(target->Width()) / float(Screen::Width()) : 1;
  gpu_.UseTarget(target ? target->Target() : 0, int(pixels.x * scale), int(pixels.y * scale), int(pixels.width * scale),
                 int(pixels.height * scale));
}

RenderTexture* PassContext::Picture() const { return camera_.TargetTexture() ? camera_.TargetTexture() : ScreenInstead(); }

void PassContext::Clear(const Color& color, bool depth) {
  Aim();
  gpu_.Clear(&color, depth);
}

void PassContext::DrawRenderers(const RenderFilter& filter) {
  Aim();
  list_.Draw(gpu_, filter);
}

void PassContext::DrawMesh(Mesh& mesh, const Mat4& world, Material& material, int submesh, const PropertyBlock* properties) {
  Aim();
  DrawNow(gpu_, mesh, submesh, world, material, properties);
}

void PassContext::Blit(Texture& source, Material* material) {
  Aim();
  FillTarget(gpu_, source, material);
}

RenderTexture* PassContext::Temporary(std::string_view name, int width, int height, bool depth) {
  PropertyId id(name);
  for (auto [known, texture] : temporaries_)
    if (known == id.value && texture->Width() == width && texture->Height() == height) return texture;
  RenderTexture* texture = RenderTexture::Temporary(width, height, depth);
  temporaries_.emplace_back(id.value, texture);
  Shader::Globals().SetTexture(id, texture);
  return texture;
}

RenderTexture* PassContext::Grab(std::string_view name) {
  RenderTexture* from = target_ ? target_ : Picture();
  int width = from ? from->Width() : Screen::Width(), height = from ? from->Height() : Screen::Height();
  RenderTexture* texture = Temporary(name, width, height);
  gpu_.Copy(from ? from->Target() : 0, 0, 0, width, height, texture->Ready());
  return texture;
}

}  // namespace host
