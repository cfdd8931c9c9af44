/*
 * Picks a quality level and a frame rate level, stores them in the preferences and carries them
 * out. Start loads the config, takes the stored level or rates the device, and applies the tier to
 * the pipeline, the render quality and the APProvider; InitFPSLevel comes after it, since it needs
 * the config and the current tier. Later changes through Level and FPS take the same path. Low
 * memory and screen changes arrive as events, and Dispose has to undo the registrations before an
 * object goes away.
 */
#include "render/quality/QualityMod.h"

#include <malloc.h>

#include "audio/manager/EngineAudioManager.h"
#include "ecs/world/EntitySettings.h"
#include "engine/core/D.h"
#include "facade/Game.h"
#include "facade/Quality.h"
#include "facade/UI.h"
#include "game/APProvider.h"
#include "host/base/Clock.h"
#include "host/base/Numbers.h"
#include "host/device/Device.h"
#include "host/device/Preferences.h"
#include "host/device/Screen.h"
#include "render/passes/ScriptableRendererDataExternal.h"
#include "resources/TheResources.h"
#include "util/D2.h"
#include "worldmap/view/environment/AmbientMgr.h"

using host::Preferences;
using host::Screen;
using Velkin::Resources::TheResources;
using VlkGame::D;

namespace SlgGame {
namespace {

constexpr char kConfigName[] = "QualityConfig.asset";

// 0 where nothing is stored, or something that is not in a list of so many.
int Stored(const char* key, size_t count) {
  int value = Preferences::GetInt(key);
  // Levels start at 1, so `count` itself is still valid: with four tiers 4 passes and 5 does not.
  // The cast turns negative values into huge ones, which fail as well.
  if (size_t(value) <= count) return value;
  D::Error("[QualityMod] invalid {0}: {1}", key, value);
  return 0;
}

// The render scale is left out because it depends on the screen and goes through the provider in
// ApplyRenderScale.
void ApplyToPipeline(const QualityInfo& info) {
  host::PipelineAsset& pipeline = host::PipelineAsset::Current();
  pipeline.supportsCameraDepthTexture = info.supportsCameraDepthTexture;
  pipeline.supportsCameraOpaqueTexture = info.supportsCameraOpaqueTexture;
  pipeline.msaaSampleCount = info.msaaSampleCount;
  pipeline.supportsHDR = info.supportsHDR;
  pipeline.RendererAt().shadowTransparentReceive = info.shadowTransparentReceive;
  pipeline.supportsMainLightShadows = info.supportsMainLightShadows;
  pipeline.mainLightShadowmapResolution = info.mainLightShadowmapResolution;
  pipeline.additionalLightsRenderingMode = info.additionalLightsRenderingMode;
  pipeline.maxAdditionalLightsCount = info.maxAdditionalLightsCount;
  pipeline.supportsSoftShadows = info.supportsSoftShadows;
  pipeline.colorGradingMode = info.colorGradingMode;

  host::RenderQuality& quality = host::RenderQuality::Current();
  quality.maximumShaderLod = info.shaderLodLevel;
  quality.masterTextureLimit = info.masterTextureLimit;
  quality.anisotropicFiltering = info.anisotropicFiltering;
  quality.skinWeights = info.skinWeights;
}

// 2999 is little and 3000 is not; 0 means unknown and does not lower the level.
bool HasLittleMemory(const host::Device& device) { return device.systemMemory >= 1 && device.systemMemory < 3000; }

// Figures of 0 or less are not known.
QualityLevel LevelOfFigures(const host::Device& device) {
  int mhz = device.processorMhz;
  float dpi = Screen::Dpi();
  QualityLevel level = QualityLevel::Medium;
  // One weak figure is enough for Low, while High needs all three strong ones. A device with no
  // known figures stays Medium.
  if ((mhz >= 1 && mhz <= 1800) || HasLittleMemory(device) || (dpi > 0 && dpi < 300)) level = QualityLevel::Low;
  else if (mhz >= 2600 && device.graphicsMemory > 1000 && dpi >= 400) level = QualityLevel::High;
  D2::LogImportant(
      Format("DefaultQualityLevel: {0}, processorFrequency: {1}, systemMemorySize: {2}, graphicsMemorySize: {3}, dpi: {4}",
             NameOf(level), mhz, device.systemMemory, device.graphicsMemory, dpi));
  return level;
}

}  // namespace

int QualityMod::ResolutionOriginalWidth = 1080, QualityMod::ResolutionOriginalHeight = 2300;
float QualityMod::RealRenderScale = 0;

QualityMod& QualityMod::Inst() {
  // Not deleted at exit, so the handlers that point to it stay valid until the process ends.
  static auto* inst = new QualityMod;
  return *inst;
}

void QualityMod::Start() {
  using Hooks = Facade::Quality;
  // The first ApplyQuality runs in here, before the hooks below are set.
  Init();
  Facade::Game::OnLowMem += {this, &QualityMod::OnLowMemory};
  Facade::UI::OnScrrenInfoChange += {this, &QualityMod::OnScrrenInfoChange};
  Hooks::SetCopyTransDepth = {this, &QualityMod::SetCopyTransDepth};
  Hooks::SetTransMipMap = {this, &QualityMod::SetTransMipMap};
  Hooks::SetOpaqueDownsampling = {this, &QualityMod::SetOpaqueDownsampling};
  Hooks::SetOpaqueMipMap = {this, &QualityMod::SetOpaqueMipMap};
  Hooks::ResetCopyTransDepth = {this, &QualityMod::ResetCopyTransDepth};
  Hooks::ResetTransMipMap = {this, &QualityMod::ResetTransMipMap};
  Hooks::ResetOpaqueDownsampling = {this, &QualityMod::ResetOpaqueDownsampling};
  Hooks::ResetOpaqueMipMap = {this, &QualityMod::ResetOpaqueMipMap};
}

void QualityMod::Dispose() {
  using Hooks = Facade::Quality;
  Facade::Game::OnLowMem -= {this, &QualityMod::OnLowMemory};
  Facade::UI::OnScrrenInfoChange -= {this, &QualityMod::OnScrrenInfoChange};
  _copyTransDepth.Clear();
  _opaqueDownsampling.Clear();
  Hooks::SetCopyTransDepth = nullptr;
  Hooks::SetTransMipMap = Hooks::SetOpaqueDownsampling = Hooks::SetOpaqueMipMap = nullptr;
  Hooks::ResetCopyTransDepth = Hooks::ResetTransMipMap = Hooks::ResetOpaqueDownsampling = Hooks::ResetOpaqueMipMap = nullptr;
  // Gives back the one hold that Init took. Clearing the pointer afterwards keeps a second Dispose
  // from releasing again and lets a later Init load anew.
  if (qualityConfig && TheResources() && TheResources()->HasAsset(kConfigName)) TheResources()->ReleaseAsset(kConfigName);
  qualityConfig = nullptr;
  CurrentQuality.reset();
}

void QualityMod::Init() {
  // An asset already held is not fetched again, because Dispose releases it once.
  if (!qualityConfig && TheResources() && TheResources()->HasAsset(kConfigName))
    qualityConfig = TheResources()->GetAssetSync<QualityConfig>(kConfigName);
  // A wider limit than that of HasLittleMemory: a device with 3500 is flagged here but keeps its
  // tier.
  IsLowMemoryDevice = host::Device::Current().systemMemory < 4000;
  ResolutionOriginalWidth = Screen::Width();
  ResolutionOriginalHeight = Screen::Height();
  InitQualityLevel();
  ApplyQuality();
}

void QualityMod::InitQualityLevel() {
  _level = QualityLevel(
      Stored(QualityLevelPrefsKey, qualityConfig ? qualityConfig->qualityInfos.size() : size_t(QualityLevel::VeryHigh)));
  // A stored level wins over the rating, even if the device would now be rated differently.
  if (_level != QualityLevel::None) return D2::LogImportant("InitQualityLevel from preferences: " + NameOf(_level));
  _level = AutoLevel();
  // From now on the rated level counts as stored. If the config is missing, None is written as 0,
  // which reads as nothing stored, so the next start rates again.
  Preferences::SetInt(QualityLevelPrefsKey, int32_t(_level));
  D2::LogImportant("InitQualityLevel form AutoLevel: " + NameOf(_level));
}

void QualityMod::Level(QualityLevel level) {
  // The new level is in place before the comparison returns, and ApplyQuality below reads it from
  // _level.
  if (std::exchange(_level, level) == level) return;
  Preferences::SetInt(QualityLevelPrefsKey, int32_t(level));
  ApplyQuality();
}

void QualityMod::FPS(FPSLevel level) {
  if (std::exchange(_fpsLevel, level) == level) return;
  Preferences::SetInt(FPSLevelPrefsKey, int32_t(level));
  ApplyFPS();
}

QualityLevel QualityMod::AutoLevel() {
  // None is not kept as an answer, so a call made before the config is loaded does not spoil later
  // ones.
  if (_autoLevel == QualityLevel::None) _autoLevel = GetAutoLevel();
  return _autoLevel;
}

QualityLevel QualityMod::GetAutoLevel() {
  if (!qualityConfig) {
    D::Error("GetAutoLevel: qualityConfig has not init");
    return QualityLevel::None;
  }
  const host::Device& device = host::Device::Current();
  if (!device.IsMobile()) {
    D2::LogImportant(Format("DefaultQualityLevel: {0}, !isMobilePlatform", NameOf(QualityLevel::VeryHigh)));
    return QualityLevel::VeryHigh;
  }
  QualityLevel level = LevelOfDeviceList();
  if (level == QualityLevel::None) level = qualityConfig->GetDefaultQulityByGPUModelNumber(device.graphicsName);
  // LevelOfFigures already looks at the memory; the names do not, so for them the check follows in
  // the next step.
  if (level == QualityLevel::None) return LevelOfFigures(device);
  return HasLittleMemory(device) ? QualityLevel::Low : level;
}

QualityLevel QualityMod::LevelOfDeviceList() {
  const std::string& model = host::Device::Current().model;
  for (QualityDesc& desc : qualityConfig->deviceQualitys) {
    // The first entry whose name occurs in the model wins, so a more specific name has to stand
    // before a general one.
    if (model.find(desc.Name) == model.npos) continue;
    if (desc.Level < 1) {
      D::Error("QualityMod Invalid QualityDesc: " + desc.Name);
      // Corrected in the loaded config, so the error is logged once for the entry and later calls
      // read Low.
      desc.Level = 1;
    }
    D2::LogImportant(Format("DefaultQualityLevel: {0}, deviceModel: {1}", NameOf(QualityLevel(desc.Level)), model));
    return QualityLevel(desc.Level);
  }
  return QualityLevel::None;
}

void QualityMod::ApplyQuality() {
  if (!qualityConfig) return D::Error("ApplyQuality: qualityConfig has not init");
  int64_t index = int64_t(_level) - 1;
  // None gives -1, which the cast makes huge, so one comparison covers both ends. On an error the
  // tier applied before stays in force.
  if (size_t(index) >= qualityConfig->qualityInfos.size())
    return D::Error("[QualityMod.ApplyQuality] invalid levelIndex: {0}", index);
  // Set first, because ApplyResolutionLevel and later screen changes read CurrentQuality.
  const QualityInfo& info = CurrentQuality.emplace(qualityConfig->qualityInfos[size_t(index)]);
  ApplyToPipeline(info);
  ApplyRenderScale(info);
  ApplyHeightFog();
  ApplyResolutionLevel();
  ECS::EntitySettings::LodBias = info.battleLodBias;
  EnableRendererFeature("MapOutline", _level != QualityLevel::Low);
  D2::LogImportant("ApplyQuality : " + NameOf(_level));
  // Comes last, so listeners find the new tier fully applied.
  Facade::Quality::OnQualitySettingChanged();
}

void QualityMod::ApplyRenderScale(const QualityInfo& info) {
  APProvider* provider = APProvider::Instance();
  if (!provider) return;
  auto shortSide = float(std::min(Screen::Width(), Screen::Height())),
       longSide = float(std::max(Screen::Width(), Screen::Height()));
  int cap = info.maxRenderHeightResolution;
  // Judged by shape alone: 1536 x 2048 has a ratio of 0.75 and is a tablet, 1440 x 3200 with 0.45
  // is a phone. The limits for High and VeryHigh below then replace the one from the config.
  bool tablet = shortSide > longSide * 0.6f;
  if (tablet && _level == QualityLevel::High) cap = 1400;
  if (tablet && _level == QualityLevel::VeryHigh) cap = 1600;
  int pixels = host::RoundToInt(info.renderScale * shortSide);
  // Scales down so that the short side meets the limit: 2048 pixels at scale 1 with a limit of
  // 1600 give 1600 / 2048 = 0.78125. A picture of 0 pixels is not above the limit, so nothing is
  // divided by 0.
  provider->CurrentScale(pixels > std::max(cap, 0) ? info.renderScale * float(cap) / float(pixels) : info.renderScale);
  provider->UIModeRenderScale = info.uimodelRtScale;
  // Read back from the provider, since it may hold another value than the one it was given.
  RealRenderScale = provider->CurrentScale();
  D2::LogImportant(Format("RealRenderScale : {0}", RealRenderScale));
}

// A phone may be unfolded.
void QualityMod::OnScrrenInfoChange(int, int, host::ScreenOrientation) {
  // Before a tier is applied there is nothing to scale; ApplyQuality will read the screen itself.
  if (CurrentQuality) ApplyRenderScale(*CurrentQuality);
}

void QualityMod::ApplyResolutionLevel() {
  if (!CurrentQuality) return D::Error("ApplyResolutionLevel: no quality is applied");
  ResolutionScale = CurrentQuality->ScreenResolutionScale < 0 ? 1 : CurrentQuality->ScreenResolutionScale;
  host::RenderQuality::Current().resolutionScale = ResolutionScale;
}

void QualityMod::ApplyHeightFog() {
  auto* user = Velkin::BigSceneFx::AmbientMgr::Inst().AmbinetUser();
  if (user && user->ExpHeightFogCtrl) user->ExpHeightFogCtrl->RefreshQualityMode();
}

// Has to run after Init. Without a current tier an unset level stays None, and ApplyFPS then logs
// an error.
void QualityMod::InitFPSLevel() {
  _fpsLevel = FPSLevel(Stored(FPSLevelPrefsKey, qualityConfig ? qualityConfig->FPSLevel.size() : size_t(FPSLevel::High)));
  if (_fpsLevel == FPSLevel::None && CurrentQuality) {
    _fpsLevel = CurrentQuality->defaultFPSLevel;
    Preferences::SetInt(FPSLevelPrefsKey, int32_t(_fpsLevel));
  }
  ApplyFPS();
}

void QualityMod::ApplyFPS() {
  if (!qualityConfig) return D::Error("ApplyFPS: qualityConfig has not init");
  int64_t index = int64_t(_fpsLevel) - 1;
  // High is 3 and reads index 2, which is 60 in a list of 30, 45, 60. None becomes -1 and fails
  // the same comparison.
  if (size_t(index) >= qualityConfig->FPSLevel.size()) return D::Error("[QualityMod.ApplyFPS] invalid levelIndex: {0}", index);
  APProvider* provider = APProvider::Instance();
  if (!provider) return;
  provider->TargetFrameRate(qualityConfig->FPSLevel[size_t(index)]);
  Facade::Game::OnGameTargetFramerateChanged();
}

void QualityMod::EnableRendererFeature(const std::string& name, bool on) {
  // An unknown name is logged by the search and changes nothing.
  if (host::RenderFeature* feature = FindRendererFeature(name)) feature->active = on;
}

bool QualityMod::GetRendererFeatureEnable(const std::string& name) {
  host::RenderFeature* feature = FindRendererFeature(name);
  return feature && feature->active;
}

host::RenderFeature* QualityMod::FindRendererFeature(const std::string& name) {
  for (host::RenderFeature* feature : ScriptableRendererDataExternal::ScriptableRendererData()->rendererFeatures)
    if (feature && feature->Name() == name) return feature;
  D::Error("FindRendererFeature: " + name + " not exist");
  return nullptr;
}

host::RenderFeature* QualityMod::FindRendererFeature(const Type& type) {
  // Keyed by the address of the type. The entry is made even when nothing is found, but being null
  // it is searched for again on the next call.
  Ref<host::RenderFeature>& cached = cacheFeature[&type];
  for (host::RenderFeature* feature : ScriptableRendererDataExternal::ScriptableRendererData()->rendererFeatures)
    if (!cached && feature && &feature->GetType() == &type) cached = feature;
  return cached;
}

void QualityMod::OnLowMemory() {
  constexpr float kPause = 15;
  // A call inside the pause leaves the time untouched, so frequent warnings cannot put off the
  // next cleanup.
  if (host::Clock::Time() - _lastHandleLowMemoryTime < kPause) return;
  // Noted before the work, so a cleanup that throws also starts the pause.
  _lastHandleLowMemoryTime = host::Clock::Time();
  // The two steps are caught separately, so a failure in the audio part does not keep the
  // resources from being freed.
  try {
    if (auto* audio = Velkin::Audio::AudioManagerExtensions::GetAudioManager(Velkin::Vlk::Root())) audio->ReciveLowMemoryWaring();
  } catch (...) {
    D::Error("OnLowMemory GetAudioManager : " + host::ExceptionText());
  }
  if (!TheResources()) return;
  try {
    TheResources()->ForceGC();
    // Hands free heap memory back to the system, so it has to follow the collection that frees it.
    malloc_trim(0);
  } catch (...) {
    D::Error("OnLowMemory GetResourceManager: " + host::ExceptionText());
  }
}

// Writes a table of known names and their tiers to judge the rules of a config by. "Adreno" and
// "xxx" have no digits and come out as None.
void QualityMod::testGPULevel(const QualityConfig& config) {
  std::string text = "#gpu_level:\n";
  for (std::string name :
       {"Adreno",         "Adreno308",     "Adreno505", "Adreno506", "Adreno509", "Adreno510",   "Adreno512",       "Adreno540",
        "Adreno610",      "Adreno612",     "Adreno615", "Adreno616", "Adreno618", "Adreno619",   "Adreno620",       "Adreno630",
        "Adreno640",      "Adreno642L",    "Adreno650", "Adreno660", "Adreno999", "Mali-G51MP4", "Mali-G52 2EEMC2", "Mali-G57",
        "Mali-G68MC4",    "Mali-G71",      "Mali-G72",  "Mali-G76",  "Mali-G77",  "Mali-T830",   "Mali-T860",       "Mali-G99",
        "PowerVR GE8320", "PowerVRGM9446", "Apple8",    "Apple15",   "xxx"})
    text += name + ":\t" + NameOf(config.GetDefaultQulityByGPUModelNumber(name)) + "\n";
  host::Console::Write(host::LogType::Log, text);
}

}  // namespace SlgGame
