/*
 * Shows a picture by name through the node's loading image and keeps its colour. Sprite hands the
 * file name to the loader, whose OnLoaded comes back through Loaded to OnLoad. cacheColor_ is
 * shared by Color and SetGrayColor, so that greying can be undone.
 */
#include "ui/framework/controls/GameImage.h"

#include "host/draw/Sprite.h"
#include "ui/widgets/helpers/OwnLook.h"

using VkGUI::OwnLook;

namespace VlkGame {

void GameImage::OnInit() {
  GameUIComponent::OnInit();
  image_ = GetComponent<host::Image>();
  if (!image_) return;
  cacheColor_ = OwnLook::Of(*image_, &OwnLook::color, image_->Color());
  // The node may have other controls, which hear of it, too.
  if (auto* loader = LazyLoadImage()) {
    // Removed first, so a second OnInit doesn't make OnLoad fire twice for one picture.
    loader->OnLoaded -= {this, &GameImage::Loaded};
    loader->OnLoaded += {this, &GameImage::Loaded};
  }
}
void GameImage::Loaded(const std::string& name) { OnLoad(name); }

std::string GameImage::Sprite() const { return image_ && image_->Sprite() ? image_->Sprite()->Name() : ""; }
void GameImage::Sprite(std::string_view name) {
  auto* loader = LazyLoadImage();
  if (!loader || name.empty()) return;
  // Only the first picture turns DynSize off, and not even that one once DynSize(bool) has been
  // called: the caller's choice stays.
  if (!std::exchange(setsSize_, true)) loader->DynSize = false;
  // Plates and bars name their pictures at every refresh, so the memory is kept.
  static std::string spare;
  // Moved out while in use, so a call from within the loader gets a string of its own.
  std::string file = std::move(spare);
  file = name;
  // "icon" becomes "icon.png", while "icon.jpg" stays as it is.
  if (name.find('.') == name.npos) file += ".png";
  if (std::exchange(ResetSpriteName, false)) loader->SpriteName("");  // only now: it may be the name that was given
  loader->SpriteName(file);
  spare = std::move(file);
  loader->LoadSprite();  // also while it is hidden
}
void GameImage::DynSize(bool size) {
  setsSize_ = true;
  if (LazyLoadImage()) LazyLoadImage()->DynSize = size;
}
void GameImage::ReleaseResAction(const Func<void, VkGUI::LazyLoadImage*>& action) {
  if (LazyLoadImage()) LazyLoadImage()->ReleaseResAction = action;
}

void GameImage::Color(const host::Color& color) {
  if (!image_ || image_->Color() == color) return;
  OwnLook::Keep(*image_, &OwnLook::color, color, false);
  image_->Color(color);
  cacheColor_ = color;
}
void GameImage::FillAmmount(float amount) {
  if (image_) image_->FillAmount(amount);
}
void GameImage::FillClockWise(bool clockwise) {
  if (image_) image_->FillClockwise(clockwise);
}
void GameImage::SpriteEnable(bool enable) {
  if (image_) image_->Enabled(enable);
}
void GameImage::Maskable(bool maskable) {
  if (image_) image_->Maskable(maskable);
}

void GameImage::SetGray(bool gray) {
  if (image_) image_->Material(gray ? GrayMaterial() : nullptr);
}
void GameImage::SetGrayColor(bool isGrayColor) {
  if (!image_) return;
  // The grey goes straight to the image and not through Color, which would overwrite cacheColor_
  // and lose the colour to return to.
  OwnLook::Keep(*image_, &OwnLook::color, cacheColor_, isGrayColor);
  image_->Color(isGrayColor ? host::Color{0.5f, 0.5f, 0.5f, 1} : cacheColor_);
}

}  // namespace VlkGame
