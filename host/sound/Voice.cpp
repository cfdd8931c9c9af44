/*
 * Plays sounds through OpenAL sources, with up to 128 voices that are used again. Start merely
 * fills in a voice; the next Advance calls Begin, which gives the source the wave's whole buffer
 * or, for a wave that streams or is stretched, a ring that Feed keeps filled. Later updates fade,
 * feed or end the voice, and Shape passes on what has changed. A set cue_ marks a voice as taken.
 * Silence drops the samples but keeps cue and position, so that the next Advance begins again
 * there; End frees the voice too.
 */
#include "host/sound/Voice.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>
#include <AL/efx.h>
#include <soundtouch/SoundTouch.h>

#include <algorithm>
#include <cfenv>

#include "host/sound/Mixer.h"

// Loading SoundTouch makes the processor take the smallest floats for zero, in the whole program: 0 would no longer be
// FloatEqual to 0. Threads begin as the main one is, so this puts it right for all of them.
[[gnu::constructor(101)]] static void RestoreArithmetic() { std::fesetenv(FE_DFL_ENV); }

namespace host {
namespace {

constexpr size_t kMostVoices = 128;

ALenum FormatOf(const Wave& wave) { return wave.Channels() == 1 ? AL_FORMAT_MONO_FLOAT32 : AL_FORMAT_STEREO_FLOAT32; }

ALint SourceValue(ALuint source, ALenum name) {
  ALint value = 0;
  alGetSourcei(source, name, &value);
  return value;
}

// Also for what is not a number.
float Within(float value, float least, float most) { return value > least ? std::min(value, most) : least; }

}  // namespace

// A ring of samples that its source plays round and round, and that is written ahead of it. The library's own queue of buffers
// would take memory from the heap for each of them.
class Voice::Stream {
 public:
  Stream(const Wave& wave, int64_t frame, float stretch) : wave_(wave), reader_(wave, frame), samples_(kPiece * Channels()) {
    static float silence[kRing * 2];
    alGenBuffers(1, &ring_);
    alBufferData(ring_, FormatOf(wave), silence, BytesOf(kRing), wave.Rate());
    if (stretch == 1) return;
    stretcher_ = std::make_unique<soundtouch::SoundTouch>();
    stretcher_->setChannels(unsigned(wave.Channels()));
    stretcher_->setSampleRate(unsigned(wave.Rate()));
    // Tempo is the inverse of stretch: a stretch of 2 gives a tempo of 0.5, and the sound lasts
    // twice as long at the same pitch.
    stretcher_->setTempo(1 / stretch);
  }
  ~Stream() { alDeleteBuffers(1, &ring_); }

  ALuint Ring() const { return ring_; }
  float SecondsAhead() const { return float(written_ - heard_) / float(wave_.Rate()); }

  // False once all was heard.
  bool Feed(ALuint source, bool loop) {
    // The source tells its place in the ring, not how often it went round. With heard_ at 70000,
    // which is 4464 in the ring, an offset of 5000 adds 536. This holds while less than a whole
    // ring is played between two calls; Advance starts the stream anew when it fell behind.
    heard_ += (size_t(SourceValue(source, AL_SAMPLE_OFFSET)) + kRing - heard_ % kRing) % kRing;
    // Looping was switched on after the samples had run out. Writing goes back to where the
    // silence began, or to the playing position if that is already further on.
    if (loop && end_ != kNever) {
      written_ = std::max(end_, heard_);
      flushed_ = false;  // told so late: over the silence
    }
    // A piece is written if it fits without covering frames not yet heard. At most four go in per
    // call, 16384 frames, which spreads the decoding over several updates. A piece is cut short at
    // the ring's edge, since one write can't wrap.
    for (int pieces = 0; pieces < 4 && written_ + kPiece <= heard_ + kRing; ++pieces) {
      const size_t at = written_ % kRing, room = std::min(kPiece, kRing - at);
      size_t frames = stretcher_ ? ReadStretched(room, loop) : Read(room, loop);
      // The first empty read fixes the end; further silence, written later, doesn't move it.
      end_ = frames > 0 ? kNever : std::min(end_, written_);
      if (frames == 0) {
        // The source keeps going round, so old samples must be overwritten or they would be heard
        // again after the end.
        frames = room;
        std::ranges::fill(samples_, 0.0f);
      }
      alBufferSubDataSOFT(ring_, FormatOf(wave_), samples_.data(), BytesOf(at), BytesOf(frames));
      written_ += frames;
    }
    return heard_ < end_;
  }

 private:
  static constexpr size_t kPiece = 4096, kRing = 16 * kPiece, kNever = std::numeric_limits<size_t>::max();  // frames

  size_t Channels() const { return size_t(wave_.Channels()); }
  ALsizei BytesOf(size_t frames) const { return ALsizei(frames * Channels() * sizeof(float)); }

  size_t Read(size_t room, bool loop) {
    const std::span<float> samples = std::span(samples_).first(room * Channels());
    size_t frames = reader_.Read(samples);
    if (frames > 0 || !loop) return frames;
    // The end shows as an empty read, after the last short one was passed on as it was. The next
    // frames then follow it without a gap.
    reader_.Rewind();
    return reader_.Read(samples);
  }
  size_t ReadStretched(size_t room, bool loop) {
    // The stretcher gives out frames later than it takes them in, so it is fed until there are
    // enough. Flushing once at the end pushes out the rest, and flushed_ ends the loop even if
    // that is less than asked for.
    while (stretcher_->numSamples() < room && !flushed_) {
      size_t frames = Read(kPiece, loop);
      if (frames > 0) {
        stretcher_->putSamples(samples_.data(), unsigned(frames));
      } else {
        stretcher_->flush();
        flushed_ = true;
      }
    }
    return stretcher_->receiveSamples(samples_.data(), unsigned(room));
  }

  const Wave& wave_;
  WaveReader reader_;
  std::vector<float> samples_;
  std::unique_ptr<soundtouch::SoundTouch> stretcher_;
  ALuint ring_ = 0;
  size_t heard_ = 0, written_ = 0, end_ = kNever;  // frames from the start; silence follows the end
  bool flushed_ = false;
};

std::vector<std::unique_ptr<Voice>>& Voice::All() {
  static std::vector<std::unique_ptr<Voice>> all;
  return all;
}

Voice::Voice() {
  alGenSources(1, &source_);
  alGenFilters(1, &filter_);
  alFilteri(filter_, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
}

Voice::~Voice() {
  End();
  alDeleteSources(1, &source_);
  alDeleteFilters(1, &filter_);
}

Playback Voice::Start(std::shared_ptr<const Cue> cue, const Wave& wave, const SoundSettings& settings, double seconds) {
  static uint32_t lastId = 0;
  if (!Mixer::Open()) return {Playback::kInvalid};
  Voice *voice = nullptr, *oldest = nullptr;
  int alike = 0;
  for (auto& one : All()) {
    // On the way this finds a free voice, and the oldest of the same cue that isn't fading out.
    // Ids count up, so the smallest is the oldest: with a limit of 2 and playbacks 5 and 8
    // sounding, 5 ends and its voice is taken over.
    if (!one->cue_) voice = one.get();
    if (one->cue_ != cue || one->stopping_) continue;
    if (alike++ == 0 || one->playback_.id < oldest->playback_.id) oldest = one.get();
  }
  if (cue->limit > 0 && alike >= cue->limit) {
    voice = oldest;
    voice->End();
  }
  if (!voice && All().size() == kMostVoices) return {Playback::kInvalid};
  if (!voice) voice = All().emplace_back(std::make_unique<Voice>()).get();

  voice->cue_ = std::move(cue);
  voice->wave_ = &wave;
  voice->settings_ = settings;
  voice->seconds_ = std::max(seconds, 0.0);
  voice->fade_ = voice->stretch_ = 1;
  voice->paused_ = voice->stopping_ = false;
  return voice->playback_ = {++lastId};
}

Voice* Voice::Find(Playback playback) {
  // An ended voice keeps its old id until it is used again, so the cue has to be checked as well.
  for (auto& voice : All())
    if (voice->playback_ == playback && voice->cue_) return voice.get();
  return nullptr;
}

void Voice::AdvanceAll(float seconds) {
  for (auto& voice : All())
    if (voice->cue_ && !voice->paused_) voice->Advance(seconds);
}

void Voice::EndAll() { All().clear(); }

float Voice::Stretch() const {
  const Mixer::StretchPool* pool = Mixer::FindPool(settings_.voicePool);
  if (!pool || wave_->Channels() > pool->channels || wave_->Rate() > pool->maxRate) return 1;
  // Voices that play unstretched don't use up the pool. If it has two voices and two others are
  // stretching, this one plays at 1.
  auto taken = std::ranges::count_if(All(), [&](auto& one) {
    return one.get() != this && one->cue_ && one->stretch_ != 1 && one->settings_.voicePool == pool->id;
  });
  return taken < pool->voices ? Within(settings_.timeStretch, 0.25f, 4) : 1;
}

void Voice::Change(const Wave& wave, const SoundSettings& settings) {
  settings_ = settings;
  const bool other = wave_ != &wave;
  // A streaming voice needs nothing here for a changed loop, as Feed is told of it on each update.
  wave_ = &wave;
  // Other samples: it begins anew where it is.
  if (other || Stretch() != stretch_) Silence();
  else if (started_ && !stream_) alSourcei(source_, AL_LOOPING, Loops());
}

void Voice::Pause(bool pause) {
  if (paused_ == pause) return;
  paused_ = pause;
  if (!started_) return;
  if (pause) alSourcePause(source_);
  else if (SourceValue(source_, AL_SOURCE_STATE) == AL_PAUSED) alSourcePlay(source_);
}

void Voice::Stop(bool atOnce) {
  stopping_ = true;
  // A paused voice isn't advanced, so its fade would never finish. Ending at a release of 0 also
  // keeps Advance from dividing by it.
  if (atOnce || cue_->releaseMs == 0 || paused_ || !started_) End();
}

void Voice::Begin() {
  // An empty wave ends here even when it loops, because the fmod below would divide by a length of
  // 0. Otherwise a loop wraps: 2.5 seconds into a wave of 2 seconds at 48000 Hz is frame 24000.
  if (seconds_ >= wave_->Seconds() && (!Loops() || wave_->Frames() == 0)) return End();
  auto frame = int64_t(std::fmod(seconds_, wave_->Seconds()) * wave_->Rate());
  stretch_ = Stretch();
  if (wave_->Streams() || stretch_ != 1) {
    stream_ = std::make_unique<Stream>(*wave_, frame, stretch_);
    stream_->Feed(source_, Loops());
    alSourcei(source_, AL_BUFFER, ALint(stream_->Ring()));
  } else {
    // Uploaded at the first play and then shared by all voices that play this wave whole; the wave
    // deletes it.
    if (!wave_->buffer_) {
      const std::span<const float> samples = wave_->Decoded();
      alGenBuffers(1, &wave_->buffer_);
      alBufferData(wave_->buffer_, FormatOf(*wave_), samples.data(), ALsizei(samples.size_bytes()), wave_->Rate());
    }
    alSourcei(source_, AL_BUFFER, ALint(wave_->buffer_));
    alSourcei(source_, AL_SAMPLE_OFFSET, ALint(frame));
  }
  // A ring has to go round even for a sound that doesn't loop; Feed tells when that one is over.
  alSourcei(source_, AL_LOOPING, Loops() || stream_);
  alSourcef(source_, AL_REFERENCE_DISTANCE, cue_->near);
  alSourcef(source_, AL_MAX_DISTANCE, cue_->far);
  // Values that no clamped bend can have, so that Shape passes everything on before the first
  // sample is heard.
  given_ = {-1, -1, -1, std::numeric_limits<float>::max()};
  Shape();
  alSourcePlay(source_);
  started_ = true;
}

void Voice::Advance(float seconds) {
  if (!started_) {
    Begin();
    if (Mixer::Live()) return;  // the time that has passed was before it
  } else {
    if (stopping_) fade_ -= seconds * 1000 / cue_->releaseMs;
    if (fade_ <= 0) return End();
    const bool stopped = SourceValue(source_, AL_SOURCE_STATE) == AL_STOPPED;
    if (!stream_) {
      if (stopped) return End();
    } else if (stopped || seconds * std::exp2(given_.cents / 1200) > stream_->SecondsAhead()) {
      Silence();  // the source went round its ring in a long frame: it begins anew where it should be by now
    } else if (!stream_->Feed(source_, Loops())) {
      return End();
    }
  }
  // Begin may have ended the voice. The position counts in seconds of the wave: at double speed
  // and a stretch of 2 it moves one second per second. It isn't wrapped for loops; Begin does
  // that.
  if (cue_) seconds_ += seconds * Shape() / stretch_;
}

// Gives the source what has changed, and says how fast it plays.
float Voice::Shape() {
  SoundProject::Bend bend = SoundProject::Current().BendOf(cue_->category, cue_->bus, settings_.controls);
  bend = {Within(bend.volume * settings_.volume * cue_->volume * fade_, 0, 4), Within(bend.highs, 0, 1), Within(bend.reverb, 0, 1),
          Within(bend.cents + settings_.pitch, -2400, 2400)};
  float speed = std::exp2(bend.cents / 1200);
  if (bend.volume != given_.volume) {
    // A source's gain is capped at 1 unless its maximum is raised, and volumes here go up to 4.
    alSourcef(source_, AL_MAX_GAIN, 4);
    alSourcef(source_, AL_GAIN, bend.volume);
  }
  if (bend.cents != given_.cents) alSourcef(source_, AL_PITCH, speed);
  if (bend.highs != given_.highs || bend.reverb != given_.reverb) {
    // A source copies the filter, so that one serves both ways.
    alFilterf(filter_, AL_LOWPASS_GAINHF, bend.highs);
    // The direct way loses only its highs; on the way to the reverb the same filter's gain serves
    // as the send level.
    alFilterf(filter_, AL_LOWPASS_GAIN, 1);
    alSourcei(source_, AL_DIRECT_FILTER, bend.highs < 1 ? ALint(filter_) : AL_FILTER_NULL);
    alFilterf(filter_, AL_LOWPASS_GAIN, bend.reverb);
    alSource3i(source_, AL_AUXILIARY_SEND_FILTER, bend.reverb > 0 ? ALint(Mixer::Reverb()) : AL_EFFECTSLOT_NULL, 0, ALint(filter_));
  }
  const SoundPlace* place = settings_.place.get();
  if (given_.volume < 0 || bool(place) != placed_) {
    placed_ = place;
    alSourcei(source_, AL_SOURCE_SPATIALIZE_SOFT, placed_);
    // Without a place, the two channels of a stereo sound go straight to the speakers.
    alSourcei(source_, AL_DIRECT_CHANNELS_SOFT, !placed_);
  }
  if (place) {
    Vec3 position = RightHanded(place->heardPosition_), velocity = RightHanded(place->heardVelocity_);
    alSourcefv(source_, AL_POSITION, &position.x);
    alSourcefv(source_, AL_VELOCITY, &velocity.x);
  }
  // Besides sparing calls next time, the cents kept here tell Advance how fast the source has
  // played since.
  given_ = bend;
  return speed;
}

void Voice::Silence() {
  // The order matters: a source gives up its buffer only when it isn't playing, and OpenAL refuses
  // to delete a ring that is still attached.
  alSourceRewind(source_);
  alSourcei(source_, AL_BUFFER, 0);
  stream_.reset();
  started_ = false;
}

void Voice::End() {
  Silence();
  cue_.reset();
  settings_.place.reset();
}

}  // namespace host
