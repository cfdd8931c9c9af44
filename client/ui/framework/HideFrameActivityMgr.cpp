/*
 * Lists hidden screens with the second they were hidden in. Update takes out those that have
 * waited longer than timeAfterHide_ and deactivates their objects.
 */
#include "ui/framework/HideFrameActivityMgr.h"

#include <algorithm>

#include "host/base/Clock.h"
#include "ui/framework/Frame.h"
#include "ui/framework/FrameMgr.h"

namespace VlkGame {

void HideFrameActivityMgr::AddHideUi(const std::string& name) {
  // Hiding a screen again restarts its wait instead of listing it twice.
  RemoveHideUi(name);
  if (std::ranges::find(excludeUi_, name) == excludeUi_.end()) hidden_.push_back({name, uint32_t(host::Clock::RealTime())});
}
void HideFrameActivityMgr::RemoveHideUi(const std::string& name) {
  std::erase_if(hidden_, [&](const Hidden& hidden) { return hidden.name == name; });
}

void HideFrameActivityMgr::Update() {
  auto now = uint32_t(host::Clock::RealTime());
  if (hidden_.empty() || now == lastCheck_) return;
  lastCheck_ = now;
  std::vector<std::string> due;
  std::erase_if(hidden_, [&](const Hidden& hidden) {
    // With 15, a screen hidden at second 100 stays at 115 and is due at 116.
    if (int(now - hidden.since) <= timeAfterHide_) return false;
    due.push_back(hidden.name);
    return true;
  });
  for (const std::string& name : due) {
    Frame* frame = FrameMgr::Inst().GetFrame(name);
    if (frame && frame->gameObject() && !frame->Visible()) frame->gameObject()->SetActive(false);
  }
}

}  // namespace VlkGame
