#pragma once
#include <map>
#include <optional>

#include "engine/core/VlkModule.h"
#include "render/quality/QualityConfig.h"
#include "render/quality/ValueRecorder.h"

namespace host {
enum class ScreenOrientation;
}

namespace SlgGame {

// Chooses how much the device is asked to draw. Facade::Quality::OnQualitySettingChanged tells of each tier that is applied.
class QualityMod : public VlkGame::VlkModule {
 public:
  static constexpr const char *QualityLevelPrefsKey = "CurrentGameQualityLevel", *FPSLevelPrefsKey = "CurrentGameFpsLevel";
  static int ResolutionOriginalWidth, ResolutionOriginalHeight;  // the screen at the start
  static float RealRenderScale;

  static QualityMod& Inst();

  // The player's choices, which are kept.
  QualityLevel Level() const { return _level; }
  void Level(QualityLevel level);
  FPSLevel FPS() const { return _fpsLevel; }
  void FPS(FPSLevel level);
  // What the device is good for; None while there is no configuration.
  QualityLevel AutoLevel();
  QualityLevel GetAutoLevel();  // rated anew

  Ref<QualityConfig> qualityConfig;
  std::optional<QualityInfo> CurrentQuality;
  bool CurrentRenderInternalCity = false;  // for the hot-update half
  float ResolutionScale = 1;
  bool IsLowMemoryDevice = false;
  bool Inited() const { return bool(qualityConfig); }

  void Init();
  void InitFPSLevel();  // the hot-update half calls it
  void ApplyQuality();
  void ApplyFPS();
  void ApplyResolutionLevel();
  void ApplyHeightFog();

  void EnableRendererFeature(const std::string& name, bool on);
  bool GetRendererFeatureEnable(const std::string& name);
  host::RenderFeature* FindRendererFeature(const std::string& name);  // logs a miss
  host::RenderFeature* FindRendererFeature(const Type& type);

  void OnLowMemory();

  // See Facade::Quality. The pipeline has none of these settings, so no recorder gets an origin and all answer -1.
  int32_t SetCopyTransDepth(bool value) { return Wish(_copyTransDepth, value); }
  int32_t SetTransMipMap(int32_t value) { return Wish(_transMipMap, value); }
  int32_t SetOpaqueDownsampling(int32_t value) { return Wish(_opaqueDownsampling, value); }
  int32_t SetOpaqueMipMap(int32_t value) { return Wish(_opaqueMipMap, value); }
  void ResetCopyTransDepth(int32_t index) { _copyTransDepth.Reset(index); }
  void ResetTransMipMap(int32_t index) { _transMipMap.Reset(index); }
  void ResetOpaqueDownsampling(int32_t index) { _opaqueDownsampling.Reset(index); }
  void ResetOpaqueMipMap(int32_t index) { _opaqueMipMap.Reset(index); }
  void ApplyCopyTransDepth() {}
  void ApplyTransMipMap() {}
  void ApplyOpaqueDownsampling() {}
  void ApplyOpaqueMipMap() {}

  // Lists on the console which tier the configuration gives to common graphics processors.
  static void testGPULevel(const QualityConfig& config);

  void Start() override;
  void Dispose() override;

 private:
  template <class T>
  static int32_t Wish(ValueRecorder<T>& recorder, T value) {
    int index;
    recorder.Apply(value, index);
    return index;
  }

  void InitQualityLevel();
  QualityLevel LevelOfDeviceList();
  void ApplyRenderScale(const QualityInfo& info);
  void OnScrrenInfoChange(int width, int height, host::ScreenOrientation orientation);

  QualityLevel _autoLevel = QualityLevel::None, _level = QualityLevel::None;
  FPSLevel _fpsLevel = FPSLevel::None;
  ValueRecorder<bool> _copyTransDepth{std::greater<bool>()};
  ValueRecorder<int32_t> _transMipMap{std::greater<int32_t>()}, _opaqueMipMap{std::greater<int32_t>()};
  ValueRecorder<int32_t> _opaqueDownsampling{std::less<int32_t>()};
  double _lastHandleLowMemoryTime = 0;
  std::map<const Type*, Ref<host::RenderFeature>> cacheFeature;
};

}  // namespace SlgGame
