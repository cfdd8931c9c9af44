#include "render/quality/VkSwitchHomeSetting.h"

#include <algorithm>

#include "host/objects/GameObject.h"

namespace SlgGame {

using Mgr = VkSwitchHomeSettingMgr;

REGISTER(VkSwitchHomeSetting);

void VkSwitchHomeSetting::Awake() { Mgr::AddCareHomeStateSetting(this); }
void VkSwitchHomeSetting::OnDestroy() { Mgr::RemovCareHomeStateSetting(this); }

EHomeState Mgr::HomeState = EHomeState::None;
std::vector<Ref<VkSwitchHomeSetting>> Mgr::CareHomeStateGo;

void Mgr::OnHomeStateChange() {
  HomeState = GameState::HomeState();
  // A copy: what is shown may wake others.
  for (VkSwitchHomeSetting* setting : std::vector(CareHomeStateGo))
    if (setting) setting->gameObject()->SetActive(setting->VisableHomeState == HomeState);
}

void Mgr::AddCareHomeStateSetting(VkSwitchHomeSetting* setting) {
  if (!setting) return;
  HomeState = GameState::HomeState();
  setting->gameObject()->SetActive(setting->VisableHomeState == HomeState);
  if (!std::ranges::count(CareHomeStateGo, setting, &Ref<VkSwitchHomeSetting>::get)) CareHomeStateGo.emplace_back(setting);
}

void Mgr::RemovCareHomeStateSetting(VkSwitchHomeSetting* setting) {
  std::erase_if(CareHomeStateGo, [&](const auto& listed) { return listed.Raw() == setting; });
}

}  // namespace SlgGame
