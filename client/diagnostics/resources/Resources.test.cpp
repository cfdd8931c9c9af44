/*
 * Checks three diagnostic tools against real files and a real socket: the bundle recorder, the
 * resource report and the remote debugger. The fixture puts both asset folders into one temporary
 * folder and captures the log, and each test then compares files, log lines or socket answers with
 * expected text. A change to an output format therefore has to be made here as well.
 */
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include "diagnostics/resources/RecordBundleInfoMgr.h"
#include "diagnostics/resources/RemoteDebuggerInRuntime.h"
#include "diagnostics/resources/ResourceReportData.h"
#include "facade/ZDebug.h"
#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/Format.h"
#include "host/base/LogLines.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "resources/manager/StandardResourceManager.h"
#include "resources/testing/ResourcesTest.h"
#include "ui/framework/media/GameCriVideo.h"

using host::ReadFile;
using testing::HasSubstr;
using Recorder = SlgGame::RecordBundleInfoMgr;
using namespace Velkin::Resources;

namespace {

struct ResourceTools : testing::Test {
  ResourceTools() {
    // A clock driven by hand keeps the times in file names and reports the same on each run.
    host::Clock::DriveByHand();
    host::Folders::PersistentData(folder / "data");
    host::Folders::PackagedAssets(folder / "data");
  }
  host::TempFolder folder;
  host::LogLines log;
};

TEST_F(ResourceTools, LoadsAreRecordedOnceWithTheirSizes) {
  host::WriteFile(folder / "data/bundlemap.map.txt", "short:x\ntown:town_1.bundle:2097152:md5:0:0\n&BundleInfo%:AAAA\n");
  Recorder::BundleResPath(folder / "data");
  Recorder::StartRecord();
  EXPECT_EQ(log.Take(), "[RecordBundleInfoMgr] The bundle map has a short line: short:x\n");
  // The second StartRecord drops this load from the CSV, yet Remote.txt still lists it.
  Recorder::AddLoadBundle("early", "Remote");
  Recorder::StartRecord();
  // Both loads happen twice but must give one row each. The map's 2097152 bytes / 1048576 = 2, the
  // size expected for town; the video is not in the map and counts 0.
  for (int twice : {1, 2}) {
    Recorder::AddLoadBundle("town", "Local");
    VlkGame::GameCriVideo::OnPlayCriSoundFile("intro.mp4", twice);
  }
  Recorder::PrintRecord();
  Recorder::PrintLoadBundleInfo("");

  EXPECT_EQ(Recorder::TotalSize, 2);
  EXPECT_EQ(ReadFile(folder / "data/DumpSimpleInfo/RecordInfo_11_14_2023_22_13_20.csv"),
            Format("town,town_1.bundle,2, {0}, Local\nintro.mp4,intro.mp4,0, {0}, \n", host::Clock::RealTimeNow()));
  EXPECT_EQ(ReadFile(folder / "data/Local.txt") + ReadFile(folder / "data/Remote.txt"), "town\nearly\n");
}

TEST_F(ResourceTools, ReportsAreWrittenAndReadAgain) {
  ResourceReportData report;
  report.EType = EReportType::SceneShareRes;
  report.Title = "Shared";
  report.Tips = "Merge";
  report.FileName = "a.txt";
  // The repeated key joins its values to "x z". The number 12 sorts ahead of 3, and the written
  // key loses its number: "old-tree-12" becomes "old-tree".
  report.AddData("rock-3", "x");
  report.AddData("old-tree-12", "y");
  report.AddData("rock-3", "z");
  report.Write();
  EXPECT_EQ(ReadFile(folder / "data/ResCheckResult/a.txt"),
            "ReportType=4\nShared\n11/14/2023 22:13:20\nMerge\nold-tree\ty\nrock\tx z\n");

  report.FileName = "a.CSV";
  report.Write("1,2\n");
  ResourceReportData table(folder / "data/ResCheckResult/a.CSV");
  EXPECT_EQ(std::tie(table.EType, table.Title), std::tie(report.EType, report.Title));

  // Windows line ends must not stick to the values, and "1.5-RGBA" must still give the order value
  // 1.5.
  host::WriteFile(folder / "b.txt", "ReportType=2\r\nTextures\r\nnoon\r\nShrink\r\nno tab\r\nsky\t1.5-RGBA\r\n");
  ResourceReportData textures(folder / "b.txt");
  ASSERT_EQ(textures.reportDataList.size(), 1u);
  EXPECT_EQ(textures.GetOrderValue(textures.reportDataList[0]), 1.5f);
  EXPECT_THAT(log.Take(), HasSubstr("b.txt has a bad line: no tab"));

  host::WriteFile(folder / "empty.csv", "");
  // An empty file, a missing file and an empty path each leave the type at None and log something.
  for (const std::string& path : {folder / "empty.csv", folder / "none.txt", std::string()}) {
    EXPECT_EQ(ResourceReportData(path).EType, EReportType::None);
    EXPECT_NE(log.Take(), "") << path;
  }
}

TEST_F(ResourceTools, AToolGetsTheReportInDebugModeAlone) {
  ResourcesTest resources(ResourcesTest::Files{{"ui/Hud.prefab", "{}"}});
  resources->GetAssetSync<host::GameObject>("Hud.prefab");
  auto* debugger = host::GameObject::Create("debugger")->AddComponent<RemoteDebuggerInRuntime>();
  EXPECT_FALSE(std::filesystem::exists(debugger->SocketPath()));
  SlgGame::Facade::ZDebug::IsDebug = true;
  // The debug flag was off when the component was added, so it is switched off and on to look at
  // the flag again.
  debugger->Enabled(false);
  debugger->Enabled(true);

  sockaddr_un address{.sun_family = AF_UNIX};
  debugger->SocketPath().copy(address.sun_path, sizeof address.sun_path - 1);
  int tool = socket(AF_UNIX, SOCK_STREAM, 0);
  ASSERT_EQ(connect(tool, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  // Two loop passes let the debugger read and answer on this same thread. The read doesn't wait:
  // with no answer recv gives -1, which max turns into an empty string.
  auto ask = [&](const char* command) {
    std::string line = Format("{0} {1}\n", RemoteDebuggerDefine::kMsgSendEditorToPlayer, command), answer(4096, 0);
    send(tool, line.data(), line.size(), 0);
    host::Loop::Run(2);
    return answer.substr(0, size_t(std::max<ssize_t>(recv(tool, answer.data(), answer.size(), MSG_DONTWAIT), 0)));
  };
  log.Take();
  EXPECT_EQ(ask("[no"), "");
  EXPECT_EQ(ask(R"({"CommandType": 7})"), "");
  EXPECT_THAT(log.Take(), testing::AllOf(HasSubstr("is no command"), HasSubstr("NotImplemented: 7")));
  EXPECT_THAT(ask(R"({"CommandType": 0})"),
              testing::AllOf(testing::StartsWith("e34a5702dd353724aa315fb8011f08c3 {\"FrameCount\""), HasSubstr("Hud.prefab")));
  close(tool);
  host::DestroyNow(debugger->gameObject());
}

}  // namespace
