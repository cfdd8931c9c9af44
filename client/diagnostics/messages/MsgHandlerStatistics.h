#pragma once
#include "engine/core/VlkModule.h"
#include "net/MessageDispatch.h"

namespace SlgGame {

// What the handlers of each message cost. The dispatcher brackets them while IsOpen is set; nothing clears the record.
class MsgHandlerStatistics : public VlkGame::VlkModule, public VlkGame::MessageDispatch::HandlerWatch {
 public:
  struct Item {
    int32_t MsgId = 0;
    std::string MsgName;
    int32_t Counter = 0;
    int32_t TotalCostTime = 0, MaxCostTime = 0, AverageCostTime = 0;  // ms

    bool operator<(const Item& other) const { return AverageCostTime > other.AverageCostTime; }  // the dearest first
  };

  static MsgHandlerStatistics& Inst();

  void BeginMsgHandle() override;
  void EndMsgHandle(const VlkGame::MessageDispatch::MsgInfo& msgInfo) override;
  // All messages as CSV, or the slow ones as coloured text.
  std::string GetReport(bool isCSV) const;
  static std::string FormatSize(int64_t size);

 private:
  MsgHandlerStatistics();

  std::map<int32_t, Item> _msgItems;
  double _began = 0;
  int32_t _totalHanlderCount = 0;
};

// What the updates of one module cost, in milliseconds.
struct SimpleModuleStatistics {
  std::string name;
  bool isEnable = false;
  int32_t updateCount = 0;
  double curUpdateCostTime = 0, maxUpdateCostTime = 0, totalUpdateCostTime = 0;

  void AddUpdateCostTime(double costTimeMs);
  double averageUpdateCostTime() const { return updateCount ? totalUpdateCostTime / updateCount : 0; }
};

// The dearest first.
struct SimpleModuleStatisticsSortByTotalCostTime {
  static int Compare(const SimpleModuleStatistics& a, const SimpleModuleStatistics& b) {
    return (a.totalUpdateCostTime < b.totalUpdateCostTime) - (a.totalUpdateCostTime > b.totalUpdateCostTime);
  }
  bool operator()(const SimpleModuleStatistics& a, const SimpleModuleStatistics& b) const { return Compare(a, b) < 0; }
};

}  // namespace SlgGame
