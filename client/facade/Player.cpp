/*
 * Defines the slots that announce changes to the player, his marches and his belongings. Most
 * carry at most a number or two, so a listener that needs more must look it up elsewhere.
 */
#include "facade/Player.h"

namespace SlgGame::Facade {

Action<int64_t> Player::OnMarchModelClicked;
Action<int64_t, bool> Player::OnMarchModelSelected;
Action<> Player::MyMarchDataUpdate, Player::MyMarchClear;
Action<int64_t> Player::MyMarchAdd, Player::MyMarchUpdate;
Action<int64_t, int32_t> Player::MyMarchDelete;
Action<int64_t> Player::OnRefreshStateMarch;
Action<int64_t, bool> Player::OnMarchFightAudio;
Action<> Player::MyBattleStateChange;
Action<> Player::ToMeMarchDataUpdate;
Action<int64_t> Player::ToMeMarchDetailDataUpdate;
Action<> Player::MyCastleUpdate;
// The text comes by reference; a handler that keeps it must copy it.
Action<const std::string&> Player::CastleFlaUpdate;
Action<> Player::OnAllianceOut, Player::OnAllianceJoin;
Action<int32_t> Player::OnHeroDeath;

Action<int32_t> Hero::OnHeroLevelUp;

Action<> Bag::PlayerBagDataUpdate;

Action<int32_t> Effect::OnEffectUpdate, Effect::OnEffectRemove;
Action<> Effect::OnEffectListUpdate;

Action<> Task::OnSingleTaskUpdate;

}  // namespace SlgGame::Facade
