/*
 * Caches the view distance for icons and drops it when the scene quality changes. Start subscribes
 * to that event and Dispose must unsubscribe, or the event would keep its handler after the
 * component has stopped. Entering the map only sets a flag and logs the time taken.
 */
#include "worldmap/objects/kinds/client/ExploreObjectMgrMod.h"

#include "facade/BigScene.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "util/D2.h"
#include "worldmap/scene/Scene.h"

namespace SlgGame {

using SceneFacade = Velkin::BigSceneFx::Facade::Common;

ExploreObjectMgrMod& ExploreObjectMgrMod::Inst() {
  static auto* inst = new ExploreObjectMgrMod;
  return *inst;
}

void ExploreObjectMgrMod::Start() {
  SceneFacade::OnSceneQualityRefreshd += {this, &ExploreObjectMgrMod::OnSceneQualityRefreshd};
  UpdateInterval = 1;
}

void ExploreObjectMgrMod::Dispose() {
  SceneFacade::OnSceneQualityRefreshd -= {this, &ExploreObjectMgrMod::OnSceneQualityRefreshd};
  ClearData();
}

void ExploreObjectMgrMod::OnEnterBigSceneFirst() {
  const double start = host::Clock::RealTimeNow();
  D2::LogImportant("ExploreObjectMgrMod.OnEnterBigSceneFirst Start");
  InitializeData();
  D2::LogImportant(Format("ExploreObjectMgrMod.OnEnterBigSceneFirst End, CostTime={0}", host::Clock::RealTimeNow() - start));
}

float ExploreObjectMgrMod::ExploreIconViewDist() {
  // A negative value means not known yet. Without a scene it stays -1, and the next call tries
  // again.
  if (_exploreIconViewDist < 0 && BigScene()) _exploreIconViewDist = BigScene()->GetViewLodDistValue(4);
  return _exploreIconViewDist;
}

}  // namespace SlgGame
