#pragma once
// What an object says. A text that is set while the bubble loads shows when it has come.
#include "worldmap/objects/heads/MapHeadWidget.h"
#include "worldmap/objects/heads/RowImage.h"

namespace SlgGame {

class UI3DHeadMirrorTips : public MapHeadWidget {
 public:
  void SetDialogTextContent(std::string_view content);
  void OnInit() override;
  void OnShow(const std::any& param) override;

 private:
  Label dialog;
  std::string cacheShowInfo;
};

// With the speaker's face.
class UI3DHeadMirrorDialog : public MapHeadWidget {
 public:
  void SetDialogTextContent(std::string_view content, std::string_view headicon);
  void OnInit() override;
  void OnShow(const std::any& param) override;

 private:
  Label dialog;
  Ptr<RowImage> headIcon;
  std::string cacheShowInfo, cacheHeadIcon;
};

}  // namespace SlgGame
