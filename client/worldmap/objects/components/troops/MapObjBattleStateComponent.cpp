/*
 * Holds what the map shows of an object's fight: whether it is in battle, its heroes, power and
 * soldiers, and the name of the other side. The Rcv methods copy just the fields a record carries,
 * while the Set methods also put the change into the caller's mask. A change to anything the name
 * is made of raises fullNameDirty_, and the next OnRefreshEvent has NameParty rebuild it once for
 * all of them. FullName then turns a language key into text on reading.
 */
#include "worldmap/objects/components/troops/MapObjBattleStateComponent.h"

#include "config/tables/TableAlliance_Build_Show.h"
#include "config/tables/TableMap_Resource.h"
#include "config/tables/TableMonster_Template.h"
#include "game/MapObjRule.h"
#include "host/canvas/TextTags.h"
#include "localization/Lang.h"
#include "messages/game/basics.h"
#include "messages/game/map_objects.h"
#include "worldmap/objects/components/Conversions.h"
#include "worldmap/objects/components/owner/MapObjRelationComponent.h"
#include "worldmap/objects/model/ObjectDataBase.h"

using namespace SlgGame::TableMain;

namespace SlgGame {

void MapObjBattleStateComponent::RcvPlayerInfo(const Message::MarchPlayerInfo& player) {
  if (player.HasObjId()) ObjId(player.ObjId());
  if (player.HasPlayerId()) PlayerId = player.PlayerId();
  if (player.HasPlayerName()) PlayerName(player.PlayerName());
  if (player.HasPlayerIcon()) PlayerIcon = player.PlayerIcon();
  if (player.HasRace()) Race(player.Race());
  if (player.HasTabId()) TabId(int32_t(player.TabId()));
  if (auto* alliance = player.AllianceSimple()) {
    if (alliance->HasAllianceId()) AllianceId = alliance->AllianceId();
    if (alliance->HasNike()) AllianceNick(alliance->Nike());
    if (alliance->HasName()) AllianceName = alliance->Name();
  } else if (player.HasAllianceSimple()) {
    // The field was sent without an alliance, so the party has none now. A record that lacks the
    // field leaves the old alliance in place.
    AllianceId = 0;
    AllianceNick("");
    AllianceName.clear();
  }
}

void MapObjBattleStateComponent::RcvBattleData(const Message::BattleState& state) {
  if (state.HasIsInBattle()) {
    IsInBattle(state.IsInBattle() == 1);
    // With the battle over there is no opponent. Id 0 also sends NameParty to its default case.
    if (!inBattle_) ObjId(0);
  }
  auto* garrison = state.Garrison();
  if (!garrison) return;
  if (garrison->HasMainHeroId()) MainHeroId(garrison->MainHeroId());
  if (garrison->HasSubHeroId()) AssHeroId(garrison->SubHeroId());
  if (garrison->HasMainHeroPower()) ChiefPower(garrison->MainHeroPower());
  if (garrison->HasSubHeroPower()) AssistantPower = garrison->SubHeroPower();
  if (garrison->HasAliveNum()) HP(garrison->AliveNum());
  // If hp_ is still 0 when a new total comes, TotalHP fills it: a total of 500 alone gives 500 of
  // 500.
  if (garrison->HasTotalNum()) TotalHP(garrison->TotalNum());
}

void MapObjBattleStateComponent::SetHp(int32_t hp, uint64_t& mask) {
  // Compared before HP() overwrites hp_, or the change could no longer be seen.
  if (hp != hp_) mask |= Bit::HPChanged;
  HP(hp);
}

void MapObjBattleStateComponent::SetTotalHp(int32_t total, uint64_t& mask) {
  if (total != totalHp_) mask |= Bit::HPChanged;
  TotalHP(total);
}

void MapObjBattleStateComponent::SetObjId(int64_t id, uint64_t& mask) {
  if (Store(objId_, id)) {
    mask |= Bit::BattleStateChanged;
    fullNameDirty_ = true;
  }
  // Runs even when the id stayed the same; the bit is set only if RefreshRelation reports a
  // change.
  if (auto* relation = Owner->GetRelationInfo(); relation && relation->RefreshRelation()) mask |= Bit::RelationChanged;
}

void MapObjBattleStateComponent::Clear() {
  hp_ = totalHp_ = chiefPower_ = AssistantPower = TotalMP = tabId_ = race_ = 0;
  objId_ = PlayerId = AllianceId = 0;
  // Here -1 stands for no dragon data, as in the initial values.
  DragonId = DragonStar = DragonLittleStar = DragonEvolution = DragonSkillId = -1;
  for (auto* text : {&mainHeroId_, &assHeroId_, &playerName_, &PlayerIcon, &allianceNick_, &AllianceName, &fullName_})
    text->clear();
  langName_ = {};
  AttactMeList.clear();
  inBattle_ = IsLastInBattle = false;
  _dirty = 0;
}

const std::string& MapObjBattleStateComponent::FullName() {
  // Looked up on every call, so a switch of language shows at once. The next call may overwrite
  // the string behind the returned reference.
  if (!langName_.empty()) fullName_ = Lang::Get(langName_);
  return fullName_;
}

void MapObjBattleStateComponent::NameParty() {
  constexpr int32_t Nameless = 5;
  using enum eMapObjType;
  // Both are emptied first, so a case that finds no row leaves the name empty instead of keeping
  // the last opponent's.
  fullName_.clear();
  langName_ = {};
  switch (objId_ > 0 ? MapObjRule::ToClientObjType(objId_) : Invalid) {
    case ResMine: {
      auto* mine = tabId_ >= 1 ? TableMap_Resource::Get(tabId_) : nullptr;
      if (mine) langName_ = mine->LangResourceName;
      return;
    }
    case Monster: {
      // The last two digits of the id are not part of the row's key: 1203 looks up row 12.
      auto* monster = tabId_ >= 1 ? TableMonster_Template::Get(tabId_ / 100, false) : nullptr;
      if (monster && monster->Type != Nameless) langName_ = monster->LangMonsterName;
      return;
    }
    case AllianceBuilding:
    case AllianceFlag:
    case AllianceRes:
    case AllianceFortress: {
      auto* building = TableAlliance_Build_Show::Get(tabId_);
      if (building) langName_ = building->BuildingName;
      return;
    }
    // Also reached with no valid object id. The nick is added only where there is one.
    default: fullName_ = host::AsWritten(allianceNick_.empty() ? playerName_ : NickAndName(allianceNick_, playerName_));
  }
}

void MapObjBattleStateComponent::OnRefreshEvent(uint64_t& mask) {
  IMapObjDataComponent::OnRefreshEvent(mask);
  // The exchange lowers the flag while reading it, so the name is built once for each batch of
  // changes.
  if (std::exchange(fullNameDirty_, false)) NameParty();
}

}  // namespace SlgGame
