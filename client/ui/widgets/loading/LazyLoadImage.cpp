#include "ui/widgets/loading/LazyLoadImage.h"

#include "engine/core/D.h"
#include "host/draw/Sprite.h"
#include "ui/framework/facade/UI.h"

using Externals = VlkGame::Facade::UI::Externals;

namespace VkGUI {

REGISTER(LazyLoadImage);

void LazyLoadImage::SpriteName(const std::string& name) {
  if (name == spriteName_) return;
  ReleaseSprite();
  spriteName_ = name;
  state_ = name.empty() ? State::Idle : State::Wanted;
  if (ActiveAndEnabled()) LoadSprite();
}

void LazyLoadImage::LoadSprite() {
  if (state_ != State::Wanted || !Externals::GetSpriteAssetAction) return;
  state_ = State::Loading;
  // It holds the image while it loads, so that a sprite that comes too late is given back.
  Externals::GetSpriteAssetAction(
      spriteName_,
      [image = Ref(this)](const std::string& name, host::Sprite* sprite) {
        if (image) image->OnGetSprite(name, sprite);
        else if (sprite) Externals::ReleaseAssetAction(name);
      },
      LoadPriority);
}

void LazyLoadImage::OnGetSprite(const std::string& name, host::Sprite* sprite) {
  bool wanted = state_ == State::Loading && name == spriteName_;
  if (!sprite) {
    if (wanted) VlkGame::D::Error("[LazyLoadImage] {0}: can't load the sprite {1}", Name(), name);
    if (wanted) state_ = State::Idle;
    return;
  }
  if (!wanted) return Externals::ReleaseAssetAction(name);
  state_ = State::Loaded;
  Sprite(sprite);
  if (DynSize) SetNativeSize();
  if (OnLoaded) OnLoaded(name);
}

void LazyLoadImage::ReleaseSprite() {
  if (std::exchange(state_, State::Idle) == State::Loaded) {
    Sprite(nullptr);
    Externals::ReleaseAssetAction(spriteName_);
    if (ReleaseResAction) ReleaseResAction(this);
  }
  spriteName_.clear();
}
void LazyLoadImage::StopLoading() {
  if (!IsLoaded()) ReleaseSprite();
}

void LazyLoadImage::Awake() {
  if (!spriteName_.empty() && state_ == State::Idle) state_ = State::Wanted;
}
void LazyLoadImage::OnEnable() {
  Image::OnEnable();
  LoadSprite();
}
void LazyLoadImage::OnDestroy() { ReleaseSprite(); }

void LazyLoadImage::Fields(host::FieldList& f) {
  Image::Fields(f);
  f("spriteName", spriteName_);
  f("loadPriority", LoadPriority);
  f("dynSize", DynSize);
}

}  // namespace VkGUI
