#pragma once
// Plays a video file into a texture, in step with the game's clock. Its sound follows the pictures, on an AudioSource. It
// halts while its screen is closed.
#include <memory>
#include <string>

#include "host/base/Action.h"
#include "host/sound/SoundSource.h"

namespace host {

class Texture;

enum class VideoStatus : uint8_t { Stopped, Preparing, Ready, Playing, Ended, Failed };

class VideoPlayer : public Component {
  DESCRIBE(VideoPlayer, Component)

 public:
  VideoPlayer();
  ~VideoPlayer() override;

  // A path, or the address of a packaged file. Another one stops what plays.
  const std::string& Source() const { return source_; }
  void Source(std::string_view path);

  // Opens the file and shows its first picture.
  void Prepare();
  // From where it was paused; from the start once it has ended.
  void Play();
  void Pause();
  void Stop();

  VideoStatus Status() const { return status_; }
  bool IsPlaying() const { return status_ == VideoStatus::Playing && wanted_; }
  bool IsPrepared() const {
    return status_ == VideoStatus::Ready || status_ == VideoStatus::Playing || status_ == VideoStatus::Ended;
  }

  // Seconds from the start. What is set counts once the video is prepared, too.
  double Time() const { return time_; }
  void Time(double seconds);
  double Duration() const { return duration_; }  // 0 until it is prepared

  bool Looping() const { return looping_; }
  void Looping(bool looping);
  float Speed() const { return speed_; }
  void Speed(float speed) { speed_ = speed; }
  float Volume() const { return volume_; }
  void Volume(float volume) { volume_ = volume; }
  // Where it is heard. Without one, a video that has sound takes that of its object, or adds one.
  void AudioTarget(AudioSource* target) { target_ = target; }
  bool PlayOnAwake() const { return playOnAwake_; }
  void PlayOnAwake(bool play) { playOnAwake_ = play; }

  // What it shows now; none until it is prepared. It stays the same while the size does, also after Stop.
  host::Texture* Texture() const { return texture_; }

  Action<VideoPlayer*> Prepared, Started;
  Action<VideoPlayer*> FrameReady;  // for each new picture
  Action<VideoPlayer*> Ended;       // each time the end is reached, also when it loops
  Action<VideoPlayer*, const std::string&> Failed;

  void Fields(FieldList& f) override;

 protected:
  unsigned Passes() const override { return kUpdate; }
  void OnEnable() override;
  void Update() override;
  void OnDisable() override { playback_.Stop(true); }
  void OnScreenShown(bool shown) override {
    if (shown) OnEnable();
  }
  void OnDestroyed() override;

 private:
  class Stream;
  bool Moves() const;
  void Advance();
  void FinishPreparing();
  void PlayOn();
  void ReachEnd();
  void Show();
  void KeepSoundInStep();
  void Fail(const std::string& reason);

  std::string source_;
  std::unique_ptr<Stream> stream_;
  Ref<host::Texture> texture_;
  Ref<AudioClip> sound_;
  Ref<AudioSource> target_;
  Playback playback_;
  VideoStatus status_ = VideoStatus::Stopped;
  double time_ = 0, duration_ = 0;
  float speed_ = 1, volume_ = 1;
  bool looping_ = false, playOnAwake_ = false;
  bool wanted_ = false;  // to play, as soon as it is ready and until it is paused
  bool fresh_ = false;   // the next picture is shown whatever the time
};

}  // namespace host
