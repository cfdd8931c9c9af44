#pragma once
#include "engine/core/VlkModule.h"
#include "host/base/Math.h"

namespace SlgGame {

// The pipeline's shadow values and render scale. Out on the world map, shadows reach as far as the view does.
class GraphicsSettingMod : public VlkGame::VlkModule {
 public:
  static GraphicsSettingMod& Inst();

  float ShadowDistance() const;
  void ShadowDistance(float distance);
  float ShadowDepthBias() const;
  void ShadowDepthBias(float bias);
  float ShadowNormalBias() const;
  void ShadowNormalBias(float bias);
  float RenderScale() const;
  void RenderScale(float scale);

  // Whether the distance follows the view. Otherwise an ambient has fixed it.
  bool DynamicShadowDistance() const { return _dynamicShadowDistance; }
  void DynamicShadowDistance(bool dynamic);
  void RefreshShadowDistance();
  void UpdateShadowDistanceNextFrame() { _nextFrameUpdateShadow = true; }  // once, where it follows the view
  void OnViewDistChanged(float dist);
  void OnViewPosChanged(const host::Vec3& position);

  void Start() override;
  void Update() override;
  void Dispose() override;
  bool NeedUpdate() const override { return true; }

 private:
  bool _dynamicShadowDistance = true, _nextFrameUpdateShadow = false;
};

}  // namespace SlgGame
