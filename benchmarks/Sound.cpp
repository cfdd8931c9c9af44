/*
 * Measures the sound code: a frame of 32 moving voices against the same voices in bare OpenAL, the
 * allocations of such frames, and the start of a long cue against a short one. A sheet writes its
 * test sounds to a temporary folder and reads them back as a bank, and the moving voices build on
 * it. The bare side has its own device and context, so each side makes its context current before
 * it works. The define has to precede alext.h, which declares the extension functions only then.
 */
#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>

#include <array>

#include "benchmarks/Bench.h"
#include "host/base/Clock.h"
#include "host/objects/Loop.h"
#include "host/sound/Mixer.h"
#include "host/sound/SoundPlayer.h"
#include "host/testing/SoundFiles.h"
#include "host/testing/TempFolder.h"

using namespace host;

namespace {

// Samples per channel in a thirtieth of a second, the step the loop runs by: a rate of 48,000
// would give 1,600.
constexpr int kVoices = 32, kFrame = Mixer::kRate / 30;

// Both sides take their positions from here, so they move alike. Voice 9 in frame 1 is at x = 10 *
// sin(1), about 8.4, and z = 1.
Vec3 PlaceOf(int voice, int frame) { return {10 * std::sin(float(voice + frame) * 0.1f), 0, float(voice % 8)}; }

struct Sheet {
  explicit Sheet(float longSeconds) {
    Clock::DriveByHand();
    WriteFile(folder / "p.acf", kTestSoundProject);
    SoundProject::Register(folder / "p.acf");
    WriteSheet(folder / "s", {{"Short", 500, 1, R"("category": "Effects")"}, {"Long", 300, longSeconds, R"("category": "Music")"}});
    bank = SoundBank::Read(folder / "s.acb", folder / "s.awb");
  }
  ~Sheet() {
    // The body runs before the members are destroyed, so the voices stop while the bank and its
    // folder still exist.
    Mixer::StopAll();
    SoundProject::Unregister();
  }
  TempFolder folder;
  std::shared_ptr<const SoundBank> bank;
};

struct MovingVoices : Sheet {
  MovingVoices() : Sheet(1) {
    for (auto& place : places) {
      SoundPlayer player;
      // The player and the array share one place, so moving it in Frame() reaches the voice after
      // the local player is gone.
      player.place = place = std::make_shared<SoundPlace>();
      player.loop = true;
      player.SetCue(bank, "Short");
      player.Start();
    }
    Frame();
  }
  void Frame() {
    ++frame;
    for (int i = 0; auto& place : places) {
      place->position = PlaceOf(i++, frame);
      place->Update();
    }
    Loop::Run(1, 1.0f / 30);
  }
  std::array<std::shared_ptr<SoundPlace>, kVoices> places;
  int frame = 0;
};

}  // namespace

RATIO("a frame of 32 moving voices / bare OpenAL", 1.2) {
  MovingVoices voices;
  ALCcontext* ours = alcGetCurrentContext();
  // A loopback device plays to no hardware; it mixes only when samples are asked of it, which puts
  // the mixing inside the measured call.
  ALCdevice* device = alcLoopbackOpenDeviceSOFT(nullptr);
  const ALCint form[] = {
      ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, Mixer::kRate, 0};
  ALCcontext* bare = alcCreateContext(device, form);
  alcMakeContextCurrent(bare);
  const Wave& wave = voices.bank->Find("Short")->FirstWave();
  ALuint buffer, sources[kVoices];
  alGenBuffers(1, &buffer);
  alBufferData(buffer, AL_FORMAT_MONO_FLOAT32, wave.Decoded().data(), ALsizei(wave.Decoded().size_bytes()), wave.Rate());
  alGenSources(kVoices, sources);
  for (ALuint source : sources) {
    alSourcei(source, AL_BUFFER, ALint(buffer));
    alSourcei(source, AL_LOOPING, AL_TRUE);
  }
  alSourcePlayv(kVoices, sources);
  // Two floats for each sample frame, as the device was asked for stereo.
  std::vector<float> mix(kFrame * 2);
  int frame = 0;

  bench.Ours([&] {
    alcMakeContextCurrent(ours);
    voices.Frame();
  });
  bench.Theirs([&] {
    alcMakeContextCurrent(bare);
    ++frame;
    for (int i = 0; i < kVoices; ++i) {
      Vec3 at = PlaceOf(i, frame);
      // OpenAL reads three floats from this address, so x, y and z must lie next to each other.
      alSourcefv(sources[i], AL_POSITION, &at.x);
    }
    alcRenderSamplesSOFT(device, mix.data(), kFrame);
  });

  // OpenAL calls act on the current context, hence the switch. The sources go before the buffer,
  // which can't be deleted while a source uses it, and the bare context stops being current before
  // it is destroyed.
  alcMakeContextCurrent(bare);
  alDeleteSources(kVoices, sources);
  alDeleteBuffers(1, &buffer);
  alcMakeContextCurrent(ours);
  alcDestroyContext(bare);
  alcCloseDevice(device);
}

FACT("heap allocations in 100 frames of 32 moving voices") {
  MovingVoices voices;
  return std::to_string(bench::AllocationsOf([&] {
    for (int i = 0; i < 100; ++i) voices.Frame();
  }));
}

RATIO("starting a track of three minutes / a sound of a second, with their first frame", 1.5) {
  Sheet sheet(180);
  SoundPlayer player;
  auto start = [&](const char* cue) {
    // Ends what the previous run left playing, so that each run measures a start.
    player.Stop(true);
    player.SetCue(sheet.bank, cue);
    player.Start();
    Loop::Run(1, 1.0f / 30);
  };
  bench.Ours([&] { start("Long"); });
  bench.Theirs([&] { start("Short"); });
}
