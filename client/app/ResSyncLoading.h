#pragma once
#include <cstdint>
#include <string>

namespace SlgGame {

// The launch screen: a bar, what happens now, and how much of it is done.
class ResSyncLoading {
 public:
  void BeginLoad();
  void ShowTips(const std::string& tips);  // none hides them; the bar starts anew
  // With a bar that moves by itself.
  void ShowLaunchUI(const std::string& tips, float time, float targetProgress);
  void SetProgressInfo(float progress);  // 0 to 1
  void SetProgressInfo(int64_t now, int64_t max);
  void ShowClientVersion() {}
  bool IsActive() const { return active_; }
  void Update() {}
  void Dispose() { active_ = false; }

  static std::string GetSizeShow(int64_t bytes);  // "1.5Mb"

 private:
  bool active_ = false;
};

}  // namespace SlgGame
