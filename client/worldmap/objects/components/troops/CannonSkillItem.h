#pragma once
#include <cstdint>
#include <memory>
#include <vector>

namespace SlgGame {

namespace Message {
class HCannonSkill;
}
namespace TableMain {
struct TableBattle_Skill;
}

enum class ECannonState : int32_t { None, Hide, Charge, Cast, QueueCast };

// One skill of a cannon in battle, and how many rounds it has charged.
class CannonSkillItem {
 public:
  static std::unique_ptr<CannonSkillItem> GetCannonSkillItem();
  static void FreeCannonSkillItem(std::unique_ptr<CannonSkillItem> item);

  int32_t SkillId() const { return skillId_; }
  const TableMain::TableBattle_Skill* SkillConfig() const { return config_; }
  int32_t TotalCd() const { return totalCd_; }
  int32_t CurCd() const { return curCd_; }
  int32_t ActionType() const { return actionType_; }
  ECannonState CannonState() const { return ECannonState(actionType_); }
  const std::vector<int64_t>& TargetIDList() const { return targets_; }
  bool CDDataDirty = false;  // the charge did something other than go on by one

  // True where it now does something else than before. The record of another skill is refused.
  bool UpdateData(const Message::HCannonSkill& record);
  void Clear() {
    skillId_ = totalCd_ = curCd_ = actionType_ = 0;
    targets_.clear();
  }

 private:
  int32_t skillId_ = 0, totalCd_ = 0, curCd_ = 0, actionType_ = 0;
  std::vector<int64_t> targets_;
  const TableMain::TableBattle_Skill* config_ = nullptr;
};

}  // namespace SlgGame
