/*
 * Plays cues, sources and clips through the mixer without speakers and measures the rendered
 * samples, so pitch, length, volume, side and echo are checked by ear. For each test the fixture
 * writes a sound project and a sheet of three cues into a temporary folder, and the clock is
 * driven by hand in steps of 0.02 s. Mixer, clock and project are shared by the whole process, so
 * the fixture sets them up anew and clears scene and project afterwards. The log must be empty at
 * the end: a test that provokes errors takes them out itself.
 */
#include "host/base/Clock.h"
#include "host/base/LogLines.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/sound/Mp3.h"
#include "host/sound/SoundSource.h"
#include "host/sound/Wave.h"
#include "host/testing/SoundFiles.h"
#include "host/testing/TempFolder.h"
#include "host/testing/Wait.h"

using namespace host;
using testing::HasSubstr;
using Status = Playback::Status;

namespace {

class Sound : public testing::Test {
 protected:
  // Once for the suite, since the mixer takes its device only once in a process.
  static void SetUpTestSuite() { Mixer::OpenAhead(false); }
  void SetUp() override {
    Clock::DriveByHand();
    WriteFile(folder / "p.acf", kTestSoundProject);
    SoundProject::Register(folder / "p.acf");
    // The buses come from the project that Register has just read, so this follows it.
    SoundProject::AttachBusSetting("DspBusSetting_0");
    // Name, hertz, seconds, then more fields of the cue. The pitches differ, so that cues can be
    // told apart while they play together.
    WriteSheet(folder / "s", {{"Short", 500, 0.5f, R"("category": "Effects", "selector": "Pitch", "limit": 2)"},
                              {"Long", 300, 7, R"("category": "Music", "release": 400)"},
                              {"Hiss", 6000, 1, R"("bus": "World", "near": 2, "far": 20)"}});
    bank = SoundBank::Read(folder / "s.acb", folder / "s.awb");
    // The listener belongs to the mixer and outlives a test, so each test begins with it at the
    // origin, unturned.
    Mixer::Listener(Vec3(0), Quat(1, 0, 0, 0));
  }
  void TearDown() override {
    Scene::UnloadAll();
    SoundProject::Unregister();
    Run(0.1f);
    EXPECT_EQ(log.Take(), "");
  }

  // Changes only the player's cue; settings made before go into the new playback.
  Playback Play(const char* cue) {
    player.SetCue(bank, cue);
    return player.Start();
  }
  // 0.36 s make 18 steps; a length between two steps is rounded to the nearest.
  static void Run(float seconds) { Loop::Run(int(std::lround(seconds * 50)), 0.02f); }
  // Gives up after ten seconds of the clock, so that a playback without an end fails its test
  // instead of hanging it. The result is no finer than one step.
  static float SecondsUntilItEnds(Playback playback) {
    double began = Clock::RealTime();
    while (playback.GetStatus() != Status::Removed && Clock::RealTime() < began + 10) Run(0.02f);
    return float(Clock::RealTime() - began);
  }

  TempFolder folder;
  LogLines log;
  Ear ear;
  SoundPlayer player;
  std::shared_ptr<const SoundBank> bank;
};

// Every case starts from a fresh player and names the pitch and length that must come out. 1200
// cents are an octave: 500 Hz become 1000, and 0.5 s become 0.25 s.
TEST_F(Sound, CuesSoundAsLongAndAsHighAsTheyAreTold) {
  Mixer::AddStretchPool({.id = 7, .voices = 1});
  struct {
    const char* cue;
    std::function<void()> set;
    float hertz, seconds;
  } cases[] = {
      {"Short", [] {}, 500, 0.5f},
      {"Short", [&] { player.pitch = 1200; }, 1000, 0.25f},
      {"Short", [&] { player.startTimeMs = 200; }, 500, 0.3f},
      {"Short", [&] { player.selectorLabels["Pitch"] = "High"; }, 1000, 0.5f},
      {"Short", [&] { player.SetControl(0, 1); }, 1000, 0.25f},
      {"Short", [&] { player.timeStretch = 2; }, 500, 0.5f},  // no pool
      {"Short",
       [&] {
         // Naming the pool makes the stretch work: 0.5 s become 1 s at the same pitch.
         player.timeStretch = 2;
         player.voicePool = 7;
       },
       500, 1},
      {"Long", [&] { player.startTimeMs = 3000; }, 300, 4},
      {"Long",
       [&] {
         // The start counts in the cue's own time, before the stretch: (7 - 0.5) * 0.25 = 1.625 s.
         player.startTimeMs = 500;
         player.timeStretch = 0.25f;
         player.voicePool = 7;
       },
       300, 1.625f},
  };
  for (auto& one : cases) {
    SCOPED_TRACE(&one - cases);
    player = {};
    one.set();
    Playback playback = Play(one.cue);
    Run(0.1f);
    EXPECT_GT(ear.Level(one.hertz), 0.02f);
    // Nothing may sound an octave higher or lower, as it would if a stretch changed the pitch.
    EXPECT_LT(ear.Level(one.hertz * 2) + ear.Level(one.hertz / 2), 0.01f);
    // The 0.1 s ran before the measuring began. The tolerance is a little more than two steps.
    EXPECT_NEAR(0.1f + SecondsUntilItEnds(playback), one.seconds + 0.02f, 0.045f);
    EXPECT_EQ(player.GetStatus(), SoundPlayer::Status::PlayEnd);
  }
}

TEST_F(Sound, ChangesReachAPlaybackThroughAnUpdateAndItsCategoryAtOnce) {
  Playback music = Play("Long");
  player.loop = true;
  Playback effect = Play("Short");
  Run(1.2f);  // beyond what is held decoded, and beyond the loop's end
  float full = ear.Level(300);
  EXPECT_NEAR(ear.Level(500), full, 0.005f);
  EXPECT_NEAR(float(music.TimeMs()), 1200, 2);

  player.volume = 0.5f;
  Run(0.2f);
  EXPECT_NEAR(ear.Level(300), full, 0.005f);
  // The player's cue is Short by now, but Update goes by the playback's own cue, so the music
  // stays what it is.
  player.Update(music);
  SoundProject::Current().CategoryVolume("Effects", 0.25f);
  Run(0.2f);
  EXPECT_NEAR(ear.Level(300), full / 2, 0.005f);
  // Only the category reaches the effect, whose own volume is still 1.
  EXPECT_NEAR(ear.Level(500), full / 4, 0.005f);

  effect.Pause(true);
  Run(0.2f);
  EXPECT_LT(ear.Level(500), 0.002f);
  effect.Pause(false);
  music.Stop();
  Run(0.24f);
  EXPECT_NEAR(ear.Level(300), full / 4, 0.01f);  // half way through its release
  EXPECT_GT(ear.Level(500), 0.02f);
  effect.Stop(true);
  // No step has run since the call: stopping at once must not wait for an update.
  EXPECT_EQ(effect.GetStatus(), Status::Removed);
  // What is left of the 400 ms of release after the 0.24 s above.
  EXPECT_NEAR(SecondsUntilItEnds(music), 0.16f, 0.03f);
}

TEST_F(Sound, MusicThatIsToldToLoopNearItsEndGoesOnWithoutAGap) {
  for (float stretch : {1.0f, 0.5f}) {
    SCOPED_TRACE(stretch);
    Mixer::AddStretchPool({.id = 7, .voices = 1});
    player = {};
    // Leaves 0.3 s of the 7, or 0.15 s at a stretch of 0.5. The 0.46 s that run below go beyond
    // both, so a tone at the end can only come from the loop.
    player.startTimeMs = 6700;
    player.timeStretch = stretch;
    player.voicePool = 7;
    Playback music = Play("Long");
    Run(0.1f);  // its end is written
    player.loop = true;
    player.Update(music);
    Run(0.36f);
    EXPECT_GT(ear.Level(300), 0.02f);
    music.Stop(true);
  }
}

TEST_F(Sound, OneVoiceBeyondACuesLimitEndsTheOldest) {
  Playback first = Play("Short"), second = Play("Short"), third = Play("Short");
  // From here on the test and its player hold neither bank nor playbacks; the voices must go on by
  // themselves.
  bank.reset();
  player = {};
  Run(0.1f);
  EXPECT_EQ(first.GetStatus(), Status::Removed);
  EXPECT_EQ(second.GetStatus(), Status::Playing);
  EXPECT_EQ(third.GetStatus(), Status::Playing);
}

TEST_F(Sound, ASourceIsHeardFromItsSideAndFadesWithDistance) {
  auto sheet = CueSheet::AddAsync("s", folder / "s.acb", folder / "s.awb");
  ASSERT_TRUE(WaitFor([&] { return sheet->LoaderStatus() == CueSheet::Status::Complete; }));
  Transform* listener = GameObject::Create("ear")->AddComponent<SoundListener>()->transform();
  auto* source = GameObject::Create("mill")->AddComponent<CueSource>();
  source->cueSheet = "s";
  source->Loop(true);
  // A source that isn't shown must not sound, so the first Play has to stay silent.
  source->gameObject()->TellScreenShown(false);
  source->Play("Hiss");
  Run(0.2f);
  EXPECT_EQ(ear.Loudness(), 0);
  source->gameObject()->TellScreenShown(true);
  source->Play("Hiss");
  // The sheet may go while its cue plays, because the voice keeps the bank.
  CueSheet::Remove("s");
  // Moves the source, gives the mix time to follow, and returns the left level as x and the right
  // one as y.
  auto hear = [&](Vec3 position) {
    source->transform()->Position(position);
    Run(0.2f);
    return Vec2(ear.Level(6000, 0.1f, Ear::kLeft), ear.Level(6000, 0.1f, Ear::kRight));
  };
  Vec2 right = hear({2, 0, 0});
  EXPECT_GT(right.y, right.x * 3);
  // Hiss is at its full level up to 2 and silent from 20 on. At 11 that makes (20 - 11) / (20 -
  // 2), one half.
  EXPECT_NEAR(hear({11, 0, 0}).y, right.y / 2, 0.005f);
  EXPECT_LT(hear({25, 0, 0}).y, 0.001f);
  // Turned by 90 degrees, the listener looks along x, and what lies along z is on its left.
  listener->Rotation(FromEuler({0, 90, 0}));
  Vec2 left = hear({0, 0, 2});
  EXPECT_GT(left.x, left.y * 3);
}

TEST_F(Sound, SnapshotsMuffleAndEchoTheirBus) {
  player.loop = true;
  Play("Hiss");
  Run(0.2f);
  float full = ear.Level(6000);
  SoundProject::Current().ApplySnapshot("Dialog", 500);
  Run(0.3f);
  // 0.3 s of the 0.5 s are 60% of the way, so the tone is only partly muffled; 0.4 s later the
  // change is complete.
  EXPECT_THAT(ear.Level(6000) / full, testing::AllOf(testing::Gt(0.3f), testing::Lt(0.7f)));
  Run(0.4f);
  EXPECT_LT(ear.Level(6000), full / 10);

  SoundProject::Current().ApplySnapshot("Hall", 0);
  Run(0.3f);
  player.Stop(true);
  Run(0.2f);
  // The player stopped at once 0.2 s ago, so what still sounds is the echo.
  EXPECT_GT(ear.Loudness(), 0.001f);
  Run(3);
}

TEST_F(Sound, AClipPlaysOnASource) {
  auto* source = GameObject::Create("voice")->AddComponent<AudioSource>();
  source->clip = new AudioClip(std::make_shared<Wave>(Ear::Tone(700, 0.3f), true));
  EXPECT_FLOAT_EQ(source->clip->Length(), 0.3f);
  source->Loop(true);
  source->Play();
  // The source must go on without the clip it was given.
  DestroyNow(source->clip);
  // Hiding ends the sound, and showing the source again doesn't bring it back, though it loops.
  for (auto [shown, heard] : {std::pair(true, true), {false, false}, {true, false}}) {
    source->gameObject()->TellScreenShown(shown);
    Run(0.2f);
    EXPECT_EQ(ear.Level(700) > 0.05f, heard);
  }
}

TEST(Wave, AnMp3FileMayBeginWithTags) {
  // Ten bytes of ID3 header, which give a size of 5, and then the five of the title. The explicit
  // 15 is needed because the literal contains zeros.
  const std::string song = EncodeMp3(std::vector<int16_t>(4000), 1, 8000, 64), tag("ID3\4\0\0\0\0\0\5title", 15);
  EXPECT_EQ(Wave(tag + tag + song, true).Frames(), Wave(song, true).Frames());
}

TEST_F(Sound, BrokenFilesAndUnknownNamesAreNamed) {
  std::pair<const char*, const char*> cases[] = {
      {"{", "parse error"},
      {R"({"cues": [{"name": "A", "waves": []}]})", "cue A: it has no sound"},
      {R"({"cues": [{"name": "A", "waves": [{"offset": -1, "size": 9}]}]})", "isn't in the file"},
      {R"({"cues": [{"name": "A", "waves": [{"offset": 9, "size": 900}]}]})", "is no sound"},
      {R"({"cues": [{"name": "A", "far": 0}]})", "out of range"},
  };
  for (auto [list, words] : cases) {
    WriteFile(folder / "bad.acb", list);
    auto sheet = CueSheet::AddAsync("bad", folder / "bad.acb", folder / "s.awb");
    ASSERT_TRUE(WaitFor([&] { return sheet->LoaderStatus() == CueSheet::Status::Error; }));
    // The fault has to name both the file and the reason.
    EXPECT_THAT(sheet->Fault(), testing::AllOf(HasSubstr("bad.acb"), HasSubstr(words)));
  }
  EXPECT_EQ(Play("Other").id, Playback::kInvalid);
  EXPECT_THAT(log.Take(), HasSubstr("no cue Other"));
  // The file still holds the last case's list, which lacks the categories that a project must
  // have.
  SoundProject::Register(folder / "bad.acb");
  EXPECT_THAT(log.Take(), HasSubstr("bad.acb can't be read"));
}

}  // namespace
