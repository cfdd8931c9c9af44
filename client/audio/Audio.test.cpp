/*
 * Tests the sound system from the Facade::Audio slots down to the mixed signal. The suite writes
 * and packs its own sheets and starts one manager that the tests share; SetUp initialises it and
 * starts GameAudioMod, and TearDown disposes of both. Tests move time on through Run and use ear
 * to measure how loud a pitch is, which tells Click at 500 from Tune at 300. Errors collect in
 * app, and a test that provokes one must take it out, because TearDown expects none.
 */
#include <sstream>

#include "audio/game/AnimationAudioPlayer.h"
#include "audio/game/GameAudioMod.h"
#include "audio/manager/CriwareAudioManager.h"
#include "audio/manager/VlkAudioSource.h"
#include "audio/manager/VlkCriWarePlaybackHandle.h"
#include "diagnostics/AudioUsageDisplays.h"
#include "engine/core/VlkRoot.h"
#include "engine/core/testing/IdleApplication.h"
#include "host/assets/Pack.h"
#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/device/Preferences.h"
#include "host/device/Screen.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/sound/SoundSource.h"
#include "host/testing/SoundFiles.h"
#include "host/testing/TempFolder.h"
#include "host/testing/Wait.h"
#include "host/window/Input.h"
#include "resources/manager/ResourceManagerExtensions.h"
#include "resources/manager/StandardResourceManager.h"
#include "ui/framework/Window.h"

using namespace Velkin::Criware;
using host::GameObject;
using SlgGame::GameAudioMod;
using testing::HasSubstr;
using Slots = SlgGame::Facade::Audio;
using Extensions = CriwareAudioManagerExtensions;

namespace {

struct Application : Velkin::IdleApplication {
  std::string errors;
  // Appends the unfilled format and then the first parameter, which is why an expected text can
  // end in "{1}broken".
  void DoLogError(const std::string& format, const Texts& param) override {
    errors += format + (param.empty() ? "" : param[0]) + "\n";
  }
};

class Audio : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    host::Clock::DriveByHand();
    folder.emplace();
    std::string raw = *folder / "in/raw/";
    std::filesystem::create_directories(raw);
    std::filesystem::create_directories(*folder / "in/profiles");
    host::WriteFile(raw + "Zarn.acf", host::kTestSoundProject);
    host::WriteFile(*folder / "in/profiles/ZarnGameAudioConfig.asset",
                    R"({"ZarnGameAudioConfig": {"categoryGroups": [{"groupName": "music", "categories": ["Music"]}]}})");
    // Name, pitch and length in seconds: Click lasts 0.3 and Tune 2. Only Tune is in the category
    // Music, and its release lets it sound on after a stop.
    host::WriteSheet(raw + "ui", {{"Click", 500, 0.3f}, {"Tune", 300, 2, R"("category": "Music", "release": 300)"}});
    for (int i = 0; i < 5; ++i) host::WriteSheet(raw + "s" + std::to_string(i), {{"Cue", 700, 0.1f}});
    host::WriteSheet(raw + "late", {{"Cue", 700, 0.1f}});
    host::WriteFile(raw + "broken.acb", "{");
    host::WriteFile(raw + "broken.awb", "-");
    host::PackFolder(*folder / "in", *folder / "out");
    host::Folders::PackagedAssets(*folder / "out");
    host::Folders::PersistentData(*folder / "data");

    using namespace Velkin::Resources::Standard;
    auto* resources = root->AddComponent<StandardResourceManager>();
    manager = root->AddComponent<CriwareAudioManager>();
    root->Start(&app);
    ResourceManagerExtensions::AddLocalAssetProvider(resources, *folder / "out", "bundlemap.map.txt", 0).GetResult();
    // The manager has started but isn't initialised, so it must refuse and say so. Taking the
    // message out leaves the log empty for the first TearDown.
    EXPECT_FALSE(manager->AddAudio({"ui", "Click"}));
    EXPECT_EQ(std::exchange(app.errors, ""), "CriwareAudioManager未初始化\n");
  }
  static void TearDownTestSuite() {
    root->OnDestroy();
    folder.reset();
  }
  void SetUp() override {
    Extensions::InitializeCriware(manager, nullptr, "Zarn.acf", "cuesheet.bin", {4, 2}, "DspBusSetting_0");
    game.Start();
    game.SetListenerPosition(host::Vec3(0), 0);
    // Id 9 isn't found, 3 names the sheet ERROR, 2 is Tune, and the others are Click.
    Slots::GetAudioAssetName = [](int32_t id) {
      return Slots::AssetName{id != 9, id == 3 ? "ERROR" : "ui", id == 2 ? "Tune" : "Click"};
    };
  }
  void TearDown() override {
    host::Scene::UnloadAll();
    game.Dispose();
    EXPECT_FALSE(Slots::PlayAudio);
    host::Mixer::StopAll();
    Run(0.04f);
    manager->Dispose();  // also what was loaded ahead
    EXPECT_EQ(std::exchange(app.errors, ""), "");
  }

  // Sheets take no time to load.
  static void Run(float seconds) {
    // A frame is 0.02 s, so 0.1 s makes 5. It is rounded, as the float product may lie just under
    // the whole number.
    for (int frames = int(std::lround(seconds * 50)); frames > 0; --frames) {
      // The clock is moved by hand and doesn't wait for loading, so each frame does. That keeps
      // the frame counts in the tests repeatable.
      for (auto& sheet : manager->RuntimeCueSheets())
        host::WaitFor([&] { return sheet->state() != host::CueSheet::Status::Loading; });
      root->LateUpdate();
      host::Loop::Run(1, 0.02f);
    }
  }
  static std::string Loaded() {
    std::string names;
    for (auto& sheet : manager->RuntimeCueSheets())
      if (sheet->IsCriCueSheetReady()) names += sheet->Name() + " ";
    return names;
  }

  static inline std::optional<host::TempFolder> folder;
  static inline Application app;
  static inline Velkin::VlkRoot* root = Velkin::Vlk::Root();
  static inline CriwareAudioManager* manager;
  GameAudioMod& game = GameAudioMod::Inst();
  host::Ear ear;
};

TEST_F(Audio, AHandleWaitsForItsSheetPlaysAndGivesItsSourceBack) {
  auto click = Slots::PlayAudio(1), stopped = Slots::PlayAudio(2), paused = Slots::PlayAudio(2);
  EXPECT_EQ(click->GetAudioStatus(), eAudioStatus::Prep);
  // Both calls come before the sheet is loaded. The stopped sound must not start later, and the
  // paused one counts as Playing without being heard.
  stopped->Stop();
  paused->Pause(true);
  EXPECT_FALSE(stopped->IsValid());
  Run(0.1f);
  EXPECT_GT(ear.Level(500), 0.05f);
  EXPECT_LT(ear.Level(300), 0.005f);
  EXPECT_EQ(paused->GetAudioStatus(), eAudioStatus::Playing);

  paused->Pause(false);
  // Click has played 0.1 of its 0.3 s. The remaining 0.2 s, stretched to twice the length, take
  // 0.4 s, so the handle is still valid after 0.3 s more and gone after 0.5 s.
  Extensions::SetDspTimeStretchRatio(manager, click, 2);
  IVlkAudioSource* source = click->Source();
  Run(0.3f);
  EXPECT_GT(ear.Level(300), 0.05f);
  EXPECT_TRUE(click->IsValid());
  Run(0.2f);
  EXPECT_FALSE(click->IsValid() || click->Source());

  // The next one on that source is heard in the same frame, and isn't stretched.
  auto next = Slots::PlayAudio(1);
  EXPECT_EQ(next->Source(), source);
  Run(0.02f);
  EXPECT_GT(ear.Level(500, 0.02f), 0.05f);
  // Together with the 0.02 s before, this passes the 0.3 s of Click. Still stretched, it would
  // last 0.6 s and be valid here.
  Run(0.34f);
  EXPECT_FALSE(next->IsValid());
  for (int id : {0, 3, 9}) EXPECT_FALSE(Slots::PlayAudio(id)) << id;
  EXPECT_THROW(AudioManagerExtensions::AddAudio(manager, "Click"), std::invalid_argument);
}

TEST_F(Audio, SheetsThatNothingUsesAreFreedAndTheirTailsGoOn) {
  auto tune = Slots::AddSound(2, true);
  EXPECT_TRUE(game.PreLoadAudioFile("s1"));
  EXPECT_FALSE(game.PreLoadAudioFile("s1"));
  for (const char* sheet : {"s0", "s2"}) Slots::PlayAudioManual(sheet, "Cue");
  Run(0.2f);
  EXPECT_EQ(Loaded(), "ui s1 s0 s2 ");
  // This further sheet makes the manager clear out. The cues of s0 and s2 ended after 0.1 s, so
  // these go, while the looping tune holds ui and the preload holds s1.
  Slots::PlayAudioManual("s3", "Cue");
  Run(0.02f);
  EXPECT_EQ(Loaded(), "ui s1 s3 ");

  Slots::StopSound(tune);
  Run(0.02f);
  // Frees ui now that its tune is stopped; s1 stays, as it was preloaded. The tune's release must
  // still sound 0.12 s after the stop, without its sheet.
  Extensions::ReciveLowMemoryWaring(manager);
  Run(0.1f);
  EXPECT_EQ(Loaded(), "s1 s3 ");
  EXPECT_GT(ear.Level(300), 0.03f);
  EXPECT_TRUE(game.PreLoadAudioFile("s2")) << "which has gone meanwhile";
}

TEST_F(Audio, ASheetThatWasWantedBeforeItsFilesCameIsReadOnceTheyHave) {
  std::string list = *folder / "out/" + RuntimeCueSheet::PathOf("s4.acb");
  // Hides the sheet's file, so the preload is accepted but loading fails in the frame after it.
  std::filesystem::rename(list, list + ".part");
  EXPECT_TRUE(game.PreLoadAudioFile("s4"));
  Run(0.02f);
  EXPECT_THAT(std::exchange(app.errors, ""), HasSubstr("can't be loaded"));
  std::filesystem::rename(list + ".part", list);
  // The failure mustn't mark the sheet for good: playing it reads the file anew.
  Slots::PlayAudioManual("s4", "Cue");
  Run(0.1f);
  EXPECT_GT(ear.Level(700), 0.05f);
}

TEST_F(Audio, ASheetThatIsntOnTheDeviceOrIsBrokenStaysSilent) {
  int asked = 0;
  bool here = false;
  Extensions::SetCheckResDownload(manager, [&](const std::unordered_set<std::string>& names) {
    EXPECT_THAT(names, testing::UnorderedElementsAre("late.acb", "late.awb"));
    ++asked;
    return here;
  });
  // Asks and hears no. The next call comes too soon and gets the same answer without asking. After
  // 1.1 s the check is asked again, and its yes is kept, so four calls ask twice.
  EXPECT_FALSE(Slots::PlayAudioManual("late", "Cue"));
  here = true;
  EXPECT_FALSE(Slots::PlayAudioManual("late", "Cue"));
  Run(1.1f);
  EXPECT_TRUE(Slots::PlayAudioManual("late", "Cue") && Slots::PlayAudioManual("late", "Cue"));
  EXPECT_EQ(asked, 2);
  // A restart may have brought others.
  Run(0.2f);
  EXPECT_THAT(Loaded(), HasSubstr("late "));
  // Dispose forgets that the files are there, so the check is asked again and its no counts.
  manager->Dispose();
  here = false;
  EXPECT_EQ(Loaded(), "");
  EXPECT_FALSE(Slots::PlayAudioManual("late", "Cue"));
  manager->Dispose();
  EXPECT_TRUE(game.PreLoadAudioFile("late"));
  // The callback refers to locals of this test, and the manager outlives them.
  Extensions::SetCheckResDownload(manager, nullptr);

  // Both attempts give a handle that dies once loading fails, but the error is logged just once.
  for (int i = 0; i < 2; ++i) {
    auto handle = Slots::PlayAudioManual("broken", "Cue");
    Run(0.02f);
    EXPECT_FALSE(handle->IsValid() || handle->Source());
  }
  EXPECT_EQ(std::exchange(app.errors, ""), "The cue sheet {0} can't be loaded: {1}broken\n");
  EXPECT_FALSE(Slots::PlayAudioManual("unknown", "Cue"));
  EXPECT_THAT(std::exchange(app.errors, ""), HasSubstr("TryPrepareCueSheet"));
}

TEST_F(Audio, MusicPlaysOnIntoARestartAndIsReadAnewAfterIt) {
  Slots::AddSound(2, true);
  Slots::PlayAudioManual("s0", "Cue")->Pause(true);  // for good: who would let it go on has ended
  Run(0.1f);
  manager->Dispose();
  // The looping music keeps its sheet through Dispose, and the paused sound doesn't. The next
  // initialisation lets go of ui too.
  EXPECT_EQ(Loaded(), "ui ");
  Extensions::InitializeCriware(manager, nullptr, "Zarn.acf", "", {}, "");
  EXPECT_EQ(Loaded(), "");
}

TEST_F(Audio, SoundsComeFromTheirPlaceTheirObjectOrItsOwnSource) {
  auto side = [&] {
    Run(0.2f);
    return ear.Level(500, 0.1f, host::Ear::kRight) / ear.Level(500, 0.1f, host::Ear::kLeft);
  };
  GameObject* walker = GameObject::Create("walker");
  auto placed = Slots::PlayAudioInPosition(1, 3, 0, 0, true);
  EXPECT_GT(side(), 3);
  placed->Stop();
  for (bool own : {false, true}) {
    // With a CueSource of its own the object plays through that, and the handle holds a wrapper of
    // it; otherwise another source follows the object.
    if (own) walker->AddComponent<host::CueSource>()->cueSheet = "ui";
    auto handle = Slots::PlayAudioWithGameObject(1, walker, true);
    EXPECT_EQ(own, bool(dynamic_cast<CriAtomSourceWraper*>(handle->Source())));
    walker->transform()->Position({-3, 0, 0});
    EXPECT_LT(side(), 0.3f);
    walker->transform()->Position({3, 0, 0});
    EXPECT_GT(side(), 3);
    // The object's own source outlives the handle, so this ratio would carry over if the next
    // sound didn't set it back.
    Extensions::SetDspTimeStretchRatio(manager, handle, 0.5f);
    handle->Stop();
  }
  Run(0.02f);
  Slots::PlayAudioWithGameObject(1, walker, false);
  EXPECT_EQ(walker->GetComponent<host::CueSource>()->Player().timeStretch, 1) << "only the one before was to be shorter";
}

TEST_F(Audio, ASceneSoundPlaysOnceForEachApproach) {
  auto* mill = GameObject::Create("mill")->AddComponent<VlkAudioSource>();
  mill->groupName = "ui";
  mill->cueName = "Click";
  mill->use3DSound = true;
  // The listener is lifted by what the distance has above 20: 31 gives 11, 29 gives 9 and 12 gives
  // 0. Coming from 11 to 9 enters the mill's range and starts the sound. Going on to 0 stays
  // inside and starts nothing; only after 31 has led out does 12 start it again.
  for (auto [distance, heard] : {std::pair{31.f, false}, {29.f, true}, {12.f, false}, {31.f, false}, {12.f, true}}) {
    Slots::SetListenerPosition(host::Vec3(0), distance);
    Run(0.2f);
    EXPECT_EQ(ear.Level(500) > 0.01f, heard) << distance;
    // Lets Click run out, so that what the next round hears is a new start.
    Run(0.3f);
  }
}

TEST_F(Audio, AScreensOwnSoundBeginsEachTimeItOpens) {
  auto* chime = GameObject::Create("shop")->AddComponent<VlkAudioSource>();
  chime->groupName = "ui";
  chime->cueName = "Click";
  for (bool shown : {true, false, true}) {
    chime->gameObject()->TellScreenShown(shown);
    Run(0.2f);
    EXPECT_EQ(ear.Level(500) > 0.01f, shown);
    Run(0.3f);
  }
}

TEST_F(Audio, AGroupsVolumeIsKeptAndLeavesOthersAlone) {
  host::Preferences::SetFloat("music_volume", 1.7f);
  Slots::Init();
  // A stored value is taken as it is, while SetVolume limits it to 1.
  EXPECT_EQ(Slots::GetVolume("music"), 1.7f);
  Slots::SetVolume("music", 1.7f);
  EXPECT_EQ(Slots::GetVolume("music"), 1);
  Slots::SetVolume("music", 0.5f);
  // Stands for a restart, after which Init reads 0.5 from the preferences and applies it to the
  // category.
  Extensions::InitializeCriware(manager, nullptr, "Zarn.acf", "", {}, "");
  Slots::Init();
  auto* animated = GameObject::Create("drummer")->AddComponent<SlgGame::AnimationAudioPlayer>();
  animated->OnAnimationEvent({.function = "PlayLoop", .intParameter = 1});
  Slots::PlayAudio(2);
  Run(0.5f);
  // Tune is in Music at half volume and Click has no category, so the ratio is the group's volume.
  EXPECT_NEAR(ear.Level(300) / ear.Level(500), 0.5f, 0.02f);
  auto* screen = animated->gameObject()->AddComponent<VlkGame::Window::Params>();
  for (bool shown : {false, true}) {
    // The player keeps the id of its loop while the screen is closed, so the loop starts by itself
    // once it is shown.
    screen->Visible = shown;
    animated->gameObject()->TellScreenShown(shown);
    Run(0.2f);
    EXPECT_EQ(ear.Level(500) > 0.005f, shown);
  }
  animated->Enabled(false);
  Run(0.2f);
  EXPECT_LT(ear.Level(500), 0.005f);
}

TEST_F(Audio, TheDisplaysTellWhatIsHeldAndTheButtonFreesTheRest) {
  GameObject* tools = GameObject::Create("tools");
  tools->AddComponent<CueSheetUsageDisplay>();
  tools->AddComponent<PoolUsageDisplay>();
  // The loop keeps ui in use. The cue of s4 lasts 0.1 s and is over after Run, so that sheet may
  // go.
  Slots::AddSound(2, true);
  Slots::PlayAudioManual("s4", "Cue");
  Run(0.2f);
  EXPECT_THAT(CueSheetUsageDisplay::Rows(), testing::IsSupersetOf({"[ui]    IsCriCueSheetReady:[True]  CanFree:[False]   ",
                                                                   "[s4]    IsCriCueSheetReady:[True]  CanFree:[True]   "}));
  EXPECT_THAT(PoolUsageDisplay::Row(),
              testing::ContainsRegex(R"(^\[SourcePool\]    created:\[[2-9]\]  active:\[[12]\]   inpool:\[[1-9]\]$)"));

  host::Rect button = CueSheetUsageDisplay::ButtonPlace();
  // The button's y counts from the top and the mouse's from the bottom, hence the subtraction; 5
  // leads inside the button.
  host::Input::SendMouseMove({button.x + 5, float(host::Screen::Height()) - button.y - 5});
  for (bool down : {false, true, false}) {
    host::Input::SendMouseButton(0, down);
    Run(0.04f);
  }
  EXPECT_THAT(Loaded(), testing::AllOf(HasSubstr("ui"), testing::Not(HasSubstr("s4"))));
}

TEST_F(Audio, ADestroyedManagerLeavesNoHandleWithItsSheets) {
  // OnInitialize is protected. The using declaration opens it, yet the pointer is still one to the
  // base's member, so it can be called on the shared manager, which later tests need working
  // again.
  struct Module : CriwareAudioManager {
    using CriwareAudioManager::OnInitialize;
  };
  Slots::PlayAudio(1);
  manager->OnDestroy();
  for (auto& sheet : manager->RuntimeCueSheets()) EXPECT_TRUE(sheet->CanFree()) << sheet->Name();
  EXPECT_TRUE(CueSheetUsageDisplay::Rows().empty() && PoolUsageDisplay::Row().empty());
  (manager->*&Module::OnInitialize)();
}

TEST(CueSheetInfo, ReadsAListOfSheets) {
  using namespace std::string_literals;
  // The suffix s keeps the zero bytes; taken as a char pointer, the text would end at the first.
  std::string list = "\2\0\0\0\1a\5a.acb\0\0\0\0\0\1b\1B\1\1W\1\0\0\0\1q\7\1\0\0"s;
  std::istringstream whole(list), cut(list.substr(0, list.size() - 1));
  auto sheets = CueSheetInfo::ReadACBInfo(whole);
  ASSERT_EQ(sheets.size(), 2u);
  EXPECT_TRUE(sheets[0].ACBFileName == "a.acb" && sheets[0].AWBFileName.empty() && sheets[0].Cues.empty());
  EXPECT_TRUE(sheets[1].AWBFileName == "W" && sheets[1].Cues[0].Name == "q" && sheets[1].Cues[0].CueID == 263);
  EXPECT_THROW(CueSheetInfo::ReadACBInfo(cut), std::runtime_error);
}

}  // namespace
