/*
 * Derives a monster's level, name and deploy row from its template, its level range and the
 * player's castle. MonsterTabId and the level setters raise derive_, and SetMonsterDeploy then
 * works out the rest. A skin swaps the template or the deploy row for an altered copy, and
 * RevertMonsterCfg goes back to the plain rows. The MegreFrom methods fold optional parts of a
 * record into the owner, city and worm data.
 */
#include "worldmap/objects/components/moving/MapMonsterBasicesComponent.h"

#include "config/tables/TableMonster_Deploy.h"
#include "config/tables/TableMonster_DeployReplace.h"
#include "config/tables/TableMonster_Template.h"
#include "config/tables/TableMonster_TemplateReplace.h"
#include "engine/core/D.h"
#include "facade/MapObjects.h"
#include "game/MapObjRule.h"
#include "host/base/Numbers.h"
#include "worldmap/objects/MapUtils.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {

using namespace TableMain;
using Facade::MapObjSkin;

namespace {
// All monsters of a kind share one, which may still wear the last skin.
template <class Row>
Row* CopyOf(const Row* plain) {
  Row* copy = Row::Clone(plain);
  // The assignment below wipes what an earlier skin left but would also overwrite the copy's id,
  // so that is put back afterwards.
  const int32_t id = copy->id;
  *copy = *plain;
  copy->id = id;
  return copy;
}

template <class Field>
void Replace(Field& field, const Field& with) {
  // A field that the skin leaves empty keeps the plain value.
  if (!with.empty()) field = with;
}

// A template because the data types share these field names but no base.
template <class Data, class Record>
void MergeAlliance(Data& data, const Record& msg) {
  if (msg.HasOwnerAllianceId()) data.OwnerAllianceId = msg.OwnerAllianceId();
  if (msg.HasOwnerAllianceName()) data.OwnerAllianceName = msg.OwnerAllianceName();
  if (msg.HasOwnerAllianceNick()) data.OwnerAllianceNick = msg.OwnerAllianceNick();
}
}  // namespace

void GVEData::MegreFrom(const Message::DMonsterGVE* msg) {
  // Without a record nothing changes, IsValid included: once true, it stays so until the data is
  // reset.
  if (!msg) return;
  IsValid = true;
  if (msg->HasOwnerPlayerId()) OwnerPlayerId = msg->OwnerPlayerId();
  if (auto* pos = msg->OwnerPlayerPos()) OwnerPlayerPos = MapUtils::MsgMapPosToClientPosV3(pos);
  if (msg->HasOwnerCastleId()) OwnerCastleId = msg->OwnerCastleId();
  MergeAlliance(*this, *msg);
}

void FamouseCityMonsterData::MegreFrom(const Message::DMonsterMapCity* msg) {
  if (!msg) return;
  IsValid = true;
  if (msg->HasCityObjId()) CityObjId = msg->CityObjId();
  if (msg->HasNextRestoreTime()) NextRestoreTime = msg->NextRestoreTime();
  // Copied without a presence test, unlike its neighbours, so each record sets the count anew.
  MarchCnt = msg->MarchCnt();
}

void WormP2MonsterData::MegreFrom(const Message::DWormActP2Monster* msg) {
  if (!msg) return;
  IsValid = true;
  if (msg->HasActId()) OwnerActivityId = msg->ActId();
  MergeAlliance(*this, *msg);
}

void MapMonsterBasicesComponent::MonsterTabId(int32_t id) {
  // The new id is stored even as it is compared. The same id again does not fetch the template, so
  // a skinned copy stays in place.
  if (std::exchange(_monsterTabId, id) == id) return;
  _monsterTemplateCfg = TableMonster_Template::Get(id);
  derive_ = true;
}

void MapMonsterBasicesComponent::MonsterState(Message::EHMonsterState state) {
  // Must come before Store, which overwrites the old state. A repeated state is skipped, or it
  // would replace the true predecessor with itself.
  if (state != monsterState) LastMonsterState = monsterState;
  Store(monsterState, state, Bit::MapMonsterStateChanged);
}

int32_t MapMonsterBasicesComponent::CalcLevel() const {
  int32_t own = PlayerBaseDataMain::Inst().CastleLevel();
  // For a range of 10 to 20, a castle of level 5 gives 10, one of 15 gives 15 and one of 30 gives
  // 20. Unlike std::clamp, this is also defined when the maximum lies below the minimum.
  return own < _minLevel ? _minLevel : std::min(own, _maxLevel);
}

bool MapMonsterBasicesComponent::SetMonsterDeploy() {
  // Also false before any id or level has been set.
  if (!derive_ || !_monsterTemplateCfg) return false;
  Level = CalcLevel();
  _name = _monsterTemplateCfg->LangMonsterName;
  // Template 1203 at level 15 gives deploy id 120315. The level has two digits to itself: at 100
  // it would run into the ids of the next template.
  _monsterDeployId = host::WrapAdd(host::WrapMul(_monsterTabId, 100), Level);
  _monsterDeployCfg = TableMonster_Deploy::Get(_monsterDeployId);
  return true;
}

void MapMonsterBasicesComponent::ChangeSkinMonsterTemplate() {
  // An update of the rows may have dropped this one since.
  const TableMonster_Template* plain = _monsterTemplateCfg ? TableMonster_Template::Get(_monsterTabId) : nullptr;
  if (!plain) return VlkGame::D::Error("Call Error ---ChangeSkinMonsterTemplate ");
  // This is still the name from before the skin; the skin's own arrives with the next
  // SetMonsterDeploy, which reads it from the copy.
  _name = _monsterTemplateCfg->LangMonsterName;
  TableMonster_Template* copy = CopyOf(plain);
  // The hook may be unset, and it may know no skin for this id; either way the copy stays equal to
  // the plain row.
  if (auto* skin = MapObjSkin::GetMonsterTemplateReplace ? MapObjSkin::GetMonsterTemplateReplace(eMapObjType::Monster, plain->id)
                                                         : nullptr) {
    Replace(copy->LangMonsterName, skin->LangMonsterName);
    Replace(copy->icon, skin->icon);
    Replace(copy->Pic, skin->Pic);
  }
  _monsterTemplateCfg = copy;
  derive_ = true;
}

void MapMonsterBasicesComponent::ChangeSkinMonsterDeployCfg() {
  // Needs the row that SetMonsterDeploy finds, so call that first. A later SetMonsterDeploy
  // fetches the plain row again and drops this skin.
  if (!_monsterDeployCfg) return VlkGame::D::Error("Call Error ---ChangeSkinMonsterDeployCfg ");
  TableMonster_Deploy* copy = CopyOf(_monsterDeployCfg);
  if (auto* skin = MapObjSkin::GetMonsterDeployReplace
                       ? MapObjSkin::GetMonsterDeployReplace(eMapObjType::Monster, _monsterDeployCfg->id)
                       : nullptr) {
    Replace(copy->monsterSoliderDisplay, skin->monsterSoliderDisplay);
    Replace(copy->monsterSolider, skin->monsterSolider);
    Replace(copy->InitiatorReward1, skin->InitiatorReward1);
    Replace(copy->InitiatorReward2, skin->InitiatorReward2);
    Replace(copy->ParticipantReward1, skin->ParticipantReward1);
    Replace(copy->ParticipantReward2, skin->ParticipantReward2);
    Replace(copy->RewardShow, skin->RewardShow);
  }
  _monsterDeployCfg = copy;
}

void MapMonsterBasicesComponent::RevertMonsterCfg() {
  _monsterTemplateCfg = TableMonster_Template::Get(_monsterTabId);
  // Without this SetMonsterDeploy could return at once and leave a skinned deploy row in place.
  derive_ = true;
  SetMonsterDeploy();
}

void MapMonsterBasicesComponent::Clear() {
  BirthTime = 0;
  _dirty = 0;
  Level = DieTime = _monsterTabId = _minLevel = _maxLevel = _monsterDeployId = _intelligenceId = hp = maxhp = 0;
  // With derive_ down, SetMonsterDeploy does nothing until the next monster's id or levels are
  // set.
  derive_ = fullHpState = false;
  monsterState = Message::EMGS_Normal;
  _name = {};
  _monsterTemplateCfg = nullptr;
  _monsterDeployCfg = nullptr;
  OwnerPlayerData = nullptr;
  // Resets the owner's position too, which GVEData::Clear would keep.
  GveData = {};
  FCMonsterData = {};
  WormP2MonsterData = {};
}

}  // namespace SlgGame
