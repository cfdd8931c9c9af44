/*
 * Holds the data side of a bounty: it merges server records into the object, picks its model and
 * clears everything when the object leaves. LoadData runs the base load first, then the head, then
 * the bounty part, and only with a bounty part does it choose a model and announce the object
 * through the facade. The fields live in MapBountyFields, so both ways out can reset them in a
 * single assignment.
 */
#include "worldmap/objects/kinds/bounty/MapBounty.h"

#include "config/tables/TableLodUIControl.h"
#include "config/tables/TableMercenary_Camp.h"
#include "facade/MapObjects.h"
#include "game/TimeMod.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/components/MapObjModelInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {

MapBounty::MapBounty() : MapBuildBattle(Kind) {
  // The player info component is added first because the relation component is built on the
  // pointer to it.
  AddComponent(std::make_unique<MapObjRelationComponent>(this, AddComponent<MapObjPlayerInfoComponent>()));
}

// Both times are widened to signed 64 bits before subtracting, so a passed end gives a negative
// number instead of wrapping: with _ProBar 1000, server time 990 gives 10 and 1005 gives -5. A
// stored 0 stays 0.
int64_t MapBounty::ProBar() const { return _ProBar ? int64_t(_ProBar) - int64_t(TimeMod::Inst().GetServerTime()) : 0; }
bool MapBounty::BountyIsMy() const { return OwnerPlayerId == PlayerBaseDataMain::Inst().PlayerId; }

bool MapBounty::LoadData(const Message::MapObject& msg) {
  MapBuildBattle::LoadData(msg);
  if (msg.ObjHeader() && msg.ObjHeader()->BountyHead()) LoadHead(*msg.ObjHeader()->BountyHead());
  if (!msg.Bounty()) return true;
  LoadBounty(*msg.Bounty());
  // A record that leaves the model out keeps the one that was told.
  ChooseModel(ModelId);
  // Comes after the fields and the model are set, so listeners see the object filled in. It is
  // raised for every record with a bounty part, not just the first.
  Facade::Bounty::CreateOrDelete(this, true);
  return true;
}

void MapBounty::LoadHead(const Message::BountyHeadMapObject& head) {
  if (head.HasOwnerName()) OwnerPlayerName = head.OwnerName();
  if (head.HasOwnerPlayerId()) OwnerPlayerId = head.OwnerPlayerId();
  if (head.HasBeTargetId()) TargetId = head.BeTargetId();
  if (head.HasBountyType()) bountyType_ = head.BountyType();
  if (head.HasBountyTabId()) bountyTableId_ = head.BountyTabId();
}

// Records are partial: a field that is absent keeps its earlier value, whereas a present 0
// overwrites it. That is how a ProBar of 0 ends the digging.
void MapBounty::LoadBounty(const Message::MapObjectBounty& bounty) {
  if (bounty.HasSubType()) eBountyType = EBountyType(bounty.SubType());
  if (bounty.HasTabId()) TaskTabId = bounty.TabId();
  if (bounty.HasModelId()) ModelId = bounty.ModelId();
  if (bounty.HasBountyId()) BountyId = bounty.BountyId();
  if (bounty.HasConfig()) Config = bounty.Config();
  if (bounty.HasEndTime()) EndTime = bounty.EndTime();
  if (bounty.HasProBar()) _ProBar = uint32_t(bounty.ProBar());
  if (bounty.HasName()) CastleName = bounty.Name();
  if (bounty.HasPower()) CastlePower = bounty.Power();
  if (bounty.HasKill()) CastleKillCount = bounty.Kill();
  if (bounty.HasCastleLv()) CastleLv = bounty.CastleLv();
  if (bounty.HasIcon()) CastleIcon = bounty.Icon();
  if (bounty.HasIconFrame()) CastleIconFrame = bounty.IconFrame();
  if (bounty.HasBanner()) {
    banner = bounty.Banner();
    _allianceFlagData.Recv(banner);
  }
}

void MapBounty::ChooseModel(int32_t modelId) {
  constexpr int32_t kCastleCamp = 2020, kCastleIcon = 43;
  const bool castle = eBountyType == EBountyType::Castle;
  // A castle uses a fixed camp row and takes modelId directly as its model; other types use
  // modelId as the row key and take the model from CampModelId. If that row is missing, the model
  // info is left untouched.
  cfgMerenaryCamp = TableMain::TableMercenary_Camp::Get(castle ? kCastleCamp : modelId);
  if (castle) {
    _modelInfoData->SetModel(modelId);
    _modelInfoData->LodUIControl = TableMain::TableLodUIControl::Get(kCastleIcon);
  } else if (cfgMerenaryCamp) {
    _modelInfoData->SetModel(cfgMerenaryCamp->CampModelId);
  }
}

void MapBounty::CreateNode() {
  NodeOptions options = Kind.node;
  // Ownership is read at this moment, so OwnerPlayerId has to be loaded before the node is
  // created.
  options.hideInWarFog = !BountyIsMy();
  Kind.CreateNode(*this, options);
}

void MapBounty::OnRemove() {
  // The base goes first, while the bounty's fields still hold their values.
  MapBuildBattle::OnRemove();
  Forget();
}

// One that had no node may go to the pool without OnRemove.
void MapBounty::Clear() {
  MapBuildBattle::Clear();
  Forget();
}

}  // namespace SlgGame
