#pragma once
#include "host/objects/Component.h"

namespace host {
class RawImage;
class Texture;
class VideoPlayer;
}  // namespace host

// Shows the video of the player on its object on the raw image there, and a still while it doesn't play.
class VideoClipToRImage : public host::Component {
  DESCRIBE(VideoClipToRImage, host::Component)

 public:
  Ref<host::Texture> StartTexture;
  bool IsUpdateStartTexture = false;  // the next picture becomes the still

  void UpdateStartTexture();
  void Fields(host::FieldList& f) override;

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void Update() override;
  void OnDestroy() override;

 private:
  Ref<host::RawImage> rimage_;
  Ref<host::VideoPlayer> video_;
  Ref<host::Texture> ownStill_;
  int framesPlayed_ = 0;
};
