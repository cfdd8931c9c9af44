/*
 * Fills the battle constants from the config when FightShared::LoadFightConstConfig runs.
 * Parameters pairs a key with a rule, a function that turns stored text into one or more static
 * fields; Load finds the text, falls back or fails, and hands it to the rule. Small factories make
 * most rules and bind them to the fields they write. A value that stops the load is reported as
 * std::invalid_argument, to which the loader adds the key. Entries run in table order, so those
 * before a failure keep their new values.
 */
#include "army/data/BattleConst.h"
#include "battle/FightConst.h"
#include "battle/FightShared.h"
#include "config/CommonParam.h"
#include "config/tables/TableBattle_GameParams.h"
#include "config/tables/TableUnit_General.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "host/base/Text.h"
#include "messages/game/basics.h"
#include "worldmap/objects/heads/popups/FightMainConst.h"

using ECS::Zarn::BattleConst;

namespace SlgGame {
namespace {

using Text = std::string_view;
using Rule = std::function<void(Text value)>;  // throws std::invalid_argument for a value that stops the load

// Lenient reading: text that is no number counts as 0, and that 0 replaces whatever the field
// held, without a report.
float Number(Text text) { return host::ParseNumber<float>(text).value_or(0); }

// Strict reading, for values such as table ids: bad text ends the load instead of becoming 0.
template <class T>
T StrictNumber(Text text) {
  if (auto number = host::ParseNumber<T>(text)) return *number;
  throw std::invalid_argument("is no number");
}

// Asks for a minimum, not an exact count: with least 2, "7#3#9" passes and its third part goes
// unread. The parts are views, so they must not outlive text.
std::vector<Text> Parts(Text text, Text separator, size_t least) {
  auto parts = host::Split(text, separator);
  if (parts.size() < least) throw std::invalid_argument("has too few parts");
  return parts;
}

// The rule keeps a reference and runs later, so target has to outlive the table, as a static field
// does. The factor converts config units: "100" with 0.04f gives 4.
Rule Decimal(float& target, float factor = 1) {
  return [&target, factor](Text value) { target = Number(value) * factor; };
}
Rule Integer(int32_t& target) {
  return [&target](Text value) { target = host::ParseNumber<int32_t>(value).value_or(0); };
}
template <class T>
Rule Strict(T& target) {
  return [&target](Text value) { target = StrictNumber<T>(value); };
}
Rule AsStored(std::string& target) {
  return [&target](Text value) { target = value; };
}
// Its digits alone; what is no colour changes nothing.
Rule RaceColor(host::Color& target) {
  return [&target](Text value) {
    if (auto color = host::ParseColor("#" + std::string(value))) target = host::ToColor(*color);
  };
}
// With its '#'; what is no colour is white.
Rule SideColor(host::Color& target) {
  return [&target](Text value) { target = host::ToColor(host::ParseColor(value).value_or(host::Color32())); };
}
// From "12#3", info becomes {12, 3} and row is what Unit_General returns for 12. Both numbers are
// read before info is assigned, so a bad second part leaves info and row as they were.
Rule SoldierRow(FightConst::RowInfo& info, FightConst::UnitRow& row) {
  return [&info, &row](Text value) {
    auto parts = Parts(value, "#", 2);
    info = {StrictNumber<int32_t>(parts[0]), StrictNumber<int32_t>(parts[1])};
    row = TableMain::TableUnit_General::Get(info[0]);
  };
}
// Splits "a#b#c" in the order top, middle, bottom; with fewer than three parts it throws before a
// field changes.
Rule Attacks(std::string& top, std::string& middle, std::string& bottom) {
  return [&top, &middle, &bottom](Text value) {
    auto parts = Parts(value, "#", 3);
    top = parts[0];
    middle = parts[1];
    bottom = parts[2];
  };
}

// "1_2#3_4" gives the points (1, 2) and (3, 4). The list is built aside and moved in at the end,
// so an item without its "_" throws while the former spaces are still whole.
void SiteSpaces(Text value) {
  std::vector<host::Vec2> spaces;
  for (Text item : host::Split(value, "#")) {
    auto parts = Parts(item, "_", 2);
    spaces.emplace_back(Number(parts[0]), Number(parts[1]));
  }
  FightConst::FIGHT_SITE_SPACES = std::move(spaces);
}

// "0.5_2#1" gives {0.5, 2} and {1, 0}: a missing second part counts as 0 and doesn't end the load.
void BloodStripColours(Text value) {
  // Without this, a second load would append to the entries of the first.
  FightConst::BLOODSTRIPCOLOURS.clear();
  for (Text item : host::Split(value, "#")) {
    auto parts = host::Split(item, "_");
    FightConst::BLOODSTRIPCOLOURS.push_back({Number(parts[0]), parts.size() > 1 ? Number(parts[1]) : 0});
  }
}

// For Elsewhere entries: the rule is given the key, not a value, and asks CommonParam for it.
Rule CommonSpeed(float& target) {
  return [&target](Text key) { target = CommonParam<float>::GetValue(std::string(key), 1); };
}

// Ignores its text and writes fixed places. Both position objects must exist before the load,
// since this changes their coordinates and doesn't create them.
void CannonPlaces(Text) {
  FightConst::CannonMsgPosAtk->X(800);
  FightConst::CannonMsgPosAtk->Y(300);
  FightConst::CannonMsgPosDef->X(200);
  FightConst::CannonMsgPosDef->Y(1200);
}

// An empty result is logged and the load goes on, unlike a missing Required entry.
void DefaultMonster(Text key) {
  FightConst::BigSceneDefaultMonsterRes = CommonParam<std::string>::GetValue(std::string(key));
  if (FightConst::BigSceneDefaultMonsterRes.empty())
    host::Console::Write(host::LogType::Error, "Default FightConst.BigSceneDefaultMonsterRes == null");
}

struct Parameter {
  // The rule of one that is not in Battle_GameParams is given its key.
  enum Need { Required, Optional, Elsewhere };

  // A view without a copy, so it must point at text that lives on, as the literals of the table
  // do.
  Text key;
  Rule rule;
  Need need = Required;
  // Text for the rule when the row is missing. It is parsed and scaled like a stored value, and
  // Load looks at it before need, so it would spare a Required entry too.
  const char* otherwise = nullptr;
};

// Config units are converted here: TroopsWorldShowRandom "250" becomes 0.25,
// MoveSpeedInBattleField "35" becomes 3.5 and RoundTime "30000" becomes 30. Optional excuses a
// missing row, not a bad one: a row that is there must still satisfy its rule.
std::vector<Parameter> Parameters() {
  using C = FightConst;
  using enum Parameter::Need;
  return {
      {"team_move_angle_determine", Decimal(C::TEAM_MOVE_ANGLE_DETERMINE)},
      {"team_turn_rotate_speed", Decimal(C::TEAM_TURN_ROTATE_SPEED)},
      {"team_turn_rotate_delay_time", Decimal(C::TEAM_TURN_ROTATE_DELAY_TIME)},
      {"team_radius_vary", Decimal(C::TEAM_RADIUS_VARY)},
      {"team_radius_key", Decimal(C::TEAM_RADIUS_KEY)},
      {"fight_site_space", SiteSpaces},
      {"change_embattle_distance", Decimal(C::CHANGE_EMBATTLE_DISTANCE)},
      {"Min_Battle_Damage_Random_Offset", Decimal(C::MIN_BATTLE_DAMAGE_RANDOM_OFFSET)},
      {"Max_Battle_Damage_Random_Offset", Decimal(C::MAX_BATTLE_DAMAGE_RANDOM_OFFSET)},
      {"PowerMax", [](Text value) { FightMainConst::MAX_POWER = C::MAX_POWER = Number(value); }},
      {"RoundTime", [](Text value) { FightMainConst::ROUNDTIME = C::ROUNDTIME = Number(value) / 1000; }},
      {"BloodStripColour", BloodStripColours},
      {"TroopsWorldShowColorRZ", RaceColor(C::TroopsWorldShowColorRZ)},
      {"TroopsWorldShowColorJL", RaceColor(C::TroopsWorldShowColorJL)},
      {"TroopsWorldShowColorSZ", RaceColor(C::TroopsWorldShowColorSZ)},
      {"ScoutMarchSpeed", CommonSpeed(C::SCOUT_MARCH_SPEED), Elsewhere},
      {"AssembleSpeed", CommonSpeed(C::ASSEMBLE_SPEED), Elsewhere},
      {"RewardMarchSpeed", CommonSpeed(C::REWARD_MARCH_SPEED), Elsewhere},
      {"TroopsWorldShowColorXL", RaceColor(C::TroopsWorldShowColorXL)},
      {"TroopsShadowTranslucent", Decimal(BattleConst::FakeShadowAlpha)},
      {"TroopsShadowHeight", Decimal(BattleConst::FakeShadowHeight)},
      {"TroopsWorldShowRandom", Decimal(BattleConst::TroopsWorldShowRandom, 0.001f)},
      {"RetreatSuccessDistance", Decimal(BattleConst::RetreatSucDist, 0.04f)},
      {"MyArmyFarViewResName", AsStored(C::MyArmyFarViewResName)},
      {"OtherArmyFarViewResName", AsStored(C::OtherArmyFarViewResName)},
      {"MonsterFarViewResName", AsStored(C::MonsterFarViewResName)},
      {"GatherMonsterFarViewResName", AsStored(C::GatherMonsterFarViewResName)},
      {"NPCFarViewResName", AsStored(C::NPCFarViewResName)},
      {"MarchModel_Attack", Integer(C::MarchModel_AttackCar)},
      {"MarchModel_Collect", Integer(C::MarchModel_CollectCar)},
      {"MarchModel_Spy", Integer(C::MarchModel_SpyCar)},
      {"MarchModel_Discovery", Integer(C::MarchModel_RescueShip)},
      {"MarchModel_AttackPerform", AsStored(C::MarchPlaySkill)},
      {"BattleFieldMappingScale", Decimal(C::BattleFieldMappingScale)},
      {"BattleModelMappingScale", Decimal(C::BattleModelMappingScale)},
      {"AttackColor", SideColor(C::BattleAtkColor)},
      {"DefenceColor", SideColor(C::BattleDefColor)},
      {"AllyColor", SideColor(C::MapAllyColor)},
      {"MoveSpeedInBattleField", Decimal(C::BattleArmyMoveSpeed, 0.1f)},
      {"BattleFieldWidth", Decimal(C::BattleFieldWidth), Optional, "10"},
      {"BattleFieldLength", Decimal(C::BattleFieldLength), Optional, "15"},
      {"SoldierModelTop", SoldierRow(C::SoldierMarchModelTopInfo, C::TopTableUnit_General), Optional},
      {"SoldierModelMiddle", SoldierRow(C::SoldierMarchModelMiddleInfo, C::MiddleTableUnit_General), Optional},
      {"SoldierModelBottom", SoldierRow(C::SoldierMarchModelBottomInfo, C::BottomTableUnit_General), Optional},
      {"MarchAttack", Attacks(C::SoldierMarchModelTopSkillId, C::SoldierMarchModelMiddleSkillId, C::SoldierMarchModelBottomSkillId),
       Optional},
      {"BigGunAttack", AsStored(C::SoldierMarchModelCannonSkillId), Optional},
      {"BossInvadeSoldierTop", SoldierRow(C::BossInvadeSoldierMarchModelTopInfo, C::BossInvadeTopTableUnit_General), Optional},
      {"BossInvadeSoldierMiddle", SoldierRow(C::BossInvadeSoldierMarchModelMiddleInfo, C::BossInvadeMiddleTableUnit_General),
       Optional},
      {"BossInvadeSoldierBottom", SoldierRow(C::BossInvadeSoldierMarchModelBottomInfo, C::BossInvadeBottomTableUnit_General),
       Optional},
      {"BossInvadeMarchAttack",
       Attacks(C::BossInvadeSoldierMarchModelTopSkillId, C::BossInvadeSoldierMarchModelMiddleSkillId,
               C::BossInvadeSoldierMarchModelBottomSkillId),
       Optional},
      {"", CannonPlaces, Elsewhere},
      {"BigGunRotation1", Strict(C::BigGunRotationAtk), Optional},
      {"BigGunRotation2", Strict(C::BigGunRotationDef), Optional},
      {"FuncResPackage_BigMapMonster", DefaultMonster, Elsewhere},
      {"SecondTitanDownDelay", Strict(C::SecondTitanDownDelay), Optional},
  };
}

// Tries the sources in this order: the key itself for Elsewhere, the row in Battle_GameParams,
// then the fallback. If none applies, Required throws and Optional returns with nothing changed.
void Load(const Parameter& parameter) {
  TableMain::TableBattle_GameParams* row = nullptr;
  if (parameter.need == Parameter::Elsewhere) parameter.rule(parameter.key);
  else if (TableMain::TableBattle_GameParams::GetConfig("key", std::string(parameter.key), row)) parameter.rule(row->value);
  else if (parameter.otherwise) parameter.rule(parameter.otherwise);
  else if (parameter.need == Parameter::Required) throw std::invalid_argument("is missing");
}

}  // namespace

void FightShared::LoadFightConstConfig() {
  for (const Parameter& parameter : Parameters()) {
    try {
      Load(parameter);
    } catch (const std::invalid_argument& problem) {
      // The rule doesn't know its key, so it is added here: "The battle parameter BigGunRotation1
      // is no number". The first failure ends the load.
      throw std::runtime_error(Format("The battle parameter {0} {1}", parameter.key, problem.what()));
    }
  }
}

}  // namespace SlgGame
