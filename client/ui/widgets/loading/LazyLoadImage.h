#pragma once
#include "host/canvas/Image.h"
#include "ui/widgets/loading/LazyWidget.h"

namespace VkGUI {

// An image that loads its sprite by name once it is enabled, behind a placeholder. It holds the sprite until it gets
// another name or is destroyed.
class LazyLoadImage : public host::Image, public LazyWidget {
  DESCRIBE(LazyLoadImage, host::Image)

 public:
  LazyLoadImage();

  Velkin::Resources::LoadPriority LoadPriority;
  std::vector<std::string> SpriteNameArray;  // each time it is enabled, the hot-update half chooses its name from these
  bool useThumb = false;
  std::string thumbName;
  bool DynSize = false;  // takes the sprite's size
  Action<const std::string&> OnLoaded;
  Action<LazyLoadImage*> ReleaseResAction;  // it has given its sprite back

  static std::vector<LazyLoadImage*> VisibleLoader();

  const std::string& SpriteName() const { return sprite_.name; }
  void SpriteName(const std::string& name);
  void UseThumb(bool use) { useThumb = use; }
  void ThumbName(const std::string& name) {
    if (name == thumbName) return;
    thumbName = name;
    placeholder_ = {};
  }

  void CheckResource() override;
  void LoadSprite();  // where that is still to do; also while it is disabled
  bool IsLoaded() const { return !sprite_.loading; }
  void StopLoading();
  void ReleaseSprite();
  void OnGetSprite(const std::string& name, host::Sprite* sprite);
  void ActivateMask() { RefreshMask(*this, false); }
  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroyed() override;
  void OnSceneLoaded() override {
    sprite_.Renew();
    CheckResource();
  }

 private:
  void OnNameSet();

  LazyLoadInfo<host::Sprite> sprite_;
  Placeholder placeholder_;
  bool tiled_ = false;  // but for the placeholder, whose tiles would be countless
};

}  // namespace VkGUI
