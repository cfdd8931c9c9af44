/*
 * Shows each registered object in a single home state and hides it in the others. Settings join
 * the list as they wake and leave it when destroyed. OnHomeStateChange has to be called after each
 * change; it fetches the state from GameState and switches what is listed.
 */
#include "render/quality/VkSwitchHomeSetting.h"

#include <algorithm>

#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"

namespace SlgGame {

using HomeMgr = VkSwitchHomeSettingMgr;

REGISTER(VkSwitchHomeSetting);

void VkSwitchHomeSetting::Awake() { HomeMgr::AddCareHomeStateSetting(this); }
void VkSwitchHomeSetting::OnDestroy() { HomeMgr::RemovCareHomeStateSetting(this); }

// What this hides has to wake as a copy, or that would never hear when it may show.
void VkSwitchHomeSetting::OnCopied(const host::Copies& copies) {
  // Being listed means that a later change can show the object; a state other than the current one
  // means that it is hidden now.
  const bool hides =
      VisableHomeState != HomeMgr::HomeState && std::ranges::count(HomeMgr::CareHomeStateGo, this, &Ref<VkSwitchHomeSetting>::get);
  if (hides) copies.Of(gameObject())->SetActive(true);
}

EHomeState HomeMgr::HomeState = EHomeState::None;
std::vector<Ref<VkSwitchHomeSetting>> HomeMgr::CareHomeStateGo;

void HomeMgr::OnHomeStateChange() {
  HomeState = GameState::HomeState();
  // A copy: what is shown may wake others.
  for (VkSwitchHomeSetting* setting : std::vector(CareHomeStateGo))
    if (setting) setting->gameObject()->SetActive(setting->VisableHomeState == HomeState);
}

void HomeMgr::AddCareHomeStateSetting(VkSwitchHomeSetting* setting) {
  if (!setting) return;
  // Fetched anew, because an object can wake before any change was reported, while HomeState is
  // still None.
  HomeState = GameState::HomeState();
  setting->gameObject()->SetActive(setting->VisableHomeState == HomeState);
  // Hidden objects are listed too, as their state may still come.
  if (!std::ranges::count(CareHomeStateGo, setting, &Ref<VkSwitchHomeSetting>::get)) CareHomeStateGo.emplace_back(setting);
}

void HomeMgr::RemovCareHomeStateSetting(VkSwitchHomeSetting* setting) {
  std::erase_if(CareHomeStateGo, [&](const auto& listed) { return listed.Raw() == setting; });
}

}  // namespace SlgGame
