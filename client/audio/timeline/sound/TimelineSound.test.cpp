/*
 * Tests timeline sound by ear: the fixture writes cue sheets of tones into a temporary folder, and
 * the tests measure the level heard at each tone's frequency. The first three play timelines
 * through a director, the next two drive a CRIAudioPlayer directly, and the last two read a
 * definition table and scan folders. Loading is asynchronous, so LoadSheet comes before a cue that
 * must be found in a loaded sheet, while previews do without it.
 */
#include "audio/timeline/sound/CRIAudioDefineLoader.h"
#include "audio/timeline/tracks/AudioControlTrack.h"
#include "audio/timeline/tracks/TracksTest.h"
#include "host/base/Folders.h"
#include "host/testing/SoundFiles.h"
#include "host/testing/TempFolder.h"
#include "host/testing/Wait.h"

using namespace host;
using namespace TimelineExt;
using namespace CRIAudio::Zarn;
using testing::HasSubstr;

namespace {

class TimelineSound : public TracksTest {
 protected:
  void SetUp() override {
    TracksTest::SetUp();
    std::filesystem::create_directories(folder / "Sounds/more");
    Folders::PackagedAssets(std::filesystem::path(folder / "Sounds").parent_path());
    WriteFile(folder / "Sounds/Zarn.acf", kTestSoundProject);
    WriteSheet(folder / "Sounds/Story",
               {{"Horn", 400, 3, R"("id": 2, "userData": "far", "limit": 4)"}, {"bell", 700, 3, R"("id": 1)"}});
    SoundProject::Register(folder / "Sounds/Zarn.acf");
    CRIAudioConst::ACFFileAssertRoot(folder / "Sounds");
    source = stage->AddComponent<CueSource>();
    source->Use3dPositioning(false);
    source->cueSheet = "Story";
    source->cueName = "Horn";
  }
  void TearDown() override {
    TracksTest::TearDown();
    CRIAudioPreviewer::InstanceDispose();
    CueSheet::Remove("Story");
    Mixer::StopAll();
  }
  void LoadSheet() {
    CueSheet::AddAsync("Story", "Sounds/Story.acb", "Sounds/Story.awb");
    // A failed ASSERT leaves only this helper, not the test that called it.
    ASSERT_TRUE(WaitFor([] { return CueSheet::FindBank("Story") != nullptr; }));
  }
  template <class List>
  static std::string Names(const List& list) {
    std::string names;
    for (auto& one : list) names += one.name + " ";
    return names;
  }

  TempFolder folder;
  Ear ear;
  CueSource* source = nullptr;
};

TEST_F(TimelineSound, ABoundClipPlaysFromWhereItIsEnteredAsLoudAsItWeighs) {
  LoadSheet();
  EndAt(9);
  auto& track = Add<AudioControlTrack>(source);
  auto& horn = track.AddClip<AudioControlClip>(1, 3);
  horn.ignoreBlend = false;
  track.clips[0].easeOut = 1;
  auto& bell = track.AddClip<AudioControlClip>(1, 0.5);
  bell.cueName = "bell";
  bell.muted = true;
  // No cue has started yet, so this is the fallback of 2 seconds; the start then brings the cue's
  // 3.
  EXPECT_EQ(horn.Duration(), 2);
  director->Play();
  Show(2.25);
  // Entered at 2.25, the clip that starts at 1 is 1.25 seconds in, hence 1250 ms.
  EXPECT_EQ(static_cast<AudioControlBehaviour*>(director->Root()->Input(0)->Input(0))->m_PlaybackCriAtom.TimeMs(), 1250);
  EXPECT_EQ(horn.Duration(), 3);
  EXPECT_EQ(source->Player().startTimeMs, 0);
  Run(1);
  float full = ear.Level(400);
  EXPECT_GT(full, 0.05f);
  Run(4);
  // The clip spans 1 to 4 and eases out over its last second, so half the level is due around 3.5.
  EXPECT_NEAR(ear.Level(400), full / 2, full / 20);
  Show(0);
  Run(1);
  EXPECT_LT(ear.Loudness(), 1e-4f);
  director->Time(1);
  Run(1);
  EXPECT_GT(ear.Level(400), 0.05f + 10 * ear.Level(700));
  director->Stop();
  Run(1);
  EXPECT_LT(ear.Loudness(), 1e-4f);

  source->cueName = "bell";
  // At 1 this control doubles the pitch: bell's 700 is heard at 1400, where Horn would be at 800.
  track.m_AisacControls = "Far";
  horn.Template.AISACValue = 1;
  director->Play();
  director->Time(1);
  Run(1);
  EXPECT_GT(ear.Level(1400), 0.01f + 10 * ear.Level(800)) << "what the source has now";
  director->Stop();
  // Heard at 400 and at the full level, Horn shows that the clip's volume and control were taken
  // off the source again.
  source->Play("Horn");
  Run(1);
  EXPECT_NEAR(ear.Level(400), full, full / 20) << "as the source plays by itself";
}

TEST_F(TimelineSound, WhoLeavesIsHeardAsHimselfAndNotAsTheNextClip) {
  LoadSheet();
  EndAt(9);
  auto* singer = GameObject::Create("singer")->AddComponent<CueSource>();
  singer->Use3dPositioning(false);
  singer->cueSheet = "Story";
  auto& track = Add<AudioControlTrack>(singer);
  track.m_AisacControls = "Far";
  for (double start : {0, 1}) {
    auto& clip = track.AddClip<AudioControlClip>(start, 0.9);
    clip.cueSheet = "Story";
    clip.cueName = "Horn";
    clip.Template.AISACValue = 1;
  }
  director->Play();
  Run(2);
  EXPECT_GT(ear.Level(800), 0.01f);
  PlayableDirector::LetGoOf(*singer->gameObject());
  // The source was let go during the first clip. The second, which would play Horn at 800, must
  // not reach it, and the director's Stop must not end bell.
  singer->Play("bell");
  Run(6);
  EXPECT_GT(ear.Level(700), 0.05f + 10 * ear.Level(800));
  director->Stop();
  Run(1);
  EXPECT_GT(ear.Level(700), 0.05f);
}

TEST_F(TimelineSound, AnUnboundClipPlaysItsIdOnceForEachEntry) {
  std::string played;
  SlgGame::Facade::Audio::PlayAudio = {stage.get(), [&](int32_t id) {
                                         played += ToText(id);
                                         return Velkin::Criware::AudioHandle();
                                       }};
  EndAt(9);
  // A transform isn't a CueSource, so the mixer's cast gives null and the clip plays by its id.
  Add<AudioControlTrack>(stage->transform()).AddClip<AudioControlClip>(1, 1).zarnAudioId = 7;
  // The first three times are one visit, 3.0 leaves the clip and 1.5 enters it again: two plays of
  // 7.
  for (double time : {1.0, 1.2, 1.4, 3.0, 1.5}) Show(time);
  EXPECT_EQ(played, "77");
}

TEST_F(TimelineSound, ASheetThatWasMissingIsLookedUpAgainAndOneThatWasFoundIsKept) {
  CRIAudioPlayer player;
  player.CriAtomPlay(source, {"Story", "Horn", 0, 1});
  EXPECT_TRUE(player.IsClipPlaying() && player.CueLength() == 0);
  LoadSheet();
  Playback first = player.CriAtomPlay(source, {"Story", "Horn", 0, 1});
  // A sheet or cue that isn't found leaves the current playback going and returns it.
  EXPECT_EQ(player.CriAtomPlay(source, {"Other", "Horn", 0, 1}), first);
  Playback second = player.CriAtomPlay(source, {"Story", "bell", 0, 1});
  EXPECT_EQ(first.GetStatus(), Playback::Status::Removed);
  // The player keeps the sheet it found, so it next complains about the cue None, not about Story.
  CueSheet::Remove("Story");
  EXPECT_EQ(player.CriAtomPlay(source, {"Story", "None", 0, 1}), second);
  player.CriAtomPlay(source, {"Story", "bell", 0, 1});
  player.CriAtomSetAisac("Far", 1);
  player.CriAtomUpdate(player.CriAtomPlay(source, {"Story", "bell", 0, 1}));
  Run(1);
  EXPECT_GT(ear.Level(1400), 0.01f);
  EXPECT_EQ(log.Take(), "The cue sheet Story isn't loaded\nThe cue sheet Other isn't loaded\nThere is no cue None in Story\n");
}

TEST_F(TimelineSound, AGlimpseOfAPreviewEndsOnlyItself) {
  CRIAudioPlayer player;
  player.PreviewPlay("a", true, {"Story", "Horn", 0, 1});
  Run(1);
  EXPECT_GT(ear.Level(400), 0.05f);
  Run(1);
  EXPECT_FALSE(player.IsClipPlaying() || ear.Loudness() > 1e-4f);
  player.PreviewPlay("a", true, {"Story", "Horn", 0, 1});
  // The glimpse's pending end must not reach the bell that took its place on the same track.
  player.PreviewPlay("a", false, {"Story", "bell", 0, 1});
  Run(4);
  EXPECT_TRUE(player.IsClipPlaying() && ear.Level(700) > 0.05f);
  player.PreviewAllTracks();
  Run(1);
  EXPECT_LT(ear.Loudness(), 1e-4f);

  // Disposing comes first, so that the next Instance() starts from the new root, which has no acf
  // file.
  CRIAudioPreviewer::InstanceDispose();
  CRIAudioConst::ACFFileAssertRoot(folder / "Sounds/more");
  EXPECT_FALSE(CRIAudioPreviewer::Instance().GetAcb("Story"));
  EXPECT_THAT(log.Take(), HasSubstr("没找到acf文件请检查路径" + folder / "Sounds/more"));
}

TEST_F(TimelineSound, TheTableOfSoundsIsReadLineByLine) {
  // Rows of fewer than four cells are skipped silently, further cells are ignored, a quote opens a
  // cell only at its start, and an id that isn't a number becomes 0. An empty complaint means that
  // nothing may be logged.
  const std::tuple<std::string, std::string, std::string> cases[] = {
      {"7,\xBA\xC5\xBD\xC7,g,c,more\r\n8,short,g", "7|号角|g|c ", ""},
      {R"(7,"a,""b""","g",c)", "7|a,\"b\"|g|c ", ""},
      {R"(7,a",g,"c")", "7|a\"|g|c ", ""},
      {"7,\"a,g,c\n8,\xFF,g,", "8|\uFFFD|g| ", "line 5: its quotes don't match"},
      {"x,a,g,c", "0|a|g|c ", "音效表格配置错误，ID={sid}"},
      {"7,a,g,c\n7,b,g,c", "7|a|g|c 7|b|g|c ", "ID=7， Name=b"},
  };
  CRIAudioDefineLoader loader;
  loader.SoundPath = folder / "Sound_Main.csv";
  for (auto& [lines, expected, complaint] : cases) {
    WriteFile(loader.SoundPath, "1,a,b,c\n\n\n\n" + lines);
    std::string read;
    for (auto& one : loader.LoadAudioDefList(true))
      read += Format("{0}|{1}|{2}|{3} ", one.id, one.soundName, one.groupName, one.categoryName);
    EXPECT_EQ(read, expected);
    std::string logged = log.Take();
    EXPECT_TRUE(complaint.empty() ? logged.empty() : logged.find(complaint) != logged.npos) << logged;
  }
  loader.SoundPath += "x";
  // A missing file leaves the last table in place. Its id 7 came twice, and the dictionary kept
  // the first.
  EXPECT_EQ(loader.LoadAudioDefDic(true).at(7).soundName, "a");
  EXPECT_EQ(log.Take(), "文件不存在,Path=" + loader.SoundPath + "\n");
}

TEST_F(TimelineSound, TheScanListsCuesAndTheDefinitionsThatLackOne) {
  WriteFile(folder / "Sounds/more/broken.acb", "{");
  WriteSheet(folder / "Sounds/Twins", {{"One", 400, 0.1f}, {"Two", 400, 0.1f}});
  CRIAudioFileLoader loader;
  // Horn is found in Story, but One exists only in Twins, so definition 6 becomes an error.
  std::vector<CriAudioConfig> table{{5, "Horn", "", "Story"}, {6, "One", "", "Story"}}, errors;
  auto& sheets = loader.GetAcbInfoList(false, folder / "Sounds", &table, &errors);
  ASSERT_EQ(Names(sheets), "Story Twins broken ");
  EXPECT_THAT(log.Take(), testing::AllOf(HasSubstr("找到相同CueId=0, CueSheet=Twins, CueName=Two"),
                                         HasSubstr("加载ACB文件出错:Sounds/more/broken.acb")));
  auto& horn = sheets[0].cueInfoList.at(0);
  EXPECT_EQ(
      Format("{0} {1} {2} {3} {4} {5}", horn.id, horn.zarnTabId, horn.length, horn.numLimits, horn.comment, sheets[0].awbPath),
      "2 5 3000 4 far Sounds/Story.awb");
  EXPECT_EQ(Names(sheets[0].unUsedCueInfoList), "bell ");
  EXPECT_TRUE(errors.size() == 1 && errors[0].id == 6);
  // sheets refers to the loader's own list, which each call puts in the next order: ascending
  // without regard to case, descending, then as scanned.
  for (const char* order : {"broken Story Twins ", "Twins Story broken ", "Story Twins broken "}) {
    loader.SortCueSheet();
    EXPECT_EQ(Names(sheets), order);
  }

  loader.ResetInfo();
  auto& story = loader.GetAcbInfoList(false, folder / "Sounds", nullptr, nullptr)[0];
  for (const char* order : {"bell Horn ", "Horn bell "}) {
    story.SortCueInfo(CRIAudioFileLoader::CueSortType::Name);
    EXPECT_EQ(Names(story.cueInfoList), order);
  }
  EXPECT_TRUE(loader.GetAcfInfoList(true, folder / "None").empty());
  EXPECT_THAT(log.Take(), HasSubstr("Search path not found: "));
}

}  // namespace
