#pragma once
#include "host/canvas/Font.h"
#include "host/canvas/Selectable.h"
#include "host/draw/SpriteRenderer.h"
#include "host/objects/GameObject.h"
#include "ui/widgets/images/AnimatedImage.h"
#include "ui/widgets/loading/LazyWidget.h"
#include "ui/widgets/text/AdvancedText.h"

namespace VkGUI {

// Loads by name what plain components show, when it is enabled and after each scene load. Targets that aren't set are those
// on its own object. The pictures of image and raw image go when it is disabled, the rest when it is destroyed.
class LazyImageLoader : public host::Component, public LazyWidget {
  DESCRIBE(LazyImageLoader, host::Component)

 public:
  static constexpr std::string_view CreatedSpriteName = "&Created%";  // of sprites that the game makes itself

  LazyImageLoader();

  Ref<host::Image> Image;
  Ref<host::SpriteRenderer> SpriteRenderer;
  Ref<host::RawImage> RawImage;
  Ref<VkGUI::AdvancedText> AdvancedText;
  Ref<host::Text> Text;
  Ref<VkGUI::AnimatedImage> AnimatedImage;
  Ref<host::Button> Button;

  std::vector<std::string> SpriteNameArray;  // the hot-update half chooses the raw image's name from these
  bool useThumb = false;
  std::string thumbName;
  bool DynSize = false;   // the raw image takes its texture's size
  bool SyncLoad = false;  // also set by the object's tag "SyncLoad"

  // Another name gives back what was loaded under the old one, and starts no load.
  const std::string& SpriteName() const { return sprite_.name; }  // for image and sprite renderer
  void SpriteName(const std::string& name);
  const std::string& RawImageName() const { return raw_.name; }
  void RawImageName(const std::string& name);
  const std::string& ImageFontName() const { return imageFont_.name; }  // of a template that carries one
  void ImageFontName(const std::string& name);
  const std::string& FontName() const { return font_.name; }
  void FontName(const std::string& name);
  const std::vector<std::string>& AnimatedImageNames() const { return animImgNames_; }
  void AnimatedImageNames(std::vector<std::string> names);
  const std::string& ButtonPressedName() const { return pressed_.name; }
  void ButtonPressedName(const std::string& name);

  void CheckResource() override;
  void LoadSprite();
  void LoadSpriteRenderer();
  void LoadRawImage();

  void ReleaseSprite();
  void ReleaseSpriteRenderer();
  void ReleaseRawImage();
  void ReleaseImageFont();
  void ReleaseFont();
  void ReleaseAnimatedImage();
  void ReleaseButtonPress();

  void OnGetSprite(const std::string& name, host::Sprite* sprite);
  void OnGetRawImage(const std::string& name, host::Object* asset);
  void OnGetImageFont(const std::string& name, host::Object* asset);
  void OnGetFont(const std::string& name, host::Object* asset);
  void OnGetAnimSprite(const std::string& name, host::Sprite* sprite);
  void OnGetPressSprite(const std::string& name, host::Sprite* sprite);
  void ActivateMask() { RefreshMask(*this, true); }
  void Fields(host::FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroyed() override;
  void OnCopied(const host::Copies& copies) override;
  void OnSceneLoaded() override;

 private:
  struct Frame : LazyLoadInfo<host::Sprite> {
    size_t slot = 0;
  };

  template <class Asset>
  void Load(auto& info, void (LazyImageLoader::*got)(const std::string&, Asset*));
  bool Accept(auto& info, const std::string& name, host::Object* asset);
  void FindTargets();
  host::Sprite* DefaultSprite() { return placeholder_.Sprite(useThumb, thumbName); }
  host::Texture* DefaultTexture() { return placeholder_.Texture(useThumb, thumbName); }
  bool IsPicture(host::Sprite* sprite) { return sprite && sprite->Texture() && sprite != DefaultSprite(); }
  void LoadSpriteFor(auto* target);
  void ReleaseSpriteOf(auto* target);
  void LoadAnimatedImage();
  void PressedSprite(host::Sprite* sprite);

  LazyLoadInfo<host::Sprite> sprite_, pressed_;
  LazyLoadInfo<host::Texture> raw_;
  LazyLoadInfo<host::GameObject> imageFont_;
  LazyLoadInfo<host::Font> font_;
  std::vector<std::string> animImgNames_;
  std::vector<Frame> frames_;  // one for each name that was asked for
  Placeholder placeholder_;
  bool targetsFound_ = false;
};

}  // namespace VkGUI
