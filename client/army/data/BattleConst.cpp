/*
 * Defines the changeable battle settings with the values that hold until a loaded config replaces
 * some of them.
 */
#include "army/data/BattleConst.h"

namespace ECS::Zarn {

float BattleConst::FakeShadowAlpha = 0.5f, BattleConst::FakeShadowHeight = 0.2f;
float BattleConst::MaxOutBuildingDistance = 5, BattleConst::MaxOutBuildingTime = 5;
float BattleConst::TroopsWorldShowRandom = 0.2f;
int32_t BattleConst::OverlapMaxNum = 10;
float BattleConst::RetreatSucDist = 0;

}  // namespace ECS::Zarn
