/*
 * Measures how long message handlers take and reports it per message id. The dispatcher calls
 * BeginMsgHandle and EndMsgHandle around a handler; the second adds the elapsed time to that
 * message's Item and writes a console line. GetReport sorts copies of the items, so reading a
 * report leaves the record as it was. SimpleModuleStatistics keeps similar sums for module updates
 * and is fed by its caller.
 */
#include "diagnostics/messages/MsgHandlerStatistics.h"

#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Numbers.h"

namespace SlgGame {

// The dispatcher learns of this object here, so nothing is timed before the first call of Inst.
MsgHandlerStatistics::MsgHandlerStatistics() { VlkGame::MessageDispatch::Instance().Watch = this; }

MsgHandlerStatistics& MsgHandlerStatistics::Inst() {
  static MsgHandlerStatistics inst;
  return inst;
}

void MsgHandlerStatistics::BeginMsgHandle() {
  // There is one start time for all messages, so each Begin must be followed by its End before the
  // next Begin.
  if (IsOpen) _began = host::Clock::RealTimeNow();
}

void MsgHandlerStatistics::EndMsgHandle(const VlkGame::MessageDispatch::MsgInfo& msgInfo) {
  if (!IsOpen) return;
  // Seconds become whole milliseconds with the fraction cut off: 0.0031 s counts as 3.
  int32_t cost = host::Truncate((host::Clock::RealTimeNow() - _began) * 1000);
  ++_totalHanlderCount;
  Item& item = _msgItems[msgInfo.MsgID];
  if (item.Counter++ == 0) {
    item.MsgId = msgInfo.MsgID;
    // The name is taken at the first handling only, and stays empty if that one came without a
    // message object.
    item.MsgName = msgInfo.Msg ? msgInfo.Msg->ClassName() : "";
  }
  item.TotalCostTime = host::WrapAdd(item.TotalCostTime, cost);
  item.AverageCostTime = host::RoundToInt(float(item.TotalCostTime) / float(item.Counter));
  item.MaxCostTime = std::max(item.MaxCostTime, cost);
  // There is no managed heap to measure; the line keeps its form for those who read it.
  host::Console::Write(host::LogType::Log, Format("HandleMsg: {0}, CostTime: {1}ms, MonoHeapUsed: {2}, TotalMonoHeapUsed: {2}",
                                                  item.MsgName, cost, FormatSize(0)));
}

std::string MsgHandlerStatistics::GetReport(bool isCSV) const {
  if (!IsOpen) return "消息处理Profiler未开启, 请到GM工具游戏设置页开启";
  std::vector<Item> items;
  for (const auto& [id, item] : _msgItems) items.push_back(item);
  // The copies come out of the map in order of id, and a stable sort keeps that order among equal
  // averages.
  std::stable_sort(items.begin(), items.end());

  std::string report = isCSV ? "Index,MsgID,Name,AvarageCostTime,MaxCostTime,TotalCostTime,Counter\n"
                             : Format("消息种类={0} 总共处理次数:{1}\n", items.size(), _totalHanlderCount);
  for (int index = 0; const Item& item : items) {
    if (isCSV)
      report += Format("{0},{1},{2},{3},{4},{5},{6}", ++index, item.MsgId, item.MsgName, item.AverageCostTime, item.MaxCostTime,
                       item.TotalCostTime, item.Counter);
    else if (item.AverageCostTime > 5)
      report += Format("{0}({1}) 平均耗时<color=#FF0000>{2}ms</color> 最大耗时{3}ms 总耗时{4}ms 次数{5}\n", item.MsgName,
                       item.MsgId, item.AverageCostTime, item.MaxCostTime, item.TotalCostTime, item.Counter);
    report += '\n';
  }
  return report;
}

std::string MsgHandlerStatistics::FormatSize(int64_t size) {
  if (size < 1 << 10) return Format("{0} B", size);
  if (size < 1 << 20) return Format("{0:F1} KB", float(size) / (1 << 10));
  if (size < 1 << 30) return Format("{0:F1} MB", float(size) / (1 << 20));
  return Format("{0:F1} GB", float(size) / (1 << 30));
}

void SimpleModuleStatistics::AddUpdateCostTime(double costTimeMs) {
  curUpdateCostTime = costTimeMs;
  ++updateCount;
  totalUpdateCostTime += costTimeMs;
  maxUpdateCostTime = std::max(maxUpdateCostTime, costTimeMs);
}

}  // namespace SlgGame
