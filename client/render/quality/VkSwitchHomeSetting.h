#pragma once
#include <vector>

#include "game/GameState.h"
#include "host/objects/Component.h"

namespace SlgGame {

// Its object shows in one home state alone.
class VkSwitchHomeSetting : public host::Component {
  DESCRIBE(VkSwitchHomeSetting, host::Component)

 public:
  EHomeState VisableHomeState = EHomeState::None;

  void Fields(host::FieldList& f) override { f("VisableHomeState", VisableHomeState); }

 protected:
  void Awake() override;
  void OnDestroy() override;
  void OnCopied(const host::Copies& copies) override;
};

struct VkSwitchHomeSettingMgr {
  static EHomeState HomeState;
  static std::vector<Ref<VkSwitchHomeSetting>> CareHomeStateGo;

  static void RegiestEvent() {}  // there is no event: the hot-update half calls the next
  static void OnHomeStateChange();
  static void AddCareHomeStateSetting(VkSwitchHomeSetting* setting);
  static void RemovCareHomeStateSetting(VkSwitchHomeSetting* setting);
};

}  // namespace SlgGame
