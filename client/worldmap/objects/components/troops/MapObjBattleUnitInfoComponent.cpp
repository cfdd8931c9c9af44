/*
 * Turns an army's soldier counts into the number of models that stand for them, and keeps its
 * detailed units, mecha, giant and cannon skills. In each round SetUnitId drops the pending change
 * bits, TotalCount stores the new total, and AliveCount works out the models from it and adds the
 * difference to ModelChangeCount. The methods that pick slots share deadSlots_, so a slot that has
 * fallen can't fall again before it is refilled. Cannon skill items are reused as long as the set
 * of skill ids stays the same.
 */
#include "worldmap/objects/components/troops/MapObjBattleUnitInfoComponent.h"

#include <algorithm>

#include "battle/UnitKinds.h"
#include "config/tables/TableUnit_General.h"
#include "host/base/Log.h"
#include "host/base/Numbers.h"
#include "host/base/Random.h"
#include "messages/game/hero_battle.h"

using SlgGame::TableMain::TableUnit_General;

namespace SlgGame {

int32_t MapObjBattleUnitInfoComponent::ModelSlots() const { return unit_ ? unit_->BattleModelNum : 0; }

bool MapObjBattleUnitInfoComponent::SetUnitId(int32_t dataId, FightShared::EUnitType type) {
  _dirty = 0;
  if (type != FightShared::EUnitType::Soldier) return false;
  unitId_ = dataId;
  if (!unit_) {
    unit_ = TableUnit_General::Get(dataId);
    ModelChangeCount = 0;
    // Starts with a full block, so that the first AliveCount counts the models already lost.
    models_ = ModelSlots();
  }
  return false;
}

void MapObjBattleUnitInfoComponent::TotalCount(int32_t total) {
  if (total_ == 0) OriginalCount = total;
  // The first total is no reinforcement and leaves AddUnitCount alone: 100 sets OriginalCount, and
  // 150 after it gives 50.
  if (total_ >= 1) AddUnitCount = host::WrapSub(total, total_);
  Store(total_, total, Bit::BattleArmyInfoChanged);
}

void MapObjBattleUnitInfoComponent::AliveCount(int32_t alive) {
  Store(alive_, alive, Bit::BattleArmyInfoChanged);
  // Never shrinks before Clear, so a falling total can't make the block look full again.
  reference_ = std::max({reference_, total_, alive});
  int32_t before = models_;
  // Rounded up so that the last survivors keep a model. With 9 slots and a reference of 1000, 500
  // alive give 4.5, so 5 models, and 100 alive give 1. From 9 to 5 adds 4 to ModelChangeCount.
  int32_t models = alive < 1 ? 0 : host::Truncate(std::ceil(float(alive) / float(reference_) * float(ModelSlots())));
  if (Store(models_, models, Bit::BattleArmyUnitCountChanged)) ModelChangeCount += before - models;
}

void MapObjBattleUnitInfoComponent::DeadArmyRandomUnitPos(int32_t count, std::vector<int32_t>& result) {
  // The second test ends the loop once every slot is dead, when no draw could succeed.
  while (count > 0 && std::ssize(deadSlots_) < ModelSlots()) {
    int32_t slot = host::Random::Range(0, ModelSlots());
    // Already dead: draw again without lowering count.
    if (std::ranges::count(deadSlots_, slot)) continue;
    deadSlots_.push_back(slot);
    result.push_back(slot);
    --count;
  }
}

void MapObjBattleUnitInfoComponent::ADDArmyRandomUnitPos(int32_t addCount, std::vector<int32_t>& result) {
  for (; addCount > 0; --addCount) {
    if (deadSlots_.empty()) return host::Console::Write(host::LogType::Error, " dataList.Count == 0 ???");
    auto slot = deadSlots_.begin() + host::Random::Range(0, int(deadSlots_.size()));
    // Copied before the erase, which invalidates the iterator.
    result.push_back(*slot);
    deadSlots_.erase(slot);
  }
}

const std::vector<int32_t>& MapObjBattleUnitInfoComponent::SettleFallen() {
  std::vector<int32_t> fallen;
  deadSlots_.clear();
  // With 9 slots and 5 models, 4 slots are drawn. The same slots land in deadSlots_, so the local
  // list is not needed afterwards.
  DeadArmyRandomUnitPos(ModelSlots() - models_, fallen);
  ModelChangeCount = 0;
  return deadSlots_;
}

void MapObjBattleUnitInfoComponent::SetDetailedUnitInfo(Message::List<Message::HBatMinorUnit*> minors, int64_t ownerPlayerId) {
  for (auto* minor : minors) {
    if (minor->PlayerId() != ownerPlayerId) continue;
    const int32_t id = minor->UnitId();
    if (!details_.contains(id)) {
      auto* row = TableUnit_General::Get(id);
      // Cannons and ids without a row get no entry.
      if (!row || IsCannonUnit(row)) continue;
      // Priority decides and level breaks ties, as long as levels stay below 100: priority 3 at
      // level 12 gives 312.
      details_[id] = {.configId = id, .Config = row, .SortKey = row->MarchPriority * 100 + row->UnitLevel};
    }
    auto& detail = details_[id];
    detail.Alive = minor->Alive();
    detail.Total = minor->Total();
  }
}

void MapObjBattleUnitInfoComponent::SetHBatMecha(const Message::HBatMecha* record) {
  if (record) (mecha_ ? *mecha_ : mecha_.emplace()).Read(*record);
  else mecha_.reset();
}

void MapObjBattleUnitInfoComponent::SetHBatGiant(const Message::HBatGiant* record) {
  if (record) giant_ = GiantInfo{std::string(record->GiantMainId())};
  else giant_.reset();
}

CannonSkillItem* MapObjBattleUnitInfoComponent::FindSkill(int32_t skillId) const {
  auto found = std::ranges::find(cannonSkills_, skillId, &CannonSkillItem::SkillId);
  return found == cannonSkills_.end() ? nullptr : found->get();
}

void MapObjBattleUnitInfoComponent::DropSkills() {
  for (auto& item : cannonSkills_) CannonSkillItem::FreeCannonSkillItem(std::move(item));
  cannonSkills_.clear();
  // It points into the list just emptied.
  currentSkill_ = nullptr;
}

void MapObjBattleUnitInfoComponent::UpdateCannonSkillInfo(Message::List<Message::HCannonSkill*> cannonSkills) {
  // Read before DropSkills, which gives the current item away.
  const int32_t before = currentSkill_ ? currentSkill_->SkillId() : 0;
  // Order doesn't matter, only that the sizes agree and each incoming id is known.
  const bool same = cannonSkills.size() == cannonSkills_.size() &&
                    std::ranges::all_of(cannonSkills, [&](auto* skill) { return FindSkill(skill->SkillId()); });
  // An empty list has nothing to replace, so the first skills don't raise CannonSkillInfoChg.
  if (!same && !cannonSkills_.empty()) {
    DropSkills();
    CannonSkillInfoChg = true;
  }

  auto state = ECannonState::Hide;
  for (auto* skill : cannonSkills) {
    auto* item = same ? FindSkill(skill->SkillId()) : cannonSkills_.emplace_back(CannonSkillItem::GetCannonSkillItem()).get();
    item->UpdateData(*skill);
    if (item->CannonState() == ECannonState::Charge || item->CannonState() == ECannonState::Cast) {
      // If several charge or are cast, the last one wins. The pointer survives growth of the
      // vector, since the items are held by unique_ptr.
      currentSkill_ = item;
      state = item->CannonState();
    }
  }
  Store(cannonState_, state, Bit::MapBattleCannonChanged);
  // One skill may fire right after another.
  if (state != ECannonState::Hide && currentSkill_->SkillId() != before) _dirty |= Bit::MapBattleCannonChanged;
}

void MapObjBattleUnitInfoComponent::Clear() {
  alive_ = reference_ = total_ = 0;
  unit_ = nullptr;
  details_.clear();
  deadSlots_.clear();
  mecha_.reset();
  giant_.reset();
  DropSkills();
  cannonState_ = ECannonState::None;
}

}  // namespace SlgGame
