/*
 * Recycles skill items through a pool and updates them from battle records. An item takes on the
 * skill of its first record and refuses others until it is cleared.
 */
#include "worldmap/objects/components/troops/CannonSkillItem.h"

#include "config/tables/TableBattle_Skill.h"
#include "engine/core/D.h"
#include "messages/game/hero_battle.h"
#include "util/pools/MemoryPool.h"

namespace SlgGame {

namespace {
Utils::MemoryPool<std::unique_ptr<CannonSkillItem>> pool;
}

std::unique_ptr<CannonSkillItem> CannonSkillItem::GetCannonSkillItem() {
  auto item = pool.Alloc();
  return item ? std::move(item) : std::make_unique<CannonSkillItem>();
}

void CannonSkillItem::FreeCannonSkillItem(std::unique_ptr<CannonSkillItem> item) {
  if (!item) return;
  // Puts skillId_ back to 0, without which the next user's first record would be refused.
  item->Clear();
  pool.Free(std::move(item));
}

bool CannonSkillItem::UpdateData(const Message::HCannonSkill& record) {
  if (skillId_ == 0) {
    config_ = TableMain::TableBattle_Skill::Get(record.SkillId());
  } else if (skillId_ != record.SkillId()) {
    VlkGame::D::Error("CannonShowSkillItem Update Error : LastSkillID {0} UpdateId {1}", skillId_, record.SkillId());
    return false;
  }
  // With 3 held, 4 is the normal step, while 3 or 5 raises the flag; a held 0 is not compared. The
  // flag is only ever raised here, so the reader has to lower it.
  CDDataDirty |= (totalCd_ && totalCd_ != record.TotalCd()) || (curCd_ && int64_t(record.CurCd()) - curCd_ != 1);
  skillId_ = record.SkillId();
  totalCd_ = record.TotalCd();
  curCd_ = record.CurCd();
  targets_.assign(record.TargetIdsList().begin(), record.TargetIdsList().end());
  int32_t before = std::exchange(actionType_, record.ActionType());
  // The first action after 0 is not reported as a change.
  return before && before != actionType_;
}

}  // namespace SlgGame
