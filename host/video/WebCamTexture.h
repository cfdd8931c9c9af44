#pragma once
// What a camera of the device sees. On machines that are no phone a video file stands in for each camera:
//
//   WebCamTexture::Devices().push_back({.name = "back", .source = "street.mp4"});
//   auto* live = new WebCamTexture("back", 640, 480, 30);      ended with Destroy
//   live->Play();
#include <string>
#include <vector>

#include "host/draw/Texture.h"

namespace host {

class VideoPlayer;

struct WebCamDevice {
  std::string name, source;
  bool isFrontFacing = false;
  int rotationAngle = 0;  // clockwise, to make its pictures upright
  bool verticallyMirrored = false;
};

// Size and rate are wishes: a camera gives the nearest that it has, and a file has but one of each.
class WebCamTexture : public Texture {
  DESCRIBE(WebCamTexture, Texture)

 public:
  static std::vector<WebCamDevice>& Devices();

  WebCamTexture(std::string_view deviceName, int width, int height, int fps);

  const WebCamDevice& Device() const { return device_; }
  void Play();  // with an error in the log where there is no such camera
  void Stop();  // the last picture stays
  bool IsPlaying() const { return playing_; }
  // The latest picture, in the camera's own size; none until the first has come.
  Texture* Frame() const;

  Picture Read() override { return Frame() ? Frame()->Read() : Texture::Read(); }
  GpuId Ready() override { return Frame() ? Frame()->Ready() : Texture::Ready(); }

 protected:
  void OnDestroyed() override;

 private:
  WebCamDevice device_;
  Ref<VideoPlayer> player_;
  bool playing_ = false;
};

}  // namespace host
