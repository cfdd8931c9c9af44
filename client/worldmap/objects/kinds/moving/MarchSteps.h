#pragma once
// What the views of marches, convoys and armies have in common.
#include "army/StrategyCenter.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/ObjectViewFSM.h"
#include "worldmap/objects/kinds/moving/MapSingle.h"

namespace SlgGame {

// They act on the object that the proxy is bound to.
struct MarchSteps {
  using Changed = DataRefreshedBitFlag;
  static constexpr uint64_t LineChanged = Changed::RoutePathChanged | Changed::RelationChanged;
  static constexpr uint64_t ColorChanged = Changed::AllianceChanged | Changed::AllianceBannerChanged;
  static constexpr uint64_t DoingChanged = Changed::StateChanged | Changed::PositionChanged | Changed::TargetChanged;

  static void ShowArmy(CommonContentResProxy& proxy);
  static void HideArmy(CommonContentResProxy& proxy);
  // The player's own stays while it is forced to be seen.
  static void LeaveArmy(CommonContentResProxy& proxy);
  // From afar only the player's own shows, and follows its route and state.
  static void ShowOnlyOwn(CommonContentResProxy& proxy);
  static void RefreshFromAfar(CommonContentResProxy& proxy, uint64_t mask);
  static void ReportSelected(const MapSingle& march, bool isSelect);  // of the player's own
  // Stores a colour that differs.
  static bool Recolor(host::Color& shown, const host::Color& color);
  // -1 stands for 2 or 3, by the present view distance.
  static int32_t ViewLevel(int32_t viewLod);
};

// Taps tell the player's own from others, which have the click type of the kind.
template <class Base, int32_t OwnClickType>
class OwnClickResProxy : public Base {
 public:
  using Base::Base;

  void PreOnInit() override {
    Base::PreOnInit();
    if (this->_baseData && this->_baseData->IsMy()) this->_clickType = OwnClickType;
  }
  void OnCtrlClickCallBack(MapSingle* mapSingle) {
    if (mapSingle == this->_baseData) this->ShowOrHide3DUI(EHeadUIType::Ctrl, false);
  }
};

// For an object whose army is shown by its view states: it goes with the release.
template <class Base, class MAPOBJ>
class ArmyOwningResProxy : public Base {
 public:
  using Base::Base;
  MAPOBJ* Obj() const { return static_cast<MAPOBJ*>(this->_baseData); }  // none while it is unbound

  void OnRelease() override {
    if (Obj()) StrategyCenter::Destroy(Obj(), true);
    Base::OnRelease();
  }
};

}  // namespace SlgGame
