/*
 * Fills two speech bubbles, one of words alone and one with a face. A text set before OnInit has
 * bound the label waits in a cache, and OnShow sends it through the same setter once the label
 * exists.
 */
#include "worldmap/objects/heads/bubbles/Speech.h"

#include "ui/framework/controls/GameLabel.h"

namespace SlgGame {

void UI3DHeadMirrorTips::OnInit() {
  MapHeadWidget::OnInit();
  UseScaleRange();
  Bind(dialog, "Root:ImgBackName:TxtName");
}

void UI3DHeadMirrorTips::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  // Taking the text out of the cache keeps a later show from putting it over a newer one.
  if (!cacheShowInfo.empty()) SetDialogTextContent(std::exchange(cacheShowInfo, ""));
}

void UI3DHeadMirrorTips::SetDialogTextContent(std::string_view content) {
  if (dialog) dialog->Text(content);
  else cacheShowInfo = content;
}

void UI3DHeadMirrorDialog::OnInit() {
  MapHeadWidget::OnInit();
  UseScaleRange();
  Bind(dialog, "Root:ImgBackName:TxtName");
  Bind(headIcon, "Root:ImgBackName:Image");
}

void UI3DHeadMirrorDialog::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  if (cacheShowInfo.empty()) return;
  // Words and face leave the cache together, as they came in one call.
  const std::string text = std::exchange(cacheShowInfo, ""), icon = std::exchange(cacheHeadIcon, "");
  SetDialogTextContent(text, icon);
}

void UI3DHeadMirrorDialog::SetDialogTextContent(std::string_view content, std::string_view headicon) {
  if (dialog) {
    dialog->Text(content);
    headIcon->Show(headicon);
  } else {
    cacheShowInfo = content;
    cacheHeadIcon = headicon;
  }
}

}  // namespace SlgGame
