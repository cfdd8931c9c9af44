#include "sample/hotfix/map/SiteSearch.h"

#include "sample/hotfix/map/MapMod.h"
#include "sample/hotfix/map/MapOrders.h"
#include "sample/hotfix/map/MapPlay.h"
#include "sample/hotfix/map/News.h"
#include "sample/hotfix/world/WorldMod.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/model/ContentFlags.h"
#include "worldmap/objects/model/ObjectDataBase.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/layers/Layer.h"
#include "worldmap/scene/navmesh/RecastDetour.h"
#include "worldmap/view/visuals/VF.h"

namespace Map = Velkin::BigSceneFx;
using host::Vec3;
using Map::View::VF;

namespace SlgGame::Hotfix {
namespace {

// Marks what a castle at the site would stand in, if there is one. The player's own leaves its place.
bool MarkCrowded(const Vec3* site) {
  constexpr int kCastleSize = 4;
  bool crowded = false;
  std::vector<Map::Content*> shown;
  MapModMain::Inst().LayerDynamic->CollectShowingContent(shown, ContentFlags::FocusMoveCityCollider, true);
  for (Map::Content* content : shown) {
    ObjectDataBase* object = static_cast<ObjectContent*>(content)->Data();
    const bool inTheWay = site && object != MapCastle::MyCastle && content->IsCollideWith(*site, kCastleSize, kCastleSize);
    object->EventHandler().Notify_MoveCityColliderStateChanged(inTheWay);
    crowded |= inTheWay;
  }
  return crowded;
}

}  // namespace

SiteSearch& SiteSearch::Inst() {
  static SiteSearch inst;
  return inst;
}

void SiteSearch::Toggle() {
  if (!MapMod::Inst().IsLoaded()) return;
  isOn_ = !isOn_;
  if (isOn_) MapPlay::Inst().GoOutside([] {});
  MapOrders::Inst().Select(nullptr);
  MapOrders::EnterState(isOn_ ? eOpState::MoveCity : eOpState::Normal);
  VF::DestroyGameObject(way_, false, false);
  MarkCrowded(nullptr);
  if (isOn_) Map::ActiveScene()->ShowMoveCityObstacle("MoveCityObstacle.prefab", "MoveCityObstacle.mat");
  else Map::ActiveScene()->HideMoveCityObstacle();
  News::Task(isOn_ ? "news_site" : nullptr);
}

void SiteSearch::Try(const Vec3& site, const ObjectDataBase* tapped) {
  VF::DestroyGameObject(way_, false, false);
  if (tapped && tapped == MapCastle::MyCastle) {
    MarkCrowded(nullptr);
    return News::Say("news_site_own");
  }
  const bool crowded = MarkCrowded(&site);
  const Vec3 castle(WorldMod::Inst().Home().x, MapMod::Ground, WorldMod::Inst().Home().y);
  std::vector<Vec3> way;
  if (Map::ActiveScene()->MovecityDetour()->IsInBlock(site, 1.5f)) {
    News::Say("news_site_blocked");
  } else if (!Map::ActiveScene()->MovecityDetour()->FindPath(castle, site, way)) {
    News::Say("news_site_no_way");
  } else if (crowded) {
    News::Say("news_site_crowded");
  } else {
    News::Say(way.size() > 2 ? "news_site_winding" : "news_site_straight");
    MapPlay::DrawWay(way_, std::move(way));
  }
}

}  // namespace SlgGame::Hotfix
