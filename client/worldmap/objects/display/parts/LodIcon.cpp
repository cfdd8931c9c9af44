/*
 * Shows a head icon in place of a model, with its images, sizes and view level taken from the
 * LodUIControl row. ShowLodUI fetches the widget and fills it, RefreshLodUIIcon fills it again
 * through the virtual getters, and HideLodUI lets it go.
 */
#include "worldmap/objects/display/parts/LodIcon.h"

#include "config/tables/TableLodUIControl.h"
#include "engine/core/D.h"
#include "host/base/Numbers.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/display/proxies/CommonContentResProxy.h"
#include "worldmap/objects/heads/icons/UILODCommonIcon.h"

namespace SlgGame {

std::string LodIcon::GetLodUIShowIcon() const { return LodUIControl ? std::string(LodUIControl->IconRes) : ""; }
std::string LodIcon::GetLodUIShowMiniIcon() const { return LodUIControl ? std::string(LodUIControl->IconRes2) : ""; }
int32_t LodIcon::GetLodUIShowMiniIconViewLod() const { return LodUIControl ? LodUIControl->showViewlod2 : 0; }
// The limit is included: with showViewlod 2 the model is in sight at level 2, but not at 3.
bool LodIcon::ModelInSight() const { return LodUIControl->showViewlod >= MapModMain::Inst().ViewLod; }

void LodIcon::ShowLodUI() {
  if (uiLodComponent || !LodUIControl) return;
  const auto &size = LodUIControl->IconResSize, &mini = LodUIControl->IconRes2Size;
  if (size.size() < 2) return VlkGame::D::Error("LodUIControl {0}: IconResSize needs a width and a height", LodUIControl->id);
  // A widget of another class gives null here, and the next call tries again.
  uiLodComponent = std::dynamic_pointer_cast<UILODCommonIcon>(proxy_.Show3DUI(EHeadUIType::LodCommonIconStatic));
  if (!uiLodComponent) return;
  RefreshLodUIIcon();
  // Fractions are cut off, so 64.9 becomes 64. A mini size with fewer than two entries becomes 0
  // by 0.
  auto whole = [](const auto& sizes, size_t at) { return sizes.size() < 2 ? 0 : host::Truncate<int32_t>(sizes[at]); };
  uiLodComponent->SetSize(whole(size, 0), whole(size, 1), whole(mini, 0), whole(mini, 1));
}

void LodIcon::HideLodUI() {
  uiLodComponent = nullptr;
  proxy_.UIProxy->HideHeadUI(EHeadUIType::LodCommonIconStatic);
}

void LodIcon::RefreshLodUIIcon() {
  if (!uiLodComponent) return;
  uiLodComponent->SetIconColor(GetLodUIColor());
  uiLodComponent->SetDataInfo(GetLodUIShowIcon(), GetLodUIShowMiniIcon(), GetLodUIShowMiniIconViewLod());
}

}  // namespace SlgGame
