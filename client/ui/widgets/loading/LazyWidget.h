#pragma once
#include <vector>

#include "ui/widgets/loading/LazyLoadInfo.h"

namespace host {
class Component;
class Texture;
}  // namespace host

namespace VkGUI {

// What the widgets that load by name share. They look for missing assets as they are enabled, and then after
// every scene load.
class LazyWidget {
 public:
  virtual void CheckResource() = 0;  // asks for what is still to be asked for

 protected:
  ~LazyWidget() { Leave(); }
  void Join();
  void Leave();
  bool IsEnable() const { return place_ >= 0; }
  static const std::vector<LazyWidget*>& Visible();
  virtual void OnSceneLoaded() { CheckResource(); }

  static bool CanLoad();  // the screens have their asset hooks
  // The hot-update half's choice; `current` where it makes none.
  static std::string Choose(const std::vector<std::string>& candidates, const std::string& current);
  // A mask on the object takes the new picture's shape.
  static void RefreshMask(const host::Component& widget, bool enable);

 private:
  static void CheckAll();
  int place_ = -1;
};

// What shows until a picture has come: a thumbnail, which stays loaded for good, or else "EmptySprite".
class Placeholder {
 public:
  static host::Sprite* EmptySprite();  // none without the built-in assets
  static host::Texture* EmptyTexture();

  host::Sprite* Sprite(bool useThumb, const std::string& thumbName);
  host::Texture* Texture(bool useThumb, const std::string& thumbName);

 private:
  Ref<host::Sprite> sprite_;
  Ref<host::Texture> texture_;
};

}  // namespace VkGUI
