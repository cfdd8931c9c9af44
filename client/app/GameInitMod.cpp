/*
 * Carries the start-up from the game's GameStartup hook to the preloading state. Start subscribes
 * to the hook and binds the facade to the resources, and Dispose takes the subscription back. When
 * the hook fires, the hot-update half is loaded and entered first, then the profiles are loaded
 * into their static places, and only then are the parts set up that follow them. A failed half or
 * a missing profile shows the load error to the player, but only a missing profile ends the
 * start-up early.
 */
#include "app/GameInitMod.h"

#include "app/HotUpdateHelper.h"
#include "army/managers/BattleSystem.h"
#include "engine/core/VlkRoot.h"
#include "facade/Assets.h"
#include "facade/Game.h"
#include "game/GameState.h"
#include "game/Profiles.h"
#include "host/base/Clock.h"
#include "host/device/Preferences.h"
#include "localization/LocalizationInfo.h"
#include "localization/LocalizationMod.h"
#include "net/Net.h"
#include "net/http/HttpUtil.h"
#include "platform/LogEventKey.h"
#include "render/passes/HomeWaterPassFeature.h"
#include "render/passes/ScriptableRendererDataExternal.h"
#include "render/passes/UnderWaterMaskFeature.h"
#include "resources/TheResources.h"
#include "resources/update/ResSyncLogic.h"
#include "util/D2.h"
#include "worldmap/objects/heads/popups/BattleHelpUtils.h"
#include "worldmap/scene/data/LayerProfiles.h"
#include "worldmap/scene/data/Profiles.h"
#include "worldmap/scene/data/UIParamProfiles.h"
#include "worldmap/view/camera/MapLodProfiles.h"
#include "worldmap/view/environment/TimeOfDayMgr.h"

using Velkin::Resources::IResourceManager;
using Velkin::Resources::TheResources;

namespace SlgGame {
namespace {

// False, with an entry in the important log, where the profile is missing or another class.
template <class T>
bool Load(const char* where, const std::string& name, Ref<T>& profile) {
  // HasAsset is asked first, so an unknown name gives an empty profile without a load being tried.
  // An empty result also overwrites what the reference held before.
  profile = TheResources()->HasAsset(name) ? TheResources()->GetAssetSync<T>(name) : nullptr;
  if (!profile) D2::LogImportant(std::string("[GameInitMod.") + where + "] Load " + name + " failed!", host::LogType::Error);
  return bool(profile);
}

// Stops at the first profile that can't be loaded, so the later ones then keep what they held. If
// ZoomProfiles.asset is missing, for example, UIParamProfiles and all after it aren't tried.
bool LoadProfiles() {
  using namespace Velkin::BigSceneFx;
  Ref<LocalizationProfile> localization;
  if (!Load("GameStartUp", "LocalizationProfile.asset", localization)) return false;
  LocalizationMod::Inst().Initialize(localization);
  // The localization profile is needed only for Initialize and is released here; the other
  // profiles stay in static references and aren't released.
  TheResources()->ReleaseAsset("LocalizationProfile.asset");
  if (!Load("GameStartUp", "MapLodProfiles.asset", MapLodProfiles::Default)) return false;
  if (!Load("GameStartUp", "UIHeadLodProfiles.asset", UIHeadLodProfiles::Default)) return false;
  if (!Load("GameStartUp", "ZoomProfiles.asset", ZoomProfiles::Default)) return false;
  // Faulty zoom settings are only logged. The profile stays in use and loading goes on.
  if (std::string error; !ZoomProfiles::Default->CheckValid(error))
    D2::LogImportant("ZoomProfiles 配置错误: " + error, host::LogType::Error);
  return Load("GameStartUp", "UIParamProfiles.asset", UIParamProfiles::Default) &&
         Load("GameStartup", "LayerProfiles.asset", LayerProfiles::Inst) &&
         Load("GameStartup", "ResourceCollectProfile.asset", ResourceCollectProfile::Default) &&
         Load("GameStartup", "ResourceCollectContinuousProfile.asset", ResourceCollectContinuousProfile::Default) &&
         Load("GameStartup", "UnderWaterProfiles.asset", UnderWaterProfiles::Default);
}

// The pipeline created it before its profile was there.
template <class Feature>
void CreateAgain() {
  using Pipeline = ScriptableRendererDataExternal;
  // Only the first feature of the class is created anew; where the pipeline has none, an error is
  // logged and the start goes on.
  auto features = Pipeline::GetScriptableRendererFeatures<Feature>(*Pipeline::ScriptableRendererData());
  if (!features.empty()) return features.front()->Create();
  D2::LogImportant("[GameInitMod.GameStartup] " + TypeOf<Feature>().Name() + " get failed!", host::LogType::Error);
}

}  // namespace

bool GameInitMod::EnableShaderWarmUp() { return host::Preferences::GetInt(PrefsKey) != 0; }
void GameInitMod::EnableShaderWarmUp(bool enable) { host::Preferences::SetInt(PrefsKey, enable); }

void GameInitMod::Start() {
  Facade::Game::GameStartup += {this, &GameInitMod::GameStartup};
  Facade::Assets::Bind(*TheResources());
  VlkGame::Facade::Net::GetRealIp = [](const std::string& host) { return HttpUtil::Inst().GetRealIpUrl(host); };
}

void GameInitMod::Dispose() {
  Facade::Game::GameStartup -= {this, &GameInitMod::GameStartup};
  // Start filled this hook; emptying it ends the lookup through HttpUtil together with the module.
  VlkGame::Facade::Net::GetRealIp = nullptr;
}

void GameInitMod::GameStartup() {
  double begin = host::Clock::RealTimeNow();
  D2::LogImportant("GameInitMod.GameStartup Begin");
  Facade::Game::TraceEventLog(Analytics::LogEventKey::scriptRuntimeStart);
  // The entry is called only if loading succeeded, since its class comes with the loaded
  // libraries.
  bool entered = GameHotUpdate::HotUpdateHelper::InitHotUpdate() && GameHotUpdate::HotUpdateHelper::CallHotUpdateEntry();
  if (entered) D2::LogImportant("GameInitMod Facade.HotFix Initialize Complete");
  else D2::LogImportant("GameInitMod Facade.HotFix Initialize failed", host::LogType::Error);
  Facade::Game::TraceEventLog(Analytics::LogEventKey::scriptRuntimeComplete);
  // Loaded even where the hot-update half failed, so one run logs the troubles of both.
  const bool loaded = LoadProfiles();
  // Without them nothing would lead the player past the launch screen.
  if (!entered || !loaded) ResSyncLogic::LoadErrorShowTips();
  // The steps below rely on the profiles, the water features above all, so none of them runs
  // without the full set.
  if (!loaded) return;
  UnderWaterUtil::Init();
  CreateAgain<UnderWaterMaskFeature>();
  CreateAgain<HomeWaterPassFeature>();
  if (auto* armies = ECS::Zarn::BattleSystem::Inst()) armies->Init();
  Velkin::BigSceneFx::TimeOfDayMgr::Inst().Init();
  D2::LogImportant(host::Format("GameInitMod.GameStartup End, TotalCostTime={0}s", host::Clock::RealTimeNow() - begin));
  Facade::Game::TraceEventLog(Analytics::LogEventKey::gamePreloading);
  // The cost is logged and the event traced before the state changes, so the time up to here
  // doesn't include what entering the state sets off.
  GameState::EnterState(GameState::PreLOADING);
  BattleHelpUtils::InitConfig();
}

}  // namespace SlgGame
