/*
 * Checks the helpers of CommonUtil through their results: texts, parsed values, hashes, positions,
 * scene objects and callbacks. Where a helper reaches outside, the test puts a hook, a folder or a
 * hand-driven clock in place and then reads what came back. These settings belong to the whole
 * process, so a test that changes one sets it back before it ends. LogLines gathers console
 * output, and Take hands it over and empties it, so successive checks see only new lines.
 */
#include "util/CommonUtil.h"

#include "config/ConfigTest.h"
#include "engine/core/D.h"
#include "facade/Assets.h"
#include "facade/Localize.h"
#include "host/assets/TextAsset.h"
#include "host/base/Clock.h"
#include "host/base/Folders.h"
#include "host/base/LogLines.h"
#include "host/canvas/Text.h"
#include "host/device/Device.h"
#include "host/device/Preferences.h"
#include "host/draw/Material.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/testing/TempFolder.h"
#include "ui/framework/controls/GameTextComponent.h"
#include "util/threads/Thread.h"

using U = SlgGame::CommonUtil;
using host::GameObject;
using host::Vec3;

namespace {

// The hole at 2 matters: stepping has to go from value to declared value, not from number to
// number.
enum class Season { Spring, Summer, Winter = 3 };

TEST(CommonUtil, FormatsAndParses) {
  // Each pair is a result and the text expected. 3725 seconds are 1 h 2 min 5 s, and with both
  // flags set the hour is left out, giving 02:05. A negative time counts as zero. A size moves to
  // the next unit only above 1024, so 1024 stays in bytes and 1 << 20 is still 1024KB. A letter
  // outside ASCII is hashed as one question mark.
  const std::pair<std::string, std::string> cases[] = {
      {U::FormatRemainTime(0), "00:00:00"},
      {U::FormatRemainTime(-5, true, true), "00:00"},
      {U::FormatRemainTime(3725), "01:02:05"},
      {U::FormatRemainTime(3725, true, true), "02:05"},
      {U::FormatRemainTime(86'399), "23:59:59"},
      {U::FormatRemainTime(360'000, false), "100:00:00"},
      {U::FormatBytes(1024), "1024B"},
      {U::FormatBytes(1025), "1KB"},
      {U::FormatBytes(1 << 20), "1024KB"},
      {U::FormatBytes(1'572'864), "1.5MB"},
      {U::ParseNumView(-1'234'567), "-1,234,567"},
      {U::PaserFightNum("1,2"), ":fight1:fightdh:fight2"},
      {U::GetStringMD5("é"), U::GetStringMD5("?")},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);

  // Two numbers are x and z, with y left at 0. A part that is no number becomes 0, while four
  // parts make the whole vector zero.
  EXPECT_EQ(U::ParseVector3("1.5,2"), Vec3(1.5f, 0, 2));
  EXPECT_EQ(U::ParseVector3("a,2,c"), Vec3(0, 2, 0));
  EXPECT_EQ(U::ParseVector3("1,2,3,4"), Vec3(0));
  EXPECT_EQ(U::ParseVector3(std::vector<float>{1}), Vec3(1, 0, 0));
  // Next wraps from the last value to the first, and Prev steps over the undeclared 2. Starting
  // from an undeclared value throws.
  EXPECT_EQ(U::Next(Season::Winter), Season::Spring);
  EXPECT_EQ(U::Prev(Season::Winter), Season::Summer);
  EXPECT_THROW(U::Next(Season(2)), std::invalid_argument);

  VlkGame::D::EnableError = true;
  host::LogLines log;
  // 42 from the padded text plus -1 for the empty one makes 41. Neither is reported, while the
  // malformed 4x also gives -1 but leaves a line in the log.
  EXPECT_EQ(U::strToint(" 42 ") + U::strToint(""), 41);
  EXPECT_EQ(log.Take(), "");
  EXPECT_EQ(U::strToint("4x"), -1);
  EXPECT_THAT(log.Take(), testing::HasSubstr("str=4x"));
  VlkGame::D::EnableError = false;
}

// The destructor takes the hook out, so it goes even when the test body ends early.
struct CommonTexts : ConfigTest {
  ~CommonTexts() override { SlgGame::Facade::Localize::GetHotfixStringPatch = nullptr; }
};

TEST_F(CommonTexts, LongTimesAreToldInTheLanguageOfThePlayer) {
  Rows(R"({"Lang_Patch": [{"id": "format_time_d_hms"}, {"id": "format_time_d_endless"}]})");
  SlgGame::Facade::Localize::GetHotfixStringPatch = [](std::string_view key) {
    return std::string(key == "format_time_d_hms" ? "{0}d {1}" : "long");
  };
  // From 86,400 seconds on, the days are split off: 90,061 is one day plus 3,661 seconds, or
  // 01:01:01. The longest time told exactly is one second short of 1000 days; at 86,400,000 the
  // endless text takes over.
  for (auto [seconds, text] :
       {std::pair{86'400, "1d 00:00:00"}, {90'061, "1d 01:01:01"}, {86'399'999, "999d 23:59:59"}, {86'400'000, "long"}})
    EXPECT_EQ(U::FormatRemainTime(seconds), text);
}

TEST(CommonUtil, HashesFilesAndBuffers) {
  host::TempFolder folder;
  host::LogLines log;
  // The stream is a temporary, so the file is flushed and closed at the end of this statement,
  // before it is hashed.
  std::ofstream(folder / "abc") << "abc";
  EXPECT_EQ(U::GetFileMD5(folder / "abc"), U::GetStringMD5("abc"));
  const std::vector<uint8_t> bytes{'x', 'a', 'b', 'c', 'y'};
  // Start 1 and count 3 cut abc out of xabcy. Without a count the hash runs from the start to the
  // end of the buffer.
  EXPECT_EQ(U::GetBufferMD5(bytes, 1, 3), U::GetStringMD5("abc"));
  EXPECT_EQ(U::GetBufferMD5(bytes, 3), U::GetStringMD5("cy"));
  EXPECT_EQ(log.Take(), "");
  // Start 4 plus count 2 reaches past the 5 bytes, one file is missing, and one path is too long
  // to open. Each gives an empty text instead of an exception.
  EXPECT_EQ(U::GetBufferMD5(bytes, 4, 2) + U::GetFileMD5(folder / "none") + U::GetFileMD5(std::string(5000, 'x')), "");
  EXPECT_NE(log.Take(), "");
}

TEST(CommonUtil, TheDeviceCodeOutlivesTheDevicesOwnId) {
  host::TempFolder folder;
  std::string before = host::Folders::PersistentData();
  // The preferences are moved to an empty folder first, so that no code stored earlier can answer
  // for the device.
  host::Folders::PersistentData(folder / "data");
  host::Preferences::Reload();
  host::Device::Current().uniqueId = "12-34";
  EXPECT_EQ(U::deviceCode(), "1234");
  // The code was stored at the first call, without its hyphen, so a new device id no longer
  // changes it.
  host::Device::Current().uniqueId = "other";
  EXPECT_EQ(U::deviceCode() + host::Preferences::GetString("DEVICE_CODE"), "12341234");
  EXPECT_EQ(U::PlayerInfo::GetPlayerInfo(), "CastleLevel=-1,MainTaskId=0,MainTaskState=0");

  // Until a main thread is named no thread counts as it, not even this one.
  EXPECT_FALSE(U::IsRunInMainThread());
  U::EngineMainThread = Utils::Thread::CurrentThreadID();
  EXPECT_TRUE(U::IsRunInMainThread());
  std::thread([] { EXPECT_FALSE(U::IsRunInMainThread()); }).join();
  U::EngineMainThread = 0;
  // The old folder is set again before the temporary one goes out of scope, and the preferences
  // are reloaded to match.
  host::Folders::PersistentData(before);
  host::Preferences::Reload();
}

TEST(CommonUtil, TextsWriteThemselves) {
  host::Clock::DriveByHand();
  auto* text = GameObject::CreateWith<host::RectTransform>("text")->AddComponent<host::Text>();
  VlkGame::GameTextComponent control;
  // The control has no text component yet, so this call must pass without effect.
  U::DoTextTween(&control, "nothing to show it", 1);
  control.Init(text->gameObject());
  control.OnInit();
  // Four visible characters in one second make one every quarter second, the length of a frame
  // below. Tags take no time, and an open tag is closed in each partial text, so markup never
  // shows half written.
  U::DoTextTween(&control, "<b>城ab</b>c", 1);
  std::string seen;
  for (int i = 0; i < 5; ++i) {
    seen += text->text() + "|";
    host::Loop::Run(1, 0.25f);
  }
  EXPECT_EQ(seen, "|<b>城</b>|<b>城a</b>|<b>城ab</b>|<b>城ab</b>c|");
  U::DoTextTween(&control, "abcd", 1);
  // Two frames of 0.25 s show two of four characters. The kill leaves them standing, and a further
  // second adds nothing; with true as second argument the kill writes the whole text instead.
  host::Loop::Run(2, 0.25f);
  U::DoTextTweenKill(&control);
  host::Loop::Run(1, 1);
  EXPECT_EQ(text->text(), "ab");
  U::DoTextTween(&control, "abcd", 1);
  U::DoTextTweenKill(&control, true);
  EXPECT_EQ(text->text(), "abcd");
  U::DoTextTween(&control, "abcd", 1);
  // A text changed from outside ends the tween, which must not write over it in later frames.
  text->text("next");
  host::Loop::Run(2, 1);
  EXPECT_EQ(text->text(), "next") << "somebody else's";
  host::Scene::UnloadAll();
  host::Clock::DriveByItself();
}

TEST(CommonUtil, FindsTerritories) {
  VlkGame::D::EnableError = true;
  host::LogLines log;
  // Four big-endian numbers of four bytes form the header: 1 * 256 + 24 is 280, and 1 * 65,536 +
  // 50 * 256 + 64 is 78,400. One byte per cell follows.
  std::string bytes{0, 0, 1, 24, 0, 0, 1, 24, 0, 0, 0, 1, 0, 1, 50, 64};  // 280 by 280, 78,400 cells
  bytes.resize(16 + 78'400);
  bytes[16] = 7;
  // Row 1, column 1. The value is above 127, so it comes back as 200 only if the byte is read as
  // unsigned.
  bytes[16 + 280 + 1] = char(200);
  bytes.back() = 9;
  host::TextAsset grid(bytes), broken(bytes.substr(0, 999));
  host::Object* asset = nullptr;
  // The hook holds asset by reference, so the assignments below change what the next call loads.
  // It also shows that a failed load isn't remembered: the third asset is found after two
  // failures.
  SlgGame::Facade::Assets::GetAssetSync = [&](const std::string& name) { return name == "binary.bytes" ? asset : nullptr; };
  EXPECT_EQ(U::GetTerritoryIdByPos({0, 0, 0}), 0);
  EXPECT_THAT(log.Take(), testing::HasSubstr("load fail"));
  asset = &broken;
  EXPECT_EQ(U::GetTerritoryIdByPos({0, 0, 0}), 0);
  EXPECT_THAT(log.Take(), testing::HasSubstr("broken"));
  asset = &grid;
  // A cell is 5 units wide: 4.9 lies in cell 0, 5 and 9 in cell 1, 1399.9 in the last, 279.
  // Positions just outside, -0.1 and 1400, give 0 instead of being rounded into an edge cell.
  for (auto [pos, id] : {std::pair{Vec3(0, 5, 4.9f), 7},
                         {Vec3(5, 0, 9), 200},
                         {Vec3(1399.9f, 0, 1399.9f), 9},
                         {Vec3(-0.1f, 0, 5), 0},
                         {Vec3(1400, 0, 5), 0}})
    EXPECT_EQ(U::GetTerritoryIdByPos(pos), id) << pos.x;
  EXPECT_EQ(log.Take(), "");
  SlgGame::Facade::Assets::GetAssetSync = nullptr;
  VlkGame::D::EnableError = false;
}

TEST(CommonUtil, KnowsItsWayOnTheGround) {
  auto near = [](const Vec3& a, const Vec3& b) { return glm::distance(a, b) < 1e-3f; };
  // 10,000 grid units are one world unit, and the grid is turned by 45 degrees, so a step along
  // one axis moves x and z by 0.7071 each. The origin is added, height included.
  EXPECT_TRUE(near(U::HomeGrid2WorldPosition(10'000, 0, {5, 6, 7}), {5.7071f, 6, 7.7071f}));
  EXPECT_TRUE(near(U::HomeGrid2WorldPosition(0, 10'000, {5, 6, 7}), {4.2929f, 6, 7.7071f}));
  // An odd size centres on a cell, 12.5, and an even one on a grid line, 13 or 12. The tie at 12.5
  // goes to 12, and the height stays.
  for (auto [size, at, fixed] : {std::tuple{3, 12.7f, 12.5f}, {2, 12.7f, 13.0f}, {2, 12.3f, 12.0f}, {2, 12.5f, 12.0f}}) {
    Vec3 pos(at, 1, at);
    U::FixPositionToGrid(pos, size, size);
    EXPECT_EQ(pos, Vec3(fixed, 1, fixed));
  }
  Vec3 pos(9, 9, -9);
  U::LimitPosInBounds2D(pos, host::Vec2(0, 0), host::Vec2(5, 5));
  EXPECT_EQ(pos, Vec3(5, 9, 0));
  // Shapes that just touch collide: the distance 2 equals 1 + 1. The height of 9 plays no part.
  EXPECT_TRUE(U::IsCollide({0, 0, 0}, 1, {2, 9, 0}, 1));
  EXPECT_TRUE(U::IsCollide({0, 0, 0}, 2, 2, {2, 9, 0}, 2, 2) && !U::IsCollide({0, 0, 0}, 2, 2, {2.01f, 0, 0}, 2, 2));
  int x, y;
  U::CalcPosByKey(U::GetPixelIndex(1, 2, 3), 3, x, y);
  EXPECT_TRUE(x == 1 && y == 2);
  // 2 stands second in its row and isn't found; 3 stands first in its own.
  EXPECT_TRUE(U::Contains1d({{1, 2}, {3}}, 3) && !U::Contains1d({{1, 2}}, 2));
}

TEST(CommonUtil, ChangesSceneObjects) {
  auto *root = GameObject::Create("root"), *child = GameObject::Create("child", root->transform()),
       *grandchild = GameObject::Create("grandchild", child->transform());
  child->Layer(6);
  grandchild->Layer(2);
  // The child is skipped because 6 & 4 isn't zero, yet the walk goes on below it and reaches the
  // grandchild, as 2 & 4 is zero.
  U::SetLayer(root, 5, 4, true);
  EXPECT_TRUE(root->Layer() == 5 && child->Layer() == 6 && grandchild->Layer() == 5);
  U::SetLayer(root, 1, true);
  EXPECT_EQ(child->Layer(), 1);
  EXPECT_TRUE(U::Contains(root, grandchild) && !U::Contains(grandchild, root) && !U::Contains(root, nullptr));

  auto* material = new host::Material("lit");
  U::SetMaterialRenderingMode(material, U::RenderingMode::Transparent);
  // A mode past the last is ignored, so the checks below still see Transparent.
  U::SetMaterialRenderingMode(material, U::RenderingMode(4));
  EXPECT_TRUE(material->IsKeywordEnabled("_ALPHAPREMULTIPLY_ON") && material->GetColor("_BaseColor").a == 0.3f);
  EXPECT_EQ(material->GetTag("RenderType"), "Transparent");
  U::SetMaterialRenderingMode(material, U::RenderingMode::Opaque);
  EXPECT_FALSE(material->IsKeywordEnabled("_ALPHAPREMULTIPLY_ON"));
  EXPECT_EQ(material->GetTag("RenderType"), "");
  EXPECT_EQ(material->RenderQueue(), 2000);
  host::DestroyNow(material);
  host::Scene::UnloadAll();
}

TEST(CommonUtil, CallsBackWhenASceneStandsAndWhenItIsGone) {
  host::LogLines log;
  // Kept open by hand, so the test can look at the time between the start of a load and its end.
  STTaskCompletionSource<> loading;
  SlgGame::Facade::Assets::LoadScene = [&](const std::string& name, bool additive) {
    return name == "town" && additive ? loading.Task()
           : name == "dropped"        ? STTask<>::FromCanceled({})
                                      : STTask<>::FromException(std::make_exception_ptr(std::runtime_error("no scene")));
  };
  int calls = 0;
  U::LoadSceneAsync("town", true, [&] { ++calls; });
  EXPECT_EQ(calls, 0);
  // The waiting coroutine resumes inside this call, so the callback has run when it returns.
  loading.SetResult();
  EXPECT_EQ(calls, 1);
  // A cancelled load neither calls back nor logs; a failed one doesn't call back either, but
  // leaves its message.
  U::LoadSceneAsync("dropped", true, [&] { ++calls; });
  EXPECT_EQ(log.Take(), "");
  U::LoadSceneAsync("nowhere", true, [&] { ++calls; });
  EXPECT_EQ(calls, 1);
  EXPECT_THAT(log.Take(), testing::HasSubstr("no scene"));
  SlgGame::Facade::Assets::LoadScene = nullptr;

  host::Scene::Create("town");
  // In the second round Find gives null, as the scene is gone, and the callback still comes: 1 + 2
  // makes 3.
  for (int twice = 0; twice < 2; ++twice) U::UnloadSceneAsync(host::Scene::Find("town"), [&] { ++calls; });
  EXPECT_TRUE(calls == 3 && !host::Scene::Find("town"));
  host::Scene::UnloadAll();
}

}  // namespace
