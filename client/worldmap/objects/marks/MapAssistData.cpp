/*
 * Stores the player's bookmarks and the alliance's marks on two shelves and keeps them in step
 * with the server. Recv sends a message on to the full list, the single change or the deletion,
 * and each of these updates the shelf and raises events. On a shelf byId owns the marks, while
 * all, shown and byPos hold bare pointers to them, so a removal must reach all four. Listeners may
 * change the store during an event, which is why values are copied and ownership is moved out
 * around the calls.
 */
#include "worldmap/objects/marks/MapAssistData.h"

#include <algorithm>

#include "config/tables/TableMap_Mark.h"
#include "engine/core/ClearMode.h"
#include "engine/core/D.h"
#include "facade/Localize.h"
#include "facade/MapAssist.h"
#include "facade/World.h"
#include "host/base/Numbers.h"
#include "messages/game/features.h"
#include "worldmap/objects/hooks/HotfixMods.h"
#include "worldmap/objects/hooks/MapMainFix.h"
#include "worldmap/objects/marks/MapAssistMod.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/scene/layers/LayerSystem.h"

namespace SlgGame {

using Events = Facade::MapAssist;
using enum eMapMarkType;

namespace {

// An alliance key is server * 1,000,000 + map index * 10,000 + marker id, which leaves room for
// 100 map indexes per server.
constexpr int64_t kPerServer = 1'000'000, kPerMap = 10'000;
constexpr int32_t kTipAdded = 2345, kTipRemoved = 2344, kTipAllianceRemoved = 2350;

// Of a marker, or of the message that deletes one.
int64_t KeyOf(eMapMarkType type, const auto& record) {
  // Alliance marker ids can recur on other servers and maps, so the key takes those in. Bookmarks
  // go by the bare MarkerId.
  return type == AlncMark ? MapAssistData::GenID(record.MarkerId(), record.ServerId(), record.MapConfId()) : record.MarkerId();
}

MapMarkInfo* First(const MapAssistData::Marks& marks, const auto& fits) {
  auto found = std::ranges::find_if(marks, fits);
  return found == marks.end() ? nullptr : *found;
}

}  // namespace

int64_t MapAssistData::CurMoveCityVersion = 0;
std::vector<std::string> MapAssistData::MapConfigInexList;

MapAssistData& MapAssistData::Inst() {
  // Created on first use and never deleted, so it stays usable while static objects are being
  // destroyed.
  static auto* inst = new MapAssistData;
  return *inst;
}

int32_t MapAssistData::MapConfigIDToInt(std::string_view mapConfig) {
  // A missing name gives the list's size, which is the index it gets once appended. Entries must
  // keep their places, since keys already made contain these indexes.
  const auto index = size_t(std::ranges::find(MapConfigInexList, mapConfig) - MapConfigInexList.begin());
  if (index == MapConfigInexList.size()) MapConfigInexList.emplace_back(mapConfig);
  return int32_t(index);
}

int64_t MapAssistData::GenID(int64_t id, int32_t serverId, std::string_view mapConfig) {
  // Marker 7 on server 3 with map index 2 gives 3,000,000 + 20,000 + 7 = 3,020,007.
  return host::WrapAdd(id, serverId * kPerServer + MapConfigIDToInt(mapConfig) * kPerMap);
}

void MapAssistData::FromGenIDGetOtherInfo(int64_t genId, int32_t& serverId, std::string& mapConfig, int64_t& markerId) {
  // Undoes GenID: 3,020,007 leaves 20,007 after the server is taken off, and 20,007 / 10,000 is
  // index 2. An index outside the list yields an empty map name.
  const auto index = size_t(genId % kPerServer / kPerMap);
  serverId = int32_t(genId / kPerServer);
  mapConfig = index < MapConfigInexList.size() ? MapConfigInexList[index] : "";
  markerId = genId % kPerMap;
}

// Fractions are dropped, so (3.2, 5.9) and (3, 5) share the key 3 * 65,536 + 5 = 196,613.
int32_t MapAssistData::GetMarkKey(host::Vec2 pos) { return GetMarkKey(host::Truncate(pos.x), host::Truncate(pos.y)); }

void MapAssistData::Init() {
  Facade::CrossServer::OnCrossServerOrSceneStateChg += {this, &MapAssistData::OnCrossServerOrSceneStateChg};
  Facade::Localize::OnLangChanged += {this, &MapAssistData::OnLangChanged};
}

void MapAssistData::Dispose() {
  ClearBookMarkData();
  ClearAlncData();
  Facade::CrossServer::OnCrossServerOrSceneStateChg -= {this, &MapAssistData::OnCrossServerOrSceneStateChg};
  Facade::Localize::OnLangChanged -= {this, &MapAssistData::OnLangChanged};
}

void MapAssistData::OnLangChanged() {
  for (const Shelf* shelf : {&book_, &alliance_})
    for (MapMarkInfo* mark : shelf->all) mark->Localize();
}

void MapAssistData::Clear(int clearMode) {
  ClearBookMarkData();
  ClearAlncData();
  // Other clear modes keep both values, though the marks themselves are gone.
  if (clearMode == ClearMode::ForLogin) LastUseTime = CurMoveCityVersion = 0;  // another alliance's
  MapMainFix::MapAssistClear();
}

void MapAssistData::ClearMarks(eMapMarkType type) {
  // An empty shelf, or a scene without layers, gets no delete-all event.
  const bool announce = !ShelfOf(type).all.empty() && Velkin::BigSceneFx::LayerSystem::Inst().LayerCount() > 0;
  // Notes which marks the delete-all event covers. That event is raised while they are still in
  // the store, so listeners can look them up.
  const Marks told = ShelfOf(type).all;
  if (announce) (type == AlncMark ? Events::OnAlncMarkDeleteAll : Events::OnBookMarkDeleteAll)();
  // Whoever heard of that may have added some.
  const Shelf cleared = std::exchange(ShelfOf(type), {});
  // The store is already empty here, but `cleared` keeps the marks alive until the end. If A and B
  // were told and a listener added C meanwhile, only C gets a delete event of its own.
  for (const auto& [key, mark] : cleared.byId)
    if (!std::ranges::count(told, mark.get())) (type == AlncMark ? Events::OnAlncMarkDelete : Events::OnBookMarkDelete)(key);
  if (type != AlncMark) return;
  MapAssistMod::Inst().CalcAlncMarkRedPoint();
  if (announce) Events::OnAlncMarkUIDeleteAll();
}

void MapAssistData::Recv(const Message::SCMapMarker& message) {
  if (!message.HasOptType()) return;
  const eMapMarkType type = message.Alliance() ? AlncMark : BookMark;
  if (message.OptType() == All) RecvAll(type, message);
  else if (message.OptType() == Update || message.OptType() == Add) RecvOne(type, message);
  else if (message.OptType() == Delete) RecvDelete(type, message);
  // Applies to each operation, and comes last, so listeners called above still read the previous
  // time.
  if (message.HasLastMusterTime()) LastUseTime = message.LastMusterTime();
}

// Another mark on the same spot takes its place.
void MapAssistData::Shelf::Unplace(const MapMarkInfo* mark) {
  // Needs the position under which the mark was placed, so it must run before the mark receives a
  // new one.
  const int32_t key = GetMarkKey(mark->Pos);
  auto placed = byPos.find(key);
  if (placed == byPos.end() || placed->second != mark) return;
  byPos.erase(placed);
  // Later entries overwrite earlier ones: with A, B and C on one spot, taking C away leaves B
  // placed.
  for (MapMarkInfo* other : all)
    if (other != mark && GetMarkKey(other->Pos) == key) byPos[key] = other;
}

MapMarkInfo& MapAssistData::Put(eMapMarkType type, int64_t key, const Message::MapMarkerMsg& marker, bool shown) {
  Shelf& shelf = ShelfOf(type);
  // An unknown key creates an empty slot, which the null check then fills. A known mark is updated
  // in place, so pointers to it stay valid.
  auto& mark = shelf.byId[key];
  if (mark) {
    shelf.Unplace(mark.get());
  } else {
    mark = std::make_unique<MapMarkInfo>(key, type);
    shelf.all.push_back(mark.get());
    if (shown) shelf.shown.push_back(mark.get());
  }
  mark->Recv(marker);
  // The mark takes the spot even if another one holds it.
  return *(shelf.byPos[GetMarkKey(mark->Pos)] = mark.get());
}

void MapAssistData::RecvAll(eMapMarkType type, const Message::SCMapMarker& message) {
  ClearMarks(type);
  // Set before the loop, which compares each marker's map with it to decide what is shown.
  CurrentMapConfigId = PlayerBaseDataMain::Inst().MapConfID;
  CurrentServerId = PlayerBaseDataMain::Inst().CurrentServerID();
  for (const auto* marker : message.MarkersList())
    Put(type, KeyOf(type, *marker), *marker, marker->MapConfId() == CurrentMapConfigId);
  // Done before the events, so their listeners read the new version.
  UpdateCurMoveCityVersion();
  if (type == BookMark) return Events::OnAllBookMarkInit();
  Events::OnAllAlncMarkInit();
  MapAssistMod::Inst().CalcAlncMarkRedPoint();
}

void MapAssistData::RecvOne(eMapMarkType type, const Message::SCMapMarker& message) {
  if (message.MarkersList().size() != 1) return;
  const auto& marker = *message.MarkersList()[0];
  const int64_t key = KeyOf(type, marker);
  const bool isNew = !GetMarkInfoByMarkID(key, type);
  // An Update for an unknown mark is dropped, while an Add for a known one just updates it.
  if (isNew && message.OptType() == Update) return;
  MapMarkInfo& mark = Put(type, key, marker, true);
  const auto& player = PlayerBaseDataMain::Inst();
  // Read now: a listener may clear the store.
  const int32_t cfgId = mark.CfgId, x = host::Truncate(mark.Pos.x), y = host::Truncate(mark.Pos.y);
  // Worked out before NewMark, which can raise the red point event; the mark is not touched after
  // that call.
  const bool onThisMap = mark.MapConfId == player.MapConfID;

  if (type == BookMark) {
    if (isNew) {
      TipsMod::Inst().ShowTips(kTipAdded);
      MapMainFix::UIMarkPopupLogicPlayMarkEffect();
    }
    Events::OnBookMarkChanged(key);
  } else {
    mark.NewMark(true);
    // An alliance mark of another map is stored and marked as new, but raises no change event.
    if (onThisMap) Events::OnAlncMarkChanged(key);
  }
  UpdateCurMoveCityVersion();
  if (type == AlncMark && message.PlayerId() == player.PlayerId)
    MapMainFix::Ask(MapMainFix::MapAssistBroadcastMsgForMark, cfgId, x, y);
}

void MapAssistData::RecvDelete(eMapMarkType type, const Message::SCMapMarker& message) {
  if (message.MarkersList() && message.MarkersList().empty())
    return VlkGame::D::Error("RemoveBookMark Msg Data Error!! msg.MarkersList == 0");
  const int64_t key = KeyOf(type, message);
  Shelf& shelf = ShelfOf(type);
  // The extracted node owns the mark until the function returns, so its position can still be read
  // while the bare pointers are removed.
  const auto removed = shelf.byId.extract(key);
  if (!removed) return;
  shelf.Unplace(removed.mapped().get());
  std::erase(shelf.all, removed.mapped().get());
  std::erase(shelf.shown, removed.mapped().get());
  if (type == BookMark) {
    Events::OnBookMarkDelete(key);
    TipsMod::Inst().ShowTips(kTipRemoved);
  } else {
    MapAssistMod::Inst().CalcAlncMarkRedPoint();
    if (message.PlayerId() == PlayerBaseDataMain::Inst().PlayerId) TipsMod::Inst().ShowTips(kTipAllianceRemoved);
    Events::OnAlncMarkDelete(key);
  }
}

MapMarkInfo* MapAssistData::MusterMark() const {
  // Searches all maps, not just the shown one, and takes the first match in order of arrival.
  return First(alliance_.all, [](MapMarkInfo* mark) { return mark->Config() && mark->Config()->isAlncTerritory; });
}

void MapAssistData::UpdateCurMoveCityVersion() {
  // Without a muster mark the last known version stays.
  if (const MapMarkInfo* mark = MusterMark()) CurMoveCityVersion = mark->Version;
}

void MapAssistData::UpdateCurentCanshowMarkInfos() {
  OnCrossServerOrSceneStateChg(PlayerBaseDataMain::Inst().CurrentServerID(), PlayerBaseDataMain::Inst().MapConfID, 0);
}

void MapAssistData::OnCrossServerOrSceneStateChg(int32_t serverId, const std::string& mapConfId, int32_t) {
  for (Shelf* shelf : {&alliance_, &book_}) {
    // Starts again from all marks, so those hidden by an earlier switch come back when their map
    // and server match.
    shelf->shown = shelf->all;
    std::erase_if(shelf->shown, [&](MapMarkInfo* mark) { return mark->MapConfId != mapConfId || mark->ServerId != serverId; });
  }
}

MapMarkInfo* MapAssistData::GetMarkInfo(const host::Vec3& pos, eMapMarkType type, int64_t& markId) const {
  // None is ruled out first, because ShelfOf would answer it with the bookmarks.
  MapMarkInfo* found = type == None ? nullptr : First(ShelfOf(type).shown, [&](MapMarkInfo* mark) { return mark->CheckPos(pos); });
  markId = found ? found->MarkerId : -1;
  return found;
}

MapMarkInfo* MapAssistData::GetMarkInfoConfigID(int32_t configID, eMapMarkType type) const {
  return type == None ? nullptr : First(ShelfOf(type).shown, [&](MapMarkInfo* mark) { return mark->CfgId == configID; });
}

MapMarkInfo* MapAssistData::GetMarkInfoByMarkID(int64_t markId, eMapMarkType type) const {
  // For alliance marks the id must be the combined key from GenID, not the bare MarkerId.
  const MarksById& marks = ShelfOf(type).byId;
  auto found = marks.find(markId);
  return type == None || found == marks.end() ? nullptr : found->second.get();
}

}  // namespace SlgGame
