/*
 * Shows one map icon in a full or a mini form, chosen by comparing the active scene's view level
 * with a cached threshold. The setters store their values and touch the image only once it is
 * bound, so they may be called before OnInit too. OnShow and a change of view level then choose
 * the form again from the same cached fields.
 */
#include "worldmap/objects/heads/icons/UILODCommonIcon.h"

#include "ui/framework/controls/GameLabel.h"
#include "worldmap/view/ActiveMap.h"

namespace SlgGame {

void UILODCommonIcon::OnInit() {
  MapHeadWidget::OnInit();
  Bind(levelLabel, "BG:Info");
  Bind(IconImage, "ImgIcon");
  Bind(bg, "BG");
  AutoClose = false;
  UseScaleRange({"LODCommonIcon", 0.5f, 0.8f, 40, 100});
}

void UILODCommonIcon::OnShow(const std::any& param) {
  MapHeadWidget::OnShow(param);
  bg->SetVisible(false);
  IconImage->Color(cacheColor);
  ShowIcon(AboveSwitchLevel());
}

void UILODCommonIcon::OnHide() {
  cacheMiniIcon.clear();
  cacheSwitchIconViewlod = -1;
  MapHeadWidget::OnHide();
}

void UILODCommonIcon::SetDataInfo(std::string_view icon, std::string_view miniIcon, int switchIconViewlod) {
  cacheSwitchIconViewlod = switchIconViewlod;
  cacheIcon = icon;
  cacheMiniIcon = miniIcon;
  ShowIcon(AboveSwitchLevel());
}

void UILODCommonIcon::SetIconColor(const host::Color& color) {
  cacheColor = color;
  if (IconImage) IconImage->Color(color);
}

void UILODCommonIcon::SetSize(int x, int y, int minx, int miny) {
  cacheVector2 = Vec2(x, y);
  // A mini side below 1 falls back to the full one: SetSize(40, 30, 20) caches (20, 30).
  cacheMiniVector2 = Vec2(minx >= 1 ? minx : x, miny >= 1 ? miny : y);
  Size(minx != 0 && miny != 0 && AboveSwitchLevel() ? Vec2(minx, miny) : cacheVector2);
}

void UILODCommonIcon::OnViewLodChanged(int) { ShowIcon(AboveSwitchLevel()); }

bool UILODCommonIcon::AboveSwitchLevel() const {
  const auto* scene = Velkin::BigSceneFx::ActiveScene();
  // Strictly above: with a threshold of 3, level 3 still has the main icon and level 4 the mini
  // one. Without an active scene the main one stays.
  return scene && scene->currentKnow.CurrentViewLod > cacheSwitchIconViewlod;
}

void UILODCommonIcon::ShowIcon(bool mini) {
  if (!IconImage) return;
  if (cacheIcon.empty()) return IconImage->Show("");
  // Size and sprite both follow this flag, so an icon without a mini form keeps its full size at
  // every level.
  mini &= !cacheMiniIcon.empty();
  Size(mini ? cacheMiniVector2 : cacheVector2);
  IconImage->Show(mini ? cacheMiniIcon : cacheIcon);
}

void UILODCommonIcon::Size(const Vec2& size) {
  if (IconImage && IconImage->Widget()) IconImage->Widget()->SizeDelta(size);
}

}  // namespace SlgGame
