#pragma once
#include "ui/framework/media/VideoControl.h"

class VideoClipToRImage;

namespace host {
class AudioSource;
class RawImage;
}  // namespace host

namespace VlkGame {

// Shows a short video that is shipped as an asset.
class GameVideo : public VideoControl {
 public:
  Action<> OnVideoPlayEnd, OnVideoPrepareComplete;
  Action<> OnVideoLoadFinish;  // it can be played
  bool VideoLoop = false;

  const std::string& VideoName() const { return videoName_; }
  void VideoName(const std::string& name);  // and loads it
  bool SoundEnable() const;
  void SoundEnable(bool enable);
  bool PlayOnAwake() const;
  void PlayOnAwake(bool play);
  void LoadVideo();
  void Play();  // from the start
  void Stop();
  void OnInit() override;

  // What the player tells.
  void PlayEnd(host::VideoPlayer* /*player*/) { OnVideoPlayEnd(); }
  void PlayPrepare(host::VideoPlayer* /*player*/) { OnVideoPrepareComplete(); }
  void FrameReady(host::VideoPlayer* player, int64_t /*frame*/) { PlayPrepare(player); }

 private:
  void Loaded(const std::string& name, host::Object* asset);

  Ref<host::RawImage> rimage_;
  Ref<VideoClipToRImage> videlutil_;
  Ref<host::AudioSource> audioSource_;
  std::string videoName_;
};

}  // namespace VlkGame
