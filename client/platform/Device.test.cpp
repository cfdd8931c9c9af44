/*
 * Checks permissions, push tags, crash reports and the GLES version against a simulated phone.
 * Scripted replies stand in for the player, and host::Loop::Run moves time on so that waiting
 * checks can proceed. Much of the state is static, so tests put back what they change.
 */
#include "host/device/Device.h"

#include <fstream>
#include <sstream>

#include "app/crashes/CrashUtil.h"
#include "facade/Game.h"
#include "game/TimeMod.h"
#include "host/base/MainThread.h"
#include "host/phone/CrashReporter.h"
#include "platform/DeviceUtil.h"
#include "platform/LogEventKey.h"
#include "platform/PermissionMgr.h"
#include "platform/PlatformTest.h"
#include "platform/PushUtils.h"

using SlgGame::PermissionMgr;
using ZarnThird::PushUtils;
using Mode = PermissionMgr::UserAuthorization;

namespace {

using PermissionTest = PlatformTest;

TEST_F(PermissionTest, GoesThroughTheListWhateverThePlayerSays) {
  std::string order;
  PermissionMgr::StartCheckPermission([&] { order += "done "; });
  // With an empty list the callback runs at once, inside the call.
  EXPECT_EQ(order, "done ");

  phone.Permit("had", true);
  phone.On("requestPermissions", [&](const host::JavaArgs& args) {
    order += std::get<std::string>(args[0]) + " ";
    return "";
  });
  PermissionMgr::_permissionList = {"first", "had", "second"};
  // The second start below begins the list anew and replaces this callback: "first" is asked for
  // twice and "never" doesn't appear.
  PermissionMgr::StartCheckPermission([&] { order += "never "; });
  phone.Permit("first", false);
  PermissionMgr::StartCheckPermission([&] { order += "done "; });
  host::Loop::Run(1, 0.1f);
  EXPECT_EQ(order, "done first first ");
  host::Loop::Run(10, 0.1f);
  // "had" is already granted and isn't asked for; a refusal of "first" doesn't stop the list.
  EXPECT_EQ(order, "done first first second done ");
  PermissionMgr::_permissionList.clear();
}

TEST_F(PermissionTest, AsksForTheCameraAndTellsWhenItIsAnswered) {
  std::string told;
  // Writes the mode's number and then the flag: "20 " is the microphone, already granted and told
  // at once with 0, and "11 " is the camera, granted after asking.
  auto tell = [&](Mode mode, int asked) { told += Format("{0}{1} ", mode, asked); };
  phone.Permit("android.permission.RECORD_AUDIO", true);
  PermissionMgr::CheckPermission(Mode::Microphone, tell);
  EXPECT_EQ(told, "20 ");
  phone.On("requestPermissions", [](auto&) { return ""; });
  PermissionMgr::CheckPermission(Mode::WebCam, tell);
  host::Loop::Run(30, 0.1f);
  // Thirty steps without a grant tell nothing; the answer comes only after the permission is
  // there.
  EXPECT_EQ(told, "20 ");
  phone.Permit("android.permission.CAMERA", true);
  host::Loop::Run(10, 0.1f);
  EXPECT_EQ(told, "20 11 ");
  EXPECT_TRUE(PermissionMgr::GetPermissionFlag(Mode::WebCam));
}

using PushTest = PlatformTest;

TEST_F(PushTest, KnowsForWhomAndAboutWhatWhenTheGamePauses) {
  using SlgGame::Facade::Game;
  PushUtils::Init();
  Game::OnApplicationPause();
  // Pausing before a login must not record an account.
  EXPECT_TRUE(PushUtils::_accDic.empty());
  PushUtils::LoginAccount(123);
  PushUtils::AppendTag("lv", "4");
  PushUtils::AppendTag("old", "1");
  PushUtils::AppendTag("lv", "5");
  PushUtils::DeleteTag("old");
  Game::OnApplicationPause();
  EXPECT_EQ(PushUtils::_accDic, (std::map<int, std::string>{{0, "123"}}));
  // The later "lv" replaces the earlier one and the deleted tag is gone; a tag is kept as name,
  // underscore, value.
  EXPECT_EQ(PushUtils::_tagList, std::vector<std::string>{"lv_5"});
  PushUtils::Clear();
  EXPECT_EQ(host::Preferences::GetString("XG_LAST_REGISTER_ID"), "0");
  EXPECT_EQ(PushUtils::LastRegisterId(), 0);
  host::Preferences::SetString("XG_LAST_REGISTER_ID", "77");
  EXPECT_EQ(PushUtils::LastRegisterId(), 77);
  PushUtils::Dispose();
  // Dispose has to leave no handler of its own on the static Game events.
  EXPECT_FALSE(Game::OnApplicationPause || Game::OnApplicationResume);
  PushUtils::Clear();
}

using CrashTest = PlatformTest;

TEST_F(CrashTest, ReportsTellOfTheGameFromEveryThread) {
  using SlgGame::Facade::Game;
  auto& crash = SlgGame::CrashUtil::Inst();
  EXPECT_EQ(crash.GetExtraMessage(), "");
  std::vector<Analytics::LogEventKey> steps;
  Game::TraceEventLog = {[&](Analytics::LogEventKey step) { steps.push_back(step); }};
  crash.Init();
  // A second Init must not trace the two steps again.
  crash.Init();
  EXPECT_EQ(steps, (std::vector{Analytics::LogEventKey::crashInitialStart, Analytics::LogEventKey::crashInitialComplete}));
  // The handler refers to the local `steps`, so it must be gone before the test returns.
  Game::TraceEventLog = nullptr;

  auto fields = crash.LogCallbackExtrasHandler();
  EXPECT_TRUE(fields.contains("LocalUTCTime") && !fields.contains("ServerTime"));
  EXPECT_EQ(fields["RunInMainThread"], "True");
  EXPECT_EQ(fields["QualityLevel"], "None");
  crash.SetScene(3);
  // Reported from another thread to get "RunInMainThread" as False; the join makes sure the call
  // has returned before the file is read.
  std::thread([&] { crash.ReportException("Broken", "no map", "stack"); }).join();
  std::stringstream file;
  file << std::ifstream(folder / "crashes.jsonl").rdbuf();
  for (auto part : {R"("name":"Broken")", R"("scene":3)", R"("RunInMainThread":"False")", R"("PlayerInfo":"CastleLevel=-1)"})
    EXPECT_NE(file.str().find(part), std::string::npos) << part << " in " << file.str();
  host::CrashReporter::Stop();
}

TEST(DeviceUtil, TheGlesVersionHasItsMajorInTheUpperHalf) {
  // A reference into the shared device, which is why the real text is put back at the end.
  std::string& version = host::Device::Current().graphicsVersion;
  const std::string real = version;
  // 3.2 gives 3 << 16 | 2 = 0x30002; "4.5" lacks the "OpenGL ES" prefix and counts as unknown.
  for (auto [text, expected] : {std::pair{"OpenGL ES 3.2 Mesa 22.3", 0x30002}, {"OpenGL ES 2.0", 0x20000}, {"4.5", -1}, {"", -1}}) {
    version = text;
    EXPECT_EQ(SlgGame::DeviceUtil::GetGlesVersion(), expected) << text;
  }
  version = real;
}

}  // namespace
