/*
 * Passes the show, hide and release of a content's army on to StrategyCenter, after creating the
 * army on the first show.
 */
#include "worldmap/objects/display/MapObjContentFightLogicBase.h"

#include "army/StrategyCenter.h"
#include "engine/core/D.h"
#include "worldmap/objects/display/proxies/CommonContentResProxy.h"
#include "worldmap/objects/model/MapObjBase.h"

namespace SlgGame {

void ContentFightLogic::OnShow() {
  if (!_isCreateArmy) OnCreate();
  CommonContentResProxy* proxy = ResProxyBase();
  // The first thing missing is named in the log, and Show isn't called.
  const char* missing = !Object() ? "OBJ" : !proxy ? "ResProxyBase" : !proxy->MainGo() ? "ResProxyBase.MainGo" : nullptr;
  if (missing) return VlkGame::D::Error("{0}.OnShow {1} is null!", host::ShortName(typeid(*this)), missing);
  StrategyCenter::Show(Object(), proxy->MainGo()->transform());
}

void ContentFightLogic::OnHide() {
  if (!Object() || Object()->ecsState != eObjECSState::Show) return;
  host::GameObject* root = ResProxyBase()->MainGo();
  StrategyCenter::Hide(Object(), root ? root->transform() : nullptr);
}

void ContentFightLogic::OnRelease() {
  // The mark is cleared first, so a second release, or one without a show, destroys nothing.
  if (std::exchange(_isCreateArmy, false)) StrategyCenter::Destroy(Object(), true);
}

}  // namespace SlgGame
