/*
 * Turns battle events on a map object into pop-ups at its position, and hands skills and buffs on
 * to StrategyCenter. Nothing is remembered between calls, so each one works from its arguments and
 * the object alone. Buff does both: it forwards the status and, for an added buff, also pops up
 * its name.
 */
#include "worldmap/objects/display/parts/BattleReactions.h"

#include "army/StrategyCenter.h"
#include "army/commands/FightCommands.h"
#include "config/tables/TableBuff_Battle.h"
#include "localization/Lang.h"
#include "worldmap/objects/heads/MapUIProxyShared.h"
#include "worldmap/objects/model/MapObjBase.h"

namespace SlgGame {

using TableMain::TableBuff_Battle;

namespace {
void PopUp(MapObjBase& obj, EHeadUIType type, const std::string& text, int32_t frequency = 0) {
  MapUIProxyShared::PopUp3DHead(&obj, type, obj.Position(), text, frequency);
}
}  // namespace

void BattleReactions::Hurt(MapObjBase& obj, int32_t hurt, bool own) {
  PopUp(obj, own || obj.IsMy() ? EHeadUIType::OwnDamage : EHeadUIType::EnemyDamage, std::to_string(hurt));
}

void BattleReactions::Pinch(MapObjBase& obj, int32_t num) { PopUp(obj, EHeadUIType::Pinch, Lang::Get("battle_pinch", num)); }

void BattleReactions::Skill(MapObjBase& obj, int32_t skillId, int32_t unitId, int64_t targetArmyId,
                            const std::vector<int64_t>& targetArmyIds) {
  StrategyCenter::Skill(&obj, unitId, skillId, targetArmyId, obj.RelationColor(), true, 0, true, targetArmyIds, false);
}

// A buff that is a gain shows the number as healing, whichever side the object is on. An id
// without a row counts as damage, coloured by side.
void BattleReactions::SkillHurt(MapObjBase& obj, int32_t buffId, int32_t hurt, int32_t frequency, bool own) {
  const TableBuff_Battle* buff = TableBuff_Battle::Get(buffId, false);
  EHeadUIType damage = own || obj.IsMy() ? EHeadUIType::OwnHeroSkillDamage : EHeadUIType::EnemyHeroSkillDamage;
  PopUp(obj, buff && buff->IsGain ? EHeadUIType::OwnTreatment : damage, std::to_string(hurt), frequency);
}

void BattleReactions::Buff(MapObjBase& obj, ECmdBuffStatus status, const std::vector<int32_t>& param) {
  // Places in `param`. A pop-up needs at least 7 entries; a shorter list still reaches
  // StrategyCenter, but shows no text.
  constexpr size_t kBuffId = 1, kFrequency = 6;
  // An update is dropped before StrategyCenter hears of it.
  if (status == ECmdBuffStatus::Update) return;
  StrategyCenter::Buff(&obj, status, param);
  if (status != ECmdBuffStatus::Add || param.size() <= kFrequency) return;
  if (const TableBuff_Battle* buff = TableBuff_Battle::Get(param[kBuffId], false))
    PopUp(obj, buff->IsGain ? EHeadUIType::Buff : EHeadUIType::DeBuff, Lang::Get(buff->LangBuffFloat), param[kFrequency]);
}

void BattleReactions::ClearBuff(MapObjBase& obj) { StrategyCenter::ClearBuff(&obj); }

}  // namespace SlgGame
