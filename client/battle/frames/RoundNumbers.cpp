/*
 * Shows a round's damage and an army's reinforcements as numbers over the army. Blows by soldiers
 * come as plain red numbers, three to a row and a quarter second apart; those of mechas, monsters
 * and cannons carry the skill's icon and its own delay. In simple or low mode a group without
 * IsMyCare gets one sum for its soldiers instead. The army keeps the round and count of its last
 * plain numbers, from which the next round works out when its own may begin.
 */
#include "battle/frames/RoundNumbers.h"

#include "battle/frames/ArmyGroup.h"
#include "config/tables/TableBattle_Skill.h"
#include "ecs/world/BattleSettings.h"
#include "host/objects/Transform.h"
#include "worldmap/objects/heads/popups/BattleHelpUtils.h"
#include "worldmap/objects/heads/popups/BattleUIMod.h"
#include "worldmap/objects/kinds/army/MapBattleArmyContent.h"

using host::Vec3;

namespace SlgGame {

namespace {
constexpr int kRow = 3;
constexpr float kGap = 0.25f, kRowGap = kRow * kGap, kShort = 0.6f, kLong = 3;  // seconds
// The colours of the image font.
constexpr std::string_view kRed = ":r", kYellow = ":y", kGreen = ":g", kReinforcement = ":bg";

host::GameObject* MainObject(const MapBattleArmy& army) { return army.Content() ? army.Content()->MainGO() : nullptr; }

std::string Digits(int64_t value, std::string_view glyphs, std::string_view sign = "") {
  return BattleHelpUtils::FromatAdvTextString(std::string(sign) + BattleHelpUtils::ParseNumViewToAdText(double(value), 1000),
                                              glyphs);
}

// How the blows of units look that are no blocks of soldiers.
struct Look {
  bool (MapBattleArmy::*isOf)() const;
  EHeadUIType type;
  std::string_view glyphs;
};
// The first match wins, so an army that answers yes to two tests looks like the earlier row.
constexpr Look kLooks[] = {{&MapBattleArmy::IsMecha, EHeadUIType::HBattle_Mecha_Damage, kYellow},
                           {&MapBattleArmy::IsMonster, EHeadUIType::HBattle_Normal_Damage, kRed},
                           {&MapBattleArmy::IsCannon, EHeadUIType::HBattle_Mecha_Damage, kGreen}};

// None for soldiers.
const Look* LookOf(const MapBattleArmy* source) {
  auto found = std::ranges::find_if(kLooks, [&](const Look& look) { return source && (source->*look.isOf)(); });
  return found == std::end(kLooks) ? nullptr : found;
}

// Over one army, in one round.
struct Numbers {
  MapBattleArmy& army;
  Vec3 at;
  int specials = 0;

  void Pop(EHeadUIType type, const std::string& text, int index, std::string_view icon, float delay, float hideTime) const {
    BattleUIMod& popUps = BattleUIMod::Inst();
    BattleUIParam* param = popUps.AllocBattleUIParam();
    param->Value = text;
    param->DamageIndex = index;
    param->Icon = icon;
    popUps.PopUp3DHead(&army, type, at, text, 0, delay, param, hideTime);
  }
  void Normal(int64_t damage, int index, float delay) const {
    Pop(EHeadUIType::HBattle_Normal_Damage, Digits(damage, kRed), index, "", delay, kShort);
  }
  void Special(const Look& look, const Message::HDamages& blow) {
    // A blow whose skill has no row shows nothing and uses up no index.
    if (auto* skill = TableMain::TableBattle_Skill::Get(blow.SkillId()))
      Pop(look.type, Digits(blow.Damage(), look.glyphs), specials++, skill->DamageIcon, skill->DelayTime, kLong);
  }
};
}  // namespace

void RoundNumbers::ShowReinforcements(MapBattleArmy& army) {
  if (army.AddUnitCount() <= 0) return;
  const auto* shown = MainObject(army);
  BattleUIMod::Inst().PopUp3DHead(&army, EHeadUIType::HBattle_Add_Unit, shown ? shown->transform()->Position() : Vec3(0),
                                  Digits(army.AddUnitCount(), kReinforcement, "+"), 0, 0.2f, {}, kLong);
  // Cleared so that the next call doesn't show the same units again.
  army.AddUnitCount(0);
}

void RoundNumbers::ShowDamages(const ArmyGroup& group, MapBattleArmy& army, Message::List<Message::HDamages*> damages,
                               int32_t round) {
  const auto* shown = damages.empty() ? nullptr : MainObject(army);
  if (!shown) return;
  Numbers numbers{army, shown->transform()->Position()};

  using ECS::Zarn::BattleSettings;
  // This path returns before the army's round and count are written, so they stay as the last full
  // round left them.
  if (!group.IsMyCare && (BattleSettings::SimpleMode() || BattleSettings::IsLowMode())) {
    int64_t sum = 0;
    for (const auto* blow : damages) {
      const MapBattleArmy* source = group.GetArmy(blow->ObjId());
      if (const Look* look = LookOf(source)) numbers.Special(*look, *blow);
      else if (source) sum += blow->Damage();
    }
    if (sum >= 1) numbers.Normal(sum, 0, kGap);
    return;
  }

  // The last round's numbers may still be coming: these then fill up their row. A round takes a second.
  const int earlier = army.LastRoundDamageCount;
  // The rows are rounded up: 8 earlier numbers fill 3 rows of 0.75 seconds, and one round later
  // 2.25 - 1 = 1.25 seconds are left.
  const float left = float((earlier + kRow - 1) / kRow) * kRowGap - float(int64_t(round) - army.DamageRoundId);
  const int taken = left < 0 ? 0 : earlier % kRow;
  // With those 8, 2 places of the last row are taken, and the wait goes back to that row's start,
  // 1.25 - 0.75 = 0.5 seconds from now.
  const float wait = std::max(0.0f, taken ? left - kRowGap : left);

  int normals = 0;
  for (int i = 0; i < int(damages.size()); ++i) {
    const auto& blow = *damages[size_t(i)];
    if (const Look* look = LookOf(group.GetArmy(blow.ObjId()))) {
      numbers.Special(*look, blow);
    } else {
      // The first new number then takes index 2 at 0.5 + 0.25 * 2 = 1 second, right after the
      // earlier two. Without a wait the index starts from 0 again, though the delay still leaves
      // room for the taken places.
      numbers.Normal(blow.Damage(), wait > 0 ? taken + i : i, wait + kGap * float(taken + i));
      ++normals;
    }
  }
  army.DamageRoundId = round;
  army.LastRoundDamageCount = normals;
}

}  // namespace SlgGame
