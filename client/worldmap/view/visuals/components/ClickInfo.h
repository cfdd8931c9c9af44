#pragma once
#include "worldmap/view/visuals/IGameObjectComponent.h"

namespace Velkin::BigSceneFx::View {

// Writes on the visual's scene object which map object a touch on it means.
class ClickInfo : public IGameObjectComponent {
  DESCRIBE_AS("Velkin.BigSceneFx.View.ClickInfo", ClickInfo, IGameObjectComponent)

 public:
  void SetClickInfo(int type, int64_t dataId, int64_t dataId2);
  void RefreshClickInfo() const;
  void OnPostLoad() override { RefreshClickInfo(); }
  void OnDestroy(bool isReload) override;

 private:
  int _dataType = 0;
  int64_t _dataId = 0, _dataId2 = 0;
};

}  // namespace Velkin::BigSceneFx::View
