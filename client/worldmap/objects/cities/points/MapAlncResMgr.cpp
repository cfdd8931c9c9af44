/*
 * Creates the alliance resource points from their table and applies server messages about who
 * holds them. InitObj fills _dataMap and _dataArray; the two Recv methods then look points up by
 * id, change the holder's data and refresh what is on display. Messages that come before the
 * points exist find nothing and are logged.
 */
#include "worldmap/objects/cities/points/MapAlncResMgr.h"

#include "config/tables/TableMapPos_AllianceResource.h"
#include "engine/core/D.h"
#include "messages/game/alliance.h"
#include "messages/game/basics.h"
#include "worldmap/objects/MapKinds.h"

namespace SlgGame {

using VlkGame::D;

MAP_LAYER(AllianceMapRes, ClientObjectLayerHandler<MapAlncRes, MapAlncResContent>);

void MapAlncResMgr::InitObj() {
  auto rows = TableMain::TableMapPos_AllianceResource::array();
  if (!rows) return D::Error("[TableMapPos_AllianceResource.InitDataFromTable] TableMapPos_AllianceResource.array is null!");
  for (const auto* row : rows) {
    auto point = std::make_shared<MapAlncRes>();
    // The order matters: the null test protects InitData, and InitData sets the id used as the
    // key. try_emplace keeps the first point when an id occurs twice.
    if (!row || !point->InitData(row) || !_dataMap.try_emplace(point->id, point).second) continue;
    // Taken before the push, so it equals the point's own index: the third point gets 2.
    point->IndexInMgr = int32_t(_dataArray.size());
    // A raw pointer is enough here, because _dataMap holds the shared_ptr.
    _dataArray.push_back(point.get());
  }
}

MapAlncRes* MapAlncResMgr::Named(int64_t id) const {
  MapAlncRes* point = GetObject(id);
  if (!point) D::Error("Server MapAlncRes id={0} find Nil!", id);
  return point;
}

// His plate may be in view.
static void RefreshHolder(MapAlncRes& point) {
  auto* content = point.IsLoadedAndVisible() ? dynamic_cast<MapAlncResContent*>(point.baseContent) : nullptr;
  if (content) {
    content->ResProxy->RefreshCollectingEffect();
    content->ResProxy->UIProxy->OnRefresh(DataRefreshedBitFlag::All);
  }
}

void MapAlncResMgr::RecvMapAlncResMsg(std::span<const int64_t> ids, std::span<const Message::AllianceSimpleMsg* const> infos) {
  // The lists are paired by index, so a difference in length drops the whole message before any
  // point changes.
  if (ids.size() != infos.size())
    return D::Error("RecvMapAlncResMsg Error id?.Count != alncId?.Count || id?.Count != alncName?.Count");
  for (size_t i = 0; i < ids.size(); ++i) {
    MapAlncRes* point = Named(ids[i]);
    // An unknown id or a null info skips that point, and the rest are still applied.
    if (!point || !infos[i]) continue;
    point->AlncID = infos[i]->AllianceId();
    point->AlncName = infos[i]->Name();
    point->NickName = infos[i]->Nike();
    point->AllianceBanner(infos[i]->Banner());
    RefreshHolder(*point);
  }
}

void MapAlncResMgr::RecvRemoveMapAlncResMsg(std::span<const int64_t> ids) {
  for (int64_t id : ids)
    if (MapAlncRes* point = Named(id)) {
      // 0 is below 1, which is what makes RefreshCollectingEffect free the collecting UI, so it
      // must be set before RefreshHolder.
      point->AlncID = 0;
      point->AlncName.clear();
      RefreshHolder(*point);
    }
}

}  // namespace SlgGame
