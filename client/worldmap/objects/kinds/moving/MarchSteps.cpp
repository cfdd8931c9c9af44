/*
 * Shows, hides and refreshes the army of a moving object for its view states, keeping no state of
 * its own. The steps that take a proxy cast its bound object to MapSingle and hand it to
 * StrategyCenter. Those that ask the object anything need a bound proxy, as they dereference it
 * unchecked.
 */
#include "worldmap/objects/kinds/moving/MarchSteps.h"

#include "facade/Player.h"
#include "host/base/Vectors.h"
#include "worldmap/objects/MapModMain.h"

namespace SlgGame {

namespace {
MapSingle* MarchOf(CommonContentResProxy& proxy) { return static_cast<MapSingle*>(proxy.BaseData()); }
host::Transform* RootOf(CommonContentResProxy& proxy) { return proxy.MainGo() ? proxy.MainGo()->transform() : nullptr; }
}  // namespace

void MarchSteps::ShowArmy(CommonContentResProxy& proxy) { StrategyCenter::Show(MarchOf(proxy), RootOf(proxy)); }
void MarchSteps::HideArmy(CommonContentResProxy& proxy) { StrategyCenter::Hide(MarchOf(proxy), RootOf(proxy)); }

void MarchSteps::LeaveArmy(CommonContentResProxy& proxy) {
  MapSingle* march = MarchOf(proxy);
  // ForceInVisible wins over ForceVisible: an own march with both set is hidden, as is anyone
  // else's whatever its flags.
  if (!(march->IsMy() && march->ForceVisible() && !march->ForceInVisible())) HideArmy(proxy);
}

void MarchSteps::ShowOnlyOwn(CommonContentResProxy& proxy) {
  if (MarchOf(proxy)->IsMy()) ShowArmy(proxy);
  else HideArmy(proxy);
}

void MarchSteps::RefreshFromAfar(CommonContentResProxy& proxy, uint64_t mask) {
  MapSingle* march = MarchOf(proxy);
  if (!march->IsMy()) return;
  const bool going = march->IsMoving() || march->IsState(MapObjConst::MSB_Going);  // marches have the one, vehicles the other
  if (mask & LineChanged) proxy.RefreshLine(march);
  if ((mask & Changed::RoutePathChanged) && going) StrategyCenter::Move(march, false, "", false);
  if (mask & Changed::StateChanged) {
    if (march->IsState(MapObjConst::MSB_Stay)) StrategyCenter::Normal(march, "", false, false);
    // Comes after RefreshLine, so a mask with both a route and a state change leaves a halted
    // object without a line.
    if (!going) proxy.ReleaseLine();
  }
  proxy.UIProxy->OnRefresh(mask);
}

void MarchSteps::ReportSelected(const MapSingle& march, bool isSelect) {
  if (march.IsMy()) Facade::Player::OnMarchModelSelected(march.id, isSelect);
}

bool MarchSteps::Recolor(host::Color& shown, const host::Color& color) {
  // False tells the caller that nothing changed, and `shown` is left untouched.
  if (host::Same(shown.Vector(), color.Vector())) return false;
  shown = color;
  return true;
}

int32_t MarchSteps::ViewLevel(int32_t viewLod) {
  if (viewLod != -1) return viewLod;
  return MapModMain::Inst().IsSeenFromAfar() ? 3 : 2;
}

}  // namespace SlgGame
