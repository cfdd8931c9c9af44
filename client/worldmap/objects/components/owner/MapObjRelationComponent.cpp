/*
 * Sorts an object into own, ally, enemy or other and derives a colour from that. A refresh first
 * updates the bound player or alliance component, then judges again, and adds a bit to the mask
 * only if the result is new. The checks run from the closest relation outwards, so hostility is
 * asked only of marches that are neither own nor allied.
 */
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"

#include "facade/MapObjects.h"
#include "game/GameState.h"
#include "worldmap/objects/components/moving/MapObjTargetComponent.h"
#include "worldmap/objects/components/owner/MapObjPlayerInfoComponent.h"
#include "worldmap/objects/constants/GameConst.h"
#include "worldmap/objects/kinds/castle/MapCastle.h"
#include "worldmap/objects/model/ObjectDataBase.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"
#include "worldmap/objects/player/PlayerMarchData.h"

namespace SlgGame {

namespace {
constexpr int32_t IronBloodMap = 4;

// True if the march aims at the own castle, at a mine for which the player has an army, at one of
// the player's marches, or at something of the own alliance.
bool GoesAtUs(const MapObjTargetComponent& aim) {
  auto& me = PlayerBaseDataMain::Inst();
  const int64_t target = aim.ObjId();
  if (MapCastle::MyCastle && target == MapCastle::MyCastle->id) return true;
  auto& mine = PlayerMarchData::Inst();
  if (MapCastle::MyCastle && MapObjRule::ToClientObjType(target) == eMapObjType::ResMine && mine.GetArmyByTargetId(target))
    return true;
  if (mine.Get(target)) return true;
  return me.AllianceId >= 1 && me.AllianceId == aim.AllianceId();
}

bool IsHostile(const ObjectDataBase& march) {
  auto* aim = march.GetComponent<MapObjTargetComponent>();
  auto& me = PlayerBaseDataMain::Inst();
  // One reason is enough: a march with player 0 and alliance 0 is still hostile if it aims at the
  // own castle. The scene check comes last and makes any march that gets here hostile during a
  // LeagueDuel.
  return (march.PlayerId() >= 1 && me.IsEnemyPlayer(march.PlayerId())) || (aim && GoesAtUs(*aim)) ||
         (march.AllianceId() >= 1 && me.IsEnemyAlliance(march.AllianceId())) || GameState::SceneState() == ESceneState::LeagueDuel;
}

std::string_view ColorOf(eRelationType relation) {
  switch (relation) {
    case eRelationType::My: return GameConst::UI3DHEAD_GREEN;
    case eRelationType::Ally: return GameConst::UI3DHEAD_BLUE;
    case eRelationType::Enemy: return GameConst::UI3DHEAD_RED;
    default: return GameConst::UI3DHEAD_WHITE;
  }
}
}  // namespace

MapObjRelationComponent::MapObjRelationComponent(ObjectDataBase* owner, MapObjPlayerInfoComponent* playerInfo)
    : MapObjRelationComponent(owner, playerInfo->AllianceInfo) {
  // Set in the body because a delegating constructor can have no other initializers. The
  // playerInfo must not be null, as its AllianceInfo is read above.
  PlayerInfo = playerInfo;
}

MapObjRelationComponent::MapObjRelationComponent(ObjectDataBase* owner, MapObjAllianceInfoComponent* allianceInfo)
    : IMapObjDataComponent(owner), AllianceInfo(allianceInfo) {
  MapObjRelationComponent::Clear();
}

bool MapObjRelationComponent::IsMy() const { return PlayerInfo && PlayerInfo->IsMy(); }
bool MapObjRelationComponent::IsMyAlliance() const { return AllianceInfo && AllianceInfo->IsMyAlliance(); }

eRelationType MapObjRelationComponent::Judge() const {
  if (IsMy()) return eRelationType::My;
  if (IsMyAlliance()) return eRelationType::Ally;
  // The typeid test matches MapCastle itself but no class derived from it, so the dynamic_cast
  // below cannot give null. GetPlayerType is tested as well, since it may be unset.
  if (PlayerInfo && PlayerInfo->MapType == IronBloodMap && typeid(*Owner) == typeid(MapCastle) && Facade::IronBlood::GetPlayerType)
    return Facade::IronBlood::GetPlayerType(dynamic_cast<MapCastle*>(Owner));
  const bool marches = Owner->ObjType() == eMapObjType::March || Owner->ObjType() == eMapObjType::MarchLine;
  return marches && IsHostile(*Owner) ? eRelationType::Enemy : eRelationType::Other;
}

bool MapObjRelationComponent::RefreshRelation() {
  // Store gets no bit here; OnRefreshEvent turns the returned true into one, and a direct caller
  // has to pass the change on himself.
  if (!Store(RelationType, Judge())) return false;
  RelationColorStr = ColorOf(RelationType);
  // The string has no "#" of its own. If it cannot be parsed, the colour has all four channels 0,
  // which is fully transparent.
  RelationColor = host::ToColor(host::ParseColor("#" + RelationColorStr).value_or(host::Color32{0, 0, 0, 0}));
  return true;
}

void MapObjRelationComponent::Clear() {
  // None differs from all that Judge itself decides, so the first refresh after a clear counts as
  // a change even for a stranger. The bound components stay bound.
  RelationType = eRelationType::None;
  RelationColor = {};
  RelationColorStr = GameConst::UI3DHEAD_WHITE;
  RelationStateBgImg = "main_zhuangtai_bg_5.png";
}

void MapObjRelationComponent::OnRefreshEvent(uint64_t& mask) {
  // The player component refreshes its alliance component itself, hence the else: doing both would
  // refresh the alliance twice.
  if (PlayerInfo) PlayerInfo->OnRefreshEvent(mask);
  else if (AllianceInfo) AllianceInfo->OnRefreshEvent(mask);
  else return;
  if (RefreshRelation()) mask |= Bit::RelationChanged;
}

}  // namespace SlgGame
