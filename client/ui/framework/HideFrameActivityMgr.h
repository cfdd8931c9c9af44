#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace VlkGame {

// Hidden screens stay active at first, to be back at once. Those hidden for long are switched off.
class HideFrameActivityMgr {
 public:
  void SetTimeAfterHide(int seconds) { timeAfterHide_ = seconds; }
  void SetExcludeUi(std::vector<std::string> names) { excludeUi_ = std::move(names); }
  void AddHideUi(const std::string& name);
  void RemoveHideUi(const std::string& name);
  void Clear() { hidden_.clear(); }
  void Update();

 private:
  struct Hidden {
    std::string name;
    uint32_t since;  // second of real time
  };
  std::vector<Hidden> hidden_;
  std::vector<std::string> excludeUi_;
  uint32_t lastCheck_ = 0;
  int timeAfterHide_ = 15;
};

}  // namespace VlkGame
