#pragma once
// What the model states of buildings have in common. Each kind takes the steps that it needs.
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/ObjectViewState.h"

namespace SlgGame {

class CommonContentResProxyWithEffect;
class IMapBattleMarch;

struct BuildingSteps {
  // The colour wave, and a green ring as large as the model. Both also end with the state.
  static void MarkSelected(CommonContent& content, bool selected);
  // Both by the bits of the mask. How many march against the building or to its help, unless the battle has begun:
  static void RefreshAttackers(CommonContentResProxy& proxy, const IMapBattleMarch& build, uint64_t mask);
  static void RefreshTransparency(CommonContentResProxyWithEffect& proxy, const IMapBattleMarch& build, uint64_t mask);
  // Buildings of the map aren't seen from inside the home base.
  static void FollowHomeState(CommonContent& content, EHomeState state);
};

// The menu that a tap on a building opens.
class SelectWidget {
 public:
  explicit SelectWidget(EHeadUIType type) : type_(type) {}

  // A second select closes it.
  void OnSelect(CommonContentResProxy& proxy, bool isSelect) { isSelect && !shown_ ? Show(proxy) : Hide(proxy); }
  void Show(CommonContentResProxy& proxy) {
    if (!std::exchange(shown_, true)) proxy.Show3DUI(type_);
  }
  void Hide(CommonContentResProxy& proxy) {
    shown_ = false;
    proxy.UIProxy->HideHeadUI(type_);
  }

 private:
  const EHeadUIType type_;
  bool shown_ = false;
};

}  // namespace SlgGame
