#pragma once
// What stands for an object when the camera is too far for its model.
#include "worldmap/objects/heads/MapHeadWidget.h"

namespace SlgGame {

class UIAllianceFlagComponent;

// Over the castle of the alliance's leader. The mark is in the template.
class UILODLeaderLogic : public MapHeadWidget {
 public:
  void OnInit() override;
};

// The banner over the castle of a member.
class UILODAllianceRemberLogic : public MapHeadWidget {
 public:
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnRefresh(uint64_t dataDirtyMask) override;
  using MapHeadWidget::Dispose;
  void Dispose() override;

 private:
  void RefreshBanner();
  Ptr<UIAllianceFlagComponent> _flagItem;
};

}  // namespace SlgGame
