/*
 * Runs messages through the dispatcher and compares the log file, the captured console lines and
 * the cost reports with exact text. The fixture drives the clock by hand and keeps storage in a
 * temporary folder, so dates, times and costs are known in advance. The dispatcher, the logger and
 * the statistics are singletons that outlive a test, so what a test switches on has to be switched
 * off again. Queued entries are written by a worker thread, so a test calls Dispose before it
 * looks at them. The last test needs no fixture, as it covers plain arithmetic and sorting.
 */
#include "diagnostics/messages/MsgHandlerStatistics.h"
#include "diagnostics/messages/MsgLogMod.h"
#include "host/base/Clock.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"
#include "host/base/LogLines.h"
#include "host/testing/TempFolder.h"
#include "messages/game/basics.h"
#include "messages/game/map_sync.h"
#include "net/Net.h"

using namespace SlgGame;
using namespace SlgGame::Message;
using testing::HasSubstr;
using VlkGame::MessageDispatch;
using Net = VlkGame::Facade::Net::Externals;

namespace {

struct MessageTools : testing::Test {
  MessageTools() {
    host::Clock::DriveByHand();  // 14 November 2023, 22:13:20
    // The storage folder has to be set before messages.Start, which works out the path of the log
    // file from it.
    host::Folders::PersistentData(folder / "data");
    dispatch.Start();
    messages.Start();
    request->ObjIdsList(std::vector<int64_t>{7, 9});
    request->SerNum(3);
  }
  ~MessageTools() override {
    // The switches belong to the singleton, so left on they would make the next test log its
    // messages too.
    messages.LogToFile = messages.LogToConsole = false;
    dispatch.Dispose();
    messages.Dispose();
  }

  host::TempFolder folder;
  host::LogLines log;
  std::string file = folder / "data/MsgLog/MsgLog_2023_11_14.log";
  MessageDispatch& dispatch = MessageDispatch::Instance();
  MsgLogMod& messages = MsgLogMod::Inst();
  Held<CSReqFullMapData> request = CSReqFullMapData::New();
};

TEST_F(MessageTools, MessagesStandInTheFileAsTheyWereSentAndReceived) {
  // Both switches are still off here, so this message must leave no trace: the file has to begin
  // with the request sent below.
  dispatch.SendMsgDirectly(SCRetSimpleMapData::New());
  messages.LogToFile = true;
  messages.RegCustomFields(1053, "instanceId");
  // A second registration for an id replaces the first. Of these paths only serNum is printed,
  // since the block ends at "no.such" and never reaches instanceId.
  messages.RegCustomFields(1053, "serNum", "no.such", "instanceId");
  dispatch.SendMsgDirectly(request);
  // The request was dumped when it was sent, so the file must still show serNum 3, even if the
  // worker formats the entry after this change.
  request->SerNum(4);
  dispatch.LogMsgToConsole(SCRetFullMapData::New(), false, MessageDispatch::MsgType::Builtin);
  // Dispose joins the worker, so both entries are in the file once it returns.
  messages.Dispose();

  std::string text = host::ReadFile(file);
  EXPECT_THAT(text, testing::StartsWith("\xEF\xBB\xBF[msg send]>>>>>>>>>>MsgId : 1053  MsgName : CSReqFullMapData  State: "));
  EXPECT_THAT(text, HasSubstr("    Time : 22:13:20:000 -- 1700000000000      CurFrame : "));
  EXPECT_THAT(text, HasSubstr("start================\r\nserNum:\"3\"\n==============custom fields stop=================\r\n"
                              "{\n    \"objIds\": [\n        {\n            \"0\": \"7\"\n"));
  EXPECT_THAT(text, HasSubstr("\n}\n\n\n[msg receive]<<<<<<<<<<"));
  EXPECT_THAT(text, testing::EndsWith(" <<<<<<<<<<\r\n{}\n\n\n"));
  EXPECT_EQ(log.Take(), "");
}

TEST_F(MessageTools, WhatAPlayerWritesStaysInsideItsText) {
  auto alliance = AllianceSimpleMsg::New();
  // After the tag byte, 6 is the length of the text that follows: six characters that AsJson would
  // take for structure, or for the end of the text, if it lost track of the quotes.
  alliance->MergeFrom(std::vector<uint8_t>{0x12, 6, '"', ',', '}', '\n', ':', '\\'});
  messages.LogToConsole = true;
  DebugUtil::LogMsg(true, alliance.get());
  EXPECT_THAT(log.Take(), HasSubstr(R"(": "\",}\n:\\",)"));
  // AsJson turns this into {"missing":null}: the comma after the colon brings in null, and the
  // closing brace then removes that comma.
  messages.LogMsg(1, "Any", R"({"missing":,})", true);
  EXPECT_THAT(log.Take(), HasSubstr("\"missing\": null"));
  EXPECT_FALSE(std::filesystem::exists(file));
}

TEST_F(MessageTools, TheOtherHalfLogsItsOwnAndAFileThatFailsIsReported) {
  int heard = 0;
  messages.HotfixLogger([&](bool, const MsgLogMod::Object&) { ++heard; });
  messages.LogToFile = true;
  // A Hotfix message goes straight to the registered logger on this thread, so the count can be
  // checked without waiting for the worker.
  dispatch.LogMsgToConsole(request, false, MessageDispatch::MsgType::Hotfix);
  EXPECT_EQ(heard, 1);
  // With its folder gone the append throws on the worker, which turns the exception into an error
  // line. Dispose below waits until that has happened.
  std::filesystem::remove_all(folder / "data/MsgLog");
  dispatch.SendMsgDirectly(request);
  messages.Dispose();
  EXPECT_THAT(log.Take(), HasSubstr("Can't write to " + file));
}

TEST_F(MessageTools, HandlersAreTimedWhileTheStatisticsAreOpen) {
  auto& statistics = MsgHandlerStatistics::Inst();
  double cost = 0;
  auto handle = [&](const MessageBase& message, int milliseconds) {
    // The extra 0.1 ms keeps the later truncation from losing a millisecond to floating point: 3
    // becomes 0.0031 s, read back as 3.1 and cut to 3.
    cost = (milliseconds + 0.1) / 1000;
    Net::OnReceivePayload(int(message.MessageID()), message.Bytes());
    Net::DoNetworkLoop();
  };
  auto quick = SCRetSimpleMapData::New();
  auto slow = SCRetFullMapData::New();
  // The handlers hold cost by reference, so each call of handle decides how far the clock moves
  // while the handler runs.
  for (uint32_t id : {quick->MessageID(), slow->MessageID()})
    dispatch.RegisterMessage(int(id), [&](const MsgLogMod::Object&) { host::Clock::Advance(cost); });

  // Handled while the statistics are closed, so these 20 ms must not appear in any figure below.
  handle(*quick, 20);
  EXPECT_THAT(statistics.GetReport(true), HasSubstr("未开启"));
  statistics.IsOpen = true;
  handle(*quick, 2);
  handle(*quick, 3);
  handle(*slow, 6);
  // The quick message took 2 and 3 ms: total 5, and the average of 2.5 is rounded to 2. The slow
  // one has the higher average and so comes first.
  EXPECT_EQ(statistics.GetReport(true), Format("Index,MsgID,Name,AvarageCostTime,MaxCostTime,TotalCostTime,Counter\n"
                                               "1,{0},SCRetFullMapData,6,6,6,1\n2,1052,SCRetSimpleMapData,2,3,5,2\n",
                                               slow->MessageID()));
  // Only averages above 5 ms get a line of text, but every item adds a line break. The three at
  // the end are the slow line's own, its item's and the quick item's.
  EXPECT_EQ(
      statistics.GetReport(false),
      Format(
          "消息种类=2 总共处理次数:3\nSCRetFullMapData({0}) 平均耗时<color=#FF0000>6ms</color> 最大耗时6ms 总耗时6ms 次数1\n\n\n",
          slow->MessageID()));
  EXPECT_THAT(log.Take(), HasSubstr("HandleMsg: SCRetSimpleMapData, CostTime: 3ms, MonoHeapUsed: 0 B, TotalMonoHeapUsed: 0 B\n"));
  statistics.IsOpen = false;
}

TEST(Statistics, SizesAndModuleCosts) {
  // 3 << 19 is 1572864, one and a half times 1 << 20. A negative size falls into the first branch
  // and stays in bytes.
  const std::pair<int64_t, const char*> sizes[] = {
      {-5000, "-5000 B"}, {1023, "1023 B"}, {1024, "1.0 KB"}, {3 << 19, "1.5 MB"}, {1 << 30, "1.0 GB"}};
  for (auto [size, text] : sizes) EXPECT_EQ(MsgHandlerStatistics::FormatSize(size), text);

  std::vector<SimpleModuleStatistics> modules{{"idle"}, {"busy"}};
  modules[1].AddUpdateCostTime(4);
  modules[1].AddUpdateCostTime(1);
  // The totals are 5 and 0, so "busy" moves to the front.
  std::ranges::sort(modules, SimpleModuleStatisticsSortByTotalCostTime());
  EXPECT_EQ(std::pair(modules[0].averageUpdateCostTime(), modules[0].maxUpdateCostTime), std::pair(2.5, 4.0));
  // A module without updates reports 0 instead of dividing by its count.
  EXPECT_EQ(modules[1].averageUpdateCostTime(), 0);
}

}  // namespace
