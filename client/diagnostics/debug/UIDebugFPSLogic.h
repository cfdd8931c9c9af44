#pragma once
#include "ui/framework/UILogicBase.h"
#include "ui/framework/controls/GameButton.h"

namespace SlgGame {

// The overlay of debug mode: device, camera and versions, and on the button to the GM screen ping and frame rate.
class UIDebugFPSLogic : public VlkGame::UILogicBase {
 public:
  // For the hot-update half.
  static Func<std::string, const host::Vec3&> WorldPosToInHomeGirdInfo;
  static Func<std::string> GetDebugDownloadInfo;
  static bool HideText;

  void OnInit() override;
  void Update() override;
  void OnClickGMTool();

 private:
  void AppendInfo(bool full);
  void AppendView();

  Ptr<VlkGame::GameTextComponent> textFPS, _btnTxtGM;
  Ptr<VlkGame::GameButton> btnOpenGMTool;
  std::string stringBuilder, gmStringBuilder;
  float updateTime = 0;
};

}  // namespace SlgGame
