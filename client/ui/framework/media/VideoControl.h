#pragma once
#include "ui/framework/GameUIComponent.h"

namespace host {
class VideoPlayer;
}

namespace VlkGame {

// Base of the controls that show a video. It halts while they are hidden: a closed screen stays active for a while, and
// would be heard.
class VideoControl : public GameUIComponent {
 public:
  void Prepare();
  void Pause();
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;

 protected:
  Ref<host::VideoPlayer> video_;
};

}  // namespace VlkGame
