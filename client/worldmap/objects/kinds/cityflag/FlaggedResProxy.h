#pragma once
#include "worldmap/objects/display/proxies/CommonContentResProxyWithLod.h"

namespace SlgGame {

// Shows a FlaggedBuild: its model, and on that the effect of the player's alliance or of the others.
class FlaggedResProxy : public CommonContentResProxyWithLodAndEffect {
 public:
  using CommonContentResProxyWithLodAndEffect::CommonContentResProxyWithLodAndEffect;

  Ref<host::GameObject> Model;
  std::string AllianceFlagEffectRes;
  int32_t AllianceFlagEffectHandle = 0;

  void ShowModel() override;
  void ShowLodModel() override;
  void HideModelBeforeShowLodUI() override;
  void DestroyModel() override;
  void OnModelLoaded(int32_t handle) override;
  IMapBattleMarch* GetBattleBuild() override;

  void SetAllianceFlagEffect();
  void RefreshAllianceFlagEffect() { SetAllianceFlagEffect(); }
  void ShowModelEffect(bool show) override;
  void OnLodChanged(int32_t lod) override;

 private:
  using Base = CommonContentResProxyWithLodAndEffect;
  void ForgetFlagEffect() {
    AllianceFlagEffectRes.clear();
    AllianceFlagEffectHandle = 0;
  }
};

}  // namespace SlgGame
