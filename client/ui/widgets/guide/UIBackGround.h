#pragma once
#include "host/base/Action.h"
#include "host/objects/Component.h"

namespace VkGUI {
class LazyLoadImage;
}

// Lets a screen wait until the lazy image on its object has its sprite, or can't get it.
class UIBackGround : public host::Component {
  DESCRIBE(UIBackGround, host::Component)

 public:
  enum class EBgType { Image, Scene };
  EBgType eBgType = EBgType::Image;  // for the owner
  Ref<VkGUI::LazyLoadImage> backGround;

  // At once where it is there; never without such an image. A later callback replaces one that waits.
  void AddLoadCallBack(Func<void> callback);
  void SpriteLoadEnd(const std::string& spriteName);
  void Fields(host::FieldList& f) override { f("eBgType", eBgType); }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;

 private:
  Func<void> LoginCallback;
  bool waits_ = false;
};
