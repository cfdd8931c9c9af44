/*
 * Shows a placeholder while an image's sprite loads by name, then swaps the sprite in. A new name
 * gives the old sprite back and marks the load as still to do; CheckResource sends the request
 * when loading is allowed, and OnGetSprite finishes the image. The sprite must be released before
 * the name changes, because it goes back by name.
 */
#include "ui/widgets/loading/LazyLoadImage.h"

#include "host/canvas/RectTransform.h"
#include "host/draw/Sprite.h"
#include "resources/ObjectResource.h"

using host::ImageType;

namespace VkGUI {

REGISTER(LazyLoadImage);

LazyLoadImage::LazyLoadImage() : LoadPriority(Velkin::Resources::LoadPriorityDef::UIImage) {}

std::vector<LazyLoadImage*> LazyLoadImage::VisibleLoader() {
  std::vector<LazyLoadImage*> images;
  for (LazyWidget* widget : Visible())
    if (auto* image = dynamic_cast<LazyLoadImage*>(widget)) images.push_back(image);
  return images;
}

void LazyLoadImage::SpriteName(const std::string& name) {
  if (name == sprite_.name) return;
  ReleaseSprite();
  sprite_.name = name;
  OnNameSet();
}

void LazyLoadImage::OnNameSet() {
  if (sprite_.name.empty()) {
    sprite_.Stop();
    return Sprite(nullptr);
  }
  if (Type() == ImageType::Tiled) {
    tiled_ = true;
    Type(ImageType::Sliced);
  }
  // The type has changed by now, so the placeholder is never drawn as tiles.
  Sprite(placeholder_.Sprite(useThumb, thumbName));
  sprite_.Begin();
  if (IsEnable()) CheckResource();
}

void LazyLoadImage::CheckResource() {
  if (CanLoad()) LoadSprite();
}

void LazyLoadImage::LoadSprite() {
  // Request clears dirty, so calling this repeatedly sends one request. Without a hook dirty
  // stays, and a later call tries again.
  if (sprite_.dirty && !sprite_.name.empty()) sprite_.Request<host::Sprite>({this, &LazyLoadImage::OnGetSprite}, LoadPriority);
}

void LazyLoadImage::OnGetSprite(const std::string& name, host::Sprite* sprite) {
  if (!sprite_.Accept(*this, name, sprite)) return;
  Sprite(sprite);
  // Tiling returns only once the real sprite is in place.
  if (std::exchange(tiled_, false)) Type(ImageType::Tiled);
  if (DynSize && rectTransform()) rectTransform()->SizeDelta({sprite->Rect().width, sprite->Rect().height});
  ActivateMask();
  // Listeners come last and find sprite, type and size already set.
  OnLoaded(name);
}

void LazyLoadImage::ReleaseSprite() {
  if (sprite_.Release()) ReleaseResAction(this);
  // With the name cleared, setting the same one again starts a new load.
  sprite_.name.clear();
}

void LazyLoadImage::StopLoading() {
  if (sprite_.loading) ReleaseSprite();
}

void LazyLoadImage::Awake() {
  // A name from the fields hasn't gone through SpriteName, so its placeholder and load are
  // prepared here.
  if (sprite_.dirty) OnNameSet();
}

void LazyLoadImage::OnEnable() {
  Join();
  Image::OnEnable();
  if (!SpriteNameArray.empty()) SpriteName(Choose(SpriteNameArray, sprite_.name));
  OnSceneLoaded();
}

void LazyLoadImage::OnDisable() {
  Leave();
  Image::OnDisable();
}

// Also one that never woke may hold a sprite.
void LazyLoadImage::OnDestroyed() {
  ReleaseSprite();
  Image::OnDestroyed();
}

void LazyLoadImage::Fields(host::FieldList& f) {
  Image::Fields(f);
  f("spriteName", sprite_.name);
  f("spriteNameArray", SpriteNameArray);
  f("useThumb", useThumb);
  f("thumbName", thumbName);
  f("loadPriority", LoadPriority);
  f("dynSize", DynSize);
  f("tiledOnceLoaded", tiled_);
}

}  // namespace VkGUI
