#pragma once
#include "ui/framework/controls/GameImage.h"

namespace SlgGame {

// A picture that a row of the config names. Where it names none, the template's own shows, not that of the plate's last user.
class RowImage : public VlkGame::GameImage {
 public:
  void OnInit() override {
    GameImage::OnInit();
    if (LazyLoadImage()) own_ = LazyLoadImage()->SpriteName();
  }
  void Show(std::string_view name) {
    VkGUI::LazyLoadImage* image = LazyLoadImage();
    if (!image || (name.empty() && image->SpriteName() == own_)) return;
    if (name.empty()) image->SpriteName(own_);
    Sprite(name.empty() ? own_ : name);
    SpriteEnable(!image->SpriteName().empty());
  }

 private:
  std::string own_;
};

}  // namespace SlgGame
