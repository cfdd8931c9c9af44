#pragma once
#include <deque>
#include <unordered_set>

#include "host/video/VideoPlayer.h"
#include "ui/framework/media/VideoControl.h"

namespace host {
class RawImage;
}

namespace VlkGame {

// Shows a movie file of the game, or several one after the other.
class GameCriVideo : public VideoControl {
 public:
  // Whether all these files are on the device.
  static Func<bool, const std::unordered_set<std::string>&> ResDownloadChecker;
  static Action<const std::string&, int> OnPlayCriSoundFile;  // with the kind of file: 2 for movies

  Action<> OnPlayStart, OnPlayEnded;  // each once, then it is empty

  // Stops what plays, unless `noStop`: then the file waits for the next Play. With `append` it comes after what plays. A
  // file that isn't there yet is refused, and Play then tells so.
  void SetMoviePath(const std::string& path, bool append = false, bool noStop = false);
  void Play();
  void Stop();
  void Unpause();
  void PrepareForRendering() { Prepare(); }
  void Loop(bool loop);
  void SetSpeed(float speed);
  float Volume() const { return volume_; }
  void Volume(float volume);
  bool IsReady() const { return Status() == host::VideoStatus::Ready; }
  host::VideoStatus Status() const { return video_ ? video_->Status() : host::VideoStatus::Stopped; }
  void OnInit() override;
  void OnUpdate() override;

 private:
  void ShowPicture(host::VideoPlayer* player);
  void TakeWaiting();
  void Finish();

  Ref<host::RawImage> image_;
  std::string playFilePath_;
  std::string waiting_;
  std::deque<std::string> next_;
  float volume_ = 1;
  bool started_ = false;
};

}  // namespace VlkGame
