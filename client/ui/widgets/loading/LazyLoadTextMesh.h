/*
 * Declares a text mesh whose three assets share one set of helpers, Rename(), OnNameSet(),
 * Forget() and OnGet(), each working on whichever LazyLoadInfo it is given. The overloads of
 * Apply() pick the right property from the asset's type. isAwake_ marks whether the base class has
 * been started, and it is never reset, so a later rename doesn't put the text back to sleep.
 */
#pragma once
#include "host/canvas/TextMesh.h"
#include "host/draw/Material.h"
#include "ui/widgets/loading/LazyWidget.h"

namespace VkGUI {

// A text mesh that loads its font asset, material and sprite asset by name. It takes no part in its canvas until all
// three have come or failed.
class LazyLoadTextMesh : public host::TextMesh, public LazyWidget {
  DESCRIBE(LazyLoadTextMesh, host::TextMesh)

 public:
  LazyLoadTextMesh();

  Velkin::Resources::LoadPriority LoadPriority;

  const std::string& FontName() const { return font_.name; }
  void FontName(const std::string& name) { Rename(font_, name); }
  const std::string& MaterialName() const { return material_.name; }
  void MaterialName(const std::string& name) { Rename(material_, name); }
  const std::string& SpriteAssetName() const { return spriteAsset_.name; }
  void SpriteAssetName(const std::string& name) { Rename(spriteAsset_, name); }

  void CheckResource() override;
  // An empty name counts as loaded, because Stop() ends its wait.
  bool IsLoaded() const { return !font_.loading && !material_.loading && !spriteAsset_.loading; }
  bool isAwake() const { return isAwake_; }
  void MakeFont();  // starts the text, once nothing loads any more
  void StopLoading();

  void ReleaseFont() { Forget(font_); }
  void ReleaseMaterial() { Forget(material_); }
  void ReleaseSpriteAsset() { Forget(spriteAsset_); }
  void OnGetFont(const std::string& name, host::Object* asset);
  void OnGetMaterial(const std::string& name, host::Object* asset);
  void OnGetSpriteAsset(const std::string& name, host::Object* asset);
  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroyed() override;
  void OnSceneLoaded() override {
    // Renewing comes before the check, which only asks for what is dirty.
    font_.Renew();
    material_.Renew();
    spriteAsset_.Renew();
    CheckResource();
  }

 private:
  void Rename(auto& info, const std::string& name) {
    // Without this, setting the same name again would give back the asset and load it anew.
    if (name == info.name) return;
    info.Release();
    info.name = name;
    OnNameSet(info);
    if (IsEnable()) CheckResource();
  }
  void OnNameSet(auto& info) {
    if (!info.name.empty()) return info.Begin();
    info.Stop();
    // After a rename to nothing, Release() has made result null; its type still chooses the
    // overload, so just this one property is cleared.
    Apply(info.result.get());
  }
  static void Forget(auto& info) {
    info.Release();
    // Otherwise Rename() would take the same name for no change and never load it again.
    info.name.clear();
  }
  void OnGet(auto& info, const std::string& name, host::Object* asset);
  void Apply(host::FontAsset* font);
  void Apply(host::Material* material) { Material(material); }
  void Apply(host::SpriteAsset* sprites) { SpriteAsset(sprites); }

  LazyLoadInfo<host::FontAsset> font_;
  LazyLoadInfo<host::Material> material_;
  LazyLoadInfo<host::SpriteAsset> spriteAsset_;
  bool isAwake_ = false;
};

}  // namespace VkGUI
