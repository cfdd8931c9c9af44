/*
 * Answers the requests of text meshes for fonts, sprites, materials and gradients by loading the
 * asset at once and noting it under the text that asked. Each text has its own entry for a name,
 * so every successful load is matched by one release, either when the text asks for it or in
 * Dispose.
 */
#include "localization/TextMeshMod.h"

#include "facade/Assets.h"
#include "host/canvas/TextMesh.h"
#include "host/draw/Material.h"

using host::TextMesh;

namespace SlgGame {

void TextMeshMod::Start() {
  TextMesh::FontAssetRequest = {this, &TextMeshMod::OnFontAssetRequest};
  TextMesh::SpriteAssetRequest = {this, &TextMeshMod::OnSpriteAssetRequest};
  TextMesh::MaterialRequest = {this, &TextMeshMod::OnMaterialRequest};
  TextMesh::ColorGradientPresetRequest = {this, &TextMeshMod::OnColorGradientPresetRequest};
  // Added and not assigned like the four above, so other listeners stay; Dispose likewise takes
  // away only this one.
  TextMesh::ReleaseRequest += {this, &TextMeshMod::OnReleaseRequest};
}

void TextMeshMod::Dispose() {
  TextMesh::FontAssetRequest = nullptr;
  TextMesh::SpriteAssetRequest = nullptr;
  TextMesh::MaterialRequest = nullptr;
  TextMesh::ColorGradientPresetRequest = nullptr;
  TextMesh::ReleaseRequest -= {this, &TextMeshMod::OnReleaseRequest};
  for (const auto& [text, assets] : requestAssets_) Release(assets);
  requestAssets_.clear();
}

template <class T>
T* TextMeshMod::OnAssetRequest(TextMesh* text, const std::string& name, const char* extension) {
  if (name.empty()) return nullptr;
  // The empty entry goes in before the load, so a load that throws leaves it behind and isn't
  // tried again for this text.
  auto [asset, isNew] = requestAssets_[text].try_emplace(name + extension);
  if (isNew) {
    try {
      asset->second = Facade::Assets::GetAssetSync(asset->first);
    } catch (...) {
      // The text goes on without it.
    }
  }
  // Fonts, sprites and gradients share ".asset", so the entry may hold another type; the caller
  // then gets null, but the asset stays noted for release.
  return dynamic_cast<T*>(asset->second.get());
}

host::FontAsset* TextMeshMod::OnFontAssetRequest(TextMesh* text, int, const std::string& name) {
  return OnAssetRequest<host::FontAsset>(text, name, ".asset");
}
host::SpriteAsset* TextMeshMod::OnSpriteAssetRequest(TextMesh* text, int, const std::string& name) {
  return OnAssetRequest<host::SpriteAsset>(text, name, ".asset");
}
host::Material* TextMeshMod::OnMaterialRequest(TextMesh* text, const std::string& name) {
  return OnAssetRequest<host::Material>(text, name, ".mat");
}
host::ColorGradient* TextMeshMod::OnColorGradientPresetRequest(TextMesh* text, int, const std::string& name) {
  return OnAssetRequest<host::ColorGradient>(text, name, ".asset");
}

void TextMeshMod::OnReleaseRequest(TextMesh* text) {
  // Taking the entry out first makes a second release of the same text do nothing.
  auto assets = requestAssets_.extract(text);
  if (!assets.empty()) Release(assets.mapped());
}

void TextMeshMod::Release(const Assets& assets) {
  if (!Facade::Assets::ReleaseAsset) return;
  for (const auto& [name, asset] : assets)
    if (asset.Assigned()) Facade::Assets::ReleaseAsset(name);
}

}  // namespace SlgGame
