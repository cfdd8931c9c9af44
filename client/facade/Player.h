#pragma once
// What happens to the player and to what he owns.
#include <cstdint>
#include <string>

#include "host/base/Action.h"

namespace SlgGame::Facade {

struct Player {
  static Action<int64_t> OnMarchModelClicked;
  static Action<int64_t, bool> OnMarchModelSelected;

  static Action<> MyMarchDataUpdate, MyMarchClear;
  static Action<int64_t> MyMarchAdd, MyMarchUpdate;
  static Action<int64_t, int32_t> MyMarchDelete;  // and the kind of object it was
  static Action<int64_t> OnRefreshStateMarch;
  static Action<int64_t, bool> OnMarchFightAudio;  // whether it attacks
  static Action<> MyBattleStateChange;
  // Marches of others towards the player.
  static Action<> ToMeMarchDataUpdate;
  static Action<int64_t> ToMeMarchDetailDataUpdate;

  static Action<> MyCastleUpdate;
  static Action<const std::string&> CastleFlaUpdate;  // the banner
  static Action<> OnAllianceOut, OnAllianceJoin;
  static Action<int32_t> OnHeroDeath;
};

struct Hero {
  static Action<int32_t> OnHeroLevelUp;
};

struct Bag {
  static Action<> PlayerBagDataUpdate;
};

struct Effect {
  static Action<int32_t> OnEffectUpdate, OnEffectRemove;
  static Action<> OnEffectListUpdate;
};

struct Task {
  static Action<> OnSingleTaskUpdate;
};

}  // namespace SlgGame::Facade
