/*
 * Holds the slots between a card battle's rules and what shows it. Acts report their skill points
 * here and ask for camera, screen and attachment effects, mostly with the entity concerned as
 * first argument; the puzzle reports the chips that were taken.
 */
#include "facade/CardBattle.h"

namespace SlgGame::Facade {

Action<CardBattle::Entity*, int32_t, CardBattle::Text> CardBattle::SkillPointEvent;
Action<CardBattle::Entity*, int32_t> CardBattle::SkillHurtPointEvent;
Action<CardBattle::Entity*, int32_t, CardBattle::Text> CardBattle::SkillShowTipsPointEvent;
Action<CardBattle::Entity*, float, CardBattle::Text, CardBattle::Text, const host::Vec2&> CardBattle::ShowNameEvent;
Action<bool> CardBattle::SetUnitToSkillPos, CardBattle::SetCameraToFull, CardBattle::SetUILinkPlayAnimation;
Action<CardBattle::Entity*, bool> CardBattle::SetCameraToSkillPoint;
Action<CardBattle::Text> CardBattle::PlaySceneCameraAnimation;
Action<float> CardBattle::SetSceneCameraAnimationSpeed;
Action<TimelineExt::EBattleEvent, bool> CardBattle::SetScreenEffect;
Action<CardBattle::Entity*, CardBattle::Text, CardBattle::Text> CardBattle::PlayAttacheAnimation;
Action<CardBattle::Entity*, CardBattle::Text, float> CardBattle::AttacheAnimationSpeed;
// A chip at x 3, y 5 arrives as 305: dividing by 100 gives 3 and the remainder gives 5. This works
// only while y stays between 0 and 99.
Action<const std::vector<int32_t>&, CardBattle::Text> CardBattle::OnCastNoramlSkillBall;
Action<const std::vector<int32_t>&> CardBattle::OnCastNoramlSkillBallToServer;
Action<const std::vector<int32_t>&> CardBattle::SetBallLightEffect;

}  // namespace SlgGame::Facade
