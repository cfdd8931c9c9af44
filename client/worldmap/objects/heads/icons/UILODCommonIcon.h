#pragma once
#include "worldmap/objects/heads/MapHeadWidget.h"
#include "worldmap/objects/heads/RowImage.h"

namespace SlgGame {

// The icon of an object that is too far for its model, with a smaller one for farther still. What is set while it loads
// shows when it has come.
class UILODCommonIcon : public MapHeadWidget {
 public:
  // The mini icon shows above that view level; an empty one never does.
  void SetDataInfo(std::string_view icon, std::string_view miniIcon, int switchIconViewlod);
  void SetIconColor(const host::Color& color);
  void SetSize(int x, int y, int minx = 0, int miny = 0);

  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;
  void OnViewLodChanged(int) override;

 private:
  void ShowIcon(bool mini);
  void Size(const Vec2& size);
  bool AboveSwitchLevel() const;

  Label levelLabel;
  Ptr<RowImage> IconImage;
  Node bg;
  int cacheSwitchIconViewlod = -1;
  std::string cacheIcon, cacheMiniIcon;
  host::Color cacheColor{0, 0, 0, 0};
  Vec2 cacheVector2{0}, cacheMiniVector2{0};
};

}  // namespace SlgGame
