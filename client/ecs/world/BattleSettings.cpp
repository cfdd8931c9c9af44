/*
 * Gives the shared battle display settings their starting values and answers questions about
 * quality and home state. The answers come from QualityMod and GameState at each call, so nothing
 * has to be refreshed here when those change.
 */
#include "ecs/world/BattleSettings.h"

#include "game/GameState.h"
#include "render/quality/QualityMod.h"

using SlgGame::EHomeState, SlgGame::GameState, SlgGame::QualityLevel, SlgGame::QualityMod;

namespace ECS::Zarn {

bool BattleSettings::SimpleModeChanged = false, BattleSettings::MapLodChanged = false;
bool BattleSettings::DisableHeroSkillEffect = false, BattleSettings::DisableSoldierSkillEffect = false;
bool BattleSettings::DisableFightingEffect = false, BattleSettings::MarchMechaFlyHeightState = false;
int32_t BattleSettings::PlayEffectProb = 100;
int32_t BattleSettings::LowQualityUnitScore = 20, BattleSettings::MediumQualityUnitScore = 45,
        BattleSettings::HighQualityUnitScore = 60;
bool BattleSettings::sSimpleMode = false, BattleSettings::sPlayingRTS = false;
// A view level of 2 is the highest at which units still show and icons do not.
int32_t BattleSettings::sMapLod = 2, BattleSettings::sViewLod = 2;

bool BattleSettings::IsLowMode() {
  return QualityMod::Inst().AutoLevel() == QualityLevel::Low || QualityMod::Inst().Level() == QualityLevel::Low;
}

bool BattleSettings::IsInHome() { return GameState::HomeState() == EHomeState::InHome; }
bool BattleSettings::IsOutHome() { return GameState::HomeState() == EHomeState::OutHome; }

// Only the current level counts here, not the automatic one that IsLowMode also accepts: automatic
// Low with a current Medium is low mode, yet the limit is 45 by default.
int32_t BattleSettings::UnitQualityScoreLimit() {
  QualityLevel level = QualityMod::Inst().Level();
  return level == QualityLevel::Low      ? LowQualityUnitScore
         : level == QualityLevel::Medium ? MediumQualityUnitScore
                                         : HighQualityUnitScore;
}

}  // namespace ECS::Zarn
