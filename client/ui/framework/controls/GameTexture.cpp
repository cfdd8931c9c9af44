/*
 * Passes calls on to the raw image, loader, graphic or polygon of the node, and leaves them
 * without effect where the node lacks it. The drawn components are looked up at init, the loader
 * when it is first needed. A picture by name is the loader's work: the name is set on it and then
 * the load is started.
 */
#include "ui/framework/controls/GameTexture.h"

#include "host/draw/Texture.h"
#include "ui/widgets/EmptyGraphic.h"
#include "ui/widgets/loading/LazyImageLoader.h"
#include "ui/widgets/meshes/PolygonUI.h"

namespace VlkGame {

void GameTexture::OnInit() {
  GameUIComponent::OnInit();
  tex_ = GetComponent<host::RawImage>();
}
VkGUI::LazyImageLoader* GameTexture::Loader() {
  // Asked for again until one is found. The callers test Loader() first, which fills loader_ for
  // the lines after it.
  if (!loader_) loader_ = GetComponent<VkGUI::LazyImageLoader>();
  return loader_;
}
void GameTexture::Texture(host::Texture* texture) {
  if (tex_) tex_->Texture(texture);
}
std::string GameTexture::TextureName() const { return Texture() ? Texture()->Name() : ""; }
void GameTexture::TextureName(const std::string& name) {
  if (!Loader()) return;
  // The loader may have come after DynSize was called, so it is told again before it loads.
  loader_->DynSize = dynSize_;
  loader_->RawImageName(name);
  loader_->LoadRawImage();
}
void GameTexture::SpriteRenderName(const std::string& name) {
  if (!Loader()) return;
  loader_->SpriteName(name);
  loader_->LoadSpriteRenderer();
}
void GameTexture::DynSize(bool size) {
  dynSize_ = size;
  if (Loader()) loader_->DynSize = size;
}
void GameTexture::DisableLoader(bool disable) {
  if (Loader()) loader_->Enabled(!disable);
}
void GameTexture::SetGray(bool gray) {
  if (tex_) tex_->Material(gray ? GrayMaterial() : nullptr);
}

void GameEmptyGraphic::OnInit() {
  GameUIComponent::OnInit();
  graphic_ = GetComponent<VkGUI::EmptyGraphic>();
}

void GamePolygon::OnInit() {
  GameUIComponent::OnInit();
  poly = GetComponent<VkGUI::PolygonUI>();
}
host::Color GamePolygon::Color() const { return poly ? poly->Color() : host::Color(); }
void GamePolygon::Color(const host::Color& color) {
  if (poly) poly->Color(color);
}
void GamePolygon::SetPositions(const std::vector<host::Vec3>& positions) {
  if (poly) poly->SetPositions(positions);
}
void GamePolygon::SetVertices(VkGUI::PolygonUI::Points vertList, VkGUI::PolygonUI::Indices triangleList,
                              VkGUI::PolygonUI::Points uvList) {
  if (poly) poly->SetVertices(vertList, triangleList, uvList);
}

}  // namespace VlkGame
