/*
 * Holds slots of the main screen and a few questions that the rest of the game asks.
 */
#include "facade/Common.h"

namespace SlgGame::Facade {

// Taking a button away needs its number alone, without the callback.
Action<int32_t, const Func<void>&> Common::RegisterMainDynamicFunction;
Action<int32_t> Common::UnRegisterMainDynamicFunction;
// Screen and world places share one type, so only the choice of slot says which is meant.
Action<int32_t, const host::Vec3&> Common::PlayFlyItemToBag, Common::PlayFlyItemToBagFromWorld,
    Common::PlayFlyBuffToBuffGroupFromWorld;
Action<Common::Text> Common::OnGotLoginCharData;
Action<Common::Text, Common::Text> Common::OnMainPageShowMirrirDialog;
Action<const host::Vec3&> Common::OnBountyPlayOpenBoxEnd;
Func<bool> Common::GetWorldBossIsShowMarchLine;
Func<std::string, int32_t> Common::FromIdGetServerName;

}  // namespace SlgGame::Facade
