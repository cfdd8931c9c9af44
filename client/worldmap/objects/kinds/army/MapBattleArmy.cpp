/*
 * Keeps one battle unit in step with the battle's messages and maps its place on the battlefield
 * to the world map. Positions arrive measured from the field's corner; until SetBattlePosition
 * gives a scale they are stored raw, and afterwards Place scales and turns them. LoadData
 * therefore comes first, then the side, then SetBattlePosition, and after that routes can be set.
 * Unit data lives in battleunitInfo, while position and route stay in the components shared with
 * other teams.
 */
#include "worldmap/objects/kinds/army/MapBattleArmy.h"

#include "battle/FightConst.h"
#include "battle/UnitKinds.h"
#include "config/tables/TableUnit_General.h"
#include "facade/Battle.h"
#include "host/base/Numbers.h"
#include "messages/game/basics.h"
#include "messages/game/hero_battle.h"
#include "worldmap/objects/kinds/army/MapBattleArmyContent.h"

using host::Vec3;

namespace SlgGame {

MapBattleArmy::MapBattleArmy() : battleunitInfo(AddComponent<MapObjBattleUnitInfoComponent>()) {
  _armySoldierData->IsBattleArmy = _routePathData->IsBattlePath = true;
}

MapBattleArmyContent* MapBattleArmy::Content() const { return dynamic_cast<MapBattleArmyContent*>(baseContent); }

bool MapBattleArmy::LoadData(const Message::HBattleUnit& msg) {
  // A unit without a row is refused before anything has been changed.
  auto* row = TableMain::TableUnit_General::Get(msg.UnitId());
  if (!row) return false;
  // Once the field is set, a cannon stays on the spot that SetBattlePosition chose. This is asked
  // before SetUnitId, so it goes by the unit loaded earlier.
  const bool keepsItsSpot = IsCannon() && _routePathData->BattleScale > 0;
  if (msg.Pos() && !keepsItsSpot) UpdatePosition(*msg.Pos());
  auto minors = msg.MinorsList();
  auto mecha = std::ranges::find_if(minors, [](auto* minor) { return minor->BatMecha() && minor->BatMecha()->IsMainMecha() == 1; });
  if (mecha != minors.end()) battleunitInfo->SetHBatMecha((*mecha)->BatMecha());
  auto giant = std::ranges::find_if(minors, [](auto* minor) { return minor->BatGiant() && minor->BatGiant()->IsMainGaint() == 1; });
  if (giant != minors.end()) battleunitInfo->SetHBatGiant((*giant)->BatGiant());

  // Needs the main mecha stored above; a message without one leaves the earlier mecha in use.
  _armySoldierData->SetUnitInfos(row, battleunitInfo->HBattleMechaInfo());
  battleunitInfo->SetUnitId(msg.UnitId(), FightShared::EUnitType::Soldier);
  if (msg.HasTotal()) battleunitInfo->TotalCount(msg.Total());
  if (msg.HasAlive()) battleunitInfo->AliveCount(msg.Alive());
  if (!msg.CannonShowSkillList().empty()) UpdateCannonSkillInfo(msg.CannonShowSkillList());
  return true;
}

void MapBattleArmy::GenDetailedUnitInfo(const Message::HBattleUnit* msg, int64_t ownerPlayerId) {
  if (msg) battleunitInfo->SetDetailedUnitInfo(msg->MinorsList(), ownerPlayerId);
}

void MapBattleArmy::Place(const Vec3& onField) {
  const auto& field = *_routePathData;
  // The height of onField is ignored. With the corner at x 100, z 200 and scale 0.1, a place at x
  // 30, z 40 lands on x 103, z 204 before turning.
  const Vec3 corner = WorldPosition(field.BattlePosition), unturned = corner + Vec3(onField.x, 0, onField.z) * field.BattleScale;
  _positionData->SetPos(field.TurnedWithField(unturned));
}

void MapBattleArmy::UpdatePosition(ServerPos pos) {
  if (_routePathData->BattleScale > 0) Place(WorldPosition(pos));
  else _positionData->SetPos(pos);
}

void MapBattleArmy::SetBattlePosition(ServerPos battlePosition, float scale, float rotateAngle) {
  auto& field = *_routePathData;
  field.BattlePosition = battlePosition;
  field.BattleScale = scale;
  field.BattleRotateAngle = rotateAngle;
  // The centre of the field: a width of 100 at scale 0.2 puts it 10 from the corner. It must be
  // set before Place turns anything.
  field.BattleWorldPosition =
      WorldPosition(battlePosition) + Vec3(FightConst::BattleFieldWidth, 0, FightConst::BattleFieldLength) * 0.5f * scale;
  field.BattleWorldPosition.y = 0;

  // The hook is a pointer that may be unset, which counts as not mirrored.
  const bool mirrored = Facade::BattleReportAOT::GetIsMirrorRecord && Facade::BattleReportAOT::GetIsMirrorRecord();
  // True for an attacker in a normal fight or a defender in a mirrored one. At a rotation of 30,
  // that side faces 30 and the other 210.
  const bool nearSide = IsAtk() != mirrored;
  float facing = rotateAngle + (nearSide ? 0 : 180);
  if (IsCannon()) {
    const auto& spot = nearSide ? FightConst::CannonMsgPosAtk : FightConst::CannonMsgPosDef;
    Place(WorldPosition(spot ? ServerPos(*spot) : ServerPos()));
    facing += float(IsAtk() ? FightConst::BigGunRotationAtk : FightConst::BigGunRotationDef);
  } else {
    // Position still holds the raw place that LoadData stored while the scale was 0. Calling this
    // again would map a place that is already mapped.
    Place(Position());
  }
  _positionData->Direction(host::Truncate(facing));
}

void MapBattleArmy::SetRoutePath(MapObjRoutePathComponent::Points path) {
  if (path.empty()) return;
  auto& route = *_routePathData;
  // Jumps to the first point and restarts time and index from 0, so the new route does not
  // continue the old one. An empty path leaves the current route running.
  _positionData->SetPos(route.OnBattleField(*path[0]));
  // Distances shrink with the field, so scaling the speed too keeps the travel time: at scale 0.5
  // both are halved.
  route.Speed(FightConst::BattleArmyMoveSpeed * route.BattleScale);
  route.SyncPosTimeMS(0);
  route.SyncRouteIndex(0);
  route.RouteVersion(route.RouteVersion() + 1);
  route.SetRouteList(*this, path, {}, SyncPosition(), MarchState());
}

float MapBattleArmy::FieldScale(float onTheMap) {
  return Facade::BattleReportAOT::IsInPlayReport && Facade::BattleReportAOT::IsInPlayReport() ? 1 : onTheMap;
}

// Without a unit row the offset is 0.
Vec3 MapBattleArmy::HeadUIInfoUIOffset() const {
  return {0, GetUnitGeneral() ? GetUnitGeneral()->LifeBarHeight * FieldScale(FightConst::BattleFieldMappingScale) : 0, 0};
}

bool MapBattleArmy::IsMecha() const { return IsMechaUnit(GetUnitGeneral()); }
bool MapBattleArmy::IsMonster() const { return IsMonsterUnit(GetUnitGeneral()); }
bool MapBattleArmy::IsCannon() const { return IsCannonUnit(GetUnitGeneral()); }

void MapBattleArmy::OnRefreshEvent(uint64_t& mask) {
  MapTeam::OnRefreshEvent(mask);
  battleunitInfo->OnRefreshEvent(mask);
  AnnounceOwn(mask);
}

void MapBattleArmy::RemoveNode(bool destroyed) {
  if (Kind.RemoveNode(*this)) MapTeam::RemoveNode(destroyed);
}

void MapBattleArmy::Clear() {
  ArmyTeam::Clear();
  DamageRoundId = LastRoundDamageCount = 0;
  EndBuffEffects();
}

void MapBattleArmy::EndBuffEffects() {
  // The list holds plain pointers, so each effect must be released before the list is cleared.
  for (SkillEffectInfo* effect : CurrentBuffEffect) Facade::HBattle::ReleaseSkillEffectInfo(effect);
  CurrentBuffEffect.clear();
}

}  // namespace SlgGame
