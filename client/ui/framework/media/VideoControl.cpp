/*
 * Gets or adds the video player on its object at init, then passes prepare and pause on to it.
 */
#include "ui/framework/media/VideoControl.h"

#include "host/video/VideoPlayer.h"

namespace VlkGame {

void VideoControl::OnInit() {
  GameUIComponent::OnInit();
  video_ = gameObject->GetOrAddComponent<host::VideoPlayer>();
}

void VideoControl::Prepare() {
  if (video_) video_->Prepare();
}
void VideoControl::Pause() {
  if (video_) video_->Pause();
}

}  // namespace VlkGame
