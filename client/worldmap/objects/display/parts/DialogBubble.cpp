/*
 * Shows a head widget with a text on a map object and takes it down when its time is over. The
 * type on show is kept in showDialogUIType, with -1 for none, and the timed Hide runs as a step of
 * the content. The birth effect of a bounty is apart from this and uses none of that state.
 */
#include "worldmap/objects/display/parts/DialogBubble.h"

#include "config/CommonParam.h"
#include "engine/core/D.h"
#include "facade/MapObjects.h"
#include "worldmap/objects/display/CommonObjectContent.h"
#include "worldmap/objects/display/parts/EffectSlot.h"
#include "worldmap/objects/heads/bubbles/Speech.h"

namespace SlgGame {

void DialogBubble::Show(CommonContent& content, int32_t uiType, const std::string& text, const std::string& headIcon,
                        float hideTime, bool tips) {
  if (hideTime == 0)  // another that shows keeps its time
    return uiType == showDialogUIType ? Hide() : content.BaseResProxy->UIProxy->HideHeadUI(EHeadUIType(uiType));
  content_ = &content;
  // The step of the earlier bubble would otherwise hide this one too soon.
  content.Steps.Cancel({this, &DialogBubble::Hide});
  // Only one is remembered, so another would stay for good.
  if (uiType != showDialogUIType) Hide();
  showDialogUIType = uiType;
  auto widget = content.BaseResProxy->Show3DUI(EHeadUIType(uiType));
  if (!widget) VlkGame::D::Error("Show EHeadUIType.BountyMirrorPVPTips Error!");
  else if (auto* dialog = dynamic_cast<UI3DHeadMirrorDialog*>(widget.get())) dialog->SetDialogTextContent(text, headIcon);
  else if (auto* tip = dynamic_cast<UI3DHeadMirrorTips*>(widget.get()); tip && tips) tip->SetDialogTextContent(text);
  if (hideTime > 0) content.Steps.After(hideTime, {this, &DialogBubble::Hide});
}

void DialogBubble::Hide() {
  // Cleared first, so a second Hide finds nothing to do.
  int32_t type = std::exchange(showDialogUIType, -1);
  if (type <= 0 || !content_) return;
  content_->Steps.Cancel({this, &DialogBubble::Hide});
  content_->BaseResProxy->UIProxy->HideHeadUI(EHeadUIType(type));
}

void PlayBountyBirthEffect(const CommonContent& content, int64_t bountyId) {
  // The facade function may be unset; quality is then 0 and nothing plays.
  int32_t quality = Facade::Bounty::FromTabIdGetBountyQuality ? Facade::Bounty::FromTabIdGetBountyQuality(bountyId) : 0;
  if (quality < 1) return;
  const auto& effects = CommonParam<std::vector<std::string>>::GetValue("Mercenary_Dig_QualityEffect");
  // Quality counts from 1: quality 3 plays effects[2], and one beyond the list plays nothing.
  if (size_t(quality) <= effects.size()) EffectSlot::PlayAt(effects[size_t(quality - 1)], content.GetPosition());
}

}  // namespace SlgGame
