/*
 * Runs a callback once the lazy image on the same object is loaded, told by its event or found by
 * Update, whichever is first.
 */
#include "ui/widgets/guide/UIBackGround.h"

#include "host/objects/GameObject.h"
#include "ui/widgets/loading/LazyLoadImage.h"

REGISTER(UIBackGround);

void UIBackGround::AddLoadCallBack(Func<void> callback) {
  backGround = GetComponent<VkGUI::LazyLoadImage>();
  if (backGround && backGround->IsLoaded()) {
    if (callback) callback();
    return;
  }
  // Removing first keeps repeated calls from subscribing twice.
  if (backGround) (backGround->OnLoaded -= {this, &UIBackGround::SpriteLoadEnd}) += {this, &UIBackGround::SpriteLoadEnd};
  LoginCallback = std::move(callback);
  waits_ = bool(backGround);
}

// The image tells nobody of a load that failed.
void UIBackGround::Update() {
  if (waits_ && backGround && backGround->IsLoaded()) SpriteLoadEnd(backGround->SpriteName());
}

void UIBackGround::SpriteLoadEnd(const std::string&) {
  waits_ = false;
  if (backGround) backGround->OnLoaded -= {this, &UIBackGround::SpriteLoadEnd};
  // Runs a copy, so the callback may itself set a new one.
  if (Func<void> callback = LoginCallback) callback();
}
