/*
 * Plays a video by decoding on one thread and showing on the game's thread. Prepare makes a
 * Stream, which opens the file, reads the sound and then keeps a short queue of frames filled.
 * Update takes the frames that are due by time_, puts the last of them into the texture and brings
 * the sound into step. Queue, seek request and loop flag are shared under the Stream's lock; its
 * size, duration and sound may be read only once Take has given a picture. Callbacks run amid
 * these steps and may stop the player.
 */
#include "host/video/VideoPlayer.h"

#include <pthread.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/base/Log.h"
#include "host/draw/Texture.h"
#include "host/objects/GameObject.h"
#include "host/video/VideoDecoder.h"

namespace host {

// Decodes a few pictures ahead, on a thread of its own.
class VideoPlayer::Stream {
 public:
  struct Frame {
    std::vector<Color32> pixels;
    double time = 0;
    bool end = false;  // no picture: the end is reached at `time`, or at once where there is an error
    std::string error;
  };

  Stream(std::string path, bool looping) : looping_(looping), thread_([this, path = std::move(path)] { Run(path); }) {
    pthread_setname_np(thread_.native_handle(), "video");
  }
  ~Stream() {
    {
      std::lock_guard guard(lock_);
      // Set under the lock, so that Run cannot miss it between testing its condition and falling
      // asleep. The decoder looks at the same flag without the lock, hence an atomic, and breaks
      // off its reading.
      ending_ = true;
    }
    changed_.notify_all();
    thread_.join();
  }

  void Looping(bool looping) {
    std::lock_guard guard(lock_);
    looping_ = looping;
  }

  void Seek(double seconds) {
    std::lock_guard guard(lock_);
    while (!frames_.empty()) Recycle();
    seekTo_ = seconds;
    // A frame that Run is decoding right now belongs to the old place; the new age makes Run drop
    // it instead of queueing it.
    ++age_;
    changed_.notify_all();
  }

  // Moves the next frame that is due to `next`, and what it shows to `picture`; an error is due at once. False where
  // there is none yet.
  bool Take(double time) {
    std::lock_guard guard(lock_);
    // The slack takes up rounding: at 0.29995 the picture of 0.3 is already due.
    if (frames_.empty() || (frames_[0].time > time + 1e-4 && frames_[0].error.empty())) return false;
    // Buffers go round rather than being allocated anew: the new picture lands in `picture`, the
    // one before it in `next`, and the one before that in spare_. An end leaves `picture` as it
    // was.
    std::swap(next, frames_[0]);
    if (!next.end) std::swap(picture, next.pixels);
    Recycle();
    return true;
  }
  bool Waiting() {
    std::lock_guard guard(lock_);
    return !frames_.empty();
  }

  Frame next;
  std::vector<Color32> picture;
  int width = 0, height = 0;  // set before the first frame
  double duration = 0;
  VideoDecoder::Sound sound;

 private:
  static constexpr size_t kAhead = 4;

  void Recycle() {
    spare_.push_back(std::move(frames_.front().pixels));
    frames_.pop_front();
    changed_.notify_all();
  }

  void Run(const std::string& path) {
    std::string error;
    auto decoder = VideoDecoder::Open(path, ending_, error);
    if (decoder) sound = decoder->ReadSound();
    std::unique_lock guard(lock_);
    if (!decoder) {
      frames_.push_back({.end = true, .error = error});
      return;
    }
    width = decoder->Width();
    height = decoder->Height();
    duration = decoder->Duration();
    bool atEnd = false;
    double last = 0;
    for (;;) {
      changed_.wait(guard, [&] { return ending_ || seekTo_ >= 0 || (!atEnd && frames_.size() < kAhead); });
      if (ending_) return;
      double seek = std::exchange(seekTo_, -1);
      int age = age_;
      Frame frame;
      if (!spare_.empty()) {
        frame.pixels = std::move(spare_.back());
        spare_.pop_back();
      }
      guard.unlock();
      if (seek >= 0) decoder->Seek(seek);
      frame.end = !decoder->Next(frame.pixels, frame.time, frame.error);
      // The last picture keeps its full time: with pictures from 0.0 to 0.9 and a duration of 1,
      // the end is due at 1, not at 0.9.
      if (frame.end) frame.time = std::max(duration, last);
      else last = frame.time;
      guard.lock();
      atEnd = frame.end;
      bool again = atEnd && looping_ && frame.error.empty();
      if (age == age_) frames_.push_back(std::move(frame));
      if (!again) continue;
      guard.unlock();
      decoder->Seek(0);
      guard.lock();
      atEnd = false;
    }
  }

  std::mutex lock_;
  std::condition_variable changed_;
  std::deque<Frame> frames_;
  std::vector<std::vector<Color32>> spare_;
  double seekTo_ = -1;
  int age_ = 0;
  bool looping_;
  std::atomic<bool> ending_{false};
  // Last of the members, as they are built in this order: the thread may use the others as soon as
  // it starts.
  std::thread thread_;
};

REGISTER(VideoPlayer);

VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::Source(std::string_view path) {
  Stop();
  source_ = path;
}

void VideoPlayer::Prepare() {
  if (stream_ || source_.empty()) return;
  status_ = VideoStatus::Preparing;
  duration_ = 0;
  stream_ = std::make_unique<Stream>(Folders::FilePath(source_), looping_);
  if (time_ > 0) stream_->Seek(time_);
}

void VideoPlayer::Play() {
  // Time(0) also turns Ended into Ready, so that Started is raised again. A failed stream has to
  // go first, since Prepare does nothing while there is one.
  if (status_ == VideoStatus::Ended) Time(0);
  if (status_ == VideoStatus::Failed) Stop();
  wanted_ = true;
  Prepare();
}

void VideoPlayer::Pause() { wanted_ = false; }

void VideoPlayer::Stop() {
  stream_.reset();
  playback_.Stop(true);
  DestroyNow(sound_);
  status_ = VideoStatus::Stopped;
  time_ = 0;
  wanted_ = fresh_ = false;
}

void VideoPlayer::Time(double seconds) {
  time_ = std::max(seconds, 0.0);
  fresh_ = true;
  playback_.Stop(true);
  if (status_ == VideoStatus::Ended) status_ = VideoStatus::Ready;
  if (stream_) stream_->Seek(time_);
}

void VideoPlayer::Looping(bool looping) {
  looping_ = looping;
  if (stream_) stream_->Looping(looping);
}

void VideoPlayer::OnEnable() {
  if (playOnAwake_) Play();
}

bool VideoPlayer::Moves() const { return IsPlaying() && ActiveAndEnabled() && gameObject()->IsOnShow(); }

void VideoPlayer::Update() {
  Advance();
  KeepSoundInStep();
}

void VideoPlayer::KeepSoundInStep() {
  constexpr double kMostApart = 0.2;  // seconds
  float speed = speed_ * Clock::TimeScale();
  if (!sound_ || !Moves() || fresh_ || !(speed > 0)) return playback_.Stop(true);
  if (!target_) target_ = gameObject()->GetOrAddComponent<AudioSource>();
  target_->clip = sound_;
  target_->Volume(volume_);
  // In cents, 1200 to the octave: speed 2 gives 1200, speed 0.5 gives -1200.
  target_->Pitch(1200 * std::log2(speed));
  // A negative position counts as not playing. One second of sound is then started only before
  // 0.8, so that it does not start again when it has just run out. While it plays, it is set anew
  // only when too far off: by more than 0.3 s at speed 1 and steps of 0.1 s.
  int64_t heard = playback_.TimeMs();
  if (heard < 0 ? time_ < std::max(sound_->Length() - kMostApart, sound_->Length() / 2.0)
                : std::abs(double(heard) / 1000 - time_) > kMostApart + Clock::DeltaTime() * speed_)
    playback_ = target_->Play(time_);
}

void VideoPlayer::Advance() {
  if (!stream_ || status_ == VideoStatus::Failed) return;
  if (status_ == VideoStatus::Preparing) return FinishPreparing();
  if (status_ == VideoStatus::Ready && wanted_) {
    status_ = VideoStatus::Playing;
    return Started(this);
  }
  PlayOn();
}

void VideoPlayer::FinishPreparing() {
  if (!stream_->Take(1e9)) return;
  fresh_ = false;
  if (const Stream::Frame& first = stream_->next; first.end) return Fail(first.error.empty() ? "it has no pictures" : first.error);
  duration_ = stream_->duration;
  if (auto& [samples, channels, rate] = stream_->sound; !samples.empty())
    sound_ = new AudioClip(std::move(samples), channels, rate);
  status_ = VideoStatus::Ready;
  Show();
  if (status_ == VideoStatus::Ready) Prepared(this);  // whoever is told of the picture may stop it, or begin anew
}

void VideoPlayer::PlayOn() {
  const Stream::Frame& next = stream_->next;
  bool shows = false, end = false;
  if (fresh_) {
    if (!stream_->Take(1e9)) return;
    fresh_ = false;
    end = next.end;
    shows = !end;
  } else if (Moves()) {
    // Pictures that come late hold the video up; none is left out for good.
    if (stream_->Waiting()) time_ += double(Clock::DeltaTime()) * speed_;
    // Stops at an end, because time_ must be wound back before the next round's pictures are
    // compared with it. Where several pictures are due at once, only the latest is shown.
    while (!end && stream_->Take(time_)) {
      end = next.end;
      shows |= !end;
    }
  }
  if (shows) Show();
  if (end && stream_) ReachEnd();
}

void VideoPlayer::ReachEnd() {
  // Copied, as a Failed handler may call Stop, which destroys the stream that holds the text.
  if (const std::string error = stream_->next.error; !error.empty()) return Fail(error);
  if (status_ != VideoStatus::Playing) return;
  if (looping_) {
    // What ran over is kept, so that loops do not drift: 1.05 with the end at 1 goes on from 0.05.
    time_ = std::max(time_ - stream_->next.time, 0.0);
    playback_.Stop(true);
  } else {
    status_ = VideoStatus::Ended;
    wanted_ = false;
  }
  Ended(this);
}

void VideoPlayer::Show() {
  int width = stream_->width, height = stream_->height;
  if (!texture_ || texture_->Width() != width || texture_->Height() != height) {
    DestroyNow(texture_);
    texture_ = new host::Texture(width, height);
    texture_->Name(source_);
    texture_->WrapMode(Wrap::Clamp);
  }
  texture_->SetPixels(stream_->picture);
  FrameReady(this);
}

void VideoPlayer::Fail(const std::string& reason) {
  // Set before Failed is raised, so that a handler which calls Play finds the failure and opens
  // the file anew.
  status_ = VideoStatus::Failed;
  wanted_ = false;
  Console::Write(LogType::Error, "Cannot play " + source_ + ": " + reason);
  Failed(this, reason);
}

void VideoPlayer::OnDestroyed() {
  Stop();
  DestroyNow(texture_);
  Component::OnDestroyed();
}

void VideoPlayer::Fields(FieldList& f) {
  f("source", source_);
  f("looping", looping_);
  f("playOnAwake", playOnAwake_);
  f("speed", speed_);
  f("volume", volume_);
}

}  // namespace host
