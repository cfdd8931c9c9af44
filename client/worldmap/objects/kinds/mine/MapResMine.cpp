/*
 * Keeps a resource mine on the map in step with the server and works out, between updates, how far
 * its gathering has come. LoadData passes the mine's part of a record to LoadMine, which fills the
 * components and the manager's index from army to mine. The counting methods then start from the
 * last synced amounts and add speed times elapsed time, so nothing here ticks or stores a running
 * total.
 */
#include "worldmap/objects/kinds/mine/MapResMine.h"

#include "config/ZarnGameConfigExtend.h"
#include "config/tables/TableArsenal_Gather.h"
#include "config/tables/TableMap_Resource.h"
#include "config/tables/TableResource_Icon.h"
#include "engine/core/D.h"
#include "facade/MapObjects.h"
#include "game/TimeMod.h"
#include "host/base/Numbers.h"
#include "localization/Lang.h"
#include "util/CommonUtil.h"
#include "util/math/MathUtil.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/kinds/mine/MapResMineContent.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/player/PlayerMarchData.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using host::Truncate;

MapResMine::MapResMine()
    : MapBuildBattle(Kind),
      _playerInfoData(AddComponent<MapObjPlayerInfoComponent>()),
      _mineInfoData(AddComponent<MapObjMineInfoComponent>()),
      _bountyBasices(AddComponent<MapBountyBasicesComponent>()) {
  // The relation component is built on the player info, so it has to be added after the
  // initialiser list has made that one.
  AddComponent(std::make_unique<MapObjRelationComponent>(this, _playerInfoData));
}

// Null when there is no content or it is of another type, so callers test it as ShowBoomEffect
// does.
MapResMineContent* MapResMine::Content() const { return dynamic_cast<MapResMineContent*>(baseContent); }
int32_t MapResMine::Level() const { return MapResTb() ? MapResTb()->ResourceLevel : 0; }
bool MapResMine::BountyIsMy() const { return BountyOwnerId() == PlayerBaseDataMain::Inst().PlayerId; }
MapSingle* MapResMine::MineMarchInBuild() const { return IsMy() ? PlayerMarchData::Inst().Get(MarchObjId()) : nullptr; }

// The mine's own icon config wins, then the map config's gather icon; with neither the result is
// empty.
std::string MapResMine::ResourceIcon() const {
  if (_mineInfoData->ResourceIconCfg) return _mineInfoData->ResourceIconCfg->ResourceIcon;
  return MapConfTb() ? std::string(MapConfTb()->build_gather_icon) : "";
}

// The army id is compared before LoadMine overwrites it, since afterwards a change of gatherer
// could no longer be seen. An invalid resource id ends the load with false, before the battle
// march is read.
bool MapResMine::LoadData(const Message::MapObject& msg) {
  // A fight ends with its gatherer, but the record may tell of one of the next.
  if (msg.Mine() && msg.Mine()->HasMarchObjId() && msg.Mine()->MarchObjId() != MarchObjId()) SetInBattle(false);
  MapBuildBattle::LoadData(msg);
  if (msg.ObjHeader() && msg.ObjHeader()->BountyHead()) _bountyBasices->LoadOwner(*msg.ObjHeader()->BountyHead());
  if (msg.Mine() && !LoadMine(*msg.Mine())) return false;
  return LoadDataBattleMarch(msg);
}

// Applies a partial record: a field the message lacks keeps its former value. The list of marches
// is the exception, as it is rebuilt each time and a record without marches empties it.
bool MapResMine::LoadMine(const Message::MapObjectMine& mine) {
  MapObjMineInfoComponent& info = *_mineInfoData;
  if (mine.HasMineResId()) {
    // With a nonzero ConfType the resource id is passed as 0 and the type alone selects the
    // config. On failure nothing below is applied, so the counts and owner stay as they were.
    if (!info.SetResId(mine.ConfType() != 0 ? 0 : mine.MineResId(), mine.ConfType()))
      return VlkGame::D::Error("[MapResMine.LoadData] invalid MineResId={0}", mine.MineResId()), false;
    TakeModel(info.ModelMapCfg);
  }
  if (mine.HasMineRemainCnt()) info.RemainCount(mine.MineRemainCnt());
  if (mine.HasCurrentCollCnt()) info.CurrentCollectCount(mine.CurrentCollCnt());
  if (mine.HasMarchLoad()) info.MarchSurplusLoad = mine.MarchLoad();
  if (mine.HasSyncTime()) info.SyncCurrentServerTime(mine.SyncTime());
  if (mine.HasGatherSpeed()) info.GatherSpeed = mine.GatherSpeed();
  if (mine.HasExpireTime()) info.ExpireTime = mine.ExpireTime();
  if (mine.HasPlayerId()) _playerInfoData->PlayerId(mine.PlayerId());
  if (mine.HasPlayerName()) _playerInfoData->PlayerName(mine.PlayerName());
  if (mine.HasAllianceId()) _playerInfoData->AllianceInfo->AllianceId(mine.AllianceId());
  if (mine.HasAllianceNike()) _playerInfoData->AllianceInfo->AllianceNick(mine.AllianceNike());
  if (mine.HasAllianceName()) _playerInfoData->AllianceInfo->AllianceName(mine.AllianceName());

  if (mine.HasMarchObjId() && mine.MarchObjId() != MarchObjId()) {
    // The index must change before the new id is stored, because MarchStillHere looks up the old
    // one.
    MapObjMgrMod::Inst().AddOrRemoveResMine(MarchStillHere(), mine.MarchObjId(), this);
    info.MarchObjId(mine.MarchObjId());
    // Put off by a frame, so the tips are refreshed after the rest of this record has been
    // applied.
    if (Facade::ResMine::OnRefreshTips) Steps.NextFrame([this] { Facade::ResMine::OnRefreshTips(this); });
  }
  if (const auto* city = mine.CityInfo()) {
    info.OwnerAllianceId = city->AllianceId();
    info.OwnerAllianceNick = city->AllianceNick();
  }
  info.SimpleMarchInfoList.clear();
  for (const Message::SimpleMarchInfo* march : mine.SimpleMarchListList())
    info.SimpleMarchInfoList.push_back(Message::Copy(*march));
  return true;
}

// Gives the army id only while the index still maps that army to this mine, else 0. If army 7
// moved on and the next mine's record came first, the index already names that mine, and this one
// must not remove the entry.
int64_t MapResMine::MarchStillHere() const {
  return MapObjMgrMod::Inst().GetResMineByArmyId(MarchObjId()) == this ? MarchObjId() : 0;
}

void MapResMine::OnRemove() {
  MapBuildBattle::OnRemove();
  MapObjMgrMod::Inst().AddOrRemoveResMine(MarchStillHere(), 0, this);
}

void MapResMine::ShowBoomEffect(bool show) {
  if (MapResMineContent* content = Content()) content->ResProxy->ShowBeAttackedEffect(show);
}

// Speed times the seconds since the last sync, with its fraction kept; callers truncate it to
// whole units.
double MapResMine::GatheredSinceSync() const {
  return double(GatherSpeed()) * (double(TimeMod::Inst().GetServerTime()) - _mineInfoData->SyncCurrentServerTime());
}

// Takes the time in milliseconds, so parts of a second count too. With 1000 left, speed 2.5 and
// 10.5 seconds gone, 26.25 is cut to 26 and 974 remain. Without a sync time, or when nobody is
// collecting, the synced count is returned unchanged.
int32_t MapResMine::CalcRemainCount() const {
  if (_mineInfoData->SyncCurrentServerTime() < 1 || !IsCollectingState()) return RemainCount();
  const double seconds = double(TimeMod::Inst().GetServerTimeMS()) / 1000 - _mineInfoData->SyncCurrentServerTime();
  return Truncate<int32_t>(std::max(0.0, RemainCount() - std::trunc(GatherSpeed() * seconds)));
}

int32_t MapResMine::GetCurrentCollectCount() const {
  if (_mineInfoData->SyncCurrentServerTime() < 1) return 0;
  return Truncate<int32_t>(_mineInfoData->CurrentCollectCount() + std::trunc(GatheredSinceSync()));
}

// Returns the share of the load collected and fills the three outputs, which stay 0 and empty
// before the first sync. Take a surplus load of 500 at weight 5, 1000 remaining, 20 already
// collected, speed 2 and ten seconds gone: the load is 100, collected 40, remain 980, time 30 and
// the result 0.4.
float MapResMine::CalcCollect(int32_t& remain, float& time, std::string& text, bool showCount, float loadCapacity) const {
  remain = 0;
  time = 0;
  text.clear();
  if (_mineInfoData->SyncCurrentServerTime() < 1) return 0;
  // A capacity of 0 asks for the resource's configured weight. Without a valid resource id it
  // stays 0, which makes the load and the result 0 as well.
  if (loadCapacity == 0 && ResId() <= 0) VlkGame::D::Error("Get _loadCapacity Error!!!");
  else if (loadCapacity == 0) loadCapacity = ZarnGameConfigExtend::GetResWeightConst(ResId(), id);

  // Treats division by zero as 0, which covers a missing weight, a speed of 0 and an empty load.
  auto over = [](double amount, double divisor) { return divisor == 0 ? 0 : amount / divisor; };
  const double gathered = GatheredSinceSync(), current = _mineInfoData->CurrentCollectCount();
  // The army takes no more than it can carry, nor more than the mine held: what remained at the
  // sync plus what was already collected.
  const double load = std::min(std::trunc(over(_mineInfoData->MarchSurplusLoad, loadCapacity)), RemainCount() + current);
  const double collected = std::trunc(gathered) + current;
  remain = Truncate<int32_t>(RemainCount() - std::trunc(gathered));
  time = float(over(load - gathered - current, GatherSpeed()));
  // Only the count in the text is held between 0 and the load; remain, time and the result go out
  // as computed.
  text = showCount ? Lang::Get("common_resmine_num",
                               CommonUtil::ParseNumView(Truncate<int64_t>(std::min(std::max(0.0, collected), load))),
                               CommonUtil::ParseNumView(Truncate<int64_t>(load)))
                   : CommonUtil::FormatRemainTime(Truncate<int64_t>(std::ceil(time)));
  return float(over(collected, load));
}

// Here nTime is the seconds since the last sync, the same span that GatheredSinceSync multiplies
// by the speed.
std::string MapResMine::GetDebugString(bool) const {
  const MapObjMineInfoComponent& info = *_mineInfoData;
  return Format("MapResMine id={0} version={1} position={2} MarchObjId={3} IsCollectingState={4},IsInFightingState={5}", id,
                version, Utils::MathUtil::Vector3ToString(Position()), MarchObjId(), IsCollectingState(), IsInFightingState()) +
         Format(" mineRemainCnt={0} currentCollCnt={1} gatherSpeed={2} syncTime={3} ", RemainCount(), info.CurrentCollectCount(),
                GatherSpeed(), info.SyncCurrentServerTime()) +
         Format("nTime={0} MarchSurplusLoad={1} _nRemainCnt={2} {3}",
                int64_t(TimeMod::Inst().GetServerTime()) - info.SyncCurrentServerTime(), info.MarchSurplusLoad, 0, "") +
         Format(" AllianceId={0}", AllianceId());
}

}  // namespace SlgGame
