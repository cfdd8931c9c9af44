/*
 * Loads the route lines of other players' marches, refuses those that aren't wanted, and hides a
 * line while its march draws the same way. LoadData takes the message in and LoadLine stores the
 * parts it holds; a new path raises the route version, and new view cells drop the node so that
 * CreateNode can place the next one there. The march and its line find each other by id. Before
 * the line hides it takes over the march's alliances, so that it has the right colour when
 * TakeOverFromItsMarch shows it again.
 */
#include "worldmap/objects/kinds/march/MapMarchline.h"

#include "battle/frames/ArmyGroup.h"
#include "battle/frames/BattleCodes.h"
#include "engine/core/D.h"
#include "facade/Battle.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "render/quality/QualityMod.h"
#include "worldmap/objects/MapKinds.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/display/layers/MapObjectLayerHandler.h"
#include "worldmap/objects/kinds/march/MapCommonMarchContent.h"
#include "worldmap/objects/kinds/march/MapMarchlineContent.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/sync/MapObjMgrMod.h"

namespace SlgGame {

using LineHandler = MapObjectLayerHandler<MapMarchline, MapMarchlineContent>;
MAP_KIND(MarchLine, MapMarchline, LineHandler);

namespace {
// Picks the lines that are kept beyond the limit: those against the player himself, and those
// against his alliance. Of the latter, alliance invaders don't count, nor do marches on monsters
// at the low quality level.
bool ConcernsPlayer(const Message::MapObjectMarchLine& line) {
  auto& me = PlayerBaseDataMain::Inst();
  if (line.TargetObjId() == me.PlayerId) return true;
  const bool spared =
      QualityMod::Inst().Level() == QualityLevel::Low && MapObjRule::ToClientObjType(line.TargetObjId()) == eMapObjType::Monster;
  // An id of 0 means no alliance. Without this test a player who has none would match each target
  // that has none, as 0 equals 0.
  return line.TarAlncId() != 0 && line.TarAlncId() == me.AllianceId &&
         line.MarchType() != int32_t(Message::HMarchType::HM_ALNCINVADER) && !spared;
}
}  // namespace

// The relation component is built with the player info, so that member has to be declared, and
// thereby initialised, first.
MapMarchline::MapMarchline()
    : _playerInfoData(AddComponent<MapObjPlayerInfoComponent>()),
      _marchLineData(AddComponent<MapObjMarchLineComponent>()),
      _relationData(AddComponent(std::make_unique<MapObjRelationComponent>(this, _playerInfoData))) {}

MapMarchlineContent* MapMarchline::Content() const { return dynamic_cast<MapMarchlineContent*>(baseContent); }

bool MapMarchline::LoadData(const Message::MapObject& msg) {
  MapSingle::LoadData(msg);
  if (auto* line = msg.MarchLine()) {
    if (MapObjMgrMod::Inst().GetAllMapObjCountByType<MapMarchline>() > MapUtils::GetShowMarchLineCount() && !ConcernsPlayer(*line))
      return false;
    LoadLine(*line);
  }
  // Asked only now, because the owner is known once LoadLine has passed the message to the player
  // info.
  if (IsMy()) {
    VlkGame::D::Error("非法数据 Owner MarchLine !");
    return false;
  }
  // While a battle on the big map is watched, a line that ends less than 1 unit from the watched
  // army is forced to show. This needs the path that was loaded above.
  if (MapMainFix::Ask(Facade::HBattle::GetBattleReportType) == EBattleReportType::BigMapWatch)
    if (const ArmyGroup* watched = MapMainFix::Ask(Facade::HBattle::GetCurrentWatchBattleArmyInfo))
      if (glm::distance(watched->ScenePos, MarchEndPoint()) < 1) ForceVisible(true);
  return true;
}

// Takes only the fields that the message has, so a partial update leaves the others as they were.
void MapMarchline::LoadLine(const Message::MapObjectMarchLine& line) {
  if (line.HasMarchObjId()) _marchLineData->MarchObjId(line.MarchObjId());
  if (line.HasMarchType()) _marchLineData->MarchType(Message::HMarchType(line.MarchType()));
  _playerInfoData->RecvHMarchLine(line);
  if (line.HasTargetObjId()) {
    _marchLineData->TargetObjId(line.TargetObjId());
    _targetData->ObjId(line.TargetObjId());
  }
  if (line.HasTarAlncId()) _targetData->AllianceId(line.TarAlncId());
  std::vector<host::Vec3> path, cells;
  for (auto* point : line.PathPointList()) path.push_back(MapUtils::MsgMapPosToClientPosV3(point));
  for (int32_t cell : line.ViewIdList()) cells.push_back(MapUtils::ServerViewID2WorldPos(cell));
  // The exchange stores the new path and returns the old one for the comparison. An empty path
  // isn't stored, and an equal one leaves the version alone.
  if (!path.empty() && path != std::exchange(_marchLineData->Path, path))
    _routePathData->RouteVersion(_routePathData->RouteVersion() + 1);
  if (!cells.empty() && cells != std::exchange(_marchLineData->ViewIdPos, cells)) RemoveNode(false);  // the next lies in these
  HideBehindItsMarch();
}

// For a line that comes, or changes, after its march.
void MapMarchline::HideBehindItsMarch() {
  auto* march = MapObjMgrMod::Inst().GetMapObj<MapCommonMarch>(_marchLineData->MarchObjId());
  // The march must name this very line; one that names another doesn't hide it.
  auto* content = march && march->MarchLineObjId() == id ? march->Content() : nullptr;
  if (!content || content->ViewFSM->CurrentStateType() != EObjectViewStateType::Model) return;
  if (content->ResProxy->IsLineLoading()) return;  // or its way would blink
  SynMapMarchInfo(march->AllianceId(), march->TargetAllianceId());
  ForceInVisible(true);
  if (Content()) Content()->ResProxy->ReleaseLine();  // now, as both are drawn otherwise until it is culled
}

void MapMarchline::OnRefreshEvent(uint64_t& mask) {
  _relationData->OnRefreshEvent(mask);
  _routePathData->OnRefreshEvent(mask);
}

void MapMarchline::CreateNode() {
  // Does nothing where a node exists already, or before there is a layer handler.
  if (!node && LineHandler::Inst)
    LineHandler::Inst->CreateMarchlineNodeContent(this, _marchLineData->ViewIdPos, false, MapUtils::ServerViewRadius,
                                                  DataSerialNum());
}

void MapMarchline::RemoveNode(bool destroyed) {
  if (Kind.RemoveNode(*this)) MapSingle::RemoveNode(destroyed);
}

void MapMarchline::SynMapMarchInfo(int64_t selfAlncId, int64_t targetAlncId) {
  if (selfAlncId == AllianceId() && targetAlncId == TargetAllianceId()) return;
  _playerInfoData->AllianceInfo->AllianceId(selfAlncId);
  _targetData->AllianceId(targetAlncId);
  Redraw();
}

// One that is hidden behind its march is drawn anew when it shows again.
void MapMarchline::Redraw() {
  if (auto* content = Content(); content && content->IsShowing()) content->ResProxy->RefreshLine(this);
}

void MapMarchline::TakeOverFromItsMarch() {
  // Unhidden first, because Redraw passes over a line that isn't showing.
  ForceInVisible(false);
  Redraw();
}

}  // namespace SlgGame
