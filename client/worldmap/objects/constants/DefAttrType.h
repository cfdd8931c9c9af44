/*
 * Puts names to the numbers that stand for attributes, one declaration for each owner digit. An id
 * comes apart with plain arithmetic: for 101342, id / 100000 is 1 (unit), id / 100 % 1000 is 13
 * (the attribute), id / 10 % 10 is 4 (the variant) and id % 10 is 2 (a rate). The constants are
 * bare keys and hold no attribute values.
 */
#pragma once
#include <cstdint>

namespace SlgGame {

// The ids of attributes. Six digits: whose it is (1 unit, 2 army, 3 city, 4 marches), three for the attribute, one for its
// variant, and its form (1 an amount, 2 a rate). Some have two names.
struct DefAttrType {
  // From Attack to Evasion the rate's id is the amount's plus 1, as in 100111 and 100112. The
  // variant digit is not uniform: in the gather speeds 1 is the general one and food is 2
  // (101222), while in the gather scales food is 1 (101312) and all resources are 5 (101352).
  static constexpr int32_t UNIT_AttackAdd = 100111, UNIT_AttackScale = 100112, UNIT_ArmorAdd = 100211, UNIT_ArmorScale = 100212,
                           UNIT_HPAdd = 100311, UNIT_HPScale = 100312, UNIT_SpeedAdd = 100411, UNIT_SpeedScale = 100412,
                           UNIT_LoadAdd = 100511, UNIT_LoadScale = 100512, UNIT_MPAdd = 100611, UNIT_MPScale = 100612,
                           UNIT_HealAdd = 100711, UNIT_HealScale = 100712, UNIT_CritAdd = 100811, UNIT_CritScale = 100812,
                           UNIT_AccuracyAdd = 100911, UNIT_AccuracyScale = 100912, UNIT_EvasionAdd = 101011,
                           UNIT_EvasionScale = 101012, UNIT_DamageDeepenScale = 101112, UNIT_DamageReduceScale = 101122,
                           UNIT_GatherSpeed = 101212, UNIT_FoodGatherSpeed = 101222, UNIT_WoodGatherSpeed = 101232,
                           UNIT_OreGatherSpeed = 101242, UNIT_CrystalGatherSpeed = 101252, UNIT_GatherFoodScale = 101312,
                           UNIT_GatherWoodScale = 101322, UNIT_GatherOreScale = 101332, UNIT_GatherCrystalScale = 101342,
                           UNIT_GatherAllResourceScale = 101352;
  // Names ending in Ratio are rates like those ending in Scale: 200612 also ends in 2.
  static constexpr int32_t ARMY_HealScale = 200122, ARMY_PlunderScale = 200212, ARMY_SiegeAttackScale = 200312,
                           ARMY_SiegeArmorScale = 200322, ARMY_SiegeConvertScale = 200412, ARMY_ResistAttackScale = 200512,
                           ARMY_ResistArmorScale = 200522, ARMY_ExpGetRatio = 200612, ARMY_ExpDamageDeepenRatio = 200622;
  // Several numbers appear twice: CITY_speedAddId is CITY_RecruitSpeedScale (301012), so a switch
  // can't have a case for both. Adding 1 to an amount doesn't always give its rate:
  // CITY_RecruitNumberAdd is 300911, but its Scale is 300922. CITY_WarProtection ends in 0, so it
  // has neither form.
  static constexpr int32_t CITY_RecruitNumberAdd = 300911, CITY_RecruitNumberScale = 300922, CITY_RecruitSpeedScale = 301012,
                           CITY_RecruitAllResCostScale = 301112, CITY_RecruitFoodCostScale = 301122,
                           CITY_RecruitWoodCostScale = 301132, CITY_RecruitOreCostScale = 301142,
                           CITY_RecruitCrystalCostScale = 301152, CITY_BuildSpeedScale = 300212, CITY_BuildFoodScale = 300312,
                           CITY_BuildWoodScale = 300322, CITY_BuildOreScale = 300332, CITY_BuildCrystalScale = 300342,
                           CITY_BuildResourceScale = 300352, CITY_TechSpeedScale = 300412, CITY_TechFoodScale = 300512,
                           CITY_TechWoodScale = 300522, CITY_TechOreScale = 300532, CITY_TechCrystalScale = 300542,
                           CITY_TechResourceScale = 300552, CITY_HospitalCapaAdd = 300611, CITY_HospitalCapaScale = 300622,
                           CITY_HospitalHealSpeedScale = 300712, CITY_HospitalHealCostScale = 300812,
                           CITY_HospitalHealFoodCostScale = 300822, CITY_HospitalHealWoodCostScale = 300832,
                           CITY_HospitalHealOreCostScale = 300842, CITY_HospitalHealCrystalCostScale = 300852, CITY_WallHP = 301211,
                           CITY_WarProtection = 301310, CITY_allResDisId = 301112, CITY_foodDisId = 301122, CITY_woodDisId = 301132,
                           CITY_oreDisId = 301142, CITY_crystalDisId = 301152, CITY_speedAddId = 301012,
                           CITY_capacityAddId = 300911, CITY_FoodOutputAdd = 300111, CITY_FoodOutputScale = 300112,
                           CITY_WoodOutputAdd = 300121, CITY_WoodOutputScale = 300122, CITY_OreOutputAdd = 300131,
                           CITY_OreOutputScale = 300132, CITY_CrystalOutputAdd = 300141, CITY_CrystalOutputScale = 300142,
                           CITY_ResourceOutputScale = 300152, CITY_ResFoodProtectAdd = 301411, CITY_ResWoodProtectAdd = 301421,
                           CITY_ResOreProtectAdd = 301431, CITY_ResCrystalProtectAdd = 301441, CITY_ResFoodProtectScale = 301412,
                           CITY_ResWoodProtectScale = 301422, CITY_ResOreProtectScale = 301432,
                           CITY_ResCrystalProtectScale = 301442, CITY_ResAllProtectAdd = 301451, CITY_ResAllProtectScale = 301452;
  // SCOUT_, ASSISTANCE_ and ActionForceSpeed belong to the marches by their first digit, though
  // their names lack the TROOPS_ prefix.
  static constexpr int32_t TROOPS_SoldierNumAdd = 400111, TROOPS_SoldierNumScale = 400112, TROOPS_NumberAdd = 400211,
                           ActionForceSpeed = 400612, SCOUT_SpeedScale = 400312, ASSISTANCE_SpeedRatio = 400412;
};

}  // namespace SlgGame
