#pragma once
#include "ui/framework/GameUIComponent.h"

namespace host {
class RawImage;
class VideoPlayer;
}  // namespace host

namespace VlkGame {

// Shows a short video that is shipped as an asset.
class GameVideo : public GameUIComponent {
 public:
  Func<void> OnVideoPlayEnd, OnVideoPrepareComplete;
  Func<void> OnVideoLoadFinish;  // it can be played
  bool VideoLoop = false;

  const std::string& VideoName() const { return videoName_; }
  void VideoName(const std::string& name);  // and loads it
  bool SoundEnable() const;
  void SoundEnable(bool enable);
  bool PlayOnAwake() const;
  void PlayOnAwake(bool play);
  void LoadVideo();
  void Prepare();
  void Play();  // from the start
  void Pause();
  void Stop();
  void OnInit() override;

 private:
  void Loaded(const std::string& name, host::Object* asset);
  void PlayEnd(host::VideoPlayer* player);
  void PlayPrepare(host::VideoPlayer* player);

  Ref<host::RawImage> rimage_;
  Ref<host::VideoPlayer> video_;
  std::string videoName_;
};

}  // namespace VlkGame
