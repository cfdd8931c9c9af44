#pragma once
#include <string>
#include <unordered_map>

#include "engine/core/VlkModule.h"
#include "host/base/Ref.h"

namespace host {
class ColorGradient;
class FontAsset;
class Material;
class Object;
class SpriteAsset;
class TextMesh;
}  // namespace host

namespace SlgGame {

// Loads what the tags of rich texts name, and gives it back when a text needs it no more.
class TextMeshMod : public VlkGame::VlkModule {
 public:
  void Start() override;
  void Dispose() override;

 private:
  host::FontAsset* OnFontAssetRequest(host::TextMesh* text, int fontHashCode, const std::string& name);
  host::SpriteAsset* OnSpriteAssetRequest(host::TextMesh* text, int hashCode, const std::string& name);
  host::Material* OnMaterialRequest(host::TextMesh* text, const std::string& name);
  host::ColorGradient* OnColorGradientPresetRequest(host::TextMesh* text, int hashCode, const std::string& name);
  void OnReleaseRequest(host::TextMesh* text);
  template <class T>
  T* OnAssetRequest(host::TextMesh* text, const std::string& name, const char* extension);

  // By text and asset name; none where nothing could be loaded, so that a text asks once.
  using Assets = std::unordered_map<std::string, host::Ref<host::Object>>;
  static void Release(const Assets& assets);
  std::unordered_map<host::TextMesh*, Assets> requestAssets_;
};

}  // namespace SlgGame
