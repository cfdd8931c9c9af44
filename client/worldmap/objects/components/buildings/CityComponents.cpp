/*
 * Carries server records into the components of famous cities, the royal city and its towers. Each
 * LoadData hands the common fields to LoadStates, directly or through LoadControl, and then sets
 * its own through the setters, which raise the change bits. The lists of a famous city are deep
 * copies, so they outlive the record they came from. The garrison arrives apart from the record,
 * and GarrisonRelationType judges it together with the player's own marches.
 */
#include "worldmap/objects/components/buildings/CityComponents.h"

#include "facade/March.h"
#include "messages/game/map_objects.h"
#include "messages/game/marches.h"
#include "worldmap/objects/kinds/march/MapCommonMarch.h"
#include "worldmap/objects/player/PlayerBaseDataMain.h"

namespace SlgGame {

void CityInfoComponent::State(int32_t state) {
  // The old value is read before Info overwrites it. Going from -1 to 1 to 2 leaves LastState at
  // 1, and a repeated 2 doesn't change that.
  if (int32_t before = _state; Info(_state, state)) _lastState = before;
}

void CityInfoComponent::SubState(int32_t subState) {
  // A new phase raises a bit of its own beside the general one, then tells the subclass which
  // phase has ended.
  if (int32_t before = _subState; Store(_subState, subState, Bit::FamousCityInfoChanged | Bit::FamousCitySubStateChanged))
    OnSubStateLeft(before);
}

void CityInfoComponent::Clear() {
  // Back to -1, so that State reads as untold until the next record.
  _state = _lastState = -1;
  _controlId = _stateEndTime = _subState = _subStateEndTime = _controlTime = 0;
  _openProtect = false;
  _dirty = 0;
}

// Fields that the record lacks keep their present values, so a partial update is fine. The
// template's body is in this .cpp, so loaders for further record types belong here too.
template <class Record>
void CityInfoComponent::LoadStates(const Record& record) {
  if (record.HasState()) State(record.State());
  if (record.HasStateEndTime()) StateEndTime(record.StateEndTime());
  if (record.HasSubState()) SubState(record.SubState());
  if (record.HasSubStateEndTime()) SubStateEndTime(record.SubStateEndTime());
}

using FamousCity = MapObjFamousCityInfoComponent;

template <class T>
void FamousCity::Copies<T>::Assign(const Records<T>& list) {
  Copies made;  // aside, since the list may be this very one
  for (const T* record : list) {
    // Null entries are dropped here, which lets the loops over the stored lists dereference
    // without a check.
    if (!record) continue;
    Message::Held<T> copy = Message::Copy(*record);
    // The pointer is taken before the move below, after which copy may no longer hold the record.
    made.records.push_back(copy.get());
    made.held.emplace_back(std::move(copy));
  }
  *this = std::move(made);
}

void FamousCity::OnSubStateLeft(int32_t subState) {
  // Other phases leave LastSubState alone: going 2, 4, 0 keeps it at 2.
  if (subState == 2 || subState == 3) LastSubState = subState;
}

void FamousCity::DeclareList(const Records<Message::DFamousCityDeclare>& list) {
  _declareList.Assign(list);
  // The lists aren't compared, so setting an equal one raises the bit as well.
  _dirty |= Bit::FamousCityInfoChanged;
}

void FamousCity::FCScoreRankList(const Records<Message::DFamousCityScoreRank>& list) {
  _fcScoreRankList.Assign(list);
  _dirty |= Bit::FamousCityInfoChanged;
}

void FamousCity::GarrisonList(const Records<Message::HMarchGarrison>* list) {
  // Going from a list to none, or back, counts as a change even if the list was empty.
  GarrisonListDirty |= std::exchange(hasGarrisonList_, list != nullptr) != (list != nullptr);
  // Must come before Assign, which replaces the list whose size is compared. Going from 3 marches
  // to 4 marks it dirty; 3 others in place of 3 don't, though the bit below goes up either way.
  GarrisonListDirty |= list && list->size() != GarrisonList().size();
  if (list) _garrisonList.Assign(*list);
  else _garrisonList = {};
  _dirty |= Bit::FamousCityInfoChanged;
}

const Message::DFamousCityDeclare* FamousCity::GetMyAllianceDeclare() const {
  // The result points into the stored list, so it is good until DeclareList is set again.
  for (const auto* declare : DeclareList())
    if (declare->AllianceId() == PlayerBaseDataMain::Inst().AllianceId) return declare;
  return nullptr;
}

bool FamousCity::OwnMarchWorksHere() const {
  // The facade's function may be unset and may return null; both count as no marches.
  if (const auto* marches = Facade::March::GetCommonMarchList ? Facade::March::GetCommonMarchList() : nullptr)
    for (const MapCommonMarch* march : *marches)
      if (march && march->HMarchState() == Message::HS_WORKING && march->TargetObjectId() == Owner->id) return true;
  return false;
}

eRelationType FamousCity::JudgeGarrison() const {
  const auto& player = PlayerBaseDataMain::Inst();
  // Starts from the weakest claim that fits: nobody inside is None, and somebody unknown is Enemy.
  eRelationType relation = GarrisonList().empty() ? eRelationType::None : eRelationType::Enemy;
  for (const auto* garrison : GarrisonList()) {
    if (garrison->PlayerId() == player.PlayerId) return eRelationType::My;
    // No return here, since a march of the player's own may still follow and outranks an ally. A
    // stranger after an ally doesn't undo Ally.
    if (garrison->AllianceId() == player.AllianceId) relation = eRelationType::Ally;
  }
  return relation;
}

eRelationType FamousCity::GarrisonRelationType() {
  // Asking for the relation is what settles the flag, so a caller that tests GarrisonListDirty has
  // to do so before this call.
  GarrisonListDirty = false;
  // The player's own working march decides alone, even while the garrison list is still empty.
  return OwnMarchWorksHere() ? eRelationType::My : JudgeGarrison();
}

void FamousCity::LoadData(const Message::MapObjectFamousCity& record) {
  LoadStates(record);
  if (record.HasOccupyId()) OccupyId(record.OccupyId());
  if (record.HasOccupyName()) OccupyName(record.OccupyName());
  if (record.HasOccupyNick()) OccupyNick(record.OccupyNick());
  if (record.HasCityPower()) CityPower(record.CityPower());
  if (record.HasControlId()) ControlId(record.ControlId());
  if (record.HasControlTime()) ControlTime(record.ControlTime());
  if (record.HasControlNick()) ControlNick(record.ControlNick());
  if (record.HasFirstOccupyTime()) FirstOccupyTime(record.FirstOccupyTime());
  if (record.HasOpenProtect()) OpenProtect(record.OpenProtect());
  // From here on there is no test for presence: these fields and both lists are replaced by what
  // the record yields each time.
  OccupyGiveUpId(record.AllianceIdFirstDeclare());
  OccupyGiveUpNick(record.AllianceNickFirstDeclare());
  DeclareList({record.DeclareList().begin(), record.DeclareList().end()});
  FCScoreRankList({record.ScoreList().begin(), record.ScoreList().end()});
}

void FamousCity::Clear() {
  OccupiedCity::Clear();
  _occupyGiveUpId = LastSubState = _cityPower = _firstOccupyTime = 0;
  _occupyGiveUpNick.clear();
  // Emptied directly, because GarrisonList(nullptr) would raise FamousCityInfoChanged again after
  // the base has lowered the bits.
  _garrisonList = {};
  // Makes a caller that goes by the flag judge the relation afresh.
  GarrisonListDirty = true;
}

// The royal records name the holder's fields differently from the famous city's, but they end in
// the same ControlId, ControlNick and ControlTime setters.
template <class Record>
void RoyalInfoComponent::LoadControl(const Record& record) {
  LoadStates(record);
  if (record.HasControlAllianceId()) ControlId(record.ControlAllianceId());
  if (record.HasControlAllianceName()) ControlName(record.ControlAllianceName());
  if (record.HasControlAllianceNick()) ControlNick(record.ControlAllianceNick());
  if (record.HasControlStartTime()) ControlTime(record.ControlStartTime());
  if (record.HasControlServerId()) ControlAlncServerId(record.ControlServerId());
}

void MapObjRoyalCityInfoComponent::LoadData(const Message::MapObjectRoyalCity& record) {
  LoadControl(record);
  if (record.HasOccupyAllianceId()) OccupyId(record.OccupyAllianceId());
  if (record.HasOccupyAllianceName()) OccupyName(record.OccupyAllianceName());
  if (record.HasOccupyAllianceNick()) OccupyNick(record.OccupyAllianceNick());
  if (record.HasOccupyServerId()) OccupyAlncServerId(record.OccupyServerId());
}

void MapObjRoyalCityTowerInfoComponent::LoadData(const Message::MapObjectRoyalCityTower& record) {
  LoadControl(record);
  if (record.HasNextSkillTime()) NextSkillTime(record.NextSkillTime());
}

}  // namespace SlgGame
