#pragma once
#include "ui/framework/GameUIComponent.h"

namespace host {
class VideoPlayer;
}

namespace VlkGame {

// Base of the controls that show a video.
class VideoControl : public GameUIComponent {
 public:
  void Prepare();
  void Pause();
  void OnInit() override;

 protected:
  Ref<host::VideoPlayer> video_;
};

}  // namespace VlkGame
