/*
 * Puts either a still or the running video on a raw image. Start finds both components and makes
 * the image transparent, Update then chooses the texture by whether the player plays, and
 * UpdateStartTexture copies the player's picture into a new still. The component destroys the
 * stills it made, not a StartTexture set by others.
 */
#include "ui/widgets/images/VideoClipToRImage.h"

#include "host/canvas/Image.h"
#include "host/draw/Texture.h"
#include "host/objects/GameObject.h"
#include "host/video/VideoPlayer.h"

REGISTER(VideoClipToRImage);

void VideoClipToRImage::Start() {
  rimage_ = GetComponent<host::RawImage>();
  video_ = GetComponent<host::VideoPlayer>();
  if (rimage_) rimage_->Color({1, 1, 1, 0});
  if (video_) video_->FrameReady += {this, [this](host::VideoPlayer*) { ++framesPlayed_; }};
}

void VideoClipToRImage::Update() {
  if (!rimage_ || !video_ || !video_->Texture()) return;
  // Until it is prepared, the player's texture holds a picture of the video before.
  if (IsUpdateStartTexture && video_->IsPrepared()) UpdateStartTexture();
  if (!video_->IsPlaying()) {
    // Counted anew for the next play, so the still stays until at least two frames have come.
    framesPlayed_ = 0;
    rimage_->Texture(StartTexture ? StartTexture.get() : video_->Texture());
    rimage_->Color({1, 1, 1, 1});
  } else if (framesPlayed_ > 1) {
    if (rimage_->Color().a == 0) rimage_->Color({1, 1, 1, 1});
    rimage_->Texture(video_->Texture());
  }
}

void VideoClipToRImage::UpdateStartTexture() {
  IsUpdateStartTexture = false;
  if (!video_ || !video_->Texture()) return;
  auto* still = new host::Texture(video_->Texture()->Read());
  still->WrapMode(host::Wrap::Clamp);
  // Goes before the destruction below, or the image would keep a destroyed texture.
  if (rimage_ && ownStill_ && rimage_->Texture() == ownStill_) rimage_->Texture(still);
  host::DestroyNow(std::exchange(ownStill_, still));
  StartTexture = still;
}

void VideoClipToRImage::OnDestroy() { host::DestroyNow(ownStill_); }

void VideoClipToRImage::Fields(host::FieldList& f) {
  f("StartTexture", StartTexture);
  f("IsUpdateStartTexture", IsUpdateStartTexture);
}
