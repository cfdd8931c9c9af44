#pragma once
// Proxies that show a flat icon in place of the model beyond the view level that the model's row of LodUIControl names.
#include "worldmap/objects/display/parts/LodIcon.h"
#include "worldmap/objects/display/proxies/CommonContentResProxyWithEffect.h"

namespace SlgGame {

class CommonContentResProxyWithLod : public CommonContentResProxy, public LodIcon {
 public:
  explicit CommonContentResProxyWithLod(CommonContent* content) : CommonContentResProxy(content), LodIcon(this) {}

  void OnRelease() override;
  void ShowModel() override;
  void HideModel() override;
  void OnBattleLayerLodChange(bool /*enterNear*/) { ShowModel(); }
};

class CommonContentResProxyWithLodAndEffect : public CommonContentResProxyWithEffect, public LodIcon {
 public:
  explicit CommonContentResProxyWithLodAndEffect(CommonContent* content)
      : CommonContentResProxyWithEffect(content), LodIcon(this) {}

  void OnRelease() override;
  void ShowModel() override;
  void HideModel() override;
  virtual void ShowLodModel();
  virtual void HideModelBeforeShowLodUI();
  virtual void OnBattleLayerViewLodChange(bool /*enterNear*/) { ShowModel(); }
};

}  // namespace SlgGame
