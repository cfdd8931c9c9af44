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
  if (backGround) (backGround->OnLoaded -= {this, &UIBackGround::SpriteLoadEnd}) += {this, &UIBackGround::SpriteLoadEnd};
  LoginCallback = std::move(callback);
}

void UIBackGround::SpriteLoadEnd(const std::string&) {
  if (backGround) backGround->OnLoaded -= {this, &UIBackGround::SpriteLoadEnd};
  if (Func<void> callback = LoginCallback) callback();
}
