/*
 * Opens an OpenAL device and, before each drawn frame, moves fades and voices on by the time that
 * has passed. With speakers the device plays at its own pace and Update only measures how long
 * that was; without them a loopback device renders as many samples as the clock has moved on, for
 * the subscribers of Heard. All state sits in one static State behind The(). A background thread
 * may open the device early, but it is Open, on its first call, that takes the result, makes the
 * context current and hooks Update into the loop.
 */
#include "host/sound/Mixer.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>
#include <AL/efx.h>
#include <pthread.h>

#include <algorithm>
#include <chrono>
#include <future>

#include "host/base/Clock.h"
#include "host/base/Log.h"
#include "host/base/Profiler.h"
#include "host/objects/Loop.h"
#include "host/sound/Voice.h"

namespace host {
namespace {

// Fades move on this often.
constexpr int kStep = Mixer::kRate / 30;

using Steady = std::chrono::steady_clock;

struct Output {
  ALCdevice* device = nullptr;
  ALCcontext* context = nullptr;
  bool speakers = false;
};

// Looks for the machine's sound service and takes megabytes of memory: as long as a few frames.
Output OpenOutput(bool speakers) {
  Output out;
  if (speakers) out.device = alcOpenDevice(nullptr);
  // Tells which kind of device is open, not which was asked for: a machine without speakers falls
  // through to the loopback.
  out.speakers = out.device;
  if (!out.speakers) out.device = alcLoopbackOpenDeviceSOFT(nullptr);
  const ALCint wanted[] = {
      ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, Mixer::kRate, 0};
  if (out.device) out.context = alcCreateContext(out.device, out.speakers ? nullptr : wanted);
  return out;
}

struct State : Output {
  ~State() {
    // When OpenAhead ran but nothing called Open, the result still lies in the future. Taking it
    // waits for the thread and lets the device be closed below.
    if (opening.valid()) static_cast<Output&>(*this) = opening.get();
    if (!context) return;
    Voice::EndAll();
    alDeleteAuxiliaryEffectSlots(1, &reverb);
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
  }

  std::future<Output> opening;
  ALuint reverb = 0;
  bool tried = false;
  double owed = 0;             // frames that the clock is ahead of the mix
  Steady::time_point heardTo;  // by the speakers, which go on while a frame works
  Vec3 position{0};
  Quat rotation{1, 0, 0, 0};
  std::vector<Mixer::StretchPool> pools;
  std::vector<float> samples = std::vector<float>(kStep * 2);
  Action<std::span<const float>> heard;
};

State& The() {
  Voice::All();  // they outlive the device
  static State state;
  return state;
}

void Advance(float seconds) {
  SoundProject::Current().Advance(seconds);
  Voice::AdvanceAll(seconds);
}

}  // namespace

// Must come before whatever opens the mixer, because Open looks at the future only on its first
// call.
void Mixer::OpenAhead(bool speakers) {
  The().opening = std::async(std::launch::async, [speakers] {
    pthread_setname_np(pthread_self(), "sound device");
    return OpenOutput(speakers);
  });
}

// Subscribing opens the mixer, and from then on even silence is rendered and delivered where there
// are no speakers.
Action<std::span<const float>>& Mixer::Heard() {
  Open();
  return The().heard;
}

// A pool of the same id is replaced. Pointers from FindPool lead into this vector, so they don't
// outlast a call.
void Mixer::AddStretchPool(const StretchPool& pool) {
  std::erase_if(The().pools, [&](auto& one) { return one.id == pool.id; });
  The().pools.push_back(pool);
}

const Mixer::StretchPool* Mixer::FindPool(uint32_t id) {
  auto found = std::ranges::find(The().pools, id, &StretchPool::id);
  return found == The().pools.end() ? nullptr : &*found;
}

void Mixer::Listener(const Vec3& position, const Quat& rotation) {
  The().position = position;
  The().rotation = rotation;
}
void Mixer::StopAll() { Voice::EndAll(); }
int Mixer::VoiceCount() {
  return int(std::ranges::count_if(Voice::All(), [](auto& voice) { return voice->Sounds(); }));
}

// The first call decides for good: later ones only report whether there is a context, and log
// nothing. Without OpenAhead the device opens here, on the caller's thread, and without speakers.
bool Mixer::Open() {
  State& the = The();
  if (std::exchange(the.tried, true)) return the.context;
  static_cast<Output&>(the) = the.opening.valid() ? the.opening.get() : OpenOutput(false);
  if (!the.context) {
    Console::Write(LogType::Error, "The game has no sound: the mixer can't be opened");
    return false;
  }
  alcMakeContextCurrent(the.context);
  alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
  the.heardTo = Steady::now();
  Loop::BeforeDraw() += &Mixer::Update;
  // Without frames nobody feeds the music.
  if (the.speakers)
    Application::PauseChanged() += [](bool paused) {
      (paused ? alcDevicePauseSOFT : alcDeviceResumeSOFT)(The().device);
      // Otherwise the first update after a pause would move everything on by the whole break.
      The().heardTo = Steady::now();
    };
  return true;
}

bool Mixer::Live() { return The().speakers; }

// Made on first use, then shared. The slot copies the effect's parameters, so the effect itself
// can go at once.
unsigned Mixer::Reverb() {
  if (!The().reverb) {
    ALuint effect = 0;
    alGenEffects(1, &effect);
    alEffecti(effect, AL_EFFECT_TYPE, AL_EFFECT_REVERB);
    alGenAuxiliaryEffectSlots(1, &The().reverb);
    alAuxiliaryEffectSloti(The().reverb, AL_EFFECTSLOT_EFFECT, ALint(effect));
    alDeleteEffects(1, &effect);
  }
  return The().reverb;
}

void Mixer::Update() {
  Profiled stretch("sound");
  State& the = The();
  // OpenAL's orientation is six floats, forward and then up, so both vectors lie side by side in
  // one array.
  Vec3 position = RightHanded(the.position),
       way[] = {RightHanded(the.rotation * Vec3(0, 0, 1)), RightHanded(the.rotation * Vec3(0, 1, 0))};
  alListenerfv(AL_POSITION, &position.x);
  alListenerfv(AL_ORIENTATION, &way[0].x);
  if (the.speakers) {
    const Steady::time_point now = Steady::now();
    const std::chrono::duration<float> passed = now - the.heardTo;
    the.heardTo = now;
    return Advance(passed.count());
  }

  // A longer frame counts as ten seconds, which bounds the rendering of one update to 480,000
  // frames.
  the.owed += std::min(Clock::RealDeltaTime(), 10.0f) * double(kRate);
  do {
    // Rounding may leave owed slightly below zero; the remainder carries over, so the mix doesn't
    // drift from the clock. A frame of 0.02 s goes out as 960 samples a side, one of 0.1 s as
    // three steps of 1600.
    int frames = std::min(int(the.owed + 0.5), kStep);
    the.owed -= frames;
    Advance(float(frames) / kRate);
    // Rendering is what moves a loopback's sources on, so it goes on without subscribers while a
    // voice sounds. The continue still checks the loop's condition.
    if (!the.heard && VoiceCount() == 0) continue;
    alcRenderSamplesSOFT(the.device, the.samples.data(), frames);
    the.heard({the.samples.data(), size_t(frames) * 2});
  } while (the.owed >= 1);
}

}  // namespace host
