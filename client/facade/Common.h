#pragma once
#include <cstdint>
#include <string>

#include "host/base/Action.h"
#include "host/base/Math.h"

namespace SlgGame::Facade {

struct Common {
  using Text = const std::string&;

  // Buttons of the main screen that come and go.
  static Action<int32_t, const Func<void>&> RegisterMainDynamicFunction;
  static Action<int32_t> UnRegisterMainDynamicFunction;

  // Something won flies to where it is kept, from a place on the screen or in the world.
  static Action<int32_t, const host::Vec3&> PlayFlyItemToBag, PlayFlyItemToBagFromWorld, PlayFlyBuffToBuffGroupFromWorld;

  static Action<Text> OnGotLoginCharData;                // which part of the player's data came
  static Action<Text, Text> OnMainPageShowMirrirDialog;  // text, icon
  static Action<const host::Vec3&> OnBountyPlayOpenBoxEnd;
  static Func<bool> GetWorldBossIsShowMarchLine;
  static Func<std::string, int32_t> FromIdGetServerName;
};

}  // namespace SlgGame::Facade
