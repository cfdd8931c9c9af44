// The extra effects of skills and buffs: which are due. HBattleSkillEffect plays them.
#include "battle/frames/HBattleMod.h"
#include "battle/frames/HBattleSkillEffect.h"
#include "config/tables/TableBattle_ExtraEffect.h"
#include "config/tables/TableBattle_Skill.h"
#include "engine/core/D.h"
#include "facade/Battle.h"
#include "host/base/Text.h"
#include "host/objects/Transform.h"
#include "worldmap/objects/kinds/army/MapBattleArmyContent.h"

using namespace SlgGame::TableMain;
using VlkGame::D;

namespace SlgGame {

// Rows by buff, unset until DoBuffExtraEffect first needs them and unset again by Dispose. It
// points at the table's own rows and doesn't copy them.
decltype(HBattleMod::CacheBuffDataDic) HBattleMod::CacheBuffDataDic;

namespace {
using Battle = Facade::HBattle;

// "buff_min_max"; a number that is left out is 0.
bool ReadBuff(TableBattle_ExtraEffect& row) {
  // "12_2_5" gives buff 12 with counts from 2 to 5, and "12__5" starts at 0. "12_2" lacks its
  // third part and is refused with an error, so that row is never filed.
  const auto parts = host::Split(row.Param, "_");
  auto read = [&](size_t i, int32_t& field) {
    const auto number = i < parts.size() ? host::ParseNumber<int32_t>(parts[i].empty() ? "0" : parts[i]) : std::nullopt;
    if (number) field = *number;
    return number.has_value();
  };
  if (read(0, row.BuffId) && read(1, row.MinCount) && read(2, row.MaxCount)) return true;
  D::Error("[HBattleMod] Battle_ExtraEffect {0}: Param \"{1}\" is not buff_min_max", row.id, std::string_view(row.Param));
  return false;
}

// The upper end is left out: 2 to 5 shows at 2, 3 and 4. Rows for 1 to 3 and 3 to 6 thus never
// show together.
bool ShowsAt(const TableBattle_ExtraEffect& row, int32_t count) { return row.MinCount <= count && count < row.MaxCount; }
}  // namespace

// The targets are unit numbers within the battle, not army ids. PlaySkills passes the returned
// code on for passive skills, to say whether the effect has played before.
EPlaySkillEffectCode HBattleMod::DoSkillExtraEffect(const TableBattle_Skill* row, MapBattleArmy* army, ArmyGroup* group,
                                                    std::span<const int32_t> targetIds) {
  if (row->ExtraEffectGroup.empty() || targetIds.empty()) return EPlaySkillEffectCode::Normal;
  // One request object serves skills and buffs alike, so it is cleared before each use, or fields
  // of the last one would linger.
  auto& request = PlaySkillArmyEffectParam::Inst();
  request.Clear();
  request.ConfSkill = row;
  request.ArmyGroup = group;
  request.castArmy = army;
  request.fromPos = army->Position();
  request.TargetIds.assign(targetIds.begin(), targetIds.end());
  // The first target leads the effect. If it has left the battle there is none to follow, and the
  // end position stays as Clear left it.
  request.followTarget = group->GetArmy(targetIds[0]);
  if (request.followTarget) request.endPos = request.followTarget->Position();
  return Battle::PlaySkillArmyEffect ? Battle::PlaySkillArmyEffect(request) : EPlaySkillEffectCode::Normal;
}

// Brings the army's running effects in line with the buffs of this round: first it ends those that
// no longer fit, then it starts those that are missing.
void HBattleMod::DoBuffExtraEffect(Message::List<Message::HBuff*> buffs, MapBattleArmy* army) {
  if (!CacheBuffDataDic) {
    CacheBuffDataDic.emplace();
    for (TableBattle_ExtraEffect* row : TableBattle_ExtraEffect::array())
      if (row && !row->Param.empty() && ReadBuff(*row)) (*CacheBuffDataDic)[row->BuffId].push_back(row);
  }
  auto& counts = tempDoBuffExtraEffect;
  auto countOf = [&](int32_t buffId) { return std::ranges::find(counts, buffId, &std::pair<int32_t, int32_t>::first); };
  // If a buff is listed twice, its first count holds: 7 with 2 and then 7 with 5 counts as 2.
  counts.clear();
  for (const auto* buff : buffs)
    if (countOf(buff->BuffId()) == counts.end()) counts.emplace_back(buff->BuffId(), buff->Cnt());

  // A buff may show several effects, so it leaves the counts only when all of them have been looked at.
  buffsShown_.clear();
  // An effect ends when its buff is gone or the count has left its range. This happens even for an
  // army without a view, as the check for one comes later.
  std::erase_if(army->CurrentBuffEffect, [&](SkillEffectInfo* effect) {
    const TableBattle_ExtraEffect& row = *effect->ConfExtraEffect();
    if (auto buff = countOf(row.BuffId); buff != counts.end() && ShowsAt(row, buff->second)) {
      buffsShown_.push_back(row.BuffId);
      return false;
    }
    Battle::ReleaseSkillEffectInfo(effect);
    return true;
  });

  // One that doesn't show yet has nothing to hang them on: the next round finds them missing.
  auto* shown = army->Content() ? army->Content()->MainGO() : nullptr;
  if (!shown) return;
  for (const auto& [buffId, count] : counts) {
    auto rows = CacheBuffDataDic->find(buffId);
    // A buff with an effect still running is passed over, so nothing starts twice. If its count
    // goes from 2 to 3, with rows for 1 to 3 and 3 to 6, the first effect has just ended and the
    // second starts in this same call.
    if (rows == CacheBuffDataDic->end() || std::ranges::count(buffsShown_, buffId) || !Battle::PlayBuffArmyEffect) continue;
    for (const TableBattle_ExtraEffect* row : rows->second) {
      if (!ShowsAt(*row, count)) continue;
      auto& request = PlaySkillArmyEffectParam::Inst();
      request.Clear();
      request.fromPos = army->Position();
      request.ConfExtraEffect = row;
      request.EffectParent = shown->transform();
      if (SkillEffectInfo* effect = Battle::PlayBuffArmyEffect(request)) army->CurrentBuffEffect.push_back(effect);
    }
  }
}

}  // namespace SlgGame
