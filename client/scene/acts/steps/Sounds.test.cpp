/*
 * Checks the audio steps from two sides. The first test puts a Listener in the place of an audio
 * manager, which writes each request into one string, and compares that string with what the
 * fields of a step should ask for. The second plays a real cue through CriwareAudioManager and
 * measures whether its tone can be heard while the act changes speed, pauses and resumes.
 */
#include "audio/manager/CriwareAudioManager.h"
#include "audio/manager/EngineAudioManager.h"
#include "host/base/Files.h"
#include "host/sound/SoundSource.h"
#include "host/testing/SoundFiles.h"
#include "host/testing/Wait.h"
#include "scene/acts/ActTest.h"
#include "scene/acts/steps/EntityActAudio.h"
#include "scene/acts/steps/EntityActCardBattleAudio.h"

using namespace Velkin;
using namespace Velkin::Entities::Act;

namespace {

struct Listener : EngineModule, Audio::IAudioManager {
  DESCRIBE_AS("Sounds.Listener", Listener, EngineModule, IAudioManager)

 public:
  // Static, so that the handles and the test reach the same text; it has to be cleared before each
  // case.
  static inline std::string heard;
  struct Playing : Audio::IAudioPlaybackHandle {
    void Pause(bool pause) override { heard += pause ? "pause;" : "resume;"; }
  };
  void OnInitialize() override { initialized = true; }
  Handle AddAudio(const Audio::PlayAudioInfo& info) override {
    // Writes whom the sound follows: the entity if there is one, else the target, else "-" for a
    // sound without a place.
    heard += Format("{0} {1} {2};", info.Name, info.Volume,
                    info.Entity   ? info.Entity->Name()
                    : info.target ? info.target->Name()
                                  : "-");
    return std::make_shared<Playing>();
  }
  void StopAudio(const Handle&) override { heard += "stop;"; }
  void PreloadAudio(const std::string&) override {}
  const Common::Archetype* GetAudioEntityArchetype() override {
    return Velkin::Entities::DefaultEntityArchetypes::DummyActorEntityAutoDestroy();
  }
  void ReciveLowMemoryWaring() override {}
};

using Sounds = ActTest;

TEST_F(Sounds, TheFieldsSayWhatIsAskedOfTheManager) {
  struct Case {
    const char *step, *heard;  // in half a second, then at a pause and the stop
  };
  // The act's volume of 0.5 is multiplied by mVolFix, hence 0.25 in the first case. Commas part
  // the names, so "a,a" yields one a and "," yields none. In the half second a maxTime of 0.2 has
  // already brought the stop, and a repeatInterval of 0.3 has come round once; the next would fall
  // at 0.6.
  const Case cases[] = {
      {R"("EntityActAudio": {"mSoundName": "a,a", "mVolFix": 0.5})", "a 0.25 -;pause;resume;stop;"},
      {R"("EntityActAudio": {"mSoundName": "a", "mSpatialBlend": 1, "dontDestroyTime": 1})", "a 0.5 Legacy.prefab;pause;resume;"},
      {R"("EntityActAudio": {"mSoundName": "a", "mLoop": true, "stopOnDestroy": false, "maxTime": 0.2})", "a 0.5 -;stop;"},
      {R"("EntityActAudio": {"mSoundName": "a", "isRepeat": true, "repeatInterval": 0.3})", "a 0.5 -;a 0.5 -;"},
      {R"("EntityActAudio": {"mSoundName": "a", "mSpatialBlend": 1, "isSceneAudio": true})", "a 0.5 Dummy;pause;resume;stop;"},
      {R"("EntityActAudio": {"mSoundName": "a", "mPlayProbability": 0})", ""},
      {R"("EntityActAudio": {"mSoundName": ","})", ""},
      {R"("EntityActVirtualProjectile": {"effectPrefab": "Fire.prefab", "impactEffect": "Ice.prefab", "activateCue": "go", "impactCue": "bang"})",
       "go 0 Legacy(Clone);bang 0 Ice(Clone);"},
  };
  Files files;
  for (const Case& one : cases) files.push_back({Format("{0}.asset", files.size()), Json("{" + std::string(one.step) + "}")});
  Cast(files);
  // The component stays on the root after the test, so it is added only when it isn't there yet.
  if (!Vlk::Root()->GetComponent<Listener>()) Vlk::Root()->AddComponent<Listener>();
  for (const Case& one : cases) {
    Listener::heard.clear();
    ActPtr run = Play(Format("{0}.asset", &one - cases));
    // Set after Play but before the first frame, in time for the trigger that reads it.
    run->SetParameter(EntityActAudio::AudioVolume, 0.5f);
    Run(4);
    run->Pause();
    run->Stop();
    EXPECT_EQ(Listener::heard, one.heard) << one.step;
  }
  // Just over five seconds, time enough for what was left to run out after the stop.
  Frames(41);
  EXPECT_EQ(All().size(), 2u) << "the dummy and the impact have gone by themselves";
}

TEST_F(Sounds, ABattleCueKeepsInStepWithItsAct) {
  host::TempFolder folder;
  // The sheet holds one cue with a tone at 500, two seconds long; the ear below listens for that
  // tone.
  host::WriteSheet(folder / "sheet", {{"Roar", 500, 2}});
  Cast({{"Act.asset", Json(R"({"EntityActCardBattleAudio": {"cueName": "Roar"}})")},
        {"raw/Zarn.acf", host::kTestSoundProject},
        {"raw/Battle_KP.acb", host::ReadFile(folder / "sheet.acb")},
        {"raw/Battle_KP.awb", host::ReadFile(folder / "sheet.awb")}});
  auto* audio = Vlk::Root()->GetComponent<Criware::CriwareAudioManager>();
  if (!audio) {
    audio = Vlk::Root()->AddComponent<Criware::CriwareAudioManager>();
    Restart();
  }
  audio->Initialize(nullptr, "Zarn.acf", "cuesheet.bin", Criware::CriwareAudioSettings::Default, "DspBusSetting_0");
  host::Ear ear;
  // Runs the given frames and tells whether the tone is heard at the end of the last. Before each
  // frame it waits for sheets that are still loading, so loading doesn't use up the act's time.
  auto sounds = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      for (auto& sheet : audio->RuntimeCueSheets())
        host::WaitFor([&] { return sheet->state() != host::CueSheet::Status::Loading; });
      Run();
    }
    return ear.Level(500) > 0.02f;
  };
  ActPtr run = Play("Act.asset");
  run->PlaySpeed(2);
  // Six frames at double speed play 1.5 of the two seconds. Eight more make 3.5, so the cue has
  // run out.
  EXPECT_TRUE(sounds(6));
  EXPECT_FALSE(sounds(8)) << "two seconds of it have played in about one";
  run->Stop();

  run = Play("Act.asset");
  EXPECT_TRUE(sounds(3));
  // At this speed the cue falls silent rather than being drawn out.
  run->PlaySpeed(0.4f);
  EXPECT_FALSE(sounds(20));
  run->Pause();
  run->Resume();
  EXPECT_FALSE(sounds(2)) << "it is still too slow";
  run->Pause();
  // The speed is put right during the pause: that alone must not bring the sound back, only the
  // resume may.
  run->PlaySpeed(1);
  EXPECT_FALSE(sounds(2)) << "the act is paused";
  run->Resume();
  EXPECT_TRUE(sounds(2));
  // The value counts at the moment the speed changes, so it can go back to 0 straight after. The
  // sound then lasts through the next two frames and is gone after four more, instead of stopping
  // at once.
  EntityActCardBattleAudio::SoundInterpolationExpectedTime = 1;
  run->PlaySpeed(0.4f);
  EntityActCardBattleAudio::SoundInterpolationExpectedTime = 0;
  EXPECT_TRUE(sounds(2));
  EXPECT_FALSE(sounds(4));
  run->PlaySpeed(1);
  EXPECT_TRUE(sounds(2));
  run->Stop();
  EXPECT_FALSE(sounds(2));

  // The clock is shared by the whole program, so it has to be set back to 1 below.
  host::Clock::TimeScale(0);
  run = Play("Act.asset");
  EXPECT_FALSE(sounds(4));
  host::Clock::TimeScale(1);
  EXPECT_TRUE(sounds(3)) << "the game stood only for a moment";
  run->Stop();
  EXPECT_EQ(log.Take(), "");
  audio->OnDestroy();
}

}  // namespace
